#include "cutting/jobs/JobLook.h"

#include <unordered_set>

#include "document/objects/ObjectCollect.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"
#include "draw/DrawPath.h"
#include "geometry/Boxes.h"

namespace {

// These colors are far from red, blue and amber, which are those of lines. They are 0xRRGGBB: see RgbOf.
constexpr unsigned kPale[CutPiece::kColors]{0xC9ECCB, 0xF0D3E6, 0xC8ECEC, 0xF4D9C2,
                                            0xDDD3F0, 0xE5EDBE, 0xD9E0E8, 0xEAD9A8};

constexpr double kPart = 0.4;  // of a color that is shown pale

constexpr Rgb RgbOf(unsigned color) {
  return {double(color >> 16) / 255, double(color >> 8 & 255) / 255, double(color & 255) / 255};
}

// White film is gray, as the mat is white.
Rgb ShowFilm(const CZR_Color& color) {
  static constexpr double kWhitest = 0.85;
  const auto mix = [](double part) { return 1 - kPart + kPart * std::min(part, kWhitest); };
  const auto [red, green, blue] = color.GetRGB();
  return {mix(red), mix(green), mix(blue)};
}

// Points that are less than a part of a pixel apart are left out, as a plate may have thousands of holes.
void AddRing(CZR_DrawContext& context, const Sweep::Path::Polyline& ring, const CZR_DoubleRect& seen) {
  if (!ZR_UniteBoxes(ring, [](Point at) { return ZR_BoxAround(at, 0); }).Overlaps(seen)) return;
  const double least = 0.3 / context.GetScale();
  Point last = ring[0];
  context.MoveTo(last.x, last.y);
  for (const Point at : std::span(ring).subspan(1)) {
    if (std::abs(at.x - last.x) < least && std::abs(at.y - last.y) < least) continue;
    context.LineTo(at.x, at.y);
    last = at;
  }
  context.ClosePath();
}

void DrawPieces(CZR_DrawContext& context, std::span<const CutPiece> pieces, bool showsFilms,
                const CZR_DoubleRect& seen) {
  context.SetFillRule(1);
  for (const CutPiece& piece : pieces) {
    if (piece.kind == CutPiece::Hole || !piece.box.Overlaps(seen)) continue;
    AddRing(context, piece.face.outline, seen);
    for (const Sweep::Path::Polyline& opening : piece.face.openings) AddRing(context, opening, seen);
    context.SetColor(piece.film && showsFilms ? ShowFilm(*piece.film) : RgbOf(kPale[piece.color]));
    context.Fill();
  }
}

// Draws what is printed in pale colors. Clipped photographs are seen only within their clip.
void DrawPale(CZR_DrawContext& context, const CutObjects& print, const CZR_DoubleRect& seen) {
  constexpr auto kAsPrinted = DrawFlags::Stroke | DrawFlags::Fill;
  const auto isOnlyCut = [](const CZR_VyrnObject& leaf) { return !ZR_IsPrintable(leaf); };
  context.PushGroup();
  for (const CZR_VyrnObject* const object : print) {
    if (ZR_GetPaintedBox(*object).Overlaps(seen)) ZR_DrawTree(*object, context, kAsPrinted, {}, isOnlyCut);
  }
  context.PushGroup();
  context.FillAllReplace(0, kPart);
  context.PopGroupAndMask(context.PopGroup());
}

// Holes are drawn larger when zoomed out, so that each can be seen.
void AddHoles(CZR_DrawContext& context, const CZR_VyrnPath& pierced) {
  const double radius = 1 / context.GetScale();
  for (const CZR_VyrnPathPoint* const hole : pierced.GetPoints()) {
    context.MoveTo(hole->position.x + radius, hole->position.y);
    context.AddCircle(hole->position.x, hole->position.y, radius);
  }
}

void StrokeAll(CZR_DrawContext& context, const CutObjects& objects, const CZR_DoubleRect& seen) {
  for (const CZR_VyrnObject* const object : objects) {
    if (!object->GetBounds().Overlaps(seen)) continue;
    for (const CutPath& each : ZR_ListCutPaths({&object, 1})) {
      if (!each.path->GetNodeBounds().Overlaps(seen)) continue;
      if (each.path->pierce)
        AddHoles(context, *each.path);
      else
        ZR_AddPath(context, *each.path);
      context.Stroke();
    }
  }
}

// Marks an object in amber. The mark is as broad as the line on the mat, even if only the middle of the line is cut.
void Mark(CZR_DrawContext& context, CZR_VyrnObject& object, const CZR_DoubleRect& seen) {
  constexpr double kLeast = 6;  // points
  const double seenWidth = ZR_HasVisibleStroke(object) ? object.GetOwn(Attributes::StrokeWidth) : 0;
  const double width = std::max(kLeast / context.GetScale(), seenWidth);
  context.SetLineWidth(width);
  context.SetColor(JobLook::kDoubtful);
  StrokeAll(context, {&object}, ZR_Inset(seen, -width));
}

// Draws a pale band below each line in the color of its pen. If the line itself had that color, a red one would look
// like a cut.
void UnderlayPens(CZR_DrawContext& context, const CutObjects& drawn, const CZR_DoubleRect& seen) {
  constexpr double kBand = 6;  // points
  constexpr double kStrength = 0.6;
  const double width = kBand / context.GetScale();
  context.SetLineWidth(width);
  for (CZR_VyrnObject* const each : drawn) {
    if (!ZR_HasVisibleStroke(*each)) continue;
    context.SetColorAlpha(each->GetStrokeColor().value.GetPacked(), kStrength);
    StrokeAll(context, {each}, ZR_Inset(seen, -width));
  }
}

}  // namespace

JobLook ZR_FindLook(const CZR_VyrnCutJobList& jobs, const CZR_VyrnCutter& cutter, const CZR_VyrnCutJob* only) {
  JobLook look{.pieces = ZR_FindPieces(jobs, cutter, only)};
  std::unordered_set<const CZR_VyrnObject*> met;  // several jobs may have the same object
  for (const CZR_VyrnCutJob& job : jobs.GetJobs()) {
    if (only && only != &job) continue;
    for (CZR_VyrnObject* const object : job.objects) {
      if (!met.insert(object).second) continue;
      (ZR_IsByPen(*object, job, cutter) ? look.pen : look.knife).push_back(object);
    }
  }
  if (only) return look;
  look.leftOut = jobs.FindNotCut(cutter);
  std::ranges::copy(jobs.FindBeyond(cutter), std::back_inserter(look.leftOut));
  return look;
}

void JobLook::Draw(CZR_DrawContext& context, const CZR_DoubleRect& seen) const {
  constexpr double kDash = 4;  // points
  const double point = 1 / context.GetScale();
  context.Save();
  DrawPieces(context, pieces, print.empty(), seen);  // a print has its own colors
  if (!print.empty()) DrawPale(context, print, seen);
  context.SetMiterLimit(1);  // no spikes at sharp corners
  context.SetLineWidth(2 * point);
  context.SetColor(kMark);
  StrokeAll(context, marks, seen);
  for (CZR_VyrnObject* const each : doubtful) Mark(context, *each, seen);
  if (showsPens) UnderlayPens(context, pen, seen);
  context.SetLineWidth(point);
  context.SetColor(kKnife);
  StrokeAll(context, knife, seen);
  context.SetColor(kPen);
  StrokeAll(context, pen, seen);
  context.SetDash(std::array{kDash * point, kDash * point});
  context.SetColor(kLeftOut);
  StrokeAll(context, leftOut, seen);
  context.Restore();
}
