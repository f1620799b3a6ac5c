/*
 * Moves a job's bytes over a non-blocking descriptor: poll first waits until the line is ready,
 * then a single read or write follows. The results share one scheme, set by WaitFor and passed on
 * by the rest: a count or true for success, zero or false for "not yet, call again", and nothing
 * once the line is broken. ZR_OpenNode supplies an opened and locked descriptor for device nodes,
 * and the transport that takes it closes it.
 */
#include "cutting/transports/DescriptorTransport.h"

#include <fcntl.h>
#include <grp.h>
#include <poll.h>
#include <sys/file.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>

#include "cutting/transports/Openers.h"

using namespace std::chrono_literals;

namespace {

// Must follow the system call directly, before anything else can change errno. A full buffer or an
// interruption becomes zero bytes, so the caller tries again; other errors mean the line is
// broken.
std::optional<std::size_t> Count(ssize_t result) {
  if (result >= 0) return std::size_t(result);
  return errno == EAGAIN || errno == EINTR ? std::optional<std::size_t>(0) : std::nullopt;
}

// The group whose members may use a node; empty: there is none but root's.
CZR_String GroupOf(const CZR_String& path) {
  constexpr mode_t kReadsAndWrites = S_IRGRP | S_IWGRP;
  struct stat node {};
  group entry{}, *found = nullptr;
  std::vector<char> buffer(1 << 16);
  // Membership helps only if the group may both read and write: mode 0660 names the group, 0640
  // gives an empty string.
  if (stat(path.c_str(), &node) != 0 || node.st_gid == 0 || (node.st_mode & kReadsAndWrites) != kReadsAndWrites)
    return {};
  getgrgid_r(node.st_gid, &entry, buffer.data(), buffer.size(), &found);
  return found ? found->gr_name : "";
}

}  // namespace

DescriptorTransport::~DescriptorTransport() { close(m_descriptor); }

// With events 0, poll still reports errors and hang-ups, so WaitFor(0, wait) is a pause that ends
// early when the line breaks.
std::optional<bool> DescriptorTransport::WaitFor(short events, std::chrono::milliseconds wait) const {
  pollfd watched{m_descriptor, events, 0};
  if (poll(&watched, 1, int(wait.count())) < 0) return errno == EINTR ? std::optional(false) : std::nullopt;
  if (watched.revents & events & POLLIN) return true;  // a peer that has left may have sent some before
  if (watched.revents & (POLLERR | POLLHUP | POLLNVAL)) return std::nullopt;
  return watched.revents != 0;
}

std::optional<std::size_t> DescriptorTransport::Write(std::string_view bytes, std::chrono::milliseconds wait) {
  const std::optional<bool> isReady = WaitFor(POLLOUT, wait);
  if (!isReady) return std::nullopt;
  if (!*isReady) return 0;
  // Without MSG_NOSIGNAL, sending to a peer that has closed would raise SIGPIPE, which by default
  // ends the program.
  if (m_medium == Medium::Network) return Count(send(m_descriptor, bytes.data(), bytes.size(), MSG_NOSIGNAL));
  return Count(write(m_descriptor, bytes.data(), bytes.size()));
}

std::optional<std::size_t> DescriptorTransport::Read(std::span<char> into, std::chrono::milliseconds wait) {
  const std::optional<bool> isReady = WaitFor(POLLIN, wait);
  if (!isReady) return std::nullopt;
  if (!*isReady) return 0;
  const ssize_t count = read(m_descriptor, into.data(), into.size());
  if (count != 0) return Count(count);
  // Zero bytes after readiness mean the end of a socket or serial line. A printer node may go on,
  // so only a reported error ends it; the short pause keeps repeated empty reads from spinning.
  if (m_medium != Medium::Usb) return std::nullopt;
  return WaitFor(0, std::min(wait, 10ms)) ? std::optional<std::size_t>(0) : std::nullopt;  // an empty packet
}

std::optional<bool> DescriptorTransport::Drain(std::chrono::milliseconds wait) {
  if (m_medium == Medium::Usb) return WaitFor(POLLOUT, wait);  // a printer node has one write under way at most
  int unsent = 0;
  if (ioctl(m_descriptor, TIOCOUTQ, &unsent) != 0) return std::nullopt;
  // The count was taken before this pause, so a line that empties meanwhile is reported as drained
  // only by the next call.
  if (!WaitFor(0, unsent > 0 ? std::min(wait, 20ms) : 0ms)) return std::nullopt;
  return unsent == 0;
}

int ZR_OpenNode(const CZR_String& path, PortProblem& problem) {
  // The answer for whatever the cases below do not tell apart, including a path that is no
  // character device.
  problem = {PortProblem::NotFound, path};
  struct stat node {};
  if (stat(path.c_str(), &node) == 0 && !S_ISCHR(node.st_mode)) return -1;  // a plain file is not written over
  // O_NONBLOCK also keeps open from waiting for a carrier, O_NOCTTY keeps a serial line from
  // becoming the controlling terminal, and O_CLOEXEC keeps the descriptor out of programs started
  // later.
  const int descriptor = open(path.c_str(), O_RDWR | O_NONBLOCK | O_NOCTTY | O_CLOEXEC);
  if (descriptor < 0) {
    if (errno == EBUSY) problem.reason = PortProblem::Busy;
    if (errno == EACCES || errno == EPERM) problem = {PortProblem::NoPermission, path, GroupOf(path)};
    return -1;
  }
  // The lock is advisory: it holds off only those who also call flock, and it ends when the
  // descriptor is closed.
  if (flock(descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
    close(descriptor);
    problem.reason = PortProblem::Busy;
    return -1;
  }
  return descriptor;
}

OpenedPort ZR_OpenPrinterNode(const CZR_String& path) {
  PortProblem problem;
  const int descriptor = ZR_OpenNode(path, problem);
  if (descriptor < 0) return {.problem = problem};
  return {std::make_unique<DescriptorTransport>(descriptor, Medium::Usb), path};
}
