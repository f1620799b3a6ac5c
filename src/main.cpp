// The program: files on its command line, and the desktop's signals, on their way to the main window.
#include <sys/socket.h>

#include <QSocketNotifier>
#include <csignal>

#include "app/start/AppDelegate.h"
#include "core/Expects.h"
#include "core/files/ShownName.h"
#include "ui/qt/Application.h"
#include "ui/qt/LateRadio.h"
#include "ui/qt/RunningProgram.h"

namespace {

int g_signals[2];  // a signal may interrupt anything: its handler only writes a byte

void OnSignal(int) {
  const char byte = 0;
  [[maybe_unused]] const auto written = write(g_signals[0], &byte, 1);
}

int Run(int argc, char** argv) {
  ZR_GoOnWhenUnexpected();
  Application application(argc, argv);
  CZR_PathList files;  // as bytes: Qt's list of the arguments is text
  for (const char* const argument : std::span(argv, std::size_t(argc)).subspan(1))
    files.push_back(ZR_ReadFileArgument(argument));
  if (!files.empty() && ZR_SendToRunningProgram(files)) return 0;

  LateRadio radio;  // Bluetooth, for cutters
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

}  // namespace

// Static objects are not destroyed: a thread that nobody waits for may still use them, such as one that reads a file
// panel's preview from a slow server.
int main(int argc, char** argv) { std::quick_exit(Run(argc, argv)); }
