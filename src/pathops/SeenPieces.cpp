#include "pathops/SeenPieces.h"

#include <map>
#include <mutex>
#include <numeric>
#include <set>

#include "core/threads/Parallel.h"
#include "core/threads/Stopping.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"
#include "geometry/Hull.h"
#include "pathops/Crop.h"
#include "pathops/CutLook.h"
#include "pathops/DrawnCurves.h"
#include "pathops/NearParts.h"

namespace Seen {

using ClipperBridge::AreaOf, ClipperBridge::CombinedArea, ClipperBridge::GrownArea;

namespace {

// Whether two shapes touch along more than a corner. If they overlap, one is a hole in the other, and they do not.
bool Touch(const Shape& a, const Shape& b) {
  const double reach = a.GetReach() + b.GetReach();
  const CZR_DoubleRect both = ZR_Intersect(ZR_Inset(a.box, -reach), ZR_Inset(b.box, -reach));
  const IntPolygons nearA = ZR_GetNear(a.seen, both), nearB = ZR_GetNear(b.seen, both);
  if (!ZR_MayMeet(nearA, nearB, reach) || IsSomething(CombinedArea(nearA, nearB, BoolOp::Intersection))) return false;
  // Where only two corners meet, the areas that are grown by their reaches share about a square of both reaches.
  const double common =
      AreaOf(CombinedArea(GrownArea(nearA, a.GetReach()), GrownArea(nearB, b.GetReach()), BoolOp::Intersection));
  return common > 2 * reach * reach * kClipperScale * kClipperScale;
}

// Whether an area is smaller than its convex hull, by more than rounded corners and curves make.
bool HasNotch(const IntPolygons& area) {
  constexpr double kRounded = 0.99;
  std::vector<Point> corners;
  for (const IntPolygon& ring : area) {
    for (const ClipperLib::IntPoint& at : ring) corners.push_back({double(at.X), double(at.Y)});
  }
  IntPolygon hull;
  for (const Point at : ZR_ConvexHull(std::move(corners))) hull.emplace_back(std::llround(at.x), std::llround(at.y));
  return AreaOf(area) < kRounded * std::abs(ClipperLib::Area(hull));
}

// Whether a shape lies wholly inside another one, with which it has the area `common`.
bool LiesIn(const Shape& inner, const Shape& outer, const IntPolygons& common) {
  constexpr double kNearlyAll = 0.9;  // the tail of a g may reach over the edge of its plate
  if (inner.isLetter && AreaOf(common) >= kNearlyAll * AreaOf(inner.seen)) return true;
  if (!outer.box.Contains(inner.box)) return false;
  const IntPolygons ground = ZR_GetNear(outer.seen, inner.box);
  if (LiesWellIn(inner.seen, ground, kSeam)) return true;
  // What is beyond may be covered by a third shape: a dot on the window, or a ribbon that runs on over its edge.
  const IntPolygons covered = CombinedArea(inner.area, inner.seen, BoolOp::Difference);
  const IntPolygons grown = covered.empty() ? IntPolygons() : GrownArea(inner.seen, kSeam);
  if (grown.empty()) return false;
  const IntPolygons beyond = CombinedArea(grown, ground, BoolOp::Difference);
  return CombinedArea(beyond, GrownArea(covered, 2 * kSeam), BoolOp::Difference).empty();
}

}  // namespace

Pieces::Pieces(const std::vector<Shape>& shapes, const BoxTree& tree, const std::vector<Shape>& others,
               const BoxTree& otherTree)
    : m_shapes(shapes), m_others(others), m_tree(tree), m_otherTree(otherTree), m_piece(shapes.size()) {
  std::iota(m_piece.begin(), m_piece.end(), 0);
}

std::size_t Pieces::PieceOf(std::size_t shape) const {
  while (m_piece[shape] != shape) shape = m_piece[shape];
  return shape;
}

// Whether films that are laid on this one cover the whole edge between two shapes, as the black frame of a yellow leaf
// on a yellow cup does. Nobody draws a hole so, and nobody sees there that the two are shaded differently.
bool Pieces::IsEdgeCovered(const Shape& behind, const Shape& front) const {
  const CZR_DoubleRect both = ZR_Intersect(behind.box, front.box);
  std::vector<const IntPolygons*> films;
  for (const std::size_t o : m_otherTree.FindOverlapping(both)) {
    const Shape& film = m_others[o];
    if (film.isLater && film.object->GetTreeOrder() > behind.object->GetTreeOrder()) films.push_back(&film.area);
  }
  if (films.empty()) return false;
  const IntPolygons common =
      CombinedArea(ZR_GetNear(behind.area, both), ZR_GetNear(front.area, both), BoolOp::Intersection);
  if (!IsSomething(common)) return false;
  const auto cover = UniteNear(films, both, kRounding);
  return cover && LiesWellIn(CombinedArea(common, cover->closed, BoolOp::Difference), common, kSeam);
}

// Shapes whose edges cross are one piece. A black window that lies wholly inside a black wall is cut out of the wall;
// one in a black that is another color, but looks the same, is no window.
bool Pieces::AreOnePiece(const Shape& behind, const Shape& front) const {
  if (!front.MeltsInto(behind)) return !front.hasLine && IsEdgeCovered(behind, front);
  const CZR_DoubleRect both = ZR_Intersect(behind.box, front.box);
  const IntPolygons nearBehind = ZR_GetNear(behind.seen, both), nearFront = ZR_GetNear(front.seen, both);
  if (AreApart(nearBehind, nearFront)) return false;
  const IntPolygons common = CombinedArea(nearBehind, nearFront, BoolOp::Intersection);
  if (!IsSomething(common)) return false;
  // On a yellow disc lies a black car with yellow windows. The black film is laid on the yellow one, with holes for the
  // windows, through which the disc is seen: the windows need no cuts in yellow.
  const auto isBetween = [&](const std::size_t o) {
    const Shape& film = m_others[o];
    const long order = film.object->GetTreeOrder();
    return film.isLater && order > behind.object->GetTreeOrder() && order < front.object->GetTreeOrder() &&
           Overlap(common, film);
  };
  if (front.IsPartOfWhatIsBehind() || ZR_GetOnlyColor(*front.object) != ZR_GetOnlyColor(*behind.object) ||
      std::ranges::any_of(m_otherTree.FindOverlapping(both), isBetween))
    return true;
  return (!LiesIn(behind, front, common) && !LiesIn(front, behind, common)) || IsEdgeCovered(behind, front);
}

void Pieces::JoinCrossing() {
  std::mutex joining;
  ZR_RunInParallel(m_shapes.size(), [&](std::size_t i) {
    if (m_shapes[i].seen.empty()) return;
    for (const std::size_t k : m_tree.FindOverlapping(m_shapes[i].box)) {
      const Shape& other = m_shapes[k];
      if (k <= i || other.group != m_shapes[i].group) continue;
      ZR_StopIfAsked();
      // Two shapes that are in one piece already, by way of others, need not be compared.
      const auto areJoined = [&] {
        const std::lock_guard lock(joining);
        return PieceOf(i) == PieceOf(k);
      };
      if (areJoined() || !AreOnePiece(m_shapes[i], other)) continue;
      const std::lock_guard lock(joining);
      const auto [first, second] = std::minmax({PieceOf(i), PieceOf(k)});
      m_piece[second] = first;
    }
  });
  for (std::size_t& piece : m_piece) piece = PieceOf(piece);
}

// For each shape, the parts of its drawing in front of it that it touches and is not yet in one piece with.
std::vector<Pieces::Numbers> Pieces::FindTouching() const {
  std::vector<Numbers> touching(m_shapes.size());
  ZR_RunInParallel(m_shapes.size(), [&](std::size_t i) {
    const Shape& shape = m_shapes[i];
    if (!shape.drawing) return;
    for (const std::size_t k : m_tree.FindOverlapping(ZR_Inset(shape.box, -2 * shape.GetReach()))) {
      ZR_StopIfAsked();
      if (k > i && m_piece[k] != m_piece[i] && shape.IsPartWith(m_shapes[k]) && Touch(shape, m_shapes[k]))
        touching[i].push_back(k);
    }
  });
  return touching;
}

// Shapes that touch are parts of one thing if there is a notch between them. Else they are patches, or a puzzle.
bool Pieces::AreParts(const Numbers& members) const {
  std::vector<IntPolygons> areas;
  for (const std::size_t i : members) areas.push_back(m_shapes[i].seen);
  const auto whole = ClipperBridge::Unite(areas);
  return whole && HasNotch(*whole);
}

// First joins all that touch, to see what whole they make, and then parts those again that are no parts of one thing.
std::size_t Pieces::JoinTouching(bool onlyCount) {
  const std::vector<Numbers> touching = FindTouching();
  const Numbers before = m_piece;
  for (std::size_t i = 0; i < touching.size(); ++i) {
    for (const std::size_t k : touching[i]) m_piece[PieceOf(k)] = PieceOf(i);
  }
  std::map<std::size_t, Numbers> wholes;
  for (std::size_t i = 0; i < m_piece.size(); ++i) wholes[PieceOf(i)].push_back(i);
  std::size_t count = 0;
  for (const auto& [piece, members] : wholes) {
    const bool wasOne = std::ranges::all_of(members, [&](std::size_t i) { return before[i] == before[members[0]]; });
    if (wasOne) continue;
    const bool areParts = AreParts(members);
    if (areParts) count += members.size();
    if (areParts && !onlyCount) continue;
    // Patches stay the pieces that they were, and so do parts that are only counted.
    for (const std::size_t i : members) m_piece[i] = before[i];
  }
  return count;
}

// The pieces, without shapes that are cut as they are drawn.
std::vector<Pieces::Numbers> Pieces::ListChanged() const {
  std::vector<Numbers> pieces(m_shapes.size());
  for (std::size_t i = 0; i < m_shapes.size(); ++i) pieces[PieceOf(i)].push_back(i);
  std::erase_if(pieces, [this](const Numbers& piece) {
    return piece.empty() || (piece.size() == 1 && !m_shapes[piece[0]].isChanged);
  });
  return pieces;
}

// The objects whose curves the edges of pieces are made of.
PieceList Pieces::ListDrawn() const {
  PieceList drawn;
  for (const std::vector<Shape>* const all : {&m_shapes, &m_others}) {
    for (const Shape& shape : *all) {
      if (!shape.area.empty()) drawn.push_back(shape.object);
    }
  }
  return drawn;
}

// Fills the gaps between a drawing's parts where the parts' own lines cover them. To grow the area and shrink it again
// closes all gaps that are narrow enough; of these, what the lines do not wholly cover stays open.
void Pieces::CloseGaps(IntPolygons& area, const Numbers& piece) const {
  double reach = 0;
  for (const std::size_t i : piece) reach = std::max(reach, m_shapes[i].GetReach());
  if (reach <= kSeam) return;
  const auto grown = ClipperBridge::Grow({area, {}}, {.distance = reach * kClipperScale});
  const auto closed = grown ? ClipperBridge::Grow(*grown, {.distance = -reach * kClipperScale}) : std::nullopt;
  if (!closed) return;
  IntPolygons gaps = CombinedArea(closed->closed, area, BoolOp::Difference);
  std::erase_if(gaps, [](const IntPolygon& gap) { return !IsSomething(gap); });
  if (gaps.empty()) return;
  std::vector<IntPolygons> painted;
  for (const std::size_t i : piece) painted.push_back(GrownArea(m_shapes[i].seen, m_shapes[i].GetReach()));
  const IntPolygons cover = ClipperBridge::Unite(painted).value_or(IntPolygons());
  std::erase_if(gaps, [&cover](const IntPolygon& gap) {
    const CZR_DoubleRect box = ZR_ScaledBox(ClipperBridge::BoxOf(gap), 1 / kClipperScale);
    return IsSomething(CombinedArea({gap}, ZR_GetNear(cover, box), BoolOp::Difference));
  });
  auto whole = gaps.empty() ? std::nullopt : ClipperBridge::Unite(std::array{area, GrownArea(gaps, kRounding)});
  if (whole) area = std::move(*whole);
}

// Gives the lines of another color that run across the piece, where no shape in front of them hides them. What runs
// along the piece's edge is not among them: the edge is cut anyway.
IntPolygons Pieces::FindLinesWithin(const IntPolygons& area, const Numbers& piece) const {
  IntPolygons lines;
  std::optional<IntFigure> inner;
  for (const std::size_t i : piece) {
    const Shape& shape = m_shapes[i];
    if (!shape.hasLine) continue;
    if (!inner) inner = ClipperBridge::Grow({area, {}}, {.distance = -kRounding * kClipperScale});
    if (!inner) continue;
    std::vector<const IntPolygons*> inFront;
    for (const std::size_t k : piece) {
      if (k > i && m_shapes[k].box.Overlaps(shape.box)) inFront.push_back(&m_shapes[k].area);
    }
    const auto cover = UniteNear(inFront, shape.box, kRounding);
    IntPolygons whole = shape.hasOpenSide ? ReadLines(*shape.object) : ClipperBridge::AsLines({shape.area});
    auto seen = ClipperBridge::Combine({{}, std::move(whole)}, *inner, BoolOp::Intersection);
    if (seen && cover) seen = ClipperBridge::Combine(*seen, *cover, BoolOp::Difference);
    if (seen) std::ranges::move(seen->open, std::back_inserter(lines));
  }
  return lines;
}

// Gives bands along the edges at which another pen's shape covers the piece, as that pen draws them. There are none
// where its shape is one with what it lies on: a black bar on blue glass on a black plate has no edge, but the glass
// ends there. Nor does any pen draw the edge of a shape that is left out: all that end there have that line.
IntPolygons Pieces::FindDrawnByOthers(const IntPolygons& area, const Numbers& piece, const Areas& areas) const {
  const CZR_DoubleRect box = ZR_ScaledBox(ZR_UniteBoxes(area, ClipperBridge::BoxOf), 1 / kClipperScale);
  std::set<std::size_t> others;
  IntPolygons theirs, own;
  for (const std::size_t k : m_tree.FindOverlapping(box)) {
    const Shape& shape = m_shapes[k];
    if (k < piece[0] || !shape.isByPen || shape.tool == m_shapes[piece[0]].tool || shape.seen.empty()) continue;
    if (shape.tool != kLeftOut)
      others.insert(PieceOf(k));
    else if (shape.hides)
      std::ranges::move(ZR_GetNear(shape.seen, box), std::back_inserter(own));
  }
  if (others.empty()) return {};
  for (const std::size_t other : others) {
    const IntPolygons& edges = areas[other] ? *areas[other] : m_shapes[other].area;
    std::ranges::move(ZR_GetNear(edges, box), std::back_inserter(theirs));
  }
  for (const std::size_t i : piece) std::ranges::copy(m_shapes[i].area, std::back_inserter(own));
  const auto bandAlong = [](const IntPolygons& edges, double reach) {
    const auto band = ClipperBridge::Grow({edges, {}}, {.distance = reach * kClipperScale, .isStroke = true});
    return band ? band->closed : IntPolygons();
  };
  return CombinedArea(bandAlong(theirs, kSeam), bandAlong(own, kRounding), BoolOp::Difference);
}

// Takes the edges that other pens draw from the piece's area. What is left of a ring are lines.
void Pieces::LeaveToOtherPens(IntPolygons& area, IntPolygons& lines, const Numbers& piece, const Areas& areas) const {
  static constexpr double kLeast = kSeam * kClipperScale;
  const IntPolygons drawnByThem = FindDrawnByOthers(area, piece, areas);
  if (drawnByThem.empty()) return;
  std::vector<IntFigure> rings;
  for (const IntPolygon& ring : area) rings.push_back({{ring}, {}});
  std::vector<IntPolygons> rests(area.size());
  ZR_ForEachNear(rings, {drawnByThem, {}}, [&](std::size_t i, const IntFigure& near) {
    const IntPolygons whole = ClipperBridge::AsLines(rings[i]);
    auto rest = ClipperBridge::Combine({{}, whole}, near, BoolOp::Difference);
    if (!rest || ClipperBridge::LengthOf(rest->open) > ClipperBridge::LengthOf(whole) - kLeast) return;
    std::erase_if(rest->open, [](const IntPolygon& part) { return ClipperBridge::LengthOf({part}) <= kLeast; });
    rests[i] = std::move(rest->open);
    area[i].clear();
  });
  for (IntPolygons& rest : rests) std::ranges::move(rest, std::back_inserter(lines));
  std::erase_if(area, [](const IntPolygon& ring) { return ring.empty(); });
}

// Gives what is seen of a piece's shapes together. None when that has failed, and for a shape that keeps to its line.
std::optional<IntPolygons> Pieces::UniteSeen(const Numbers& piece) const {
  if (piece.size() == 1 && m_shapes[piece[0]].KeepsToItsLine()) return std::nullopt;
  std::vector<IntPolygons> areas;
  for (const std::size_t i : piece) areas.push_back(m_shapes[i].seen);
  auto area = areas.size() == 1 ? std::optional(std::move(areas[0])) : ClipperBridge::Unite(areas);
  if (!area) return std::nullopt;
  if (piece.size() > 1 && m_shapes[piece[0]].drawing) CloseGaps(*area, piece);
  std::erase_if(*area, [](const IntPolygon& ring) { return !IsSomething(ring); });
  return area;
}

// Makes the object that is cut in place of a piece's shapes. None when that has failed; null when nothing of them is
// seen.
std::optional<ObjectPtr> Pieces::Make(const Numbers& piece, const Areas& areas, const DrawnCurves& curves) const {
  if (const Shape& shape = m_shapes[piece[0]]; piece.size() == 1 && shape.KeepsToItsLine()) {
    const IntPolygons hidden = CombinedArea(shape.area, shape.seen, BoolOp::Difference);
    Line line{shape.object, shape.group, nullptr};
    if (const auto cover = UniteNear(std::array{&hidden}, shape.box, kRounding)) line.EndUnder(*cover);
    return std::move(line.seen);
  }
  std::optional<IntPolygons> area = areas[PieceOf(piece[0])];
  if (!area) return std::nullopt;
  IntPolygons lines = FindLinesWithin(*area, piece);
  if (m_shapes[piece[0]].isByPen) LeaveToOtherPens(*area, lines, piece, areas);
  PieceList members;
  for (const std::size_t i : piece) members.push_back(m_shapes[i].object);
  return ClipperBridge::NewShape({std::move(*area), std::move(lines)}, true, members, &curves);
}

void Pieces::Replace(SeenShapes& found) const {
  const std::vector<Numbers> pieces = ListChanged();
  if (pieces.empty()) return;
  const DrawnCurves curves(ListDrawn(), RenderFlags::All);
  Areas areas(m_shapes.size());
  ZR_RunInParallel(pieces.size(), [&](std::size_t i) { areas[PieceOf(pieces[i][0])] = UniteSeen(pieces[i]); });
  std::vector<std::optional<ObjectPtr>> made(pieces.size());
  ZR_RunInParallel(pieces.size(), [&](std::size_t i) { made[i] = Make(pieces[i], areas, curves); });
  for (std::size_t i = 0; i < pieces.size(); ++i) {
    if (!made[i]) continue;
    for (const std::size_t k : pieces[i]) found.instead[m_shapes[k].object] = nullptr;  // all but the first stay so
    CZR_VyrnObject& first = *m_shapes[pieces[i][0]].object;
    if (*made[i]) ZR_TakePlaceOf(first, **made[i]);
    found.instead[&first] = std::move(*made[i]);
  }
}

}  // namespace Seen
