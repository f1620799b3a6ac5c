// The shoulders of a stamp: the power rises with the distance from what stays raised.
#pragma once

#include "engrave/VyrnEngraveRaster.h"

using StampLevels = std::array<long, 16>;  // percent of the pen's power; the first is for what is not engraved
StampLevels ZR_GetStampLevels(const CZR_VyrnEngravePreset& preset);

class StampRowWriter {
 public:
  StampRowWriter(const CZR_VyrnEngraveRasterPass& pass, const CZR_Rect& area, const CZR_VyrnEngravePreset& preset);

  // A power for each pixel of the area's row. Rows are read fastest one after the other, up or down.
  void ReadRow(long y, std::span<std::uint8_t> powers);

 private:
  struct Run {  // of engraved pixels in a column
    long top = 0, bottom = 0;
  };

  bool IsEngraved(long x, long y) const { return m_pass.IsDark(x, y) != m_isInverted; }
  long GetDepthInColumn(long x, long y);

  const CZR_VyrnEngraveRasterPass& m_pass;
  CZR_Rect m_area;
  bool m_isInverted;
  long m_shoulder;  // pixels
  Bytes m_powers;   // the shoulder's powers, by the distance from the artwork
  std::vector<Run> m_runs;
};
