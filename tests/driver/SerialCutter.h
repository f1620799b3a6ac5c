// A cutter on a real serial line, as far as the program can tell: the other end of a pseudo-terminal.
#pragma once

#include <condition_variable>
#include <mutex>
#include <string>
#include <thread>

class SerialCutter {
 public:
  explicit SerialCutter(const std::string& link);  // to the line, whose own name is another in each run
  ~SerialCutter();

  bool IsThere() const { return m_listener.joinable(); }
  std::string TakeArrived();  // all that was sent since the last time; no job may be under way

 private:
  void Listen();

  int m_cutterEnd = -1, m_programEnd = -1;  // the second is held, or there would be nobody between two jobs
  std::mutex m_mutex{};
  std::condition_variable m_hasMore{};
  std::string m_arrived{};
  std::thread m_listener{};
};
