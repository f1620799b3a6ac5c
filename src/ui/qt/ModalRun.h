// An open modal window, whatever shows it: its event loop, and how quitting closes it.
#pragma once

#include <QEventLoop>
#include <QPointer>
#include <QWidget>
#include <chrono>
#include <functional>

#include "core/Code.h"

QWidget* ZR_FrontWindow();  // the window to which a new one belongs; null: none is open

// Shared by the window and whoever runs it: either may go first.
class ModalRun {
 public:
  explicit ModalRun(std::function<bool()> cancel) : m_cancel(std::move(cancel)) {}  // false: the user keeps the window

  // Returns when End was called, with its code. Until the delay is over, nothing is shown, and clicks and keys wait.
  Code Run(std::chrono::milliseconds delay = {}, const std::function<void()>& show = {});
  void End(Code result);
  bool Cancel() { return m_ended || m_cancel(); }

 private:
  const QPointer<QWidget> m_behind = ZR_FrontWindow();  // has the keyboard again afterwards
  QEventLoop m_loop;
  std::function<bool()> m_cancel;
  bool m_ended = false;  // exit() before exec() is forgotten
  Code m_result = Answer::kCancel;
};
