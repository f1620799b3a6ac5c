#include "formats/craft/embroidery/Rounds.h"

#include <cmath>
#include <optional>
#include <span>

#include "geometry/Lines.h"

namespace {

constexpr double kNear = 4;                  // off the line, as stitches are that cut off its bends
constexpr double kAway = 20;                 // farther than stitches go that only fasten the thread
constexpr int kMostReturns = 4;              // to the start: fillings pass it again and again
constexpr std::size_t kMostStitches = 4000;  // ten metres: no placement line is longer

struct Place {
  std::size_t edge;  // of the round, by its first point
  Point at;
};

// Where the needle goes down near the line, at most that far along it, onwards or back.
std::optional<Place> Follow(std::span<const Point> round, const Place& from, Point to, double farthest) {
  std::optional<Place> found;
  double nearest = kNear;
  for (const bool isOnwards : {true, false}) {
    Place place = from;
    for (double way = 0; way <= farthest;) {
      const std::size_t next = (place.edge + 1) % round.size();
      const Point end = round[isOnwards ? next : place.edge];
      const Point near = ZR_ClosestPointOnSegment(to, place.at, end);
      const double off = ZR_Distance(near, to);
      if (off < nearest && way + ZR_Distance(place.at, near) <= farthest) nearest = off, found = {place.edge, near};
      way += ZR_Distance(place.at, end);
      place = {isOnwards ? next : (place.edge + round.size() - 1) % round.size(), end};
    }
  }
  return found;
}

bool FollowsAgain(std::span<const Point> round, std::span<const Point> rest) {
  std::optional<Place> place = Place{0, round.front()};
  Point needle = round.front();
  for (const Point to : rest) {
    place = Follow(round, *place, to, ZR_Distance(needle, to) + 2 * kAway);
    if (!place) return false;
    needle = to;
  }
  return true;
}

// Not so what goes out and comes back on the same way.
bool HasArea(std::span<const Point> round) {
  double area = 0, length = 0;
  for (Point last = round.back(); const Point point : round) {
    area += ZR_Cross(last - round.front(), point - round.front()) / 2;
    length += ZR_Distance(last, point);
    last = point;
  }
  return std::abs(area) > kNear * length / 2;
}

}  // namespace

bool ZR_KeepFirstRound(std::vector<Point>& line) {
  if (line.size() > kMostStitches) return false;
  const Point start = line.front();
  bool isAway = false;
  int returns = 0;
  for (std::size_t i = 1; i < line.size() && returns < kMostReturns; ++i) {
    if (!isAway || ZR_DistanceToSegment(start, line[i - 1], line[i]) > kNear) {
      isAway |= ZR_Distance(start, line[i]) > kAway;
      continue;
    }
    const std::span round = std::span(line).first(i);
    if (HasArea(round) && FollowsAgain(round, std::span(line).subspan(i))) {
      line.resize(i);
      line.push_back(start);
      return true;
    }
    isAway = false;
    ++returns;
  }
  return false;
}
