#include "cutting/jobs/VyrnCutPathSorter.h"

#include <numeric>

#include "cutting/jobs/Tour.h"
#include "cutting/jobs/VyrnCutJob.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"

namespace {

using Options = CZR_VyrnCutOrderOptions;

// A path with those inside it; or all paths of an object, with the objects inside its box.
struct Entry {
  OrderedPath own{};  // without a path: an object
  CZR_DoubleRect box{};
  std::vector<Entry> children{};

  bool IsCompound() const { return !own.path.path; }
  Point GetStart() const { return IsCompound() ? children.front().GetStart() : own.path.path->GetAnchor(0)->position; }
};

CutAction ActionOf(const CZR_VyrnObject& object) {
  switch (object.GetCutDrawType().value) {
    case CutDrawType::Draw:
      return CutAction::Draw;
    case CutDrawType::Score:
      return CutAction::Score;
    case CutDrawType::FlexCut:
      return CutAction::FlexCutSumma;
    case CutDrawType::FlexCutKov:
      return CutAction::FlexCutKov;
    case CutDrawType::Creasing:
      return CutAction::Creasing;
    default:
      return CutAction::Cut;
  }
}

TourRules TourFor(const Options& options, const DocumentMat& mat, int originCorner) {
  const bool isAtBottom = originCorner >= 2, isAtLeft = originCorner % 2 == 0;  // of an upright mat
  const bool isFarthest = options.sort == Options::FarthestFromOrigin, isBackwards = isAtBottom != isFarthest;
  const bool isVertical = mat.GetOrientation() == DocumentMat::Vertical;
  return {.direction = isVertical ? (isBackwards ? TourRules::Up : TourRules::Down)
                                  : (isBackwards ? TourRules::Left : TourRules::Right),
          .beginsOnUsualSide = isAtLeft != isFarthest,
          .mat = mat.GetOrientedMatSize() * kUnitsPerInch,
          .band = !options.minimizeRoller
                      ? 0
                      : kUnitsPerInch * (options.bandHeight >= 0 ? options.bandHeight : Options().bandHeight)};
}

using Indices = std::vector<std::size_t>;

struct Place {
  std::size_t parent = 0;  // the box that it lies in
  // Grows with each box that is put into another one. Boxes that lie side by side are asked in this order whether they
  // contain the next one, and come out in it.
  std::size_t arrival = 0;
  auto operator<=>(const Place&) const = default;
};

std::vector<Indices> GroupByParent(const std::vector<Place>& places) {
  Indices all(places.size());
  std::iota(all.begin(), all.end(), 0);
  std::ranges::sort(all, {}, [&places](std::size_t i) { return places[i]; });
  std::vector<Indices> contained(places.size() + 1);
  for (const std::size_t i : all) contained[places[i].parent].push_back(i);
  return contained;
}

// Gives for each box those that lie directly in it, and at the end of the list those that lie in none.
// Boxes are added one after the other. Each is put into the first one that contains it, as deep as it can go, and takes
// in the boxes there that it contains. `contains` is asked only if the probe of the inner one lies in the box of the
// outer one.
template <class Contains>
std::vector<Indices> FindContained(const std::vector<CZR_DoubleRect>& boxes, const std::vector<Point>& probes,
                                   Contains contains) {
  const std::size_t nobody = boxes.size();
  const BoxTree tree(boxes);
  std::vector<Place> places(boxes.size());
  const auto placeOf = [&places](std::size_t i) { return places[i]; };
  std::size_t arrivals = 0;
  for (std::size_t next = 0; next < boxes.size(); ++next) {
    Indices near = tree.FindOverlapping(boxes[next]);
    std::erase_if(near, [next](std::size_t i) { return i >= next; });
    std::ranges::sort(near, {}, placeOf);  // those that lie in the same box come one after the other
    const auto childrenOf = [&](std::size_t parent) {
      return std::ranges::equal_range(near, parent, {}, [&](std::size_t i) { return places[i].parent; });
    };
    const auto holds = [&](std::size_t outer, std::size_t inner) {
      return boxes[outer].Contains(probes[inner]) && contains(outer, inner);
    };
    const auto holdsNext = [&](std::size_t outer) { return holds(outer, next); };
    std::size_t parent = nobody;
    auto siblings = childrenOf(parent);
    for (auto outer = std::ranges::find_if(siblings, holdsNext); outer != siblings.end();
         outer = std::ranges::find_if(siblings, holdsNext)) {
      parent = *outer;
      siblings = childrenOf(parent);
    }
    places[next] = {parent, ++arrivals};
    for (const std::size_t sibling : siblings) {
      if (holds(next, sibling)) places[sibling] = {next, ++arrivals};
    }
  }
  return GroupByParent(places);
}

// Moves the entries that lie directly in `parent` into `children`, each with those that lie in it.
void Adopt(std::vector<Entry>& all, const std::vector<Indices>& contained, std::size_t parent,
           std::vector<Entry>& children) {
  for (const std::size_t i : contained[parent]) {
    Entry& entry = children.emplace_back(std::move(all[i]));
    Adopt(all, contained, i, entry.children);
  }
}

// Gives the point halfway along a line.
Point MiddleOf(std::span<const Point> line) {
  double left = 0;
  for (std::size_t i = 1; i < line.size(); ++i) left += ZR_Distance(line[i - 1], line[i]) / 2;
  for (std::size_t i = 1; i < line.size(); ++i) {
    const double length = ZR_Distance(line[i - 1], line[i]);
    if (length >= left && length > 0) return ZR_Lerp(line[i - 1], line[i], left / length);
    left -= length;
  }
  return line.front();
}

constexpr double kTouching = 1;  // units

bool IsOnEdge(std::span<const Point> outline, Point at) {
  for (std::size_t i = 0; i < outline.size(); ++i) {
    if (ZR_DistanceToSegment(at, outline[i], outline[(i + 1) % outline.size()]) < kTouching) return true;
  }
  return false;
}

// Whether an outline lies inside another one, though it may touch the edge: like a gate on the lower edge of its wall.
bool HoldsTouching(std::span<const Point> outer, std::span<const Point> inner) {
  bool isInside = false;
  for (std::size_t i = 0; i < inner.size(); ++i) {
    for (const Point at : {inner[i], ZR_Lerp(inner[i], inner[(i + 1) % inner.size()], 0.5)}) {
      const bool isOn = IsOnEdge(outer, at);
      if (!isOn && !ZR_PolygonContains(outer, at)) return false;
      isInside |= !isOn;
    }
  }
  return isInside;
}

// Puts entries into those that contain them. Lines may end at the edge of their piece, or beyond: the middle tells
// where they belong.
void Nest(std::vector<Entry>& entries) {
  if (entries.size() < 2) return;
  std::vector<std::vector<Point>> polygons(entries.size());
  const auto polygon = [&](std::size_t i) -> std::span<const Point> {
    if (polygons[i].empty()) polygons[i] = entries[i].own.path.path->Flatten({.step = 5});
    return polygons[i];
  };
  const auto isLine = [&](std::size_t i) { return !entries[i].IsCompound() && !entries[i].own.path.path->IsClosed(); };
  std::vector<CZR_DoubleRect> boxes;
  std::vector<Point> probes;
  for (std::size_t i = 0; i < entries.size(); ++i) {
    boxes.push_back(ZR_Inset(entries[i].box, -kTouching));
    probes.push_back(isLine(i) ? MiddleOf(polygon(i)) : entries[i].GetStart());
  }
  const std::vector<Indices> contained = FindContained(boxes, probes, [&](std::size_t outer, std::size_t inner) {
    if (entries[outer].IsCompound()) return boxes[outer].Contains(boxes[inner]);
    if (isLine(inner)) return !isLine(outer) && ZR_PolygonContains(polygon(outer), probes[inner]);
    if (isLine(outer)) return false;
    if (entries[outer].own.path.path->MayContain(*entries[inner].own.path.path) &&
        ZR_PolygonContains(polygon(outer), polygon(inner)))
      return true;
    // An area that touches the edge lies inside, too, unless both are about the same size.
    const CZR_DoubleRect &around = boxes[outer], &box = entries[inner].box;
    const bool isArea = std::min(box.Width(), box.Height()) > kTouching;
    return isArea && around.Contains(box) && !ZR_Inset(box, -2 * kTouching).Contains(around) &&
           HoldsTouching(polygon(outer), polygon(inner));
  });
  std::vector<Entry> all = std::exchange(entries, {});
  Adopt(all, contained, all.size(), entries);
}

// Outlines of which a part is cut with a neighbour, as shapes that touch share a line. What lies in one of them is cut
// before all of them.
class OpenedOutlines {
 public:
  explicit OpenedOutlines(std::span<const std::vector<Point>> outlines)
      : m_outlines(outlines), m_boxes(BoxesOf(outlines)), m_tree(m_boxes) {}

  void PutInnerFirst(std::vector<Entry>& entries) const {
    if (m_outlines.empty()) return;
    const auto others = std::ranges::stable_partition(entries, [this](const Entry& each) { return Hold(each); });
    for (Entry& inner : std::span(entries.begin(), others.begin())) inner.own.isInner = true;
  }

 private:
  static std::vector<CZR_DoubleRect> BoxesOf(std::span<const std::vector<Point>> outlines) {
    std::vector<CZR_DoubleRect> boxes;
    for (const std::vector<Point>& outline : outlines)
      boxes.push_back(ZR_UniteBoxes(outline, [](Point at) { return ZR_BoxBetween(at, at); }));
    return boxes;
  }

  // False for lines on the edge: they are the rest of the outline itself.
  static bool IsInside(const std::vector<Point>& outline, Point at) {
    return ZR_PolygonContains(outline, at) && !IsOnEdge(outline, at);
  }

  bool Hold(const Entry& entry) const {
    if (entry.IsCompound())
      return std::ranges::all_of(entry.children, [this](const Entry& each) { return Hold(each); });
    const bool isClosed = entry.own.path.path->IsClosed();
    std::vector<std::size_t> near = m_tree.FindOverlapping(entry.box);
    std::erase_if(near, [&](std::size_t i) { return isClosed && !m_boxes[i].Contains(entry.box); });
    if (near.empty()) return false;
    const std::vector<Point> line = entry.own.path.path->Flatten({.step = 5});
    return std::ranges::any_of(near, [&](std::size_t i) {
      return isClosed ? ZR_PolygonContains(m_outlines[i], line) : IsInside(m_outlines[i], MiddleOf(line));
    });
  }

  const std::span<const std::vector<Point>> m_outlines;
  const std::vector<CZR_DoubleRect> m_boxes;
  const BoxTree m_tree;
};

bool IsByLayers(const Options& options) {
  return options.sort == Options::BackToFront || options.sort == Options::FrontToBack;
}

void Order(std::vector<Entry>& entries, const Options& options, const TourRules& tour, const OpenedOutlines& opened) {
  const bool byLayers = IsByLayers(options);
  // Else the paths of an object that is cut as a whole have always kept the object's own order.
  if (options.innerFirst || byLayers) {
    for (Entry& entry : entries) Order(entry.children, options, tour, opened);
  }
  if (entries.size() < 2) return;
  if (byLayers) {
    const std::int64_t sign = options.sort == Options::BackToFront ? 1 : -1;
    std::ranges::stable_sort(entries, {},
                             [sign](const Entry& entry) { return sign * entry.own.object->GetTreeOrder(); });
  } else {
    std::vector<Point> starts;
    for (const Entry& entry : entries) starts.push_back(entry.GetStart());
    std::vector<Entry> unordered = std::exchange(entries, {});
    entries.reserve(unordered.size());
    for (const std::size_t i : ZR_FindTour(starts, tour)) entries.push_back(std::move(unordered[i]));
  }
  // Objects that are cut as a whole come before single paths, as in all projects that were cut so far.
  if (options.keepCompoundPaths) std::ranges::stable_partition(entries, &Entry::IsCompound);
  if (options.innerFirst && !byLayers) opened.PutInnerFirst(entries);
}

void Flatten(const std::vector<Entry>& entries, bool areInner, std::vector<OrderedPath>& paths) {
  for (const Entry& entry : entries) {
    Flatten(entry.children, !entry.IsCompound(), paths);
    if (!entry.IsCompound()) paths.emplace_back(entry.own).isInner |= areInner;
  }
}

bool HasNumbersOnly(const CZR_VyrnPath& path) {
  return std::ranges::all_of(path.GetPoints(), [](const auto* node) { return ZR_FitsDevice(node->position); });
}

// Adds an entry for each path of an object or, with keepCompoundPaths, a single one that holds them all. Paths that
// cannot be compared are kept apart; the builder refuses them.
void AddEntries(const OrderedPath& common, const Options& options, std::vector<Entry>& group,
                std::vector<Entry>& damaged) {
  std::vector<CutPath> paths;
  ZR_CollectCutPaths(*common.object, paths);
  Entry compound{common};
  for (const CutPath& path : paths) {
    if (!path.path->GetAnchor(0)) continue;
    Entry entry{common, path.path->GetCurveBounds()};
    entry.own.path = path;
    entry.own.isInner = path.path->kind == PathKind::Inner;
    if (!HasNumbersOnly(*path.path) || !ZR_IsFinite(entry.box)) {
      damaged.push_back(std::move(entry));
      continue;
    }
    if (compound.children.empty()) compound.box = entry.box;
    compound.box.Include(entry.box);
    (options.keepCompoundPaths ? compound.children : group).push_back(std::move(entry));
  }
  if (options.innerFirst) Nest(compound.children);
  if (!compound.children.empty()) group.push_back(std::move(compound));
}

// In the order in which they are cut.
enum Group { Drawn, Scored, Main, Perforated, GroupCount };

Group GroupOf(CutAction action, bool isFold, const CZR_VyrnCutterSettings& settings, const Options& options) {
  using enum CutAction;
  if (action == Draw && settings.GetToolCount() >= 2) return Drawn;
  if (action == FlexCutSumma || action == FlexCutKov) return Perforated;
  const bool isScored = isFold || action == Creasing || (action == Score && settings.CanScore());
  return isScored && !IsByLayers(options) ? Scored : Main;
}

struct LineEnd {
  std::size_t path;
  Point at, ahead;  // where it is, and where the line would go on: one unit long
};

std::vector<LineEnd> ListLineEnds(const std::vector<OrderedPath>& paths) {
  std::vector<LineEnd> ends;
  for (std::size_t i = 0; i < paths.size(); ++i) {
    const CZR_VyrnPath& path = *paths[i].path.path;
    if (path.IsClosed() || path.pierce) continue;
    const std::vector<Point> line = path.Flatten({.step = 1});
    if (line.size() < 2) continue;
    for (const auto& [at, before] : {std::pair(line.front(), line[1]), std::pair(line.back(), line[line.size() - 2])}) {
      if (at != before) ends.push_back({i, at, (at - before) * (1 / ZR_Distance(before, at))});
    }
  }
  return ends;
}

// Marks what was drawn dash by dash, as many templates have their folds: one end looks at that of the next dash. So do
// both ends of an outline with a gap that holds its piece. Lines that all but touch are one line, or meet at a corner:
// a box that is drawn side by side needs its overcut there, also beside another one.
void MarkDashes(std::vector<OrderedPath>& paths) {
  constexpr double kMillimetre = kUnitsPerInch / 25.4, kNarrowestGap = 0.25 * kMillimetre, kWidestGap = 5 * kMillimetre;
  constexpr double kAhead = 0.9;  // a cosine: dashes may follow a curve
  const std::vector<LineEnd> ends = ListLineEnds(paths);
  std::vector<CZR_DoubleRect> boxes;
  for (const LineEnd& end : ends) boxes.push_back(ZR_BoxAround(end.at, 0));
  const BoxTree tree(boxes);
  for (const LineEnd& end : ends) {
    const std::vector<std::size_t> near = tree.FindOverlapping(ZR_BoxAround(end.at, kWidestGap));
    const auto touches = [&](std::size_t i) {
      return ends[i].path != end.path && ZR_Distance(ends[i].at, end.at) <= kNarrowestGap;
    };
    const auto isNext = [&](std::size_t i) {
      const Point gap = ends[i].at - end.at;
      const double width = ZR_Length(gap);
      return width > kNarrowestGap && width < kWidestGap && ZR_Dot(end.ahead, gap) > kAhead * width &&
             ZR_Dot(ends[i].ahead, gap) < -kAhead * width;
    };
    paths[end.path].isDash |= std::ranges::any_of(near, isNext) && std::ranges::none_of(near, touches);
  }
}

}  // namespace

std::vector<OrderedPath> CZR_VyrnCutPathSorter::Sort(std::span<const CZR_VyrnObject* const> objects,
                                                     const Options& options,
                                                     std::span<const std::vector<Point>> opened) const {
  std::array<std::vector<Entry>, GroupCount> groups;
  std::vector<Entry> damaged;
  for (const CZR_VyrnObject* const top : objects) {
    top->Walk([&](const CZR_VyrnObject& object) {
      if (!object.GetChildren().empty()) return;
      const OrderedPath common{.object = &object, .action = ActionOf(object)};
      const Group group = GroupOf(common.action, m_scores && m_scores(object), m_cutter.GetSettings(), options);
      AddEntries(common, options, groups[group], damaged);
    });
  }
  const OpenedOutlines outlines(opened);
  const TourRules tour = TourFor(options, m_mat, m_cutter.GetTraits().originCorner);
  std::vector<OrderedPath> paths;
  for (std::vector<Entry>& group : groups) {
    if (options.innerFirst || options.keepCompoundPaths) Nest(group);
    Order(group, options, tour, outlines);
    Flatten(group, false, paths);
  }
  if (m_cutter.GetTraits().overcutStyle == OvercutStyle::BothEnds) MarkDashes(paths);
  Flatten(damaged, false, paths);
  return paths;
}

CZR_VyrnCutPathSorter::Test ZR_FindScoredLines(const CZR_VyrnCutJob& job) {
  if (!job.hasTwoTools) return {};
  return [&job](const CZR_VyrnObject& object) { return job.GetToolFor(object).Draws(); };
}

// Scoring and creasing need the tool's values, and are told after them.
void ZR_EmitPath(const OrderedPath& path, const CZR_VyrnCutterSettingsToolData& tool, CZR_VyrnCommandBuilder& builder) {
  const bool needsTool = path.action == CutAction::Score || path.action == CutAction::Creasing;
  if (!needsTool) builder.SetAction(path.action);
  builder.CutToolData(tool);
  if (needsTool) builder.SetAction(path.action);
  builder.PathUSBCommands(path.path, path.isInner, path.isDash || path.object->GetKind() == ObjectKind::Dash);
}
