/*
 * Draws marks into the shapes of a MarkSheet, together with the extras that single layouts ask for
 * through `addOwn`. Whatever is drawn passes through AddSolid, which appends one shape and returns
 * its box; callers restyle that shape as the last in the list, so they must do so before adding
 * another. Drawing uses 96 units an inch, while the boxes in `built.corners`, its area and its
 * rectangle are in inches, hence the scaling between them. Second discs extend a mark that is
 * already listed, so the corners have to be built before them.
 */
#include "cutting/marks/MarkFigures.h"

#include "document/objects/ObjectFamily.h"
#include "document/objects/VyrnObjectShape.h"
#include "geometry/Boxes.h"
#include "pathops/PlainShapes.h"
#include "text/Typing.h"

namespace {

using Line = MarkSheet::Line;

constexpr double kGap = 6;    // between the dot on a corner and its lines
constexpr double kStub = 10;  // by which lines run past a corner
// kSecondDisc is the distance between the centres of two discs.
constexpr double kDiscRadius = 2.5 * kUnitsPerMm, kSecondDisc = 20 * kUnitsPerMm;

// The lines of a figure in the top left corner, which is at 0, 0. Its legs have that length. Only the tick turns with
// the sheet; cutters have always got the others as they are, and crosses with shorter arms on their outer side.
std::vector<Line> LinesOf(MarkFigure figure, double leg, bool isVertical) {
  // The path goes once around and then repeats its first side, so that the open line leaves no
  // notch where it began.
  const Line dot{{-0.5, -0.5}, {0.5, -0.5}, {0.5, 0.5}, {-0.5, 0.5}, {-0.5, -0.5}, {0.5, -0.5}};
  // With a size of 3 mm the leg is 11.34 units: the arms of a cross end at 11.67 on the inner side
  // and at -9.40 on the outer one.
  const double inward = kGap + leg / 2, outward = -kGap - 0.3 * leg, tick = 6 * kUnitsPerMm;
  switch (figure) {
    case MarkFigure::GappedL:
      return {{{kGap, 0}, {leg - kGap, 0}}, {{0, kGap}, {0, leg - kGap}}, dot};
    case MarkFigure::StubbedL:
      return {{{leg, 0}, {-kStub, 0}}, {{0, -kStub}, {0, leg}}};
    // Open towards the middle of the sheet sideways, while U is open towards it up or down.
    case MarkFigure::Bracket:
      return {{{leg, 0}, {0, 0}, {0, leg}, {leg, leg}}};
    case MarkFigure::U:
      return {{{0, leg}, {0, 0}, {leg, 0}, {leg, leg}}};
    case MarkFigure::Cross:
      return {{{kGap, 0}, {inward, 0}},
              {{0, kGap}, {0, inward}},
              {{-kGap, 0}, {outward, 0}},
              {{0, -kGap}, {0, outward}},
              dot};
    case MarkFigure::Tick:
      if (isVertical) return {{{0, -leg / 2}, {0, leg / 2}}, {{0, 0}, {tick, 0}}};
      return {{{-leg / 2, 0}, {leg / 2, 0}}, {{0, 0}, {0, tick}}};
    default:
      return {{{0, leg}, {0, 0}, {leg, 0}}};
  }
}

}  // namespace

// Figures are described for the top left corner, where positive numbers point into the sheet.
// `place` flips the signs for the others: at the bottom right, 10, 0 lies 10 units left of the
// corner.
CZR_DoubleRect MarkSheet::AddFigure(MarkFigure figure, Corner corner, Point at) {
  const auto place = [&](Point local) {
    return at + Point{ZR_IsLeft(corner) ? local.x : -local.x, ZR_IsTop(corner) ? local.y : -local.y};
  };
  constexpr bool kIsOutlined = true;
  // Has one corner on the mark's corner and extends inwards. A Disc, in contrast, is centred on
  // the corner.
  const auto square = [&](double side) { return ZR_BoxBetween(at, place({side, side})); };
  switch (figure) {
    case MarkFigure::Square:
      return AddBar(square(GetSize()));
    case MarkFigure::SmallSquare:
      return AddSolid([&](CZR_VyrnPathList& paths) { paths.AddRect(square(5 * kUnitsPerMm)); }, kIsOutlined);
    case MarkFigure::InnerDisc:
      return AddSolid([&](CZR_VyrnPathList& paths) { paths.AddCircle(square(GetSize())); }, kIsOutlined);
    case MarkFigure::Disc:
      return AddDisc(at);
    default:
      std::vector<Line> lines = LinesOf(figure, GetSize(), isVertical);
      for (Line& line : lines) std::ranges::transform(line, line.begin(), place);
      return AddLines(lines);
  }
}

// The bounds must be updated after `build` has filled the paths, since they are what the caller
// gets. Without the outline a shape ends exactly at its path.
CZR_DoubleRect MarkSheet::AddSolid(const std::function<void(CZR_VyrnPathList&)>& build, bool isOutlined) {
  CZR_VyrnObject& shape = *built.shapes.emplace_back(std::make_unique<CZR_VyrnObjectShape>());
  build(shape.GetPathList());
  shape.GetPathList().UpdateBoundsAndNotify();
  shape.SetFillColor(CZR_Color());
  shape.SetStrokeColor(CZR_Color());
  shape.SetStrokeType(isOutlined ? StrokeType::Color : StrokeType::None);
  return shape.GetBounds();
}

CZR_DoubleRect MarkSheet::AddLines(const std::vector<Line>& lines) {
  // The box is taken before the stroke width is set below, so it does not reflect the thickness of
  // the lines.
  const CZR_DoubleRect box = AddSolid(
      [&](CZR_VyrnPathList& paths) {
        for (const Line& line : lines) {
          for (const Point at : line) paths.LineTo(at.x, at.y);
          paths.EndPath(PathEnd::Open);
        }
      },
      true);
  // Open paths would otherwise be filled, and an L would become a triangle.
  built.shapes.back()->SetFillType(FillType::None);
  built.shapes.back()->SetStrokeWidth(values.thickness * kUnitsPerMm);
  return box;
}

CZR_DoubleRect MarkSheet::AddBar(const CZR_DoubleRect& box) {
  return AddSolid([&](CZR_VyrnPathList& paths) { paths.AddRect(box); });
}

CZR_DoubleRect MarkSheet::AddDisc(Point center) {
  return AddSolid([&](CZR_VyrnPathList& paths) { paths.AddCircle(ZR_BoxAround(center, kDiscRadius)); });
}

// Draws nothing if that corner has no mark. Otherwise the mark's box grows to hold both discs.
void MarkSheet::AddSecondDisc(Corner of, Point center) {
  const auto mark = std::ranges::find(built.corners, of, &BuiltMarks::CornerMark::corner);
  if (mark != built.corners.end()) mark->box.Include(ZR_ScaledBox(AddDisc(center), 1 / kUnitsPerInch));
}

// Gives an empty box and leaves `paths` alone if the text cannot be made or converted. The box is
// that of the whole list, so pass an empty one to measure the text alone.
CZR_DoubleRect ZR_BuildLetters(CZR_VyrnPathList& paths, std::string_view text, double inches) {
  const TextPtr typed = ZR_MakeText(text, {.size = inches}, TextKind::Straight);
  const ObjectPtr shapes = typed ? ZR_ConvertText(*typed, ObjectKind::Group) : nullptr;
  if (!shapes) return {};
  // These pointers lead into `shapes`, which has to live until the loop is done.
  std::vector<CZR_VyrnObject*> letters;
  ZR_CollectLeaves(*shapes, letters, false, false);
  for (const CZR_VyrnObject* letter : letters) paths.AddPathCopies(letter->GetPathList());
  paths.CommitPositions();
  paths.RecomputeBounds();
  return paths.GetCurveBounds();
}

void ZR_AddFeedArrow(MarkSheet& sheet) {
  if (sheet.values.placement == MarkPlacement::TwoAcross) return;
  const Point corner{sheet.frame.right, sheet.isVertical ? sheet.frame.bottom : sheet.frame.top};
  sheet.AddSolid([&](CZR_VyrnPathList& paths) {
    // The first point is the tip. On a vertical sheet it lies 30 units below the frame and the
    // base 50 below, so the arrow points up at the bottom edge; otherwise x and y are swapped, and
    // it points left at the right edge.
    for (const Point by : {Point{30, 30}, {20, 50}, {40, 50}}) {
      const Point at = corner + (sheet.isVertical ? Point{-by.x, by.y} : Point{by.y, by.x});
      paths.LineTo(at.x, at.y);
    }
    paths.EndPath(PathEnd::Close);
  });
  constexpr double kGrey = 0xAA / 255.;
  sheet.built.shapes.back()->SetFillColor(CZR_Color(kGrey, kGrey, kGrey));
}

// An L that opens to the top right, in whichever corner it lies.
void ZR_AddSingleMark(MarkSheet& sheet) {
  using enum MarkPlacement;
  const MarkPlacement placement = sheet.values.placement;
  const bool isRight = placement == OneTopRight || placement == OneBottomRight;
  const bool isLow = placement == OneBottomLeft || placement == OneBottomRight;
  // A placement that names no single corner, such as Paper, puts the mark at the top left of the
  // whole area.
  const CZR_DoubleRect frame =
      isRight || isLow || placement == OneTopLeft ? sheet.frame : ZR_ScaledBox(sheet.built.area, kUnitsPerInch);
  // The legs run up and to the right from here and end on the frame. With 12.7 mm, which is 48
  // units, and a top right corner at 800, 0, the elbow is at 752, 48.
  const Point elbow{isRight ? frame.right - sheet.GetSize() : frame.left,
                    isLow ? frame.bottom : frame.top + sheet.GetSize()};
  const Corner corner = isLow ? (isRight ? BottomRight : BottomLeft) : (isRight ? TopRight : TopLeft);
  // The figure is always drawn as for the bottom left, which gives the L its direction, but it is
  // listed under the corner where it lies.
  sheet.built.corners.push_back(
      {corner, ZR_ScaledBox(sheet.AddFigure(MarkFigure::L, BottomLeft, elbow), 1 / kUnitsPerInch)});
}

void ZR_AddSensorBar(MarkSheet& sheet) {
  constexpr double kInset = 10 * kUnitsPerMm, kNear = 3.5 * kUnitsPerMm, kFar = 6.5 * kUnitsPerMm;
  const auto [left, top, right, bottom] = sheet.frame;
  // The bar is 3 mm thick, lies 3.5 mm inside the edge and stops 10 mm short of the frame at both
  // ends. Squares of the usual 3 mm therefore end half a millimetre before it.
  sheet.AddBar(sheet.isVertical ? CZR_DoubleRect{left + kInset, bottom - kFar, right - kInset, bottom - kNear}
                                : CZR_DoubleRect{right - kFar, top + kInset, right - kNear, bottom - kInset});
}

void ZR_AddStartDisc(MarkSheet& sheet) {
  const auto [left, top, right, bottom] = sheet.frame;
  // On a vertical sheet the second disc lies above the bottom right one, within the frame;
  // otherwise it lies left of the top left one, outside of it.
  if (sheet.isVertical)
    sheet.AddSecondDisc(BottomRight, {right, bottom - kSecondDisc});
  else
    sheet.AddSecondDisc(TopLeft, {left - kSecondDisc, top});
}

void ZR_AddSheetStartDiscs(MarkSheet& sheet) {
  if (sheet.isVertical) return sheet.AddSecondDisc(TopRight, {sheet.frame.right, sheet.frame.top + kSecondDisc});
  constexpr double kEdge = 5 * kUnitsPerMm;
  // These places are partly counted from the zero point and not from the frame: this centre is at
  // 5 - 20 = -15 mm down, the next one at 5 + 20 = 25 mm across.
  sheet.AddSecondDisc(TopLeft, {sheet.frame.left, kEdge - kSecondDisc});
  sheet.AddSecondDisc(BottomLeft, {kEdge + kSecondDisc, sheet.built.rectangle.bottom * kUnitsPerInch});
}
