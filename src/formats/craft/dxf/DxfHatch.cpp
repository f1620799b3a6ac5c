#include "formats/craft/dxf/DxfHatch.h"

#include <cmath>
#include <numbers>

#include "geometry/BSpline.h"

namespace {

// Codes of tags. kNumber is a circle's radius, an ellipse's ratio of axes, or a spline's knot.
constexpr int kX = 10, kEndX = 11, kNumber = 40, kBulge = 42, kStart = 50, kEnd = 51;
constexpr int kEdgeKind = 72, kIsRising = 73, kContours = 91, kContourKind = 92, kCount = 93;
constexpr int kDegree = 94, kKnots = 95, kControlPoints = 96;

// Reads a hatch in the order of the file, where the same codes come again and again.
class Reader {
 public:
  explicit Reader(std::span<const DxfTag> tags) : m_rest(tags) { Take(kContours); }

  std::vector<std::vector<DxfVertex>> Read() {
    std::vector<std::vector<DxfVertex>> contours;
    while (Has(kContourKind)) {
      constexpr int kIsPolyline = 2;
      const bool isPolyline = TakeInt(kContourKind) & kIsPolyline;
      m_contour.clear();
      if (isPolyline)
        ReadPolyline();
      else
        ReadEdges();
      contours.push_back(std::move(m_contour));
    }
    return contours;
  }

 private:
  bool Has(int code) const { return std::ranges::find(m_rest, code, &DxfTag::code) != m_rest.end(); }

  // Takes the next value with that code, and skips all before it. NaN: there is none.
  double Take(int code) {
    const auto tag = std::ranges::find(m_rest, code, &DxfTag::code);
    if (tag == m_rest.end()) {
      m_rest = {};
      return NAN;
    }
    m_rest = {tag + 1, m_rest.end()};
    return tag->number;
  }
  Point TakePoint(int code) {
    const double x = Take(code);
    return {x, Take(code + 10)};
  }
  int TakeInt(int code) {
    const double number = Take(code);
    return std::abs(number) < 1e9 ? int(number) : 0;
  }

  void ReadPolyline() {
    for (int left = TakeInt(kCount); left > 0 && !m_rest.empty(); --left) {
      DxfVertex vertex{TakePoint(kX)};
      if (!m_rest.empty() && m_rest.front().code == kBulge) vertex.bulge = Take(kBulge);
      m_contour.push_back(vertex);
    }
  }

  void ReadEdges() {
    for (int left = TakeInt(kCount); left > 0 && !m_rest.empty(); --left) {
      switch (TakeInt(kEdgeKind)) {
        case 1:  // a line
          m_contour.push_back({TakePoint(kX)});
          m_contour.push_back({TakePoint(kEndX)});
          break;
        case 2:  // an arc of a circle
          ReadArc(TakePoint(kX), {});
          break;
        case 3: {  // an arc of an ellipse
          const Point center = TakePoint(kX);
          ReadArc(center, TakePoint(kEndX));
          break;
        }
        case 4:  // a spline
          ReadSpline();
          break;
        default:
          m_rest = {};
      }
    }
  }

  // `axis`: the longer half axis of an ellipse; of a circle there is none. A circle's arc becomes four bent segments,
  // that of an ellipse many straight ones, as a bulge only bends in circles.
  void ReadArc(Point center, Point axis) {
    const double radiusOrRatio = Take(kNumber), start = Take(kStart), end = Take(kEnd);
    const double side = TakeInt(kIsRising) ? 1 : -1, degree = side * std::numbers::pi / 180;
    const bool isCircle = axis == Point{};
    const int steps = isCircle ? 4 : 64;
    const double bulge = isCircle ? std::tan((end - start) * degree / steps / 4) : 0;
    const Point along = isCircle ? Point{radiusOrRatio, 0} : axis,
                across = isCircle ? Point{0, radiusOrRatio} : Point{-axis.y, axis.x} * radiusOrRatio;
    for (int i = 0; i <= steps; ++i) {
      const double angle = (start + (end - start) * i / steps) * degree;
      m_contour.push_back({center + along * std::cos(angle) + across * std::sin(angle), i < steps ? bulge : 0});
    }
  }

  void ReadSpline() {
    constexpr int kStepsPerSpan = 30;
    BSpline spline{TakeInt(kDegree)};
    const int knots = TakeInt(kKnots), points = TakeInt(kControlPoints);
    for (int i = 0; i < knots && !m_rest.empty(); ++i) spline.knots.push_back(Take(kNumber));
    for (int i = 0; i < points && !m_rest.empty(); ++i) spline.points.push_back(TakePoint(kX));
    for (const Point at : ZR_SampleSpline(spline, kStepsPerSpan)) m_contour.push_back({at});
  }

  std::span<const DxfTag> m_rest;
  std::vector<DxfVertex> m_contour;
};

}  // namespace

std::vector<std::vector<DxfVertex>> ZR_ReadHatch(const DxfRecord& hatch) { return Reader(hatch.tags).Read(); }
