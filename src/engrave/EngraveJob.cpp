/*
 * Sorts the objects of a job into those burnt as raster and those followed as lines, and works out
 * the transform from page units to the engraver's field in inches. The constructor's order
 * matters: the reach limits which objects are kept, their bounds start the search for the middle,
 * and mirroring needs that middle. The functions after it read the finished job to choose pens and
 * to tell cuts from other lines.
 */
#include "engrave/EngraveJob.h"

#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "draw/VyrnGradient.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"

namespace {

using Preset = CZR_VyrnEngravePreset;

bool HasStroke(const CZR_VyrnObject& object) { return object.GetStrokeType().value != StrokeType::None; }
bool IsStrokeWhite(const CZR_VyrnObject& object) {
  return (object.GetStrokeColor().value.GetPacked() & 0xFFFFFF) == 0xFFFFFF;
}
bool IsDrawn(const CZR_VyrnObject& object) { return object.GetCutDrawType().value == CutDrawType::Draw; }

// Images always count, and so do fills other than a plain colour, whatever the pens say. A colour
// fill needs its pen switched on, and an unfilled object needs a stroke that is drawn, not cut,
// and not white. The preset that takes all as raster lifts these conditions, but an unfilled
// object still needs a stroke.
bool IsRasterObject(const CZR_VyrnObject& object, const Preset& preset) {
  if (object.GetKind() == ObjectKind::Image) return true;
  const bool takesAll = preset.vectorFunction == Preset::kAllAsRaster;
  switch (object.GetFillType().value) {
    case FillType::Color:
      return takesAll || preset.pens[ZR_FindRasterPen(object, preset)].rasterEnabled;
    case FillType::None:
      return HasStroke(object) && (takesAll || (!IsStrokeWhite(object) && IsDrawn(object)));
    default:
      return true;
  }
}

// Independent of the fill, so an object with a fill and a cut outline can be in both lists.
bool IsVectorObject(const CZR_VyrnObject& object, const Preset& preset) {
  return HasStroke(object) && !IsStrokeWhite(object) && !IsDrawn(object) &&
         preset.vectorFunction != Preset::kAllAsRaster &&
         preset.pens[preset.pens.FindNearestPen(object.GetStrokeColor().value.GetPacked())].vectorEnabled;
}

// A fill on open paths shows only if the object says so; otherwise one closed path is enough.
bool IsFillSeen(const CZR_VyrnObject& object) {
  if (object.GetFillType().value == FillType::None || object.GetFillAlpha().value == 0) return false;
  if (object.GetOwn(Attributes::FillsOpen)) return true;
  return std::ranges::any_of(object.GetRenderPathList(RenderFlags::All).GetPaths(),
                             [](const auto& path) { return path->IsClosed(); });
}

// Whether nothing inside the outline is burnt: it has no fill, or a white one.
bool IsBlank(const CZR_VyrnObject& object) {
  const bool isWhite =
      object.GetFillType().value == FillType::Color && (object.GetFillColor().value.GetPacked() & 0xFFFFFF) == 0xFFFFFF;
  return object.GetFillType().value == FillType::None || isWhite;
}

// Works on a copy, so the caller's pens keep their switches.
Preset WithAllPens(Preset preset) {
  for (CZR_VyrnEngravePen& pen : preset.pens) pen.rasterEnabled = pen.vectorEnabled = true;
  return preset;
}

// Gives the pen that all burning stops agree on: stops nearest to pens 2 and 2 plus a white one
// give 2, while 2 and 5 give the default pen. So does a gradient in which nothing burns.
std::size_t FindGradientPen(const CZR_VyrnGradient& gradient, const CZR_VyrnEngravePenPalette& pens) {
  std::optional<std::size_t> common;
  for (const CZR_VyrnGradientStop& stop : gradient.GetStops()) {
    const unsigned color = stop.m_color.GetPacked() & 0xFFFFFF;
    if (color == 0xFFFFFF || stop.m_fOpacity == 0) continue;  // burns nothing
    const std::size_t pen = pens.FindNearestPen(color);
    if (common.value_or(pen) != pen) return pens.kDefaultPen;
    common = pen;
  }
  return common.value_or(pens.kDefaultPen);
}

}  // namespace

std::size_t ZR_FindRasterPen(const CZR_VyrnObject& object, const Preset& preset) {
  const CZR_VyrnEngravePenPalette& pens = preset.pens;
  if (preset.markMode != MarkMode::ByColor || object.GetKind() == ObjectKind::Image) return pens.kDefaultPen;
  // The fill can't be seen, so the stroke is what gets burnt, and its colour decides.
  if (HasStroke(object) && !IsFillSeen(object)) return pens.FindNearestPen(object.GetStrokeColor().value.GetPacked());
  const FillType fill = object.GetFillType().value;
  if (const GradientPtr gradient = object.GetGradient().value; gradient && fill == FillType::Gradient)
    return FindGradientPen(*gradient, pens);
  if (fill == FillType::Pattern && object.GetPatternObject()) return pens.kDefaultPen;
  return pens.FindNearestPen(object.GetFillColor().value.GetPacked());
}

// The field has the mat's sides swapped: a mat of 12 by 24 gives a field of 24 by 12.
Point ZR_GetEngraveField(const DocumentMat& mat) { return {mat.GetMatSize().y, mat.GetMatSize().x}; }

// For a vertical mat only the scale changes. Otherwise the page is also given a quarter turn and
// shifted, so that its origin lands at the far end of the field's x axis.
CZR_Matrix ZR_TurnPageToField(const DocumentMat& mat) {
  constexpr double kInch = 1 / kUnitsPerInch;
  if (mat.GetOrientation() == DocumentMat::Vertical) return CZR_Matrix::Scaling(kInch, kInch);
  return CZR_Matrix::Affine(0, kInch, -kInch, 0, ZR_GetEngraveField(mat).x, 0);
}

EngraveJob::EngraveJob(const CZR_VyrnCutJob& job, const DocumentMat& mat, const Preset& chosen,
                       CZR_Point<long> resolution)
    : preset(chosen), dpi(resolution), field(ZR_GetEngraveField(mat)), toField(ZR_TurnPageToField(mat)) {
  reach = ZR_BoxBetween({}, mat.GetOrientedMatSize() * kUnitsPerInch);
  if (job.tile) reach = ZR_CommonBox(reach, *job.tile);
  std::optional<CZR_DoubleRect> all;
  // Drops objects that are clipped away or out of reach, so that the bounds grow only by what is
  // burnt.
  const auto keep = [&](const CZR_VyrnObject* object, const std::optional<CZR_DoubleRect>& box, auto& list) {
    if (!box || !reach.Overlaps(*box)) return;
    list.push_back(object);
    if (all)
      all->Include(*box);
    else
      all = box;
  };
  // Raster objects come from the painted list and count with the part their clipping leaves
  // visible. Lines come from the other list and count with their whole outline.
  for (const CZR_VyrnObject* const each : job.painted) {
    if (IsRasterObject(*each, preset)) keep(each, ZR_GetShownPart(*each, ZR_GetOutlineBounds(*each)), rasterObjects);
  }
  for (const CZR_VyrnObject* const each : job.objects) {
    if (IsVectorObject(*each, preset)) keep(each, ZR_GetOutlineBounds(*each), vectorObjects);
  }
  if (all) bounds = ZR_CommonBox(*all, reach);
  const Preset withAllPens = WithAllPens(preset);  // another job may cut the pieces out
  for (const CZR_VyrnObject* const each : job.objects) {
    if (IsBlank(*each) && IsVectorObject(*each, withAllPens)) pieces.push_back(ZR_GetOutlineBounds(*each));
  }
  // Needs the reach and the bounds from above, and must come before MirrorAndCorrect, which
  // mirrors around it.
  middle = FindMiddle(job);
  opened = job.opened;
  MirrorAndCorrect(job, mat);
}

void EngraveJob::MirrorAndCorrect(const CZR_VyrnCutJob& job, const DocumentMat& mat) {
  // A selection is mirrored with the whole page: so it is burnt where it would be as a part of that.
  const Point axis = job.sheet && preset.GetPosition() != EngravePosition::Center ? FindMiddle(*job.sheet) : middle;
  // Mirrors at the axis by x' = 2a - x: with the axis at 5, a point at 3 goes to 7.
  if (preset.mirror) toField.Concat(CZR_Matrix::Affine(-1, 0, 0, 1, 2 * toField.TransformPoint(axis).x, 0));
  // The page's first corner stays where it is when the size is corrected.
  const double corner = ZR_TurnPageToField(mat).TransformPoint({}).x;
  toField.Translate(-corner, 0);
  // The corrections are in thousandths: 5 stretches by 1.005, and 0 changes nothing.
  toField.Scale(1 + double(preset.scalingX) / 1000, 1 + double(preset.scalingY) / 1000);
  toField.Translate(corner, 0);
}

// Counts objects whose pens are off, too: a user who engraves first and cuts later switches pens off in between, and
// both jobs must have the same middle.
Point EngraveJob::FindMiddle(const CZR_VyrnCutJob& job) const {
  const Preset all = WithAllPens(preset);
  // Starts from what this job burns and only ever grows from there.
  CZR_DoubleRect box = bounds;
  const auto include = [&](const std::optional<CZR_DoubleRect>& object) {
    if (object && reach.Overlaps(*object)) box.Include(ZR_CommonBox(*object, reach));
  };
  for (const CZR_VyrnObject* const each : job.painted) {
    if (IsRasterObject(*each, all)) include(ZR_GetShownPart(*each, ZR_GetOutlineBounds(*each)));
  }
  for (const CZR_VyrnObject* const each : job.objects) {
    if (IsVectorObject(*each, all)) include(ZR_GetOutlineBounds(*each));
  }
  return box.Center();
}

// Gives the shift to add in the field. When centred, it brings the middle to the start: a middle
// at 6, 4 and a start at 1, 1 give -5, -3.
Point EngraveJob::GetOffset() const {
  const Point start = preset.useOriginal ? Point{preset.posX, preset.posY} : Point();
  return preset.GetPosition() == EngravePosition::Center ? start - toField.TransformPoint(middle) : start;
}

CZR_DoubleRect ZR_GetOutlineBounds(const CZR_VyrnObject& object) {
  if (object.GetKind() == ObjectKind::Image) return object.GetBounds();
  return object.GetRenderPathList(RenderFlags::All).GetCurveBounds();
}

// Climbs through all parents and narrows the box at each clipping group, whose last child serves
// as the window. The window itself is not shown, and neither is anything that misses it; both give
// no box.
std::optional<CZR_DoubleRect> ZR_GetShownPart(const CZR_VyrnObject& object, CZR_DoubleRect box) {
  for (const CZR_VyrnObject* member = &object; member->GetParent(); member = member->GetParent()) {
    if (!ZR_IsClipping(*member->GetParent())) continue;
    const CZR_VyrnObject& front = *member->GetParent()->GetChildren().back();
    const CZR_DoubleRect window = ZR_GetPaintedBox(front);
    if (member == &front || !window.Overlaps(box)) return std::nullopt;
    box = ZR_CommonBox(box, window);
  }
  return box;
}

// Moves the edges of the first box into the second, so boxes that lie apart give an empty box on
// the second's edge and not an inverted one: 0 to 10 within 20 to 30 gives 20 to 20. The second
// box must have its edges in order, as std::clamp requires.
CZR_DoubleRect ZR_CommonBox(const CZR_DoubleRect& a, const CZR_DoubleRect& b) {
  return {std::clamp(a.left, b.left, b.right), std::clamp(a.top, b.top, b.bottom), std::clamp(a.right, b.left, b.right),
          std::clamp(a.bottom, b.top, b.bottom)};
}

// Inside a piece, a line in the engraving pen's colour is taken for a frame that should print; others cut holes.
std::vector<const CZR_VyrnObject*> ZR_FindCutsInStamps(const EngraveJob& job) {
  if (job.preset.markMode != MarkMode::Stamp) return {};
  const CZR_VyrnEngravePenPalette& pens = job.preset.pens;
  std::vector<const CZR_VyrnObject*> cuts;
  for (const CZR_VyrnObject* const line : job.vectorObjects) {
    const CZR_DoubleRect box = ZR_GetOutlineBounds(*line);
    // A blank line's own box is among the pieces, so a piece with an equal box must not count as
    // surrounding it.
    const bool isInPiece = std::ranges::any_of(
        job.pieces, [&box](const CZR_DoubleRect& piece) { return piece.Contains(box) && !box.Contains(piece); });
    const bool hasEngravingColor = pens.FindNearestPen(line->GetStrokeColor().value.GetPacked()) == pens.kDefaultPen;
    if (!IsBlank(*line) || (isInPiece && hasEngravingColor)) cuts.push_back(line);
  }
  return cuts;
}

// Groups the colours in use by the pen nearest to them. Fill colours count only when marking by
// colour, because ZR_FindRasterPen gives all raster objects the default pen in the other modes.
std::map<std::size_t, std::set<unsigned>> ZR_ListPenColors(const EngraveJob& job) {
  const CZR_VyrnEngravePenPalette& pens = job.preset.pens;
  std::map<std::size_t, std::set<unsigned>> colors;
  const auto add = [&](const CZR_Color& color) {
    const unsigned packed = color.GetPacked() & 0xFFFFFF;
    colors[pens.FindNearestPen(packed)].insert(packed);
  };
  for (const CZR_VyrnObject* const line : job.vectorObjects) add(line->GetStrokeColor().value);
  if (job.preset.markMode != MarkMode::ByColor) return colors;
  for (const CZR_VyrnObject* const each : job.rasterObjects) {
    if (each->GetKind() != ObjectKind::Image && each->GetFillType().value == FillType::Color)
      add(each->GetFillColor().value);
  }
  return colors;
}

// Power over speed, times the passes: 50 at speed 10 in 2 passes gives 10. The lower limits avoid
// a division by zero and count a repeat of 0 as one pass.
double ZR_GetBurn(const CZR_VyrnEngravePen& pen) {
  return pen.power / std::max(pen.speed, 0.1) * double(std::max(pen.repeat, 1L));
}

std::size_t ZR_FindCuttingPen(const CZR_VyrnEngravePenPalette& pens) {
  const auto burn = [](const CZR_VyrnEngravePen& pen) { return pen.vectorEnabled ? ZR_GetBurn(pen) : 0; };
  // The search starts at the second pen, so the palette needs at least two. The first pen wins
  // only if it is strictly stronger, and a tie among the others goes to the earlier one.
  const auto* const other = std::ranges::max_element(pens.begin() + 1, pens.end(), {}, burn);
  return burn(pens[0]) > burn(*other) ? 0 : std::size_t(other - pens.begin());
}

std::function<bool(const CZR_VyrnObject&)> ZR_FindScoredLines(std::span<const CZR_VyrnObject* const> lines,
                                                              const Preset& preset) {
  constexpr double kLittle = 0.25;  // of the strongest burn; pens that all cut through the same sheet differ less
  // Copies the pens, so the function that is returned does not depend on the preset staying alive.
  const auto burn = [pens = preset.pens](const CZR_VyrnObject& line) {
    return ZR_GetBurn(pens[pens.FindNearestPen(line.GetStrokeColor().value.GetPacked())]);
  };
  double most = 0;
  for (const CZR_VyrnObject* const line : lines) most = std::max(most, burn(*line));
  // If the strongest line burns at 40, lines at 10 or less count as scored.
  return [burn, most](const CZR_VyrnObject& line) { return burn(line) <= most * kLittle; };
}
