#include "cutting/jobs/PrintedPlaces.h"

#include <unordered_set>

#include "document/VyrnPage.h"
#include "document/objects/Copies.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "geometry/Segments.h"

namespace {

constexpr double kMoved = 0.01;  // inches

// The same shape, flipped or turned, can have the same box; its nodes lie elsewhere in it.
std::array<double, 3> FindLean(const CZR_VyrnObject& object) {
  const CZR_DoubleRect box = object.GetBounds();
  const Point middle = box.Center();
  const double size = std::max(box.Width() + box.Height(), 1.);
  std::array<double, 3> sums{};
  double count = 0;
  object.Walk([&](const CZR_VyrnObject& each) {
    for (const auto& path : each.GetRenderPathList(RenderFlags::All).GetPaths()) {
      for (const OutlineSegment& segment : ZR_GetSegments(*path)) {
        const Point at = segment.curve.PointAt(0.5) - middle;
        sums = {sums[0] + at.x, sums[1] + at.y, sums[2] + at.x * at.y / size};
        ++count;
      }
    }
  });
  for (double& sum : sums) sum /= std::max(count, 1.) * kUnitsPerInch;
  return sums;
}

double FindLength(const CZR_VyrnObject& object) {
  double length = 0;
  object.Walk([&length](const CZR_VyrnObject& each) {
    for (const auto& path : each.GetRenderPathList(RenderFlags::All).GetPaths()) length += path->GetLength();
  });
  return length / kUnitsPerInch;
}

// A circle leans as the square around it does.
bool IsSameShape(const PrintedSheet::Item& a, const PrintedSheet::Item& b) {
  constexpr double kRounding = 0.01;
  if (!a.length || !b.length || std::abs(*a.length - *b.length) > kRounding * (1 + *a.length)) return false;
  return !ZR_HasChangedSince(a, b) || ZR_FindWayBack(a, b);
}

bool LeansAlike(const PrintedSheet::Item& a, const PrintedSheet::Item& b) {
  constexpr double kRounding = 0.002;  // inches
  return !a.lean || !b.lean || std::ranges::equal(*a.lean, *b.lean, [](double one, double other) {
    return std::abs(one - other) < kRounding;
  });
}

}  // namespace

PrintedSheet::Item ZR_DescribePlace(const CZR_VyrnObject& object) {
  return {object.GetId(), ZR_ScaledBox(object.GetBounds(), 1 / kUnitsPerInch), FindLean(object), FindLength(object)};
}

bool ZR_HasChangedSince(const PrintedSheet::Item& printed, const PrintedSheet::Item& now) {
  return ZR_Distance({printed.box.left, printed.box.top}, {now.box.left, now.box.top}) > kMoved ||
         ZR_Distance({printed.box.right, printed.box.bottom}, {now.box.right, now.box.bottom}) > kMoved ||
         !LeansAlike(printed, now);
}

std::optional<Point> ZR_FindWayBack(const PrintedSheet::Item& printed, const PrintedSheet::Item& now) {
  const Point way{printed.box.left - now.box.left, printed.box.top - now.box.top};
  if (!ZR_HasChangedSince(printed, now)) return std::nullopt;
  return ZR_HasChangedSince(printed, {now.id, ZR_MovedBox(now.box, way), now.lean, now.length}) ? std::nullopt
                                                                                                : std::optional(way);
}

bool ZR_IsPlainGroup(const CZR_VyrnObject& object) {
  return object.GetKind() == ObjectKind::Folder ||
         (object.GetKind() == ObjectKind::Group && !ZR_IsClipping(object) && !object.GetOwn(Attributes::Effect));
}

PrintedSheet ZR_WithSuccessors(const CZR_VyrnPage& page, PrintedSheet sheet) {
  std::unordered_set<std::int64_t> there;
  page.GetRoot().Walk([&there](const CZR_VyrnObject& object) { there.insert(object.GetId()); });
  std::int64_t last = 0;
  std::vector<PrintedSheet::Item*> gone;
  for (PrintedSheet::Item& item : sheet.items) {
    last = std::max(last, item.id);
    if (!there.contains(item.id)) gone.push_back(&item);
  }
  if (gone.empty()) return sheet;
  page.GetRoot().Walk([&](const CZR_VyrnObject& object) {
    if (&object == &page.GetRoot() || !object.IsVisible() || object.IsEmpty() || object.GetId() <= last)
      return object.IsVisible();
    const PrintedSheet::Item now = ZR_DescribePlace(object);
    const auto its = std::ranges::find_if(gone, [&now](const auto* item) { return IsSameShape(*item, now); });
    if (its == gone.end()) return ZR_IsPlainGroup(object);
    (*its)->id = object.GetId();
    gone.erase(its);
    return false;
  });
  return sheet;
}

std::unique_ptr<CZR_VyrnPage> ZR_CopyAsPrinted(CZR_VyrnPage& page, const PrintedSheet& sheet) {
  std::vector<std::pair<std::size_t, Point>> ways;  // by the places in the page's order
  for (const PrintedSheet::Item& item : sheet.items) {
    const CZR_VyrnObject* const object = page.FindObjectBySerial(item.id);
    if (!object || object->IsEmpty()) continue;
    if (const std::optional<Point> way = ZR_FindWayBack(item, ZR_DescribePlace(*object)))
      ways.emplace_back(std::size_t(object->GetTreeOrder()), *way);
  }
  if (ways.empty()) return nullptr;

  auto copy = std::make_unique<CZR_VyrnPage>(page.GetDocument(), page.GetNumber());
  std::vector<const CZR_VyrnObject*> objects;
  for (const ObjectPtr& object : page.GetRoot().GetChildren()) objects.push_back(object.get());
  for (ObjectPtr& object : ZR_DuplicateAll(objects, DuplicateFlags::Geometry))
    copy->GetRoot().AddChild(std::move(object));
  copy->GetRoot().UpdateTransform();
  copy->NumberObjects();
  std::vector<CZR_VyrnObject*> all{nullptr};  // they are numbered from 1
  copy->GetRoot().Walk([&all](CZR_VyrnObject& object) { all.push_back(&object); });
  page.GetRoot().Walk([&all](const CZR_VyrnObject& object) {
    const auto place = std::size_t(object.GetTreeOrder());
    if (place < all.size() && all[place]) all[place]->SetSelected(object.IsSelected());
  });
  for (const auto& [place, way] : ways) {
    if (place < all.size()) ZR_Move(*all[place], way.x, way.y);
  }
  return copy;
}

// The objects are copies, which have their places in the page's order.
void ZR_KeepPrinted(const CZR_VyrnPage& page, const PrintedSheet& sheet, std::vector<CZR_VyrnObject*>& objects) {
  std::unordered_set<std::int64_t> ids;
  std::unordered_set<long> places;
  for (const PrintedSheet::Item& item : sheet.items) ids.insert(item.id);
  page.GetRoot().Walk([&](const CZR_VyrnObject& object) {
    if (!ids.contains(object.GetId())) return true;
    object.Walk([&places](const CZR_VyrnObject& each) { places.insert(each.GetTreeOrder()); });
    return false;
  });
  std::erase_if(objects, [&places](const CZR_VyrnObject* object) { return !places.contains(object->GetTreeOrder()); });
}
