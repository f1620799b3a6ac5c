#include "tests/driver/Times.h"

#include <fmt/format.h>
#include <time.h>

#include <QWidget>
#include <fstream>
#include <iostream>

#include "core/threads/Job.h"
#include "tests/driver/Widgets.h"

namespace {

double ReadClock(clockid_t clock) {
  timespec now{};
  clock_gettime(clock, &now);
  return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

long ReadPeakMegabytes() {
  std::ifstream status("/proc/self/status");
  for (std::string word; status >> word;)
    if (long kilobytes = 0; word == "VmHWM:" && status >> kilobytes) return kilobytes / 1024;
  return 0;
}

}  // namespace

Times::Times() {
  QObject::connect(&m_timer, &QTimer::timeout, [this] { Tick(); });
  if (m_isAsked) m_timer.start(5);
}

Times::Clocks Times::Read() {
  return {ReadClock(CLOCK_MONOTONIC), ReadClock(CLOCK_THREAD_CPUTIME_ID), ReadClock(CLOCK_PROCESS_CPUTIME_ID)};
}

void Times::Begin() {
  if (!m_isAsked) return;
  std::ofstream("/proc/self/clear_refs") << 5;  // the peak is counted anew
  m_begin = m_last = Read();
  m_dead = {};
  m_uncancelled = m_longest = 0;
}

void Times::Tick() {
  const Clocks now = Read(), stretch = now - m_last;
  if (stretch.time > m_dead.time) m_dead = stretch;
  QWidget* const window = ZR_IsJobRunning() ? QApplication::activeModalWidget() : nullptr;
  QWidget* const cancel = window ? ZR_FindControl(window, "not!"_code) : nullptr;
  const bool isStuck = window && !(cancel && cancel->isVisible() && cancel->isEnabled());
  m_uncancelled = isStuck ? m_uncancelled + stretch.time : 0;
  m_longest = std::max(m_longest, m_uncancelled);
  m_last = now;
}

void Times::End(std::string_view line) {
  if (!m_isAsked) return;
  Tick();
  const Clocks all = m_last - m_begin;
  std::cerr << fmt::format(
      "{:6.2f} s (cpu {:6.2f}), dead {:5.2f} (cpu {:5.2f} {:5.2f}), without Cancel {:5.2f}, {:5} MB: {}\n", all.time,
      all.all, m_dead.time, m_dead.main, m_dead.all, m_longest, ReadPeakMegabytes(), line);
}
