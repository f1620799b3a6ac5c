// The program: files on its command line, and the desktop's signals, on their way to the main window.
#include <sys/socket.h>

#include <QSocketNotifier>
#include <QUrl>
#include <csignal>
#include <filesystem>

#include "app/start/AppDelegate.h"
#include "ui/qt/Application.h"
#include "ui/qt/LateRadio.h"
#include "ui/qt/RunningProgram.h"

namespace {

// What the desktop and the shell write: paths, also relative ones, and addresses of files.
CZR_PathList GetFiles() {
  CZR_PathList files;
  for (const QString& argument : QApplication::arguments().mid(1)) {
    const QUrl url(argument);
    const std::string path = (url.isLocalFile() ? url.toLocalFile() : argument).toStdString();
    std::error_code error;
    files.emplace_back(std::filesystem::absolute(path, error).native());
  }
  return files;
}

int g_signals[2];  // a signal may interrupt anything: its handler only writes a byte

void OnSignal(int) {
  const char byte = 0;
  [[maybe_unused]] const auto written = write(g_signals[0], &byte, 1);
}

}  // namespace

int main(int argc, char** argv) {
  Application application(argc, argv);
  const CZR_PathList files = GetFiles();
  if (!files.empty() && ZR_SendToRunningProgram(files)) return 0;

  LateRadio radio;
  ZR_Radio() = &radio;
  AppDelegate delegate(QApplication::quit);
  delegate.OpenFiles(files);
  if (!delegate.Start()) return 1;
  const RunningProgram running([&](const CZR_PathList& more) {
    delegate.GetWindow().BringToFront();
    delegate.OpenFiles(more);
  });

  // The end of the desktop's session, or Ctrl+C: quits as the user would.
  if (socketpair(AF_UNIX, SOCK_STREAM, 0, g_signals) != 0) return 1;
  const QSocketNotifier signalled(g_signals[1], QSocketNotifier::Read);
  QObject::connect(&signalled, &QSocketNotifier::activated, [&](QSocketDescriptor socket) {
    char byte = 0;
    if (read(socket, &byte, 1) == 1) delegate.Quit();
  });
  for (const int signal : {SIGTERM, SIGINT, SIGHUP}) std::signal(signal, OnSignal);
  return QApplication::exec();
}
