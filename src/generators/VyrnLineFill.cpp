#include "generators/VyrnLineFill.h"

#include "document/objects/VyrnObject.h"
#include "generators/Stretches.h"
#include "geometry/Lines.h"
#include "pathops/Booleans.h"
#include "pathops/Offset.h"

namespace {

constexpr double kSmallestSpacing = 0.001;  // inches
constexpr double kBeyond = 40;              // units by which lines are longer than the shape's diagonal
constexpr double kMostLines = 300000;
constexpr double kMostClipped = 20000;  // crossings of rays or circles with the outline
constexpr double kMostRings = 2000;     // contours, circles or rays
constexpr double kRounding = 1e-7;      // units

double DiagonalOf(const CZR_DoubleRect& box) { return std::hypot(box.Width(), box.Height()); }

// The parts inside the outline of lines that are level at these heights in the frame.
void AddLines(CZR_VyrnPathList& fill, const CZR_VyrnObject& outline, const CZR_Matrix& fromFrame,
              std::span<const double> heights, bool alternate) {
  auto rows = ZR_FindStretches(outline, fromFrame.GetInverse(), heights);
  for (std::size_t row = 0; row < rows.size(); ++row) {
    const bool runsBack = alternate && row % 2 == 1;
    if (runsBack) std::ranges::reverse(rows[row]);
    for (const auto [left, right] : rows[row]) {
      auto line = std::make_unique<CZR_VyrnPath>();
      for (const double x : {runsBack ? right : left, runsBack ? left : right})
        line->AddPoint(fromFrame.TransformPoint({x, heights[row]}));
      fill.AddPath(std::move(line));
    }
  }
}

// Parallel lines; each pass adds another direction.
void AddHatching(CZR_VyrnPathList& fill, const CZR_VyrnObject& outline, const CZR_VyrnLineFill& how) {
  const CZR_DoubleRect& box = outline.GetBounds();
  const double spacing = how.spacing * kUnitsPerInch, side = DiagonalOf(box) + kBeyond;
  // The lines fill a square around the shape that is large enough at any angle. What is left over is shared by its
  // ends, in whole units, as it has always been: the lines of older projects stay where they are.
  const double top = box.Center().y - side / 2, first = top + std::floor(std::fmod(side + kRounding, spacing) / 2);
  std::vector<double> heights;
  for (double i = 0; first + i * spacing < top + side; ++i) {
    double y = first + i * spacing;
    // Lines that all run the same way have always kept a unit away from the top and the bottom edge.
    const bool isAtTop = std::abs(y - box.top) < 1, isAtBottom = std::abs(y - box.bottom) < 1;
    if (!how.alternate && isAtTop)
      y = box.top + 1;
    else if (!how.alternate && isAtBottom)
      y = box.bottom - 1;
    heights.push_back(y);
  }
  std::ranges::sort(heights);
  heights.erase(std::unique(heights.begin(), heights.end()), heights.end());
  for (std::int64_t pass = 0; pass <= how.passes; ++pass) {
    CZR_Matrix turn;
    turn.RotateAbout(how.angle + 180.0 * double(pass) / double(how.passes + 1), box.Center());
    AddLines(fill, outline, turn, heights, how.alternate);
  }
}

// Adds contours from the outside in, each made from the one before.
void AddContours(CZR_VyrnPathList& fill, const CZR_VyrnObject& outline, const CZR_VyrnLineFill& how) {
  ObjectPtr ring = ZR_NewShape();
  for (const auto& path : outline.GetPathList().GetPaths())
    if (path->IsClosed()) ring->GetPathList().AddPath(path->Clone(PathPositions::Current));
  for (double count = 0; count < kMostRings; ++count) {
    CZR_VyrnObject* const outer = ring.get();
    ring = ZR_Offset({&outer, 1}, {.distance = -how.spacing * kUnitsPerInch, .simplify = false});
    if (!ring) return;
    fill.AddPathCopies(ring->GetPathList());
  }
}

// Distances from 0 on, in gaps that widen. There are no more than can be built.
std::vector<double> GraduatedDistances(const CZR_VyrnLineFill& how) {
  const double length = how.gradientLength * kUnitsPerInch, start = how.startSpacing * kUnitsPerInch;
  // A gap is root² / (4 · length), so that the first one is `startSpacing`. The root grows by equal steps.
  double root = 2 * std::sqrt(std::max(length, 0.0) * start);
  const double steps = std::floor(length / root);
  const double growth = steps >= 1 ? (length - root) / steps * how.growth / 100 : 0;
  std::vector<double> distances{0};
  for (double total = 0; total < length && double(distances.size()) <= kMostRings; root += growth)
    total += distances.emplace_back(root * root / (4 * length));
  std::ranges::sort(distances);  // with a growth below 0, the gaps have become narrower
  std::partial_sum(distances.begin(), distances.end(), distances.begin());
  return distances;
}

void AddGraduatedLines(CZR_VyrnPathList& fill, const CZR_VyrnObject& outline, const CZR_VyrnLineFill& how) {
  const auto [left, top, right, bottom] = outline.GetBounds();
  const double angle = how.angle, radians = angle * std::numbers::pi / 180;
  // The lines begin at this corner, with the narrowest gap.
  const Point corner{angle >= 0 && angle < 180 ? left : right, angle >= 90 && angle < 270 ? top : bottom};
  const Point way{std::sin(radians), -std::cos(radians)};
  AddLines(fill, outline, CZR_Matrix::Affine(-way.y, way.x, way.x, way.y, corner.x, corner.y), GraduatedDistances(how),
           false);
}

Point AnchorOf(const CZR_DoubleRect& box, const CZR_VyrnLineFill& how) {
  using enum LineFillAnchor;
  const Point corner{how.anchor == TopRight || how.anchor == BottomRight ? box.right : box.left,
                     how.anchor == BottomLeft || how.anchor == BottomRight ? box.bottom : box.top};
  return (how.anchor == Center ? box.Center() : corner) + how.anchorOffset * kUnitsPerInch;
}

double CountRays(const CZR_VyrnLineFill& how) { return how.angle > 0 ? std::floor(360 / how.angle) : 0; }

void AddInside(CZR_VyrnPathList& fill, const CZR_VyrnObject& outline, const CZR_VyrnObject& figure) {
  if (const ObjectPtr inside = ZR_Combine(figure, outline, BoolOp::Intersection, Smoothing(false)))
    inside->GetPathList().MovePathsTo(fill);
}

// Adds circles band by band, from the outermost on: all at once take a hundred times as long.
void AddCircles(CZR_VyrnPathList& fill, const CZR_VyrnObject& outline, const CZR_VyrnLineFill& how) {
  const auto [x, y] = AnchorOf(outline.GetBounds(), how);
  const std::vector<double> radii = GraduatedDistances(how);
  for (long outer = std::ssize(radii) - 1; outer > 0; outer -= 2) {
    const ObjectPtr band = ZR_NewShape();
    for (const double r : {radii[outer], radii[outer - 1]})
      if (r > 0) band->GetPathList().AddEllipse({x - r, y - r, x + r, y + r});
    AddInside(fill, outline, *band);
  }
}

void AddRays(CZR_VyrnPathList& fill, const CZR_VyrnObject& outline, const CZR_VyrnLineFill& how) {
  const Point center = AnchorOf(outline.GetBounds(), how);
  const double length = ZR_Length(how.anchorOffset) * kUnitsPerInch + DiagonalOf(outline.GetBounds()) + kBeyond;
  const ObjectPtr rays = ZR_NewShape();
  for (double i = 1; i <= CountRays(how); ++i) {
    auto ray = std::make_unique<CZR_VyrnPath>();
    ray->AddPoint(center);
    ray->AddPoint(center + CZR_Matrix::Rotation(-i * how.angle).TransformVector({length, 0}));
    rays->GetPathList().AddPath(std::move(ray));
  }
  AddInside(fill, outline, *rays);
}

}  // namespace

double CZR_VyrnLineFill::GetWork(const CZR_VyrnObject& source) const {
  using enum LineFillKind;
  const bool isGraduated = kind == GraduatedLines || kind == GraduatedCircles;
  const double gap = isGraduated ? startSpacing : kind == Rays ? 1 : spacing;
  const double longest = std::max({gap, gradientLength, ZR_Length(anchorOffset)});
  if (!(gap >= kSmallestSpacing && longest <= kLongestSetting && std::abs(angle) <= kWidestAngle)) return INFINITY;
  if (passes < 0 || std::abs(growth) > 1e4) return INFINITY;
  const CZR_DoubleRect& box = source.GetBounds();
  const double length = ZR_EstimateLength(source), diagonal = DiagonalOf(box) + kBeyond, step = gap * kUnitsPerInch;
  if (kind == Lines) return (length / 2 + diagonal) / step * (double(passes) + 1) / kMostLines;
  const double rings = isGraduated    ? double(GraduatedDistances(*this).size())
                       : kind == Rays ? CountRays(*this)
                                      : std::min(box.Width(), box.Height()) / step / 2;
  return rings * std::max(1 / kMostRings, length / diagonal / kMostClipped);
}

void CZR_VyrnLineFill::PrepareOwner(CZR_VyrnObject& owner) const {
  if (owner.GetStrokeType().value == StrokeType::None) {
    owner.SetStrokeType(StrokeType::Color);
    owner.SetStrokeColor(owner.GetFillColor().value);
  }
  owner.SetFillType(FillType::None);
}

ObjectPtr CZR_VyrnLineFill::BuildOn(const CZR_VyrnObject& outline, const CZR_VyrnObject&) const {
  // In the order of LineFillKind.
  static constexpr decltype(&AddContours) kBuilders[] = {AddContours, AddGraduatedLines, AddCircles, AddHatching,
                                                         AddRays};
  if (std::size_t(kind) >= std::size(kBuilders)) return nullptr;
  ObjectPtr fill = ZR_NewShape();
  kBuilders[std::size_t(kind)](fill->GetPathList(), outline, *this);
  if (keepOutline) ZR_AddOutline(outline, *fill);
  return fill;
}
