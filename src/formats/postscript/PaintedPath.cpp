// Paths as PostScript and PDF build them.
#include <cmath>

#include "formats/postscript/PaintedPage.h"

using Step = PaintedPath::Step;

void PaintedPath::MoveTo(Point to) {
  if (!IsEmpty() && m_nodes.back().step == Step::Move) m_nodes.pop_back();
  m_nodes.push_back({m_start = m_current = to, Step::Move});
}

bool PaintedPath::Continue(Point to) {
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
  CZR_DoubleRect box{HUGE_VAL, HUGE_VAL, -HUGE_VAL, -HUGE_VAL};
  for (const PaintedPath::Node& node : path.GetNodes()) box.Include(matrix.TransformPoint(node.at));
  return box;
}
