#include "cutting/commands/VyrnCommandBuilder.h"

#include "cutting/models/VyrnCutterSettings.h"
#include "geometry/fitting/Biarc.h"

namespace {

constexpr long kMostPasses = 100;
constexpr double kMostPointsOfCurve = 1e6;
constexpr double kShortestCompensated = 12;  // steps; the holder is led around shorter lines less exactly

// Counts the equal parts of a curve whose straight lines stay that near to it. This is the usual bound for cubic
// curves, by the second differences of their control points.
double CountLinesWithin(double distance, const CZR_CubicBezier& curve) {
  const double bend = std::max(ZR_Length(curve.start - curve.control1 * 2 + curve.control2),
                               ZR_Length(curve.control1 - curve.control2 * 2 + curve.end));
  return std::ceil(std::sqrt(bend * 0.75 / distance));
}

// A dot of 1 mm is cut round by so many lines. Nearer than half a step is no use.
double CountNearLines(const CZR_CubicBezier& curve, const CutFrame& frame) {
  constexpr double kNear = 0.001;  // inches
  return CountLinesWithin(std::max(0.5, kNear * frame.stepsPerInch.x), curve);
}

}  // namespace

bool ZR_FitsDevice(Point steps) { return std::abs(steps.x) < 0x1p31 - 1 && std::abs(steps.y) < 0x1p31 - 1; }

BuilderRules BuilderRules::For(const CZR_VyrnCutterSettings& settings) {
  const ModelTraits& traits = settings.GetTraits();
  return {.compensates = !traits.compensatesItself,
          .overcutStyle = traits.overcutStyle,
          .curveStep = double(settings.GetCurveStep()),
          .fineStep = double(settings.stepsPerInch.x) / 48,  // half a millimetre
          .flattensFinely = traits.compensatesItself};
}

void CZR_VyrnCommandBuilder::SetAction(CutAction action) { m_commands.emplace_back(m_action = action); }

void CZR_VyrnCommandBuilder::CutToolData(const CZR_VyrnCutterSettingsToolData& tool) {
  m_commands.emplace_back(&tool);
  m_passes = std::clamp<long>(tool.multiCut, 1, kMostPasses);
  if (!ZR_FitsDevice({tool.bladeOffset, tool.overcut})) {
    m_isSound = false;
  } else if (m_rules.compensates) {
    m_blade.SetTool(tool.bladeOffset, tool.overcut, m_rules.overcutStyle);
  }
}

void CZR_VyrnCommandBuilder::PathUSBCommands(const CutPath& path, bool isInner, bool isDash) {
  if (!path.path->GetAnchor(0)) return;
  const CutPathCommand command{
      .source = path, .isDash = isDash, .passes = m_passes, .isPierced = path.path->pierce, .isInner = isInner};
  for (int pass = 1; pass <= m_passes; ++pass) {
    AddPass(*path.path, pass);
    if (!path.path->IsClosed() || pass == m_passes) EndPath(command, path.path->IsClosed());
  }
}

Point CZR_VyrnCommandBuilder::Map(const CZR_VyrnPathPoint* node) {
  const Point at = m_frame.ToDevice(node->position);
  if (ZR_FitsDevice(at)) return at;
  m_isSound = false;
  return {};
}

// A later pass of a closed path goes on from where the last one has ended.
void CZR_VyrnCommandBuilder::AddPass(const CZR_VyrnPath& path, int pass) {
  Point from = Map(path.GetAnchor(0));
  m_pendingPass = pass;
  if (m_open.empty()) AddPoint(from);
  for (const PathSegment& segment : path.GetSegments()) {
    const Point to = Map(segment.end);
    if (segment.IsCurve()) {
      AddCurve({from, Map(segment.control1), Map(segment.control2), to});
    } else if (path.pierce) {  // a hole is kept, however near the last one is
      m_open.push_back({to, std::exchange(m_pendingPass, CZR_VyrnCutPoint::kNoPass)});
    } else {
      AddPoint(to);
    }
    from = to;
  }
}

// A point less than a step from the last one that was kept is left out. So many tiny segments add up.
void CZR_VyrnCommandBuilder::AddPoint(Point at) {
  if (!m_open.empty() && std::abs(at.x - m_open.back().at.x) <= 1 && std::abs(at.y - m_open.back().at.y) <= 1) return;
  m_open.push_back({at, std::exchange(m_pendingPass, CZR_VyrnCutPoint::kNoPass)});
}

void CZR_VyrnCommandBuilder::AddCurve(const CZR_CubicBezier& curve) {
  if (ZR_IsNear(curve.start, curve.control1, 0.05) && ZR_IsNear(curve.end, curve.control2, 0.05)) {
    return AddPoint(curve.end);
  }
  const double length = curve.GetLength(), least = CountNearLines(curve, m_frame);
  if (m_rules.curveRule == CurveRule::Twenties) return AddEvenly(curve, std::max(length < 60 ? 4 : length / 20, least));
  if (m_rules.curveRule == CurveRule::Halves) return AddHalves(curve, length);
  if (m_rules.curveRule == CurveRule::Arcs) return AddArcs(curve, length);
  double step = length >= 300 ? m_rules.curveStep : std::min(m_rules.curveStep, 30.);
  if (m_rules.flattensFinely || m_action == CutAction::Draw) step = m_rules.fineStep;
  AddEvenly(curve,
            std::max({length / step, 3., m_blade.IsOn() ? std::min(least, length / kShortestCompensated) : least}));
}

void CZR_VyrnCommandBuilder::AddEvenly(const CZR_CubicBezier& curve, double count) {
  const int whole = int(std::clamp(count, 1., kMostPointsOfCurve));
  for (int i = 1; i <= whole; ++i) AddPoint(curve.PointAt(float(double(i) / whole)));
}

void CZR_VyrnCommandBuilder::AddHalves(const CZR_CubicBezier& curve, double length) {
  if (length <= 200 || length > 12 * kMostPointsOfCurve)
    return AddEvenly(curve, std::max(length / 12, CountNearLines(curve, m_frame)));
  const auto [first, second] = curve.Split(0.5);
  AddHalves(first, first.GetLength());
  AddHalves(second, second.GetLength());
}

void CZR_VyrnCommandBuilder::AddArcs(const CZR_CubicBezier& curve, double length) {
  const auto segments = length > 24 ? ZR_FitBiarcs(curve) : std::nullopt;
  if (!segments) return AddEvenly(curve, length / 2);
  for (const ZR_BiarcSegment& segment : *segments) {
    const std::size_t end = m_open.size();
    AddPoint(segment.end);
    if (segment.IsArc() && m_open.size() > end) m_arcs.push_back({end, segment.center, segment.sweep < 0});
  }
}

void CZR_VyrnCommandBuilder::KeepAsItIs(CutPathCommand& command) {
  command.points = m_open;
  command.arcs = std::exchange(m_arcs, {});
  if (m_rules.curveRule == CurveRule::Arcs || m_rules.curveRule == CurveRule::Hpgl) return;
  constexpr double kRoundingError = 1e-6;
  const auto whole = [](double value) { return double(long(value + kRoundingError)); };
  for (auto& [at, pass] : command.points) at = {whole(at.x), whole(at.y)};
}

void CZR_VyrnCommandBuilder::EndPath(CutPathCommand command, bool isClosed) {
  const bool isOneHole = m_open.size() == 1 && command.isPierced;
  const bool isHpgl = m_rules.curveRule == CurveRule::Hpgl;
  // The end may have been left out, too near to the last point. Without an overcut the piece would hang on there.
  if (isClosed && !isHpgl && m_open.size() > 1 && m_open.back().at != m_open.front().at)
    m_open.push_back({m_open.front().at});
  if (m_open.size() >= 2 || isOneHole) {
    // Holes have no direction: turning the blade for them would cut a slit beside the first.
    if (isHpgl && !command.isPierced)
      m_blade.Process(m_open, isClosed, command);
    else
      KeepAsItIs(command);
    m_pointCount += command.points.size();
    Measure(command);
    m_commands.emplace_back(std::move(command));
  }
  m_open.clear();
}

void CZR_VyrnCommandBuilder::PrepareCopies() {
  if (m_rules.curveRule != CurveRule::Hpgl) return;
  for (CutCommand& command : m_commands) {
    auto* const path = std::get_if<CutPathCommand>(&command);
    if (!path || path->isPierced) continue;
    m_blade.LeadBackTo(*path);
    return Measure(*path);
  }
}

void CZR_VyrnCommandBuilder::Measure(const CutPathCommand& command) {
  const Point first = command.points.front().at;
  if (!m_bounds) m_bounds = {first.x, first.y, first.x, first.y};
  for (const CZR_VyrnCutPoint& point : command.points) m_bounds->Include(point.at);
  for (const auto* const swivel : {&command.swivel, &command.swivelAgain})
    for (const Point at : *swivel) m_bounds->Include(at);
}

void CZR_VyrnCommandBuilder::MirrorAbout(bool mirrorY, bool mirrorX, Point center) {
  if (!mirrorX && !mirrorY) return;
  // Mirrored jobs have always had whole steps, along both axes.
  const auto mirror = [&](Point& at) {
    at = {std::trunc(at.x), std::trunc(at.y)};
    if (mirrorX) at.x = std::trunc(2 * center.x - at.x);
    if (mirrorY) at.y = std::trunc(2 * center.y - at.y);
  };
  m_bounds.reset();
  for (CutCommand& command : m_commands) {
    auto* const path = std::get_if<CutPathCommand>(&command);
    if (!path) continue;
    for (CZR_VyrnCutPoint& point : path->points) mirror(point.at);
    std::ranges::for_each(path->swivel, mirror);
    std::ranges::for_each(path->swivelAgain, mirror);
    for (CutArc& arc : path->arcs) {
      mirror(arc.center);
      if (mirrorX != mirrorY) arc.negativeSweep = !arc.negativeSweep;  // mirrored twice, it turns as before
    }
    Measure(*path);
  }
}
