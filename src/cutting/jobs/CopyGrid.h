// How often a job is repeated on the material. Columns, rows and lengths (in inches) are as the page lies.
#pragma once

#include "geometry/Point.h"

class CopyGrid {
 public:
  static constexpr double kRounding = 1e-3;  // what fits but for that, does: turned objects grow by a hair

  bool isOn = false;

  long GetColumns() const { return m_columns; }
  long GetRows() const { return m_rows; }
  Point GetSpacing() const { return m_spacing; }
  Point GetMedia() const { return m_media; }
  Point GetCopiesSize() const;
  bool IsAutoFit() const { return m_isAutoFit; }

  // False, and nothing changes: the value is out of range.
  bool SetCopyColumns(long columns);
  bool SetCopyRows(long rows);
  bool SetCopySpacing(Point spacing);
  bool SetMedia(Point size);
  void SetAutoFitCopies(bool fits);  // as many as the media holds, from now on
  void SetDesignSize(Point size);

 private:
  bool Fit();

  Point m_design{}, m_media{1, 1}, m_spacing{0.1, 0.1};
  long m_columns = 1, m_rows = 1;
  bool m_isAutoFit = false;
};
