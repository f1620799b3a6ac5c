// A drag knife's tip trails its holder and swivels freely: the holder must run ahead, and swing around corners.
#pragma once

#include "cutting/commands/Commands.h"
#include "cutting/models/CutterModel.h"

class BladeCompensation {
 public:
  // Both lengths are in steps; 0 switches them off.
  void SetTool(double offset, double overcut, OvercutStyle style);
  bool IsOn() const { return m_offset > 0; }
  // Gives the path the holder's way, in its `points` and `swivel`, for a tip that is to pass two or more wanted points.
  // These may begin at another one afterwards, and go on for the overcut. The blade's direction is remembered.
  void Process(CutPoints& wanted, bool isClosed, CutPathCommand& path);
  void LeadBackTo(CutPathCommand& first) const;  // for the next copy, after the last path

 private:
  void Compensate(const CutPoints& wanted, CutPoints& holder) const;
  // The arc that turns the blade for a path whose holder begins with these points; empty: the blade need not turn.
  std::vector<Point> MakeSwivel(Point first, Point second) const;

  double m_offset = 0, m_overcut = 0;
  OvercutStyle m_style = OvercutStyle::PastStart;
  Point m_heading{0, 1};  // the holder's last move
  bool m_isFirstPath = true;
};
