#include "ui/color/ColorPickerModelsPane.h"

#include <algorithm>

#include "ui/Arrows.h"
#include "ui/Theme.h"
#include "ui/color/ColorPickerDialog.h"

namespace {

constexpr CZR_Color kBasicColors[] = {
    {255, 128, 128}, {255, 0, 0},     {128, 0, 0},   {255, 128, 0},   {255, 128, 64},  {255, 255, 128}, {255, 255, 0},
    {128, 255, 0},   {0, 255, 0},     {0, 128, 0},   {0, 128, 255},   {0, 0, 255},     {0, 0, 128},     {128, 0, 255},
    {64, 0, 128},    {255, 128, 255}, {255, 0, 255}, {255, 255, 255}, {238, 238, 238}, {204, 204, 204}, {170, 170, 170},
    {136, 136, 136}, {102, 102, 102}, {68, 68, 68},  {34, 34, 34},    {0, 0, 0}};
constexpr unsigned kMarker = 0x323232, kWhite = 0xFFFFFF;

// Each pixel in the colour that a click on it chooses.
template <class ColorAt>
void FillModel(CZR_DrawContext& context, const CZR_Rect& rect, ColorAt colorAt) {
  CZR_Image image(rect.Width(), rect.Height(), 24);
  for (long y = 0; y < image.GetHeight(); ++y) {
    for (long x = 0; x < image.GetWidth(); ++x) {
      Rgb rgb;
      ZR_HSVToRGB(colorAt(Point{double(x) / double(rect.Width()), double(y) / double(rect.Height())}), rgb);
      std::uint8_t* pixel = image.GetPixelAddress(x, y);
      for (const double channel : {rgb.red, rgb.green, rgb.blue}) *pixel++ = std::uint8_t(channel * 255 + 0.5);
    }
  }
  context.DrawImage(image, rect);
}

Point KeepInside(Point place) { return {std::clamp(place.x, 0.0, 1.0), std::clamp(place.y, 0.0, 1.0)}; }
Hsv MapColor(double hue, Point place) { return {hue, place.x, 1 - place.y}; }
double BarHue(Point place) { return 360 - 360 * place.y; }

}  // namespace

void ColorModelView::OnMouseDown(const MouseEvent& event) {
  m_picker.GetNative().FinishEdit();
  m_isDragging = event.button == 0;
  OnMouseMove(event);
}

void ColorModelView::OnMouseMove(const MouseEvent& event) {
  const CZR_DoubleRect rect = GetClientRect();
  if (m_isDragging) Choose(KeepInside({event.at.x / rect.Width(), event.at.y / rect.Height()}));
}

bool ColorModelView::OnKeyDown(const KeyEvent& event) {
  const std::optional<Point> step = ZR_GetArrowDirection(event.key);
  if (step) Choose(KeepInside(GetChosen() + *step * (event.modifiers & kShift ? 0.1 : 0.01)));
  return step.has_value();
}

Point CZR_ControlColorPickerModelMap::GetChosen() const {
  return {m_picker.GetHsv().saturation, 1 - m_picker.GetHsv().value};
}

void CZR_ControlColorPickerModelMap::Choose(Point place) { m_picker.SetHsv(MapColor(m_picker.GetHsv().hue, place)); }

void CZR_ControlColorPickerModelMap::Paint(CZR_DrawContext& context, const CZR_Rect&) {
  const Hsv& hsv = m_picker.GetHsv();
  const CZR_DoubleRect rect = GetClientRect();
  FillModel(context, GetClientRect(), [&hsv](Point place) { return MapColor(hsv.hue, place); });
  context.SetLineWidth(1);
  for (const auto& [radius, color] : {std::pair{6, kMarker}, {7, kWhite}}) {
    context.AddCircle(rect.Width() * GetChosen().x, rect.Height() * GetChosen().y, radius);
    context.SetColor(color);
    context.Stroke();
  }
}

Point CZR_ControlColorPickerModelBar::GetChosen() const { return {0, 1 - m_picker.GetHsv().hue / 360}; }

void CZR_ControlColorPickerModelBar::Choose(Point place) {
  m_picker.SetHsv({BarHue(place), m_picker.GetHsv().saturation, m_picker.GetHsv().value});
}

void CZR_ControlColorPickerModelBar::Paint(CZR_DrawContext& context, const CZR_Rect&) {
  const CZR_DoubleRect rect = GetClientRect();
  FillModel(context, GetClientRect(), [](Point place) { return Hsv{BarHue(place), 1, 1}; });
  const double y = rect.Height() * GetChosen().y;
  for (const auto& [edge, tip] : {std::pair{0.0, 8.0}, {rect.right, rect.right - 8}}) {
    context.MoveTo(edge, y - 6);
    context.LineTo(tip, y);
    context.LineTo(edge, y + 6);
    context.ClosePath();
  }
  context.SetColor(kMarker);
  context.Fill(true);
  context.SetColor(kWhite);
  context.SetLineWidth(1);
  context.Stroke();
}

void CZR_ColorPickerModelsPane::InitControls() {
  AttachControls({{"uCmp"_code, &m_map}, {"uCbr"_code, &m_bar}});
  ColorBox::Arrange(m_basic, std::ssize(m_basic) / 2);
  for (Code number = 1; number <= m_basic.size(); ++number) {
    const Code code = number < 10 ? "uBc0"_code + number : "uB00"_code + (number / 10 << 8 | number % 10);
    AttachControls({{code, &m_basic[number - 1]}});
    m_basic[number - 1].SetColor(kBasicColors[number - 1]);
  }
}

void CZR_ColorPickerModelsPane::Redraw() {
  m_map.Redraw();
  m_bar.Redraw();
}

bool CZR_ColorPickerModelsPane::OnCommand(Code command) {
  const auto box = std::ranges::find(m_basic, command, &CZR_Control::GetCode);
  if (box != m_basic.end()) m_picker.SetCurrentColor(box->GetColor());
  return box != m_basic.end();
}
