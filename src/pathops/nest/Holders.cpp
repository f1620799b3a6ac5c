#include "pathops/nest/Holders.h"

#include <algorithm>
#include <functional>
#include <map>
#include <numeric>
#include <set>

#include "core/threads/Stopping.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/Polyline.h"

namespace {

constexpr double kStep = 5, kRounding = 1;  // units

double AreaOf(const CZR_VyrnObject& object) { return object.GetBounds().Width() * object.GetBounds().Height(); }

bool IsStickerLine(const CZR_VyrnObject& piece) {
  return piece.GetOwn(Attributes::CutDrawType) == CutDrawType::PrintCutCut;
}

bool IsAnyLine(const CZR_VyrnObject&) { return true; }

bool IsPicture(const CZR_VyrnObject& piece) { return piece.GetKind() == ObjectKind::Image; }

bool Holds(const CZR_VyrnObject& object, bool (*isWanted)(const CZR_VyrnObject& member)) {
  bool holds = false;
  object.Walk([&](const CZR_VyrnObject& each) { holds |= !each.IsGroup() && each.IsVisible() && isWanted(each); });
  return holds;
}

template <class Visit>
void ForEachLine(const CZR_VyrnObject& object, Visit visit, bool (*isWanted)(const CZR_VyrnObject& piece) = IsAnyLine) {
  for (const CZR_VyrnObject* const piece : ZR_GetPieces(object)) {
    if (!isWanted(*piece)) continue;
    for (const auto& path : piece->GetRenderPathList(RenderFlags::All).GetPaths())
      visit(path->Flatten({.step = kStep}), path->IsClosed());
  }
}

class Outline {
 public:
  explicit Outline(const CZR_VyrnObject& object, bool (*isWanted)(const CZR_VyrnObject& piece) = IsAnyLine)
      : m_box(object.GetBounds()) {
    const auto add = [this](std::vector<Point> line, bool isClosed) {
      if (isClosed) m_rings.push_back(std::move(line));
    };
    ForEachLine(object, add, isWanted);
  }

  bool Contains(Point at) const {
    const auto isAround = [at](const std::vector<Point>& ring) { return ZR_PolygonContains(ring, at); };
    return std::ranges::count_if(m_rings, isAround) % 2 == 1;
  }

  bool HasOnEdge(Point at) const {
    return std::ranges::any_of(m_rings, [at](const auto& ring) { return ZR_IsOnRing(ring, at, kRounding); });
  }

  // A slot that runs from edge to edge of its plate is inside, too.
  bool Holds(const CZR_VyrnObject& object) const {
    constexpr double kInwards = 0.02;
    const CZR_DoubleRect& box = object.GetBounds();
    if (m_rings.empty() || !ZR_Inset(m_box, -kRounding).Contains(box)) return false;
    bool holds = true;
    ForEachLine(object, [&](const std::vector<Point>& line, bool) {
      holds =
          holds && std::ranges::all_of(line, [&](Point at) { return Contains(at + (box.Center() - at) * kInwards); });
    });
    return holds;
  }

 private:
  CZR_DoubleRect m_box;
  std::vector<std::vector<Point>> m_rings{};
};

bool IsTyped(const CZR_VyrnObject& object) { return object.GetKind() == ObjectKind::Glyph || ZR_TextOf(object); }

}  // namespace

void ZR_HoldTexts(const ObjectList& objects, std::vector<std::optional<std::size_t>>& holders) {
  std::vector<std::size_t> parts;
  std::set<std::size_t> carriers;
  for (const auto& holder : holders) {
    if (holder) carriers.insert(*holder);
  }
  for (std::size_t i = 0; i < objects.size(); ++i) {
    if (!holders[i] && !IsTyped(*objects[i]) && ZR_GetDrawing(*objects[i])) parts.push_back(i);
  }
  std::ranges::stable_sort(parts, {}, [&objects](std::size_t i) { return AreaOf(*objects[i]); });
  std::map<std::size_t, Outline> outlines;
  const auto holds = [&](std::size_t part, const CZR_VyrnObject& text) {
    return objects[part]->GetBounds().Contains(text.GetBounds()) &&
           outlines.try_emplace(part, *objects[part]).first->second.Holds(text);
  };
  for (std::size_t i = 0; i < objects.size(); ++i) {
    ZR_StopIfAsked();
    if (holders[i] || carriers.contains(i) || !IsTyped(*objects[i]) || ZR_GetDrawing(*objects[i])) continue;
    const auto part = std::ranges::find_if(parts, [&](std::size_t each) { return holds(each, *objects[i]); });
    if (part != parts.end()) holders[i] = *part;
  }
}

static bool IsLine(const CZR_VyrnObject& object) {
  if (IsTyped(object) || Holds(object, IsPicture)) return false;
  bool isLine = true;
  ForEachLine(object, [&isLine](const std::vector<Point>&, bool isClosed) { isLine &= !isClosed; });
  return isLine;
}

void ZR_HoldLines(const ObjectList& objects, std::vector<std::optional<std::size_t>>& holders) {
  std::set<std::size_t> carriers;
  for (const auto& holder : holders) {
    if (holder) carriers.insert(*holder);
  }
  std::vector<std::size_t> lines, plates;
  for (std::size_t i = 0; i < objects.size(); ++i) {
    ZR_StopIfAsked();
    if (!IsLine(*objects[i])) {
      plates.push_back(i);
    } else if (!holders[i] && !carriers.contains(i)) {
      lines.push_back(i);
    }
  }
  std::ranges::stable_sort(plates, {}, [&objects](std::size_t i) { return AreaOf(*objects[i]); });
  std::map<std::size_t, Outline> outlines;
  for (const std::size_t line : lines) {
    ZR_StopIfAsked();
    const auto plate = std::ranges::find_if(plates, [&](std::size_t i) {
      return ZR_Inset(objects[i]->GetBounds(), -kRounding).Contains(objects[line]->GetBounds()) &&
             outlines.try_emplace(i, *objects[i]).first->second.Holds(*objects[line]);
    });
    if (plate != plates.end()) holders[line] = holders[*plate].value_or(*plate);
  }
}

using LineEnds = std::map<std::pair<std::size_t, std::size_t>, int>;  // by plate and window

// How many lines that a plate holds end at the edge of each loose outline.
static LineEnds CountLineEnds(const ObjectList& objects, const std::vector<std::optional<std::size_t>>& holders,
                              const std::function<const Outline&(std::size_t)>& outlineOf) {
  LineEnds ends;
  std::vector<std::size_t> loose;
  std::vector<CZR_DoubleRect> boxes;
  for (std::size_t i = 0; i < objects.size(); ++i) {
    if (holders[i] || !ZR_IsFinite(objects[i]->GetBounds()) || IsLine(*objects[i])) continue;
    loose.push_back(i);
    boxes.push_back(ZR_Inset(objects[i]->GetBounds(), -kRounding));
  }
  const BoxTree tree(boxes);
  for (std::size_t line = 0; line < objects.size(); ++line) {
    ZR_StopIfAsked();
    if (!holders[line] || !IsLine(*objects[line])) continue;
    ForEachLine(*objects[line], [&](const std::vector<Point>& points, bool) {
      for (const Point end : {points.front(), points.back()}) {
        for (const std::size_t place : tree.FindOverlapping({end.x, end.y, end.x, end.y})) {
          const std::size_t window = loose[place];
          if (window != *holders[line] && outlineOf(window).HasOnEdge(end)) ++ends[{*holders[line], window}];
        }
      }
    });
  }
  return ends;
}

void ZR_HoldWindows(const ObjectList& objects, std::vector<std::optional<std::size_t>>& holders) {
  constexpr int kLeastEnds = 4;
  std::map<std::size_t, Outline> outlines;
  const auto outlineOf = [&](std::size_t i) -> const Outline& {
    return outlines.try_emplace(i, *objects[i]).first->second;
  };
  for (const auto& [pair, count] : CountLineEnds(objects, holders, outlineOf)) {
    const auto [plate, window] = pair;
    if (count < kLeastEnds || holders[plate] || holders[window] || !outlineOf(plate).Holds(*objects[window])) continue;
    for (std::optional<std::size_t>& holder : holders) {
      if (holder == window) holder = plate;
    }
    holders[window] = plate;
  }
}

std::vector<std::optional<std::size_t>> ZR_FindHolders(const ObjectList& objects) {
  std::vector<std::optional<std::size_t>> holders(objects.size());
  std::vector<std::size_t> largestFirst(objects.size());
  std::iota(largestFirst.begin(), largestFirst.end(), std::size_t(0));
  std::ranges::stable_sort(largestFirst, std::greater(), [&objects](std::size_t i) { return AreaOf(*objects[i]); });
  std::map<const CZR_VyrnObject*, std::vector<std::pair<std::size_t, Outline>>> outermost;  // of each design
  for (const std::size_t i : largestFirst) {
    const CZR_VyrnObject* const design = ZR_GetDrawing(*objects[i]);
    if (!design) continue;
    auto& outlines = outermost[design];
    const auto holder =
        std::ranges::find_if(outlines, [&](const auto& each) { return each.second.Holds(*objects[i]); });
    if (holder == outlines.end()) {
      outlines.emplace_back(i, Outline(*objects[i]));
    } else {
      holders[i] = holder->first;
    }
  }
  return holders;
}

// Whatever hangs together, also through others, is carried by the largest of it.
std::vector<std::optional<std::size_t>> ZR_FindStickers(const ObjectList& objects) {
  std::vector<std::size_t> carriers(objects.size());
  std::iota(carriers.begin(), carriers.end(), std::size_t(0));
  const auto carrierOf = [&carriers](std::size_t i) {
    while (carriers[i] != i) i = carriers[i] = carriers[carriers[i]];
    return i;
  };
  for (std::size_t line = 0; line < objects.size(); ++line) {
    if (!Holds(*objects[line], IsStickerLine)) continue;
    const Outline outline(*objects[line], IsStickerLine);
    const CZR_DoubleRect box = objects[line]->GetBounds();
    for (std::size_t i = 0; i < objects.size(); ++i) {
      ZR_StopIfAsked();
      const CZR_DoubleRect& its = objects[i]->GetBounds();
      if (i == line || !its.Overlaps(box)) continue;
      const bool isPrintedInIt =
          Holds(*objects[i], IsPicture) && (outline.Contains(its.Center()) || its.Contains(box.Center()));
      if (!isPrintedInIt && !outline.Holds(*objects[i])) continue;
      const std::size_t a = carrierOf(line), b = carrierOf(i);
      AreaOf(*objects[a]) < AreaOf(*objects[b]) ? carriers[a] = b : carriers[b] = a;
    }
  }
  std::vector<std::optional<std::size_t>> holders(objects.size());
  for (std::size_t i = 0; i < objects.size(); ++i) {
    if (carrierOf(i) != i) holders[i] = carrierOf(i);
  }
  return holders;
}
