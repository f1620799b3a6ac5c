#include "document/objects/RoundCorners.h"

#include <algorithm>
#include <optional>

#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Lines.h"

// A quarter of a circle in the nearest corner of the box.
static bool IsRoundCorner(const PathSegment& curve, const CZR_DoubleRect& box, double radius) {
  const Point start = curve.start->position, end = curve.end->position;
  // A curve's middle is an eighth of its ends and three eighths of its control points.
  const Point middle = (start + curve.control1->position * 3 + curve.control2->position * 3 + end) * 0.125;
  const Point center{middle.x < box.Center().x ? box.left + radius : box.right - radius,
                     middle.y < box.Center().y ? box.top + radius : box.bottom - radius};
  return std::ranges::all_of(std::array{start, middle, end},
                             [&](Point at) { return std::abs(ZR_Distance(center, at) - radius) < 0.01 * radius; });
}

// None: it is another shape, an ellipse, or was turned.
static std::optional<double> FindRadius(const CZR_VyrnObject& object) {
  const auto& paths = object.GetPathList().GetPaths();
  if (object.GetKind() != ObjectKind::Shape || object.GetStyleObject() || paths.size() != 1 || !paths[0]->IsClosed())
    return {};
  constexpr std::size_t kMostNodes = 9;  // with the start, which may come again
  if (paths[0]->GetNodeCount() > kMostNodes) return {};
  const CZR_DoubleRect& box = paths[0]->GetCurveBounds();
  double radius = 0;
  int corners = 0;
  for (const PathSegment segment : paths[0]->GetSegments()) {
    if (!segment.IsCurve()) continue;
    if (++corners == 1) radius = std::abs(segment.end->position.x - segment.start->position.x);
    if (!IsRoundCorner(segment, box, radius)) return {};
  }
  const bool isEllipse = 2.01 * radius > std::max(box.Width(), box.Height());  // no side has a straight part
  return corners == 4 && radius > 0 && !isEllipse ? std::optional(radius) : std::nullopt;
}

RoundCorners::RoundCorners(std::span<CZR_VyrnObject* const> objects, Point factors) {
  if (std::abs(std::abs(factors.x) - std::abs(factors.y)) < 1e-9) return;
  for (CZR_VyrnObject* const object : objects)
    if (const std::optional<double> radius = FindRadius(*object)) m_radii.emplace_back(object, *radius);
}

void RoundCorners::Restore() const {
  for (const auto& [object, radius] : m_radii) {
    const CZR_DoubleRect box = object->GetPathList().GetCurveBounds();
    const double next = std::min({radius, box.Width() / 2, box.Height() / 2});
    CZR_VyrnPathList outline;
    outline.AddRoundedRect(box, next, next);
    ZR_SetPathList(*object, outline, PathCopy::All);
    // The new outline lies where it is to be seen, so no matrix may act on it.
    object->SetMatrix({}, TransformFlags::Store);
    object->Transform(object->GetAncestorMatrix().GetInverse(), TransformFlags::Store);
    object->BuildResults();
  }
}
