#include "geometry/LineEnds.h"

#include <algorithm>

#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Course.h"
#include "geometry/Lines.h"

namespace {

struct End {
  Point at, heading;
  std::size_t line;
  double runsOn;
  double turn = -2;  // the cosine of the smallest turn into another line so far
  OutlineSegments further{};
};

Point Heading(Point from, Point to) { return ZR_PointAlong(from, to, {}, 1); }

// Has a line run on along another one, from a place on that one, to the side where it turns less.
void Follow(End& end, const Course& other, double place) {
  constexpr double kAhead = 0.5;  // units: the direction is taken so near, since a curve turns further on
  const double all = other.GetLength(), most = std::min(end.runsOn, all / 2);
  for (const double sign : {1., -1.}) {
    const double left = other.IsClosed() ? most : std::min(most, sign > 0 ? all - place : place);
    if (left <= 0) continue;
    const Point ahead = other.PointAt(place + sign * std::min(left, kAhead));
    const double turn = ZR_Dot(Heading(other.PointAt(place), ahead), end.heading);
    if (turn <= end.turn) continue;
    end.turn = turn;
    const double from = sign > 0 ? place : place - left;
    const double start = from < 0 ? from + all : from;
    end.further = other.GetPart({start, start + left});
    if (sign < 0) ZR_Reverse(end.further);
  }
}

// Adds segments that begin beside the line's end: the first one is moved onto it.
void Append(OutlineSegments& line, OutlineSegments further) {
  if (further.empty()) return;
  auto& [curve, isCurve] = further.front();
  const Point at = line.back().curve.end;
  curve.control1 = curve.control1 + at - curve.start;
  curve.start = at;
  if (!isCurve) further.front() = ZR_LineSegment(at, curve.end);
  std::ranges::move(further, std::back_inserter(line));
}

// The end and the start of each line that is to run on, in turns.
std::vector<End> ListEnds(std::span<const EndingLine> lines) {
  std::vector<End> ends;
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const OutlineSegments line = lines[i].runsOn > 0 ? ZR_GetSegments(*lines[i].path) : OutlineSegments{};
    if (line.empty() || lines[i].path->IsClosed() || lines[i].path->pierce) continue;
    const CZR_CubicBezier &first = line.front().curve, &last = line.back().curve;
    constexpr double kLast = 0.05;  // of a curve
    ends.push_back({last.end, Heading(last.PointAt(1 - kLast), last.end), i, lines[i].runsOn});
    ends.push_back({first.start, Heading(first.PointAt(kLast), first.start), i, lines[i].runsOn});
  }
  return ends;
}

// Has the ends run on along the lines that pass near them.
void FollowOthers(std::vector<End>& ends, std::span<const EndingLine> lines, double near) {
  std::vector<CZR_DoubleRect> boxes;
  for (const End& end : ends) boxes.push_back(ZR_BoxAround(end.at, near));
  const BoxTree tree(boxes);
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const auto isOfOther = [&](std::size_t end) { return ends[end].line != i; };
    if (lines[i].path->pierce || !ZR_IsFinite(lines[i].path->GetCurveBounds()) ||
        std::ranges::none_of(tree.FindOverlapping(lines[i].path->GetCurveBounds()), isOfOther))
      continue;
    const Course course(*lines[i].path, near / 10);  // its chords must follow the line more closely than ends lie to it
    for (const Chord& chord : course.GetChords()) {
      for (const std::size_t k : tree.FindOverlapping(ZR_BoxBetween(chord.from, chord.to))) {
        const Point along = Heading(chord.from, chord.to);
        const double nearest = std::clamp(ZR_Dot(ends[k].at - chord.from, along), 0., chord.way.Length());
        if (isOfOther(k) && ZR_IsNear(ends[k].at, chord.from + along * nearest, near))
          Follow(ends[k], course, chord.way.from + nearest);
      }
    }
  }
}

}  // namespace

std::vector<std::unique_ptr<CZR_VyrnPath>> ZR_RunOnAlongOthers(std::span<const EndingLine> lines, double near) {
  std::vector<End> ends = ListEnds(lines);
  FollowOthers(ends, lines, near);
  std::vector<std::unique_ptr<CZR_VyrnPath>> longer(lines.size());
  for (std::size_t i = 0; i < ends.size(); i += 2) {
    if (ends[i].further.empty() && ends[i + 1].further.empty()) continue;
    OutlineSegments line = ZR_GetSegments(*lines[ends[i].line].path);
    for (const End& end : {ends[i], ends[i + 1]}) {
      Append(line, end.further);
      ZR_Reverse(line);
    }
    longer[ends[i].line] = ZR_MakePath(line);
  }
  return longer;
}
