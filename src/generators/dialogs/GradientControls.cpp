#include "generators/dialogs/GradientControls.h"

#include "ui/Theme.h"

namespace {
constexpr long kMarker = 4;  // half the width of a stop's marker, and the track's margin
constexpr double kLeastDrag = 3;
constexpr long kRow = 32;

void DrawFramed(CZR_DrawContext& context, const CZR_VyrnGradient& gradient, const CZR_Rect& rect) {
  context.FillRect(rect, 0xFFFFFF);
  gradient.Draw(context, rect, true);
  context.SetLineWidth(1);
  context.StrokeRect(ZR_Inset(rect, 0.5), ZR_GetTheme().faintText);
}
}  // namespace

void CZR_VyrnControlFillGradient::Paint(CZR_DrawContext& context, const CZR_Rect&) {
  CZR_VyrnGradient shown = m_gradient;
  if (m_bShowLinear) shown.m_nType = CZR_VyrnGradient::kLinear;
  const CZR_Rect all = GetClientRect();
  const long margin = m_bShowLinear ? kMarker : 0;  // over the slider's track
  DrawFramed(context, shown, {margin, 0, all.right - margin, all.bottom});
}

CZR_VyrnGradientStop* CZR_VyrnControlFillGradientSlider::GetSelectedStop() const {
  return m_selected ? &m_gradient.GetStops()[*m_selected] : nullptr;
}

void CZR_VyrnControlFillGradientSlider::Reverse() {
  m_gradient.Reverse();
  if (m_selected) m_selected = m_gradient.GetStops().size() - 1 - *m_selected;
}

double CZR_VyrnControlFillGradientSlider::GetMarkerX(const CZR_VyrnGradientStop& stop) const {
  return std::trunc(kMarker + double(stop.m_fOffset) * double(GetClientRect().Width() - 2 * kMarker));
}

float CZR_VyrnControlFillGradientSlider::GetOffsetAt(double x) const {
  return float(std::clamp((x - kMarker) / double(GetClientRect().Width() - 2 * kMarker), 0.0, 1.0));
}

void CZR_VyrnControlFillGradientSlider::Paint(CZR_DrawContext& context, const CZR_Rect&) {
  const auto height = double(GetClientRect().Height());
  context.SetLineWidth(1);
  for (const CZR_VyrnGradientStop& stop : m_gradient.GetStops()) {
    const bool isSelected = &stop == GetSelectedStop();
    if (isSelected && m_bOutside) continue;  // dragged out of the strip, it is removed when the button is released
    const double x = GetMarkerX(stop);
    context.MoveTo(x, 0);
    context.LineTo(x + kMarker, height - 5.5);
    context.LineTo(x - kMarker, height - 5.5);
    context.ClosePath();
    context.SetColor(stop.m_color);
    context.Fill(true);
    context.SetColor(0x888888);
    context.Stroke();
    if (isSelected) context.FillRect({x - kMarker, height - 3, x + kMarker, height}, ZR_GetTheme().text);
  }
}

void CZR_VyrnControlFillGradientSlider::OnMouseDown(const MouseEvent& event) {
  const std::vector<CZR_VyrnGradientStop>& stops = m_gradient.GetStops();
  const auto hit =
      std::ranges::find_if(stops, [&](const auto& stop) { return std::abs(GetMarkerX(stop) - event.at.x) <= kMarker; });
  if (hit != stops.end()) m_pressedAt = event.at.x;
  m_selected = hit != stops.end() ? std::size_t(hit - stops.begin()) : m_gradient.InsertStopAt(GetOffsetAt(event.at.x));
  TellDialog();
}

void CZR_VyrnControlFillGradientSlider::OnMouseMove(const MouseEvent& event) {
  if (!m_pressedAt) return;
  m_bOutside = event.at.y > double(GetClientRect().Height());
  m_bDragging |= std::abs(event.at.x - *m_pressedAt) >= kLeastDrag;
  if (m_bDragging) GetSelectedStop()->m_fOffset = GetOffsetAt(event.at.x);
  TellDialog();
}

// While it is dragged, the selected stop may have passed others.
void CZR_VyrnControlFillGradientSlider::SortStops() {
  const CZR_VyrnGradientStop selected = *GetSelectedStop();
  std::vector<CZR_VyrnGradientStop>& stops = m_gradient.GetStops();
  std::ranges::stable_sort(stops, {}, &CZR_VyrnGradientStop::m_fOffset);
  m_selected = std::ranges::find(stops, selected) - stops.begin();
}

void CZR_VyrnControlFillGradientSlider::OnMouseUp(const MouseEvent&) {
  if (!m_pressedAt) return;
  if (m_bOutside) m_selected = m_gradient.RemoveStop(*m_selected);
  SortStops();
  m_pressedAt.reset();
  m_bDragging = m_bOutside = false;
  TellDialog();
}

void CZR_VyrnControlFillGradientSlider::Step(long way, bool movesStop) {
  CZR_VyrnGradientStop* const stop = GetSelectedStop();
  if (stop && movesStop) {
    stop->m_fOffset = std::clamp((std::round(stop->m_fOffset * 100) + float(way)) / 100, 0.0f, 1.0f);
    return SortStops();
  }
  m_selected = stop ? std::clamp(long(*m_selected) + way, 0L, std::ssize(m_gradient.GetStops()) - 1) : 0;
}

// The new stop lies halfway to the next one; beside the last stop, halfway to the one before it.
void CZR_VyrnControlFillGradientSlider::AddBesideSelected() {
  const std::vector<CZR_VyrnGradientStop>& stops = m_gradient.GetStops();
  const std::size_t next = std::min(m_selected.value_or(0) + 1, stops.size() - 1);
  m_selected = m_gradient.InsertStopAt(next > 0 ? (stops[next - 1].m_fOffset + stops[next].m_fOffset) / 2 : 0.5f);
}

bool CZR_VyrnControlFillGradientSlider::OnKeyDown(const KeyEvent& event) {
  if (m_pressedAt || m_gradient.GetStops().empty()) return false;
  if (event.key == Key::Left || event.key == Key::Right)
    Step(event.key == Key::Left ? -1 : 1, event.modifiers & kShift);
  else if (event.key == Key::Space)
    AddBesideSelected();
  else if (event.key == Key::Delete && m_selected)
    m_selected = m_gradient.RemoveStop(*m_selected);
  else
    return false;
  TellDialog();
  return true;
}

void CZR_VyrnControlGradientPresets::SetSelection(std::optional<std::size_t> index) {
  m_selected = index;
  SetContentSize(0, kRow * CountCells());
  Redraw();
}

CZR_Rect CZR_VyrnControlGradientPresets::GetCell(long index) const {
  return {0, index * kRow, GetClientRect().Width(), (index + 1) * kRow};
}

void CZR_VyrnControlGradientPresets::PaintCells(CZR_DrawContext& context, const CZR_Rect& dirty) {
  const Theme theme = ZR_GetTheme();
  context.FillRect(dirty, theme.base);
  const long width = GetClientRect().Width();
  for (long i = dirty.top / kRow; i < CountCells() && i * kRow < dirty.bottom; ++i) {
    const CZR_VyrnGradient& gradient = m_presets.GetAll()[std::size_t(i)].gradient;
    const long top = i * kRow, bottom = top + kRow;
    if (m_selected == std::size_t(i)) context.FillRect(GetCell(i), theme.selection);
    context.FillRect(CZR_Rect{0, bottom - 1, width, bottom}, theme.line);
    DrawFramed(context, gradient, {4, top + 4, 28, bottom - 4});
    ZR_DrawLabel(context, gradient.m_strName, CZR_Rect{40, top, width - 4, bottom}, theme.text);
  }
}

void CZR_VyrnControlGradientPresets::OnMouseDown(const MouseEvent& event) {
  const auto row = std::size_t(std::max(event.at.y, 0.0) / kRow);
  if (row >= m_presets.GetAll().size()) return;
  SetSelection(row);
  TellDialog();
}
