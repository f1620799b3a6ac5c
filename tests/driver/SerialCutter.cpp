#include "tests/driver/SerialCutter.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <utility>

SerialCutter::SerialCutter(const std::string& link) : m_cutterEnd(posix_openpt(O_RDWR | O_NOCTTY | O_CLOEXEC)) {
  if (unlockpt(m_cutterEnd) != 0) return;
  const char* const name = ptsname(m_cutterEnd);
  m_programEnd = open(name, O_RDWR | O_NOCTTY | O_CLOEXEC);
  if (m_programEnd >= 0 && symlink(name, link.c_str()) == 0) m_listener = std::thread([this] { Listen(); });
}

SerialCutter::~SerialCutter() {
  close(m_programEnd);  // which ends the listening
  if (IsThere()) m_listener.join();
  close(m_cutterEnd);
}

void SerialCutter::Listen() {
  char bytes[4096];
  for (ssize_t count; (count = read(m_cutterEnd, bytes, sizeof bytes)) > 0 || (count < 0 && errno == EINTR);) {
    const std::lock_guard lock(m_mutex);
    if (count > 0) m_arrived.append(bytes, std::size_t(count));
    m_hasMore.notify_one();
  }
}

// Bytes keep their order: once a mark of our own is through, so is all that went before it.
std::string SerialCutter::TakeArrived() {
  constexpr std::string_view kMark = "<that was all>";
  if (write(m_programEnd, kMark.data(), kMark.size()) != std::ssize(kMark)) return {};
  std::unique_lock lock(m_mutex);
  m_hasMore.wait(lock, [&] { return m_arrived.ends_with(kMark); });
  m_arrived.resize(m_arrived.size() - kMark.size());
  return std::exchange(m_arrived, {});
}
