/*
 * Lays out square cells in rows, paints those in view and turns mouse and key input into hovering,
 * selecting, dragging and activating. Everything about the items comes through the callbacks in
 * m_items, and Layout records the count and columns on which GetCell, FindEntry and Paint all
 * depend. Paint makes missing tiles through MakeTile and drops those that have left the view. A
 * press stores its meaning in m_tracking, which decides what the following moves and the release
 * do.
 */
#include "library/dialogs/VyrnControlMyLibraryThumbnails.h"

#include "ui/Dialog.h"
#include "ui/Theme.h"

using Grid = CZR_VyrnControlMyLibraryThumbnails;

constexpr long kEdge = 2;  // around the grid, and around each tile in its cell
constexpr long kHoverSide = 96, kDragDistance = 20, kDeadEdge = 4;

void Grid::SetItems(Items items) {
  m_items = std::move(items);
  // Tiles are found by index alone, so an old one would stand for whatever new item has its index.
  m_tiles.clear();
  m_tracking = Tracking::None;
  Hover({});
  ClearSelection();
  Layout();
  ScrollTo(0, 0);
}

void Grid::SetPitch(long pitch) {
  m_pitch = pitch;
  m_tiles.clear();
  Layout();
  ScrollTo(0, 0);
}

void Grid::Layout() {
  m_count = m_items.count();
  // At least one column, even in a view narrower than a cell, because the column count is used as
  // a divisor.
  m_columns = std::max((GetVisibleRect().Width() - kEdge) / m_pitch, 1L);
  // Rounds up to whole rows: 11 items in 5 columns give (11 + 4) / 5 = 3 rows, at a pitch of 50 a
  // height of 154.
  SetContentSize(0, (long(m_count) + m_columns - 1) / m_columns * m_pitch + 2 * kEdge);
  Redraw();
}

CZR_Rect Grid::GetCell(Index index) const {
  const long left = kEdge + long(index) % m_columns * m_pitch, top = kEdge + long(index) / m_columns * m_pitch;
  return {left, top, left + m_pitch, top + m_pitch};
}

std::optional<Grid::Index> Grid::FindEntry(Point at) const {
  // Division rounds towards zero, so a point just outside the left or top edge would otherwise
  // count as the first cell.
  if (at.x < kEdge || at.y < kEdge) return {};
  const Index index = Index(long(at.y - kEdge) / m_pitch * m_columns + long(at.x - kEdge) / m_pitch);
  // The check against the cell also rejects points right of the last column. With 5 columns and a
  // pitch of 50, x = 260 in the first row gives index 5, whose cell lies a row lower.
  return index < m_count && ZR_Inset(GetCell(index), kDeadEdge).Contains(at) ? std::optional(index) : std::nullopt;
}

static CZR_DrawContext MakeBlankTile(long side, double scale) {
  CZR_DrawContext tile;
  tile.CreateSurface(side, side, SurfaceKind::Argb, scale);
  // Half a pixel inwards, the outline of width 1 stays wholly inside the tile.
  ZR_AddRoundRect(tile, ZR_Inset(tile.GetRect(), 0.5), 4);
  tile.SetColor(0xFFFFFF);
  tile.Fill(true);
  tile.SetColor(0xB4B4B4);
  tile.SetLineWidth(1);
  tile.Stroke();
  return tile;
}

Grid::TilePtr Grid::MakeTile(Index index, long side) {
  const long margin = side / 10;
  const CZR_Rect inner{margin, margin, side - margin, side - margin};
  const Painter slow = m_items.getSlow ? m_items.getSlow(index) : Painter();
  const auto tile = std::make_shared<CZR_DrawContext>(MakeBlankTile(side, m_scale));
  if (!slow) {
    m_items.draw(index, *tile, inner);
    return tile;
  }
  // Until the enlarged picture is drawn, the small one is shown enlarged.
  if (const auto small = m_tiles.find(index); small != m_tiles.end()) {
    // Only the hovered tile gets here, as Paint asks for a small one when none is kept. At a pitch
    // of 50 the small side is 46, so the factor is 96 / 46, about 2.09.
    const double factor = double(side) / double(small->second->GetRect().Width());
    tile->Scale(factor, factor);
    small->second->DrawTo(*tile, 0, 0);
  }
  // The painter gets a surface of its own, since the returned tile may be painted on screen
  // meanwhile. The result is then moved into that same tile, so pointers to it stay valid. The
  // reference to the tile does not keep it alive: the last step may run only while the tile
  // exists.
  const auto drawn = std::make_shared<CZR_DrawContext>(MakeBlankTile(side, m_scale));
  m_tasks.Add({tile, [=] { slow(*drawn, inner); },
               [this, drawn, &kept = *tile] {
                 kept = std::move(*drawn);
                 Redraw();
               }});
  return tile;
}

void Grid::PaintTile(CZR_DrawContext& context, CZR_DrawContext& tile, Index index, long x, long y) const {
  tile.DrawTo(context, double(x), double(y));
  const long side = tile.GetRect().Width();
  // The selection is laid over the tile and not drawn into it, so a change needs a redraw but no
  // new tile.
  if (m_selection.contains(index)) context.FillRectBlend(CZR_Rect{x, y, x + side, y + side}, 0x888888, 0.4);
}

// Paints the enlarged cell over the middle of the small one, as far as it stays within the view.
void Grid::PaintHovered(CZR_DrawContext& context, Index index) {
  if (!m_hoverTile) m_hoverTile = MakeTile(index, kHoverSide);
  const CZR_Rect cell = GetCell(index), seen = GetVisibleRect();
  const auto place = [&](long at, long low, long high) {
    // The lower limit is applied last, so in a view smaller than the enlarged cell its left or top
    // part stays visible.
    return std::max(std::min(at - (kHoverSide - m_pitch) / 2, high - kHoverSide), low);
  };
  PaintTile(context, *m_hoverTile, index, place(cell.left, seen.left, seen.right),
            place(cell.top, seen.top, seen.bottom));
}

void Grid::Paint(CZR_DrawContext& context, const CZR_Rect& dirty) {
  context.FillRect(dirty, ZR_GetTheme().recess);
  if (std::exchange(m_scale, context.GetDeviceScale()) != context.GetDeviceScale()) m_tiles.clear();
  const CZR_Rect seen = GetVisibleRect();
  const Index first = Index(std::max(seen.top - kEdge, 0L) / m_pitch * m_columns);
  // One row beyond the division covers a row cut off by the bottom edge.
  const Index end = std::min(Index((seen.bottom / m_pitch + 1) * m_columns), m_count);
  std::erase_if(m_tiles, [&](const auto& kept) { return kept.first < first || kept.first >= end; });
  for (Index index = first; index < end; ++index) {
    if (!m_tiles.contains(index)) m_tiles.emplace(index, MakeTile(index, m_pitch - 2 * kEdge));
    if (index >= m_items.count()) break;  // drawing the tile has shown that there are fewer
    const CZR_Rect cell = GetCell(index);
    PaintTile(context, *m_tiles.at(index), index, cell.left + kEdge, cell.top + kEdge);
  }
  if (m_hovered && *m_hovered >= first && *m_hovered < end) PaintHovered(context, *m_hovered);
  if (m_tracking == Tracking::Band) {
    context.SetDashStyle(1);
    context.StrokeRect(m_band, 0x888888);
  }
  // The new layout is left to the dialog to run later, as it changes the count and columns this
  // painting works with.
  if (m_items.count() != m_count) GetDialog()->After({}, [this] { Layout(); });
}

void Grid::Hover(std::optional<Index> index) {
  // Listeners hear only of real changes. The enlarged tile belongs to the previous cell and must
  // go with it.
  if (std::exchange(m_hovered, index) == index) return;
  m_hoverTile.reset();
  Redraw();
  m_OnHover.Fire(index);
}

void Grid::ClearSelection() {
  m_selection.clear();
  m_anchor.reset();
  Redraw();
}

void Grid::SelectWithKeys(Index index, unsigned modifiers) {
  const Index from = m_anchor.value_or(index);
  if (modifiers & kShift) {
    // Shift adds to the selection: with the anchor at 3, a press on 6 adds 3 to 6, and 6 becomes
    // the anchor.
    for (Index i = std::min(from, index); i <= std::max(from, index); ++i) m_selection.insert(i);
  } else if (!m_selection.erase(index)) {
    m_selection.insert(index);
  }
  m_anchor = m_selection.empty() ? std::nullopt : std::optional(index);
  Redraw();
}

void Grid::OnMouseDown(const MouseEvent& event) {
  const std::optional<Index> index = FindEntry(event.at);
  m_tracking = Tracking::None;
  if (index && event.button == 1) return m_OnContextMenu.Fire(*index);
  if (event.button != 0 || event.clicks > 1) return;  // the first click of a double click has activated the cell
  if (!m_items.drag) {
    if (index) m_OnActivate.Fire(*index);
    return;
  }
  if (index && event.modifiers & (kShift | kCommand)) return SelectWithKeys(*index, event.modifiers);
  // A press on a selected cell keeps the others selected, so that they can be dragged together.
  if (!index || !m_selection.contains(*index)) ClearSelection();
  if (index) m_selection.insert(*index);
  m_anchor = index;
  m_tracking = index ? Tracking::Pressed : Tracking::Band;
  m_pressedAt = event.at;
  m_band = {};
}

void Grid::UpdateRubberBand(Point to) {
  m_band = {m_pressedAt.x, m_pressedAt.y, m_pressedAt.x, m_pressedAt.y};
  m_band.Include(to);
  // The selection is rebuilt at each move, so cells the band no longer touches drop out.
  ClearSelection();
  for (Index index = 0; index < m_count; ++index) {
    if (!m_band.Overlaps(ZR_Inset(GetCell(index), kEdge))) continue;
    m_selection.insert(index);
    m_anchor = index;
  }
}

void Grid::OnMouseMove(const MouseEvent& event) {
  if (m_tracking == Tracking::None) return Hover(FindEntry(event.at));
  if (m_tracking == Tracking::Band) return UpdateRubberBand(event.at);
  const Point moved = event.at - m_pressedAt;
  if (std::max(std::abs(moved.x), std::abs(moved.y)) <= kDragDistance) return;
  // Ended before the drag starts, so a later release does not activate the cell.
  m_tracking = Tracking::None;
  Hover({});
  StartDrag(m_items.drag(m_selection));
  ClearSelection();
}

void Grid::OnMouseUp(const MouseEvent& event) {
  Redraw();
  if (std::exchange(m_tracking, Tracking::None) != Tracking::Pressed) return;
  // Copied first, because ClearSelection resets the anchor.
  const std::optional<Index> pressed = m_anchor;
  ClearSelection();
  if (pressed && FindEntry(event.at) == pressed) m_OnActivate.Fire(*pressed);
}

bool Grid::WantsKey(const KeyEvent& event) {
  constexpr Key kArrows[] = {Key::Left, Key::Right, Key::Up, Key::Down};
  const bool isArrow = std::ranges::count(kArrows, event.key) > 0;
  return m_count > 0 && (isArrow || (m_hovered && (event.key == Key::Return || event.key == Key::Space)));
}

bool Grid::OnKeyDown(const KeyEvent& event) {
  if (!WantsKey(event)) return false;
  if (event.key == Key::Return || event.key == Key::Space) {
    (event.modifiers & kShift ? m_OnContextMenu : m_OnActivate).Fire(*m_hovered);
    return true;
  }
  const std::map<Key, long> steps{{Key::Left, -1}, {Key::Right, 1}, {Key::Up, -m_columns}, {Key::Down, m_columns}};
  const long step = steps.at(event.key);
  // The first arrow key goes to cell 0. Later steps stop at the ends: with 11 cells in 5 columns,
  // Down from 8 gives 13, limited to 10.
  Hover(Index(m_hovered ? std::clamp(long(*m_hovered) + step, 0L, long(m_count) - 1) : 0));
  const CZR_Rect cell = GetCell(*m_hovered), seen = GetVisibleRect();
  // Scrolls no further than needed; for a cell taller than the view, its top wins.
  ScrollTo(0, std::min(std::max(seen.top, cell.bottom - seen.Height()), cell.top));
  return true;
}
