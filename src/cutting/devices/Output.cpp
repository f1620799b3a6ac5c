#include "cutting/devices/Output.h"

#include <cmath>
#include <thread>

#include "core/threads/LineWatcher.h"
#include "core/threads/Stopping.h"

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

namespace {
constexpr auto kSlice = 100ms;  // between two looks at Cancel
constexpr auto kLongestUnwatchedWait = 2s;
constexpr std::size_t kSpoolChunk = 1 << 16, kLogChunk = 1 << 12;
constexpr std::size_t kMostDeferred = 512;  // on a wire, or the progress would run far ahead of the cutter
constexpr std::size_t kMostHeld = 1 << 16;  // bytes that the line to the cutter may still hold
}  // namespace

Sleeper& ZR_DeviceSleeper() {
  static Sleeper sleeper = [](std::chrono::milliseconds time) { std::this_thread::sleep_for(time); };
  return sleeper;
}

std::chrono::milliseconds& ZR_LongestSilence() {
  static std::chrono::milliseconds longest = 10s;
  return longest;
}

Output::Output(OpenedPort port, const WritePolicy& policy, CZR_LogFile& log)
    : m_port(std::move(port)), m_policy(policy), m_log(log) {
  if (!IsWire()) m_policy = {.chunk = kSpoolChunk, .defersMoves = true};
  if (GetLine().GetMedium() == Medium::Usb && policy.usbChunk > 0) m_policy.chunk = policy.usbChunk;
  if (policy.pace) m_pacePause = std::chrono::milliseconds(long(policy.pace->pause));
}

void Output::Append(std::string_view commands) {
  m_buffer += commands;
  if (!IsWire() || commands.empty()) return;
  m_commands.push_back({m_commands.back().end + commands.size(), m_commands.back().at, std::string(commands)});
  while (m_commands.front().end + kMostHeld < m_sent) m_commands.pop_front();
}

void Output::WriteMove(std::string_view bytes, std::optional<Steps> to) {
  Append(bytes);
  if (to) m_commands.back().at = to;
  if (!m_policy.defersMoves || m_policy.pace) return Flush();
  if (m_buffer.size() >= m_policy.chunk) return WriteChunks(false);
  if (m_buffer.size() >= kMostDeferred && IsWire()) Flush();
}

void Output::Flush() {
  if (m_policy.pace)
    WritePaced();
  else
    WriteChunks(true);
}

void Output::WriteChunks(bool all) {
  std::size_t done = 0;
  for (; m_buffer.size() - done >= m_policy.chunk; done += m_policy.chunk) {
    Write(done, m_policy.chunk);
    Pause(m_policy.pause);
  }
  if (all && done < m_buffer.size()) {
    Write(done, m_buffer.size() - done);
    done = m_buffer.size();
  }
  m_buffer.erase(0, done);
}

// The pauses grow up to a limit, and begin again: see WritePolicy::Pace.
void Output::WritePaced() {
  const WritePolicy::Pace& pace = *m_policy.pace;
  if (m_buffer.empty()) return;
  for (; m_buffer.size() >= pace.chunk; m_buffer.erase(0, pace.chunk)) {
    Write(0, pace.chunk);
    Pause(m_pacePause);
  }
  m_pacePause = std::chrono::milliseconds(long(pace.pause + std::pow(pace.growth, m_paceExponent)));
  m_paceExponent = m_pacePause <= 50ms ? m_paceExponent + 0.01 : 0;
}

void Output::Write(std::size_t from, std::size_t count) {
  std::string_view bytes = std::string_view(m_buffer).substr(from, count);
  for (Clock::time_point last = Clock::now(); !bytes.empty() && MayGoOn(last);) {
    const std::optional<std::size_t> taken = GetLine().Write(bytes, kSlice);
    if (!taken) {
      WriteLog();
      m_log.RequestKeep();  // the next job would replace it
      m_log.Printf("\nWrite Err: %d -> %d", count, count - bytes.size());
      return Break();
    }
    if (IsWire()) m_unlogged += bytes.substr(0, *taken);
    if (*taken > 0) last = Clock::now();
    TellIfHeld(Clock::now() - last > ZR_LongestSilence());
    m_sent += *taken;
    bytes.remove_prefix(*taken);
  }
  if (m_unlogged.size() >= kLogChunk) WriteLog();
}

void Output::TellIfHeld(bool isHeld) {
  if (std::exchange(m_isHeld, isHeld) == isHeld) return;
  if (const auto* const watcher = dynamic_cast<const LineWatcher*>(m_progress)) watcher->SetHeld(isHeld);
}

bool Output::MayGoOn(Clock::time_point lastProgress) {
  if (IsCancelled()) m_isStopped = true;
  if (!m_isStopped && !m_progress && Clock::now() - lastProgress > kLongestUnwatchedWait) Break();
  return !m_isStopped;
}

void Output::Unwatch() {
  m_progress = nullptr;
  m_buffer.clear();
  m_isStopped = m_port.problem.reason != PortProblem::None;
}

std::optional<Steps> Output::BreakOff() {
  Unwatch();
  const std::size_t sent = m_sent - std::min(GetLine().TakeBack(), m_sent);
  // The first command that has not left as a whole. What is missing of it goes out next.
  const auto last = std::ranges::lower_bound(m_commands, sent, {}, &Command::end);
  const std::size_t missing = last == m_commands.end() ? 0 : last->end - sent;
  if (last == m_commands.end() || missing > last->bytes.size()) return std::nullopt;
  m_buffer = last->bytes.substr(last->bytes.size() - missing);
  return last->at;
}

void Output::Break() {
  m_port.problem = {m_port.ifLost, m_port.label};
  m_isStopped = true;
}

void Output::Pause(std::chrono::milliseconds time) {
  for (; time > 0ms && IsWire() && IsOk() && !IsCancelled(); time -= kSlice) ZR_DeviceSleeper()(std::min(time, kSlice));
}

void Output::WaitUntil(const std::function<bool()>& isOver) {
  while (IsWire() && IsOk() && !IsCancelled() && !isOver()) Pause(kSlice);
}

// Cancel comes too late for a job that is out.
bool Output::Drain() {
  Flush();
  WriteChunks(true);
  for (const Clock::time_point since = Clock::now(); IsOk(); MayGoOn(since)) {
    const std::optional<bool> isDrained = GetLine().Drain(kSlice);
    if (isDrained == true) return true;
    if (!isDrained) Break();
  }
  return false;
}

bool Output::Finish() {
  if (!Drain()) return false;
  const StopScope scope([this] { return IsCancelled(); });
  try {
    if (const WriteResult result = GetLine().Finish(); !result) {
      Break();
      m_port.problem.file = result;
    }
  } catch (const WorkStopped&) {  // a disk that does not answer
    m_isStopped = true;
  }
  return IsOk();
}

void Output::WriteLog() {
  if (!m_unlogged.empty()) m_log.Write("%s", std::exchange(m_unlogged, {}));
}
