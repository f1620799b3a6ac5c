// Runs the program from a script, without a display. The line "restart" ends it, and begins it anew in the same home.
#include <unistd.h>

#include <QDir>
#include <fstream>
#include <iostream>

#include "tests/driver/Driver.h"
#include "ui/qt/Application.h"

namespace {

enum class End { Succeeded, Failed, Restart };

End Run(std::istream& script, long& lines, int& argc, char** argv) {
  Application application(argc, argv);
  std::cout << std::unitbuf;
  Driver driver(std::cout);
  bool succeeded = script.good(), restarts = false;
  for (std::string line; succeeded && !restarts && !driver.HasEnded() && std::getline(script, line);) {
    ++lines;
    restarts = line == "restart";
    succeeded = restarts || driver.RunLine(line);
  }
  driver.Quit();
  return !succeeded || !driver.HasEnded() ? End::Failed : restarts ? End::Restart : End::Succeeded;
}

}  // namespace

// After a restart it is given the home, and the number of lines that are done.
int main(int argc, char** argv) {
  const bool isRestarted = argc == 4;
  if (argc != 2 && !isRestarted) {
    std::cerr << "Usage: driver SCRIPT, or - for the standard input\n";
    return 2;
  }
  // As a new user, whose home goes away with the last run.
  std::string folder = isRestarted ? argv[2] : QDir::temp().filePath("driver-XXXXXX").toStdString();
  if (!isRestarted && !mkdtemp(folder.data())) return 2;
  QDir home(QString::fromStdString(folder));
  qputenv("HOME", home.path().toUtf8());
  for (const char* each : {"CONFIG", "DATA", "STATE", "CACHE"})
    qputenv((std::string("XDG_") + each + "_HOME").c_str(), home.filePath(each).toUtf8());
  // The printers are those that a script puts there.
  qputenv("CUPS_SERVER", home.filePath("no-socket").toUtf8());
  if (!isRestarted) qputenv("PATH", home.filePath("bin").toUtf8() + ":" + qgetenv("PATH"));
  if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");

  std::ifstream file(argv[1]);
  std::istream& script = std::string_view(argv[1]) == "-" ? std::cin : file;
  long lines = isRestarted ? std::atol(argv[3]) : 0;
  for (long i = 0; i < lines; ++i) script.ignore(std::numeric_limits<std::streamsize>::max(), '\n');
  const End end = Run(script, lines, argc, argv);
  if (end == End::Restart)
    execl("/proc/self/exe", argv[0], argv[1], folder.c_str(), std::to_string(lines).c_str(), nullptr);
  home.removeRecursively();
  return end == End::Succeeded ? 0 : 1;
}
