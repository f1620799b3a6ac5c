#include "canvas/render/Rulers.h"

#include "canvas/MatGeometry.h"
#include "canvas/render/Lines.h"
#include "document/picking/VyrnSnapGuides.h"
#include "draw/DrawContext.h"
#include "geometry/PageUnits.h"
#include "ui/Peer.h"
#include "ui/Theme.h"

namespace {

constexpr double kSize = MatGeometry::kRulerSize;
constexpr long kTextSize = 8;
constexpr double kDigit = 0.57 * kTextSize, kGap = 12;     // a digit's width, and what parts two numbers
constexpr unsigned kBand = 0x888888, kPointer = 0x0000FF;  // 0xBBGGRR

struct Colors {
  DrawColor paper = 0xFFFFFF, ink = 0x000000;

  static Colors OfDesktop() {
    const Theme theme = ZR_GetTheme();
    return ZR_IsDarkDesktop() ? Colors{theme.window, theme.faintText} : Colors();
  }
};

// The upright ruler is the level one with x and y swapped; its numbers are read from the right.
class Ruler {
 public:
  Ruler(CZR_DrawContext& context, const RulerScene& scene, bool isUpright)
      : m_context(context),
        m_scene(scene),
        m_isUpright(isUpright),
        m_length(Along(scene.view)),
        m_zero(Along(scene.origin)),
        m_inch(kUnitsPerInch * scene.zoom) {}

  void Draw() {
    Fill(0, m_length, m_colors.paper, 1);
    if (m_scene.dragged) {
      const CZR_DoubleRect& box = *m_scene.dragged;
      Fill(Place({box.left, box.top}), Place({box.right, box.bottom}), kBand, 0.5);
    }
    DrawScale();
    DrawGuides();
    if (m_scene.pointer) DrawMark(std::max(kSize, Along(*m_scene.pointer)), kPointer);
  }

 private:
  double Along(Point point) const { return m_isUpright ? point.y : point.x; }
  double Place(Point inches) const { return m_zero + Along(inches) * m_inch; }

  void Fill(double from, double to, const DrawColor& color, double alpha) {
    from = std::max(from, 0.0);
    to = std::min(to, m_length);
    if (!(from < to)) return;
    const CZR_DoubleRect strip = m_isUpright ? CZR_DoubleRect{0, from, kSize, to} : CZR_DoubleRect{from, 0, to, kSize};
    m_context.FillRectBlend(strip, color, alpha);
  }

  // Across the ruler, sharp on the screen.
  void AddLine(double at, double from, double to) {
    at = std::floor(at) + 0.5;
    m_context.MoveTo(m_isUpright ? from : at, m_isUpright ? at : from);
    m_context.LineTo(m_isUpright ? to : at, m_isUpright ? at : to);
  }

  void DrawScale() {
    const bool isInch = m_scene.unit == Unit::Inch;
    const double unit = isInch ? m_inch : m_inch / 2.54;
    const double end = Place(m_scene.mat) + 0.5;
    const double ticks = ZR_TicksPerInch(m_scene.unit, m_scene.zoom);
    const long perUnit = std::lround(isInch ? ticks : ticks / 2.54);  // ticks in an inch or a centimetre
    const long perNumber = m_scene.unit == Unit::Millimetre ? 10 : 1;
    const long last = std::lround((end - m_zero) / unit) * perNumber;
    const long every = ZR_LabelStep(unit, WidthOf(last) + kGap);

    m_context.SetColor(m_colors.ink);
    m_context.SetLineWidth(1);
    const bool showsParts = unit / double(perUnit) >= 3;  // points: closer ticks would be a grey surface
    ZR_ForEachStep(m_zero, unit / double(perUnit), end, 0, m_length, [&](long i, double at) {
      const bool isWhole = i % perUnit == 0;
      if (showsParts || (isWhole && i / perUnit % every == 0)) AddLine(at, kSize * (isWhole ? 0.5 : 0.75), kSize);
    });
    m_context.Stroke();

    m_context.SelectFont({.size = kTextSize});
    ZR_ForEachStep(m_zero, unit, end, 0, m_length, [&](long i, double at) {
      if (i % every == 0) DrawNumber(i * perNumber, at);
    });
  }

  static double WidthOf(long number) { return kDigit * double(std::to_string(number).size()); }

  // Whole or not at all: "040" is no part of 1040.
  void DrawNumber(long number, double at) {
    constexpr double kBaseline = kSize / 2 - 2;
    const double half = WidthOf(number) / 2;
    if (at - half < kSize || at + half > m_length) return;
    m_context.Save();
    m_context.Translate(m_isUpright ? kBaseline : at, m_isUpright ? at : kBaseline);
    if (m_isUpright) m_context.Rotate(-90);
    m_context.DrawTextAligned(std::to_string(number), {-50, -kBaseline, 50, 0}, TextAlign::Center);
    m_context.Restore();
  }

  void DrawGuides() {
    if (!m_scene.guides) return;
    const auto direction = m_isUpright ? CZR_VyrnGuideline::Horizontal : CZR_VyrnGuideline::Vertical;
    for (const auto& guide : m_scene.guides->GetGuides(direction))
      if (guide->visible) DrawMark(Place(guide->at), guide->color);
  }

  void DrawMark(double at, const DrawColor& color) {
    if (!(at >= 0 && at <= m_length)) return;
    m_context.SetColor(color);
    m_context.SetLineWidth(1);
    m_context.SetDashStyle(1);
    AddLine(at, 0, kSize);
    m_context.Stroke();
    m_context.SetDashStyle(0);
  }

  CZR_DrawContext& m_context;
  const RulerScene& m_scene;
  const bool m_isUpright;
  const Colors m_colors = Colors::OfDesktop();
  const double m_length, m_zero, m_inch;
};

}  // namespace

void ZR_DrawRulers(CZR_DrawContext& context, const RulerScene& scene) {
  const Colors colors = Colors::OfDesktop();
  context.Save();
  Ruler(context, scene, false).Draw();
  Ruler(context, scene, true).Draw();
  context.FillRect({0, 0, kSize, kSize}, colors.paper);  // ticks run into the corner when the view is scrolled
  context.SetColor(colors.ink);
  context.SetLineWidth(1);
  context.MoveTo(0, kSize - 0.5);
  context.LineTo(scene.view.x, kSize - 0.5);
  context.MoveTo(kSize - 0.5, 0);
  context.LineTo(kSize - 0.5, scene.view.y);
  context.Stroke();
  context.Restore();
}
