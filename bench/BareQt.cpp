// The floor of the program's start: an empty window with a menu bar, and no library but Qt.
// Its argument has a line for each row of the menus: depth, kind, text and shortcut, between tabs.
#include <QMainWindow>
#include <QMenuBar>

#include "bench/EndWhenIdle.h"

int main(int argc, char** argv) {
  QApplication application(argc, argv);
  QMainWindow window;
  std::vector<QMenu*> menus;
  for (const QString& line : QApplication::arguments().value(1).split('\n', Qt::SkipEmptyParts)) {
    const QStringList row = line.split('\t');
    menus.resize(row[0].toUInt());
    if (row[1] == "menu") {
      menus.push_back(menus.empty() ? window.menuBar()->addMenu(row[2]) : menus.back()->addMenu(row[2]));
    } else if (row[1] == "line") {
      menus.back()->addSeparator();
    } else {
      menus.back()->addAction(row[2])->setShortcuts(QKeySequence::listFromString(row[3]));
    }
  }
  window.resize(1400, 1000);
  window.show();
  const EndWhenIdle end(window);
  return QApplication::exec();
}
