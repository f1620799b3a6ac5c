#include "cutting/transports/Openers.h"

#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>

#include <future>
#include <thread>

#include "cutting/transports/DescriptorTransport.h"

using namespace std::chrono_literals;

namespace {

constexpr auto kSlice = 100ms;  // between two looks at Cancel
constexpr auto kLongestAttempt = 8s;
constexpr int kMostWaiting = 1024;  // bytes that the cutter's side has no room for yet: they cannot be taken back

class TcpTransport : public DescriptorTransport {
 public:
  explicit TcpTransport(int descriptor) : DescriptorTransport(descriptor, Medium::Network) {}
  ~TcpTransport() override {
    const linger drop{1, 0};
    if (!m_isFinished) setsockopt(m_descriptor, SOL_SOCKET, SO_LINGER, &drop, sizeof drop);
  }

  bool Connect(const addrinfo& to, const CZR_VyrnProgress& progress);
  std::optional<std::size_t> Write(std::string_view bytes, std::chrono::milliseconds wait) override {
    return DescriptorTransport::Write(bytes.substr(0, kMostWaiting), wait);
  }
  WriteResult Finish() override;
};

bool TcpTransport::Connect(const addrinfo& to, const CZR_VyrnProgress& progress) {
  const int on = 1;
  setsockopt(m_descriptor, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
  // The system would take megabytes at once: a job would be far ahead of the cutter, and beyond the reach of Cancel.
  const int mostUnsent = 8192;
  setsockopt(m_descriptor, SOL_SOCKET, SO_SNDBUF, &mostUnsent, sizeof mostUnsent);
  setsockopt(m_descriptor, IPPROTO_TCP, TCP_NOTSENT_LOWAT, &kMostWaiting, sizeof kMostWaiting);
  if (connect(m_descriptor, to.ai_addr, to.ai_addrlen) != 0 && errno != EINPROGRESS) return false;
  for (auto waited = 0ms; waited < kLongestAttempt && !progress.IsCancelled(); waited += kSlice) {
    const std::optional<bool> isConnected = WaitFor(POLLOUT, kSlice);
    if (isConnected != false) return isConnected.has_value();
  }
  return false;
}

// The cutter's last answers are read first: closing with unread input would reset the connection, and the cutter would
// lose what it has not read yet. A cutter that leaves too early resets it itself, which is an error.
WriteResult TcpTransport::Finish() {
  if (shutdown(m_descriptor, SHUT_WR) != 0) return {errno};
  const auto end = std::chrono::steady_clock::now() + 500ms;
  while (std::chrono::steady_clock::now() < end) {
    if (WaitFor(POLLIN, kSlice) == false) continue;
    char ignored[512];
    const ssize_t count = recv(m_descriptor, ignored, sizeof ignored, 0);
    if (count == 0) break;
    if (count < 0 && errno != EAGAIN && errno != EINTR) return {errno};
  }
  return DescriptorTransport::Finish();
}

using Addresses = std::shared_ptr<addrinfo>;

// A name server can be silent for long, and cannot be interrupted: it is asked on a thread that nobody waits for.
Addresses Resolve(const std::string& host, const std::string& service, const CZR_VyrnProgress& progress) {
  std::packaged_task<Addresses()> ask([host, service] {
    addrinfo wanted{}, *found = nullptr;
    wanted.ai_socktype = SOCK_STREAM;
    wanted.ai_flags = AI_NUMERICSERV;
    return getaddrinfo(host.c_str(), service.c_str(), &wanted, &found) == 0 ? Addresses(found, freeaddrinfo) : nullptr;
  });
  std::future<Addresses> answer = ask.get_future();
  std::thread(std::move(ask)).detach();
  while (answer.wait_for(kSlice) != std::future_status::ready) {
    if (progress.IsCancelled()) return nullptr;
  }
  return answer.get();
}

std::pair<std::string, std::string> SplitAddress(std::string_view address, long port) {
  std::string service = std::to_string(port);
  const std::size_t colon = address.rfind(':');
  if (colon != address.npos && colon > 0 && (address.find(':') == colon || address[colon - 1] == ']')) {
    service = address.substr(colon + 1);
    address = address.substr(0, colon);
  }
  if (address.starts_with('[') && address.ends_with(']')) address = address.substr(1, address.size() - 2);
  return {std::string(address), service};
}

}  // namespace

OpenedPort ZR_OpenTcp(std::string_view address, long port, const CZR_VyrnProgress& progress) {
  const auto [host, service] = SplitAddress(ZR_Trim(address), port);
  if (host.empty()) return OpenedPort::Failed(PortProblem::NotFound, {});
  const CZR_String label = host + ":" + service;
  const Addresses addresses = Resolve(host, service, progress);
  for (const addrinfo* to = addresses.get(); to; to = to->ai_next) {
    const int descriptor = socket(to->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (descriptor < 0) continue;
    auto transport = std::make_unique<TcpTransport>(descriptor);
    if (transport->Connect(*to, progress)) return {std::move(transport), label};
  }
  return OpenedPort::Failed(PortProblem::NotFound, label);
}
