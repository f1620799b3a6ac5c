/*
 * Records drawing calls as commands, trades them with the document's paths, and flattens them into
 * polylines. Whatever is drawn while no sub-path is open turns into a Move, so each sub-path
 * begins with one; flattening and export rely on this when they append to the last polyline or
 * path. Curves are halved until they are flat, and lines are divided only if a spacing is given.
 */
#include "sweep/Path.h"

#include <algorithm>

#include "geometry/VyrnPathList.h"
#include "geometry/bezier/CubicBezier.h"

namespace Sweep {
namespace {

// A curve becomes at most 2^8 = 256 lines, even if tolerance or spacing ask for more.
constexpr int kMostHalvings = 8;
// A line that is miles long is divided more coarsely than asked for: into so many parts, and all lines together.
constexpr double kMostParts = 4096, kMostPartsOfAll = 4e6;

// The line must already have a point. Repeats are dropped, so closing a sub-path that is back at
// its start adds nothing.
void AddPoint(Path::Polyline& line, Point at) {
  if (at != line.back()) line.push_back(at);
}

// Whether a curve can be drawn as a line: three times its controls' distance from the chord is within the tolerance.
// With a spacing, no line may be longer than that.
bool IsFlat(const CZR_CubicBezier& curve, double tolerance, double spacing) {
  const Point chord = curve.end - curve.start;
  const Point leaving = (curve.control1 - curve.start) * 3, arriving = (curve.end - curve.control2) * 3;
  const double length = ZR_Length(chord);
  if (length < 0.01) return std::max(ZR_Dot(leaving, leaving), ZR_Dot(arriving, arriving)) < tolerance;
  if (spacing > 0 && length > spacing) return false;
  // The cross product is the distance times the chord's length, hence the factor on the right.
  // With a tolerance of 0.3, a control may lie just under 0.1 off the chord.
  return std::max(std::abs(ZR_Cross(leaving, chord)), std::abs(ZR_Cross(arriving, chord))) < tolerance * length;
}

void AddCurve(Path::Polyline& line, const CZR_CubicBezier& curve, double tolerance, double spacing, int halvings) {
  if (halvings == 0 || IsFlat(curve, tolerance, spacing)) return AddPoint(line, curve.end);
  const auto [first, second] = curve.Split(0.5);
  AddCurve(line, first, tolerance, spacing, halvings - 1);
  AddCurve(line, second, tolerance, spacing, halvings - 1);
}

void AddLine(Path::Polyline& line, Point end, double spacing, double mostParts) {
  const Point start = line.back();
  const double length = spacing > 0 ? ZR_Distance(start, end) : 0;
  // With a spacing of 4, a length of 10 gets points at 4 and 8, then the end. A length of 40960 in
  // at most 4096 parts gets steps of 10 instead.
  const double step = std::max(spacing, length / mostParts);
  for (double k = 1; k * step < length - 1e-9; ++k) AddPoint(line, ZR_Lerp(start, end, k * step / length));
  AddPoint(line, end);
}

}  // namespace

void Path::MoveTo(Point at) {
  m_commands.push_back({PathCommand::Move, at});
  m_start = at;
  m_isOpen = true;
}

void Path::LineTo(Point end) {
  if (!m_isOpen) return MoveTo(end);
  m_commands.push_back({PathCommand::Line, end});
}

void Path::CubicTo(Point control1, Point control2, Point end) {
  if (!m_isOpen) return MoveTo(end);
  m_commands.push_back({PathCommand::Cubic, end, control1, control2});
}

void Path::Close() {
  if (m_isOpen) m_commands.push_back({PathCommand::Close, m_start});
  m_isOpen = false;
}

void Path::Reset() {
  m_commands.clear();
  m_isOpen = false;
}

void Path::Add(const CZR_VyrnPath& path) {
  const CZR_VyrnPathPoint* first = path.GetAnchor(0);
  if (!first) return;
  MoveTo(first->position);
  for (const auto& [start, control1, control2, end] : path.GetSegments()) {
    // The start that counts is the last point kept, not the segment's own, so that a row of tiny
    // dropped curves cannot add up to a gap.
    const auto isAtEnd = [at = end->position](Point point) { return ZR_IsNear(point, at, 0.1); };
    if (!control1) {
      LineTo(end->position);
    } else if (!isAtEnd(m_commands.back().end) || !isAtEnd(control1->position) || !isAtEnd(control2->position)) {
      CubicTo(control1->position, control2->position, end->position);
    }
  }
  if (path.IsClosed()) Close();
}

void Path::AddTo(CZR_VyrnPathList& paths) const {
  std::unique_ptr<CZR_VyrnPath> path;
  const auto finish = [&] {
    if (!path) return;
    path->RecomputeBounds();
    paths.AddPath(std::move(path));
  };
  Point current;
  for (const auto& [kind, end, control1, control2] : m_commands) {
    if (kind == PathCommand::Move) {
      finish();
      path = std::make_unique<CZR_VyrnPath>();
    }
    if (kind == PathCommand::Close) {
      path->Close();
    } else if (kind == PathCommand::Cubic && !CZR_CubicBezier{current, control1, control2, end}.IsFlat(0.01)) {
      path->CurveTo(control1.x, control1.y, control2.x, control2.y, end.x, end.y);
    } else {
      // A Move comes here too: its point is the first of the new path.
      path->AddPoint(end);
    }
    current = end;
  }
  finish();
}

void Path::Convert(double tolerance, double spacing) {
  m_isOpen = false;
  m_polylines.clear();
  if (!(tolerance > 0)) return;
  // With 3999 commands, a line gets at most 4e6 / 4000 = 1000 parts.
  const double mostParts = std::clamp(kMostPartsOfAll / double(m_commands.size() + 1), 4., kMostParts);
  for (const auto& [kind, end, control1, control2] : m_commands) {
    if (kind == PathCommand::Move) {
      m_polylines.push_back({end});
      continue;
    }
    Polyline& line = m_polylines.back();
    if (kind == PathCommand::Cubic) {
      AddCurve(line, {line.back(), control1, control2, end}, tolerance, spacing, kMostHalvings);
    } else {
      AddLine(line, end, spacing, mostParts);
    }
  }
}

}  // namespace Sweep
