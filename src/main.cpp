// The program.
#include <QMainWindow>

#include "document/Neighbours.h"
#include "project/ProjectPageCodec.h"
#include "ui/qt/Application.h"

int main(int argc, char** argv) {
  Application application(argc, argv);
  ZR_Neighbours().codec = ZR_MakePageCodec;
  QMainWindow window;
  window.setWindowTitle("Zandrel");
  window.resize(1200, 800);
  window.show();
  return QApplication::exec();
}
