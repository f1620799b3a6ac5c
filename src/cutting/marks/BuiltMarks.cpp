// The marks of a page: where they lie, their shapes, and what follows from where they were found.
#include "cutting/marks/MarkFigures.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"
#include "geometry/Boxes.h"

namespace {

using enum MarkOffsetType;
using Margins = CZR_DoubleRect;  // outward, for each side

constexpr double kMm = 1 / 25.4;

constexpr Margins All(double margin) { return {margin, margin, margin, margin}; }

CZR_DoubleRect Widen(const CZR_DoubleRect& box, const Margins& by) {
  return {box.left - by.left, box.top - by.top, box.right + by.right, box.bottom + by.bottom};
}

// Where the marks of a page lie: inches.
struct MarkFrame {
  CZR_DoubleRect area{};       // the area that the margins count from
  CZR_DoubleRect rectangle{};  // as the cutter is told of it
  Corners corners{};
};

MarkFrame Around(const CZR_DoubleRect& area, const Margins& margins = {}) {
  const auto [left, top, right, bottom] = Widen(area, margins);
  return {area, {left, top, right, bottom}, {{{left, top}, {right, top}, {right, bottom}, {left, bottom}}}};
}

// The part of an object's box that the groups which clip it leave. None: nothing of it is seen.
std::optional<CZR_DoubleRect> FindSeenBox(const CZR_VyrnObject& object) {
  if (object.IsEmpty()) return std::nullopt;
  CZR_DoubleRect box = object.GetBounds();
  for (const CZR_VyrnObject* group = object.GetParent(); group; group = group->GetParent()) {
    if (!ZR_IsClipping(*group)) continue;
    if (!box.Overlaps(group->GetBounds())) return std::nullopt;
    box = ZR_Intersect(box, group->GetBounds());
  }
  return box;
}

std::optional<CZR_DoubleRect> ArtworkArea(CZR_VyrnPage& page, bool selectedOnly) {
  std::vector<CZR_VyrnObject*> objects;
  ZR_CollectCuttable(page.GetRoot(), objects);
  if (selectedOnly) std::erase_if(objects, [](const CZR_VyrnObject* object) { return !object->IsSelected(); });
  std::optional<CZR_DoubleRect> area;
  for (const CZR_VyrnObject* const object : objects) {
    const std::optional<CZR_DoubleRect> box = FindSeenBox(*object);
    if (box && !area) area = box;
    if (box) area->Include(*box);
  }
  return area ? std::optional(ZR_ScaledBox(*area, 1 / kUnitsPerInch)) : std::nullopt;
}

// On a horizontal mat the sheet lies turned at its bottom, as it is printed.
CZR_DoubleRect PageArea(MarkPageArea kind, const DocumentMat& mat, const MarkSetting& setting) {
  const bool isVertical = mat.GetOrientation() == DocumentMat::Vertical;
  const bool isWhole = kind == MarkPageArea::Paper || (kind == MarkPageArea::PaperWhenVertical && isVertical);
  const CZR_DoubleRect area = isWhole ? CZR_DoubleRect{0, 0, setting.paper.x, setting.paper.y} : setting.printable;
  if (isVertical) return area;
  const double height = mat.GetOrientedMatSize().y;
  return {area.top, height - area.right, area.bottom, height - area.left};
}

Margins KovMargins(Margins margins, bool arePagesOwn, MarkOffsetType type, double size, bool isVertical) {
  if (type == InsideMat) {
    const double leading = !arePagesOwn ? kKovMatOffset + size : isVertical ? margins.top : margins.left;
    return {isVertical ? -size : -leading, isVertical ? -leading : -size, -size, -size};
  }
  if (arePagesOwn) margins = {margins.left - size, margins.top - size, margins.right - size, margins.bottom - size};
  if (type == InsidePage) return ZR_ScaledBox(margins, -1);
  return {margins.left + size, margins.top + size, margins.right + size, margins.bottom + size};
}

Margins MarginsOf(const PageRegMarks& own, const MarkLayout& layout, const MarkValues& values, MarkOffsetType type,
                  bool isVertical) {
  const double size = values.size * kMm;
  const bool arePagesOwn = own.kind == PageRegMarks::Rectangle;
  const bool addsSize =
      layout.growth == MarkGrowth::Offset || (layout.growth == MarkGrowth::OffsetOfArtwork && type == AroundArtwork);
  Margins margins = arePagesOwn ? own.rectangle : All(values.offset + (addsSize ? size : 0));
  if (layout.growth == MarkGrowth::Kov) return KovMargins(margins, arePagesOwn, type, size, isVertical);
  if (layout.turnsPageMargins && !isVertical) margins = {margins.top, margins.right, margins.bottom, margins.left};
  if (type != AroundArtwork) margins = ZR_ScaledBox(margins, -1);
  if (layout.growth != MarkGrowth::Outward) return margins;
  return {margins.left + size, margins.top + size, margins.right + size, margins.bottom + size};
}

// The places on a mat that the cutter knows: inside its edges, and farther in where it is fed.
MarkFrame OnSheet(MarkGrowth kind, const CZR_DoubleRect& mat, bool isVertical) {
  constexpr double kEdge = -5 * kMm, kLeading = -70 * kMm;
  if (kind == MarkGrowth::Sheet) {
    return Around(mat, {isVertical ? kEdge : kLeading, isVertical ? kLeading : kEdge, kEdge, kEdge});
  }
  MarkFrame frame = Around(mat, All(2 * kEdge));
  frame.rectangle = Widen(mat, {kEdge, kEdge, isVertical ? kEdge : 2 * kEdge, isVertical ? 2 * kEdge : kEdge});
  return frame;
}

bool HasScannedSheet(const CZR_VyrnPage& page, const MarkLayout& layout) {
  return layout.knowsScannedSheet && page.GetScanBackground();
}

// None: they go around the artwork, and there is none.
std::optional<MarkFrame> FindMarkFrame(CZR_VyrnPage& page, const MarkLayout& layout, const MarkValues& values,
                                       const MarkSetting& setting) {
  const PageRegMarks& own = page.GetRegMarks();
  if (own.kind == PageRegMarks::Corners) {
    MarkFrame frame = Around({own.topLeft.x, own.topLeft.y, own.topRight.x, own.bottomLeft.y});
    if (layout.usesPagePoints) frame.corners = {own.topLeft, own.topRight, own.bottomRight, own.bottomLeft};
    return frame;
  }

  const DocumentMat& mat = page.GetDocument().GetMat();
  const bool isVertical = mat.GetOrientation() == DocumentMat::Vertical;
  std::optional area = CZR_DoubleRect{0, 0, mat.GetOrientedMatSize().x, mat.GetOrientedMatSize().y};
  if (HasScannedSheet(page, layout)) {
    constexpr double kSide = 305 * kMm;                        // of the sheet, whose marks stand 10 mm within it
    const double top = isVertical ? 0 : area->bottom - kSide;  // there lies all material on a horizontal mat
    return Around({0, top, kSide, top + kSide}, All(-10 * kMm));
  }
  if (layout.growth == MarkGrowth::Sheet || layout.growth == MarkGrowth::DiscSheet) {
    return OnSheet(layout.growth, *area, isVertical);
  }
  const MarkOffsetType type = layout.mustLieOnMaterial ? AroundArtwork : values.offsetType;
  if (type == InsidePage) area = PageArea(layout.pageArea, mat, setting);
  if (type == AroundArtwork) area = setting.artwork ? setting.artwork : ArtworkArea(page, setting.selectedOnly);
  if (!area) return std::nullopt;
  return Around(*area, MarginsOf(own, layout, values, type, isVertical));
}

constexpr Corner kCorners[] = {TopLeft, TopRight, BottomRight, BottomLeft};
constexpr std::uint32_t kBlack = 0, kGrey = 0x999999;

const char* NumbersOf(const MarkLayout& layout, MarkPlacement placement) {
  const auto row = std::ranges::find(layout.placedNumbers, placement, &PlacedNumbers::placement);
  return row == layout.placedNumbers.end() ? layout.numbers : row->numbers;
}

// A page that has marks of its own says how they are divided, too.
MarkValues WithPagesSegments(MarkValues values, const MarkLayout& layout, const PageRegMarks& own) {
  const bool isEven = layout.segments == MarkSegments::Even && layout.growth == MarkGrowth::None;
  const bool overrides = layout.hasBarcode && own.kind == PageRegMarks::Corners && (own.useSegmentX || own.useSegmentY);
  if (!overrides && !(isEven && own.kind != PageRegMarks::None)) return values;
  values.useSegmentsX = own.useSegmentX;
  values.useSegmentsY = own.useSegmentY;
  if (own.useSegmentX) values.segmentX = own.segmentX;
  if (own.useSegmentY) values.segmentY = own.segmentY;
  return values;
}

// On a horizontal mat the material lies at the bottom.
MarkError CheckMaterial(const CZR_DoubleRect& marks, const DocumentMat& mat) {
  const Point size = mat.GetOrientedMaterialSize();
  const double bottom = mat.GetOrientation() == DocumentMat::Vertical ? size.y : mat.GetOrientedMatSize().y;
  if (marks.bottom > bottom) return MarkError::PastBottom;
  if (marks.right > size.x) return MarkError::PastRight;
  if (marks.top < bottom - size.y) return MarkError::PastTop;
  return marks.left < 0 ? MarkError::PastLeft : MarkError::None;
}

CorrectionKind CorrectionOf(const MarkLayout& layout, const BuiltMarks& built, bool isVertical) {
  if (layout.correction != CorrectionKind::Falling) return layout.correction;
  if (built.corners.size() == 3) return CorrectionKind::ThreeMarks;
  return isVertical ? CorrectionKind::Falling : CorrectionKind::Rising;
}

void AddCorners(MarkSheet& sheet, const MarkLayout& layout, const Corners& at, const char* numbers) {
  BuiltMarks& built = sheet.built;
  for (const Corner corner : kCorners) {
    built.expected[corner] = {at[corner].x * built.stepsPerInch.x, at[corner].y * built.stepsPerInch.y};
    const std::size_t onSheet =
        sheet.isVertical ? corner : (corner + 1) % 4;  // of the upright sheet, which lies turned
    const char number = numbers[onSheet];
    if (number == '-') continue;
    const CZR_DoubleRect box = sheet.AddFigure(layout.figures[onSheet], corner, at[corner] * kUnitsPerInch);
    built.corners.push_back({corner, ZR_ScaledBox(box, 1 / kUnitsPerInch), std::string(number == ' ' ? 0 : 1, number)});
  }
}

// The way from where the first mark should be to the corner of the mat.
Point ShiftOf(const BuiltMarks& built, const DocumentMat& mat) {
  const bool isVertical = mat.GetOrientation() == DocumentMat::Vertical;
  const Point first = built.expected[isVertical ? BottomRight : TopRight], size = mat.GetOrientedMatSize();
  return Point{size.x, isVertical ? size.y : 0} - Point{first.x / built.stepsPerInch.x, first.y / built.stepsPerInch.y};
}

// Where the mark's label begins, on its baseline: units.
Point PlaceOfLabel(const BuiltMarks::CornerMark& mark) {
  const Point at{ZR_IsLeft(mark.corner) ? mark.box.left - 0.15 : mark.box.right + 0.1,
                 ZR_IsTop(mark.corner) ? mark.box.top + 0.1 : mark.box.bottom};
  return {std::trunc(at.x * kUnitsPerInch), std::trunc(at.y * kUnitsPerInch)};
}

void AddLine(CZR_DrawContext& context, Point fromInches, Point toInches) {
  context.MoveTo(fromInches.x * kUnitsPerInch, fromInches.y * kUnitsPerInch);
  context.LineTo(toInches.x * kUnitsPerInch, toInches.y * kUnitsPerInch);
}

}  // namespace

std::optional<BuiltMarks> CZR_VyrnRegMarks::BuildMarkShapes(CZR_VyrnPage& page, const MarkSetting& setting) const {
  const MarkLayout& layout = GetLayout();
  MarkValues values = WithPagesSegments(m_values, layout, page.GetRegMarks());
  if (setting.isInsidePage && values.offsetType == MarkOffsetType::AroundArtwork)
    values.offsetType = MarkOffsetType::InsidePage;
  const std::optional<MarkFrame> frame = FindMarkFrame(page, layout, values, setting);
  if (!frame) return std::nullopt;
  const DocumentMat& mat = page.GetDocument().GetMat();
  const bool isVertical = mat.GetOrientation() == DocumentMat::Vertical;
  const bool usesAll = layout.usesAllPageCorners && page.GetRegMarks().kind == PageRegMarks::Corners;

  BuiltMarks built{.area = frame->area,
                   .rectangle = frame->rectangle,
                   .stepsPerInch = setting.stepsPerInch,
                   .isFixedSheet = HasScannedSheet(page, layout),
                   .error = layout.mustLieOnMaterial ? CheckMaterial(frame->rectangle, mat) : MarkError::None};
  if (built.isFixedSheet) values.size = 10;    // millimetres, whatever the user has set: it was printed beforehand
  constexpr const char* kUnnumbered = "    ";  // a mark in each corner
  const char* const numbers = usesAll || built.isFixedSheet ? kUnnumbered : NumbersOf(layout, values.placement);
  const Corners& at = frame->corners;
  const CZR_DoubleRect through{at[TopLeft].x, at[TopLeft].y, at[TopRight].x, at[BottomLeft].y};
  MarkSheet sheet{built, values, ZR_ScaledBox(through, kUnitsPerInch), isVertical};
  AddCorners(sheet, layout, at, numbers);
  if (!built.isFixedSheet) ZR_AddSegmentMarks(sheet, layout.segments);
  if (layout.addOwn) layout.addOwn(sheet);
  if (layout.hasBarcode && values.showsBarcode) ZR_AddBarcodes(sheet, m_name);

  built.correction = usesAll ? CorrectionKind::FourMarks : CorrectionOf(layout, built, isVertical);
  if (built.correction == CorrectionKind::Shift) built.shift = ShiftOf(built, mat);
  return built;
}

void CZR_VyrnRegMarks::DrawCrossMark(CZR_DrawContext& context, Point inches) const {
  constexpr double kGap = 0.07, kDot = 0.02;
  context.Save();
  for (const Point along : {Point{1, 0}, Point{-1, 0}, Point{0, 1}, Point{0, -1}}) {
    AddLine(context, inches + along * kGap, inches + along * (kGap + m_values.size / 25.4 / 2));
  }
  context.Stroke();
  const auto whole = [](double at) { return std::trunc(at * kUnitsPerInch); };
  context.FillRect({whole(inches.x - kDot), whole(inches.y - kDot), whole(inches.x + kDot), whole(inches.y + kDot)},
                   kBlack);
  context.Restore();
}

void BuiltMarks::Draw(CZR_DrawContext& context, bool forPrint) const {
  context.Save();
  for (const ObjectPtr& shape : shapes) shape->Draw(context, DrawFlags::Stroke | DrawFlags::Fill, {});
  context.SetColor(forPrint ? kGrey : kBlack);
  for (const CornerMark& mark : corners) context.DrawText(mark.label, PlaceOfLabel(mark).x, PlaceOfLabel(mark).y);
  context.Restore();
}

void BuiltMarks::AddNumberShapes() {
  constexpr double kSize = 12 / kUnitsPerInch;
  const MarkValues values;
  MarkSheet sheet{*this, values, {}, true};
  for (const CornerMark& mark : corners) {
    if (mark.label.empty()) continue;
    sheet.AddSolid([&](CZR_VyrnPathList& paths) {
      const CZR_DoubleRect box = ZR_BuildLetters(paths, mark.label, kSize);
      const Point by = PlaceOfLabel(mark) - Point{box.left, box.bottom};
      paths.TransformOriginals(CZR_Matrix::Translation(by.x, by.y));
    });
    shapes.back()->SetFillColor(CZR_Color(kGrey));
  }
}

void BuiltMarks::DrawGuideLines(CZR_DrawContext& context, DocumentMat::Orientation orientation) const {
  const auto [left, top, right, bottom] = rectangle;
  context.Save();
  context.SetColor(kBlack);
  context.SetLineWidth(1);
  if (orientation == DocumentMat::Horizontal) {
    AddLine(context, {left - 2, bottom}, {left - 2, bottom - 1});
    AddLine(context, {right + 2, top}, {right + 2, top + 1});
  } else {
    AddLine(context, {left, top - 2}, {left + 1, top - 2});
    AddLine(context, {right, bottom + 2}, {right - 1, bottom + 2});
  }
  context.Stroke();
  context.Restore();
}

CZR_DoubleRect BuiltMarks::GetOverhang(const CZR_DoubleRect& printable) const {
  const auto past = [](double inches) { return inches > 0.005 ? inches : 0; };  // no printer is truer
  const CZR_DoubleRect all = corners.empty() ? printable : ZR_UniteBoxes(corners, &CornerMark::box);
  return {past(printable.left - all.left), past(printable.top - all.top), past(all.right - printable.right),
          past(all.bottom - printable.bottom)};
}

std::optional<RegMarkCorrection> BuiltMarks::CorrectPoint(Corners measured) const {
  if (correction == CorrectionKind::Shift) return RegMarkCorrection{.offset = shift};
  Corners wanted = expected;
  for (const Corner corner : kCorners) {
    const bool isWithoutMark = std::ranges::count(corners, corner, &CornerMark::corner) == 0;
    if (corners.size() != 3 || !isWithoutMark) continue;
    for (Corners* const sheet : {&measured, &wanted})  // it completes the parallelogram
      (*sheet)[corner] = (*sheet)[(corner + 1) % 4] + (*sheet)[(corner + 3) % 4] - (*sheet)[(corner + 2) % 4];
  }
  const auto inInches = [this](Corners steps) {
    for (Point& at : steps) at = {at.x / stepsPerInch.x, at.y / stepsPerInch.y};
    return steps;
  };
  return ZR_Correct(correction, inInches(wanted), inInches(measured));
}
