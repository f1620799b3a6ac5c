#include "geometry/fitting/GreedyBezierFitter.h"

#include <algorithm>
#include <optional>

#include "geometry/fitting/LeastSquares.h"

namespace {

constexpr std::size_t kFirstStep = 64;  // points
constexpr std::size_t kLongRun = 21;    // from here on errors are summed up, not averaged
constexpr double kFlat = 0.01;          // a curve that close to its chord is a line
constexpr double kNoLength = 0.0001;

using Points = std::span<const Point>;

double Squared(Point vector) { return ZR_Dot(vector, vector); }

// How far a curve is from its points. For short runs it is the mean over their length, which also looks between the
// points, and for long ones the sum.
double ErrorOf(const CZR_CubicBezier& curve, Points run, const std::vector<double>& params) {
  double sum = 0, previous = 0, length = 0;
  for (std::size_t k = 1; k + 1 < run.size(); ++k) {
    const double error = Squared(ZR_CurveValueAt(curve, params[k]) - run[k]);
    if (run.size() >= kLongRun) {
      sum += error;
      continue;
    }
    const double chord = ZR_Distance(run[k - 1], run[k]);
    const double between =
        Squared(ZR_CurveValueAt(curve, (params[k - 1] + params[k]) / 2) - ZR_MidPoint(run[k - 1], run[k]));
    sum += (previous + error + between) * 0.3333 * chord;
    length += chord;
    previous = error;
  }
  return run.size() >= kLongRun ? sum : sum / (length + ZR_Distance(run[run.size() - 2], run.back()));
}

// The curve of a run; nothing when none is near enough. `lengths`: from some point before it to each of its points.
// `isAll`: the run is the whole outline.
std::optional<CZR_CubicBezier> FitRun(Points run, std::span<const double> lengths, double tolerance, bool isAll) {
  const double length = lengths.back() - lengths.front();
  if (length < kNoLength) return CZR_CubicBezier{run.front(), run.front(), run.back(), run.back()};
  // One point between the ends does not determine a curve. An outline that has no more still becomes a curve towards
  // it.
  if (isAll && run.size() == 3) {
    return CZR_CubicBezier{run[0], ZR_Lerp(run[0], run[1], 1. / 3), ZR_Lerp(run[2], run[1], 1. / 3), run[2]};
  }
  std::vector<double> params;
  for (const double each : lengths) params.push_back((each - lengths.front()) / length);

  const auto curve = ZR_SolveControlPoints(run, params);
  if (!curve) return std::nullopt;
  const double error = ErrorOf(*curve, run, params);
  if (!(error < tolerance * tolerance)) return std::nullopt;
  ZR_RefineCurveParameters(*curve, run, params);
  const auto refined = ZR_SolveControlPoints(run, params);
  // The refined curve is not measured itself: it is taken where the new parameters suit the first one as well.
  constexpr double kRounding = 0.00001;
  return refined && ErrorOf(*curve, run, params) < error + kRounding ? refined : curve;
}

}  // namespace

std::unique_ptr<CZR_VyrnPath> ZR_FitGreedily(Points points, double tolerance) {
  if (points.size() < 2) return nullptr;
  std::vector<double> lengths{0};  // from the first point to each
  for (std::size_t i = 1; i < points.size(); ++i)
    lengths.push_back(lengths.back() + ZR_Distance(points[i - 1], points[i]));
  const auto fit = [&](std::size_t first, std::size_t last) {
    const std::size_t count = last - first + 1;
    return FitRun(points.subspan(first, count), std::span(lengths).subspan(first, count), tolerance,
                  count == points.size());
  };

  auto path = std::make_unique<CZR_VyrnPath>();
  path->MoveTo(points[0].x, points[0].y);
  for (std::size_t start = 0, end; start + 1 < points.size(); start = end) {
    end = start + 1;
    std::optional<CZR_CubicBezier> curve;  // none: a line
    bool isGrowing = true;                 // steps double until one fails: a long line would take forever
    for (std::size_t step = kFirstStep; step > 0;) {
      const auto longer = end + step < points.size() ? fit(start, end + step) : std::nullopt;
      isGrowing = isGrowing && longer;
      if (longer) {
        curve = longer;
        end += step;
      }
      if (isGrowing) step *= 2;
      if (!longer) step /= 2;
    }
    if (!curve || curve->IsFlat(kFlat)) {
      path->LineTo(points[end].x, points[end].y);
    } else {
      path->CurveTo(curve->control1.x, curve->control1.y, curve->control2.x, curve->control2.y, points[end].x,
                    points[end].y);
    }
  }
  return path;
}
