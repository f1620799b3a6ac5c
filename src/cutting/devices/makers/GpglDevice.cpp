#include "cutting/devices/makers/GpglDevice.h"

#include "cutting/devices/Replies.h"

using namespace std::chrono_literals;

std::string GpglDevice::Commands(std::initializer_list<std::string_view> commands) {
  std::string text;
  for (const std::string_view command : commands) {
    if (!command.empty()) text.append(command).append(ZR_ETX);
  }
  return text;
}

std::string GpglDevice::SpeedAndForce(const Tool& tool) {
  return Commands({Pair("!", {tool.speed, 0}), Pair("FX", {tool.pressure, 0})});
}

std::string GpglDevice::ForceAndSpeed(const Tool& tool) {
  return Commands({Pair("FX", {tool.pressure, 0}), Pair("!", {tool.speed, 0})});
}

bool GpglDevice::TestCut(CZR_VyrnProgress& progress) {
  if (!Open({}, &progress, "TestCutLog")) return false;
  m_output->Send(SpeedAndForce(GetFirstTool()) + Commands({"FH"}));
  return EndTest(false);
}

void GpglDevice::SendPassHeader() { m_output->Pause(1000ms); }

void GpglDevice::SendMoveKey(char key) {
  if (m_output) m_output->Send(kEscape + '\0' + key + kEscape + '\x05' + Commands({"FG"}));
  m_hasUnreadReplies = true;
}

// Each move key is answered with the cutter's state and version, which would be taken for the result of the search.
bool GpglDevice::StartMarkScan(const BuiltMarks& marks, CZR_VyrnProgress& progress) {
  if (std::exchange(m_hasUnreadReplies, false))
    Watching(progress, [this] { return Replies(*m_output).SkipAll(), true; });
  return CZR_VyrnDeviceHpgl::StartMarkScan(marks, progress);
}

std::string GpglDevice::MakeArea(std::string_view corner) const {
  if (GetMarks()) {
    const Steps apart = ZR_GetMarkDistances(*GetMarks(), m_mat.GetOrientation());
    return Commands({"\\0,0", Pair("Z", {std::max(apart.x, 127L), std::max(apart.y, 127L)})});
  }
  const auto steps = double(m_settings.nominalSteps);
  const Steps mat{long(m_mat.GetMatSize().x * steps), long(m_mat.GetMatSize().y * steps)};
  if (corner.empty()) return Commands({"\\0,0", Pair("Z", mat)});
  return Commands({corner, Pair("Z", {mat.x - 31, std::min(mat.y - 31, long(double(mat.y) - 0.4 * steps))})});
}

std::string GpglDevice::MakeHeader(const Tool& tool, std::string_view offset, std::string_view corner) const {
  const std::string feed = ZR_FormatText("FO%d", long(m_mat.GetMatSize().x * double(m_settings.nominalSteps)));
  return ZR_ETX + Commands({offset, "TB99", "FM1", "TB50,0", feed, "&100,100,100"}) + MakeArea(corner) +
         ForceAndSpeed(tool) + Commands({"L0"});
}
