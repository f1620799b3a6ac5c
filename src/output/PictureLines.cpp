#include "output/PictureLines.h"

#include <unordered_map>

#include "document/VyrnPage.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectDash.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "geometry/SameLines.h"

namespace {

constexpr double kNear = 1;  // units: of points that lie on a line

double AreaOf(const CZR_DoubleRect& box) { return std::max(box.Width(), 0.) * std::max(box.Height(), 0.); }

// With a preset or another tool, more is meant than a line to cut along: an inner one may be cut less deep.
bool IsPlain(const CZR_VyrnObject& object) { return !object.GetCutPreset().value && object.GetTool().value == 0; }

struct Line {
  const CZR_VyrnObject* object;
  const CZR_VyrnPath* edge = nullptr;  // the largest that is closed
  std::vector<Point> polygon{}, points{};

  explicit Line(const CZR_VyrnObject& its) : object(&its) {
    std::vector<CutPath> paths;
    ZR_CollectCutPaths(its, paths);
    for (const CutPath& each : paths) {
      const std::vector<Point> more = each.path->Flatten({.step = 5, .splitLines = true});
      points.insert(points.end(), more.begin(), more.end());
      const bool isEdge = each.path->IsClosed() && ZR_IsFinite(each.path->GetCurveBounds());
      if (!isEdge || (edge && AreaOf(GetBox()) >= AreaOf(each.path->GetCurveBounds()))) continue;
      edge = each.path;
      polygon = more;
    }
  }
  const CZR_DoubleRect& GetBox() const { return edge->GetCurveBounds(); }
};

bool IsOn(const std::vector<Point>& line, Point point, double near = kNear) {
  for (std::size_t i = 1; i < line.size(); ++i) {
    if (ZR_DistanceToSegment(point, line[i - 1], line[i]) < near) return true;
  }
  return false;
}

// Where points lie that are not on the line itself.
struct Sides {
  bool inside = false, outside = false;

  Sides(const std::vector<Point>& points, const Line& line) {
    const CZR_DoubleRect near = ZR_Inset(line.GetBox(), -kNear);
    for (const Point point : points) {
      const bool isNear = near.Contains(point);
      bool& side = isNear && ZR_PolygonContains(line.polygon, point) ? inside : outside;
      side = side || !isNear || !IsOn(line.polygon, point);
      if (inside && outside) return;
    }
  }
  static bool IsOn(const std::vector<Point>& polygon, Point point) {
    return ::IsOn(polygon, point) || ZR_DistanceToSegment(point, polygon.back(), polygon.front()) < kNear;
  }
};

// By the places of their lines in the page's order.
std::unordered_map<std::int64_t, const CZR_VyrnObject*> FindPictures(const CZR_VyrnPage& page) {
  std::unordered_map<std::int64_t, const CZR_VyrnObject*> pictures;
  page.GetRoot().Walk([&pictures](const CZR_VyrnObject& group) {
    if (!group.IsGroup() || !ZR_IsPrintAndCut(group)) return;
    const auto picture = std::ranges::find(group.GetChildren(), ObjectKind::Image, &CZR_VyrnObject::GetKind);
    if (picture == group.GetChildren().end()) return;
    for (const ObjectPtr& member : group.GetChildren()) {
      if (member->GetCutDrawType().value == CutDrawType::PrintCutCut) pictures[member->GetTreeOrder()] = picture->get();
    }
  });
  return pictures;
}

bool AreSame(const CZR_VyrnPath& one, const CZR_VyrnPath& other) {
  const CZR_VyrnPath* const both[] = {&one, &other};
  return ZR_FindRepeated(both, kNear)[1];
}

bool IsFrameOf(const CZR_VyrnObject& picture, const CZR_VyrnPath& line) {
  const auto& outline = picture.GetRenderPathList(RenderFlags::All).GetPaths();
  return !outline.empty() && AreSame(*outline[0], line);
}

// A laser has some of them twice.
std::vector<Line> FindDrawn(std::span<const CZR_VyrnObject* const> objects) {
  std::vector<Line> lines;
  std::unordered_set<std::int64_t> places;
  for (const CZR_VyrnObject* const object : objects) {
    const bool isLine = object->GetCutDrawType().value == CutDrawType::Cut && !ZR_HasVisibleFill(*object);
    if (!isLine || object->GetKind() == ObjectKind::Glyph || !places.insert(object->GetTreeOrder()).second) continue;
    if (Line line(*object); line.edge) lines.push_back(std::move(line));
  }
  return lines;
}

// How much of the picture that takes up, if it was drawn instead of the picture's own line.
double FindShare(const Line& own, bool isFrame, const Line& drawn) {
  constexpr double kLeastAcross = 0.5;
  if (!own.GetBox().Overlaps(drawn.GetBox()) || AreSame(*own.edge, *drawn.edge)) return 0;
  const double share = AreaOf(ZR_Intersect(own.GetBox(), drawn.GetBox())) / AreaOf(own.GetBox());
  const Sides its(drawn.points, own), others(own.points, drawn);
  if ((its.inside && its.outside) || (others.inside && others.outside)) return share < kLeastAcross ? 0 : share;
  return isFrame && its.inside && IsPlain(*own.object) && IsPlain(*drawn.object) ? share : 0;
}

bool IsEdgeOfPicture(const CZR_VyrnObject& leaf) {
  const CZR_VyrnObject* const group = ZR_GetGroupClippedBy(leaf);
  bool hasPicture = false;
  if (group) group->Walk([&](const CZR_VyrnObject& each) { hasPicture |= each.GetKind() == ObjectKind::Image; });
  return hasPicture;
}

bool IsFold(const CZR_VyrnObject& line) {
  return !ZR_HasVisibleFill(line) && (ZR_GetDashes(line) || line.GetCutDrawType().value == CutDrawType::Score);
}

// For 3 mm or more: farther than where they cross or meet.
bool RunsAlong(const Line& edge, const std::vector<Point>& line) {
  constexpr double kLeast = 3 / 25.4 * kUnitsPerInch, kOnIt = 0.3;  // units
  double length = 0;
  bool wasOn = false;
  for (std::size_t i = 0; i <= edge.polygon.size(); ++i) {
    const Point point = edge.polygon[i % edge.polygon.size()];
    const bool isOn = IsOn(line, point, kOnIt);
    if (isOn && wasOn) length += ZR_Distance(edge.polygon[i - 1], point);
    wasOn = isOn;
  }
  return length >= kLeast;
}

// A picture that is printed a little larger than its piece.
bool IsBleedOf(const Line& piece, const Line& picture) {
  constexpr double kMost = 5 / 25.4 * kUnitsPerInch;
  constexpr double kLeastShare = 0.5;  // a hole in a small one is no piece
  const double share = AreaOf(ZR_Intersect(piece.GetBox(), picture.GetBox())) / AreaOf(picture.GetBox());
  if (!IsPlain(*piece.object) || share < kLeastShare) return false;
  std::vector<Point> ring = piece.polygon;
  ring.push_back(ring.front());
  return std::ranges::all_of(picture.polygon,
                             [&](Point point) { return ZR_PolygonContains(ring, point) || IsOn(ring, point, kMost); });
}

struct Fold {
  CZR_DoubleRect box;
  std::vector<Point> points;
};

}  // namespace

std::vector<const CZR_VyrnObject*> ZR_FindAreasOfPieces(const CZR_VyrnPage& page,
                                                        const std::vector<CZR_VyrnObject*>& objects) {
  std::unordered_set<std::int64_t> pictures;
  std::vector<const CZR_VyrnObject*> lines;  // whether they are cut now or not
  std::vector<Fold> folds;
  page.GetRoot().Walk([&](const CZR_VyrnObject& each) {
    if (each.IsGroup() || !each.CanBeCut()) return;
    if (IsEdgeOfPicture(each)) {
      pictures.insert(each.GetTreeOrder());
    } else if (IsFold(each)) {
      for (const auto& path : each.GetRenderPathList(RenderFlags::All).GetPaths())
        folds.push_back({ZR_Inset(path->GetCurveBounds(), -kNear), path->Flatten({.step = 5})});
    } else {
      lines.push_back(&each);
    }
  });
  std::vector<const CZR_VyrnObject*> found;
  if (pictures.empty() && folds.empty()) return found;
  std::vector<Line> areas;
  for (const CZR_VyrnObject* const object : objects) {
    const bool isPicture = pictures.contains(object->GetTreeOrder());
    if (!isPicture && (folds.empty() || !ZR_HasVisibleFill(*object) || ZR_HasVisibleStroke(*object))) continue;
    if (Line area(*object); area.edge && IsPlain(*object)) areas.push_back(std::move(area));
  }
  const auto isFolded = [&folds](const Line& area) {
    return std::ranges::any_of(
        folds, [&area](const Fold& fold) { return fold.box.Overlaps(area.GetBox()) && RunsAlong(area, fold.points); });
  };
  std::vector<CZR_DoubleRect> boxes;
  std::ranges::transform(areas, std::back_inserter(boxes), &Line::GetBox);
  const BoxTree tree(boxes);
  std::unordered_set<std::size_t> known;
  for (const Line& piece : areas.empty() ? std::vector<Line>() : FindDrawn(lines)) {
    std::vector<std::size_t> inside, parting;
    for (const std::size_t i : tree.FindOverlapping(piece.GetBox())) {
      if (AreSame(*piece.edge, *areas[i].edge)) continue;
      const bool isPicture = pictures.contains(areas[i].object->GetTreeOrder());
      if (!Sides(areas[i].polygon, piece).outside) {
        inside.push_back(i);
        if (isFolded(areas[i])) parting.push_back(i);
      } else if (isPicture && IsBleedOf(piece, areas[i])) {
        parting.push_back(i);
      }
    }
    const bool hasOnePicture = inside.size() == 1 && pictures.contains(areas[inside[0]].object->GetTreeOrder());
    if (hasOnePicture && RunsAlong(areas[inside[0]], piece.polygon)) parting.push_back(inside[0]);
    for (const std::size_t i : parting)
      if (known.insert(i).second) found.push_back(areas[i].object);
  }
  return found;
}

PictureLines ZR_FindPictureLines(const CZR_VyrnPage& page, const std::vector<CZR_VyrnObject*>& objects) {
  constexpr double kLeast = 0.25;
  PictureLines found;
  const std::unordered_map<std::int64_t, const CZR_VyrnObject*> pictures = FindPictures(page);
  if (pictures.empty()) return found;
  const std::vector<Line> drawn = FindDrawn(objects);
  for (const CZR_VyrnObject* const object : objects) {
    const auto picture = pictures.find(object->GetTreeOrder());
    if (picture == pictures.end() || drawn.empty()) continue;
    const Line own(*object);
    if (!own.edge) continue;
    const bool isFrame = IsFrameOf(*picture->second, *own.edge);
    std::vector<std::int64_t> instead;
    double covered = 0;
    for (const Line& line : drawn) {
      const double share = FindShare(own, isFrame, line);
      covered += share;
      if (share > 0) instead.push_back(line.object->GetTreeOrder());
    }
    if (covered < kLeast) continue;
    found.own.push_back(object);
    found.drawn.insert(instead.begin(), instead.end());
  }
  return found;
}
