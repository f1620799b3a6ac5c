// A second start with files hands them to the program that runs already, over a socket that only this user can reach.
#pragma once

#include <QLocalServer>
#include <functional>

#include "core/files/Path.h"

bool ZR_SendToRunningProgram(const CZR_PathList& files);  // false: none is running, or it does not answer

class RunningProgram {
 public:
  // The files come when no dialog is open. Where another program listens already, nothing comes.
  explicit RunningProgram(std::function<void(const CZR_PathList&)> open);

 private:
  void Listen();
  void Accept();
  void Deliver(const CZR_PathList& files);

  QLocalServer m_server;
  std::function<void(const CZR_PathList&)> m_open;
};
