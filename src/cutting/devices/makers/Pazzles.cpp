// The Pazzles Inspiration: a greeting, then frames of 16-bit words.
#include "core/text/SharedTexts.h"
#include "cutting/devices/Devices.h"
#include "cutting/devices/PausingDevice.h"

using namespace std::chrono_literals;

namespace Text {
constexpr TextId kSendingPaths{1049};
}  // namespace Text

namespace {

enum class Frame { Move = 2, Points = 3, Speed = 4, Force = 5, End = 7 };
constexpr char kFiller = 0x60, kAcknowledged = 0x06, kFinished = 0x04;
constexpr std::string_view kPause = "\x16", kCancel = "\x18\x18";

class CZR_VyrnDevicePazzles : public PausingDevice {
 public:
  using PausingDevice::PausingDevice;

  bool TestConnection(CZR_VyrnProgress& progress) override {
    if (!Open({}, &progress, "TestConnectionLog")) return false;
    Greet(1, 4);
    SendMoveFrame({500, 0});
    SendEnd();
    return Close();
  }

 private:
  // What the blade's swing takes below 0 is sent as 0.
  bool CanReach(const CZR_DoubleRect& steps) const override {
    return CZR_DoubleRect{-400, -400, 0xFFFF, 0xFFFF}.Contains(steps);
  }

  bool SendJob(const PreparedJob& job, CZR_VyrnProgress& progress) override {
    Greet(job.GetFirstTool().pressure, job.GetFirstTool().speed);
    progress.SetStatus(CZR_String(Text::kSendingPaths));
    const bool isShown = job.request.onlyShows;
    const auto send = [&](const PlacedPath& path) {
      std::vector<long> swivel, words;
      const auto add = [&](std::vector<long>& to, Point at) {
        to.insert(to.end(), {path.Place(at).x, path.Place(at).y});
      };
      for (const Point at : path.command.GetSwivel(path.isCopy)) add(swivel, at);
      for (const CZR_VyrnCutPoint& point : path.command.points) add(words, point.at);
      return (isShown || SendRun(swivel, false)) && SendRun(words, isShown);
    };
    if (!ForEachPath(job, send)) return false;
    progress.SetStatus(CZR_String(Text::kSending));
    return SendEnd();
  }

  void SendPause(bool) override { m_output->Send(kPause); }
  void SendCancel(const PreparedJob&, bool isPaused) override {
    if (!isPaused) Say(kPause, 500ms);
    Say(kCancel, 500ms);
  }

  void SendFrame(Frame kind, std::span<const long> words) {
    std::string body;
    for (const long word : words) body += {char(std::max(word, 0L) & 0xFF), char(std::max(word, 0L) >> 8)};
    const std::string head{char(words.size()), char(int(kind) << 3)};
    if (kind != Frame::Points) return Say(head + body, kind == Frame::End ? 0ms : 200ms);
    Say(head, 50ms);
    Say(body, 120ms);
  }

  void SendMoveFrame(Steps to) { SendFrame(Frame::Move, std::array{to.x, to.y}); }

  void Greet(long force, long speed) {
    Say("IN;PZINSPV1.0;BJ", 200ms);
    SendFrame(Frame::Force, std::array{force});
    SendFrame(Frame::Speed, std::array{speed});
  }

  // The tool goes up to the first point, and down through the others. Where a path is only shown, it stays up.
  bool SendRun(const std::vector<long>& words, bool isShown) {
    for (std::span rest = words; !rest.empty();) {
      const bool moves = isShown || rest.size() == words.size();
      const std::size_t count = std::min<std::size_t>(moves ? 2 : 64, rest.size());
      if (!HandlePauseOrCancel()) return false;
      SendFrame(moves ? Frame::Move : Frame::Points, rest.first(count));
      rest = rest.subspan(count);
    }
    return true;
  }

  // One byte of another kind may come before it has finished.
  bool SendEnd() {
    SendMoveFrame({});
    SendFrame(Frame::End, {});
    if (!m_output->IsWire()) return true;
    if (ReadByte(kWhileItWorks) != kAcknowledged) return Abort(DeviceError::NoAnswer);
    std::optional<char> last = ReadByte(kWhileItWorks);
    if (last && last != kFinished) last = ReadByte(kWhileItWorks);
    return last == kFinished || Abort(DeviceError::NoAnswer);
  }

  std::optional<char> ReadByte(std::chrono::seconds limit) {
    const auto reply =
        m_replies->Read([](std::string_view bytes) { return bytes.find_first_not_of(kFiller) + 1; }, limit);
    return reply ? std::optional(reply->back()) : std::nullopt;
  }
};

}  // namespace

const DeviceMaker ZR_MakePazzlesDevice = ZR_MakeDevice<CZR_VyrnDevicePazzles>;
