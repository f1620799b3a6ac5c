// Ends the process as soon as a window was painted and the queue is empty.
#pragma once

#include <unistd.h>

#include <QApplication>
#include <QEvent>
#include <QTimer>
#include <QWidget>

class EndWhenIdle : public QObject {
 public:
  explicit EndWhenIdle(QWidget& window) { window.installEventFilter(this); }

 private:
  bool eventFilter(QObject*, QEvent* event) override {
    if (event->type() == QEvent::Paint) Wait(3);  // what runs now may post more
    return false;
  }
  static void Wait(int rounds) {
    if (rounds == 0) _exit(0);
    QTimer::singleShot(0, qApp, [rounds] { Wait(rounds - 1); });
  }
};
