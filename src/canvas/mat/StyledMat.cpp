#include "canvas/mat/StyledMat.h"

#include <algorithm>
#include <cmath>

#include "canvas/mat/MatMarks.h"
#include "canvas/render/Lines.h"
#include "draw/DrawContext.h"
#include "geometry/Boxes.h"

MatParts::MatParts(const MatGeometry& geometry)
    : mat(geometry.GetMatRect()),
      zoom(geometry.GetZoom()),
      inch(geometry.GetPointsPerInch()),
      outer(static_cast<double>(geometry.GetOuterFrame())),
      inner(static_cast<double>(geometry.GetInnerFrame())) {
  const double frame = outer + inner;
  cutting = {mat.left + frame, mat.top + frame, mat.right - frame, mat.bottom - frame};
}

namespace {

constexpr double kClosestLines = 3;  // points; closer ones would be a grey surface
constexpr long kSmallestText = 5;    // points; smaller ones cannot be read
constexpr double kCapital = 0.73;    // height of digits, as a part of the font's size

class Mat {
 public:
  Mat(CZR_DrawContext& context, const MatScene& scene, const CZR_DoubleRect& part)
      : m_context(context), m_scene(scene), m_style(scene.style), m_visible(part), m_at(scene.geometry) {}

  void Draw() {
    m_context.FillAll(m_style.background);
    const bool isDecorated = m_scene.IsDecorated();
    if (isDecorated) {
      m_context.FillRoundRect(ZR_Inset(m_at.mat, -1), 0, m_style.cornerRadius + 1);  // seen as a thin black edge
      m_context.FillRoundRect(m_at.mat, m_style.mat, m_style.cornerRadius);
    }
    m_context.FillRect(m_at.cutting, m_style.area);
    if (isDecorated) DrawNames();
    DrawGrid();
    if (m_scene.circles) DrawCircles();
    DrawUsableArea();
    if (isDecorated) {
      DrawTicks();
      DrawNumbers();
    }
    ZR_DrawMatMarks(m_context, m_scene, m_at);
    if (m_style.showsMaterial) DrawMaterial();
  }

 private:
  bool SelectFont(double size) {
    if (static_cast<long>(size) < kSmallestText) return false;
    m_context.SelectFont({.size = static_cast<long>(size)});
    return true;
  }

  void DrawNames() {
    if (m_style.name.empty() || !SelectFont(18 * m_at.zoom)) return;
    const double indent = 10 * m_at.zoom, height = 18 * m_at.zoom * kCapital;
    const auto [x, y] = m_style.labelInset * m_at.zoom;
    const CZR_DoubleRect& mat = m_at.mat;
    m_context.SetColor(m_style.label);
    for (const double baseline : {mat.top + y + indent + height, mat.bottom - y - indent}) {
      const CZR_DoubleRect line{mat.left + x + indent, baseline - height, mat.right - x - indent, baseline};
      if (!line.Overlaps(ZR_Inset(m_visible, -height))) continue;
      m_context.DrawTextAligned(m_style.name, line, TextAlign::Left);
      m_context.DrawTextAligned(m_style.name, line, TextAlign::Right);
    }
  }

  void DrawGrid() {
    const double step = m_scene.gridStep * m_at.inch;
    if (!(step > 0)) return;
    const long parts = m_scene.gridParts;
    if (parts > 1) DrawLines(step / static_cast<double>(parts), parts, m_style.gridMinor);
    DrawLines(step, 0, m_style.gridMajor);
    const CZR_DoubleRect& area = m_at.cutting;
    m_context.StrokeRect({std::floor(area.left) + 0.5, std::floor(area.top) + 0.5, std::floor(area.right) + 0.5,
                          std::floor(area.bottom) + 0.5},
                         m_style.gridMajor);
  }

  // Draws lines in both directions across the cutting area, without each `skipped`th one.
  void DrawLines(double step, long skipped, std::uint32_t color) {
    if (step < kClosestLines) return;
    const CZR_DoubleRect& area = m_at.cutting;
    const auto isLeftOut = [skipped](long i) { return i == 0 || (skipped > 0 && i % skipped == 0); };
    m_context.SetLineWidth(1);
    m_context.SetColor(color);
    ZR_ForEachStep(area.left, step, area.right, m_visible.left, m_visible.right, [&](long i, double x) {
      if (!isLeftOut(i)) AddLine({x, area.top}, {x, area.bottom});
    });
    ZR_ForEachStep(area.top, step, area.bottom, m_visible.top, m_visible.bottom, [&](long i, double y) {
      if (!isLeftOut(i)) AddLine({area.left, y}, {area.right, y});
    });
    m_context.Stroke();
  }

  // Upright or level, sharp on the screen.
  void AddLine(Point from, Point to) {
    const double x = from.x == to.x ? 0.5 : 0, y = from.y == to.y ? 0.5 : 0;
    m_context.MoveTo(std::floor(from.x) + x, std::floor(from.y) + y);
    m_context.LineTo(std::floor(to.x) + x, std::floor(to.y) + y);
  }

  void DrawCircles() {
    const auto [width, height] = m_scene.geometry.GetWholeSize();
    const long most = std::min(width, height) < 4 ? 2 : std::min(width, height) / 2 * 2;  // half inches
    m_context.SetLineWidth(1);
    for (long halves = 2; halves <= most; ++halves) {
      const bool isWhole = halves % 2 == 0;
      if (isWhole)
        m_context.SetColor(m_style.gridMajor);
      else
        m_context.SetColorAlpha(m_style.gridMinor, 0.7);
      m_context.AddCircle(m_at.cutting.Center().x, m_at.cutting.Center().y,
                          static_cast<double>(halves) / 2 * m_at.inch);
      m_context.Stroke();
    }
  }

  void DrawUsableArea() {
    CZR_DoubleRect area = m_scene.usableArea;
    if (m_scene.orientation == DocumentMat::Vertical) area = {area.top, area.left, area.bottom, area.right};
    const Point from = Point{m_at.cutting.left, m_at.cutting.top};
    m_context.SetColor(m_style.gridMajor);
    ZR_DrawDashedRect(m_context,
                      {from.x + area.left * m_at.inch, from.y + area.top * m_at.inch, from.x + area.right * m_at.inch,
                       from.y + area.bottom * m_at.inch},
                      m_visible);
  }

  // Along the outer edges of the inner frame.
  void DrawTicks() {
    const double step = m_at.inch / ZR_TicksPerInch(m_scene.unit, m_at.zoom);
    if (step < kClosestLines) return;
    const CZR_DoubleRect& area = m_at.cutting;
    const double length = std::floor(6 * m_at.zoom), edge = m_at.inner;
    m_context.SetLineWidth(1);
    m_context.SetColor(m_style.ticks);
    ZR_ForEachStep(area.left, step, area.right, m_visible.left, m_visible.right, [&](long i, double x) {
      if (i == 0) return;
      AddLine({x, area.top - edge + 1}, {x, area.top - edge + 1 + length});
      AddLine({x, area.bottom + edge - 1 - length}, {x, area.bottom + edge - 1});
    });
    ZR_ForEachStep(area.top, step, area.bottom, m_visible.top, m_visible.bottom, [&](long i, double y) {
      if (i == 0) return;
      AddLine({area.left - edge + 1, y}, {area.left - edge + 1 + length, y});
      AddLine({area.right + edge - 1 - length, y}, {area.right + edge - 1, y});
    });
    m_context.Stroke();
  }

  void DrawNumbers() {
    const double size =
        std::max(10 * m_at.zoom, std::min(7.0, 14 * m_at.zoom));  // legible even when the whole mat is shown
    if (!SelectFont(size)) return;
    const CZR_DoubleRect& area = m_at.cutting;
    const double step = m_scene.unit == Unit::Inch ? m_at.inch : m_at.inch / 2.54;
    const long perStep = m_scene.unit == Unit::Millimetre ? 10 : 1;
    // A digit is 0.57 of the font's size wide; the rest is the gap to the next number. Numbers of one or two digits
    // stand further apart than they need, or they would look crowded, above all along the sides.
    const auto digits = double(std::to_string(std::lround(area.Width() / step) * perStep).size());
    const long every = ZR_LabelStep(step, std::max(2.5, 0.57 * digits + 0.8) * size);
    const double gap = m_at.inner + 2 * m_at.zoom, height = size * kCapital;
    const auto draw = [&](long i, double x, double y, TextAlign align) {
      if (i == 0 || i % every != 0) return;
      // 100 points have room for any number.
      const double left = align == TextAlign::Left ? x : x - 100, right = align == TextAlign::Right ? x : x + 100;
      m_context.DrawTextAligned(std::to_string(i * perStep), {left, y - height, right, y}, align);
    };
    m_context.SetColor(m_style.numbers);
    // Numbers of lines beside the visible part reach into it. The mat's last edges have none: those of the lower and
    // the right one would meet at the corner.
    ZR_ForEachStep(area.left, step, area.right - step / 2, m_visible.left - 3 * size, m_visible.right + 3 * size,
                   [&](long i, double x) {
                     draw(i, x, area.top - gap, TextAlign::Center);
                     draw(i, x, area.bottom + gap + height, TextAlign::Center);
                   });
    ZR_ForEachStep(area.top, step, area.bottom - step / 2, m_visible.top - size, m_visible.bottom + size,
                   [&](long i, double y) {
                     draw(i, area.left - gap, y + height / 2, TextAlign::Right);
                     draw(i, area.right + gap, y + height / 2, TextAlign::Left);
                   });
  }

  void DrawMaterial() {
    const CZR_DoubleRect& area = m_at.cutting;
    const Point size = m_scene.materialSize * m_at.inch;
    const CZR_DoubleRect material =
        m_scene.orientation == DocumentMat::Vertical
            ? CZR_DoubleRect{area.left, area.top, area.left + size.y, area.top + size.x}
            : CZR_DoubleRect{area.left, area.bottom - size.y, area.left + size.x, area.bottom};
    m_context.AddRectangle(area);
    m_context.AddRectangle(material);
    m_context.SetColorAlpha(ZR_PackRgb(102, 102, 102), 0.5);
    m_context.Fill();
    m_context.StrokeRect(material, 0);
  }

  CZR_DrawContext& m_context;
  const MatScene& m_scene;
  const CZR_VyrnMatStyle& m_style;
  const CZR_DoubleRect m_visible;
  const MatParts m_at;
};

}  // namespace

void ZR_DrawStyledMat(CZR_DrawContext& context, const MatScene& scene, const CZR_DoubleRect& part) {
  context.Save();
  Mat(context, scene, part).Draw();
  context.Restore();
  if (!scene.printArea) return;
  context.Save();
  context.Translate(scene.geometry.GetMatOrigin().x, scene.geometry.GetMatOrigin().y);
  context.Scale(scene.geometry.GetZoom(), scene.geometry.GetZoom());
  scene.printArea->Draw(context);
  context.Restore();
}
