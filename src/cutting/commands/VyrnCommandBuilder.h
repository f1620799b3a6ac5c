// The builder makes commands of a job's paths: in the device's axes, as lines, with all passes, for the tool's blade.
#pragma once

#include "cutting/commands/BladeCompensation.h"
#include "cutting/models/CutFrame.h"
#include "geometry/bezier/CubicBezier.h"

class CZR_VyrnCutterSettings;

// The rule by which curves become points. Only with Hpgl are paths compensated for the blade, and begun where it points
// already.
enum class CurveRule {
  Hpgl,
  Twenties,  // about 20 steps apart, in whole steps: Graphtec
  Halves,    // halved down to 200 steps, then 12 apart, in whole steps: Silhouette
  Arcs,      // arcs, as the eCraft takes them
};

struct BuilderRules {
  // With CurveRule::Hpgl, for the tool's blade offset and overcut. False: the cutter does that by itself.
  bool compensates = true;
  OvercutStyle overcutStyle = OvercutStyle::PastStart;
  double curveStep = 40;         // between the points of a curve: about so many steps
  double fineStep = 1016. / 48;  // the same for pens: half a millimetre, at 1016 steps an inch
  bool flattensFinely = false;   // for blades, too
  CurveRule curveRule = CurveRule::Hpgl;

  static BuilderRules For(const CZR_VyrnCutterSettings& settings);  // the rules for HPGL cutters
};

class CZR_VyrnCommandBuilder {
 public:
  CZR_VyrnCommandBuilder(const CutFrame& frame, const BuilderRules& rules) : m_frame(frame), m_rules(rules) {}

  // Action and tool are those of the paths that follow. The tool must last as long as the commands.
  void SetAction(CutAction action);
  void CutToolData(const CZR_VyrnCutterSettingsToolData& tool);
  void PathUSBCommands(const CutPath& path, bool isInner, bool isDash = false);  // adds a path, with all its passes

  void PrepareCopies();  // once all paths are there: each copy begins as the last one has left the blade

  void MirrorAbout(bool mirrorY, bool mirrorX, Point center);  // the device's axes; what is mirrored gets whole steps

  const std::vector<CutCommand>& GetCommands() const { return m_commands; }
  std::size_t GetPointCount() const { return m_pointCount; }
  // The bounds are those of the holder's way; none: nothing is cut.
  const std::optional<CZR_DoubleRect>& GetBounds() const { return m_bounds; }
  bool IsSound() const { return m_isSound; }  // false: a point was no number, or beyond 32 bits, and was left out

 private:
  Point Map(const CZR_VyrnPathPoint* node);
  void AddPass(const CZR_VyrnPath& path, int pass);
  void AddPoint(Point at);
  void AddCurve(const CZR_CubicBezier& curve);
  void AddEvenly(const CZR_CubicBezier& curve, double count);
  void AddHalves(const CZR_CubicBezier& curve, double length);
  void AddArcs(const CZR_CubicBezier& curve, double length);
  void KeepAsItIs(CutPathCommand& command);
  void EndPath(CutPathCommand command, bool isClosed);
  void Measure(const CutPathCommand& command);

  CutFrame m_frame;
  BuilderRules m_rules;
  BladeCompensation m_blade;  // with lengths of 0 if the cutter compensates by itself
  CutAction m_action = CutAction::Cut;
  long m_passes = 1;

  CutPoints m_open;                               // the path being built
  std::vector<CutArc> m_arcs;                     // of that path
  int m_pendingPass = CZR_VyrnCutPoint::kNoPass;  // goes to the next point that is kept
  std::vector<CutCommand> m_commands;
  std::size_t m_pointCount = 0;
  std::optional<CZR_DoubleRect> m_bounds;
  bool m_isSound = true;
};

bool ZR_FitsDevice(Point steps);  // numbers within 32 bits
