#include "ui/qt/RunningProgram.h"

#include <spdlog/spdlog.h>

#include <QApplication>
#include <QLocalSocket>
#include <QStandardPaths>
#include <QTimer>

namespace {

// A request is the paths, each with a null behind it, and one more at the end. The answer is a byte.
constexpr qsizetype kLongestRequest = 1 << 20;
constexpr int kPatience = 3000;

// Both folders are for this user only.
QString GetSocket() {
  const QString runtime = QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation);
  if (!runtime.isEmpty()) return runtime + "/zandrel.socket";
  return QString::fromStdString(CZR_Path().SetInTemporaryFolder("socket").GetPath());
}

CZR_PathList ReadPaths(const QByteArray& request) {
  CZR_PathList paths;
  for (const QByteArray& path : request.split('\0'))
    if (!path.isEmpty()) paths.emplace_back(std::string_view(path.constData(), std::size_t(path.size())));
  return paths;
}

}  // namespace

bool ZR_SendToRunningProgram(const CZR_PathList& files) {
  QLocalSocket socket;
  socket.connectToServer(GetSocket());
  if (!socket.waitForConnected(kPatience)) return false;
  QByteArray request;
  for (const CZR_Path& file : files) request.append(file.GetPath().c_str()).append('\0');
  socket.write(request.append('\0'));
  return socket.waitForReadyRead(kPatience);
}

RunningProgram::RunningProgram(std::function<void(const CZR_PathList&)> open) : m_open(std::move(open)) {
  m_server.setSocketOptions(QLocalServer::UserAccessOption);
  QObject::connect(&m_server, &QLocalServer::newConnection, &m_server, [this] { Accept(); });
  Listen();
}

// A socket that nobody answers at was left by a program that crashed; listening replaces it.
void RunningProgram::Listen() {
  const QString name = GetSocket();
  QLocalSocket other;
  other.connectToServer(name);
  if (other.waitForConnected(kPatience)) return;
  if (!m_server.listen(name)) spdlog::warn("No files come from a second start: {}", name.toStdString());
}

void RunningProgram::Accept() {
  while (QLocalSocket* const socket = m_server.nextPendingConnection()) {
    QObject::connect(socket, &QLocalSocket::disconnected, socket, &QObject::deleteLater);
    const auto read = [this, socket, request = QByteArray()]() mutable {
      request += socket->readAll();
      if (request.size() > kLongestRequest) return socket->abort();
      if (request != QByteArray(1, '\0') && !request.endsWith(QByteArray(2, '\0'))) return;
      socket->write("!");
      socket->flush();
      Deliver(ReadPaths(std::exchange(request, {})));
    };
    QObject::connect(socket, &QLocalSocket::readyRead, socket, read);
  }
}

void RunningProgram::Deliver(const CZR_PathList& files) {
  if (!QApplication::activeModalWidget()) return m_open(files);
  QTimer::singleShot(200, &m_server, [this, files] { Deliver(files); });
}
