// The program.
#include <QMainWindow>

#include "ui/qt/Application.h"

int main(int argc, char** argv) {
  Application application(argc, argv);
  QMainWindow window;
  window.setWindowTitle("Zandrel");
  window.resize(1200, 800);
  window.show();
  return QApplication::exec();
}
