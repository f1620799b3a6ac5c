// The objects of a page, in the order in which they are drawn, and what has changed since they were last looked at.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "document/objects/ObjectFlags.h"
#include "document/objects/ObjectPtr.h"
#include "geometry/Matrix.h"
#include "geometry/Point.h"

class CZR_DrawContext;
class CZR_VyrnPage;
class PieceList;

// Where previewed objects, which are in no page, are drawn: Under the page's objects; Over them, while the selected
// ones are hidden; on Top of all; or Instead, where they come in place of the selected ones, which are pale meanwhile.
enum class OverlayList { Top, Under, Over, Instead };

class PageRenderer {
 public:
  // Looks at the page (null: none is shown). True: something may look different, and GetChanges tells where.
  bool Update(const CZR_VyrnPage* page, bool outlinesOnly);
  // `opacity`: of all fills; `closedOnly`: open sub-paths are not filled. True: all looks different.
  bool SetLook(double opacity, bool closedOnly, std::uint32_t matColor);
  void LookAgain() { m_looksAgain = true; }  // the next Update looks at all objects, even if nobody told of a change
  const std::vector<CZR_DoubleRect>& GetChanges() const { return m_changes; }  // units
  std::size_t CountObjects() const { return m_items.size(); }

  void AddOverlay(ObjectPtr object, OverlayList list);
  void ClearOverlays();

  // Objects of an area (units), on a context in units. Many threads draw at once; nobody may change the page meanwhile.
  void Draw(CZR_DrawContext& context, const CZR_DoubleRect& area) const;

 private:
  using Outer = std::shared_ptr<const CZR_Matrix>;  // the matrix of the groups around an object; null: none
  struct Item {                                     // one for each object; there may be a million
    const CZR_VyrnObject* object;
    std::uint64_t stamp;
    CZR_DoubleRect box;  // all that it paints
    Outer outer;         // a change of the groups above moves the object without changing its stamp
    DrawFlags flags;
    bool isPale = false;  // something is previewed in its place
    // Holes and stones along edges, drawn over the group in place of the members' own; null: the group has none.
    std::shared_ptr<const PieceList> alongEdges{};
    bool LooksLike(const Item& other) const;
  };
  using Items = std::vector<Item>;
  void Add(const CZR_VyrnObject& object, DrawFlags flags) { List(object, nullptr, flags, m_items); }
  void List(const CZR_VyrnObject& object, const Outer& outer, DrawFlags flags, Items& items) const;
  void LayAlongEdges(Item& item) const;
  bool Has(OverlayList list) const { return !m_overlays[std::size_t(list)].empty(); }
  void AddOverlays(OverlayList list, DrawFlags flags);
  static std::vector<std::ptrdiff_t> FindOldPlaces(std::span<const Item> gone, std::span<const Item> come);
  void FindChanges(const Items& before);
  void DrawItem(const Item& item, CZR_DrawContext& context) const;

  Items m_items;
  Items m_laidBefore;  // last time's items with `alongEdges`: unchanged ones keep those pieces
  std::array<std::vector<ObjectPtr>, 4> m_overlays;
  std::uint64_t m_overlayTurn = 0;  // a new overlay may lie where an old one lay, in memory and on the mat
  std::vector<CZR_DoubleRect> m_changes;
  std::int64_t m_page = 0;
  std::uint64_t m_lastStamp = 0;
  DrawColors m_colors{.previewFill = 1};
  std::uint32_t m_matColor = 0xFFFFFF;
  bool m_outlinesOnly = false;
  bool m_looksAgain = true;  // an untouched page has no stamp, and another document's pages have the same numbers
};
