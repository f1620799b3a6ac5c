// A stand-in for a web server, on a port of this machine.
#pragma once

#include <arpa/inet.h>
#include <unistd.h>

#include <functional>
#include <string>
#include <thread>

class WebServer {
 public:
  // Gets a whole request, on the server's thread, and gives all that is sent back. Nothing: the server stays silent.
  using Serve = std::function<std::string(const std::string& request)>;

  explicit WebServer(Serve serve) {
    sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
    socklen_t size = sizeof address;
    if (bind(m_socket, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(m_socket, 8) != 0) std::abort();
    getsockname(m_socket, reinterpret_cast<sockaddr*>(&address), &size);
    m_address = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    setenv("no_proxy", "127.0.0.1", 1);
    m_thread = std::thread([this, serve] {
      for (int line; (line = accept4(m_socket, nullptr, nullptr, SOCK_CLOEXEC)) >= 0; close(line)) {
        const std::string answer = serve(Read(line));
        if (answer.empty()) Read(line);  // until the other side gives up
        send(line, answer.data(), answer.size(), MSG_NOSIGNAL);
      }
    });
  }
  ~WebServer() {
    shutdown(m_socket, SHUT_RDWR);
    m_thread.join();
    close(m_socket);
  }

  const std::string& GetAddress() const { return m_address; }  // without a '/' at its end

  static std::string Answer(const std::string& body, const std::string& status = "200 OK") {
    return "HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) +
           "\r\n\r\n" + body;
  }

 private:
  static std::string Read(int line) {
    std::string request;
    char more[65536];
    for (ssize_t got; (got = read(line, more, sizeof more)) > 0;) {
      request.append(more, std::size_t(got));
      const std::size_t head = request.find("\r\n\r\n"), length = request.find("Content-Length: ");
      if (head == request.npos) continue;
      if (length > head || request.size() >= head + 4 + std::stoul(request.substr(length + 16, 20))) break;
    }
    return request;
  }

  const int m_socket = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  std::string m_address;
  std::thread m_thread;
};
