// Saga's cutters. The program guides the sensor of the ARMS over the marks, unless its server on this machine does.
#include "core/text/Numbers.h"
#include "cutting/devices/Devices.h"
#include "cutting/devices/Replies.h"
#include "cutting/devices/VyrnDeviceHpgl.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "geometry/fitting/LineFit.h"

using namespace std::chrono_literals;

namespace {

// In the device's axes and steps, from where the first mark should be.
struct SagaScan {
  // Gives where a line was met; none: the probe has met nothing.
  std::function<std::optional<Steps>(Steps from, Steps to)> probe;
  Steps apart;
  double armLength, lineWidth;
};

// Points of an arm, or of a side of the sheet: x runs along it, and y across.
using Trace = std::vector<Point>;

constexpr double kStepsPerMm = 40;  // near enough for a line's width, whatever the user has measured

struct Arm {
  bool runsAlongY;
  long start, length, across;  // the length has a sign
};

// Finds one arm with a sensor that only tells where a probe has met a line.
class ArmScan {
 public:
  ArmScan(const SagaScan& scan, const Arm& arm) : m_scan(scan), m_arm(arm) {}

  // Gives up to three points along the middle of the arm's line. Empty: the arm was not found. Each probe runs across
  // the line, from 5 to 10 mm before it to as far behind it.
  Trace Run() {
    const Hit first = FindFirst();
    if (!first) return {};
    long along = first->x;
    // The line is probed from both sides, as each probe only meets the edge that it comes to first. The probe from
    // below has always been the shorter one.
    const auto fromAbove = [&] { return Probe(along, first->y + 300, first->y - 300); };
    for (int further = 0; further < 2; ++further) {
      along = Beyond(along, 0.3);
      Hit one = fromAbove();
      const bool isPastEnd = !one;
      if (isPastEnd) {
        along = Beyond(along, -0.15);  // half the way back
        one = fromAbove();
      }
      const Hit other = Probe(along, first->y - 300, first->y + 200);
      if (one && other) Keep(*one, *other);
      if (!other && !isPastEnd) break;  // well within the arm, a line has both edges: this is another one
    }
    const bool canBeFitted = std::ranges::adjacent_find(m_points, std::not_equal_to(), &Point::x) != m_points.end();
    return canBeFitted ? m_points : Trace();
  }

 private:
  using Hit = std::optional<Steps>;

  Hit FindFirst() {
    long along = m_arm.start;
    for (int attempt = 0; attempt < 4; ++attempt) {
      along = Beyond(along, 0.2);
      const Hit one = Probe(along, m_arm.across + 400, m_arm.across - 400);
      const Hit other = Probe(along, m_arm.across - 300, m_arm.across + 200);
      if (!one || !other) continue;
      if (Agree(*one, *other)) {
        Keep(*one, *other);
        return one;
      }
      if (!m_arm.runsAlongY) break;
    }
    return std::nullopt;
  }

  Hit Probe(long along, long from, long to) const {
    const auto turn = [this](Steps at) { return m_arm.runsAlongY ? Steps{at.y, at.x} : at; };
    const Hit hit = m_scan.probe(turn({along, from}), turn({along, to}));
    return hit ? Hit(turn(*hit)) : std::nullopt;
  }

  long Beyond(long along, double share) const { return long(double(along) + share * double(m_arm.length)); }

  static bool Agree(Steps one, Steps other) {
    return std::abs(one.x - other.x) <= 99 && std::abs(one.y - other.y) <= 199;
  }

  // Keeps the middle between the two edges of a line, unless they are too far apart to belong to one.
  void Keep(Steps one, Steps other) {
    const Point a{double(one.x), double(one.y)}, b{double(other.x), double(other.y)};
    if (Agree(one, other) && ZR_Distance(a, b) < 1.5 * m_scan.lineWidth) m_points.push_back(ZR_MidPoint(a, b));
  }

  const SagaScan& m_scan;
  const Arm m_arm;
  Trace m_points;
};

// The line y = slope * x + height.
struct Line {
  double slope, height;
};

Line Fit(Trace trace) {
  std::ranges::sort(trace, {}, &Point::x);
  const std::vector<double> ys = ZR_FitLine(trace);
  const double slope = (ys.back() - ys.front()) / (trace.back().x - trace.front().x);
  return {slope, ys.front() - slope * trace.front().x};
}

// Gives the corners of the four marks, near (0, 0), (x, 0), (x, y) and (0, y). None: a mark was not found.
// Both arms of each mark are scanned. Along each side of the sheet, a line is fitted to the arms of two marks. The
// corners are where these lines cross. If the first mark has given few points, it is scanned again at the end.
std::optional<std::array<Point, 4>> ScanMarks(const SagaScan& scan) {
  struct Mark {
    bool isFarX, isFarY;
  };
  constexpr Mark kMarks[] = {{false, false}, {true, false}, {true, true}, {false, true}};
  constexpr std::size_t kAllPoints = 6;                  // of a mark: three on each arm
  Trace alongX[2], alongY[2];                            // the points on the near side of the sheet, and on the far one
  const auto scanMark = [&](Mark mark) -> std::size_t {  // gives the number of points; 0: not found
    const Steps at{mark.isFarX ? scan.apart.x : 0, mark.isFarY ? scan.apart.y : 0};
    const auto length = long(scan.armLength);
    const Arm upright{.runsAlongY = true, .start = at.y, .length = mark.isFarY ? -length : length, .across = at.x};
    const Arm level{.runsAlongY = false, .start = at.x, .length = mark.isFarX ? -length : length, .across = at.y};
    const Trace onUpright = ArmScan(scan, upright).Run();
    const Trace onLevel = onUpright.empty() ? Trace() : ArmScan(scan, level).Run();
    std::ranges::copy(onUpright, std::back_inserter(alongY[mark.isFarX]));
    std::ranges::copy(onLevel, std::back_inserter(alongX[mark.isFarY]));
    return onLevel.empty() ? 0 : onUpright.size() + onLevel.size();
  };
  const std::size_t ofFirst = scanMark(kMarks[0]);
  if (ofFirst == 0 || !std::ranges::all_of(std::span(kMarks).subspan(1), scanMark)) return std::nullopt;
  if (ofFirst < kAllPoints && scanMark(kMarks[0]) == 0) return std::nullopt;

  std::array<Point, 4> corners;
  for (std::size_t i = 0; const auto& [isFarX, isFarY] : kMarks) {
    // The level line is y = slope * x + height, the upright one x = slope * y + height.
    const Line level = Fit(alongX[isFarY]), upright = Fit(alongY[isFarX]);
    const double x = (upright.slope * level.height + upright.height) / (1 - upright.slope * level.slope);
    if (!std::isfinite(x)) return std::nullopt;
    corners[i++] = {x, level.slope * x + level.height};
  }
  return corners;
}

class CZR_VyrnDeviceSaga : public CZR_VyrnDeviceHpgl {
 public:
  using CZR_VyrnDeviceHpgl::CZR_VyrnDeviceHpgl;

 private:
  bool HasServer() const { return m_settings.portKind == PortKind::LocalServer; }
  WritePolicy GetWritePolicy() const override {
    WritePolicy policy = CZR_VyrnDeviceHpgl::GetWritePolicy();
    if (HasServer()) policy.chunk = 1024;
    return policy;
  }

  // The ARMS counts from where its sensor has found the first mark.
  Steps PlaceForRegMarks(const BuiltMarks& marks, const CutFrame& frame) const override {
    if (m_settings.GetMarkKind() != MarkKind::ByCutter) return CZR_VyrnDeviceHpgl::PlaceForRegMarks(marks, frame);
    const Point steps = marks.expected[ZR_GetMarkOrder(m_mat)[0]];
    const Point first =
        frame.ToDevice(Point{steps.x / marks.stepsPerInch.x, steps.y / marks.stepsPerInch.y} * kUnitsPerInch);
    return Steps{} - ZR_RoundSteps(first) - Steps{m_settings.laserOffset.y, m_settings.laserOffset.x};
  }

  void SendMarkDistances(const BuiltMarks&, Steps apart) override {
    if (HasServer()) m_output->Send(MakeTb99Block("TB24", apart, ";"));
  }

  bool FindMarks(const BuiltMarks& marks, CZR_VyrnProgress&) override {
    if (HasServer()) {  // it finds the marks, and corrects the job by itself
      m_found = marks.expected;
      return true;
    }
    const MarkValues& values = m_settings.GetRegMarks()->GetValues();
    Replies replies(*m_output);
    const auto corners = ScanMarks({.probe = [&](Steps from, Steps to) { return ProbeLine(replies, from, to); },
                                    .apart = ZR_GetMarkDistances(marks, m_mat.GetOrientation()),
                                    .armLength = m_settings.ToDeviceX(Unit::Millimetre, values.size),
                                    .lineWidth = values.thickness * kStepsPerMm});
    if (!corners) return false;
    const CutFrame frame = m_cutter.MakeFrame(m_mat);
    const std::array<Corner, 4> order = ZR_GetMarkOrder(m_mat);
    const Point first = frame.FlipToDevice(marks.expected[order[0]]);
    m_found.emplace();
    for (std::size_t i = 0; i < order.size(); ++i) (*m_found)[order[i]] = frame.FlipFromDevice(first + (*corners)[i]);
    return true;
  }

  bool CountsFromFirstMark() const override { return m_settings.GetMarkKind() == MarkKind::ByCutter; }

  // "MROK 12,34;"
  std::optional<Steps> ProbeLine(Replies& replies, Steps from, Steps to) {
    m_output->Pause(20ms);
    m_output->Send(ZR_FormatText("MK%d,%d,%d,%d,%d;MS;", from.x, from.y, to.x, to.y,
                                 m_settings.GetRegMarks()->GetValues().sensitivity));
    m_output->Pause(20ms);
    const std::string reply = replies.ReadUntil(";", 10s).value_or("");
    const std::size_t start = reply.find("MROK"), comma = start == reply.npos ? start : reply.find(',', start + 5);
    if (comma == reply.npos) return std::nullopt;
    const Steps hit{ZR_StringToLong(reply.substr(start + 5)), ZR_StringToLong(reply.substr(comma + 1))};
    return ZR_FitsDevice({double(hit.x), double(hit.y)}) ? std::optional(hit) : std::nullopt;
  }
};

}  // namespace

const DeviceMaker ZR_MakeSagaDevice = ZR_MakeDevice<CZR_VyrnDeviceSaga>;
