// What a line of a script costs the user: ZR_TIMES=1 has the driver tell it of each, on the standard error.
#pragma once

#include <QTimer>
#include <string>
#include <string_view>

class Times {
 public:
  Times();
  void Begin();
  void End(std::string_view line);

 private:
  void Tick();

  const bool m_isAsked = qEnvironmentVariableIsSet("ZR_TIMES");
  QTimer m_timer{};
  struct Clocks {
    double time = 0, main = 0, all = 0;  // seconds: of the clock, and of the processor for the main or all threads
    Clocks operator-(const Clocks& other) const { return {time - other.time, main - other.main, all - other.all}; }
  };
  static Clocks Read();

  Clocks m_begin{}, m_last{};
  Clocks m_dead{};                          // the longest stretch without a served timer
  double m_uncancelled = 0, m_longest = 0;  // behind a job's window that offers no Cancel
};
