// Directions are compared as plain numbers: 359 and 1 degrees differ by 358, not by 2. So some paths get an arc that
// they would not need. It does no harm, and cutters have been tuned to it.
#include "cutting/commands/BladeCompensation.h"

#include <numbers>

#include "geometry/Lines.h"
#include "geometry/PageUnits.h"

namespace {

constexpr double kSameDirection = 5, kSharpCorner = 25, kWorthASwivel = 30;  // degrees
constexpr double kCornerStep = 22, kSwivelStep = 20;                         // degrees
constexpr double kShortSegment = 10, kShortSegmentLead = 4;                  // steps

double RawDirection(Point vector) { return std::atan2(vector.y, vector.x) / kDegree; }
double Positive(double degrees) { return degrees < 0 ? degrees + 360 : degrees; }
double Direction(Point vector) { return Positive(RawDirection(vector)); }

Point Along(Point vector, double length) {
  const double own = ZR_Length(vector);
  return own == 0 ? Point{} : vector * (length / own);
}

Point OnCircle(Point center, double radius, double degrees) {
  return center + Point{std::cos(degrees * kDegree), std::sin(degrees * kDegree)} * radius;
}

// The arc goes the short way round, from the first direction on and without the last.
void AddArc(Point from, Point to, Point center, double radius, double step, auto add) {
  double angle = RawDirection(from - center), end = RawDirection(to - center);
  if (std::abs(end - angle) > 180) {  // the short way leads over 180 degrees, where the numbers jump
    angle = Positive(angle);
    end = Positive(end);
  }
  const double sign = end > angle ? 1 : -1;
  for (; (end - angle) * sign > 0; angle += step * sign) add(OnCircle(center, radius, angle));
}

// Starts a closed path where it runs most nearly as the blade points, so that the blade turns little or not at all. The
// path may hold several laps, one for each pass.
void RotateToDirection(CutPoints& points, double blade) {
  const auto difference = [&](std::size_t i) { return std::abs(Direction(points[i + 1].at - points[i].at) - blade); };
  std::size_t best = 0;
  double least = difference(0);
  for (std::size_t i = 1; i + 1 < points.size() && least >= kSameDirection; ++i) {
    if (const double here = difference(i); here < least) {
      best = i;
      least = here;
    }
  }
  if (best == 0) return;

  // All laps are equally long. So the passes begin at the same places in the list as before, though at other points.
  std::vector<std::size_t> passStarts;
  for (std::size_t i = 0; i < points.size(); ++i) {
    if (std::exchange(points[i].pass, CZR_VyrnCutPoint::kNoPass) != CZR_VyrnCutPoint::kNoPass) passStarts.push_back(i);
  }
  points.erase(points.begin());  // the last point is the same one
  std::ranges::rotate(points, points.begin() + std::ptrdiff_t(best - 1));
  points.push_back(points.front());
  int pass = 0;
  for (const std::size_t i : passStarts) points[i].pass = ++pass;
}

// The overcut ends after one more lap at the latest.
void CutPastStart(CutPoints& points, double length) {
  for (std::size_t i = 1, count = points.size(); i < count && length > 0; ++i) {
    const Point from = points[i - 1].at, segment = points[i].at - from;
    points.push_back(ZR_Length(segment) > length ? CZR_VyrnCutPoint{from + Along(segment, length)} : points[i]);
    length -= ZR_Length(segment);
  }
}

void ExtendBothEnds(CutPoints& points, double length) {
  const Point first = points.front().at, last = points.back().at;
  points.push_back({last + Along(last - points[points.size() - 2].at, length)});
  points.insert(points.begin(), {first + Along(first - points[1].at, length)});
}

}  // namespace

void BladeCompensation::SetTool(double offset, double overcut, OvercutStyle style) {
  m_offset = offset;
  m_overcut = overcut;
  m_style = style;
}

void BladeCompensation::Process(CutPoints& wanted, bool isClosed, CutPathCommand& path) {
  if (isClosed) RotateToDirection(wanted, Direction(m_heading));
  if (m_overcut > 0 && !path.isDash) {
    if (m_style == OvercutStyle::BothEnds) ExtendBothEnds(wanted, m_overcut);
    if (m_style == OvercutStyle::PastStart && isClosed) CutPastStart(wanted, m_overcut);
  }
  if (m_offset > 0) {
    Compensate(wanted, path.points);
  } else {
    path.points = wanted;
  }
  // Nobody knows how the blade stands before the first path.
  if (m_offset > 0 && !m_isFirstPath) path.swivel = MakeSwivel(path.points[0].at, path.points[1].at);
  m_heading = path.points.back().at - path.points[path.points.size() - 2].at;
  m_isFirstPath = false;
}

void BladeCompensation::LeadBackTo(CutPathCommand& first) const {
  if (IsOn()) first.swivelAgain = MakeSwivel(first.points[0].at, first.points[1].at);
}

// The holder runs ahead of the tip by the offset, and swings around each sharp corner on an arc.
void BladeCompensation::Compensate(const CutPoints& wanted, CutPoints& holder) const {
  const Point lead = Along(wanted[1].at - wanted[0].at, m_offset);
  holder.reserve(wanted.size());
  holder.push_back({wanted[0].at + lead, wanted[0].pass});
  holder.push_back({wanted[1].at + lead});
  double heading = RawDirection(wanted[1].at - wanted[0].at);
  for (std::size_t i = 2; i < wanted.size(); ++i) {
    const Point corner = wanted[i - 1].at, next = wanted[i].at - corner, at = holder.back().at;
    const double before = std::exchange(heading, RawDirection(next));
    // A short segment ends before the blade has quite turned into it, so the holder pulls the blade a little farther.
    double ahead = ZR_Length(next) < kShortSegment ? m_offset + kShortSegmentLead : m_offset;
    // A gentle bend from 179 to -179 degrees counts as a sharp corner, too. Its arc is 2 degrees long.
    if (std::abs(heading - before) > kSharpCorner) {
      // The arc begins where the holder is. What a short segment has put it ahead stays until the next gentle bend.
      ahead = ZR_Distance(corner, at);
      const Point end = corner + Along(next, ahead);
      AddArc(at, end, corner, ahead, kCornerStep, [&](Point point) {
        if (!ZR_IsNear(point, at, 1e-6)) holder.push_back({point});
      });
      holder.push_back({end});
    }
    // The blade leaves the corner on the way to this point: so does a pass that begins at the corner.
    holder.push_back({wanted[i].at + Along(next, ahead), wanted[i - 1].pass});
  }
  holder.shrink_to_fit();
}

std::vector<Point> BladeCompensation::MakeSwivel(Point first, Point second) const {
  std::vector<Point> arc;
  if (std::abs(Direction(m_heading) - Direction(second - first)) <= kWorthASwivel) return arc;
  const Point tip = first - Along(second - first, m_offset);
  AddArc(tip + Along(m_heading, m_offset), first, tip, m_offset, kSwivelStep, [&](Point at) { arc.push_back(at); });
  arc.push_back(first);
  return arc;
}
