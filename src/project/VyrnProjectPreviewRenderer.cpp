#include "project/VyrnProjectPreviewRenderer.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/TreeDrawing.h"
#include "draw/Image.h"
#include "geometry/PageUnits.h"

namespace {

constexpr double kInch = 48;                 // pixels
constexpr double kLongestSide = 24 * kInch;  // larger mats are drawn smaller
constexpr DrawColor kCream{0xDBF8FF}, kLight{0xEADAC3}, kMedium{0xC5A272}, kWhite{0xFFFFFF}, kBlack{0};

}  // namespace

void CZR_VyrnProjectPreviewRenderer::Render(const CZR_VyrnDocument& document) {
  const DocumentMat& mat = document.GetMat();
  const Point size = mat.GetOrientedMatSize();
  m_columns = long(size.x);
  m_rows = long(size.y);
  m_width = double(m_columns) * kInch;
  m_height = double(m_rows) * kInch;
  const double scale = std::min(1.0, kLongestSide / std::max(m_width, m_height));
  m_context.CreateSurface(std::max(1L, long(m_width * scale)), std::max(1L, long(m_height * scale)), SurfaceKind::Argb);
  m_context.Scale(scale, scale);
  DrawFrame();
  DrawGrid();
  DrawUsableArea(mat.GetUsableArea().left, mat.GetUsableArea().top);
  DrawTicks();
  DrawMarks(mat.GetOrientation() != DocumentMat::Horizontal);
}

void CZR_VyrnProjectPreviewRenderer::DrawPage(const CZR_VyrnPage& page) {
  constexpr double kScale = kInch / kUnitsPerInch;
  m_context.Save();
  m_context.Scale(kScale, kScale);
  m_context.SetScale(kScale);
  ZR_DrawTree(page.GetRoot(), m_context, DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::Members);
  m_context.SetScale(1);
  m_context.Restore();
}

std::optional<Bytes> CZR_VyrnProjectPreviewRenderer::EncodePng(long width, long height) const {
  return m_context.CreateScaledImage(width, height).EncodePng();
}

void CZR_VyrnProjectPreviewRenderer::Line(double x1, double y1, double x2, double y2) {
  m_context.MoveTo(x1, y1);
  m_context.LineTo(x2, y2);
  m_context.Stroke();
}

// Each colour covers the one before it. Only the corners of the first two remain.
void CZR_VyrnProjectPreviewRenderer::DrawFrame() {
  m_context.FillAll(kCream);
  m_context.FillRoundRect({-1, -1, m_width + 1, m_height + 1}, kBlack, 10);
  m_context.FillRoundRect({0, 0, m_width, m_height}, kLight, 10);
  m_context.FillRoundRect({0, 0, m_width, m_height}, kWhite, 8);
}

void CZR_VyrnProjectPreviewRenderer::DrawGrid() {
  const auto upright = [this](long inch) { Line(inch * kInch + 0.5, 0, inch * kInch + 0.5, m_height); };
  const auto level = [this](long inch) { Line(0, inch * kInch + 0.5, m_width, inch * kInch + 0.5); };
  m_context.SetLineWidth(1);
  m_context.SetColor(kLight);
  for (long i = 0; i <= m_columns; ++i) upright(i);
  for (long i = 0; i <= m_rows; ++i) level(i);
  m_context.SetColor(kMedium);  // the halves
  for (long i = 0; i <= 2; ++i) {
    upright(i * (m_columns / 2));
    level(i * (m_rows / 2));
  }
}

void CZR_VyrnProjectPreviewRenderer::DrawUsableArea(double left, double top) {
  const double x = std::trunc(left * kInch), y = std::trunc(top * kInch);
  m_context.SetDash(std::array{2., 2.});
  m_context.AddRectangle({x, y, m_width - x, m_height - y});
  m_context.Stroke();
  m_context.SetDash({});
}

// Draws a ruler's ticks along the top and the left, one for each quarter of an inch.
void CZR_VyrnProjectPreviewRenderer::DrawTicks() {
  constexpr double kStart = 1, kEnd = 7;
  const auto begin = [this](long quarter) {
    const bool isInch = quarter % 4 == 0;
    m_context.SetColor(isInch ? kMedium : kLight);
    m_context.SetLineWidth(isInch ? 2 : 1);
    return double(quarter) * kInch / 4;
  };
  for (long i = 1; i < 4 * m_columns; ++i) {
    const double x = begin(i);
    Line(x, kStart, x, kEnd);
  }
  for (long i = 1; i < 4 * m_rows; ++i) {
    const double y = begin(i);
    Line(kStart, y, kEnd, y);
  }
}

// Marks where the mat goes into the cutter, and the corner from which it cuts. The arrow's tip lies beyond the edge, so
// that only its foot is seen, as in all projects so far.
void CZR_VyrnProjectPreviewRenderer::DrawMarks(bool isVertical) {
  const auto triangle = [this](Point a, Point b, Point c) {
    m_context.MoveTo(a.x, a.y);
    m_context.LineTo(b.x, b.y);
    m_context.LineTo(c.x, c.y);
    m_context.ClosePath();
    m_context.Fill();
  };
  const double x = std::trunc(m_width / 2), y = std::trunc(m_height / 2);
  m_context.SetColor(kMedium);
  if (isVertical) {
    triangle({x - 24, 4}, {x, -12}, {x + 24, 4});
    triangle({0, m_height}, {24, m_height}, {0, m_height - 24});
  } else {
    triangle({8, y + 24}, {-8, y}, {8, y - 24});
    triangle({m_width, m_height}, {m_width - 24, m_height}, {m_width, m_height - 24});
  }
}
