// The other end of a pseudo-terminal or a socket.
#pragma once

#include <arpa/inet.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <unistd.h>

#include "cutting/transports/VyrnDevicePort.h"

using namespace std::chrono_literals;

class Peer {
 public:
  explicit Peer(PortKind kind) : m_port{kind} {
    if (kind == PortKind::Serial) {
      m_line = posix_openpt(O_RDWR | O_NOCTTY | O_CLOEXEC);
      unlockpt(m_line);
      m_port.path = ptsname(m_line);
      m_held = open(m_port.path.c_str(), O_RDWR | O_NOCTTY | O_CLOEXEC);  // or there would be nobody between two jobs
      return;
    }
    m_held = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int small = 1024;
    setsockopt(m_held, SOL_SOCKET, SO_RCVBUF, &small, sizeof small);
    sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
    socklen_t size = sizeof address;
    EXPECT_EQ(bind(m_held, reinterpret_cast<sockaddr*>(&address), size) | listen(m_held, 2), 0);
    getsockname(m_held, reinterpret_cast<sockaddr*>(&address), &size);
    m_port.path = ZR_FormatText("localhost:%d", ntohs(address.sin_port));
  }
  ~Peer() { Leave(), close(m_held); }

  const CZR_VyrnDevicePort& GetPort() const { return m_port; }
  void Say(char byte) const { EXPECT_EQ(write(m_line, &byte, 1), 1); }
  void Leave() { close(std::exchange(m_line, -1)); }

  // That many bytes, or all until it has been silent for so long.
  std::string Take(std::size_t count, std::chrono::milliseconds silence = 30s) {
    if (m_line < 0) m_line = accept(m_held, nullptr, nullptr);
    std::string bytes;
    char more[512];
    for (pollfd line{m_line, POLLIN, 0}; bytes.size() < count && poll(&line, 1, int(silence.count())) > 0;) {
      const ssize_t got = read(m_line, more, std::min(sizeof more, count - bytes.size()));
      if (got <= 0) break;
      bytes.append(more, std::size_t(got));
    }
    return bytes;
  }

 private:
  CZR_VyrnDevicePort m_port;
  int m_line = -1, m_held = -1;
};
