// A drawing in two forms: as commands, and as polylines that approximate them. The polylines are filled into a
// Shape, or get new curves.
#pragma once

#include <span>
#include <vector>

#include "geometry/Point.h"

class CZR_VyrnPath;
class CZR_VyrnPathList;

namespace Sweep {

struct PathCommand {
  enum Kind { Move, Line, Cubic, Close };
  Kind kind;
  Point end;                     // for Close: the start of the sub-path
  Point control1{}, control2{};  // for Cubic
};

class Path {
 public:
  using Polyline = std::vector<Point>;

  // If no sub-path is open, a line or curve only begins one at its end, and Close does nothing.
  void MoveTo(Point at);
  void LineTo(Point end);
  void CubicTo(Point control1, Point control2, Point end);
  void Close();
  void Reset();  // keeps the polylines
  std::span<const PathCommand> GetCommands() const { return m_commands; }

  // From and to the document's paths. Curves that stay within 0.1 of their end are dropped, and flat ones become lines.
  void Add(const CZR_VyrnPath& path);
  void AddTo(CZR_VyrnPathList& paths) const;

  // Makes new polylines, one for each sub-path, and ends the open one. If the tolerance is not above 0, there are none.
  void Convert(double tolerance) { Convert(tolerance, 0); }
  void ConvertWithSpacing(double tolerance) { Convert(tolerance, 4 * tolerance); }  // also divides lines
  std::span<const Polyline> GetPolylines() const { return m_polylines; }

  // Makes new commands: each polyline gets as few curves as keep the sum of its points' squared distances below the
  // square of the tolerance. A polyline that ends where it started is closed. Without polylines nothing changes.
  void FitCurves(double tolerance);

 private:
  void Convert(double tolerance, double spacing);

  std::vector<PathCommand> m_commands;
  std::vector<Polyline> m_polylines;
  Point m_start;  // of the open sub-path
  bool m_isOpen = false;
};

}  // namespace Sweep
