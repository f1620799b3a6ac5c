// Square cells in rows, one for each design or letter. Only visible cells are drawn and kept.
#pragma once

#include <map>
#include <set>

#include "core/events/Event.h"
#include "draw/DrawContext.h"
#include "library/BackgroundTasks.h"
#include "library/VyrnFileEntry.h"
#include "ui/controls/ControlScrollView.h"

class CZR_VyrnControlMyLibraryThumbnails : public CZR_ControlScrollViewContent {
 public:
  using Index = std::size_t;
  struct Items {
    std::function<Index()> count = [] { return Index(0); };  // it may become smaller while cells are drawn
    std::function<void(Index, CZR_DrawContext&, const CZR_Rect&)> draw{};
    std::function<DragContent(const std::set<Index>&)> drag{};  // without it a press acts at once, and selects nothing
    std::function<Painter(Index)> getSlow{};  // if it gives a painter, that draws the cell on another thread
  };

  void SetItems(Items items);  // scrolls to the top, and selects nothing
  void SetPitch(long pitch);
  const std::set<Index>& GetSelection() const { return m_selection; }
  CZR_Rect GetCell(Index index) const;

  TZR_Event<Index> m_OnActivate, m_OnContextMenu;
  TZR_Event<std::optional<Index>> m_OnHover;

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  bool IsOpaque() const override { return true; }
  void OnSize(long, long) override { Layout(); }
  void OnMouseDown(const MouseEvent& event) override;
  void OnMouseMove(const MouseEvent& event) override;
  void OnMouseUp(const MouseEvent& event) override;
  void OnMouseLeave() override { Hover({}); }
  void OnFocusLost() override { Hover({}); }
  // The arrows move the hovered cell. Return or Space uses it; Shift+Return opens its menu.
  bool WantsKey(const KeyEvent& event) override;
  bool OnKeyDown(const KeyEvent& event) override;

 private:
  enum class Tracking { None, Pressed, Band };
  using TilePtr = std::shared_ptr<CZR_DrawContext>;  // a slow cell is blank until it is drawn

  void Layout();
  std::optional<Index> FindEntry(Point at) const;
  void Hover(std::optional<Index> index);
  void SelectWithKeys(Index index, unsigned modifiers);
  void UpdateRubberBand(Point to);
  void ClearSelection();
  TilePtr MakeTile(Index index, long side);
  void PaintTile(CZR_DrawContext& context, CZR_DrawContext& tile, Index index, long x, long y) const;
  void PaintHovered(CZR_DrawContext& context, Index index);

  Items m_items;
  Index m_count = 0;  // when the cells were last laid out
  long m_pitch = 50, m_columns = 1;
  double m_scale = 0;  // of the tiles' pixels
  std::map<Index, TilePtr> m_tiles;
  std::optional<Index> m_hovered, m_anchor;  // m_anchor: the cell that was selected last
  TilePtr m_hoverTile;
  std::set<Index> m_selection;
  Tracking m_tracking = Tracking::None;
  Point m_pressedAt{};
  CZR_DoubleRect m_band{};
  BackgroundTasks m_tasks;
};
