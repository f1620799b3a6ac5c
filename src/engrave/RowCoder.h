// The rows of a raster as the laser takes them: bits, powers by grey, or powers of a stamp; packed in runs.
#pragma once

#include "engrave/StampRowWriter.h"

std::string ZR_CompressRow(std::span<const std::uint8_t> row);  // empty for an empty one

// Of one area of a rendered pass.
class RowCoder {
 public:
  RowCoder(CZR_VyrnEngraveRasterPass& pass, const CZR_Rect& area, const CZR_VyrnEngravePreset& preset);

  std::string Encode(long y, long left, long right);  // filled up to a multiple of 8 pixels, and compressed
  // The boxes in which the area is sent, in their order. Each has rows that follow one another and begin and end within
  // that many pixels of its first one; rows that burn nothing are left out.
  std::vector<CZR_Rect> SplitIntoClusters(long tolerance, const CZR_VyrnProgress& progress);

 private:
  std::span<std::uint8_t> Read(long y, long left, long right);

  CZR_VyrnEngraveRasterPass& m_pass;
  CZR_Rect m_area;
  const CZR_VyrnEngravePreset& m_preset;
  bool m_hasPowers;  // else rows are read as greys
  std::array<std::uint8_t, 256> m_powerOfGrey{};
  std::optional<StampRowWriter> m_stamp;
  Bytes m_row, m_padded;
};
