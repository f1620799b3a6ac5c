// The Sizzix eclips. Each path is a page of HPGL, whose end it confirms; its own commands begin with "!".
#include "core/text/Numbers.h"
#include "core/text/SharedTexts.h"
#include "cutting/devices/Devices.h"
#include "cutting/devices/PausingDevice.h"

using namespace std::chrono_literals;

namespace Text {
constexpr TextId kFinishing{1078};
constexpr TextId kDone{1079};
}  // namespace Text

namespace {

constexpr auto kCommandPause = 20ms;
constexpr long kTravelSpeed = 150, kPointerSpeed = 100;  // in jobs: between paths, and with the pointer
constexpr std::string_view kSpeedByHand = "!ASP80,55;";  // speed and force for moves by hand, and at the end of a job
constexpr long kBetweenJobs = 63;                        // steps
constexpr long kSamePoint = 2;                           // steps
constexpr std::size_t kPointsAtOnce = 11;                // before the program looks whether the user wants to pause

std::string Command(const char* name, Steps at) { return ZR_FormatText("%s%d,%d;", name, at.x, at.y); }

// The places of paths have the settings' origin offset already; all others get it here.
class CZR_VyrnDeviceSizzixEclips : public PausingDevice {
 public:
  using PausingDevice::PausingDevice;

  bool TestConnection(CZR_VyrnProgress& progress) override {
    if (!Open({}, &progress, "TestConnectionLog")) return false;
    Send("IN;SP1;");
    Send(kSpeedByHand);
    for (const long x : {0, 1000, 0}) MoveUp({x, 0});
    EndPage();
    m_output->Pause(1000ms);
    return Close();
  }

  bool MovesMat() const override { return true; }
  bool LoadMat(CZR_VyrnProgress& progress) override { return Open({}, &progress) && MoveMat(); }
  bool FeedOutMat(CZR_VyrnProgress& progress) override {
    return Open({}, &progress) && (IsMachineReady() ? MoveMat() : Close());
  }

  void BeginJob() override { m_hasBegun = true; }
  void EndJob(HeadAtEnd) override {
    if (m_output && std::exchange(m_hasBegun, false)) {
      MoveUp({});
      EndPage();
    }
  }
  bool BeginContinuousMove(JogDirection direction, JogStep step) override {
    Say(step == JogStep::Fast || step == JogStep::Inch ? "!ASP150,0;" : "!ASP0,0;", 200ms);
    Send(std::array{"!MU;", "!MD;", "!ML;", "!MR;"}[std::size_t(direction)]);
    return true;
  }
  void EndContinuousMove() override { Send("!MST;"); }

  bool CheckMachineReady() override {
    if (!m_output || !m_output->IsWire()) return m_output.has_value();
    std::string reply = Ask("!MS;");
    if (reply != "!1" && reply != "!0") reply = Ask("!MS;");
    return reply == "!1";
  }

  bool QueryPosition() override {
    if (!m_output || !m_output->IsWire()) return m_output.has_value();
    Steps at;
    for (const auto& [question, value] : {std::pair("!GBX;", &at.x), {"!GBY;", &at.y}}) {
      const std::string reply = Ask(question);
      if (reply.size() < 2 || reply.size() > 9 || reply[0] != '!') return SetError(DeviceError::NoPosition);
      *value = ZR_StringToLong(reply.substr(1));
    }
    m_head = at - m_settings.originOffset;
    return true;
  }

  void SetPointer(bool on, bool takesBladesPlace) override {
    if (!on) Send("!LOF;");
    if (takesBladesPlace && QueryPosition()) {
      const Steps to = m_head + m_settings.laserOffset * (on ? 1 : -1);
      Say("!ASP150,0;", 200ms);
      MoveTo(on ? to : Steps{std::max(to.x, 0L), std::max(to.y, 0L)});
    }
    if (on) Send("!LON;");
  }

  // Sets the base point: the head goes there, and moves begin there.
  void MoveTo(Steps at) override { Send(Command("!SBP", at + m_settings.originOffset)); }
  void TestMoveTo(Steps at, bool isDown) override {
    if (m_output) {
      Send("IN;SP1;");
      if (isDown)
        MoveDown(at);
      else
        MoveUp(at);
      EndPage();
    }
  }
  void MovePointerTo(Steps at) override {
    Say(kSpeedByHand, 500ms);
    MoveTo(at + GetPointerShift());
  }
  Steps GetPointerShift() const override { return m_settings.laserOffset; }
  Steps GetJobShift(const BuiltMarks& marks) const override {
    return PausingDevice::GetJobShift(marks) - m_settings.originOffset;
  }

  // A diagonal cross; then the pointer is put where it should show its centre.
  std::optional<Steps> DrawCrosshair() override {
    if (!m_output || !IsMachineReady()) return std::nullopt;
    Say(kSpeedByHand, 200ms);
    Send("!POF;");
    if (!QueryPosition()) return std::nullopt;
    MoveTo(m_head);
    Send("IN;SP1;");
    for (const Steps arm : {Steps{100, 100}, Steps{-100, 100}}) {
      MoveUp(m_head - arm);
      MoveDown(m_head + arm);
    }
    MoveUp(m_head + m_settings.laserOffset);
    if (!EndPage()) return std::nullopt;
    m_output->Pause(200ms);
    SetPointer(true, false);
    return m_head;
  }

 private:
  bool SendJob(const PreparedJob& job, CZR_VyrnProgress& progress) override {
    const CutRequest& request = job.request;
    m_queue.clear();
    if (!IsMachineReady()) return false;
    progress.SetStatus(CZR_String(Text::kSending));
    const CutMode mode = request.jobs.GetCutMode(m_cutter);
    // The user has shown the middle of the job with the pointer: now the blade goes there.
    if (mode == CutMode::Center) SetPointer(false, m_output->IsWire());
    if (!QueryPosition()) return Abort(DeviceError::NoPosition);
    MoveTo(m_head);  // it is there, but its moves must begin there, too
    Send(Command("!ASP", {job.GetFirstTool().speed, job.GetFirstTool().pressure}));
    if (request.job == 0 || !m_start) m_start = m_head;
    Send(request.onlyShows ? "!PON;" : "!POF;");

    Steps shift = mode == CutMode::Wysiwyg || request.marks ? Steps{} : *m_start;
    if (request.onlyShows) shift = shift + m_settings.laserOffset;
    m_last = m_head + m_settings.originOffset;
    const auto send = [&](const PlacedPath& path) {
      return SendPath({path.command, path.action, path.tool, path.offset + shift, path.isCopy}, job);
    };
    if (!ForEachPath(job, send)) return false;
    if (request.job + 1 < request.jobs.GetJobs().size()) {
      Send("IN;SP1;");
      Queue(Command("PU", m_last));
      return EndPage();
    }
    progress.SetStatus(CZR_String(Text::kFinishing));
    if (!FinishJob(job)) return false;
    progress.SetStatus(CZR_String(Text::kDone));
    return true;
  }

  void SendPause(bool pauses) override { Send(pauses ? "!PAU;" : "!CON;"); }

  void SendCancel(const PreparedJob& job, bool isPaused) override {
    m_queue.clear();
    if (!isPaused) SendPause(true);
    Ask("!CAN;", 3s);
    FinishJob(job);
  }

  void Send(std::string_view command) { Say(command, kCommandPause); }

  // An eclips is sent its moves two at a time.
  void Queue(std::string_view command) {
    const bool isSecond = !m_queue.empty();
    m_queue += command;
    if (isSecond) FlushQueue();
  }

  void FlushQueue() {
    if (!m_queue.empty()) Send(std::exchange(m_queue, {}));
  }

  void MoveUp(Steps at) { Send(Command("PU", at + m_settings.originOffset)); }
  void MoveDown(Steps at) { Send(Command("PD", at + m_settings.originOffset)); }

  // A reply, without the ";" at its end. Where three bytes count as a reply, the end that follows them is not another
  // one.
  std::optional<std::string> ReadReply(std::chrono::seconds limit, bool mayLackEnd) {
    const auto measure = [&](std::string_view text) {
      const std::size_t start = m_owesEnd && text.starts_with(';'), end = text.find(';', start);
      return end != text.npos ? end + 1 : mayLackEnd && text.size() > start + 2 ? text.size() : 0;
    };
    std::optional<std::string> reply = m_replies->Read(measure, limit);
    m_owesEnd = reply && !reply->ends_with(';');
    if (reply) std::erase(*reply, ';');
    return reply;
  }

  std::string Ask(std::string_view question, std::chrono::seconds limit = 5s) {
    m_replies->DropArrived();
    Say(question, kCommandPause + 100ms);
    return ReadReply(limit, false).value_or("");
  }

  bool IsMachineReady() { return CheckMachineReady() || Abort(DeviceError::NotReady); }

  // A path may take minutes. Without a window that has Cancel, ten seconds are waited at most.
  bool EndPage() {
    FlushQueue();
    if (m_output->IsWire()) m_replies->DropArrived();
    Say("PG;", kCommandPause + 500ms);
    return !m_output->IsWire() || ReadReply(m_output->IsWatched() ? kWhileItWorks : 10s, true) ||
           Abort(DeviceError::NoAnswer);
  }

  bool MoveMat() {
    Say("!L;", 3500ms);
    return Close();
  }

  bool SendPath(const PlacedPath& path, const PreparedJob& job) {
    const bool isShown = job.request.onlyShows;
    const long speed = isShown ? kPointerSpeed : path.tool.speed;
    const long force = path.action == CutAction::Score ? m_settings.scorePressure : path.tool.pressure;
    const CutPoints& points = path.command.points;
    Send("IN;SP1;");
    if (path.command.GetSwivel(path.isCopy).empty() || isShown) {
      Send(Command("!ASP", {kTravelSpeed, force}));
      Queue(Command("PU", path.Place(points.front().at)));
    } else {
      SendLeadIn(path);
    }
    for (std::size_t i = 1; i < points.size(); ++i) {
      if (i % kPointsAtOnce == 0 && !HandlePauseOrCancel()) return false;
      const Steps at = path.Place(points[i].at);
      if (i > 1 && std::abs(at.x - m_last.x) <= kSamePoint && std::abs(at.y - m_last.y) <= kSamePoint) continue;
      Queue(Command("PD", m_last = at));
      if (i == 1) Queue(Command("ASP", {speed, force}));  // an eclips has always got these behind the first line
    }
    return EndPage();
  }

  // Speeds within a page have no "!".
  void SendLeadIn(const PlacedPath& path) {
    const std::vector<Point>& points = path.command.GetSwivel(path.isCopy);
    Send("!ASP150,50;");
    for (std::size_t i = 0; i < points.size(); ++i) {
      Queue(Command(i == 0 ? "PU" : "PD", path.Place(points[i])));
      if (i == 1) Queue("ASP12,55;");
    }
  }

  // Leaves the head where the next job should begin: beside this one, in the middle that the user has shown with the
  // pointer, or at the cutter's origin.
  bool FinishJob(const PreparedJob& job) {
    const bool isShown = job.request.onlyShows;
    const CutMode mode = job.request.marks ? CutMode::Wysiwyg : job.request.jobs.GetCutMode(m_cutter);
    const CZR_DoubleRect all = job.placement.Cover(job.builder.GetBounds().value_or(CZR_DoubleRect{}));
    const Steps start = m_start.value_or(m_head);
    Send("IN;SP1;");
    Send(kSpeedByHand);
    if (mode == CutMode::Origin) {
      MoveUp(isShown ? start : start + Steps{std::lround(all.Width()) + kBetweenJobs, 0});
    } else if (mode == CutMode::Center) {
      MoveUp(start + m_settings.laserOffset);
    } else if (!isShown) {
      MoveUp({});
    } else if (!job.request.marks) {  // the pointer stays at the corner of what it has shown
      Send(Command("PU", ZR_RoundSteps({all.left, all.top})));
    }
    if (!EndPage()) return false;
    if (mode == CutMode::Center) SetPointer(true, false);
    return true;
  }

  std::string m_queue;
  std::optional<Steps> m_start;  // of the head, at the first job of a cut
  Steps m_last;                  // the place that was cut to last
  bool m_hasBegun = false, m_owesEnd = false;
};

}  // namespace

const DeviceMaker ZR_MakeEclipsDevice = ZR_MakeDevice<CZR_VyrnDeviceSizzixEclips>;
