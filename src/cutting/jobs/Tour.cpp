#include "cutting/jobs/Tour.h"

#include <limits>
#include <map>

#include "geometry/BoxTree.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"

namespace {

constexpr double kAroundMat = 50;  // units: what starts there still counts as on it
constexpr double kOffTheMat = std::numeric_limits<double>::infinity();

// The window before it grows: it holds the first band only.
CZR_DoubleRect FirstWindow(const TourRules& rules) {
  CZR_DoubleRect window{-kAroundMat, -kAroundMat, rules.mat.x + kAroundMat, rules.mat.y + kAroundMat};
  if (rules.band <= 0) return window;
  if (rules.direction == TourRules::Down) window.bottom = rules.band;
  if (rules.direction == TourRules::Up) window.top = window.bottom - rules.band;
  if (rules.direction == TourRules::Right) window.right = rules.band;
  if (rules.direction == TourRules::Left) window.left = window.right - rules.band;
  return window;
}

// How often the window must grow by a band to reach the point.
double BandOf(Point at, const CZR_DoubleRect& window, const TourRules& rules) {
  // One for each Direction, in that order.
  double beyond[] = {at.y - window.bottom, window.top - at.y, at.x - window.right, window.left - at.x};
  const double ahead = rules.band > 0 ? std::exchange(beyond[rules.direction], 0) : 0;
  if (std::ranges::max(beyond) > 0) return kOffTheMat;
  return ahead > 0 ? std::ceil(ahead / rules.band) : 0;
}

// Gives the topmost or leftmost start. Of several in about one row or column, it is the one farthest to the side.
const Point& FirstAtEdge(std::span<const Point> starts, const TourRules& rules) {
  const bool isDown = rules.direction == TourRules::Down;
  const double sameLine = !isDown ? 2 : rules.band > 0 ? rules.band : kUnitsPerInch;
  const double toSide = rules.beginsOnUsualSide == isDown ? -1 : 1;
  const Point* best = &starts.front();
  for (const Point& start : starts) {
    const Point step = start - *best;
    const double ahead = isDown ? step.y : step.x, aside = isDown ? step.x : step.y;
    if (std::abs(ahead) < sameLine ? aside * toSide > 0 : ahead < 0) best = &start;
  }
  return *best;
}

// Gives the start nearest to a bottom corner of the window, of those that lie low enough.
const Point& FirstNearCorner(std::span<const Point> starts, const CZR_DoubleRect& window, const TourRules& rules) {
  const bool isLeft = rules.beginsOnUsualSide == (rules.direction == TourRules::Up);
  const Point corner{isLeft ? window.left : window.right, window.bottom};
  const double step = rules.band > 0 ? rules.band : 1, lowest = std::ranges::max(starts, {}, &Point::y).y;
  const double highest = std::min(lowest, window.top - step * std::max(1., std::ceil((window.top - lowest) / step)));
  return *std::ranges::min_element(starts, {},
                                   [&](Point at) { return at.y >= highest ? ZR_Distance(corner, at) : kOffTheMat; });
}

}  // namespace

std::vector<std::size_t> ZR_FindTour(std::span<const Point> starts, const TourRules& rules) {
  if (starts.empty()) return {};
  const CZR_DoubleRect window = FirstWindow(rules);
  // The tour leads away from the edge at which it begins. At the top and the left edge it begins in the first row or
  // column; at the others, near a corner. The rules differ, and stay: a project is cut in the same order as ever.
  const bool atEdge = rules.direction == TourRules::Down || rules.direction == TourRules::Right;
  const Point& first = atEdge ? FirstAtEdge(starts, rules) : FirstNearCorner(starts, window, rules);
  std::vector<std::size_t> tour{std::size_t(&first - starts.data())};

  std::map<double, std::vector<std::size_t>> bands;  // by their numbers from the first window on
  for (std::size_t i = 0; i < starts.size(); ++i) {
    if (i != tour.front()) bands[BandOf(starts[i], window, rules)].push_back(i);
  }
  for (const auto& [band, members] : bands) {
    std::vector<CZR_DoubleRect> points;  // as boxes, which the tree takes
    for (const std::size_t i : members) points.push_back({starts[i].x, starts[i].y, starts[i].x, starts[i].y});
    BoxTree left(points);
    while (const std::optional<std::size_t> next = left.TakeNearest(starts[tour.back()]))
      tour.push_back(members[*next]);
  }
  return tour;
}
