#include "pathops/SeenShapes.h"

#include <map>
#include <numeric>

#include "core/color/AlikeColors.h"
#include "core/threads/Parallel.h"
#include "core/threads/Stopping.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "pathops/Crop.h"
#include "pathops/CutLook.h"
#include "pathops/NearParts.h"
#include "pathops/SeenPieces.h"
#include "pathops/SweepPolygons.h"
#include "sweep/Layers.h"
#include "sweep/Slits.h"

namespace Seen {
namespace {

using ClipperBridge::CombinedArea;

// Gives what is seen of shape number `own`, without slivers: a stripe that ends a hair beside the shape that covers it
// would go on there, thinner than a seam. The steps that are added are for corners that were rounded.
IntPolygons WithoutSlivers(const Sweep::SeenArea& seen, std::uint32_t own) {
  constexpr double kLeast = 20 * kClipperScale;  // steps: the length from which on a sliver is cut off
  const Sweep::Shape slivers =
      Sweep::FindSlivers(seen, own, kSeam * kClipperScale + 2, kLeast, kJoinedGap * kClipperScale + 4);
  const IntPolygons whole = ZR_PolygonsOf(seen.shape);
  if (slivers.GetEdges().empty()) return whole;
  Sweep::Shape rest = seen.shape;
  rest.Append(ZR_Reversed(slivers));
  rest.SweepFrom(rest, Sweep::FillRule::Positive);
  IntPolygons polygons = ZR_PolygonsOf(rest);
  ZR_DropSpecks(polygons, {&whole}, 2 * kSeam);  // what is left between two slivers; dots that were drawn stay
  return polygons;
}

Sweep::Shape ShapeOfWide(const IntPolygons& area) {  // without rings that are thinner than a seam
  Sweep::Shape shape;
  for (const IntPolygon& ring : area) {
    if (IsSomething(ring)) ZR_AddPolygon(ring, shape);
  }
  return shape;
}

std::vector<CZR_DoubleRect> BoxesOf(const std::vector<Shape>& shapes) {
  std::vector<CZR_DoubleRect> boxes;
  for (const Shape& shape : shapes) boxes.push_back(ZR_Inset(shape.box, -kSeam));
  return boxes;
}

long OrderOf(const Shape& shape) { return shape.object->GetTreeOrder(); }

class ShapePile {
 public:
  ShapePile(std::vector<Shape> shapes, std::vector<Shape> others, std::vector<Line> lines)
      : m_shapes(std::move(shapes)), m_others(std::move(others)), m_lines(std::move(lines)) {
    for (std::vector<Shape>* const all : {&m_shapes, &m_others})
      std::ranges::stable_sort(*all, {}, [](const Shape& shape) { return std::pair(shape.group, OrderOf(shape)); });
    m_otherTree.emplace(BoxesOf(m_others));
  }

  SeenShapes Find(bool joinParts) {
    DropTwins();
    HideAll();
    Pieces pieces(m_shapes, *m_tree, m_others, *m_otherTree);
    pieces.JoinCrossing();
    SeenShapes found{.touching = pieces.JoinTouching(!joinParts)};
    EndLines();
    for (Line& line : m_lines) {
      if (line.seen)
        found.instead[line.object] = std::move(*line.seen);
      else
        LeaveOutFramed(line);
    }
    pieces.Replace(found);
    found.endsAt = std::move(m_ends);
    // From the front: a twin goes if the next one in front of it is replaced. Of those that pens draw, only the front
    // one is seen; blades cut a line once, whose ever it is.
    for (const auto& [behind, front] : m_twins | std::views::reverse) {
      if (ZR_IsDrawn(*behind) || found.instead.contains(front)) found.instead[behind] = nullptr;
    }
    return found;
  }

 private:
  using Numbers = std::vector<std::size_t>;

  // Of copies that lie exactly on one another, only the front one is kept: to compare each of thousands with all others
  // would take gigabytes. If the front one is replaced, the others are not cut.
  void DropTwins() {
    Numbers order(m_shapes.size());
    std::iota(order.begin(), order.end(), 0);
    const auto keyOf = [this](std::size_t i) {  // equal for twins, and seldom for others
      const Shape& shape = m_shapes[i];
      return std::tuple(shape.group, shape.box.left, shape.box.top, shape.box.right, shape.box.bottom, shape.color);
    };
    std::ranges::stable_sort(order, {}, keyOf);
    for (std::size_t next = 1; next < order.size(); ++next) {
      Shape &behind = m_shapes[order[next - 1]], &front = m_shapes[order[next]];
      if (!front.color || keyOf(order[next - 1]) != keyOf(order[next])) continue;
      ZR_StopIfAsked();
      if (behind.area.empty()) behind.Read();
      if (front.area.empty()) front.Read();
      if (!front.area.empty() && behind.area == front.area)
        m_twins.emplace_back(std::exchange(behind.object, nullptr), front.object);
    }
    std::erase_if(m_shapes, [](const Shape& shape) { return !shape.object; });
  }

  // Reads the areas of shapes that have something near them, or may cross themselves. The others are cut as they are
  // drawn, and need none. Tells for each shape whether something is near it.
  std::vector<char> ReadAreas() {
    std::vector<char> isNear(m_shapes.size());
    ZR_RunInParallel(m_shapes.size(), [&](std::size_t i) {
      const Numbers near = m_tree->FindOverlapping(ZR_Inset(m_shapes[i].box, -kSeam));
      const Numbers others = m_otherTree->FindOverlapping(m_shapes[i].box);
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
    return isNear;
  }

  // Finds what is seen of each shape.
  void HideAll() {
    m_tree.emplace(BoxesOf(m_shapes));
    const std::vector<char> isNear = ReadAreas();
    std::vector<Sweep::Shape> areas(m_shapes.size() + m_others.size());  // the numbers of others follow the shapes'
    m_endsAt.resize(m_shapes.size());
    ZR_RunInParallel(m_shapes.size(), [&](std::size_t i) {
      m_shapes[i].seen = m_shapes[i].area;
      if (!isNear[i]) return;
      areas[i] = ShapeOfWide(m_shapes[i].area);
      m_endsAt[i] = FindOthersToEndAt(i);
    });
    std::vector<char> isEnd(m_others.size());  // some shape ends at it; no other one matters
    for (const std::size_t o : m_endsAt | std::views::join) isEnd[o] = true;
    for (std::size_t o = 0; o < m_others.size(); ++o) {
      if (isEnd[o]) areas[m_shapes.size() + o] = ShapeOfWide(m_others[o].area);
    }
    const auto seen = Sweep::FindSeen(areas, [this](const auto& pile, auto& here) { ListSeen(pile, here); });
    ZR_RunInParallel(m_shapes.size(), [&](std::size_t i) {
      if (!seen[i]) return;
      Shape& shape = m_shapes[i];
      shape.seen = WithoutSlivers(*seen[i], std::uint32_t(i));
      if (!IsSomething(shape.seen)) shape.seen.clear();
      // A red dot in the midst of a black plate leaves the plate's edge as it is, and is cut along its own.
      shape.isChanged = shape.isChanged || !m_endsAt[i].empty() || seen[i]->hidden > kSeam * kClipperScale;
    });
    for (std::size_t i = 0; i < m_shapes.size(); ++i) {
      if (!seen[i] || !m_shapes[i].isChanged || m_shapes[i].tool == kLeftOut) continue;
      for (const std::size_t side : seen[i]->sides) {
        const bool isOther = side >= m_shapes.size();
        if (side != i) m_ends.insert((isOther ? m_others[side - m_shapes.size()] : m_shapes[side]).object);
      }
    }
  }

  // Finds the shapes that are seen where these lie on one another. A shape is hidden by the next opaque one of its
  // group in front of it, unless both look like one; and by others at whose edges it ends.
  void ListSeen(const Sweep::Pile& pile, Sweep::Pile& seen) const {
    const Shape* front = nullptr;  // the last one that hides what is behind it
    for (auto i = pile.FindBehind(m_shapes.size()); i; i = pile.FindBehind(*i)) {
      const Shape& shape = m_shapes[*i];
      if (front && front->group != shape.group) front = nullptr;
      const bool isHidden = front && !front->MeltsInto(shape);
      const auto isHere = [&](std::size_t o) { return pile.Has(o + m_shapes.size()); };
      if (!isHidden && std::ranges::none_of(m_endsAt[*i], isHere)) seen.Toggle(*i);
      if (!shape.hides) continue;
      front = &shape;
      // Two that hide each other's colors hide all others of their group: the next group follows.
      if (isHidden)
        i = std::uint32_t(std::ranges::lower_bound(m_shapes, shape.group, {}, &Shape::group) - m_shapes.begin());
    }
  }

  // The shapes of other jobs at whose edges this one ends. A red film ends at any blue shape that is on the sheet
  // before it. Where jobs are no films, the lower one of two red shapes ends at a blue one between them, as that has no
  // hole for the upper one.
  Numbers FindOthersToEndAt(std::size_t i) const {
    Numbers found;
    const Shape& shape = m_shapes[i];
    for (const std::size_t o : m_otherTree->FindOverlapping(shape.box)) {
      const Shape& other = m_others[o];
      if (other.isLater || OrderOf(other) <= OrderOf(shape)) continue;
      ZR_StopIfAsked();
      const CZR_DoubleRect box = ZR_Intersect(shape.box, other.box);
      const IntPolygons common =
          CombinedArea(ZR_GetNear(shape.area, box), ZR_GetNear(other.area, box), BoolOp::Intersection);
      const auto liesOn = [&](std::size_t k) {
        return m_shapes[k].group == shape.group && OrderOf(m_shapes[k]) > OrderOf(other) &&
               Overlap(common, m_shapes[k]);
      };
      if (other.isLaid ? IsSomething(common) : std::ranges::any_of(m_tree->FindOverlapping(box), liesOn))
        found.push_back(o);
    }
    return found;
  }

  // For each line, the shapes that cover it, by rising numbers. Of a part of the line's own drawing only what is seen
  // counts: its number comes with the count of shapes added.
  std::vector<Numbers> FindCovers() {
    std::vector<Numbers> covers(m_lines.size());
    std::vector<char> isCover(m_shapes.size());
    for (std::size_t i = 0; i < m_lines.size(); ++i) {
      ZR_StopIfAsked();
      for (const std::size_t k : m_tree->FindOverlapping(m_lines[i].GetBox())) {
        const bool isUnder = m_lines[i].IsUnder(m_shapes[k]);
        if (!isUnder && !m_lines[i].IsOnPart(m_shapes[k])) continue;
        covers[i].push_back(isUnder ? k : k + m_shapes.size());
        isCover[k] = true;
      }
      std::ranges::sort(covers[i]);
    }
    ZR_RunInParallel(m_shapes.size(), [&](std::size_t k) {
      if (!isCover[k] || !m_shapes[k].area.empty()) return;
      m_shapes[k].Read();
      m_shapes[k].seen = m_shapes[k].area;
    });
    return covers;
  }

  // Lines end where shapes cover them; one that runs along a shape's edge is seen. A line that is wholly hidden, and
  // belongs to no drawing, is a slit in the shapes of its own color: only the others hide it.
  void EndLines() {
    std::vector<Numbers> covers = FindCovers();
    EndLinesUnder(covers);
    for (std::size_t i = 0; i < m_lines.size(); ++i) {
      Line& line = m_lines[i];
      const bool isHidden = line.seen && !*line.seen && !line.drawing;
      const auto hasItsColor = [&](std::size_t k) { return line.HasColorOf(m_shapes[k]); };
      const bool isSlit = isHidden && std::erase_if(covers[i], hasItsColor) > 0;
      if (isSlit)
        line.seen.reset();
      else
        covers[i].clear();  // it stays as it is
    }
    EndLinesUnder(covers);
  }

  // Thousands of lines may lie under the same shapes, whose areas are united once.
  void EndLinesUnder(const std::vector<Numbers>& covers) {
    std::map<Numbers, Numbers> linesUnder;
    for (std::size_t i = 0; i < covers.size(); ++i) {
      if (!covers[i].empty()) linesUnder[covers[i]].push_back(i);
    }
    const std::vector<std::pair<Numbers, Numbers>> groups(linesUnder.begin(), linesUnder.end());
    ZR_RunInParallel(groups.size(), [&](std::size_t n) {
      ZR_StopIfAsked();
      const auto& [shapes, lines] = groups[n];
      const CZR_DoubleRect box = ZR_UniteBoxes(lines, [this](std::size_t i) { return m_lines[i].GetBox(); });
      std::vector<const IntPolygons*> areas;
      for (const std::size_t k : shapes)
        areas.push_back(k < m_shapes.size() ? &m_shapes[k].area : &m_shapes[k - m_shapes.size()].seen);
      const auto cover = UniteNear(areas, box, -kRounding);
      for (const std::size_t i : lines) {
        if (cover) m_lines[i].EndUnder(*cover);
      }
    });
  }

  // The thin black frame of a yellow sign comes out as one piece. Through its hole in the yellow film, a black "!" on
  // the sign is seen on that piece, and needs no cuts in black. The frame around a whole picture is no such ground:
  // films do not cover most of it.
  void LeaveOutFramed(const Line& line) {
    Numbers films = m_otherTree->FindOverlapping(line.GetBox());
    std::erase_if(films, [this](std::size_t o) { return !m_others[o].isLater; });
    if (films.empty() || !ZR_IsCutLine(*line.object)) return;
    Numbers framed = m_tree->FindOverlapping(line.GetBox());
    std::erase_if(framed, [&](std::size_t k) {
      const Shape& shape = m_shapes[k];
      return shape.group != line.group || !line.HasColorOf(shape) || shape.hasLine ||
             !line.GetBox().Contains(shape.box);
    });
    if (framed.empty()) return;
    Shape frame(*line.object, line.group);
    frame.Read();
    if (!IsMostlyCovered(frame, films)) return;
    for (const std::size_t k : framed) {
      ZR_StopIfAsked();
      Shape& shape = m_shapes[k];
      if (shape.area.empty()) {
        shape.Read();
        shape.seen = shape.area;
      }
      const auto isOn = [&](std::size_t o) {
        return OrderOf(shape) > OrderOf(m_others[o]) && Overlap(shape.seen, m_others[o]);
      };
      if (std::ranges::none_of(films, isOn) || IsSomething(CombinedArea(shape.seen, frame.area, BoolOp::Difference)))
        continue;
      shape.seen.clear();
      shape.isChanged = true;
    }
  }

  bool IsMostlyCovered(const Shape& frame, const Numbers& films) const {
    std::vector<const IntPolygons*> areas;
    for (const std::size_t o : films) areas.push_back(&m_others[o].area);
    const auto cover = UniteNear(areas, frame.box, kRounding);
    return cover && ClipperBridge::AreaOf(CombinedArea(frame.area, cover->closed, BoolOp::Intersection)) >
                        ClipperBridge::AreaOf(frame.area) / 2;
  }

  std::vector<Shape> m_shapes, m_others;  // from the back; the others are of other jobs
  std::vector<Line> m_lines;
  std::optional<BoxTree> m_tree, m_otherTree;
  std::vector<Numbers> m_endsAt;                     // for each shape, the others at whose edges it ends
  std::unordered_set<const CZR_VyrnObject*> m_ends;  // what has an edge at which something in fact ends
  std::vector<std::pair<CZR_VyrnObject*, CZR_VyrnObject*>> m_twins;  // equal shapes: each with the next one in front
};

// Gives shapes and lines the same color if nobody tells theirs apart.
void UniteAlikeColors(std::vector<Shape>& shapes, std::vector<Line>& lines) {
  std::vector<unsigned> colors;
  for (const Shape& shape : shapes) {
    if (shape.color) colors.push_back(*shape.color);
  }
  for (const Line& line : lines) colors.push_back(line.color);
  const std::map<unsigned, unsigned> alike = ZR_FindAlike(colors);
  for (Shape& shape : shapes) {
    if (shape.color) shape.color = alike.at(*shape.color);
  }
  for (Line& line : lines) line.color = alike.at(line.color);
}

}  // namespace
}  // namespace Seen

bool ZR_HidesOthers(const CZR_VyrnObject& object) { return ZR_IsCutArea(object) && ZR_IsOpaque(object); }

SeenShapes ZR_FindSeenShapes(ObjectSpan objects, const std::function<std::size_t(const CZR_VyrnObject&)>& groupOf,
                             ObjectSpan others, const std::function<bool(const CZR_VyrnObject&)>& isLetter,
                             ObjectSpan laid, ObjectSpan later, const DrawnTogether& together) {
  std::vector<Seen::Shape> shapes, between;
  std::vector<Seen::Line> lines;
  for (CZR_VyrnObject* const object : objects) {
    constexpr std::size_t kPens = SIZE_MAX;  // all pens draw on one sheet
    const std::size_t tool = groupOf(*object), group = ZR_IsDrawn(*object) ? kPens : tool;
    const void* const drawing = together.drawingOf ? together.drawingOf(*object) : nullptr;
    if (ZR_IsSeenArea(*object)) {
      Seen::Shape& shape = shapes.emplace_back(*object, group);
      shape.tool = tool;
      shape.isLetter = isLetter && isLetter(*object);
      shape.drawing = drawing;
    } else if (ZR_IsSeenLine(*object)) {
      lines.push_back(
          {object, group, together.join ? drawing : nullptr, object->GetOwn(Attributes::StrokeColor).GetPacked()});
    }
  }
  Seen::UniteAlikeColors(shapes, lines);
  const auto hides = std::views::filter([](const CZR_VyrnObject* object) { return ZR_HidesOthers(*object); });
  for (CZR_VyrnObject* const object : others | hides) between.emplace_back(*object, 0);
  for (CZR_VyrnObject* const object : laid | hides) between.emplace_back(*object, 0).isLaid = true;
  for (CZR_VyrnObject* const object : later | hides) between.emplace_back(*object, 0).isLater = true;
  return Seen::ShapePile(std::move(shapes), std::move(between), std::move(lines)).Find(together.join);
}
