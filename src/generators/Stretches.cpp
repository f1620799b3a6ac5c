#include "generators/Stretches.h"

#include "document/objects/ObjectOutput.h"
#include "geometry/Lines.h"
#include "pathops/ClipperBridge.h"

std::vector<std::vector<Stretch>> ZR_FindStretches(const CZR_VyrnObject& outline, const CZR_Matrix& matrix,
                                                   std::span<const double> heights) {
  std::vector<std::vector<double>> crossings(heights.size());  // x, where the outline crosses each level line
  const auto place = [&matrix](ClipperLib::IntPoint at) {
    return matrix.TransformPoint({double(at.X) / kClipperScale, double(at.Y) / kClipperScale});
  };
  for (const IntPolygon& polygon : ClipperBridge::Read(outline).value_or(IntFigure{}).closed) {
    Point from = place(polygon.back());
    for (const ClipperLib::IntPoint corner : polygon) {
      const Point to = place(corner);
      const auto [top, bottom] = std::minmax(from.y, to.y);
      for (auto y = std::ranges::lower_bound(heights, top); y != heights.end() && *y < bottom; ++y)
        crossings[y - heights.begin()].push_back(from.x + (to.x - from.x) * (*y - from.y) / (to.y - from.y));
      from = to;
    }
  }
  std::vector<std::vector<Stretch>> rows;
  for (std::vector<double>& row : crossings) {
    std::ranges::sort(row);
    std::vector<Stretch>& stretches = rows.emplace_back();
    for (std::size_t i = 0; i + 1 < row.size(); i += 2)  // the line is inside from every other crossing to the next one
      if (row[i + 1] - row[i] >= 1 / kClipperScale) stretches.push_back({row[i], row[i + 1]});
  }
  return rows;
}

double ZR_EstimateLength(const CZR_VyrnObject& object) {
  double length = 0;
  ZR_VisitDrawnPaths(object, [&length](const CZR_VyrnPath& path) {
    for (const CZR_VyrnPathPoint* node : path.GetPoints())
      if (node->GetNext()) length += ZR_Distance(node->position, node->GetNext()->position);
  });
  return length;
}
