// Cutters that speak GP-GL: Graphtec's and Silhouette's. There "M" moves, "D" cuts, "!" sets the speed, "FX" the force
// and "FC" the blade's offset; "TB23", "TB24", "TB123" and "TB124" search for marks that lie so far apart.
#include "cutting/devices/Devices.h"
#include "cutting/devices/Replies.h"
#include "cutting/devices/VyrnDeviceHpgl.h"

using namespace std::chrono_literals;

namespace {

// What Graphtec's cutters and Silhouette's share. Their points are written along the feed first.
class GpglDevice : public CZR_VyrnDeviceHpgl {
 public:
  using CZR_VyrnDeviceHpgl::CZR_VyrnDeviceHpgl;

  bool TestCut(CZR_VyrnProgress& progress) override {
    if (!Open({}, &progress, "TestCutLog")) return false;
    m_output->Send(SpeedAndForce(GetFirstTool()) + Commands({"FH"}));
    return EndTest(false);
  }

  void EndContinuousMove() override { SendMoveKey(0); }

  // Each move key is answered with the cutter's state and version, which would be taken for the result of the search.
  bool StartMarkScan(const BuiltMarks& marks, CZR_VyrnProgress& progress) override {
    if (std::exchange(m_hasUnreadReplies, false))
      Watching(progress, [this] {
        Replies(*m_output).SkipAll();
        return true;
      });
    return CZR_VyrnDeviceHpgl::StartMarkScan(marks, progress);
  }

 protected:
  static std::string Commands(std::initializer_list<std::string_view> commands) {
    std::string text;
    for (const std::string_view command : commands) {
      if (!command.empty()) text.append(command).append(ZR_ETX);
    }
    return text;
  }

  static std::string Pair(const char* command, Steps at) { return ZR_FormatText("%s%d,%d", command, at.x, at.y); }
  static std::string SpeedAndForce(const Tool& tool) {
    return Commands({Pair("!", {tool.speed, 0}), Pair("FX", {tool.pressure, 0})});
  }
  static std::string ForceAndSpeed(const Tool& tool) {
    return Commands({Pair("FX", {tool.pressure, 0}), Pair("!", {tool.speed, 0})});
  }

  void SendPassHeader() override { m_output->Pause(1000ms); }
  bool CutsMarkTiles() const override { return false; }

  // The head runs until the key is 0.
  void SendMoveKey(char key) {
    if (m_output) m_output->Send(kEscape + '\0' + key + kEscape + '\x05' + Commands({"FG"}));
    m_hasUnreadReplies = true;
  }

  // The offset is an "FC" command, or empty.
  std::string MakeHeader(const Tool& tool, std::string_view offset) const {
    const std::string feed = ZR_FormatText("FO%d", long(m_mat.GetMatSize().x * double(m_settings.nominalSteps)));
    return ZR_ETX + Commands({offset, "TB99", "FM1", "TB50,0", feed, "&100,100,100"}) + MakeArea() +
           ForceAndSpeed(tool) + Commands({"L0"});
  }

  std::string MakeArea() const {
    if (GetMarks()) {
      const Steps apart = ZR_GetMarkDistances(*GetMarks(), m_mat.GetOrientation());
      return Commands({"\\0,0", Pair("Z", {std::max(apart.x, 127L), std::max(apart.y, 127L)})});
    }
    const auto steps = double(m_settings.nominalSteps);
    const Steps mat{long(m_mat.GetMatSize().x * steps), long(m_mat.GetMatSize().y * steps)};
    if (m_dialect->areaCorner.empty()) return Commands({"\\0,0", Pair("Z", mat)});
    return Commands(
        {m_dialect->areaCorner, Pair("Z", {mat.x - 31, std::min(mat.y - 31, long(double(mat.y) - 0.4 * steps))})});
  }

 private:
  bool m_hasUnreadReplies = false;
};

// In GP-GL, in HPGL, or for any other language in the plain GP-GL of the first CraftROBOs.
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
    if (purpose == Purpose::Test) tool = {.pressure = 15, .speed = 5};
    const bool sendsSpeed = m_settings.useSoftwareSpeed;
    if (IsHpgl()) {
      m_output->Append(tool.Draws() ? "IN;LT;SP1;FC0;" : "IN;LT;SP1;");
      if (sendsSpeed) m_output->Append(ZR_FormatText("VS%d;FS%d;PA;", tool.speed, tool.pressure));
    } else if (IsGpgl()) {
      if (sendsSpeed)
        m_output->Append(Commands({Pair("TC", {1, tool.speed * 10}), "TC29,0", Pair("TC", {3, tool.pressure})}));
      m_output->Append("&100,100,100,^0,0,\\0,0,");
    } else {
      m_output->Append(MakeHeader(tool, tool.Draws() ? "FC0" : ""));
    }
  }

  bool ScansWithJob() const override { return m_output && !m_output->IsWire(); }

  void SendMarkDistances(const BuiltMarks&, Steps apart) override {
    if (IsHpgl()) m_output->Send(MakeTb99Block("TB24", apart, ";"));
    if (IsGpgl()) m_output->Send(kEscape + ".C10:" + MakeTb99Block("TB124", apart, ZR_ETX));
  }

  // Asks until the cutter has searched. The short question is answered with an 8 while it is busy, and with a 0 when it
  // rests again; the long one with a 2 once it has found the marks. A reply that has begun with a blank is on its way:
  // nothing is asked meanwhile.
  bool FindMarks(const BuiltMarks&, CZR_VyrnProgress&) override {
    if (!IsGpgl()) return true;
    bool isLong = false, wasBusy = false, hasFound = false;
    const auto question = [&](std::string_view begun) {
      if (begun.find(' ') != begun.npos) return "";
      return isLong ? "\x1B.C11:" : "\x1B.C1:";
    };
    const auto judge = [&](std::string_view reply) -> std::optional<bool> {
      const std::size_t start = reply.rfind(' ');
      if (start == reply.npos) return std::nullopt;
      const auto has = [&](char digit) { return reply.find(digit, start) != reply.npos; };
      if (!isLong && wasBusy && has('0')) return hasFound;
      if (isLong) {
        hasFound = hasFound || has('2');
      } else {
        wasBusy = wasBusy || has('8');
      }
      isLong = !isLong && !hasFound;  // the questions take turns until the marks are found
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

constexpr std::string_view kStatusRequest = "\x1B\x05";

// Also the Xyron. The CAMEO and the Portrait search for their marks in ways of their own.
class CZR_VyrnDeviceSilhouette : public GpglDevice {
 public:
  using GpglDevice::GpglDevice;

  bool TestConnection(CZR_VyrnProgress& progress) override {
    if (!Open({}, &progress, "TestConnectionLog")) return false;
    SendInit(Purpose::Test);
    PenUpTo({0, 500});
    PenUpTo({});
    PenDownTo({});
    return EndTest();
  }

  bool BeginContinuousMove(JogDirection direction, JogStep) override {
    SendMoveKey(std::array<char, 4>{2, 1, 8, 4}[std::size_t(direction)]);
    m_markScan.startsAtHead = true;
    return true;
  }

 protected:
  struct Search {
    Steps origin, apart;  // of the marks
  };

  static const char* OffsetOf(const Tool& tool) { return tool.Draws() ? "FC0" : "FC18"; }
  void SendInit(Purpose purpose) override {
    const Tool tool = StartWith(purpose);
    m_output->Append(MakeHeader(tool, OffsetOf(tool)));
  }

  Tool StartWith(Purpose purpose) {
    m_slot.reset();
    return purpose == Purpose::Test ? Tool{.pressure = 1, .speed = 10} : GetFirstTool();
  }

  virtual bool Scan(const Search& search) {
    const std::string move = m_markScan.startsAtHead ? "" : Pair("M", search.origin + Steps{100, 100});
    return WaitMarkResult(Commands({"!10,0", "FJ", "FN0", "TB99", "TB55,1", move, Pair("TB23,", search.apart)}));
  }

  // An earlier search that was cancelled goes on in the cutter, and what it finds is not this one's. One that says
  // nothing is taken to be idle.
  void AwaitIdle() {
    Replies replies(*m_output);
    for (auto waited = 0ms; waited < kLongestMarkSearch; waited += 200ms) {
      m_output->Send(kStatusRequest);
      const std::optional<std::string> reply = replies.ReadUntil(ZR_ETX, 2s);
      if (!reply || *reply == "0" ZR_ETX) return;
      m_output->Pause(200ms);
    }
  }

  // The scan's result begins with a space, and has a 0 if the marks were found. Before that, the cutter tells whether
  // it is busy (1) or idle (0). If it may end silently, it has found nothing once it was busy and is idle again.
  bool WaitMarkResult(std::string_view scan, bool mayEndSilently = false) {
    m_output->Send(scan);
    long idle = 0, busy = 0;
    const auto question = [](std::string_view begun) { return begun.find(' ') == begun.npos ? kStatusRequest : ""; };
    const auto judge = [&](std::string_view reply) -> std::optional<bool> {
      if (const std::size_t start = reply.find(' '); start != reply.npos) return reply.find('0', start) != reply.npos;
      idle += std::ranges::count(reply, '0');
      busy += std::ranges::count(reply, '1');
      return mayEndSilently && idle > 2 && busy > 3 ? std::optional(false) : std::nullopt;
    };
    return Replies(*m_output).Await({question, 200ms, ZR_ETX, judge});
  }

 private:
  BuilderRules GetBuilderRules() const override { return {.curveRule = CurveRule::Halves}; }

  void OnTool(const Tool& tool) override {
    if (m_settings.GetToolCount() < 2 || std::exchange(m_slot, tool.slot) == tool.slot) return;
    m_output->Append(Commands({ZR_FormatText("J%d", tool.slot + 1), OffsetOf(tool)}) + ForceAndSpeed(tool) +
                     Commands({OffsetOf(tool)}));
  }

  void ComputeFeed(CZR_VyrnProgress&) override { m_output->Append(m_dialect->pageEnd); }

  bool ScansWithJob() const override { return false; }
  void SendMarkDistances(const BuiltMarks&, Steps) override {}

  bool FindMarks(const BuiltMarks& marks, CZR_VyrnProgress&) override {
    const Steps apart = ZR_GetMarkDistances(marks, m_mat.GetOrientation());
    AwaitIdle();
    return Scan({Steps{} - ZR_PlaceAtFirstMark(marks, m_cutter.MakeFrame(m_mat)),
                 {std::max(apart.x, 127L), std::max(apart.y, 127L)}});
  }

  std::optional<long> m_slot;
};

class CameoDevice : public CZR_VyrnDeviceSilhouette {
 public:
  using CZR_VyrnDeviceSilhouette::CZR_VyrnDeviceSilhouette;

  // A triangle.
  bool TestCut(CZR_VyrnProgress& progress) override {
    if (!Open({}, &progress, "TestCutLog")) return false;
    const Tool& tool = GetFirstTool();
    m_output->Send(Commands({OffsetOf(tool)}) + SpeedAndForce(tool) +
                   Commands({"FJ", "TB50,0", "L0", "M0,0", "D100,100,200,0,0,0", "H", "FJ"}));
    return EndTest(false);
  }

 private:
  bool Scan(const Search& search) override {
    return m_markScan.isByOrigin ? ScanByOrigin(search) : ScanAroundOrigin(search);
  }

  bool ScanAroundOrigin(const Search& search) {
    const auto scan = [&](std::string_view move) {
      return WaitMarkResult(Commands({"FN0", "!10,0", "TB99", "TB51,400", "TB52,2", "TB53,10", "TB54,0,0", "TB55,1",
                                      move, Pair("TB23,", search.apart)}));
    };
    if (m_markScan.startsAtHead) return scan("");
    constexpr Steps kStarts[] = {{100, 100}, {100, 150}, {100, 200}, {150, 150}, {150, 200}, {100, 50}, {100, 0}};
    for (int attempt = 0; const Steps start : std::span(kStarts).first(m_markScan.triesAgain ? 7 : 1)) {
      if (attempt++ > 0) AwaitIdle();
      m_output->Pause(100ms);
      if (scan(Pair("M", search.origin + start))) return true;
      if (!m_output->IsOk() || m_output->IsCancelled()) break;
    }
    return false;
  }

  bool ScanByOrigin(const Search& search) {
    m_output->Pause(100ms);
    const std::string scan = Pair("TB123,", search.apart) + Pair(",", search.origin - Steps{100, 100});
    return WaitMarkResult((m_markScan.keepsFeed ? "" : Commands({"FN0", "TB50,0"})) +
                              Commands({"TB99", "TB52,2", "TB51,400", "TB53,20", "TB55,1", scan, "TB99"}),
                          true);
  }
};

class PortraitDevice : public CameoDevice {
 public:
  using CameoDevice::CameoDevice;

 private:
  void SendInit(Purpose purpose) override {
    const Tool tool = StartWith(purpose);
    m_toolOffset = {m_settings.useMat || GetMarks() ? 0 : -40, 0};  // the rollers need that much of a bare sheet
    m_output->Append(Commands({"FN0", OffsetOf(tool), "TB50,0"}) + MakeArea() + ForceAndSpeed(tool) + Commands({"L0"}));
  }
};

}  // namespace

const DeviceMaker ZR_MakeGraphtecDevice = ZR_MakeDevice<CZR_VyrnDeviceGraphtec>;
const DeviceMaker ZR_MakeSilhouetteDevice = ZR_MakeDevice<CZR_VyrnDeviceSilhouette>;
const DeviceMaker ZR_MakeCameoDevice = ZR_MakeDevice<CameoDevice>;
const DeviceMaker ZR_MakePortraitDevice = ZR_MakeDevice<PortraitDevice>;
