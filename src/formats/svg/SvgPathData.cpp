#include "formats/svg/SvgPathData.h"

#include "geometry/Arc.h"
#include "geometry/Lines.h"

namespace zrsvgparser {

namespace {

constexpr double kFarthest = 1e7;  // units
constexpr CZR_DoubleRect kReach{-kFarthest, -kFarthest, kFarthest, kFarthest};

// Draws the outline. Points are given in user units.
class Pen {
 public:
  Pen(const CZR_Matrix& matrix, CZR_VyrnPathList& outline) : m_matrix(matrix), m_outline(outline) {}

  Point GetPosition() const { return m_position; }
  std::size_t GetPointCount() const { return m_points; }

  void MoveTo(Point to) {
    End();
    m_start = m_position = to;
    m_isAtStart = true;
  }
  void LineTo(Point to) {
    Add(to, PointKind::Anchor);
    m_position = to;
  }
  void CurveTo(const CZR_CubicBezier& curve) {
    Add(curve.control1, PointKind::Control);
    Add(curve.control2, PointKind::Control);
    LineTo(curve.end);
  }
  void Close() {
    if (m_path) {
      m_path->Close();
    } else if (m_isAtStart) {  // a dot, where lines have round ends
      LineTo(m_start);
    }
    MoveTo(m_start);
    m_isAtStart = false;
  }
  bool Finish() {
    End();
    return m_isWithinReach;
  }

 private:
  void Add(Point at, PointKind kind) {
    if (!m_path) {
      m_path = std::make_unique<CZR_VyrnPath>();
      Add(m_start, PointKind::Anchor);
    }
    const Point seen = m_matrix.TransformPoint(at);
    m_isWithinReach &= kReach.Contains(seen);
    m_path->AddPoint(seen, kind);
    ++m_points;
  }

  void End() {
    if (!m_path) return;
    const bool mayClose = !m_path->IsClosed() && m_path->GetPointCount() > 2;
    if (mayClose && m_path->CloseIfEndsMeet()) m_path->GetLastPoint()->PlaceOn(*m_path->GetFirstPoint());
    m_path->RecomputeBounds();
    if (m_path->GetPointCount() > 1) m_outline.AddPath(std::move(m_path));
    m_path.reset();
  }

  const CZR_Matrix& m_matrix;
  CZR_VyrnPathList& m_outline;
  std::unique_ptr<CZR_VyrnPath> m_path;  // null: no segment since the last move
  Point m_start{}, m_position{};
  std::size_t m_points = 0;
  bool m_isWithinReach = true, m_isAtStart = false;
};

class PathDataReader {
 public:
  PathDataReader(std::string_view text, Pen& pen) : m_scanner(text), m_pen(pen) {}

  // A command is repeated for as long as numbers follow. `command`: the first one, for lists of points that name none.
  void Read(char command, std::size_t mostPoints) {
    while (m_pen.GetPointCount() <= mostPoints) {
      if (const char letter = m_scanner.Letter()) command = letter;
      const bool isRelative = command >= 'a';  // a small letter
      m_origin = isRelative ? m_pen.GetPosition() : Point{};
      const char kind = char(command | 0x20);  // the small letter
      if (!ReadSegment(kind)) return;
      m_last = kind;
      if (kind == 'm') command += 'l' - 'm';  // further points after a move are lines
      if (kind == 'z') command = 0;
    }
  }

 private:
  bool ReadSegment(char kind) {
    Point to = m_pen.GetPosition();
    switch (kind) {
      case 'm':
        if (!Read(to)) return false;
        m_pen.MoveTo(to);
        return true;
      case 'l':
        return Read(to) && Line(to);
      case 'h':
        return Read(to.x, m_origin.x) && Line(to);
      case 'v':
        return Read(to.y, m_origin.y) && Line(to);
      case 'a':
        return ReadArc();
      case 'z':
        m_pen.Close();
        return true;
      default:
        return ReadCurve(kind);
    }
  }

  // A curve of the smooth kinds begins as the last curve has ended.
  bool ReadCurve(char kind) {
    const Point from = m_pen.GetPosition();
    const auto mirrored = [&](char a, char b) { return m_last == a || m_last == b ? from * 2 - m_control : from; };
    Point first, to = from;
    switch (kind) {
      case 'c':
        return Read(first) && Read(m_control) && Read(to) && Curve({from, first, m_control, to});
      case 's':
        first = mirrored('c', 's');
        return Read(m_control) && Read(to) && Curve({from, first, m_control, to});
      case 'q':
        return Read(m_control) && Read(to) && Curve(CZR_CubicBezier::FromQuadratic(from, m_control, to));
      case 't':
        m_control = mirrored('q', 't');
        return Read(to) && Curve(CZR_CubicBezier::FromQuadratic(from, m_control, to));
      default:
        return false;
    }
  }

  bool ReadArc() {
    ArcBetween arc{.from = m_pen.GetPosition()};
    if (!Read(arc.radii.x) || !Read(arc.radii.y) || !Read(arc.rotation)) return false;
    const std::optional<bool> large = m_scanner.Flag();
    const bool hasFractions = m_scanner.SkipFraction();  // else a point after the second flag starts the next number
    const std::optional<bool> rising = m_scanner.Flag();
    if (hasFractions) m_scanner.SkipFraction();
    if (!large || !rising || !Read(arc.to)) return false;
    arc.rotation *= M_PI / 180;
    arc.large = *large;
    arc.rising = *rising;
    for (const CZR_CubicBezier& curve : ZR_ArcToCubics(arc)) m_pen.CurveTo(curve);
    return m_pen.GetPosition() == arc.to || Line(arc.to);
  }

  bool Read(double& value, double origin = 0) {
    const std::optional<double> number = m_scanner.Number();
    if (number) value = *number + origin;
    return number.has_value();
  }
  bool Read(Point& point) { return Read(point.x, m_origin.x) && Read(point.y, m_origin.y); }
  bool Line(Point to) {
    m_pen.LineTo(to);
    return true;
  }
  bool Curve(const CZR_CubicBezier& curve) {
    m_pen.CurveTo(curve);
    return true;
  }

  Scanner m_scanner;
  Pen& m_pen;
  Point m_origin{};   // of the command's numbers
  Point m_control{};  // the last control point of the last curve
  char m_last = 0;
};

// A radius that is missing is as large as the other one.
Point ReadRadii(const SvgNode& node, const SvgSpace& space) {
  const std::optional<double> rx = space.Read(node, "rx", Axis::X), ry = space.Read(node, "ry", Axis::Y);
  return {rx.value_or(ry.value_or(0)), ry.value_or(rx.value_or(0))};
}

// Draws a path that was made in user units.
void Trace(const CZR_VyrnPath& path, Pen& pen) {
  pen.MoveTo(path.GetFirstPoint()->position);
  for (const auto& [start, control1, control2, end] : path.GetSegments()) {
    if (control1) {
      pen.CurveTo({start->position, control1->position, control2->position, end->position});
    } else if (end->position != start->position) {
      pen.LineTo(end->position);
    }
  }
  pen.Close();
}

void AddRect(const SvgNode& node, const SvgSpace& space, Pen& pen) {
  const Point at = space.ReadPoint(node, "x", "y"), size = space.ReadPoint(node, "width", "height"), end = at + size;
  if (size.x <= 0 || size.y <= 0) return;
  if (const Point radii = ReadRadii(node, space); radii.x > 0 && radii.y > 0) {
    return Trace(CZR_VyrnPathList().AddRoundedRect({at.x, at.y, end.x, end.y}, radii.x, radii.y), pen);
  }
  pen.MoveTo(at);
  for (const Point corner : {Point{end.x, at.y}, end, Point{at.x, end.y}}) pen.LineTo(corner);
  pen.Close();
}

void AddEllipse(const SvgNode& node, const SvgSpace& space, Pen& pen) {
  const double r = space.Read(node, "r", Axis::Both).value_or(0);
  const Point at = space.ReadPoint(node, "cx", "cy");
  const Point radii = node.kind == Element::Circle ? Point{r, r} : ReadRadii(node, space);
  if (radii.x <= 0 || radii.y <= 0) return;
  Trace(CZR_VyrnPathList().AddEllipse({at.x - radii.x, at.y - radii.y, at.x + radii.x, at.y + radii.y}), pen);
}

}  // namespace

std::optional<double> SvgSpace::Read(const SvgNode& node, std::string_view name, Axis axis) const {
  const std::optional<SvgLength> length = Scanner(node.Get(name)).Length();
  return length ? std::optional(length->Resolve(viewport, axis)) : std::nullopt;
}

Point SvgSpace::ReadPoint(const SvgNode& node, std::string_view x, std::string_view y) const {
  return {Read(node, x, Axis::X).value_or(0), Read(node, y, Axis::Y).value_or(0)};
}

double SvgSpace::GetScale() const { return std::sqrt(std::abs(matrix.GetDeterminant())); }

bool SvgIsWithinReach(const CZR_DoubleRect& units) { return kReach.Contains(units); }

bool SvgHasArea(const CZR_VyrnPath& path) {
  const Point start = path.GetFirstPoint()->position;
  Point farthest = start;
  for (const CZR_VyrnPathPoint* node : path.GetPoints()) {
    if (ZR_Distance(start, node->position) > ZR_Distance(start, farthest)) farthest = node->position;
  }
  const Point along = farthest - start;
  return std::ranges::any_of(path.GetPoints(), [&](const CZR_VyrnPathPoint* node) {
    return std::abs(ZR_Cross(along, node->position - start)) > 1e-9 * ZR_Dot(along, along);
  });
}

bool SvgHasArea(const CZR_VyrnPathList& outline) {
  return std::ranges::any_of(outline.GetPaths(), [](const auto& path) { return SvgHasArea(*path); });
}

bool SvgReadOutline(const SvgNode& node, const SvgSpace& space, std::size_t mostPoints, CZR_VyrnPathList& outline) {
  Pen pen(space.matrix, outline);
  switch (node.kind) {
    case Element::Path:
      PathDataReader(node.Get("d"), pen).Read(0, mostPoints);
      break;
    case Element::Polyline:
    case Element::Polygon:
      PathDataReader(node.Get("points"), pen).Read('M', mostPoints);
      if (node.kind == Element::Polygon) pen.Close();
      break;
    case Element::Line:
      pen.MoveTo(space.ReadPoint(node, "x1", "y1"));
      pen.LineTo(space.ReadPoint(node, "x2", "y2"));
      break;
    case Element::Rect:
      AddRect(node, space, pen);
      break;
    default:
      AddEllipse(node, space, pen);
  }
  return pen.Finish();
}

}  // namespace zrsvgparser
