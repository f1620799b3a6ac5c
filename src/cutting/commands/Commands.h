// Commands tell a device what to do, whatever its language. Points are in its own axes and steps, but not yet placed.
#pragma once

#include <variant>
#include <vector>

#include "cutting/models/VyrnCutterSettingsToolData.h"
#include "geometry/VyrnPath.h"

enum class CutAction { Cut, Draw, Score, FlexCutSumma, FlexCutKov, Creasing };  // FlexCut perforates

struct CZR_VyrnCutPoint {
  static constexpr int kNoPass = -1;

  Point at{};
  int pass = kNoPass;  // counted from 1: it begins here, or at the corner before. Some cutters go deeper with each
};
using CutPoints = std::vector<CZR_VyrnCutPoint>;

// An arc leads to one of a path's points, in place of a straight line.
struct CutArc {
  std::size_t end = 0;  // the place of that point
  Point center{};
  bool negativeSweep = false;
};

// A path is the way of the tool's holder: lifted to the first point, lowered through the others.
struct CutPathCommand {
  CutPoints points{};
  // A lowered way before the points, which turns the blade into the path's first direction.
  std::vector<Point> swivel{};
  CutPath source{};     // as it is on the page, for devices that take curves
  bool isDash = false;  // a dash gets no overcut, which would close the gaps
  // A closed path has all its passes in its points; an open one is sent once for each pass.
  long passes = 1;
  bool isPierced = false;            // each point is a hole of its own
  bool isInner = false;              // the path lies inside another one
  std::vector<CutArc> arcs{};        // with CurveRule::Arcs
  std::vector<Point> swivelAgain{};  // in place of an empty swivel, when the job begins again for its next copy

  const std::vector<Point>& GetSwivel(bool isAgain) const { return isAgain && swivel.empty() ? swivelAgain : swivel; }
};

// An action or a tool counts for all paths after it. The tools belong to the job.
using CutCommand = std::variant<CutAction, const CZR_VyrnCutterSettingsToolData*, CutPathCommand>;
