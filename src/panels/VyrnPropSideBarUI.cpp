#include "panels/VyrnPropSideBarUI.h"

#include "canvas/MatCursors.h"
#include "panels/Sections.h"
#include "panels/VyrnPropertiesUI4.h"
#include "ui/Theme.h"

namespace Text {
constexpr TextId kFloat{14002}, kDock{14003};
}

namespace {

using Group = SideBarLayout::Group;

CZR_Rect DockButton(long width, long top) { return {width - 24, top + 3, width - 8, top + 19}; }

}  // namespace

std::optional<std::size_t> SideBarView::FindBand(Point at) const { return m_sideBar.GetLayout().FindBand(long(at.y)); }

void SideBarView::OnMouseDown(const MouseEvent& event) {
  if (event.button != 0) return;
  const std::optional<std::size_t> band = FindBand(event.at);
  if (!band) return OnClick(event);
  if (event.clicks == 2) return m_sideBar.Rearrange([&](SideBarLayout& layout) { layout.MergeWithNext(*band); });
  m_sizing = {*band, m_sideBar.GetLayout().GetGroups()[*band].height - long(event.at.y)};
}

void SideBarView::OnMouseMove(const MouseEvent& event) {
  if (m_sizing) {
    return m_sideBar.Rearrange(
        [&](SideBarLayout& layout) { layout.ResizeGroup(m_sizing->group, long(event.at.y) + m_sizing->offset); });
  }
  const bool isOnBand = FindBand(event.at).has_value();
  if (std::exchange(m_isOnBand, isOnBand) != isOnBand)
    SetCursor(isOnBand ? *ZR_GetMatCursor(MatCursor::UpDown) : CZR_Cursor());
  Hover(FindButton(event.at));
}

void SideBarView::Hover(std::optional<Panel> button) {
  if (std::exchange(m_hovered, button) == button) return;
  SetToolTip(button ? GetTip(*button) : CZR_String());
  Redraw();
}

std::optional<Panel> CZR_VyrnPropSideBarUI::FindButton(Point at) const {
  return m_sideBar.GetLayout().FindIcon(long(at.y));
}

CZR_String CZR_VyrnPropSideBarUI::GetTip(Panel button) const { return CZR_String(ZR_GetSection(button).title); }

void CZR_VyrnPropSideBarUI::OnClick(const MouseEvent& event) {
  const std::optional<Panel> panel = FindButton(event.at);
  if (!panel) return;
  if (event.clicks == 2) return m_sideBar.Rearrange([&](SideBarLayout& layout) { layout.SplitAt(*panel); });
  m_sideBar.ShowSection(*panel);
}

void CZR_VyrnPropSideBarUI::TakeKeys() {
  m_keyed = m_sideBar.GetLayout().GetGroups().front().current.value_or(Panel::Document);
  SetFocus();
}

bool CZR_VyrnPropSideBarUI::OnKeyDown(const KeyEvent& event) {
  if (event.key == Key::Escape) {
    m_sideBar.LeaveKeysToMat();
    return true;
  }
  if (event.key == Key::Tab) return !(event.modifiers & kShift) && m_sideBar.FocusSection(m_keyed);
  const int step = (event.key == Key::Down) - (event.key == Key::Up);
  if (step == 0) return false;
  m_keyed = Panel((m_keyed + step + Panel::PanelCount) % Panel::PanelCount);
  // A floating section's window would take the keys from this strip.
  if (!m_sideBar.GetLayout().IsFloating(m_keyed)) m_sideBar.ShowSection(m_keyed);
  return true;
}

void CZR_VyrnPropSideBarUI::Paint(CZR_DrawContext& context, const CZR_Rect&) {
  const Theme theme = ZR_GetTheme();
  const SideBarLayout& layout = m_sideBar.GetLayout();
  const CZR_Rect all = GetClientRect();
  context.FillRect(all, theme.recess);
  context.FillRect(CZR_Rect{0, 0, 1, all.bottom}, theme.line);
  for (const Group& group : layout.GetGroups()) {
    if (group.top > 0) context.FillRect(CZR_Rect{0, group.top - 1, all.right, group.top}, theme.line);
    for (int i = group.first; i < group.end; ++i) {
      const Panel panel = Panel(i);
      const Point center{double(all.right / 2 + 1), double(group.GetIconTop(panel) + SideBarLayout::kIcon / 2)};
      if (group.current == panel || m_hovered == panel) {
        ZR_AddRoundRect(context, ZR_SquareAround(center, SideBarLayout::kIcon), 5);
        context.SetColor(group.current == panel ? theme.selection : theme.line);
        context.Fill();
      }
      const bool isFaint = layout.IsFloating(panel) || !IsEnabled();
      ZR_DrawThemedIcon(context, m_sideBar.GetIcon(panel), ZR_SquareAround(center, 20), isFaint ? 0.45 : 1);
    }
  }
}

std::vector<Group> CZR_VyrnPropertiesParentView::GetGroups() const {
  if (!m_floating) return m_sideBar.GetLayout().GetGroups();
  return {{.current = m_floating, .height = GetClientRect().Height()}};
}

std::optional<CZR_Rect> CZR_VyrnPropertiesParentView::GetPlaceOf(Panel panel) const {
  const CZR_Rect all = GetClientRect();
  for (const Group& group : GetGroups()) {
    if (group.current != panel) continue;
    const long bottom = group.end == Panel::PanelCount ? all.bottom : group.GetBottom() - SideBarLayout::kBand;
    return CZR_Rect{m_floating ? 0 : 1, group.top + SideBarLayout::kHeader, all.right, bottom};
  }
  return std::nullopt;
}

void CZR_VyrnPropertiesParentView::OnSize(long, long) { m_sideBar.PlaceSections(); }

std::optional<std::size_t> CZR_VyrnPropertiesParentView::FindBand(Point at) const {
  return m_floating ? std::nullopt : SideBarView::FindBand(at);
}

std::optional<Panel> CZR_VyrnPropertiesParentView::FindHeader(Point at) const {
  if (!m_floating) return m_sideBar.GetLayout().FindHeader(long(at.y));
  return at.y < SideBarLayout::kHeader ? m_floating : std::nullopt;
}

std::optional<Panel> CZR_VyrnPropertiesParentView::FindButton(Point at) const {
  const CZR_DoubleRect button = DockButton(GetClientRect().Width(), 0);
  return at.x >= button.left && at.x <= button.right ? FindHeader(at) : std::nullopt;
}

CZR_String CZR_VyrnPropertiesParentView::GetTip(Panel) const {
  return CZR_String(m_floating ? Text::kDock : Text::kFloat);
}

// Only the first click on the button counts: the second one of a double click would hit the section that moved up.
void CZR_VyrnPropertiesParentView::OnClick(const MouseEvent& event) {
  const std::optional<Panel> panel = FindHeader(event.at);
  if (panel && event.clicks == (FindButton(event.at) ? 1 : 2)) m_sideBar.SetFloating(*panel, !m_floating);
}

void CZR_VyrnPropertiesParentView::Paint(CZR_DrawContext& context, const CZR_Rect&) {
  const Theme theme = ZR_GetTheme();
  const CZR_Rect all = GetClientRect();
  for (const Group& group : GetGroups()) {
    const CZR_Rect header{0, group.top, all.right, group.top + SideBarLayout::kHeader};
    context.FillRect(header, theme.recess);
    if (group.top > 0) context.FillRect(CZR_Rect{0, group.top - 1, all.right, group.top}, theme.line);
    if (!group.current) continue;
    const CZR_Rect button = DockButton(all.right, group.top);
    ZR_DrawLabel(context, CZR_String(ZR_GetSection(*group.current).title),
                 CZR_Rect{11, header.top, button.left - 4, header.bottom}, theme.text, true);
    ZR_DrawThemedIcon(context, m_floating ? "prop_dock.svg" : "prop_undock.svg", button,
                      m_hovered == group.current ? 1 : 0.55);
  }
  if (!m_floating) context.FillRect(CZR_Rect{0, 0, 1, all.bottom}, theme.line);
}
