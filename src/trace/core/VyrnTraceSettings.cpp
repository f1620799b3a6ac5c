/*
 * Converts between the stored settings and the whole numbers that the dialog shows, and keeps
 * values that are out of range from being stored.
 */
#include "trace/core/VyrnTraceSettings.h"

#include <algorithm>

namespace {

// The range is checked in the caller's units, while `stored` is the same amount in the member's:
// level 51 is held against 255 but kept as 0.2.
template <class Member>
bool StoreWithin(long value, long least, long most, Member& member, auto stored) {
  if (value < least || value > most) return false;
  member = Member(stored);
  return true;
}

}  // namespace

int CZR_VyrnTraceSettings::GetThresholdLevel() const { return std::clamp(int(m_dThreshold * 255), 0, 255); }

long CZR_VyrnTraceSettings::GetModeValue() const {
  if (m_nMode == TraceMode::ColorLayers) return m_nColorCount;
  return m_nMode == TraceMode::SingleColor ? long(m_dColorTolerance) : GetThresholdLevel();
}

long CZR_VyrnTraceSettings::GetCornerThresholdPercent() const {
  // Rounds to the nearest percent: the default of 1 gives 75.02, shown as 75. Larger thresholds
  // than the scale reaches show as 100.
  return std::min(long(m_dCornerThreshold / ZR_CornerThreshold(100) * 100 + 0.5), 100L);
}

bool CZR_VyrnTraceSettings::SetThresholdLevel(long level) {
  return StoreWithin(level, 0, 255, m_dThreshold, level / 255.0);
}
bool CZR_VyrnTraceSettings::SetCornerThreshold(long percent) {
  return StoreWithin(percent, 0, 100, m_dCornerThreshold, ZR_CornerThreshold(percent));
}
bool CZR_VyrnTraceSettings::SetDespeckleSize(long size) { return StoreWithin(size, 0, 100, m_nDespeckleSize, size); }
bool CZR_VyrnTraceSettings::SetColorCount(long count) { return StoreWithin(count, 2, 255, m_nColorCount, count); }
bool CZR_VyrnTraceSettings::SetColorTolerance(long percent) {
  return StoreWithin(percent, 0, 100, m_dColorTolerance, percent);
}
