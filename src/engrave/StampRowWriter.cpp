#include "engrave/StampRowWriter.h"

namespace {

// For each place the largest n for which the last n places, with this one, are all at least n deep: {3, 3, 1} gives
// {1, 2, 1}.
std::vector<long> MeasureBack(const std::vector<long>& depths) {
  std::vector<long> counts(depths.size());
  std::vector<std::size_t> rising;  // by depth; the one at `least` is the window's lowest
  for (std::size_t at = 0, start = 0, least = 0; at < depths.size(); ++at) {
    while (rising.size() > least && depths[rising.back()] >= depths[at]) rising.pop_back();
    rising.push_back(at);
    for (; start <= at && depths[rising[least]] < long(at + 1 - start); ++start) least += rising[least] == start;
    counts[at] = long(at + 1 - start);
  }
  return counts;
}

}  // namespace

// A straight rise, which each step of `stampCurve` bends: below the line if it is positive, or else above it.
StampLevels ZR_GetStampLevels(const CZR_VyrnEngravePreset& preset) {
  const long span = preset.stampLevelSpan + 1;
  StampLevels levels{};
  for (long i = 1; i < std::ssize(levels); ++i) {
    const bool falls = preset.stampCurve < 0;
    const long step = falls ? 16 - i : i;
    long level = step * 100 / span;
    for (long bend = std::abs(preset.stampCurve); bend > 0; --bend) {
      level = std::min(level * step / span + (falls ? -2 : 2), 100L);
    }
    levels[std::size_t(i)] = std::min(falls ? 100 - level : level, 100L);
  }
  return levels;
}

StampRowWriter::StampRowWriter(const CZR_VyrnEngraveRasterPass& pass, const CZR_Rect& area,
                               const CZR_VyrnEngravePreset& preset)
    : m_pass(pass),
      m_area(area),
      m_isInverted(preset.invert),
      m_shoulder(std::max(long(preset.pitch / (25.4 / double(preset.GetResolutionDpi()))), 1L)),
      m_powers{0},
      m_runs(std::size_t(area.Width())) {
  const StampLevels levels = ZR_GetStampLevels(preset);
  const long power = long(preset.pens[preset.pens.kDefaultPen].power * 199 / 100);
  for (long distance = 1; distance <= m_shoulder; ++distance) {
    m_powers.push_back(std::uint8_t(levels[std::size_t(distance * 14 / m_shoulder + 1)] * power / 100));
  }
}

// How far the pixel is from the nearer end of the engraved run in its column, and at most the shoulder's width.
long StampRowWriter::GetDepthInColumn(long x, long y) {
  Run& run = m_runs[std::size_t(x - m_area.left)];
  if (y < run.top || y >= run.bottom) {
    if (!IsEngraved(x, y)) return 0;
    run = {y, y + 1};
    while (run.top > m_area.top && IsEngraved(x, run.top - 1)) --run.top;
    while (run.bottom < m_area.bottom && IsEngraved(x, run.bottom)) ++run.bottom;
  }
  return std::min({y - run.top + 1, run.bottom - y, m_shoulder});
}

// The power follows from the distance to what stays raised, or to the area's edge: the larger of across and down.
void StampRowWriter::ReadRow(long y, std::span<std::uint8_t> powers) {
  std::vector<long> depths(powers.size());
  for (std::size_t i = 0; i < depths.size(); ++i) depths[i] = GetDepthInColumn(m_area.left + long(i), y);
  const std::vector<long> leftwards = MeasureBack(depths);
  std::ranges::reverse(depths);
  const std::vector<long> rightwards = MeasureBack(depths);
  for (std::size_t i = 0; i < powers.size(); ++i) {
    powers[i] = m_powers[std::size_t(std::min(leftwards[i], rightwards[powers.size() - 1 - i]))];
  }
}
