// The raster of a job, pen by pen, in the pixels of the engraver's field: for the laser and for the preview alike.
#pragma once

#include "core/threads/Job.h"
#include "engrave/PenPicture.h"

class CZR_VyrnEngraveRasterPass {
 public:
  CZR_VyrnEngraveRasterPass(const EngraveJob& job, PenPicture picture);

  std::size_t GetPen() const { return m_picture.GetPen(); }
  std::span<const CZR_Rect> GetAreas() const { return m_areas; }  // they never overlap

  // Dithers the whole raster; call it before ReadRow. False: it was cancelled. Throws if there is not enough memory.
  bool Render(CZR_VyrnProgress* progress = nullptr);
  // Gives a part of a row, within an area; the order does not matter. 0 burns most, and 255 nothing. Only the grey mode
  // has values between them.
  void ReadRow(long y, long left, std::span<std::uint8_t> grey);
  bool IsDark(long x, long y) const {  // not in the grey mode
    const long column = x - m_whole.left;
    return m_bits[std::size_t((y - m_whole.top) * m_rowBytes + column / 8)] & 0x80 >> column % 8;
  }

 private:
  void FindAreas();
  std::vector<CZR_DoubleRect> ListAreas(const std::vector<CZR_DoubleRect>& boxes, const CZR_DoubleRect& field,
                                        bool isRefined) const;
  void DrawBandAround(long x, long y);

  const EngraveJob& m_job;
  PenPicture m_picture;
  CZR_Matrix m_toPixels;
  std::vector<CZR_Rect> m_areas;

  CZR_Rect m_whole;  // around the areas
  long m_rowBytes = 0;
  Bytes m_bits;  // the pixels of m_whole

  CZR_Rect m_band;  // in the grey mode: what was drawn last
  Bytes m_greys;
};

// In the order of the pens. The job must outlast them.
std::vector<CZR_VyrnEngraveRasterPass> ZR_BuildEngraveRaster(const EngraveJob& job);

// Packs eight pixels into a byte, the first one into its highest bit: 1 for greys below 128. The last byte is filled
// with 0.
void ZR_PackDarkBits(std::span<const std::uint8_t> greys, std::uint8_t* bits);
