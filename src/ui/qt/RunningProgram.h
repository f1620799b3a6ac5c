// A second start with files hands them to the program that runs already, over a socket that only this user can reach.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "core/files/Path.h"

class QSocketNotifier;

bool ZR_SendToRunningProgram(const CZR_PathList& files);  // false: none is running, or it does not answer

class RunningProgram {
 public:
  // `open` gets the files that later starts send, when no dialog is open. If another program
  // listens already, nothing comes.
  explicit RunningProgram(std::function<void(const CZR_PathList&)> open);
  RunningProgram(const RunningProgram&) = delete;
  RunningProgram& operator=(const RunningProgram&) = delete;
  ~RunningProgram();

 private:
  struct Caller {
    std::unique_ptr<QSocketNotifier> notifier;
    std::string request;
  };
  bool Listen(const std::string& path);
  void Accept();
  void Read(int caller);
  void Deliver(const CZR_PathList& files);

  std::function<void(const CZR_PathList&)> m_open;
  std::string m_path;  // empty: another program has it
  int m_socket = -1;
  std::unique_ptr<QSocketNotifier> m_notifier;
  std::map<int, Caller> m_callers;
  std::shared_ptr<bool> m_alive = std::make_shared<bool>(true);  // tells files that wait for a dialog to close
};
