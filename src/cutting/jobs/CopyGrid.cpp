#include "cutting/jobs/CopyGrid.h"

namespace {

constexpr long kMostCopies = 100000;  // along one side

bool SetCount(long& count, long wanted) {
  if (wanted < 1 || wanted > kMostCopies) return false;
  count = wanted;
  return true;
}

// There is no spacing behind the last copy.
long CountFitting(double room, double size, double spacing) {
  const double each = size + spacing;
  return each > 0 ? long(std::clamp<double>((room + spacing + CopyGrid::kRounding) / each, 1, kMostCopies)) : 1;
}

}  // namespace

Point CopyGrid::GetCopiesSize() const {
  return {m_design.x * double(m_columns) + m_spacing.x * double(m_columns - 1),
          m_design.y * double(m_rows) + m_spacing.y * double(m_rows - 1)};
}

bool CopyGrid::SetCopyColumns(long columns) { return SetCount(m_columns, columns); }
bool CopyGrid::SetCopyRows(long rows) { return SetCount(m_rows, rows); }

bool CopyGrid::SetCopySpacing(Point spacing) {
  if (!(spacing.x >= 0 && spacing.y >= 0)) return false;
  m_spacing = spacing;
  return Fit();
}

bool CopyGrid::SetMedia(Point size) {
  if (!(size.x >= 1 && size.y >= 1)) return false;
  m_media = size;
  return Fit();
}

void CopyGrid::SetAutoFitCopies(bool fits) {
  m_isAutoFit = fits;
  Fit();
}

void CopyGrid::SetDesignSize(Point size) {
  m_design = size;
  Fit();
}

bool CopyGrid::Fit() {
  if (!m_isAutoFit) return true;
  m_columns = CountFitting(m_media.x, m_design.x, m_spacing.x);
  m_rows = CountFitting(m_media.y, m_design.y, m_spacing.y);
  return true;
}
