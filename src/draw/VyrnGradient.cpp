// Stops, geometry and preset files of gradients.
#include "draw/VyrnGradient.h"

#include <algorithm>
#include <cmath>

#include "core/xml/XmlReader.h"
#include "core/xml/XmlWriter.h"
#include "draw/DrawContext.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"

namespace {

// Channel by channel, cut towards the left colour, in the steps of the widest channel.
CZR_Color Between(const CZR_VyrnGradientStop& left, const CZR_VyrnGradientStop& right, float offset) {
  const unsigned from = left.m_color.GetPacked(), to = right.m_color.GetPacked();
  const auto channel = [](unsigned packed, int i) { return static_cast<int>(packed >> (8 * i) & 0xFF); };
  int widest = 0;
  // If all three channels are equal, widest stays 0: the division below is skipped and the left
  // colour returned.
  for (int i = 0; i < 3; ++i) widest = std::max(widest, std::abs(channel(to, i) - channel(from, i)));
  // InsertStopAt calls this only with left before the offset and right at or after it, so the
  // divisor is above 0.
  const float share = (offset - left.m_fOffset) / (right.m_fOffset - left.m_fOffset);
  unsigned mixed = 0;
  for (int i = 0; i < 3 && widest > 0; ++i) {
    const auto part = static_cast<float>(channel(to, i) - channel(from, i)) / static_cast<float>(widest);
    // The cast cuts towards zero, thus towards the left colour: halfway from 0 to 255 is 127, but
    // halfway from 255 to 0 is 128.
    const int step = static_cast<int>(part * (share * static_cast<float>(widest)));
    mixed |= static_cast<unsigned>(channel(from, i) + step) << (8 * i);
  }
  return CZR_Color(widest > 0 ? mixed : from);
}
}  // namespace

// The radii are kept as points on the circles, so they grow and turn with the matrix like the
// centers.
GradientPoints GradientPoints::Mapped(const CZR_Matrix& matrix) const {
  return {matrix.TransformPoint(start),     matrix.TransformPoint(end),     matrix.TransformPoint(startRadius),
          matrix.TransformPoint(endRadius), matrix.TransformPoint(endSide), isOval};
}

GradientPoints::Circles GradientPoints::GetCircles() const {
  const double radius = GetEndRadius();
  // The matrix made of these takes (radius, 0) to endRadius and (0, radius) to endSide, seen from
  // the end's center. With endRadius 10 to the right and endSide 5 down, y is (0, 0.5), and a
  // circle of 10 becomes an ellipse half as high.
  const Point x = (endRadius - end) * (1 / radius), y = (endSide - end) * (1 / radius);
  const CZR_Matrix matrix = CZR_Matrix::Affine(x.x, x.y, y.x, y.y, end.x, end.y);
  CZR_Matrix inverse = matrix;
  // Plain circles need no matrix. The same answer serves where an ellipse has no usable radius or
  // is squeezed flat, so that its matrix has no inverse.
  if (!isOval || !std::isnormal(radius) || !inverse.Invert()) return {start, end, GetStartRadius(), radius};
  // The start circle is taken back to where the end circle is round and lies around the origin.
  const Point from = inverse.TransformPoint(start);
  return {from, {}, ZR_Distance(from, inverse.TransformPoint(startRadius)), radius, matrix};
}

double GradientPoints::GetStartRadius() const { return ZR_Distance(start, startRadius); }
double GradientPoints::GetEndRadius() const { return ZR_Distance(end, endRadius); }

CZR_VyrnGradient::CZR_VyrnGradient() {
  SetStartEndStops(CZR_Color(StandardColor::Black), CZR_Color(StandardColor::White), 1, 1);
}

// Stable, so that stops at the same offset, which make a hard edge, keep their order.
void CZR_VyrnGradient::SortStops() { std::ranges::stable_sort(m_stops, {}, &CZR_VyrnGradientStop::m_fOffset); }

std::size_t CZR_VyrnGradient::AddStop(const CZR_Color& color, float offset, float opacity) {
  // Only an exactly equal offset counts as the same stop. A new one goes where the order demands,
  // which needs a list that is sorted already; this method does not sort it.
  auto stop = std::ranges::find(m_stops, offset, &CZR_VyrnGradientStop::m_fOffset);
  if (stop == m_stops.end()) {
    stop = std::ranges::upper_bound(m_stops, offset, {}, &CZR_VyrnGradientStop::m_fOffset);
    stop = m_stops.insert(stop, {offset, color, opacity});
  }
  *stop = {offset, color, opacity};
  return static_cast<std::size_t>(stop - m_stops.begin());
}

std::size_t CZR_VyrnGradient::InsertStopAt(float offset) {
  // Callers may have changed offsets through GetStops, and the search below needs order. Sorting
  // can change the indices of other stops.
  SortStops();
  // A stop already at this offset stays, and the new one goes before it.
  const auto right = std::ranges::lower_bound(m_stops, offset, {}, &CZR_VyrnGradientStop::m_fOffset);
  const auto index = static_cast<std::size_t>(right - m_stops.begin());
  CZR_Color color;
  // Outside the outer stops, the nearest one gives its colour; an empty list gives the default
  // colour.
  if (index > 0 && right != m_stops.end())
    color = Between(right[-1], *right, offset);
  else if (!m_stops.empty())
    color = index > 0 ? m_stops.back().m_color : m_stops.front().m_color;
  m_stops.insert(right, {offset, color, 1});
  return index;
}

std::size_t CZR_VyrnGradient::RemoveStop(std::size_t index) {
  // A refusal gives 0, just as removing the first stop does.
  if (m_stops.size() <= 2 || index >= m_stops.size()) return 0;
  m_stops.erase(m_stops.begin() + static_cast<std::ptrdiff_t>(index));
  return index > 0 ? index - 1 : 0;
}

void CZR_VyrnGradient::SetStartEndStops(const CZR_Color& start, const CZR_Color& end, float startOpacity,
                                        float endOpacity) {
  m_stops = {{0, start, startOpacity}, {1, end, endOpacity}};
}

void CZR_VyrnGradient::Reverse() {
  // Mirroring alone would leave the offsets falling. Both steps turn 0, 0.3, 1 into 0, 0.7, 1.
  std::ranges::reverse(m_stops);
  for (CZR_VyrnGradientStop& stop : m_stops) stop.m_fOffset = 1 - stop.m_fOffset;
}

void CZR_VyrnGradient::SetLinearPoints(double x1, double y1, double x2, double y2) {
  // The radius points keep their old values, which is why operator== skips them for linear
  // gradients.
  for (GradientPoints* points : {&m_base, &m_applied, &m_displayed}) {
    points->start = {x1, y1};
    points->end = {x2, y2};
  }
}

// The lines of equal colour follow the matrix. Where it shears, the gradient must turn to stay at right angles to them:
// `slope` is the direction in which the colour then changes fastest.
void CZR_VyrnGradient::SetLinearPoints(Point from, Point to, const CZR_Matrix& seenThrough) {
  const CZR_Matrix inverse = seenThrough.GetInverse();
  const Point ramp = to - from;
  const Point slope{ZR_Dot(inverse.TransformVector({1, 0}), ramp), ZR_Dot(inverse.TransformVector({0, 1}), ramp)};
  // The length is chosen so that the end lies on the line of the last colour. If x becomes x + y,
  // a ramp of (1, 0) has the slope (1, -1) and ends at (0.5, -0.5) from the start: the line
  // through (1, 0) and (2, 1) passes there.
  const Point start = seenThrough.TransformPoint(from),
              end = start + slope * (ZR_Dot(ramp, ramp) / ZR_Dot(slope, slope));
  SetLinearPoints(start.x, start.y, end.x, end.y);
}

void CZR_VyrnGradient::SetRadialCircles(double x1, double y1, double r1, double x2, double y2, double r2,
                                        const CZR_Matrix& seenThrough) {
  // Radius points lie to the right of their centers and endSide lies along y, so the matrix below
  // carries the whole shape.
  GradientPoints points{{x1, y1}, {x2, y2}, {x1 + r1, y1}, {x2 + r2, y2}, {x2, y2 + r2}};
  points = points.Mapped(seenThrough);
  const Point x = points.endRadius - points.end, y = points.endSide - points.end;
  // Still a circle if both axes are at right angles and equally long, within a thousandth of the
  // squared radius. For 100 by 101 the squares differ by 201, more than 10: an oval.
  points.isOval = std::abs(ZR_Dot(x, y)) + std::abs(ZR_Dot(x, x) - ZR_Dot(y, y)) > 1e-3 * ZR_Dot(x, x);
  // Gradients set by the other methods have no endSide either; a leftover here would make equal
  // circles compare as different.
  if (!points.isOval) points.endSide = {};
  m_base = m_applied = m_displayed = points;
}

void CZR_VyrnGradient::SetGradientLine(double x1, double y1, double x2, double y2) {
  const Point from = Point{x1, y1} * kUnitsPerInch, to = Point{x2, y2} * kUnitsPerInch;
  // The type decides how the points are read, so it must be set before this call.
  if (m_nType == kLinear) SetLinearPoints(from.x, from.y, to.x, to.y);
  // Both centers and the start's radius point coincide, so the ramp begins at a radius of 0.
  if (m_nType == kRadial) m_base = m_applied = m_displayed = {from, from, from, to};
  m_mTransform = {};
}

void CZR_VyrnGradient::FitToRect(const CZR_DoubleRect& rect) {
  // Whole units only: a length of 101.7 is cut to 101 and gives 50.
  const auto half = [](double length) { return std::floor(std::trunc(length) / 2); };
  const Point center{rect.left + half(rect.Width()), rect.top + half(rect.Height())};
  if (m_nType == kLinear) {
    m_base.start = {rect.left, center.y};
    m_base.end = {rect.right, center.y};
  }
  // The end circle reaches the middle of the right side, whatever the height.
  if (m_nType == kRadial) m_base = {center, center, center, {rect.right, center.y}};
  m_applied = m_displayed = m_base;
  m_mTransform = {};
}

void CZR_VyrnGradient::Transform(const CZR_Matrix& matrix, bool commit) {
  // Starts from the applied points, not the displayed ones, so each call during a drag takes the
  // whole movement so far: 5 and then 8 shows 8, not 13.
  m_displayed = m_applied.Mapped(matrix);
  if (!commit) return;
  // The record from which RestoreTransformState computes the applied points again.
  m_mTransform.Concat(matrix);
  m_applied = m_displayed;
}

void CZR_VyrnGradient::ApplyMatrix() {
  // This also adopts a drag that was not committed.
  m_base = m_applied = m_displayed;
  m_mTransform = {};
}

void CZR_VyrnGradient::RestoreTransformState(const TransformState& state) {
  m_mTransform = state.transform;
  m_base = state.base;
  // Only the base and the matrix are saved; the other points follow from them, and a drag under
  // way is dropped. Type and stops stay as they are.
  m_applied = m_displayed = m_base.Mapped(m_mTransform);
}

bool operator==(const CZR_VyrnGradient& a, const CZR_VyrnGradient& b) {
  if (a.m_nType != b.m_nType || a.m_stops != b.m_stops) return false;
  if (a.m_nType == CZR_VyrnGradient::kRadial) return a.m_base == b.m_base;
  return a.m_base.start == b.m_base.start && a.m_base.end == b.m_base.end;
}

void CZR_VyrnGradient::Draw(CZR_DrawContext& context, const CZR_Rect& rect, bool isFitted) const {
  // Fitting works on a copy, so the object's own points and matrix survive.
  CZR_VyrnGradient shown = *this;
  if (isFitted) shown.FitToRect(rect);
  context.AddRectangle(rect);
  context.FillGradient(shown);
}

bool CZR_VyrnGradient::LoadFromFile(const CZR_Path& path) {
  CZR_XmlReader reader;
  // Must stay ahead of ClearStops: a failed load then leaves the gradient whole.
  if (!reader.ParseFile(path) || reader.GetRootElement().GetChildren().empty()) return false;
  ClearStops();
  for (const CZR_XmlElement gradient : reader.GetRootElement().GetChildren()) {
    if (gradient.GetName() != "gradient") continue;  // a preset has one
    m_strName = gradient.GetAttribute("name").GetText();
    const CZR_String type = gradient.GetAttribute("type").GetText();
    // Any other type leaves the current one.
    if (ZR_IsEqualNoCase(type, "linear")) m_nType = kLinear;
    if (ZR_IsEqualNoCase(type, "radial")) m_nType = kRadial;
    for (const CZR_XmlElement stop : gradient.GetChildren()) {
      if (stop.GetName() != "stop") continue;
      const auto packed = static_cast<unsigned>(stop.GetAttribute("color").GetULong());
      // AddStop sorts stops in as they come, so their order in the file does not matter; of two at
      // one offset, the later wins. A missing opacity counts as 1.
      AddStop(CZR_Color(packed), static_cast<float>(stop.GetAttribute("offset").GetDouble()),
              static_cast<float>(stop.GetAttribute("opacity").GetDouble(1)));
    }
  }
  return true;
}

WriteResult CZR_VyrnGradient::SaveToFile(const CZR_Path& path) const {
  CZR_XmlWriter writer;
  if (const WriteResult opened = writer.Open(path); !opened) return opened;
  const char* type = m_nType == kLinear ? "linear" : m_nType == kRadial ? "radial" : "";
  // Only name, type and stops are written, the same that LoadFromFile reads; the points stay with
  // the object.
  writer.WriteText("<gradient").WriteAttribute("name", m_strName).WriteAttribute("type", type).WriteText(" >\n");
  for (const CZR_VyrnGradientStop& stop : m_stops)
    writer.WriteText("<stop")
        .WriteAttribute("offset", stop.m_fOffset)
        .WriteAttribute("color", stop.m_color.GetPacked())
        .WriteAttribute("opacity", stop.m_fOpacity)
        .WriteText(" />\n");
  writer.WriteText("</gradient>\n");
  return writer.Close();
}
