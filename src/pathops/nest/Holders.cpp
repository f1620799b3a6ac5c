#include "pathops/nest/Holders.h"

#include <algorithm>
#include <map>
#include <numeric>

#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"

namespace {

constexpr double kStep = 5, kRounding = 1;  // units

const CZR_VyrnObject* FindImport(const CZR_VyrnObject& object) {
  const CZR_VyrnObject* folder = object.GetParent();
  while (folder && !ZR_IsImport(*folder)) folder = folder->GetParent();
  return folder;
}

template <class Visit>
void ForEachLine(const CZR_VyrnObject& object, Visit visit) {
  for (const CZR_VyrnObject* const piece : ZR_GetPieces(object)) {
    for (const auto& path : piece->GetRenderPathList(RenderFlags::All).GetPaths())
      visit(path->Flatten({.step = kStep}), path->IsClosed());
  }
}

class Outline {
 public:
  explicit Outline(const CZR_VyrnObject& object) : m_box(object.GetBounds()) {
    ForEachLine(object, [this](std::vector<Point> line, bool isClosed) {
      if (isClosed) m_rings.push_back(std::move(line));
    });
  }

  // What runs from edge to edge is inside, too.
  bool Holds(const CZR_VyrnObject& object) const {
    constexpr double kInwards = 0.02;
    const CZR_DoubleRect& box = object.GetBounds();
    if (m_rings.empty() || !ZR_Inset(m_box, -kRounding).Contains(box)) return false;
    bool holds = true;
    ForEachLine(object, [&](const std::vector<Point>& line, bool) {
      holds =
          holds && std::ranges::all_of(line, [&](Point at) {
            const Point inner = at + (box.Center() - at) * kInwards;
            return std::ranges::count_if(
                       m_rings, [inner](const std::vector<Point>& ring) { return ZR_PolygonContains(ring, inner); }) %
                       2 ==
                   1;
          });
    });
    return holds;
  }

 private:
  CZR_DoubleRect m_box;
  std::vector<std::vector<Point>> m_rings{};
};

}  // namespace

bool ZR_IsImport(const CZR_VyrnObject& folder) {
  return folder.GetKind() == ObjectKind::Folder && !folder.GetOwn(Attributes::Library).empty();
}

std::vector<std::optional<std::size_t>> ZR_FindHolders(const ObjectList& objects) {
  std::vector<std::optional<std::size_t>> holders(objects.size());
  std::vector<std::size_t> largestFirst(objects.size());
  std::iota(largestFirst.begin(), largestFirst.end(), std::size_t(0));
  std::ranges::stable_sort(largestFirst, std::greater(), [&objects](std::size_t i) {
    return objects[i]->GetBounds().Width() * objects[i]->GetBounds().Height();
  });
  std::map<const CZR_VyrnObject*, std::vector<std::pair<std::size_t, Outline>>> outermost;  // of each design
  for (const std::size_t i : largestFirst) {
    const CZR_VyrnObject* const design = FindImport(*objects[i]);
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
