#include "cutting/devices/makers/VyrnDeviceKnkForce.h"

#include "core/text/Numbers.h"
#include "cutting/devices/Devices.h"

using namespace std::chrono_literals;

namespace {

// What a reply such as "name=value;" tells.
std::optional<long> ValueOf(std::string_view name, std::string_view reply) {
  const std::size_t start = reply.find(std::string(name) + '=');
  if (start == reply.npos) return std::nullopt;
  const long value = ZR_StringToLong(reply.substr(start + name.size() + 1));
  return ZR_FitsDevice({double(value), 0}) ? std::optional(value) : std::nullopt;
}

}  // namespace

void CZR_VyrnDeviceKnkForce::BeginJob() {
  m_settings.headOrigin = {};
  CZR_VyrnDeviceHpgl::BeginJob();
}

void CZR_VyrnDeviceKnkForce::Jog(JogDirection direction, JogStep step) {
  using enum JogDirection;
  CZR_VyrnDeviceHpgl::Jog(std::array{Left, Right, Up, Down}[std::size_t(direction)], step);
  if (m_output) m_output->Pause(50ms);
}

// Asks for one value. Replies about others, which may come before it, are passed over.
std::optional<long> CZR_VyrnDeviceKnkForce::Ask(Replies& replies, std::string_view name) {
  const std::string start = std::string(name) + '=';
  Say(std::string(name) + ';');
  const auto measure = [&](std::string_view text) { return text.find(';', text.find(start)) + 1; };
  return ValueOf(name, replies.Read(measure, 5s).value_or(""));
}

bool CZR_VyrnDeviceKnkForce::QueryPosition() {
  if (!m_output) return false;
  Replies replies(*m_output);
  const std::optional<long> x = Ask(replies, "cx"), y = x ? Ask(replies, "cy") : x;
  if (!y) return SetError(DeviceError::NoAnswer);
  m_head = {*x, *y};
  return true;
}

long CZR_VyrnDeviceKnkForce::GetEyeProgress() {
  if (!m_output) return 0;
  Replies replies(*m_output);
  return Ask(replies, "eye_progress").value_or(0);
}

// The port of its commands is not that of its pictures.
CZR_String CZR_VyrnDeviceKnkForce::GetEyePictureAddress() const {
  const std::string_view address = ZR_Trim(m_settings.GetPort(PortKind::Tcp).path);
  const std::size_t end = address.starts_with('[') ? address.find(']') + 1 : address.find(':');
  return ZR_FormatText("http://%s/eye_capture.jpg", address.substr(0, end));
}

void CZR_VyrnDeviceKnkForce::OnTool(const Tool& tool) {
  const auto orUsual = [](long speed) { return speed == 0 ? 25 : speed; };
  std::string text = ZR_FormatText("tool=%d; us=%d; ds=%d; ps=%d; ls=%d;", tool.slot, orUsual(tool.moveSpeed),
                                   orUsual(tool.speed), tool.plungeSpeed, tool.liftSpeed);
  if (text == m_toolText) return;
  Say(m_toolText = std::move(text));
  m_toolOffset = tool.slot == 1 ? m_settings.secondToolOffset : Steps{};
}

void CZR_VyrnDeviceKnkForce::SendDepth(const Tool& tool, int pass, long passes) {
  const double share = passes < 2 ? 0 : double(pass - 1) / double(passes - 1);
  const auto depth = long(std::lerp(double(tool.startDepth), double(tool.endDepth), share));
  Say(ZR_FormatText("dp=%d;", m_settings.toolSurfaceHeight + depth));
}

// Its feed is along y. What is advanced to is the origin of the next job.
void CZR_VyrnDeviceKnkForce::ComputeFeed(CZR_VyrnProgress&) {
  if (m_settings.afterCut == AfterCut::Nothing) return Say(" UP;");
  if (m_settings.afterCut == AfterCut::Advance) {
    m_settings.headOrigin = {0, m_farthest.y + std::lround(m_settings.ToDeviceY(Unit::Inch, m_settings.advance))};
  }
  PenUpTo(m_settings.headOrigin);
}

// Where the camera has found the mark, in the device's axes.
std::optional<Point> CZR_VyrnDeviceKnkForce::Detect(Replies& replies, Point expected, int mark) {
  constexpr long kFound = 4, kNotFound = 5;
  const Steps at = ZR_RoundSteps(expected);
  Say(ZR_FormatText("DETECT %d,%d,%d,%d;", at.x, at.y, std::lround(m_settings.GetRegMarks()->GetValues().size * 40),
                    mark));
  const auto judge = [](std::string_view reply) {
    const long status = ValueOf("mark_status", reply).value_or(0);
    return status == kFound || status == kNotFound ? std::optional(status == kFound) : std::nullopt;
  };
  if (!replies.Await({[](std::string_view) { return "mark_status;"; }, 100ms, ";", judge})) return std::nullopt;
  const std::optional<long> x = Ask(replies, "mark_x"), y = x ? Ask(replies, "mark_y") : x;
  return y ? std::optional(Point{double(*x), double(*y)}) : std::nullopt;
}

// The cutter reckons with its camera where the factory has put it.
bool CZR_VyrnDeviceKnkForce::FindMarks(const BuiltMarks& marks, CZR_VyrnProgress& progress) {
  constexpr int kNumbers[] = {1, 0, 3};  // by which DETECT knows the marks, in the order of ZR_GetMarkOrder
  const CutFrame frame = m_cutter.MakeFrame(m_mat);
  const std::array<Corner, 4> order = ZR_GetMarkOrder(m_mat);
  const Steps camera = m_settings.GetTraits().defaults.laserOffset - m_settings.laserOffset;
  Replies replies(*m_output);
  Corners found;
  Point shift;
  for (long i = 0; i < std::ssize(kNumbers); ++i) {
    const Corner corner = order[std::size_t(i)];
    const Point expected = frame.FlipToDevice(marks.expected[corner]);
    const std::optional<Point> at = Detect(replies, expected + shift, kNumbers[i]);
    if (!at) return false;
    if (i == 0) shift = *at - expected;
    found[corner] = frame.FlipFromDevice(*at + Point{double(camera.x), double(camera.y)});
    progress.SetProgress(i + 1, std::ssize(kNumbers));
  }
  // The fourth mark is not looked for: it follows from the others.
  found[order[3]] = found[order[0]] + found[order[2]] - found[order[1]];
  m_found = found;
  return true;
}

const DeviceMaker ZR_MakeKnkForceDevice = ZR_MakeDevice<CZR_VyrnDeviceKnkForce>;
