// Paths and their lines as PostScript and PDF programs build them.
#include <cmath>

#include "document/style/VyrnStrokePattern.h"
#include "formats/postscript/PaintedPage.h"
#include "geometry/PageUnits.h"

using Step = PaintedPath::Step;

void PaintedPath::MoveTo(Point to) {
  // A move right after a move replaces it: after moves to (0, 0) and (5, 5), only the second is a
  // node.
  if (!IsEmpty() && m_nodes.back().step == Step::Move) m_nodes.pop_back();
  m_nodes.push_back({to, Step::Move});
  m_start = m_current = to;
}

bool PaintedPath::Continue(Point to) {
  // A line or curve after a close begins a new subpath at the old start point, so that point needs
  // a move node of its own.
  if (!IsEmpty() && m_nodes.back().step == Step::Close) MoveTo(m_start);
  m_current = to;
  return !IsEmpty();
}

void PaintedPath::LineTo(Point to) {
  if (Continue(to)) m_nodes.push_back({to, Step::Line});
}

void PaintedPath::CurveTo(Point control1, Point control2, Point to) {
  if (Continue(to))
    m_nodes.insert(m_nodes.end(), {{control1, Step::Control}, {control2, Step::Control}, {to, Step::Curve}});
}

void PaintedPath::Close() {
  if (IsEmpty() || m_nodes.back().step == Step::Close || m_nodes.back().step == Step::Move) return;
  m_nodes.push_back({m_current = m_start, Step::Close});
}

void PaintedPath::AddRect(const CZR_DoubleRect& rect, const CZR_Matrix& matrix) {
  // Corners are transformed one by one, so under a rotation the shape turns and stays four-sided.
  MoveTo(matrix.TransformPoint({rect.left, rect.top}));
  for (const Point corner : {Point{rect.right, rect.top}, {rect.right, rect.bottom}, {rect.left, rect.bottom}}) {
    LineTo(matrix.TransformPoint(corner));
  }
  Close();
}

void PaintedPath::Append(const PaintedPath& other) {
  m_nodes.insert(m_nodes.end(), other.m_nodes.begin(), other.m_nodes.end());
  m_start = other.m_start;
  m_current = other.m_current;
}

CZR_DoubleRect ZR_GetBox(const PaintedPath& path, const CZR_Matrix& matrix) {
  // The box starts inside out, and stays so for a path without nodes. Control points count too, so
  // it may reach beyond a curve.
  CZR_DoubleRect box{HUGE_VAL, HUGE_VAL, -HUGE_VAL, -HUGE_VAL};
  for (const PaintedPath::Node& node : path.GetNodes()) box.Include(matrix.TransformPoint(node.at));
  return box;
}

void PaintedPage::SetLine(Paint& paint, const LineStyle& style, const CZR_Matrix& toPage) {
  constexpr double kThinnest = 0.25, kShortestDash = 1, kLongest = 1e6;  // units
  // The root of the determinant is a mean scale: factors of 2 and 8 give 4.
  const double scale = std::sqrt(std::abs(toPage.GetDeterminant())) * kUnitsPerPoint;
  const auto toUnits = [&](double length) { return length * scale > 0 ? std::min(length * scale, kLongest) : 0; };
  paint.width = toUnits(style.width) > 0 ? toUnits(style.width) : kThinnest;
  paint.cap = style.cap;
  paint.join = style.join;
  paint.miter = style.miter;
  // An empty list ends here too, so `given` is not 0 below.
  if (std::ranges::none_of(style.dashes, toUnits)) return;  // none has a length: the line is solid
  // An odd number of lengths is taken twice: the second time, dashes and gaps change places.
  const std::size_t given = style.dashes.size();
  CZR_VyrnStrokePattern::Lengths lengths{};
  // Lengths 1 2 3 become 1 2 3 1 2 3, as far as the array has room; unused places stay 0.
  for (std::size_t i = 0; i < std::min(given % 2 ? 2 * given : given, lengths.size()); ++i) {
    lengths[i] = std::max(toUnits(style.dashes[i % given]), kShortestDash);
  }
  // Lines with equal lengths share one pattern object.
  DashPtr& shared = m_dashes[lengths];
  if (!shared) shared = std::make_shared<CZR_VyrnStrokePattern>(lengths, true);
  paint.dashes = shared;
}
