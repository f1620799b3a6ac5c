// Connects the desktop with the main window: the start, files to open, and the end of the program.
#pragma once

#include <functional>
#include <optional>

#include "app/VyrnWorkspaceDialog.h"

class AppDelegate {
 public:
  explicit AppDelegate(std::function<void()> terminate) : m_terminate(std::move(terminate)) {}

  bool Start();  // false: there is no main window, which the user was told
  CZR_VyrnWorkspaceDialog& GetWindow() { return m_window; }

  void OpenFiles(const CZR_PathList& files);  // in that order, as soon as the program is ready
  void Quit();  // quits as if the user had asked for it: jobs and dialogs are cancelled first

 private:
  void FinishStart();

  std::function<void()> m_terminate;
  CZR_VyrnWorkspaceDialog m_window;
  CZR_PathList m_pending{};
  bool m_isRunning = false;
};
