// Plain sockets: Qt's would load a dozen libraries at every start.
#include "ui/qt/RunningProgram.h"

#include <spdlog/spdlog.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <QApplication>
#include <QSocketNotifier>
#include <array>

#include "core/threads/MainQueue.h"

namespace {

// A request is the paths, each with a null behind it, and one more at the end. The answer is a byte.
constexpr std::size_t kLongestRequest = 1 << 20;

// Both folders are for this user only.
std::string GetSocketPath() {
  const char* const runtime = std::getenv("XDG_RUNTIME_DIR");
  if (runtime && *runtime == '/') return std::string(runtime) + "/zandrel.socket";
  return CZR_Path().SetInStateFolder("socket").GetPath();
}

int OpenSocket() {
  const int socket = ::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
  const timeval patience{.tv_sec = 3, .tv_usec = 0};
  setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
  setsockopt(socket, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
  return socket;
}

// False also for a path that is too long for a socket.
bool With(const std::string& path, int socket, int (*call)(int, const sockaddr*, socklen_t)) {
  sockaddr_un address{};
  address.sun_family = AF_UNIX;
  if (path.size() >= sizeof address.sun_path) return false;
  path.copy(address.sun_path, path.size());
  return call(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
}

bool SendAll(int socket, std::string_view bytes) {
  while (!bytes.empty()) {
    const ssize_t sent = send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    if (sent <= 0) return false;
    bytes.remove_prefix(std::size_t(sent));
  }
  return true;
}

bool IsAnswered(const std::string& path, std::string_view request) {
  const int socket = OpenSocket();
  char answer = 0;
  const bool isAnswered = With(path, socket, connect) && SendAll(socket, request) && recv(socket, &answer, 1, 0) == 1;
  close(socket);
  return isAnswered;
}

CZR_PathList ReadPaths(std::string_view request) {
  CZR_PathList paths;
  for (std::size_t end; (end = request.find('\0')) != request.npos && end > 0; request.remove_prefix(end + 1))
    paths.emplace_back(request.substr(0, end));
  return paths;
}

}  // namespace

bool ZR_SendToRunningProgram(const CZR_PathList& files) {
  std::string request;
  for (const CZR_Path& file : files) request += file.GetPath() + '\0';
  return IsAnswered(GetSocketPath(), request + '\0');
}

RunningProgram::RunningProgram(std::function<void(const CZR_PathList&)> open) : m_open(std::move(open)) {
  const std::string path = GetSocketPath();
  m_socket = OpenSocket();
  if (With(path, m_socket, connect)) return;  // another program listens
  unlink(path.c_str());                       // a program that crashed has left the socket
  if (!Listen(path)) {
    spdlog::warn("No files come from a second start: {}", path);
    return;
  }
  m_path = path;
  m_notifier = std::make_unique<QSocketNotifier>(m_socket, QSocketNotifier::Read);
  QObject::connect(m_notifier.get(), &QSocketNotifier::activated, [this] { Accept(); });
}

RunningProgram::~RunningProgram() {
  for (const auto& [caller, state] : m_callers) close(caller);
  close(m_socket);
  if (!m_path.empty()) unlink(m_path.c_str());
}

bool RunningProgram::Listen(const std::string& path) {
  return With(path, m_socket, bind) && chmod(path.c_str(), 0600) == 0 && listen(m_socket, 8) == 0;
}

void RunningProgram::Accept() {
  const int caller = accept4(m_socket, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
  if (caller < 0) return;
  auto notifier = std::make_unique<QSocketNotifier>(caller, QSocketNotifier::Read);
  QObject::connect(notifier.get(), &QSocketNotifier::activated, [this, caller] { Read(caller); });
  m_callers[caller].notifier = std::move(notifier);
}

void RunningProgram::Read(int caller) {
  std::string& request = m_callers[caller].request;
  std::array<char, 4096> part;
  const ssize_t size = read(caller, part.data(), part.size());
  if (size > 0) request.append(part.data(), std::size_t(size));
  const bool isWhole = request == std::string(1, '\0') || request.ends_with(std::string(2, '\0'));
  if (size > 0 && !isWhole && request.size() < kLongestRequest) return;
  const CZR_PathList files = isWhole ? ReadPaths(request) : CZR_PathList();
  if (isWhole) SendAll(caller, "!");
  m_callers[caller].notifier->setEnabled(false);
  m_callers[caller].notifier.release()->deleteLater();  // we are inside its signal
  m_callers.erase(caller);
  close(caller);
  Deliver(files);
}

void RunningProgram::Deliver(const CZR_PathList& files) {
  if (files.empty()) return;
  if (!QApplication::activeModalWidget()) return m_open(files);
  ZR_AfterOnMain(std::chrono::milliseconds(200), [this, files, alive = std::weak_ptr(m_alive)] {
    if (!alive.expired()) Deliver(files);
  });
}
