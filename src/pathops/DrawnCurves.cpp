#include "pathops/DrawnCurves.h"

#include <algorithm>
#include <cmath>

#include "core/threads/Parallel.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"

static constexpr double kRounding = 2.5 / kClipperScale;  // of corners, twice

// A way along an outline, forwards or backwards. Its places are units from the outline's start. On a closed outline it
// may begin before that, or end behind it.
struct DrawnCurves::Run {
  std::size_t outline;
  double begin, end;
  bool IsForward() const { return end > begin; }
  double Length() const { return std::abs(end - begin); }
};

// Consecutive sides of a polygon that follow one run, or a single side that follows none.
struct DrawnCurves::Part {
  Point from, to;
  std::optional<Run> run;
};

static Point CornerOf(const IntPolygon& polygon, std::size_t i) {
  const ClipperLib::IntPoint& at = polygon[i % polygon.size()];
  return Point{double(at.X), double(at.Y)} * (1 / kClipperScale);
}

DrawnCurves::DrawnCurves(const PieceList& pieces, RenderFlags read) {
  constexpr std::size_t kLongest = 8;  // chords of a stretch
  std::vector<const CZR_VyrnPath*> paths;
  for (const CZR_VyrnObject* const piece : pieces) {
    for (const auto& path : piece->GetRenderPathList(read).GetPaths()) paths.push_back(path.get());
  }
  m_outlines.resize(paths.size());
  ZR_RunInParallel(paths.size(), [&](std::size_t i) { m_outlines[i] = Course(*paths[i], 1 / kClipperScale); });
  std::vector<CZR_DoubleRect> boxes;
  for (std::size_t i = 0; i < m_outlines.size(); ++i) {
    for (std::span<const Chord> left = m_outlines[i].GetChords(); !left.empty();) {
      const std::span<const Chord> chords = left.first(std::min(left.size(), kLongest));
      left = left.subspan(chords.size());
      m_stretches.push_back({i, chords});
      CZR_DoubleRect& box = boxes.emplace_back(ZR_BoxBetween(chords.front().from, chords.front().to));
      for (const Chord& chord : chords) box.Include(chord.to);
    }
  }
  m_tree.emplace(boxes);
}

// The run that a polygon's side follows. One that goes on with the last run is preferred, and continues it.
std::optional<DrawnCurves::Run> DrawnCurves::FindRun(Point from, Point to, const Run* last) const {
  const Point middle = ZR_MidPoint(from, to);
  const double half = ZR_Distance(from, to) / 2;
  const CZR_DoubleRect near = ZR_BoxAround(middle, kRounding);
  std::vector<std::size_t> stretches = m_tree->FindOverlapping(near);
  std::ranges::sort(stretches);
  std::optional<Run> found;
  for (const std::size_t i : stretches) {
    const auto& [outline, chords] = m_stretches[i];
    for (const Chord& chord : chords) {
      if (!near.Overlaps(ZR_BoxBetween(chord.from, chord.to))) continue;
      const Point along = (chord.to - chord.from) * (1 / chord.way.Length());
      const double middlePlace = chord.way.from + ZR_Dot(along, middle - chord.from);
      const bool isForward = ZR_Dot(along, to - from) >= 0;
      const double ahead = isForward ? half : -half;  // from the side's middle to its end
      const auto isAt = [&](double place, Point corner) {
        return ZR_Distance(m_outlines[outline].PointAt(place), corner) < kRounding;
      };
      if (!isAt(middlePlace - ahead, from) || !isAt(middlePlace + ahead, to)) continue;
      if (last && last->outline == outline && last->IsForward() == isForward) {
        const double expected = last->end + ahead;  // the place of the middle, if the last run goes on
        double off = middlePlace - expected;
        // On a closed outline, places a whole round apart are one.
        if (m_outlines[outline].IsClosed()) off = std::remainder(off, m_outlines[outline].GetLength());
        if (std::abs(off) < 2 * kRounding) return Run{outline, last->begin, expected + off + ahead};
      }
      if (!found) found = {outline, middlePlace - ahead, middlePlace + ahead};
    }
  }
  return found;
}

OutlineSegments DrawnCurves::GetSegments(const Run& run) const {
  const Course& outline = m_outlines[run.outline];
  const double length = outline.GetLength();
  auto [from, to] = std::minmax({run.begin, run.end});
  if (outline.IsClosed()) {
    const double rounds = std::floor(from / length) * length;
    from -= rounds;
    to -= rounds;
  }
  OutlineSegments segments = outline.GetPart({std::max(from, 0.), std::min(to, 2 * length)});
  if (!run.IsForward()) ZR_Reverse(segments);
  return segments;
}

bool DrawnCurves::GoesOn(const Run& run, const Run& next) const {
  const double apart = std::remainder(next.begin - run.end, m_outlines[run.outline].GetLength());
  return run.outline == next.outline && run.IsForward() == next.IsForward() && std::abs(apart) < 2 * kRounding;
}

std::vector<DrawnCurves::Part> DrawnCurves::ListParts(const IntPolygon& polygon) const {
  std::vector<Part> parts;
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    const Point from = CornerOf(polygon, i), to = CornerOf(polygon, i + 1);
    const Run* const last = parts.empty() || !parts.back().run ? nullptr : &*parts.back().run;
    const std::optional<Run> run = FindRun(from, to, last);
    if (run && last && run->outline == last->outline && run->begin == last->begin) {
      parts.back().to = to;
      parts.back().run = run;
    } else {
      parts.push_back({from, to, run});
    }
  }
  std::erase_if(parts, [](const Part& part) { return part.run && part.run->Length() < kRounding; });
  return parts;
}

std::unique_ptr<CZR_VyrnPath> DrawnCurves::Redraw(const IntPolygon& polygon) const {
  constexpr double kLeast = 0.9;  // of the polygon's length
  std::vector<Part> parts = ListParts(polygon);
  double length = 0, drawn = 0;
  for (std::size_t i = 0; i < polygon.size(); ++i)
    length += ZR_Distance(CornerOf(polygon, i), CornerOf(polygon, i + 1));
  for (const Part& part : parts) drawn += part.run ? part.run->Length() : 0;
  // Runs are longer than their sides where they take in tiny folds of the outline that the polygon has lost.
  const bool hasFolds = drawn > length + kRounding;
  if (drawn < kLeast * length || hasFolds) return nullptr;

  OutlineSegments segments;
  const std::optional<Run> first = parts.front().run, last = parts.back().run;
  const bool isRound = first && last && GoesOn(*last, *first);
  if (isRound && parts.size() == 1) {
    const Course& outline = m_outlines[first->outline];
    segments = outline.GetPart({0, outline.GetLength()});
    parts.clear();
  } else if (isRound) {
    parts.front().run->begin -= last->end - last->begin;
    parts.pop_back();
  }
  for (const auto& [from, to, run] : parts)
    std::ranges::copy(run ? GetSegments(*run) : OutlineSegments{ZR_LineSegment(from, to)},
                      std::back_inserter(segments));
  segments.back().curve.end = segments.front().curve.start;
  std::unique_ptr<CZR_VyrnPath> path = ZR_MakePath(segments);
  path->Close();
  return path;
}
