// A drawing twice over: as commands, and as a polyline near them. The polyline is filled into a Shape, or gets new
// curves.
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
  Point end;                     // of Close: the start of the sub-path
  Point control1{}, control2{};  // of Cubic
};

class Path {
 public:
  using Polyline = std::vector<Point>;

  // Without an open sub-path, lines and curves only start one at their end, and Close does nothing.
  void MoveTo(Point at);
  void LineTo(Point end);
  void CubicTo(Point control1, Point control2, Point end);
  void Close();
  void Reset();  // the polylines stay
  std::span<const PathCommand> GetCommands() const { return m_commands; }

  // From the document and back. Curves that stay within 0.1 of their end are left out, flat ones come back as lines.
  void Add(const CZR_VyrnPath& path);
  void AddTo(CZR_VyrnPathList& paths) const;

  // New polylines, one for each sub-path. With a tolerance that is not above 0 there are none.
  void Convert(double tolerance) { Convert(tolerance, 0); }
  void ConvertWithSpacing(double tolerance) { Convert(tolerance, 4 * tolerance); }  // lines are divided, too
  std::span<const Polyline> GetPolylines() const { return m_polylines; }

  // New commands: each polyline in as few curves as keep the sum of its points' squared distances below the square of
  // the tolerance. One that ends on its start is closed. Without polylines nothing changes.
  void FitCurves(double tolerance);

 private:
  void Convert(double tolerance, double spacing);

  std::vector<PathCommand> m_commands;
  std::vector<Polyline> m_polylines;
  Point m_start;  // of the open sub-path
  bool m_isOpen = false;
};

}  // namespace Sweep
