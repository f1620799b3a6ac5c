#include "document/verbs/Arrange.h"

#include <cmath>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/UndoAction_Vyrn.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"

namespace {

constexpr double kInset = 0.0625;  // inches that stay free around what is made to fit
constexpr double kInPlace = 1e-9;  // inches: what rounding leaves of an earlier move

struct Span {
  double start, length;
  double At(Edge edge) const { return start + length * (edge == Edge::Center ? 0.5 : edge == Edge::End ? 1 : 0); }
};

Span SpanOf(const CZR_DoubleRect& box, Axis axis) {
  return axis == Axis::X ? Span{box.left, box.Width()} : Span{box.top, box.Height()};
}

Span SpanOf(const CZR_VyrnObject& object, Axis axis) {
  const Span units = SpanOf(object.GetBounds(), axis);
  return {units.start / kUnitsPerInch, units.length / kUnitsPerInch};
}

void MoveBy(CZR_VyrnObject& object, Axis axis, double inches) {
  if (!std::isfinite(inches) || std::abs(inches) < kInPlace || object.IsEmpty()) return;
  ZR_Move(object, axis == Axis::X ? inches : 0, axis == Axis::Y ? inches : 0);
}

void RecordTransforms(const CZR_VyrnSelection& objects) {
  const CZR_VyrnPage* const page = objects.IsEmpty() ? nullptr : objects.GetAt(0)->GetPage();
  if (CZR_UndoAction_Vyrn* const action = page ? page->GetOpenAction() : nullptr)
    action->RecordTransforms(objects.GetObjects());
}

// The boxes of all that is seen. Layers have none, but what is in them has.
std::vector<CZR_DoubleRect> GetBoxesInInches(const CZR_VyrnPage& page) {
  std::vector<CZR_DoubleRect> boxes;
  page.GetRoot().Walk([&boxes](const CZR_VyrnObject& object) {
    if (!object.IsRoot() && !object.IsVisible()) return false;
    if (object.IsRoot() || (object.GetKind() == ObjectKind::Folder && !ZR_IsFromFile(object))) return true;
    boxes.push_back(ZR_ScaledBox(object.GetBounds(), 1 / kUnitsPerInch));
    return false;
  });
  return boxes;
}

// Looks for room row by row, from `at` on downwards, and gives the place to the right of all that lies in that row.
std::optional<Point> FindRoomInRows(std::span<const CZR_DoubleRect> taken, Point at, Point size, const Point& end) {
  constexpr double kGap = 0.125;  // inches
  while (at.y + size.y <= end.y) {
    Point free = at;
    for (const CZR_DoubleRect& box : taken) {
      if (box.right > at.x && box.bottom > at.y && box.top < at.y + size.y)
        free = {std::max(free.x, box.right + kGap), std::max(free.y, box.bottom + kGap)};
    }
    if (free.x + size.x <= end.x) return Point{free.x, at.y};
    if (free.y == at.y) break;  // the row is empty, and too narrow all the same
    at.y = free.y;
  }
  return std::nullopt;
}

}  // namespace

Point ZR_FindFreePlace(const CZR_VyrnPage& page, Point at, Point size) {
  constexpr double kAside = 0.25;  // inches
  const std::vector<CZR_DoubleRect> taken = GetBoxesInInches(page);
  const CZR_DoubleRect wanted{at.x, at.y, at.x + size.x, at.y + size.y};
  if (std::ranges::none_of(taken, [&](const CZR_DoubleRect& box) { return box.Overlaps(wanted); })) return at;
  const CZR_DoubleRect reach = ZR_GetOrientedUsableArea(page.GetDocument().GetMat());
  for (const Point from : {at, Point{reach.left, reach.top}}) {
    if (const auto room = FindRoomInRows(taken, from, size, {reach.right, reach.bottom})) return *room;
  }
  const auto begins = [&at](const CZR_DoubleRect& box) { return ZR_Distance({box.left, box.top}, at) < kAside / 2; };
  while (std::ranges::any_of(taken, begins)) at = at + Point{kAside, kAside};
  return at;
}

void ZR_Align(CZR_VyrnSelection& objects, Axis axis, Edge edge, const CZR_DoubleRect& to) {
  RecordTransforms(objects);
  const double line = SpanOf(to, axis).At(edge);
  for (CZR_VyrnObject* object : objects.GetObjects()) MoveBy(*object, axis, line - SpanOf(*object, axis).At(edge));
}

void ZR_Distribute(CZR_VyrnSelection& objects, Axis axis, Edge edge, const CZR_DoubleRect& within, bool skipFirst) {
  struct Placed {
    CZR_VyrnObject* object;
    Span span;
  };
  std::vector<Placed> row;
  double filled = 0;
  for (CZR_VyrnObject* object : objects.GetObjects().subspan(skipFirst && !objects.IsEmpty())) {
    const Span span = SpanOf(*object, axis);
    if (object->IsEmpty() || !std::isfinite(span.At(Edge::End))) continue;  // such an object has no place
    row.push_back({object, span});
    filled += span.length;
  }
  if (row.size() < 3) return;
  std::ranges::stable_sort(row, {}, [](const Placed& each) { return each.span.start; });
  RecordTransforms(objects);

  const Span room = SpanOf(within, axis);
  const double lastLength = row.back().span.length;
  const double first = Span{room.start, row.front().span.length}.At(edge);
  const double last = Span{room.At(Edge::End) - lastLength, lastLength}.At(edge);
  const double step = (edge == Edge::Gaps ? room.length - filled : last - first) / double(row.size() - 1);
  // Equal gaps: `step` is the gap, and `passed` the length of all objects before this one. Otherwise `step` leads from
  // one object's edge or center to the next one's.
  double index = 0, passed = 0;
  for (const auto& [object, span] : row) {
    MoveBy(*object, axis, first + index++ * step + passed - span.At(edge));
    if (edge == Edge::Gaps) passed += span.length;
  }
}

void ZR_Flip(CZR_VyrnSelection& objects, Axis axis) {
  RecordTransforms(objects);
  const Point center = objects.GetCenter();
  if (axis == Axis::X)
    objects.FlipHorizontal(center.x);
  else
    objects.FlipVertical(center.y);
  objects.RebuildEffects();
}

void ZR_FitToMat(CZR_VyrnSelection& objects, const DocumentMat& mat, bool scaleStroke) {
  const CZR_DoubleRect usable = ZR_GetOrientedUsableArea(mat);
  CZR_DoubleRect box{usable.left + kInset, usable.top + kInset, usable.right - kInset, usable.bottom - kInset};
  // Material that is smaller than this lies in the first corner of the mat: at the top left, or at the bottom left of a
  // horizontal mat. What the cutter leaves free at the mat's other edges, it then leaves free at those of the material.
  const Point material = mat.GetOrientedMaterialSize(), bare = mat.GetOrientedMatSize() - material;
  if (material.x < box.Width()) box.right -= bare.x;
  if (material.y < box.Height()) {
    if (mat.GetOrientation() == DocumentMat::Vertical)
      box.bottom -= bare.y;
    else
      box.top += bare.y;
  }
  if (!(box.Width() > 0 && box.Height() > 0)) return;  // the cutter's margins leave nothing of the material
  RecordTransforms(objects);
  objects.SetSize({.scaleStroke = scaleStroke}, box.Width(), box.Height());
  objects.RebuildEffects();
  objects.SetPosition(box.left, box.top);
}

void ZR_Stretch(CZR_VyrnObject& object, Point factors, Point fixed, bool scaleStroke) {
  ZR_Scale(object, factors.x, factors.y);
  ZR_Move(object, fixed.x * (1 - factors.x), fixed.y * (1 - factors.y));
  ZR_ScaleStrokeWidth(object, (factors.x + factors.y) / 2, scaleStroke);
  object.RebuildEffects();
}

void ZR_ShrinkToMat(const DocumentMat& mat, Point whole, CZR_VyrnObject& object) {
  constexpr double kRounding = 0.01;  // inches
  const Point size = mat.GetOrientedMatSize();
  if (whole.x <= size.x + kRounding && whole.y <= size.y + kRounding) return;
  const CZR_DoubleRect room = ZR_Inset(ZR_GetOrientedUsableArea(mat), kInset);
  const double factor = std::min(room.Width() / whole.x, room.Height() / whole.y);
  if (factor > 0 && factor < 1) ZR_Stretch(object, {factor, factor}, {}, true);
}

// The margins belong to the mat, and turn with it.
CZR_DoubleRect ZR_GetOrientedUsableArea(const DocumentMat& mat) {
  const CZR_DoubleRect& area = mat.GetUsableArea();
  if (mat.GetOrientation() != DocumentMat::Vertical) return area;
  return {area.top, area.left, area.bottom, area.right};
}
