#include "formats/cricut/CricutOutline.h"

#include "core/xml/XmlNumbers.h"
#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "pathops/VyrnObjectSweep.h"

namespace {

using Contour = CricutOutline::Contour;

struct StoredPoint {
  Point at;
  bool startsLine;  // else a curve through the next three
};

// Makes a path of the points. It ends before a curve that lacks some of its points.
std::unique_ptr<CZR_VyrnPath> MakePath(std::span<const StoredPoint> points) {
  auto path = std::make_unique<CZR_VyrnPath>();
  path->AddPoint(points.front().at);
  while (true) {
    const std::size_t step = points.front().startsLine ? 1 : 3;
    if (points.size() <= step) return path;
    for (std::size_t i = 1; i < step; ++i) path->AddPoint(points[i].at, PointKind::Control);
    path->AddPoint(points[step].at);
    points = points.subspan(step);
  }
}

std::optional<Contour> ReadContour(CZR_XmlElement element, bool& isDamaged) {
  // If the file states no box, it is made of the points. They lie to the right of 0 and below it, so the right and the
  // bottom side can begin there.
  constexpr double kFar = 99999;
  const auto side = [element](std::string_view name, double standard) {
    return element.GetAttribute(name).GetDouble(standard);
  };
  CZR_DoubleRect box{side("xmin", kFar), side("ymin", kFar), side("xmax", 0), side("ymax", 0)};
  std::vector<StoredPoint> points;
  for (const CZR_XmlElement point : element.GetChildren()) {
    if (point.GetName() != "pt") continue;
    // "c": a curve begins here; "co": one of its control points; all else: a line begins here.
    const CZR_String type = point.GetAttribute("t").GetText();
    const Point at{point.GetAttribute("x").GetDouble(), point.GetAttribute("y").GetDouble()};
    isDamaged |= ZR_IsNoNumber(point.GetAttribute("x")) || ZR_IsNoNumber(point.GetAttribute("y"));
    points.push_back({at, type != "c" && type != "co"});
    box.Include(at);
  }
  if (points.empty()) return std::nullopt;
  // "e": no hole; "i": a hole; all else: not known.
  const CZR_String kind = element.GetAttribute("t").GetText();
  return Contour{MakePath(points), kind == "e" ? PathKind::Only : kind == "i" ? PathKind::Inner : PathKind::Outer, box};
}

}  // namespace

void CricutOutline::Read(CZR_XmlElement element) {
  em = {element.GetAttribute("emw").GetDouble(em.x), element.GetAttribute("emh").GetDouble(em.y)};
  for (const CZR_XmlElement child : element.GetChildren()) {
    if (child.GetName() != "path") continue;
    if (std::optional<Contour> contour = ReadContour(child, isDamaged)) contours.push_back(std::move(*contour));
  }
}

void CricutOutline::RemoveMarkedHoles() {
  std::erase_if(contours, [](const Contour& contour) { return contour.kind == PathKind::Inner; });
}

void CricutOutline::RemoveHoles() {
  if (contours.size() == 1) return;  // it would leave nothing
  const auto size = [](const Contour* contour) { return contour->box.Width() + contour->box.Height(); };
  std::vector<Contour*> unknown;
  for (Contour& contour : contours)
    if (contour.kind == PathKind::Outer && std::isfinite(size(&contour))) unknown.push_back(&contour);
  std::ranges::stable_sort(unknown, std::greater(), size);  // so no hole is searched for holes
  std::vector<CZR_DoubleRect> corners;                      // a box that lies in another has its corner there
  for (const Contour* each : unknown) corners.push_back({each->box.left, each->box.top, each->box.left, each->box.top});
  const BoxTree tree(corners);
  for (const Contour* outer : unknown) {
    if (outer->kind != PathKind::Outer) continue;
    for (const std::size_t near : tree.FindOverlapping(outer->box))
      if (unknown[near] != outer && outer->box.Contains(unknown[near]->box)) unknown[near]->kind = PathKind::Inner;
  }
  RemoveMarkedHoles();
}

// Grows the outline in the size of a letter, for which the tolerances are meant: a shape may have any units.
void CricutOutline::Grow(double distance) {
  constexpr double kLetterSize = 1024, kTolerance = 1, kSmallest = 1e-6, kLargest = 1e9;
  double size = std::max(em.y, std::abs(distance));
  for (const Contour& contour : contours) {
    const CZR_DoubleRect& box = contour.path->GetNodeBounds();
    size = std::max({size, std::abs(box.left), std::abs(box.top), std::abs(box.right), std::abs(box.bottom)});
  }
  if (contours.empty() || !(size > kSmallest && size < kLargest)) return;
  const double scale = kLetterSize / size;
  const ObjectPtr source = ZR_NewShape();
  AddTo(source->GetPathList(), CZR_Matrix::Scaling(scale, scale));

  contours.clear();
  const ObjectPtr grown = ZR_SweptOutline(*source, distance * scale);
  if (!grown) return;
  Sweep::Path fitted;
  for (const auto& path : grown->GetPathList().GetPaths()) fitted.Add(*path);
  fitted.ConvertWithSpacing(kTolerance);
  fitted.FitCurves(kTolerance);
  CZR_VyrnPathList paths;
  fitted.AddTo(paths);
  paths.TransformFromOriginals(CZR_Matrix::Scaling(1 / scale, 1 / scale));
  for (const auto& path : paths.GetPaths()) {
    contours.push_back({path->Clone(PathPositions::Current), PathKind::Outer, path->GetNodeBounds()});
  }
}

void CricutOutline::AddTo(CZR_VyrnPathList& paths, const CZR_Matrix& matrix) const {
  for (const Contour& contour : contours) {
    auto path = std::make_unique<CZR_VyrnPath>();
    for (const CZR_VyrnPathPoint* node : contour.path->GetPoints()) {
      path->AddPoint(matrix.TransformPoint(node->position), node->GetKind());
    }
    path->Close();
    paths.AddPath(std::move(path));
  }
}
