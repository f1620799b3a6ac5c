// What one pen of a job has to engrave, drawn as greys on white.
#pragma once

#include "core/Bytes.h"
#include "draw/DrawContext.h"
#include "engrave/EngraveJob.h"
#include "raster/Picture.h"

class PenPicture {
 public:
  struct Piece {
    const CZR_VyrnObject* object;
    std::size_t pen;
    CZR_DoubleRect box;  // units: with its stroke
  };
  using Pieces = std::shared_ptr<const std::vector<Piece>>;  // of all pens, back to front

  static Pieces Group(const EngraveJob& job);
  PenPicture(Pieces pieces, std::size_t pen, const CZR_VyrnEngravePreset& preset);

  std::size_t GetPen() const { return m_pen; }
  std::vector<CZR_DoubleRect> ListOwnBoxes() const;
  // A byte for each pixel of the area, row by row. What other pens have in front takes away what it covers.
  Bytes Draw(const CZR_Matrix& toPixels, const CZR_Rect& area, bool softEdges) const;

 private:
  bool DrawPieces(CZR_DrawContext& context, const CZR_Matrix& toPixels, const CZR_Rect& area, bool softEdges) const;
  void TakeGreys(const CZR_DrawContext& context, std::uint8_t* greys, long stride) const;

  Pieces m_pieces;
  std::size_t m_pen;
  int m_shift;  // is added to every color, for the contrast
  mutable Picture::Decoded m_decoded;
};
