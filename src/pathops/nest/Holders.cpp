#include "pathops/nest/Holders.h"

#include <algorithm>
#include <functional>
#include <map>
#include <numeric>
#include <set>

#include "core/threads/Stopping.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/Polyline.h"

namespace {

constexpr double kStep = 5, kRounding = 1;  // units

using Polyline = std::vector<Point>;

bool IsStickerLine(const CZR_VyrnObject& piece) {
  return piece.GetOwn(Attributes::CutDrawType) == CutDrawType::PrintCutCut;
}

struct Outline {
  CZR_DoubleRect box;
  std::vector<Polyline> rings{}, lines{};

  explicit Outline(const CZR_VyrnObject& object, bool (*isWanted)(const CZR_VyrnObject& piece) = nullptr)
      : box(object.GetBounds()) {
    for (const CZR_VyrnObject* const piece : ZR_GetPieces(object)) {
      if (isWanted && !isWanted(*piece)) continue;
      for (const auto& path : piece->GetRenderPathList(RenderFlags::All).GetPaths())
        (path->IsClosed() ? rings : lines).push_back(path->Flatten({.step = kStep}));
    }
  }

  double GetSize() const { return box.Width() * box.Height(); }

  bool Contains(Point at) const {
    return std::ranges::count_if(rings, [at](const Polyline& ring) { return ZR_PolygonContains(ring, at); }) % 2 == 1;
  }

  // A slot that runs from edge to edge of its plate is inside, too.
  bool Holds(const Outline& other) const {
    constexpr double kInwards = 0.02;
    const auto isInside = [&, middle = other.box.Center()](const Polyline& line) {
      return std::ranges::all_of(line, [&](Point at) { return Contains(at + (middle - at) * kInwards); });
    };
    return !rings.empty() && ZR_Inset(box, -kRounding).Contains(other.box) &&
           std::ranges::all_of(other.rings, isInside) && std::ranges::all_of(other.lines, isInside);
  }

  std::ptrdiff_t CountEndsOf(const Outline& other) const {
    const auto isOnEdge = [this](Point at) {
      return std::ranges::any_of(rings, [at](const Polyline& ring) { return ZR_IsOnRing(ring, at, kRounding); });
    };
    if (!ZR_Inset(box, -kRounding).Overlaps(other.box)) return 0;
    return std::ranges::count_if(other.lines, [&](const Polyline& line) { return isOnEdge(line.front()); }) +
           std::ranges::count_if(other.lines, [&](const Polyline& line) { return isOnEdge(line.back()); });
  }
};

class Holding {
 public:
  explicit Holding(const ObjectList& objects)
      : m_objects(objects), m_holders(objects.size()), m_largestFirst(objects.size()) {
    for (const CZR_VyrnObject* const object : objects) {
      ZR_StopIfAsked();
      m_outlines.emplace_back(*object);
    }
    std::iota(m_largestFirst.begin(), m_largestFirst.end(), std::size_t(0));
    std::ranges::stable_sort(m_largestFirst, std::greater(), [this](std::size_t i) { return m_outlines[i].GetSize(); });
  }

  // The parts of a design go with its outermost ones.
  void HoldParts() {
    std::map<const CZR_VyrnObject*, std::vector<std::size_t>> outermost;  // of each design
    for (const std::size_t i : m_largestFirst) {
      const CZR_VyrnObject* const design = ZR_GetDrawing(*m_objects[i]);
      if (design && !HoldIn(outermost[design], i)) outermost[design].push_back(i);
    }
  }

  // What is printed or lies within a Print+Cut line is moved with that line. Of objects that hang together, also by way
  // of others, the largest one carries all.
  void HoldStickers() {
    const auto carrierOf = [this](std::size_t i) {
      while (m_holders[i]) i = *m_holders[i];
      return i;
    };
    for (std::size_t line = 0; line < m_objects.size(); ++line) {
      const Outline outline(*m_objects[line], IsStickerLine);
      for (std::size_t i = 0; i < m_objects.size() && !outline.rings.empty(); ++i) {
        ZR_StopIfAsked();
        const CZR_DoubleRect& its = m_outlines[i].box;
        const bool isPrintedInIt = its.Overlaps(outline.box) && ZR_HavePictures({&m_objects[i], 1}) &&
                                   (outline.Contains(its.Center()) || its.Contains(outline.box.Center()));
        if (!isPrintedInIt && !outline.Holds(m_outlines[i])) continue;
        std::size_t carrier = carrierOf(line), carried = carrierOf(i);
        if (m_outlines[carrier].GetSize() < m_outlines[carried].GetSize()) std::swap(carrier, carried);
        if (carrier != carried) m_holders[carried] = carrier;
      }
    }
    for (auto& holder : m_holders) {
      if (holder) holder = carrierOf(*holder);
    }
  }

  // Texts that were typed on a part of a design are moved with that part.
  void HoldTexts() {
    const auto isLoose = [this](std::size_t i) { return IsTyped(i) && !ZR_GetDrawing(*m_objects[i]); };
    HoldInSmallest(isLoose, [this](std::size_t i) { return !IsTyped(i) && ZR_GetDrawing(*m_objects[i]); });
  }

  // Open lines are moved with the smallest shape that they lie on: the sheets of a terrain, for example, lie on each
  // other.
  void HoldLines() {
    const auto isLine = [this](std::size_t i) { return IsLine(i); };
    HoldInSmallest(isLine, std::not_fn(isLine));
  }

  // An outline at which the lines of a wall end, as bricks do at a window, is moved with that wall.
  void HoldWindows() {
    constexpr std::ptrdiff_t kLeastEnds = 4;
    for (std::size_t window = 0; window < m_objects.size(); ++window) {
      ZR_StopIfAsked();
      if (m_holders[window] || IsLine(window)) continue;
      std::map<std::size_t, std::ptrdiff_t> ends;  // of lines, by the plates that hold these
      for (std::size_t i = 0; i < m_objects.size(); ++i) {
        if (m_holders[i] && IsLine(i)) ends[*m_holders[i]] += m_outlines[window].CountEndsOf(m_outlines[i]);
      }
      for (const auto& [plate, count] : ends) {
        if (count < kLeastEnds || plate == window || !HoldIn({plate}, window)) continue;
        // What the window has held goes with the wall, too.
        std::ranges::replace(m_holders, std::optional(window), m_holders[window]);
        break;
      }
    }
  }

  Holders Take() { return std::move(m_holders); }

 private:
  bool IsTyped(std::size_t i) const { return m_objects[i]->GetKind() == ObjectKind::Glyph || ZR_TextOf(*m_objects[i]); }
  bool IsLine(std::size_t i) const { return m_outlines[i].rings.empty() && !IsTyped(i); }

  // Puts an object into the first of these plates that it lies in. False: it lies in none.
  bool HoldIn(const std::vector<std::size_t>& plates, std::size_t i) {
    const auto plate =
        std::ranges::find_if(plates, [&](std::size_t each) { return m_outlines[each].Holds(m_outlines[i]); });
    if (plate != plates.end()) m_holders[i] = m_holders[*plate].value_or(*plate);
    return plate != plates.end();
  }

  void HoldInSmallest(const std::function<bool(std::size_t)>& isMoved,
                      const std::function<bool(std::size_t)>& isPlate) {
    const std::set<std::optional<std::size_t>> carriers(m_holders.begin(), m_holders.end());
    std::vector<std::size_t> plates;
    std::ranges::copy_if(m_largestFirst | std::views::reverse, std::back_inserter(plates), isPlate);
    for (std::size_t i = 0; i < m_objects.size(); ++i) {
      ZR_StopIfAsked();
      if (!m_holders[i] && !carriers.contains(i) && isMoved(i)) HoldIn(plates, i);
    }
  }

  const ObjectList& m_objects;
  std::vector<Outline> m_outlines{};
  Holders m_holders;
  std::vector<std::size_t> m_largestFirst;
};

}  // namespace

Holders ZR_FindHolders(const ObjectList& objects, bool areTakenApart) {
  Holding holding(objects);
  if (areTakenApart)
    holding.HoldParts();
  else
    holding.HoldStickers();
  holding.HoldTexts();
  holding.HoldLines();
  holding.HoldWindows();
  return holding.Take();
}
