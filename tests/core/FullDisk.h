// A stand-in for a disk without room.
#pragma once

#include <sys/resource.h>

#include <csignal>

// While it lives, no file takes a byte.
class FullDisk {
 public:
  FullDisk() : m_signal(std::signal(SIGXFSZ, SIG_IGN)) {
    getrlimit(RLIMIT_FSIZE, &m_limit);
    const rlimit none{0, m_limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
  }
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &m_limit);
    std::signal(SIGXFSZ, m_signal);
  }

 private:
  sighandler_t m_signal;
  rlimit m_limit{};
};
