#include "ui/controls/TabStrip.h"

#include <algorithm>
#include <cmath>

#include "ui/Theme.h"

namespace {

constexpr long kPadding = 12, kMark = 18, kClose = 26, kButton = 26, kLongestTitle = 200;

long WidthOfMark(const TabStrip::Tab& tab) { return tab.color || tab.isChanged ? kMark : 0; }

void LightUp(CZR_DrawContext& context, const CZR_DoubleRect& rect) {
  ZR_AddRoundRect(context, rect, 4);
  context.SetColorAlpha(ZR_GetTheme().text, 0.1);
  context.Fill();
}

}  // namespace

void TabStrip::SetTabs(std::vector<Tab> tabs, std::optional<std::size_t> current) {
  if (tabs == m_tabs && current == m_current && m_addWidth > 0) return;  // 0: this is the first call
  if (tabs.size() != m_tabs.size()) {
    m_pressed = m_hovered = {};
    m_insertion.reset();
  }
  m_tabs = std::move(tabs);
  m_current = current;
  m_addWidth = kButton + ZR_MeasureLabel(CZR_String(m_addTitle)) + kPadding;
  m_edges = {0};
  for (const Tab& tab : m_tabs)
    m_edges.push_back(m_edges.back() + kPadding + WidthOfMark(tab) +
                      std::min(ZR_MeasureLabel(tab.title), kLongestTitle) + kClose);
  if (m_pressed.part == Hit::None)
    ShowCurrent();
  else
    Redraw();  // while a tab is pressed, none moves below the pointer
}

bool TabStrip::IsCrowded() const { return m_edges.back() + m_addWidth > GetClientRect().Width(); }

long TabStrip::GetRoom() const { return IsCrowded() ? GetClientRect().Width() - 3 * kButton : m_edges.back(); }

CZR_Rect TabStrip::GetTabRect(std::size_t index) const {
  return {m_edges[index] - m_scrolled, 0, m_edges[index + 1] - m_scrolled, GetClientRect().bottom};
}

CZR_Rect TabStrip::GetButton(Hit::Part part) const {
  if (!IsCrowded()) return {GetRoom(), 0, GetRoom() + (part == Hit::Add ? m_addWidth : 0), GetClientRect().bottom};
  const long left = GetRoom() + kButton * (part == Hit::Earlier ? 0 : part == Hit::Later ? 1 : 2);
  return {left, 0, left + kButton, GetClientRect().bottom};
}

TabStrip::Hit TabStrip::FindHit(Point at) const {
  if (!CZR_DoubleRect(GetClientRect()).Contains(at)) return {};
  const long x = long(at.x);
  for (const Hit::Part part : {Hit::Add, Hit::Earlier, Hit::Later}) {
    if (x >= GetButton(part).left && x < GetButton(part).right) return {part};
  }
  const auto right = std::ranges::upper_bound(m_edges, x + m_scrolled);
  if (right == m_edges.end() || x >= GetRoom()) return {};
  return {x + m_scrolled >= *right - kClose + 4 ? Hit::Close : Hit::Tab, std::size_t(right - m_edges.begin() - 1)};
}

std::size_t TabStrip::FindInsertionPoint(double x) const {
  std::size_t index = 0;
  while (index < m_tabs.size() && CZR_DoubleRect(GetTabRect(index)).Center().x < x) ++index;
  return index;
}

void TabStrip::ScrollTo(long left) {
  m_scrolled = std::clamp(left, 0L, std::max(m_edges.back() - GetRoom(), 0L));
  Redraw();
}

void TabStrip::ShowCurrent() {
  if (!m_current) return ScrollTo(m_scrolled);
  ScrollTo(std::min(std::max(m_scrolled, m_edges[*m_current + 1] - GetRoom()), m_edges[*m_current]));
}

void TabStrip::OnSize(long, long) { ShowCurrent(); }

bool TabStrip::OnWheel(const MouseEvent& event) {
  ScrollTo(m_scrolled - std::lround(event.wheel * 80));
  return true;
}

void TabStrip::Hover(const Hit& hit) {
  if (std::exchange(m_hovered, hit) == hit) return;
  SetToolTip(hit.part == Hit::Tab ? m_tabs[hit.index].title : hit.part == Hit::Add ? CZR_String(m_addTitle) : "");
  Redraw();
}

void TabStrip::OnMouseDown(const MouseEvent& event) {
  const Hit hit = FindHit(event.at);
  m_pressed = event.button == 0 ? hit : Hit();
  m_pressedAt = event.at;
  m_insertion.reset();
  if (hit.part == Hit::Tab || hit.part == Hit::Close) OnSelect(hit.index);
  if (event.button == 1) return OnContextMenu();
  if (hit.part == Hit::Earlier || hit.part == Hit::Later)
    ScrollTo(m_scrolled + GetRoom() * (hit.part == Hit::Later ? 2 : -2) / 3);
  if (m_pressed.part != Hit::Tab || event.clicks != 2) return;
  m_pressed = {};
  OnDoubleClick();
}

void TabStrip::OnMouseMove(const MouseEvent& event) {
  if (m_pressed.part != Hit::Tab || !m_canMove) return Hover(FindHit(event.at));
  const Point moved = event.at - m_pressedAt;
  if (!m_insertion && std::abs(moved.x) < 2 && std::abs(moved.y) < 2) return;
  const double inside = std::clamp(event.at.x, 0.0, double(std::max(GetRoom(), 0L)));
  ScrollTo(m_scrolled + long(event.at.x - inside));  // beyond an end, each move brings more tabs into sight
  m_insertion = FindInsertionPoint(inside);
}

void TabStrip::OnMouseUp(const MouseEvent& event) {
  const Hit pressed = std::exchange(m_pressed, {});
  const bool isClick = pressed == FindHit(event.at);
  Redraw();
  if (const auto insertion = std::exchange(m_insertion, std::nullopt)) return OnMove(pressed.index, *insertion);
  if (pressed.part == Hit::Tab) ShowCurrent();
  if (isClick && pressed.part == Hit::Close) OnClose();
  if (isClick && pressed.part == Hit::Add) OnAdd();
}

void TabStrip::PaintTab(CZR_DrawContext& context, std::size_t index) const {
  const Theme theme = ZR_GetTheme();
  const Tab& tab = m_tabs[index];
  const CZR_DoubleRect rect = GetTabRect(index);
  const bool isCurrent = index == m_current;
  const bool isHovered = m_hovered.index == index && (m_hovered.part == Hit::Tab || m_hovered.part == Hit::Close);
  if (isCurrent) {
    const double outer = m_side == Side::Above ? rect.top : rect.bottom - 2;
    context.FillRect(rect, theme.base);
    context.FillRect({rect.left, outer, rect.right, outer + 2}, theme.accent);
  } else if (isHovered) {
    context.FillRectBlend(rect, theme.text, 0.05);
  }
  context.FillRect({rect.right - 1, rect.top, rect.right, rect.bottom}, theme.line);

  const Point mark{rect.left + kPadding + 5, std::round(rect.Center().y)}, close{rect.right - kClose / 2, mark.y};
  if (tab.color) {  // without a frame, or it would look like a box to tick
    ZR_AddRoundRect(context, ZR_SquareAround(mark, 12), 3);
    context.SetColor(*tab.color);
    context.Fill();
  }
  if (tab.isChanged) {
    context.AddCircle(mark.x, mark.y, 4);
    context.SetColor(theme.accent);
    context.Fill();
  }
  ZR_DrawLabel(context, tab.title,
               {rect.left + double(kPadding + WidthOfMark(tab)), rect.top, rect.right - kClose, rect.bottom},
               isCurrent && IsEnabled() ? theme.text : theme.faintText);
  if (isHovered && m_hovered.part == Hit::Close) LightUp(context, ZR_SquareAround(close, 18));
  ZR_DrawThemedIcon(context, "close.svg", ZR_SquareAround(close, 14), isCurrent || isHovered ? 0.9 : 0.45);
}

void TabStrip::PaintButtons(CZR_DrawContext& context) const {
  const struct {
    Hit::Part part;
    const char* icon;
    bool works;
  } buttons[] = {{Hit::Earlier, "arrow_back.svg", m_scrolled > 0},
                 {Hit::Later, "arrow_closed.svg", m_scrolled + GetRoom() < m_edges.back()},
                 {Hit::Add, "add.svg", IsEnabled()}};
  for (const auto& [part, icon, works] : buttons) {
    const CZR_DoubleRect rect = GetButton(part);
    if (rect.Width() == 0) continue;
    if (works && m_hovered.part == part) LightUp(context, ZR_Inset(rect, 3));
    ZR_DrawThemedIcon(context, icon, ZR_SquareAround({rect.left + kButton / 2 + 1, rect.Center().y}, 16),
                      works ? 0.8 : 0.3);
    if (!IsCrowded())
      ZR_DrawLabel(context, CZR_String(m_addTitle), {rect.left + kButton, 0, rect.right, rect.bottom},
                   ZR_GetTheme().faintText);
  }
}

void TabStrip::Paint(CZR_DrawContext& context, const CZR_Rect&) {
  const Theme theme = ZR_GetTheme();
  const CZR_Rect all = GetClientRect();
  const long inner = m_side == Side::Above ? all.bottom - 1 : 0;
  context.FillRect(all, theme.recess);
  context.Save();
  context.ClipRect(0, 0, double(GetRoom() + 1), double(all.bottom));
  for (std::size_t i = 0; i < m_tabs.size(); ++i) {
    if (GetTabRect(i).right > 0 && GetTabRect(i).left < GetRoom()) PaintTab(context, i);
  }
  if (m_insertion) {
    const long x = m_edges[*m_insertion] - m_scrolled;
    context.FillRect(CZR_Rect{x - 2, 0, x + 2, all.bottom}, theme.accent);
  }
  context.Restore();
  context.FillRect(CZR_Rect{0, inner, all.right, inner + 1}, theme.line);
  if (IsCrowded()) context.FillRect(CZR_Rect{GetRoom(), 0, GetRoom() + 1, all.bottom}, theme.line);
  PaintButtons(context);
}
