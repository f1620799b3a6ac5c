// What a device talks to, in tests.
#pragma once

#include <atomic>
#include <string>
#include <thread>

#include "core/threads/Job.h"
#include "cutting/transports/Transport.h"

struct Watcher : CZR_VyrnProgress {
  std::atomic<bool> isCancelled = false;
  long done = 0, of = 0;

  void SetStatus(std::string_view) override {}
  void SetProgress(long value, long all) override { done = value, of = all; }
  bool IsCancelled() const override { return isCancelled; }
};

// What has happened on a line.
struct Wire {
  Medium medium = Medium::Usb;
  std::string bytes{}, answers{};
  std::vector<std::size_t> writes{};
  std::size_t takesAtOnce = SIZE_MAX, breaksAfter = SIZE_MAX;
  int finished = 0;

  OpenedPort Open();
};

// It answers three bytes at a time, once it is waited for, and breaks when it has no more to say.
class RecordingTransport : public Transport {
 public:
  explicit RecordingTransport(Wire& wire) : m_wire(wire) {}

  Medium GetMedium() const override { return m_wire.medium; }
  std::optional<std::size_t> Write(std::string_view bytes, std::chrono::milliseconds wait) override {
    if (m_wire.takesAtOnce == 0) return std::this_thread::sleep_for(wait), 0;
    if (m_wire.bytes.size() >= m_wire.breaksAfter) return std::nullopt;
    m_wire.bytes += bytes = bytes.substr(0, m_wire.takesAtOnce);
    return m_wire.writes.emplace_back(bytes.size());
  }
  std::optional<std::size_t> Read(std::span<char> into, std::chrono::milliseconds wait) override {
    if (wait.count() == 0) return 0;
    const std::size_t count = m_wire.answers.copy(into.data(), std::min<std::size_t>(into.size(), 3));
    m_wire.answers.erase(0, count);
    return count > 0 ? std::optional(count) : std::nullopt;
  }
  WriteResult Finish() override {
    ++m_wire.finished;
    return {};
  }

 private:
  Wire& m_wire;
};

inline OpenedPort Wire::Open() { return {std::make_unique<RecordingTransport>(*this), "the wire"}; }
