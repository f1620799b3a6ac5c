// Runs the program from a script, without a display.
#include <QTemporaryDir>
#include <fstream>
#include <iostream>

#include "tests/driver/Driver.h"
#include "ui/qt/Application.h"

int main(int argc, char** argv) {
  if (argc != 2) {
    std::cerr << "Usage: driver SCRIPT, or - for the standard input\n";
    return 2;
  }
  // As a new user, whose home goes away with the run.
  const QTemporaryDir home;
  qputenv("HOME", home.path().toUtf8());
  for (const char* folder : {"CONFIG", "DATA", "STATE", "CACHE"})
    qputenv((std::string("XDG_") + folder + "_HOME").c_str(), home.filePath(folder).toUtf8());
  // The printers are those that a script puts there.
  qputenv("CUPS_SERVER", home.filePath("no-socket").toUtf8());
  qputenv("PATH", home.filePath("bin").toUtf8() + ":" + qgetenv("PATH"));
  if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");

  std::ifstream file(argv[1]);
  std::istream& script = std::string_view(argv[1]) == "-" ? std::cin : file;
  Application application(argc, argv);
  std::cout << std::unitbuf;
  Driver driver(std::cout);
  bool succeeded = script.good();
  for (std::string line; succeeded && !driver.HasEnded() && std::getline(script, line);)
    succeeded = driver.RunLine(line);
  driver.Quit();
  return succeeded && driver.HasEnded() ? 0 : 1;
}
