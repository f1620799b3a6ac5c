// What a user does in the dialog that is about to open.
#pragma once

#include <QComboBox>
#include <QLineEdit>
#include <functional>

#include "core/threads/Job.h"
#include "core/threads/MainQueue.h"
#include "tests/ui/Input.h"
#include "ui/qt/ControlPeers.h"

// Also in its panes; null: there is none that is shown.
inline QWidget* FindShown(QWidget* window, Code code) {
  for (QWidget* const child : window->findChildren<QWidget*>()) {
    if (ZR_CodeOf(*child) == code && child->isVisible()) return child;
  }
  return nullptr;
}

// In place of what the box has, and then on to the next control.
inline void Enter(QWidget* box, const QString& text) {
  QLineEdit* const line = ZR_LineOf(box);
  line->selectAll();
  text.isEmpty() ? Press(line, Qt::Key_Backspace) : Type(line, text);
  ZR_FinishEdit(line);
}

inline void ChooseItem(QWidget* list, int item) {
  auto* const box = qobject_cast<QComboBox*>(list);
  box->setCurrentIndex(item);
  emit box->activated(item);
}

// All that has been posted to the main thread by now.
inline void RunPosted() {
  bool isDone = false;
  ZR_AfterOnMain({}, [&] { isDone = true; });
  ZR_RunMainUntil([&] { return isDone; });
}

// Once no job is under way: on a busy machine, a job's window may come before the dialog that is meant.
inline void AfterJobs(std::function<void()> act, std::chrono::milliseconds after = {}) {
  ZR_AfterOnMain(after, [act = std::move(act)] {
    if (ZR_IsJobRunning()) return AfterJobs(act, std::chrono::milliseconds(5));
    act();
  });
}

// The next that has that answer.
inline void InNextDialog(std::function<void(QWidget* dialog)> act, Code answer, std::chrono::milliseconds after = {}) {
  AfterJobs(
      [act = std::move(act), answer] {
        QWidget* const dialog = QApplication::activeModalWidget();
        if (!dialog || !FindShown(dialog, answer)) return InNextDialog(act, answer, std::chrono::milliseconds(5));
        act(dialog);
        Click(FindShown(dialog, answer));
      },
      after);
}
