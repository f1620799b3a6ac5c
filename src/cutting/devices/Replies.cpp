#include "cutting/devices/Replies.h"

using namespace std::chrono_literals;

std::optional<std::string> Replies::ReadUntil(std::string_view ends, std::chrono::seconds limit) {
  constexpr std::size_t kLongest = 1 << 16;
  const auto deadline = std::chrono::steady_clock::now() + limit;
  std::size_t end = m_received.find_first_of(ends);
  while (end == m_received.npos) {
    if (m_received.size() > kLongest || m_progress.IsCancelled() || std::chrono::steady_clock::now() > deadline)
      return {};
    char more[256];
    const std::optional<std::size_t> count = m_line.Read(more, 100ms);
    if (!count) return {};
    m_received.append(more, *count);
    end = m_received.find_first_of(ends, m_received.size() - *count);
  }
  std::string reply = m_received.substr(0, end + 1);
  m_received.erase(0, end + 1);
  return reply;
}
