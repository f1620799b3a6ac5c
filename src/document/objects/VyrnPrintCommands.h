// One outline for a printer that draws outlines by itself, in its dots.
#pragma once

#include <cstdint>
#include <vector>

#include "core/color/Color.h"
#include "geometry/Point.h"

class CZR_VyrnPrintCommands {
 public:
  enum class Kind : std::uint8_t { Move = 1, Line = 2, Curve = 4 };  // a curve is three points of that kind

  CZR_VyrnPrintCommands(std::size_t points, const CZR_Color& color, bool filled) : m_color(color), m_filled(filled) {
    m_kinds.reserve(points);
    m_points.reserve(points);
  }
  void MoveTo(Point to) { Add(Kind::Move, to); }
  void LineTo(Point to) { Add(Kind::Line, to); }
  void CurveTo(Point control1, Point control2, Point to) {
    for (const Point point : {control1, control2, to}) Add(Kind::Curve, point);
  }

  const std::vector<Kind>& GetKinds() const { return m_kinds; }  // one for each point
  const std::vector<Point>& GetPoints() const { return m_points; }
  const CZR_Color& GetColor() const { return m_color; }
  bool IsFilled() const { return m_filled; }  // false: it is stroked

 private:
  void Add(Kind kind, Point point) {
    m_kinds.push_back(kind);
    m_points.push_back(point);
  }

  std::vector<Kind> m_kinds;
  std::vector<Point> m_points;
  CZR_Color m_color;
  bool m_filled;
};
