#include "pathops/SeenShapes.h"

#include <map>

#include "core/threads/Parallel.h"
#include "core/threads/Stopping.h"
#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "draw/VyrnGradient.h"
#include "geometry/AreaMap.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Stretches.h"
#include "pathops/ClipperBridge.h"
#include "pathops/Crop.h"
#include "text/VyrnObjectGlyph.h"

namespace {

constexpr double kSeam = 0.4;  // units, a tenth of a millimetre: edges that lie so near are one

// Many drawings fill lines that end beside their start. What the edge of the mat has cut open ends elsewhere.
bool RunsAround(const CZR_VyrnPath& path) {
  constexpr double kGap = 0.05;  // of its length
  return path.GetPointCount() > 2 &&
         ZR_Distance(path.GetFirstPoint()->position, path.GetLastPoint()->position) < kGap * path.GetLength();
}

bool IsArea(const CZR_VyrnObject& object) {
  const CZR_VyrnPathList& outline = object.GetRenderPathList(RenderFlags::All);
  return outline.HasDrawablePath() && ZR_IsInReach(outline) &&
         std::ranges::all_of(outline.GetPaths(), [&object](const auto& path) {
           return !path->pierce && (path->IsClosed() || (object.GetOwn(Attributes::FillsOpen) && RunsAround(*path)));
         });
}

// Also as a lattice. Stones are holes.
bool HasPlainArea(const CZR_VyrnObject& object) {
  const EffectPtr& effect = object.GetOwn(Attributes::Effect);
  return !effect || effect->GetLook() == EffectLook::Areas;
}

bool IsFilledShape(const CZR_VyrnObject& object) {
  return !object.IsGroup() && object.GetKind() != ObjectKind::Image && object.GetKind() != ObjectKind::Dash &&
         object.GetOwn(Attributes::CutDrawType) == CutDrawType::Cut && ZR_HasVisibleFill(object) &&
         object.GetOwn(Attributes::Compositing) == Compositing::Normal && HasPlainArea(object) &&
         !ZR_IsWeeding(object) && IsArea(object);
}

// It hides what lies behind it.
bool IsOpaque(const CZR_VyrnObject& shape) {
  if (shape.GetOwn(Attributes::FillAlpha) != 1) return false;
  const GradientPtr& gradient = shape.GetOwn(Attributes::Gradient);
  const FillType type = shape.GetOwn(Attributes::FillType);
  return type == FillType::Color ||
         (type == FillType::Gradient && gradient &&
          std::ranges::all_of(gradient->GetStops(), [](const auto& stop) { return stop.m_fOpacity == 1; }));
}

// Its edge is a line of the drawing that is seen on any ground. The thin one that each new shape has is none, whatever
// colour the shape gets.
bool HasLineOfItsOwn(const CZR_VyrnObject& shape) {
  constexpr double kThin = 1;
  return ZR_HasVisibleStroke(shape) && shape.GetOwn(Attributes::StrokeWidth) > kThin &&
         (shape.GetOwn(Attributes::StrokeType) != StrokeType::Color ||
          shape.GetOwn(Attributes::StrokeColor) != shape.GetOwn(Attributes::FillColor));
}

// They are joined before, or the user does not want it.
bool AreOfOneText(const CZR_VyrnObject& a, const CZR_VyrnObject& b) {
  return a.GetKind() == ObjectKind::Glyph && b.GetKind() == ObjectKind::Glyph && a.GetParent() == b.GetParent();
}

// The knife puts the two into a folder.
bool IsHalf(const CZR_VyrnObject& shape) {
  const CZR_VyrnObject* const folder = shape.GetParent();
  return folder && folder->GetKind() == ObjectKind::Folder && !ZR_IsImport(*folder) &&
         folder->GetChildren().size() == 2;
}

class Shape {
 public:
  Shape(CZR_VyrnObject& its, std::size_t number)
      : object(&its),
        import(ZR_GetImport(its)),
        group(number),
        isOpaque(IsOpaque(its)),
        hasLine(HasLineOfItsOwn(its)),
        isHalf(IsHalf(its)),
        box(GetOutline().GetCurveBounds()) {
    if (isOpaque && its.GetOwn(Attributes::FillType) == FillType::Color)
      color = its.GetOwn(Attributes::FillColor).GetRGBValue();
  }

  const CZR_VyrnPathList& GetOutline() const { return object->GetRenderPathList(RenderFlags::All); }
  bool HasColorOf(const Shape& other) const { return color && color == other.color; }

  // Before it is asked for its area, and for what lies at its edge.
  void Read() {
    std::optional<IntFigure> figure = ClipperBridge::Read(*object, {.read = RenderFlags::All});
    const auto area = figure ? ClipperBridge::Unite({&figure->closed, 1}) : std::nullopt;
    const auto pointAt = [](const ClipperLib::IntPoint& at) {
      return Point{double(at.X), double(at.Y)} * (1 / kClipperScale);
    };
    size = area ? ClipperBridge::AreaOf(*area) : 0;
    std::vector<AreaMap::Edge> edges;
    for (const IntPolygon& polygon : area.value_or(IntPolygons{})) {
      for (std::size_t i = 0; i < polygon.size(); ++i)
        edges.emplace_back(pointAt(polygon[i]), pointAt(polygon[(i + 1) % polygon.size()]));
    }
    m_area.emplace(std::move(edges));
  }
  bool Contains(Point at) const { return m_area->Contains(at); }
  bool HasEdgeAt(Point at, double near) const { return m_area->HasEdgeAt(at, near); }

  // Beside its edge.
  bool LiesIn(const Shape& other) const {
    return std::ranges::all_of(GetOutline().GetPaths(), [&](const auto& path) {
      return std::ranges::all_of(ZR_GetSegments(*path), [&](const OutlineSegment& each) {
        const Point aside = ZR_OffsetPerpendicular({}, each.curve.DerivativeAt(0.5), kSeam);
        return std::ranges::all_of(std::array{each.curve.PointAt(0.5) + aside, each.curve.PointAt(0.5) - aside},
                                   [&](Point at) { return !Contains(at) || other.Contains(at); });
      });
    });
  }
  bool RunsAlong(const Shape& other) const {
    return std::ranges::all_of(GetOutline().GetPaths(), [&other](const auto& path) {
      return std::ranges::all_of(ZR_GetSegments(*path), [&other](const OutlineSegment& each) {
        return other.HasEdgeAt(each.curve.end, kSeam) && other.HasEdgeAt(each.curve.PointAt(0.5), kSeam);
      });
    });
  }
  bool Touches(const Shape& other) const {
    return std::ranges::any_of(GetOutline().GetPaths(), [&other](const auto& path) {
      return std::ranges::any_of(path->Flatten({.step = 2, .splitLines = true}),
                                 [&other](Point at) { return other.HasEdgeAt(at, kSeam); });
    });
  }
  bool Crosses(const Shape& other) const {
    bool isInside = false, isOutside = false;
    for (const auto& path : GetOutline().GetPaths()) {
      for (const Point at : path->Flatten({.step = 2, .splitLines = true})) {
        if (!other.HasEdgeAt(at, kSeam)) (other.Contains(at) ? isInside : isOutside) = true;
      }
    }
    return isInside && isOutside;
  }
  // Laid over a hole, it fills that.
  bool CoversHoleOf(const Shape& other) const {
    return std::ranges::any_of(other.GetOutline().GetPaths(), [&](const auto& path) {
      return box.Contains(path->GetCurveBounds()) &&
             std::ranges::all_of(ZR_GetSegments(*path),
                                 [this](const OutlineSegment& each) { return Contains(each.curve.PointAt(0.5)); });
    });
  }

  CZR_VyrnObject* object;
  const CZR_VyrnObject* import;
  std::size_t group;
  bool isOpaque, hasLine, isHalf;
  CZR_DoubleRect box;
  double size = 0;                  // of its area, in steps
  std::optional<unsigned> color{};  // none: it shows through, or has several

 private:
  std::optional<AreaMap> m_area{};
};

enum Kind {
  Seen,
  Hidden,
  OnItsColor
};  // of a stretch of an edge; the last is hidden, too, or has one colour on both sides

// What is left of the edge of a shape.
struct Rest {
  bool isWhole = true;
  std::vector<const CZR_VyrnPath*> rounds{};  // of which all is seen
  std::vector<OutlineSegments> lines{};
  std::optional<std::size_t> twin{};    // that lies exactly on it, and is to have the same fate
  std::optional<std::size_t> around{};  // in which it is a hole
};

// What is seen of an edge, and whose it is.
struct EdgeLine {
  OutlineSegments segments;
  std::size_t owner;
  bool isClosed = false;
};

class Heap {
 public:
  explicit Heap(std::vector<Shape> shapes) : m_shapes(std::move(shapes)), m_near(m_shapes.size()) {
    std::ranges::stable_sort(m_shapes, {}, [](const Shape& shape) { return shape.object->GetTreeOrder(); });
    std::vector<CZR_DoubleRect> boxes;
    for (const Shape& shape : m_shapes) boxes.push_back(ZR_Inset(shape.box, -kSeam));
    const BoxTree tree(boxes);
    ZR_RunInParallel(m_shapes.size(), [&](std::size_t i) {
      ZR_StopIfAsked();
      m_near[i] = tree.FindOverlapping(boxes[i]);
      std::erase_if(m_near[i], [&](std::size_t k) { return k != i && !HaveToDo(m_shapes[k], m_shapes[i]); });
      std::ranges::sort(m_near[i], std::greater());
      if (IsToBeJudged(i)) m_shapes[i].Read();
    });
  }

  const std::vector<Shape>& GetShapes() const { return m_shapes; }
  Rest RestOf(std::size_t number, Kind cut = Seen) const;
  void JoinPainted(std::vector<Rest>& rests) const;
  void TreatWordsAlike(std::vector<Rest>& rests) const;
  std::vector<EdgeLine> Join(std::vector<EdgeLine> lines) const;
  void BridgeGaps(std::vector<EdgeLine>& lines) const;

 private:
  using View = std::vector<std::size_t>;  // the shapes that are seen at a place, from the front: the last one is opaque

  static bool HaveToDo(const Shape& a, const Shape& b) {
    return a.group == b.group && !(a.HasColorOf(b) && AreOfOneText(*a.object, *b.object));
  }
  // Its own parts may overlap.
  bool IsToBeJudged(std::size_t i) const {
    return m_near[i].size() > 1 || ZR_FillsByWinding(*m_shapes[i].object, RenderFlags::All);
  }
  bool IsAlone(std::size_t number, const CZR_DoubleRect& box) const {
    return std::ranges::none_of(m_near[number],
                                [&](std::size_t k) { return k != number && m_shapes[k].box.Overlaps(box); });
  }
  bool AreOne(std::size_t a, std::size_t b) const {
    const Shape &one = m_shapes[a], &other = m_shapes[b];
    return a == b || (one.group == other.group && one.HasColorOf(other) && !one.hasLine && !other.hasLine);
  }
  // Not at the edge of another colour, under which the line would go on.
  bool IsLoose(std::size_t number, Point end) const {
    return std::ranges::none_of(
        m_near[number], [&](std::size_t k) { return !AreOne(k, number) && m_shapes[k].HasEdgeAt(end, 2 * kSeam); });
  }
  std::unordered_map<const CZR_VyrnObject*, std::size_t> NumberWords() const;  // of texts, by their letters
  View Look(std::size_t shape, Point at) const;
  bool IsGround(const View& view) const { return !view.empty() && m_shapes[view.back()].isOpaque; }
  bool LookAlike(const View& a, Point atA, const View& b, Point atB) const;
  Kind Judge(std::size_t number, const OutlinePlace& place) const;
  Kind JudgeThin(std::size_t number, Point at) const;
  std::optional<std::size_t> FindAround(std::size_t number) const;  // one of its colour

  std::vector<Shape> m_shapes;                   // from the back
  std::vector<std::vector<std::size_t>> m_near;  // whose boxes meet, itself among them, from the front
};

Heap::View Heap::Look(std::size_t shape, Point at) const {
  View seen;
  for (const std::size_t k : m_near[shape]) {
    if (!m_shapes[k].Contains(at)) continue;
    seen.push_back(k);
    if (m_shapes[k].isOpaque) break;
  }
  return seen;
}

// Nobody sees where the one ends and the other one begins. Shapes side by side that were drawn here are tiles, which
// are to come apart, unless one of their colour is behind both; in a drawing from elsewhere they are one area.
bool Heap::LookAlike(const View& a, Point atA, const View& b, Point atB) const {
  if (a == b) return true;
  if (!IsGround(a) || !IsGround(b) || !std::equal(a.begin(), a.end() - 1, b.begin(), b.end() - 1)) return false;
  const bool isUpperA = a.back() > b.back();
  const Shape &upper = m_shapes[std::max(a.back(), b.back())], &lower = m_shapes[std::min(a.back(), b.back())];
  if (!upper.HasColorOf(lower) || upper.hasLine) return false;
  if (lower.Contains(isUpperA ? atA : atB)) return true;
  if (lower.hasLine) return false;
  const std::size_t number = std::min(a.back(), b.back());
  const auto isUnderBoth = [&](std::size_t k) {
    return k < number && m_shapes[k].HasColorOf(lower) && m_shapes[k].Contains(atA) && m_shapes[k].Contains(atB);
  };
  return (upper.import && upper.import == lower.import && !(upper.isHalf && lower.isHalf)) ||
         std::ranges::any_of(m_near[number], isUnderBoth);
}

// A tip or a notch that is too narrow for what is beside the edge to tell: what lies behind it decides.
Kind Heap::JudgeThin(std::size_t number, Point at) const {
  const Shape& shape = m_shapes[number];
  const auto isBehind = [&](std::size_t k) { return k < number && m_shapes[k].Contains(at); };
  const auto behind = std::ranges::find_if(m_near[number], isBehind);
  return behind != m_near[number].end() && m_shapes[*behind].HasColorOf(shape) && !shape.hasLine ? OnItsColor : Seen;
}

Kind Heap::Judge(std::size_t number, const OutlinePlace& place) const {
  constexpr double kRounding = 0.05;
  const Shape& shape = m_shapes[number];
  if (IsAlone(number, ZR_BoxAround(place.at, place.near)) && shape.HasEdgeAt(place.at, kRounding)) return Seen;
  const Point aside = Point{-place.along.y, place.along.x} * place.near;
  const Point left = place.at + aside, right = place.at - aside;
  const View a = Look(number, left), b = Look(number, right);
  const auto shows = [number](const View& view) { return std::ranges::find(view, number) != view.end(); };
  if (!shows(a) && !shows(b)) {
    const auto isUnder = [&](const View& view) { return IsGround(view) && view.back() > number; };
    const auto isUnderItsColor = [&](const View& view) {
      return isUnder(view) && m_shapes[view.back()].HasColorOf(shape);
    };
    const auto isAtEdgeOf = [&](const View& view) {
      return isUnder(view) && m_shapes[view.back()].HasEdgeAt(place.at, place.near);
    };
    const bool isHidden = (isUnder(a) && isUnder(b)) || isAtEdgeOf(a) || isAtEdgeOf(b);
    return !isHidden ? JudgeThin(number, place.at) : isUnderItsColor(a) || isUnderItsColor(b) ? OnItsColor : Hidden;
  }
  if (a == b && shape.HasEdgeAt(place.at, kRounding)) return JudgeThin(number, place.at);
  if (LookAlike(a, left, b, right)) return shape.hasLine ? Seen : OnItsColor;
  const auto hasEdge = [&](std::size_t k) { return k > number && m_shapes[k].HasEdgeAt(place.at, place.near); };
  return std::ranges::any_of(a, hasEdge) || std::ranges::any_of(b, hasEdge) ? Hidden : Seen;
}

// Whoever puts a shape into another one of its colour wants a hole, unless it reaches the edge.
std::optional<std::size_t> Heap::FindAround(std::size_t number) const {
  const Shape& shape = m_shapes[number];
  constexpr double kRounding = 0.99;
  const auto found = std::ranges::find_if(m_near[number], [&](std::size_t k) {
    const Shape& other = m_shapes[k];
    return k != number && other.HasColorOf(shape) && other.size > kRounding * shape.size && shape.LiesIn(other);
  });
  return found == m_near[number].end() ? std::nullopt : std::optional(*found);
}

// Of what reaches over the edge of a shape of its color, the parts in that are cut out of it instead.
Rest Heap::RestOf(std::size_t number, Kind cut) const {
  Rest rest;
  if (!IsToBeJudged(number)) return rest;
  bool isOnItsColor = true;
  for (const auto& path : m_shapes[number].GetOutline().GetPaths()) {
    ZR_StopIfAsked();
    const OutlineSegments outline = ZR_GetSegments(*path);
    const std::vector<Stretch> stretches = ZR_FindStretches(
        outline, path->IsClosed(), kSeam, [&](const OutlinePlace& place) { return Judge(number, place); });
    for (const Stretch& stretch : stretches) {
      isOnItsColor = isOnItsColor && stretch.kind == OnItsColor;
      if (stretch.kind != cut) {
        rest.isWhole = false;
      } else if (stretches.size() == 1) {
        rest.rounds.push_back(path.get());
      } else {
        rest.lines.push_back(ZR_GetStretch(outline, stretch));
      }
    }
  }
  if (cut != Seen || rest.isWhole || !isOnItsColor) return rest;
  if (const std::optional<std::size_t> other = FindAround(number)) {
    if (m_shapes[number].RunsAlong(m_shapes[*other])) rest.twin = other;
    const bool isLetter = m_shapes[number].object->GetKind() == ObjectKind::Glyph;  // which is to be read
    rest.isWhole = rest.twin || isLetter ||
                   (!m_shapes[number].Touches(m_shapes[*other]) && !m_shapes[number].CoversHoleOf(m_shapes[*other]));
    if (rest.isWhole && !rest.twin) rest.around = other;
  }
  return rest;
}

// Drawings from elsewhere are painted with shapes that overlap. One that lies in another by chance, and is joined with
// what reaches out of that, is no hole.
void Heap::JoinPainted(std::vector<Rest>& rests) const {
  const auto isHole = [&](std::size_t i) { return rests[i].isWhole && rests[i].around; };
  const auto isJoined = [&](std::size_t i) {
    return std::ranges::any_of(m_near[i], [&](std::size_t k) {
      return k != i && k != *rests[i].around && !isHole(k) && AreOne(i, k) &&
             m_shapes[k].import == m_shapes[i].import && m_shapes[i].Crosses(m_shapes[k]);
    });
  };
  std::vector<std::size_t> holes;
  for (std::size_t i = 0; i < m_shapes.size(); ++i) {
    if (isHole(i) && m_shapes[i].import && m_shapes[i].object->GetKind() != ObjectKind::Glyph) holes.push_back(i);
  }
  for (std::size_t before = 0; before != holes.size();) {
    ZR_StopIfAsked();
    before = holes.size();
    std::erase_if(holes, [&](std::size_t i) {
      if (!isJoined(i)) return false;
      rests[i].isWhole = false;
      return true;
    });
  }
}

std::unordered_map<const CZR_VyrnObject*, std::size_t> Heap::NumberWords() const {
  std::unordered_map<const CZR_VyrnObject*, std::size_t> words;
  std::size_t last = 0;
  for (const Shape& shape : m_shapes) {
    if (shape.object->GetKind() != ObjectKind::Glyph || !shape.object->GetParent() || words.contains(shape.object))
      continue;
    ++last;
    for (const ObjectPtr& each : shape.object->GetParent()->GetChildren()) {
      if (each->GetKind() != ObjectKind::Glyph) continue;
      last += static_cast<const CZR_VyrnObjectGlyph&>(*each).IsWhiteSpace();
      words[each.get()] = last;
    }
  }
  return words;
}

// Where some of its letters are holes in a shape, and others reach over the edge and are joined with that, all go the
// way of most.
void Heap::TreatWordsAlike(std::vector<Rest>& rests) const {
  std::map<std::pair<std::size_t, std::size_t>, std::vector<std::size_t>> all;  // that lie in a shape, by word and it
  const auto words = NumberWords();
  for (std::size_t i = 0; i < m_shapes.size(); ++i) {
    const auto word = words.find(m_shapes[i].object);
    if (word == words.end()) continue;
    const std::optional<std::size_t> around = rests[i].isWhole ? rests[i].around : FindAround(i);
    if (around) all[{word->second, *around}].push_back(i);
  }
  for (const auto& [place, inside] : all) {
    const auto [number, around] = place;
    std::vector<std::size_t> across;
    for (const std::size_t i : m_near[around]) {
      const auto word = words.find(m_shapes[i].object);
      if (word != words.end() && word->second == number && !rests[i].isWhole &&
          m_shapes[i].HasColorOf(m_shapes[around]) && !m_shapes[i].LiesIn(m_shapes[around]))
        across.push_back(i);
    }
    const bool isJoined = across.size() > inside.size();
    for (const std::size_t i : inside) {
      if (isJoined) {
        rests[i].isWhole = false;
      } else if (!rests[i].isWhole) {
        rests[i] = RestOf(i, OnItsColor);
      }
    }
    for (const std::size_t i : across) {
      if (!isJoined) rests[i] = RestOf(i, OnItsColor);
    }
  }
}

std::vector<EdgeLine> Heap::Join(std::vector<EdgeLine> lines) const {
  std::vector<EdgeLine> joined;
  std::vector<OutlineSegments> open;
  std::vector<std::size_t> owners;
  for (EdgeLine& line : lines) {
    if (line.isClosed) {
      joined.push_back(std::move(line));
    } else {
      open.push_back(std::move(line.segments));
      owners.push_back(line.owner);
    }
  }
  const auto areOne = [&](std::size_t a, std::size_t b) { return AreOne(owners[a], owners[b]); };
  for (JoinedLine& line : ZR_JoinLines(std::move(open), kSeam, areOne))
    joined.push_back({std::move(line.segments), owners[line.first], line.isClosed});
  return joined;
}

// Where edges of one colour cross at a small angle, each may be taken for the other one too early. What is left open
// there would not come out of the sheet.
void Heap::BridgeGaps(std::vector<EdgeLine>& lines) const {
  constexpr double kGap = 8;  // units
  struct End {
    Point at;
    std::size_t line;
  };
  std::vector<End> ends;
  for (std::size_t i = 0; i < lines.size(); ++i) {
    if (lines[i].isClosed) continue;
    for (const Point at : {lines[i].segments.front().curve.start, lines[i].segments.back().curve.end})
      if (IsLoose(lines[i].owner, at)) ends.push_back({at, i});
  }
  std::vector<CZR_DoubleRect> boxes;
  for (const End& end : ends) boxes.push_back(ZR_BoxAround(end.at, 0));
  const BoxTree tree(boxes);
  struct Gap {
    double width;
    std::size_t from, to;
    auto operator<=>(const Gap&) const = default;
  };
  std::vector<Gap> gaps;
  for (std::size_t i = 0; i < ends.size(); ++i) {
    for (const std::size_t k : tree.FindOverlapping(ZR_BoxAround(ends[i].at, kGap))) {
      const EdgeLine &one = lines[ends[i].line], &other = lines[ends[k].line];
      const double width = ZR_Distance(ends[i].at, ends[k].at);
      const bool isMostOfIt = &one == &other && ZR_MakePath(one.segments)->GetLength() < 3 * width;
      if (i < k && !isMostOfIt && AreOne(one.owner, other.owner)) gaps.push_back({width, i, k});
    }
  }
  std::ranges::sort(gaps);
  std::vector<bool> isMet(ends.size());
  for (const Gap& gap : gaps) {
    if (isMet[gap.from] || isMet[gap.to]) continue;
    isMet[gap.from] = isMet[gap.to] = true;
    lines.push_back({{ZR_LineSegment(ends[gap.from].at, ends[gap.to].at)}, lines[ends[gap.from].line].owner});
  }
}

}  // namespace

bool ZR_HidesOthers(const CZR_VyrnObject& object) { return IsFilledShape(object) && IsOpaque(object); }

SeenShapes ZR_FindSeenShapes(ObjectSpan objects, const std::function<std::size_t(const CZR_VyrnObject&)>& groupOf) {
  std::vector<Shape> shapes;
  for (CZR_VyrnObject* const object : objects) {
    if (IsFilledShape(*object)) shapes.emplace_back(*object, groupOf(*object));
  }
  const Heap heap(std::move(shapes));
  const std::vector<Shape>& all = heap.GetShapes();
  std::vector<Rest> rests(all.size());
  ZR_RunInParallel(all.size(), [&](std::size_t i) { rests[i] = heap.RestOf(i); });

  for (std::size_t i = all.size(); i-- > 0;) {
    if (rests[i].twin) rests[i].isWhole = rests[*rests[i].twin].isWhole;
  }
  heap.JoinPainted(rests);
  heap.TreatWordsAlike(rests);

  std::vector<ObjectPtr> made(all.size());
  std::vector<EdgeLine> lines;
  for (std::size_t i = 0; i < all.size(); ++i) {
    if (rests[i].isWhole) continue;
    made[i] = ZR_NewShape();
    for (const CZR_VyrnPath* const round : rests[i].rounds) made[i]->GetPathList().AddPathCopy(*round);
    for (OutlineSegments& line : rests[i].lines) lines.push_back({std::move(line), i});
  }
  lines = heap.Join(std::move(lines));
  heap.BridgeGaps(lines);
  for (const EdgeLine& line : heap.Join(std::move(lines))) {
    CZR_VyrnPath& path = made[line.owner]->GetPathList().AddPath(ZR_MakePath(line.segments));
    if (line.isClosed) path.Close();
  }
  SeenShapes seen;
  for (std::size_t i = 0; i < all.size(); ++i) {
    if (rests[i].isWhole) continue;
    const bool isGone = made[i]->GetPathList().GetPaths().empty();
    if (!isGone) ZR_TakePlaceOf(*all[i].object, *made[i]);
    seen.instead[all[i].object] = isGone ? nullptr : std::move(made[i]);
  }
  return seen;
}
