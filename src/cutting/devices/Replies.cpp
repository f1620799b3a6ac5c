#include "cutting/devices/Replies.h"

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

// Silence takes its full time even on a line that does not wait, so nothing spins.
bool Replies::Listen(std::chrono::milliseconds& spent) {
  constexpr std::size_t kLongest = 1 << 16;
  constexpr auto kSlice = 100ms;
  if (m_received.size() > kLongest || (m_goesOn && !m_goesOn()) || m_output.IsCancelled()) return false;
  char more[256];
  const Clock::time_point start = Clock::now();
  const std::optional<std::size_t> count = m_output.GetLine().Read(more, kSlice);
  if (!count) return false;
  const auto taken = std::chrono::ceil<std::chrono::milliseconds>(Clock::now() - start);
  if (*count == 0) m_output.Pause(kSlice - taken);
  spent += *count == 0 ? std::max(taken, kSlice) : taken;
  m_received.append(more, *count);
  return true;
}

std::optional<std::string> Replies::Read(const std::function<std::size_t(std::string_view)>& measure,
                                         std::chrono::seconds limit) {
  m_isOver = !m_output.Drain();
  for (auto spent = 0ms; !m_isOver; m_isOver = !Listen(spent)) {
    if (const std::size_t length = measure(m_received)) {
      std::string reply = m_received.substr(0, length);
      m_received.erase(0, length);
      return reply;
    }
    if (spent >= limit) break;
  }
  return std::nullopt;
}

std::optional<std::string> Replies::ReadUntil(std::string_view ends, std::chrono::seconds limit) {
  return Read([ends](std::string_view text) { return text.find_first_of(ends) + 1; }, limit);
}

void Replies::SkipAll() {
  constexpr auto kQuiet = 300ms, kLongest = 3000ms;
  if (!m_output.Drain()) return;
  for (auto spent = 0ms, lastHeard = 0ms; spent < std::min(lastHeard + kQuiet, kLongest) && Listen(spent);) {
    if (!std::exchange(m_received, {}).empty()) lastHeard = spent;
  }
}

void Replies::DropArrived() {
  char more[256];
  for (int i = 0; i < 32 && m_output.GetLine().Read(more, 0ms).value_or(0) > 0; ++i) {
  }
  m_received.clear();
}

bool Replies::Await(const Poll& poll) {
  constexpr auto kPatience = 1s;
  for (auto spent = 0ms; spent < kLongestMarkSearch && !m_output.IsCancelled(); spent += poll.pause) {
    m_output.Send(poll.question(m_received));
    m_output.Pause(poll.pause);
    const std::optional<std::string> reply = ReadUntil(poll.ends, kPatience);
    if (m_isOver) break;
    if (!reply) {
      spent += kPatience;
    } else if (const std::optional<bool> verdict = poll.judge(*reply)) {
      return *verdict;
    }
  }
  return false;
}
