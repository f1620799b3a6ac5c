#include "generators/Duplicates.h"

#include "core/threads/Stopping.h"
#include "document/objects/VyrnObject.h"
#include "generators/Generated.h"
#include "geometry/PageUnits.h"

std::vector<CZR_Matrix> ZR_GetPlaces(const CZR_DoubleRect& box, const CZR_VyrnDuplicateSettings& grid) {
  std::vector<CZR_Matrix> places;
  if (double(grid.rows) * double(grid.columns) > kMostGeneratedObjects) return places;
  const Point step = Point{box.Width(), box.Height()} + grid.spacing * kUnitsPerInch;
  for (std::int64_t row = 0; row < grid.rows; ++row) {
    for (std::int64_t column = 0; column < grid.columns; ++column)
      places.push_back(CZR_Matrix::Translation(double(column) * step.x, double(row) * step.y));
  }
  return places;
}

std::vector<CZR_Matrix> ZR_GetPlaces(const CZR_DoubleRect& box, const CZR_VyrnRotatedDuplicateSettings& ring) {
  if (ring.copies < 1 || double(ring.copies) > kMostGeneratedObjects) return {};
  const double step = ring.direction == ring.Clockwise ? -ring.GetStep() : ring.GetStep();
  std::vector<CZR_Matrix> places(std::size_t(ring.copies));
  for (std::size_t i = 1; i < places.size(); ++i)
    places[i].RotateAbout(double(i) * step, box.Center() + ring.offset * kUnitsPerInch);
  return places;
}

std::vector<ObjectPtr> ZR_BuildDuplicates(ObjectSpan objects, std::span<const CZR_Matrix> places, bool inGroup) {
  // The new group gets the objects themselves: it needs no folders.
  const ObjectList sources = inGroup ? ZR_OpenFolders(objects) : ObjectList(objects.begin(), objects.end());
  const ObjectList leaves = ZR_GetLeaves(sources);
  double nodes = 0;
  for (const CZR_VyrnObject* leaf : leaves) nodes += double(leaf->GetRenderPathList(RenderFlags::All).GetPointCount());
  std::vector<ObjectPtr> copies;
  if (double(leaves.size() * places.size()) > kMostGeneratedObjects ||
      nodes * double(places.size()) > kMostGeneratedNodes)
    return copies;
  for (const CZR_Matrix& place : places) {
    for (const CZR_VyrnObject* source : sources) {
      ZR_StopIfAsked();
      CZR_VyrnObject& copy = *copies.emplace_back(ZR_CopyAsSeen(*source));
      copy.Transform(place, TransformFlags::Store);
      // Line fills and lattices keep their direction when the outline is turned.
      const bool isTurned = place.TransformVector({1, 0}) != Point{1, 0};
      if (isTurned) copy.RebuildEffects();
      copy.SetName(copy.GetName().value + " <dup>");
    }
  }
  if (!inGroup || copies.empty()) return copies;
  ObjectPtr group = ZR_NewContainer(ObjectKind::Group);
  group->SetName("<duplicate>");
  group->AddChildren(std::exchange(copies, {}));
  copies.push_back(std::move(group));
  return copies;
}
