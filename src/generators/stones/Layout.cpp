#include "generators/stones/Layout.h"

#include <unordered_map>

#include "document/objects/VyrnObject.h"
#include "generators/Stretches.h"
#include "geometry/Lines.h"

namespace {

constexpr double kTolerance = 1.5;  // units by which stones may be closer than the pitch
constexpr double kTouch = 0.1;      // units by which one stone may reach into another
constexpr double kSlide = 0.1;      // units that a stone moves on when it finds no room
constexpr double kRowInset = 2;     // units from the top and the bottom to the first and the last row
constexpr double kRounding = 1e-7;  // last digits do not decide whether a stone fits

// Stones in a grid of cells as wide as the room that each of them needs.
class Stones {
 public:
  explicit Stones(const CZR_VyrnRhinestoneSettings& settings)
      : m_room(std::max(settings.GetPitch() - kTolerance, settings.GetDiameter() - kTouch)) {}

  // How far a place is from being free; 0: it is.
  double GetOverlap(Point at) const {
    if (m_room <= 0 || m_centers.empty()) return 0;
    double nearest = m_room * m_room;
    const auto [column, row] = CellOf(at);
    for (long y = row - 1; y <= row + 1; ++y) {
      for (long x = column - 1; x <= column + 1; ++x) {
        const auto cell = m_lastInCell.find(Key(x, y));
        for (std::size_t i = cell == m_lastInCell.end() ? kNone : cell->second; i != kNone; i = m_previous[i])
          nearest = std::min(nearest, ZR_Dot(m_centers[i] - at, m_centers[i] - at));
      }
    }
    return nearest < m_room * m_room ? m_room - std::sqrt(nearest) : 0;
  }
  void Add(Point at) {
    if (m_room > 0) {
      const auto [column, row] = CellOf(at);
      std::size_t& last = m_lastInCell.try_emplace(Key(column, row), kNone).first->second;
      m_previous.push_back(std::exchange(last, m_centers.size()));
    }
    m_centers.push_back(at);
  }
  std::vector<Point> TakeCenters() { return std::move(m_centers); }

 private:
  static constexpr std::size_t kNone = -1;
  static std::uint64_t Key(long x, long y) { return (std::uint64_t(y) << 32) + std::uint64_t(x); }
  CZR_Point<long> CellOf(Point at) const {
    const double width = std::max(m_room, 1.0);
    return {long(std::floor(at.x / width)), long(std::floor(at.y / width))};
  }

  double m_room;
  std::vector<Point> m_centers;
  std::vector<std::size_t> m_previous;  // in the same cell
  std::unordered_map<std::uint64_t, std::size_t> m_lastInCell;
};

// Places a stone at every step along the line or, where it would overlap another one, as soon after that as there is
// room. `others` are stones that were placed before. Returns the distance from the last stone to the end of the line.
double PlaceAlong(std::span<const Point> line, double step, Stones& stones, const Stones* others = nullptr) {
  const auto place = [&](Point at) {
    const double overlap = std::max(stones.GetOverlap(at), others ? others->GetOverlap(at) : 0);
    if (overlap == 0) stones.Add(at);
    return overlap;
  };
  place(line.front());
  // Both count from the last stone, along the line.
  double segmentStart = 0, next = step;
  for (std::size_t i = 1; i < line.size(); ++i) {
    const double length = ZR_Distance(line[i - 1], line[i]);
    while (length > 0 && segmentStart + length + kRounding >= next) {
      const double overlap = place(ZR_Lerp(line[i - 1], line[i], (next - segmentStart) / length));
      if (overlap > 0) {
        next += kSlide * std::max(1.0, std::floor(overlap / kSlide));
      } else {  // now they count from this stone
        segmentStart -= next;
        next = step;
      }
    }
    segmentStart += length;
  }
  return segmentStart;
}

// Tries out changes of the pitch. Returns the one that brings the last stone closest to one step before the end of the
// line.
double FindAutoSpacing(std::span<const Point> line, const CZR_VyrnRhinestoneSettings& settings, const Stones& placed) {
  constexpr double kCloseEnough = 1;  // unit
  const AutoSpacing mode = settings.m_nAutoMode;
  const bool decreases = mode == AutoSpacing::DecreaseOrIncrease || mode == AutoSpacing::Decrease;
  const bool increases = mode == AutoSpacing::DecreaseOrIncrease || mode == AutoSpacing::Increase;
  const double pitch = settings.GetPitch();
  const double widest = pitch * double(std::clamp<std::int64_t>(settings.m_nAutoThreshold, 0, 100)) / 100;
  const double count = std::trunc(2 * pitch), step = widest / count;  // steps of half a unit at most, in each direction
  std::vector<double> extras;
  for (double i = 0; decreases && i < count; ++i) extras.push_back(-i * step);
  const double first = decreases ? 1 : 0;  // 0 is tried only once
  for (double i = 0; increases && i < count; ++i) extras.push_back((first + i) * step);
  double best = 0, least = INFINITY;
  for (const double extra : extras) {
    Stones trial(settings);
    const double miss = std::abs(PlaceAlong(line, pitch + extra, trial, &placed) - (pitch + extra));
    if (miss < least - kRounding) {
      best = extra;
      least = miss;
    }
    if (miss < kCloseEnough) break;
  }
  return best;
}

void FollowOutline(const CZR_VyrnObject& outline, const CZR_VyrnRhinestoneSettings& settings, Stones& stones) {
  for (const auto& path : outline.GetPathList().GetPaths()) {
    const std::vector<Point> line = path->Flatten({.step = 5});
    if (line.size() < 2) continue;
    PlaceAlong(line, settings.GetPitch() + (settings.m_bAutoSpacing ? FindAutoSpacing(line, settings, stones) : 0),
               stones);
  }
}

// Places in equal steps from one end to the other, as many as whole pitches fit into the room.
std::vector<double> Spread(double from, double to, double room, double pitch) {
  const double steps = std::floor(room / pitch + kRounding);
  std::vector<double> places{from};
  for (double i = 1; i <= steps && from < to; ++i) places.push_back(from + (to - from) * i / steps);
  return places;
}

void FillStones(const CZR_VyrnObject& outline, double pitch, Stones& stones) {
  const CZR_DoubleRect& box = outline.GetBounds();
  const double inset = std::min(kRowInset, box.Height() / 2);
  const std::vector<double> heights = Spread(box.top + inset, box.bottom - inset, box.Height(), pitch);
  const auto rows = ZR_FindStretches(outline, {}, heights);
  for (std::size_t row = 0; row < rows.size(); ++row) {
    for (const auto [from, to] : rows[row]) {
      for (const double x : Spread(from, to, to - from, pitch))
        if (stones.GetOverlap({x, heights[row]}) == 0) stones.Add({x, heights[row]});
    }
  }
}

}  // namespace

std::vector<Point> ZR_LayStones(const CZR_VyrnObject& outline, const CZR_VyrnRhinestoneSettings& settings) {
  Stones stones(settings);
  if (settings.m_bFill)
    FillStones(outline, settings.GetPitch(), stones);
  else
    FollowOutline(outline, settings, stones);
  return stones.TakeCenters();
}
