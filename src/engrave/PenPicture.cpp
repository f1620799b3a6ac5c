/*
 * Renders what one pen engraves into grey bytes on white. Group lists the shown pieces of a job
 * back to front; a picture built on that list draws its own pen's pieces, and lets those of other
 * pens cut away what lies below them. Draw works in strips, each on its own surface, and gathers
 * their pixels in one buffer. The list holds bare pointers, so the job's objects have to outlive
 * it.
 */
#include "engrave/PenPicture.h"

#include <cairo.h>

#include <cmath>

#include "document/objects/ObjectCollect.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"

namespace {

constexpr long kWidestSurface = 16384;
constexpr DrawFlags kFlags = DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::Members | DrawFlags::FullResolution;

// Nothing scales the scratch context, so the extents come out in units. Cairo measures the stroke,
// since a miter can reach further than half the line width.
CZR_DoubleRect GetInkedBox(const CZR_VyrnObject& object, CZR_DrawContext& scratch) {
  CZR_DoubleRect box = ZR_GetOutlineBounds(object);
  if (!ZR_HasVisibleStroke(object)) return box;
  object.Draw(scratch, DrawFlags::PathOnly | DrawFlags::Members, {});
  scratch.SetLineWidth(object.GetOwn(Attributes::StrokeWidth));
  scratch.SetLineCap(int(object.GetOwn(Attributes::StrokeCap)));
  scratch.SetLineJoin(int(object.GetOwn(Attributes::StrokeJoin)));
  scratch.SetMiterLimit(object.GetOwn(Attributes::StrokeMiter));
  CZR_DoubleRect stroke;
  cairo_stroke_extents(scratch.GetCairo(), &stroke.left, &stroke.top, &stroke.right, &stroke.bottom);
  // Scratch serves one object after another: a path left here would count in the next one's
  // extents.
  cairo_new_path(scratch.GetCairo());
  // For a path without ink cairo gives zeros, and including them would stretch the box to the
  // origin.
  if (stroke.Width() > 0) box.Include(stroke);
  return box;
}

// Keeps groups small: the context makes them as large as its clip.
void ClipAround(const CZR_DoubleRect& box, CZR_DrawContext& context) {
  context.ClipRect(box.left - 1, box.top - 1, box.Width() + 2, box.Height() + 2);
}

void DrawAsOnMat(const CZR_VyrnObject& object, CZR_DrawContext& context) {
  ZR_DrawAsClipped(object, context, kFlags, {});
}

// Draws the object into a group, and takes that away: by itself it would set its own operator.
void Erase(const CZR_VyrnObject& object, const CZR_DoubleRect& box, CZR_DrawContext& context) {
  context.Save();
  ClipAround(box, context);
  context.PushGroup();
  DrawAsOnMat(object, context);
  cairo_pop_group_to_source(context.GetCairo());
  // Keeps the share that the group leaves open: under alpha 255 nothing stays, under 128 about
  // half.
  cairo_set_operator(context.GetCairo(), CAIRO_OPERATOR_DEST_OUT);
  cairo_paint(context.GetCairo());
  context.Restore();
}

}  // namespace

PenPicture::Pieces PenPicture::Group(const EngraveJob& job) {
  CZR_DrawContext scratch;
  scratch.CreateSurface(1, 1, SurfaceKind::Mask);
  std::vector<Piece> pieces;
  // Keeps the order of the raster objects, which DrawPieces needs to let front pieces cover those
  // behind.
  for (const CZR_VyrnObject* const object : job.rasterObjects) {
    if (const auto box = ZR_GetShownPart(*object, GetInkedBox(*object, scratch)))
      pieces.push_back({object, ZR_FindRasterPen(*object, job.preset), *box});
  }
  return std::make_shared<const std::vector<Piece>>(std::move(pieces));
}

// Contrast becomes a shift of the colors for one-bit marking only. It rounds down: 50 gives 63,
// but -50 gives -64.
PenPicture::PenPicture(Pieces pieces, std::size_t pen, const CZR_VyrnEngravePreset& preset)
    : m_pieces(std::move(pieces)),
      m_pen(pen),
      m_shift(preset.markMode == MarkMode::OneBit ? int(std::floor(double(preset.contrast) * 0.01 * 127)) : 0) {}

std::vector<CZR_DoubleRect> PenPicture::ListOwnBoxes() const {
  std::vector<CZR_DoubleRect> boxes;
  for (const Piece& piece : *m_pieces) {
    if (piece.pen == m_pen) boxes.push_back(piece.box);
  }
  return boxes;
}

Bytes PenPicture::Draw(const CZR_Matrix& toPixels, const CZR_Rect& area, bool softEdges) const {
  Bytes greys(std::size_t(area.Width() * area.Height()), 255);
  // Each strip begins at its own column of the buffer, but steps by the full width: 40000 pixels
  // take strips of 16384, 16384 and 7232.
  for (long left = area.left; left < area.right; left += kWidestSurface) {
    CZR_DrawContext context;
    if (DrawPieces(context, toPixels, {left, area.top, std::min(left + kWidestSurface, area.right), area.bottom},
                   softEdges)) {
      TakeGreys(context, &greys[std::size_t(left - area.left)], area.Width());
    }
  }
  return greys;
}

// False: nothing of the pen is there, and no surface was made.
bool PenPicture::DrawPieces(CZR_DrawContext& context, const CZR_Matrix& toPixels, const CZR_Rect& area,
                            bool softEdges) const {
  const CZR_DoubleRect shown = ZR_MapBox(toPixels.GetInverse(), area);
  for (const Piece& piece : *m_pieces) {
    if (!shown.Overlaps(piece.box)) continue;
    if (piece.pen != m_pen) {
      // Without a surface, nothing of this pen lies below the piece.
      if (context.HasSurface()) Erase(*piece.object, piece.box, context);
      continue;
    }
    if (!context.HasSurface()) {
      if (!context.CreateSurface(area.Width(), area.Height(), SurfaceKind::Argb)) throw std::bad_alloc();
      m_decoded.Serve(context);
      if (!softEdges) cairo_set_antialias(context.GetCairo(), CAIRO_ANTIALIAS_NONE);
      // Units go through toPixels first, and then the strip's corner moves to the surface's
      // origin. In the other order, the shift would be scaled, too.
      context.Translate(double(-area.left), double(-area.top));
      context.Transform(toPixels);
    }
    context.Save();
    ClipAround(piece.box, context);
    DrawAsOnMat(*piece.object, context);
    context.Restore();
  }
  return context.HasSurface();
}

void PenPicture::TakeGreys(const CZR_DrawContext& context, std::uint8_t* greys, long stride) const {
  context.Flush();
  const long width = context.GetPixelWidth();
  for (long y = 0; y < context.GetPixelHeight(); ++y, greys += stride) {
    const std::uint8_t* pixel = context.GetPixelData() + y * context.GetStride();
    for (long x = 0; x < width; ++x, pixel += 4) {
      const int alpha = pixel[3];
      if (alpha == 0) continue;
      // Cairo's colors are already multiplied by alpha, so the shift is scaled alike and the
      // result kept within alpha: a shift of 63 at alpha 128 adds 31.
      const auto shifted = [&](int value) { return std::clamp(value + m_shift * alpha / 255, 0, alpha); };
      const int sum =
          m_shift == 0 ? pixel[0] + pixel[1] + pixel[2] : shifted(pixel[0]) + shifted(pixel[1]) + shifted(pixel[2]);
      // White shows through by what alpha leaves: black at alpha 128 gives 0 + 255 - 128 = 127.
      greys[x] = std::uint8_t(sum / 3 + 255 - alpha);
    }
  }
}
