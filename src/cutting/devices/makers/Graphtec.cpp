// Graphtec's cutters: in GP-GL, in HPGL, or for any other language in the plain GP-GL of the first CraftROBOs.
#include "cutting/devices/Replies.h"
#include "cutting/devices/makers/GpglDevice.h"
#include "cutting/devices/makers/Makers.h"

using namespace std::chrono_literals;

namespace {

class CZR_VyrnDeviceGraphtec : public GpglDevice {
 public:
  using GpglDevice::GpglDevice;

  bool TestConnection(CZR_VyrnProgress& progress) override {
    if (!Open({}, &progress, "TestConnectionLog")) return false;
    SendInit(Purpose::Test);
    m_output->Append(IsHpgl() ? "PU2032,0;PU0,0;" : Commands({IsGpgl() ? "" : "L0", "M2032,0", "M0,0"}));
    return EndTest();
  }

  bool BeginContinuousMove(JogDirection direction, JogStep) override {
    SendMoveKey(std::array<char, 4>{8, 4, 2, 1}[std::size_t(direction)]);
    return true;
  }
  void Jog(JogDirection direction, JogStep step) override { BeginContinuousMove(direction, step); }

 private:
  bool IsHpgl() const { return m_settings.language == CommandLanguage::Hpgl; }
  bool IsGpgl() const { return m_settings.language == CommandLanguage::Gpgl; }

  BuilderRules GetBuilderRules() const override { return {.curveRule = CurveRule::Twenties}; }

  void SendInit(Purpose purpose) override {
    Tool tool = GetFirstTool();
    if (purpose == Purpose::Test) tool = {.speed = 5, .pressure = 15};
    const bool sendsSpeed = m_settings.useSoftwareSpeed;
    if (IsHpgl()) {
      m_output->Append(tool.Draws() ? "IN;LT;SP1;FC0;" : "IN;LT;SP1;");
      if (sendsSpeed) m_output->Append(ZR_FormatText("VS%d;FS%d;PA;", tool.speed, tool.pressure));
    } else if (IsGpgl()) {
      if (sendsSpeed)
        m_output->Append(Commands({Pair("TC", {1, tool.speed * 10}), "TC29,0", Pair("TC", {3, tool.pressure})}));
      m_output->Append("&100,100,100,^0,0,\\0,0,");
    } else {
      m_output->Append(MakeHeader(tool, tool.Draws() ? "FC0" : "", m_dialect->areaCorner));
    }
  }

  bool ScansWithJob() const override { return m_output && !m_output->IsWire(); }

  void SendMarkDistances(const BuiltMarks&, Steps apart) override {
    if (IsHpgl()) m_output->Send(MakeTb99Block("TB24", apart, ";"));
    if (IsGpgl()) m_output->Send(kEscape + ".C10:" + MakeTb99Block("TB124", apart, ZR_ETX));
  }

  // The short question is answered with an 8 while it is busy, the long one with a 2 once it has found the marks.
  bool FindMarks(const BuiltMarks&, CZR_VyrnProgress&) override {
    if (!IsGpgl()) return true;
    bool isLong = false, wasBusy = false, hasFound = false;
    const auto question = [&](std::string_view begun) {
      return begun.find(' ') != begun.npos ? "" : isLong ? "\x1B.C11:" : "\x1B.C1:";
    };
    const auto judge = [&](std::string_view reply) -> std::optional<bool> {
      const std::size_t start = reply.rfind(' ');
      if (start == reply.npos) return std::nullopt;
      const auto has = [&](char digit) { return reply.find(digit, start) != reply.npos; };
      if (!isLong && wasBusy && has('0')) return hasFound;
      (isLong ? hasFound : wasBusy) |= has(isLong ? '2' : '8');
      isLong = !isLong && !hasFound;
      return std::nullopt;
    };
    return Replies(*m_output).Await({question, 300ms, ZR_ETX, judge});
  }

  void ComputeFeed(CZR_VyrnProgress&) override {
    m_output->Append(m_dialect->pageEnd);
    if (!IsGpgl()) return;
    if (m_settings.afterCut == AfterCut::Rewind) PenUpTo({});
    if (m_settings.afterCut == AfterCut::Advance) PenUpTo({GetAdvanced().x, 0});
  }
};

}  // namespace

const DeviceMaker ZR_MakeGraphtecDevice = ZR_MakeDevice<CZR_VyrnDeviceGraphtec>;
