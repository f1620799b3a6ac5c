#include "cutting/jobs/PrintedPlaces.h"

#include <unordered_set>

#include "document/VyrnPage.h"
#include "document/cut/PrintedSheet.h"
#include "document/objects/Copies.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"

static constexpr double kMoved = 0.01;  // inches

bool ZR_HasChangedSince(const CZR_DoubleRect& printed, const CZR_DoubleRect& now) {
  return ZR_Distance({printed.left, printed.top}, {now.left, now.top}) > kMoved ||
         ZR_Distance({printed.right, printed.bottom}, {now.right, now.bottom}) > kMoved;
}

std::optional<Point> ZR_FindWayBack(const CZR_DoubleRect& printed, const CZR_DoubleRect& now) {
  const Point way{printed.left - now.left, printed.top - now.top};
  if (!ZR_HasChangedSince(printed, now) || ZR_HasChangedSince(printed, ZR_MovedBox(now, way))) return std::nullopt;
  return way;
}

std::unique_ptr<CZR_VyrnPage> ZR_CopyAsPrinted(CZR_VyrnPage& page, const PrintedSheet& sheet) {
  std::vector<std::pair<std::size_t, Point>> ways;  // by the places in the page's order
  for (const auto& [id, box] : sheet.items) {
    const CZR_VyrnObject* const object = page.FindObjectBySerial(id);
    if (!object || object->IsEmpty()) continue;
    if (const std::optional<Point> way = ZR_FindWayBack(box, ZR_ScaledBox(object->GetBounds(), 1 / kUnitsPerInch)))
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
