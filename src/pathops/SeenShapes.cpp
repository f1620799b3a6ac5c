#include "pathops/SeenShapes.h"

#include <atomic>
#include <map>
#include <mutex>
#include <numeric>

#include "core/threads/Parallel.h"
#include "core/threads/Stopping.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Hull.h"
#include "pathops/ClipperBridge.h"
#include "pathops/Covers.h"
#include "pathops/Crop.h"
#include "pathops/CutLook.h"
#include "pathops/DrawnCurves.h"
#include "pathops/NearParts.h"
#include "pathops/SweepPolygons.h"
#include "sweep/Slits.h"

namespace {

constexpr double kRounding = 0.1;  // units
constexpr double kSeam = 0.4;      // units, a tenth of a millimetre: an area that is thinner is left out

using ClipperBridge::AreaOf, ClipperBridge::AsLines, ClipperBridge::CombinedArea, ClipperBridge::GrownArea,
    ClipperBridge::LengthOf, ClipperLib::IntPoint;

// Areas thinner than a seam come of rounding: two shapes that share an edge overlap by such a sliver.
bool IsSomething(const IntPolygon& polygon) {
  const CZR_DoubleRect box = ClipperBridge::BoxOf(polygon);
  return std::abs(ClipperLib::Area(polygon)) > kSeam * kClipperScale * std::max(box.Width(), box.Height()) / 2;
}
bool IsSomething(const IntPolygons& area) {
  return std::ranges::any_of(area, [](const IntPolygon& each) { return IsSomething(each); });
}

// A stripe that ends a hair beside what lies on it would go on there, no thicker than a seam.
void DropSlivers(IntPolygons& area) {
  constexpr double kHalf = kSeam / 2 * kClipperScale, kLeast = 20 * kClipperScale;
  std::vector<IntPolygons> all;
  for (const CZR_DoubleRect& box : Sweep::FindNarrowParts(ZR_ShapeOf(area), 2 * kHalf + 2, kLeast / 2)) {
    const IntPolygons near = ZR_GetNear(area, ZR_ScaledBox(ZR_Inset(box, -kLeast), 1 / kClipperScale));
    const auto inner = ClipperBridge::Grow({near, {}}, {.distance = -kHalf});
    const auto thick = inner ? ClipperBridge::Grow(*inner, {.distance = 2 * kHalf}) : std::nullopt;
    IntPolygons slivers = thick ? CombinedArea(near, thick->closed, BoolOp::Difference) : IntPolygons();
    std::erase_if(slivers, [&box](const IntPolygon& each) {
      return LengthOf({each}) < 2 * kLeast || !box.Overlaps(ClipperBridge::BoxOf(each));
    });
    if (!slivers.empty()) all.push_back(std::move(slivers));
  }
  const auto slivers = all.empty() ? std::nullopt : ClipperBridge::Unite(all);
  if (slivers) area = CombinedArea(area, GrownArea(*slivers, kRounding), BoolOp::Difference);
}

// Clipper gives back a ring that it has left as it was, but the ring may then begin at another corner.
bool IsAmong(const IntPolygon& ring, const IntPolygons& polygons) {
  constexpr double kAlike = 1e-6;
  const double size = ClipperLib::Area(ring);
  return std::ranges::any_of(polygons, [&](const IntPolygon& each) {
    return std::abs(ClipperLib::Area(each) - size) <= kAlike * std::abs(size) &&
           ClipperBridge::BoxOf(each) == ClipperBridge::BoxOf(ring);
  });
}

IntPolygons ReadLines(const CZR_VyrnObject& object) {
  return AsLines(ClipperBridge::Read(object, {.read = RenderFlags::All, .asLines = true}).value_or(IntFigure()));
}

struct Shape {
  CZR_VyrnObject* object;
  std::size_t group;
  std::optional<unsigned> color;
  bool hides, hasLine, hasOpenSide;
  CZR_DoubleRect box;
  IntPolygons area{}, seen{};
  bool isChanged = false, isLetter = false;
  // The shape is on the sheet before this film, or on a film that is laid on it later.
  bool isLaid = false, isLater = false;
  const void* drawing = nullptr;
  static constexpr double kNothing = 5 * kSeam * kClipperScale;  // steps of a line

  Shape(CZR_VyrnObject& its, std::size_t number)
      : object(&its),
        group(number),
        color(ZR_GetOnlyColor(its)),
        hides(ZR_IsOpaque(its)),
        hasLine(ZR_HasLineOfItsOwn(its)),
        hasOpenSide(ZR_HasOpenSide(its)),
        box(its.GetRenderPathList(RenderFlags::All).GetCurveBounds()) {}
  // Units, to which a line of its own color reaches beyond its edge.
  double GetReach() const {
    return kSeam / 2 + (ZR_HasVisibleStroke(*object) ? object->GetOwn(Attributes::StrokeWidth) / 2 : 0);
  }
  bool IsPartWith(const Shape& other) const {
    return drawing && drawing == other.drawing && group == other.group && color && color == other.color && !hasLine &&
           !other.hasLine && !seen.empty() && !other.seen.empty();
  }
  // A nose that is drawn as an arc has its face's colour on both sides of its open one.
  bool IsPartOfWhatIsBehind() const { return hasLine && hasOpenSide; }
  // Two black shapes without a line look like one.
  bool MeltsInto(const Shape& behind) const {
    return color && color == behind.color && (!hasLine || IsPartOfWhatIsBehind());
  }

  static bool IsShorter(const IntPolygons& its, const IntPolygons& lines) {
    return LengthOf(AsLines({its})) < LengthOf(lines) - kNothing;
  }
  static bool GoesBack(const IntPolygon& ring) {
    const auto united = ClipperBridge::Unite(std::array{IntPolygons{ring}});
    return united && IsShorter(*united, {ring});
  }

  // A stroked spike, which goes out and back on the same way, has no area, but is seen.
  bool HasLinesBeside(const IntPolygons& lines) const {
    const auto grown = ClipperBridge::Grow({area, {}}, {.distance = kSeam * kClipperScale});
    const auto beside = grown ? ClipperBridge::Combine({{}, lines}, *grown, BoolOp::Difference) : std::nullopt;
    return beside && LengthOf(beside->open) > kNothing;
  }

  // A star that is drawn in one go crosses itself: its parts are united, too. A circle may have a line to its middle,
  // and back.
  void Read() {
    const bool byWinding = ZR_FillsByWinding(*object, RenderFlags::All);  // then it is united as it is read
    auto figure = ClipperBridge::Read(*object, {.read = RenderFlags::All});
    std::optional<IntPolygons> united;
    if (figure) united = byWinding ? std::move(figure->closed) : ClipperBridge::Unite({&figure->closed, 1});
    if (united && IsSomething(*united)) area = std::move(*united);  // without an area, the shape is a line
    isChanged = hasOpenSide && !area.empty();
    if (isChanged) return;
    const IntPolygons lines = ReadLines(*object);
    // Patches that are combined to one shape stay apart.
    const bool isShorter =
        byWinding || lines.size() == 1 ? IsShorter(area, lines) : std::ranges::any_of(lines, GoesBack);
    isChanged = isShorter && !(hasLine && HasLinesBeside(lines));
  }
};

bool Overlap(const IntPolygons& area, const Shape& shape) {
  return IsSomething(CombinedArea(ZR_GetNear(area, shape.box), shape.area, BoolOp::Intersection));
}

// An outline without a fill.
struct Line {
  CZR_VyrnObject* object;
  std::size_t group;
  const void* drawing;
  std::optional<ObjectPtr> seen{};  // none: all of the line is seen

  const CZR_DoubleRect& GetBox() const { return object->GetRenderPathList(RenderFlags::All).GetCurveBounds(); }
  bool IsUnder(const Shape& shape) const {
    return shape.hides && shape.group == group && shape.object->GetTreeOrder() > object->GetTreeOrder();
  }
  // Nobody sees a black line on a black part of its drawing.
  bool IsOnPart(const Shape& shape) const {
    return drawing && drawing == shape.drawing && shape.group == group && HasColorOf(shape);
  }
  bool HasColorOf(const Shape& shape) const {
    return shape.color == object->GetOwn(Attributes::StrokeColor).GetPacked();
  }
  void EndUnder(const IntFigure& cover) {
    const IntPolygons whole = ReadLines(*object);
    auto rest = ClipperBridge::Combine({{}, whole}, cover, BoolOp::Difference);
    if (!rest || LengthOf(rest->open) > LengthOf(whole) - kSeam * kClipperScale) return;
    std::erase_if(rest->open, [](const IntPolygon& part) { return LengthOf({part}) < kSeam * kClipperScale; });
    seen = ClipperBridge::NewShape({{}, std::move(rest->open)}, true, {object});
    if (*seen) ZR_TakePlaceOf(*object, **seen);
  }
};

// In more than a corner. Where they overlap, one is a hole in the other.
bool Touch(const Shape& a, const Shape& b) {
  const double reach = a.GetReach() + b.GetReach();
  const CZR_DoubleRect both = ZR_Intersect(ZR_Inset(a.box, -reach), ZR_Inset(b.box, -reach));
  const IntPolygons nearA = ZR_GetNear(a.seen, both), nearB = ZR_GetNear(b.seen, both);
  if (!ZR_MayMeet(nearA, nearB, reach) || IsSomething(CombinedArea(nearA, nearB, BoolOp::Intersection))) return false;
  const double common =
      AreaOf(CombinedArea(GrownArea(nearA, a.GetReach()), GrownArea(nearB, b.GetReach()), BoolOp::Intersection));
  return common > 2 * reach * reach * kClipperScale * kClipperScale;
}

bool HasNotch(const IntPolygons& area) {
  constexpr double kRounded = 0.99;
  std::vector<Point> corners;
  for (const IntPolygon& ring : area) {
    for (const IntPoint& at : ring) corners.push_back({double(at.X), double(at.Y)});
  }
  IntPolygon hull;
  for (const Point at : ZR_ConvexHull(std::move(corners))) hull.emplace_back(std::llround(at.x), std::llround(at.y));
  return AreaOf(area) < kRounded * std::abs(ClipperLib::Area(hull));
}

// Whether an area holds the first corner of a ring.
auto BeginsIn(const IntPolygons& area) {
  return [&area](const IntPolygon& ring) {
    const auto isAround = [&](const IntPolygon& each) { return ClipperLib::PointInPolygon(ring.front(), each) != 0; };
    return std::ranges::count_if(area, isAround) % 2 != 0;
  };
}

// Told sooner than by what they have in common.
bool AreApart(const IntPolygons& a, const IntPolygons& b) {
  return std::ranges::none_of(a, BeginsIn(b)) && std::ranges::none_of(b, BeginsIn(a)) && !ZR_MayMeet(a, b, 0);
}

// The same for what lies in the ground, and comes not as near to its edge, in units.
bool LiesWellIn(const IntPolygons& area, const IntPolygons& ground, double apart) {
  return std::ranges::all_of(area, BeginsIn(ground)) && std::ranges::none_of(ground, BeginsIn(area)) &&
         !ZR_MayMeet(area, ground, apart);
}

bool LiesOn(const IntPolygons& area, const IntPolygons& ground) {
  constexpr std::size_t kTried = 64;     // rings, which mostly tell that it does not
  constexpr std::size_t kMany = 10'000;  // nodes: it takes longer to know than that spares
  const std::size_t nodes = ClipperBridge::CountPoints(area) + ClipperBridge::CountPoints(ground);
  return !area.empty() && nodes < kMany && std::ranges::all_of(area | std::views::take(kTried), BeginsIn(ground)) &&
         (LiesWellIn(area, ground, 0) || CombinedArea(area, ground, BoolOp::Difference).empty());
}

std::vector<CZR_DoubleRect> BoxesOf(const std::vector<Shape>& shapes) {
  std::vector<CZR_DoubleRect> boxes;
  for (const Shape& shape : shapes) boxes.push_back(ZR_Inset(shape.box, -kSeam));
  return boxes;
}

class ShapePile {
 public:
  ShapePile(std::vector<Shape> shapes, std::vector<Shape> others, std::vector<Line> lines, bool joinsParts)
      : m_shapes(std::move(shapes)), m_others(std::move(others)), m_lines(std::move(lines)), m_joinsParts(joinsParts) {
    for (std::vector<Shape>* const all : {&m_shapes, &m_others})
      std::ranges::stable_sort(*all, {}, [this](const Shape& shape) { return std::pair(shape.group, OrderOf(shape)); });
    m_otherTree.emplace(BoxesOf(m_others));
  }

  SeenShapes Find() {
    DropTwins();
    HideAll();
    Join();
    SeenShapes found{.touching = JoinParts()};
    EndLines();
    for (Line& line : m_lines) {
      if (line.seen) found.instead[line.object] = std::move(*line.seen);
    }
    TakePieces(found);
    for (const auto& [behind, front] : m_twins | std::views::reverse) {
      if (found.instead.contains(front)) found.instead[behind] = nullptr;
    }
    return found;
  }

 private:
  using Numbers = std::vector<std::size_t>;

  // Copies that lie exactly on one another count as one shape: the pairs of thousands would take gigabytes. What
  // becomes of the front one becomes of those behind it.
  void DropTwins() {
    Numbers order(m_shapes.size());
    std::iota(order.begin(), order.end(), 0);
    const auto keyOf = [this](std::size_t i) {
      const Shape& shape = m_shapes[i];
      return std::tuple(shape.group, shape.box.left, shape.box.top, shape.box.right, shape.box.bottom, shape.color);
    };
    std::ranges::stable_sort(order, {}, keyOf);
    for (std::size_t i = 0, next = 1; next < order.size(); i = next++) {
      Shape &behind = m_shapes[order[i]], &front = m_shapes[order[next]];
      if (!front.color || keyOf(order[i]) != keyOf(order[next])) continue;
      ZR_StopIfAsked();
      if (behind.area.empty()) behind.Read();
      if (front.area.empty()) front.Read();
      if (!front.area.empty() && behind.area == front.area)
        m_twins.emplace_back(std::exchange(behind.object, nullptr), front.object);
    }
    std::erase_if(m_shapes, [](const Shape& shape) { return !shape.object; });
  }

  // Areas are read only of shapes that have something near them, or may cross themselves.
  void HideAll() {
    m_tree.emplace(BoxesOf(m_shapes));
    std::vector<char> isNear(m_shapes.size());
    m_behind.resize(m_shapes.size());
    m_liesOnNext = std::vector<std::atomic<char>>(m_shapes.size());
    ZR_RunInParallel(m_shapes.size(), [&](std::size_t i) {
      const Numbers near = m_tree->FindOverlapping(ZR_Inset(m_shapes[i].box, -kSeam));
      const Numbers others = m_otherTree->FindOverlapping(m_shapes[i].box);
      m_behind[i] = FindBehind(i, near);
      isNear[i] =
          std::ranges::any_of(near, [&](std::size_t k) { return k != i && m_shapes[k].group == m_shapes[i].group; }) ||
          std::ranges::any_of(others, [&](std::size_t o) { return m_others[o].isLaid; });
      const CZR_VyrnObject& object = *m_shapes[i].object;
      if (m_shapes[i].area.empty() && (isNear[i] || !ZR_IsConvex(object) || m_shapes[i].hasOpenSide))
        m_shapes[i].Read();
    });
    ZR_RunInParallel(m_others.size(), [&](std::size_t i) {
      if (!m_tree->FindOverlapping(m_others[i].box).empty()) m_others[i].Read();
    });
    std::vector<const IntPolygons*> areas;
    for (const Shape& shape : m_shapes) areas.push_back(shape.hides ? &shape.area : nullptr);
    const Covers covers(std::move(areas));
    ZR_RunInParallel(m_shapes.size(), [&](std::size_t i) {
      m_shapes[i].seen = m_shapes[i].area;
      if (isNear[i]) Hide(i, covers);
    });
  }

  // The next shape behind one that this may lie on; else the shape itself.
  std::size_t FindBehind(std::size_t k, const Numbers& near) const {
    const Shape& shape = m_shapes[k];
    std::size_t behind = k;
    for (const std::size_t i : near) {
      const Shape& other = m_shapes[i];
      if (i < k && (behind == k || i > behind) && other.group == shape.group && other.hides &&
          other.box.Contains(shape.box))
        behind = i;
    }
    return behind;
  }

  // Whether it lies wholly on that one. Several threads may ask for the same shape.
  bool LiesOnNext(std::size_t k) {
    enum : char { Unknown, No, Yes };
    if (m_liesOnNext[k] == Unknown) m_liesOnNext[k] = LiesOn(m_shapes[k].area, m_shapes[m_behind[k]].area) ? Yes : No;
    return m_liesOnNext[k] == Yes;
  }

  // Whether all that one in front of a shape hides is hidden by another such one, too.
  bool LiesOnOne(std::size_t k, std::size_t shape, const auto& isSuch) {
    for (std::size_t next = m_behind[k]; next != k && next > shape && LiesOnNext(k); next = m_behind[k = next]) {
      if (isSuch(next)) return true;
    }
    return false;
  }

  void Hide(std::size_t i, const Covers& all) {
    Shape& shape = m_shapes[i];
    Numbers near = m_tree->FindOverlapping(shape.box), inFront;
    std::ranges::sort(near);
    const auto isInFront = [&](std::size_t k) { return k > i && m_shapes[k].group == shape.group; };
    std::ranges::copy_if(near, std::back_inserter(inFront), isInFront);
    std::vector<const IntPolygons*> covers = FindOthersToEndAt(i, inFront);
    const bool isOnFilm = !covers.empty();
    const auto isWanted = [&](std::size_t k) {
      return isInFront(k) && m_shapes[k].hides && !m_shapes[k].MeltsInto(shape);
    };
    std::erase_if(near,
                  [&](std::size_t k) { return !m_shapes[k].hides || (isWanted(k) && LiesOnOne(k, i, isWanted)); });
    std::ranges::copy(all.Find(near, isWanted), std::back_inserter(covers));
    if (covers.empty()) return;
    Subtract(shape.seen, covers);
    DropSlivers(shape.seen);
    // A red dot in the midst of a black plate leaves the plate's edge as it is, and is cut along its own.
    const auto isThere = [&shape](const IntPolygon& ring) { return !IsSomething(ring) || IsAmong(ring, shape.seen); };
    shape.isChanged = shape.isChanged || isOnFilm || !std::ranges::all_of(shape.area, isThere);
  }

  // Each time, only what lies near the rest counts.
  static void Subtract(IntPolygons& area, const std::vector<const IntPolygons*>& covers) {
    constexpr std::size_t kMost = 64;  // covers at once: thousands of nearly equal ones all cross each other
    std::size_t next = 0;
    for (std::size_t count = 8; next < covers.size() && !area.empty(); count = std::min(2 * count, kMost)) {
      ZR_StopIfAsked();
      const CZR_DoubleRect box = ZR_ScaledBox(ZR_UniteBoxes(area, ClipperBridge::BoxOf), 1 / kClipperScale);
      std::vector<IntPolygons> some;
      for (const std::size_t end = std::min(next + count, covers.size()); next < end; ++next) {
        if (IntPolygons near = ZR_GetNear(*covers[next], box); !near.empty()) some.push_back(std::move(near));
      }
      if (auto rest = some.empty() ? std::nullopt : Covers::Subtract(area, std::move(some))) area = std::move(*rest);
      if (!IsSomething(area)) area.clear();
    }
  }

  // A piece ends at any blue shape that lies there before the red film is laid. Where jobs are no films, the lower one
  // of two red shapes ends at a blue one between them, which has no hole for the upper one.
  std::vector<const IntPolygons*> FindOthersToEndAt(std::size_t i, const Numbers& inFront) const {
    std::vector<const IntPolygons*> found;
    const Shape& shape = m_shapes[i];
    for (const std::size_t o : m_otherTree->FindOverlapping(shape.box)) {
      const Shape& other = m_others[o];
      if (other.isLater || OrderOf(other) <= OrderOf(shape)) continue;
      ZR_StopIfAsked();
      const CZR_DoubleRect box = ZR_Intersect(shape.box, other.box);
      const IntPolygons common =
          CombinedArea(ZR_GetNear(shape.area, box), ZR_GetNear(other.area, box), BoolOp::Intersection);
      const auto liesOn = [&](std::size_t k) {
        return OrderOf(m_shapes[k]) > OrderOf(other) && m_shapes[k].box.Overlaps(box) && Overlap(common, m_shapes[k]);
      };
      if (other.isLaid ? IsSomething(common) : std::ranges::any_of(inFront, liesOn)) found.push_back(&other.area);
    }
    return found;
  }

  // Shapes whose edges cross are one piece. A black window that lies wholly inside a black wall is cut out of the wall.
  bool AreOnePiece(std::size_t i, std::size_t k) const {
    const Shape &a = m_shapes[i], &b = m_shapes[k];  // the second one is in front
    const CZR_DoubleRect both = ZR_Intersect(a.box, b.box);
    const IntPolygons nearA = ZR_GetNear(a.seen, both), nearB = ZR_GetNear(b.seen, both);
    if (AreApart(nearA, nearB)) return false;
    const IntPolygons common = CombinedArea(nearA, nearB, BoolOp::Intersection);
    if (!IsSomething(common)) return false;
    // A yellow disc, on it a black car with yellow windows: those are holes in black, through which the disc is seen.
    const auto isBetween = [&](const std::size_t o) {
      const Shape& film = m_others[o];
      return film.isLater && OrderOf(film) > OrderOf(a) && OrderOf(film) < OrderOf(b) && Overlap(common, film);
    };
    if (b.IsPartOfWhatIsBehind() || std::ranges::any_of(m_otherTree->FindOverlapping(both), isBetween)) return true;
    const auto liesIn = [&common](const Shape& one, const Shape& other) {
      constexpr double kNearlyAll = 0.9;
      if (one.isLetter && AreaOf(common) >= kNearlyAll * AreaOf(one.seen)) return true;
      if (!other.box.Contains(one.box)) return false;
      const IntPolygons ground = ZR_GetNear(other.seen, one.box);
      if (LiesWellIn(one.seen, ground, kSeam)) return true;
      const IntPolygons grown = GrownArea(one.seen, kSeam);
      if (grown.empty()) return false;
      const IntPolygons beyond = CombinedArea(grown, ground, BoolOp::Difference);
      if (beyond.empty()) return true;
      // By a dot on the window, say, or by a ribbon that runs on over its edge.
      const IntPolygons covered = CombinedArea(one.area, one.seen, BoolOp::Difference);
      return CombinedArea(beyond, GrownArea(covered, 2 * kSeam), BoolOp::Difference).empty();
    };
    return !liesIn(a, b) && !liesIn(b, a);
  }

  // What others have joined so far need not be compared.
  void Join() {
    m_piece.resize(m_shapes.size());
    std::iota(m_piece.begin(), m_piece.end(), 0);
    std::mutex joining;
    ZR_RunInParallel(m_shapes.size(), [&](std::size_t i) {
      if (!m_shapes[i].color || m_shapes[i].seen.empty()) return;
      for (const std::size_t k : m_tree->FindOverlapping(m_shapes[i].box)) {
        const Shape& other = m_shapes[k];
        if (k <= i || other.group != m_shapes[i].group || !other.MeltsInto(m_shapes[i])) continue;
        ZR_StopIfAsked();
        const auto areJoined = [&] {
          const std::lock_guard lock(joining);
          return PieceOf(i) == PieceOf(k);
        };
        if (areJoined() || !AreOnePiece(i, k)) continue;
        const std::lock_guard lock(joining);
        const auto [first, second] = std::minmax({PieceOf(i), PieceOf(k)});
        m_piece[second] = first;
      }
    });
    for (std::size_t& piece : m_piece) piece = PieceOf(piece);
  }

  // Makes one piece of a drawing's parts that touch, and gives how many do. Patches stay apart, and so does a puzzle:
  // there is no notch between them.
  std::size_t JoinParts() {
    std::vector<Numbers> touching(m_shapes.size());
    ZR_RunInParallel(m_shapes.size(), [&](std::size_t i) {
      const Shape& shape = m_shapes[i];
      if (!shape.drawing) return;
      for (const std::size_t k : m_tree->FindOverlapping(ZR_Inset(shape.box, -2 * shape.GetReach()))) {
        ZR_StopIfAsked();
        if (k > i && m_piece[k] != m_piece[i] && shape.IsPartWith(m_shapes[k]) && Touch(shape, m_shapes[k]))
          touching[i].push_back(k);
      }
    });
    const Numbers apart = m_piece;
    for (std::size_t i = 0; i < touching.size(); ++i) {
      for (const std::size_t k : touching[i]) m_piece[PieceOf(k)] = PieceOf(i);
    }
    std::map<std::size_t, Numbers> wholes;
    for (std::size_t i = 0; i < m_piece.size(); ++i) wholes[PieceOf(i)].push_back(i);
    std::size_t count = 0;
    for (const auto& [piece, members] : wholes) {
      if (std::ranges::all_of(members, [&](std::size_t i) { return apart[i] == apart[members[0]]; })) continue;
      std::vector<IntPolygons> areas;
      for (const std::size_t i : members) areas.push_back(m_shapes[i].seen);
      const auto whole = ClipperBridge::Unite(areas);
      const bool areParts = whole && HasNotch(*whole);
      if (areParts) count += members.size();
      if (areParts && m_joinsParts) continue;
      for (const std::size_t i : members) m_piece[i] = apart[i];
    }
    return count;
  }

  // Lines end where shapes cover them. One that runs along a shape's edge is seen. One that is wholly hidden by shapes
  // of its own colour is a slit in them, but for those of a drawing.
  void EndLines() {
    std::vector<Numbers> above(m_lines.size());
    std::vector<char> isAbove(m_shapes.size());
    for (std::size_t i = 0; i < m_lines.size(); ++i) {
      ZR_StopIfAsked();
      for (const std::size_t k : m_tree->FindOverlapping(m_lines[i].GetBox())) {
        const bool isUnder = m_lines[i].IsUnder(m_shapes[k]);
        if (!isUnder && !m_lines[i].IsOnPart(m_shapes[k])) continue;
        above[i].push_back(isUnder ? k : k + m_shapes.size());
        isAbove[k] = true;
      }
      std::ranges::sort(above[i]);
    }
    ZR_RunInParallel(m_shapes.size(), [&](std::size_t k) {
      if (!isAbove[k] || !m_shapes[k].area.empty()) return;
      m_shapes[k].Read();
      m_shapes[k].seen = m_shapes[k].area;
    });
    EndLinesUnder(above);
    for (std::size_t i = 0; i < m_lines.size(); ++i) {
      Line& line = m_lines[i];
      const bool isHidden = line.seen && !*line.seen && !line.drawing;
      if (!isHidden) above[i].clear();
      const auto ownColor = std::erase_if(above[i], [&](std::size_t k) { return line.HasColorOf(m_shapes[k]); });
      if (ownColor > 0)
        line.seen.reset();
      else
        above[i].clear();
    }
    EndLinesUnder(above);
  }

  // Thousands of lines may lie under the same shapes, whose areas are united once.
  void EndLinesUnder(const std::vector<Numbers>& above) {
    std::map<Numbers, Numbers> under;
    for (std::size_t i = 0; i < above.size(); ++i) {
      if (!above[i].empty()) under[above[i]].push_back(i);
    }
    const std::vector<std::pair<Numbers, Numbers>> groups(under.begin(), under.end());
    ZR_RunInParallel(groups.size(), [&](std::size_t n) {
      ZR_StopIfAsked();
      const auto& [shapes, lines] = groups[n];
      const CZR_DoubleRect box = ZR_UniteBoxes(lines, [this](std::size_t i) { return m_lines[i].GetBox(); });
      const auto cover = UniteAreas(shapes, box, -kRounding);
      for (const std::size_t i : lines) {
        if (cover) m_lines[i].EndUnder(*cover);
      }
    });
  }

  // The areas as one, grown by so many units. A number beyond those of the shapes stands for what is seen of one.
  std::optional<IntFigure> UniteAreas(const Numbers& shapes, const CZR_DoubleRect& box, double by) const {
    std::vector<IntPolygons> areas;
    for (const std::size_t k : shapes)
      areas.push_back(ZR_GetNear(k < m_shapes.size() ? m_shapes[k].area : m_shapes[k - m_shapes.size()].seen, box));
    const auto united = ClipperBridge::Unite(areas);
    return united ? ClipperBridge::Grow({*united, {}}, {.distance = by * kClipperScale}) : std::nullopt;
  }

  // Lines of another colour that run across the piece.
  IntPolygons FindLinesWithin(const IntPolygons& area, const Numbers& piece) const {
    IntPolygons lines;
    std::optional<IntFigure> inner;
    for (const std::size_t i : piece) {
      const Shape& shape = m_shapes[i];
      if (!shape.hasLine) continue;
      if (!inner) inner = ClipperBridge::Grow({area, {}}, {.distance = -kRounding * kClipperScale});
      if (!inner) continue;
      Numbers inFront = piece;
      std::erase_if(inFront, [&](std::size_t k) { return k <= i || !m_shapes[k].box.Overlaps(shape.box); });
      const auto cover = UniteAreas(inFront, shape.box, kRounding);
      IntPolygons whole = shape.hasOpenSide ? ReadLines(*shape.object) : AsLines({shape.area});
      auto seen = ClipperBridge::Combine({{}, std::move(whole)}, *inner, BoolOp::Intersection);
      if (seen && cover) seen = ClipperBridge::Combine(*seen, *cover, BoolOp::Difference);
      if (seen) std::ranges::move(seen->open, std::back_inserter(lines));
    }
    return lines;
  }

  // Shapes that are cut as they are drawn are in no piece.
  std::vector<Numbers> ListPieces() const {
    std::vector<Numbers> pieces(m_shapes.size());
    for (std::size_t i = 0; i < m_shapes.size(); ++i) pieces[PieceOf(i)].push_back(i);
    std::erase_if(pieces, [this](const Numbers& piece) {
      return piece.empty() || (piece.size() == 1 && !m_shapes[piece[0]].isChanged);
    });
    return pieces;
  }

  // The objects whose curves the edges of pieces are made of.
  PieceList ListDrawn() const {
    PieceList drawn;
    for (const std::vector<Shape>* const all : {&m_shapes, &m_others}) {
      for (const Shape& shape : *all) {
        if (!shape.area.empty()) drawn.push_back(shape.object);
      }
    }
    return drawn;
  }

  // Where the lines of parts cover them.
  void CloseGaps(IntPolygons& area, const Numbers& piece) const {
    double reach = 0;
    for (const std::size_t i : piece) reach = std::max(reach, m_shapes[i].GetReach());
    if (reach <= kSeam) return;
    const auto grown = ClipperBridge::Grow({area, {}}, {.distance = reach * kClipperScale});
    const auto closed = grown ? ClipperBridge::Grow(*grown, {.distance = -reach * kClipperScale}) : std::nullopt;
    if (!closed) return;
    IntPolygons gaps = CombinedArea(closed->closed, area, BoolOp::Difference);
    std::erase_if(gaps, [](const IntPolygon& each) { return !IsSomething(each); });
    if (gaps.empty()) return;
    std::vector<IntPolygons> painted;
    for (const std::size_t i : piece) painted.push_back(GrownArea(m_shapes[i].seen, m_shapes[i].GetReach()));
    const IntPolygons cover = ClipperBridge::Unite(painted).value_or(IntPolygons());
    std::erase_if(gaps, [&cover](const IntPolygon& each) {
      return IsSomething(CombinedArea({each}, cover, BoolOp::Difference));
    });
    auto whole = gaps.empty() ? std::nullopt : ClipperBridge::Unite(std::array{area, GrownArea(gaps, kRounding)});
    if (whole) area = std::move(*whole);
  }

  // None when that has failed; null when nothing of the piece is seen.
  std::optional<ObjectPtr> MakePiece(const Numbers& piece, const DrawnCurves& curves) const {
    std::vector<IntPolygons> areas;
    PieceList members;
    for (const std::size_t i : piece) {
      areas.push_back(m_shapes[i].seen);
      members.push_back(m_shapes[i].object);
    }
    auto area = ClipperBridge::Unite(areas);
    if (!area) return std::nullopt;
    if (piece.size() > 1 && m_shapes[piece[0]].drawing) CloseGaps(*area, piece);
    std::erase_if(*area, [](const IntPolygon& each) { return !IsSomething(each); });
    IntPolygons lines = FindLinesWithin(*area, piece);
    return ClipperBridge::NewShape({std::move(*area), std::move(lines)}, true, members, &curves);
  }

  // The rearmost shape of a piece gives its place to it. Shapes of a piece that could not be made are cut as drawn.
  void TakePieces(SeenShapes& found) const {
    const std::vector<Numbers> pieces = ListPieces();
    if (pieces.empty()) return;
    const DrawnCurves curves(ListDrawn(), RenderFlags::All);
    std::vector<std::optional<ObjectPtr>> made(pieces.size());
    ZR_RunInParallel(pieces.size(), [&](std::size_t i) { made[i] = MakePiece(pieces[i], curves); });
    for (std::size_t i = 0; i < pieces.size(); ++i) {
      if (!made[i]) continue;
      for (const std::size_t k : pieces[i]) found.instead[m_shapes[k].object] = nullptr;
      CZR_VyrnObject& first = *m_shapes[pieces[i][0]].object;
      if (*made[i]) ZR_TakePlaceOf(first, **made[i]);
      found.instead[&first] = std::move(*made[i]);
    }
  }

  std::size_t PieceOf(std::size_t i) const {
    while (m_piece[i] != i) i = m_piece[i];
    return i;
  }
  long OrderOf(const Shape& shape) const { return shape.object->GetTreeOrder(); }

  std::vector<Shape> m_shapes, m_others;  // from the back
  std::vector<Line> m_lines;
  std::optional<BoxTree> m_tree, m_otherTree;
  Numbers m_behind;                             // of each shape, by FindBehind
  std::vector<std::atomic<char>> m_liesOnNext;  // by LiesOnNext
  Numbers m_piece;
  bool m_joinsParts;
  std::vector<std::pair<CZR_VyrnObject*, CZR_VyrnObject*>> m_twins;  // equal shapes: each with the next one in front
};

}  // namespace

bool ZR_HidesOthers(const CZR_VyrnObject& object) { return ZR_IsCutArea(object) && ZR_IsOpaque(object); }

SeenShapes ZR_FindSeenShapes(ObjectSpan objects, const std::function<std::size_t(const CZR_VyrnObject&)>& groupOf,
                             ObjectSpan others, const std::function<bool(const CZR_VyrnObject&)>& isLetter,
                             ObjectSpan laid, ObjectSpan later, const DrawnTogether& together) {
  std::vector<Shape> shapes, between;
  std::vector<Line> lines;
  for (CZR_VyrnObject* const object : objects) {
    const void* const drawing = together.drawingOf ? together.drawingOf(*object) : nullptr;
    if (ZR_IsCutArea(*object)) {
      Shape& shape = shapes.emplace_back(*object, groupOf(*object));
      shape.isLetter = isLetter && isLetter(*object);
      shape.drawing = drawing;
    } else if (ZR_IsCutLine(*object)) {
      lines.push_back({object, groupOf(*object), together.join ? drawing : nullptr});
    }
  }
  const auto hides = std::views::filter([](const CZR_VyrnObject* object) { return ZR_HidesOthers(*object); });
  for (CZR_VyrnObject* const object : others | hides) between.emplace_back(*object, 0);
  for (CZR_VyrnObject* const object : laid | hides) between.emplace_back(*object, 0).isLaid = true;
  for (CZR_VyrnObject* const object : later | hides) between.emplace_back(*object, 0).isLater = true;
  return ShapePile(std::move(shapes), std::move(between), std::move(lines), together.join).Find();
}
