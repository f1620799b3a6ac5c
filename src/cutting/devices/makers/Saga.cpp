// Saga's cutters. The program guides the sensor of the ARMS over the marks, unless its server on this machine does.
#include "core/text/Numbers.h"
#include "cutting/devices/MarkTalk.h"
#include "cutting/devices/VyrnDeviceHpgl.h"
#include "cutting/devices/makers/Makers.h"
#include "cutting/devices/makers/SagaScan.h"
#include "geometry/PageUnits.h"

using namespace std::chrono_literals;

namespace {

class CZR_VyrnDeviceSaga : public CZR_VyrnDeviceHpgl {
 public:
  using CZR_VyrnDeviceHpgl::CZR_VyrnDeviceHpgl;

  std::optional<Corners> ReadMarks(CZR_VyrnProgress&) override { return m_found; }

 private:
  bool HasServer() const { return m_settings.portKind == PortKind::LocalServer; }
  WritePolicy GetWritePolicy() const override {
    WritePolicy policy = CZR_VyrnDeviceHpgl::GetWritePolicy();
    if (HasServer()) policy.chunk = 1024;
    return policy;
  }
  Steps PlaceForRegMarks(const BuiltMarks& marks, const CutFrame& frame) const override;
  void SendMarkDistances(const BuiltMarks&, Steps apart) override {
    m_found.reset();
    if (HasServer()) m_output->Send(ZR_Tb99Block(m_settings, "TB24", apart, ";"));
  }
  bool FindMarks(const BuiltMarks& marks, CZR_VyrnProgress&) override;
  bool CountsFromFirstMark() const override { return m_settings.GetMarkKind() == MarkKind::ByCutter; }
  std::optional<Steps> ProbeLine(Replies& replies, Steps from, Steps to);

  std::optional<Corners> m_found;
};

// The ARMS counts from where its sensor has found the first mark.
Steps CZR_VyrnDeviceSaga::PlaceForRegMarks(const BuiltMarks& marks, const CutFrame& frame) const {
  if (m_settings.GetMarkKind() != MarkKind::ByCutter) return CZR_VyrnDeviceHpgl::PlaceForRegMarks(marks, frame);
  const Point steps = marks.expected[ZR_GetMarkOrder(m_mat)[0]];
  const Point first =
      frame.ToDevice(Point{steps.x / marks.stepsPerInch.x, steps.y / marks.stepsPerInch.y} * kUnitsPerInch);
  return Steps{} - ZR_RoundSteps(first) - Steps{m_settings.laserOffset.y, m_settings.laserOffset.x};
}

// "MROK 12,34;"
std::optional<Steps> CZR_VyrnDeviceSaga::ProbeLine(Replies& replies, Steps from, Steps to) {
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

bool CZR_VyrnDeviceSaga::FindMarks(const BuiltMarks& marks, CZR_VyrnProgress&) {
  if (HasServer()) return m_found = marks.expected, true;
  const MarkValues& values = m_settings.GetRegMarks()->GetValues();
  Replies replies(*m_output);
  const auto corners = ZR_ScanSagaMarks({.probe = [&](Steps from, Steps to) { return ProbeLine(replies, from, to); },
                                         .apart = ZR_GetMarkDistances(marks, m_mat.GetOrientation()),
                                         .armLength = m_settings.ToDeviceX(Unit::Millimetre, values.size),
                                         .lineWidth = values.thickness * 40});
  if (!corners) return false;
  const CutFrame frame = m_cutter.MakeFrame(m_mat);
  const std::array<Corner, 4> order = ZR_GetMarkOrder(m_mat);
  const Point first = frame.FlipToDevice(marks.expected[order[0]]);
  m_found.emplace();
  for (std::size_t i = 0; i < order.size(); ++i) (*m_found)[order[i]] = frame.FlipFromDevice(first + (*corners)[i]);
  return true;
}

}  // namespace

const DeviceMaker ZR_MakeSagaDevice = ZR_MakeDevice<CZR_VyrnDeviceSaga>;
