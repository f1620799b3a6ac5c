// Everything is reckoned for a horizontal line; for a vertical one, x and y change places.
#include "document/objects/VyrnObjectWeedBox.h"

#include <cmath>

#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObjectShape.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "geometry/bezier/CubicBezier.h"

namespace {

using Line = CZR_VyrnWeedLine;
using Spans = std::vector<Line::Span>;

constexpr std::string_view kName = "<Weeding>";
constexpr double kShortest = 1e-6;  // units
constexpr int kMostHalvings = 14;   // of a curve: one of a metre is then in parts of 0.06 mm

class Scan {
 public:
  explicit Scan(const Line& line) : m_isHorizontal(line.isHorizontal), m_y(Turned(line.at).y * kUnitsPerInch) {}

  Point Turned(Point at) const { return m_isHorizontal ? at : Point{at.y, at.x}; }
  bool Meets(const CZR_DoubleRect& box) const {
    return Turned({box.left, box.top}).y <= m_y && m_y <= Turned({box.right, box.bottom}).y;
  }

  // A node on the line counts as lying on one side of it, and then on the other: the crossings always come in pairs,
  // and an edge along the line belongs to its shape.
  void AddInsides(const CZR_VyrnObject& leaf, bool withHoles, Spans& spans) {
    const CZR_VyrnPathList& outline = leaf.GetRenderPathList(RenderFlags::All);
    if (!Meets(outline.GetNodeBounds())) return;
    const bool isBlackout = ZR_IsBlackout(leaf, RenderFlags::All);
    m_touches = false;
    for (const bool touchingIsAbove : {true, false}) {
      m_touchingIsAbove = touchingIsAbove;
      m_crossings.clear();
      for (const auto& path : outline.GetPaths()) {
        if (path->IsClosed() && !(isBlackout && path->kind == PathKind::Inner)) Cross(*path);
      }
      std::ranges::sort(m_crossings);
      if (!withHoles && m_crossings.size() > 2) m_crossings = {m_crossings.front(), m_crossings.back()};
      for (std::size_t i = 1; i < m_crossings.size(); i += 2) spans.push_back({m_crossings[i - 1], m_crossings[i]});
      if (!m_touches) return;
    }
  }

 private:
  bool IsAbove(Point at) {
    if (at.y != m_y) return at.y < m_y;
    m_touches = true;
    return m_touchingIsAbove;
  }

  void Cross(const CZR_VyrnPath& path) {
    if (!Meets(path.GetNodeBounds()) || path.HasOneAnchorAtMost()) return;
    const auto at = [this](const CZR_VyrnPathPoint* node) { return Turned(node->position); };
    const Point first = at(path.GetAnchor(0));
    Point last = first;
    for (const PathSegment& segment : path.GetSegments()) {
      const Point start = std::exchange(last, at(segment.end));
      if (segment.IsCurve())
        Cross({start, at(segment.control1), at(segment.control2), last}, 0);
      else
        Cross(start, last);
    }
    Cross(last, first);
  }

  void Cross(Point a, Point b) {
    if (IsAbove(a) != IsAbove(b)) m_crossings.push_back(std::lerp(a.x, b.x, (m_y - a.y) / (b.y - a.y)));
  }

  void Cross(const CZR_CubicBezier& curve, int depth) {
    const auto [least, most] = std::minmax({curve.start.y, curve.control1.y, curve.control2.y, curve.end.y});
    if (m_y < least || m_y > most) return;
    if (depth == kMostHalvings || most - least < kShortest) return Cross(curve.start, curve.end);
    const auto [before, after] = curve.Split(0.5);
    Cross(before, depth + 1);
    Cross(after, depth + 1);
  }

  const bool m_isHorizontal;
  const double m_y;
  bool m_touches = false, m_touchingIsAbove = true;
  std::vector<double> m_crossings;
};

// Gives the spans sorted, apart from each other, and inside the whole.
Spans Unite(Spans spans, Line::Span whole) {
  std::ranges::sort(spans, {}, &Line::Span::from);
  Spans united;
  for (const Line::Span& each : spans) {
    const Line::Span span{std::max(each.from, whole.from), std::min(each.to, whole.to)};
    if (!(span.to - span.from > kShortest)) continue;
    if (united.empty() || span.from > united.back().to + kShortest) united.push_back(span);
    united.back().to = std::max(united.back().to, span.to);
  }
  return united;
}

Spans Between(const Spans& spans, Line::Span whole) {
  Spans gaps;
  for (const Line::Span& span : spans) gaps.push_back({std::exchange(whole.from, span.to), span.from});
  gaps.push_back(whole);
  std::erase_if(gaps, [](const Line::Span& gap) { return gap.to - gap.from <= kShortest; });
  return gaps;
}

}  // namespace

bool CZR_VyrnObjectWeedBox::Build(std::span<const CZR_VyrnObject* const> objects, Point offset) {
  m_leaves.clear();
  m_bounds.reset();
  const auto add = [this](const CZR_VyrnObject& object) {
    if (!object.IsVisible() || ZR_CarriesText(object) || ZR_IsWeeding(object)) return false;
    const CZR_VyrnPathList& outline = object.GetRenderPathList(RenderFlags::All);
    const CZR_DoubleRect& box = outline.GetCurveBounds();
    if (!object.GetChildren().empty() || !outline.HasDrawablePath() || !ZR_IsFinite(box)) return true;
    m_leaves.push_back(&object);
    if (!m_bounds) m_bounds = box;
    m_bounds->Include(box);
    return true;
  };
  for (const CZR_VyrnObject* const object : objects) object->Walk(add);
  return SetOffset(offset);
}

bool CZR_VyrnObjectWeedBox::SetOffset(Point offset) {
  if (!m_bounds) return false;
  m_offset = offset;
  for (Line& line : m_lines) Compute(line);
  return true;
}

std::optional<CZR_DoubleRect> CZR_VyrnObjectWeedBox::GetBox() const {
  if (!m_bounds) return std::nullopt;
  const auto [x, y] = m_offset * kUnitsPerInch;
  return CZR_DoubleRect{m_bounds->left - x, m_bounds->top - y, m_bounds->right + x, m_bounds->bottom + y};
}

bool CZR_VyrnObjectWeedBox::AddLine(Line::Type type, bool isHorizontal, Point at) {
  const Line line{type, isHorizontal, at};
  if (!m_bounds || !Scan(line).Meets(*GetBox())) return false;
  Compute(m_lines.emplace_back(line));
  return true;
}

// Finds the spans that the line cuts. It lies outside, and cuts nothing, after the offset was made smaller.
void CZR_VyrnObjectWeedBox::Compute(Line& line) const {
  Scan scan(line);
  const CZR_DoubleRect box = *GetBox();
  line.spans.clear();
  if (!scan.Meets(box)) return;
  Spans insides;
  for (const CZR_VyrnObject* const leaf : m_leaves) scan.AddInsides(*leaf, line.type != Line::Normal, insides);
  const Line::Span whole{scan.Turned({box.left, box.top}).x, scan.Turned({box.right, box.bottom}).x};
  insides = Unite(std::move(insides), whole);
  line.spans = line.type == Line::Invert ? insides : Between(insides, whole);
  if (line.type != Line::Short) return;
  const double x = scan.Turned(line.at).x * kUnitsPerInch;
  // Of all gaps and shapes along the line, only the one is cut in which the user has clicked.
  for (const Spans& spans : {line.spans, insides}) {
    const auto found =
        std::ranges::find_if(spans, [x](const Line::Span& span) { return span.from <= x && x < span.to; });
    if (found != spans.end()) line.spans = {*found};
  }
}

std::optional<std::size_t> CZR_VyrnObjectWeedBox::FindLine(Point at, double toleranceInUnits) const {
  for (const bool isHorizontal : {true, false}) {
    for (std::size_t i = 0; i < m_lines.size(); ++i) {
      const Point away = (m_lines[i].at - at) * kUnitsPerInch;
      if (m_lines[i].isHorizontal == isHorizontal && std::abs(isHorizontal ? away.y : away.x) < toleranceInUnits)
        return i;
    }
  }
  return std::nullopt;
}

ObjectPtr CZR_VyrnObjectWeedBox::CreateWeedShape() const {
  auto shape = std::make_unique<CZR_VyrnObjectShape>();
  CZR_VyrnPathList& paths = shape->GetPathList();
  if (m_hasBorder && m_bounds) paths.AddRect(*GetBox());
  for (const bool isHorizontal : {false, true}) {
    for (const Line& line : m_lines) {
      if (line.isHorizontal != isHorizontal) continue;
      const Scan scan(line);
      const double y = scan.Turned(line.at).y * kUnitsPerInch;
      for (const Line::Span& span : line.spans) {
        const Point from = scan.Turned({span.from, y}), to = scan.Turned({span.to, y});
        paths.MoveTo(PathEnd::Open, from.x, from.y);
        paths.LineTo(to.x, to.y);
      }
    }
  }
  paths.EndPath(PathEnd::Open);
  if (paths.GetPaths().empty()) return nullptr;
  paths.UpdateBoundsAndNotify();
  shape->SetName(CZR_String(kName));
  shape->SetFillType(FillType::None);
  shape->SetStrokeType(StrokeType::Color);
  shape->SetStrokeColor(CZR_Color(255, 0, 0));
  shape->SetStrokeWidth(2);
  return shape;
}

// Copies have a number behind the name.
bool ZR_IsWeeding(const CZR_VyrnObject& object) { return object.GetOwn(Attributes::Name).starts_with(kName); }
