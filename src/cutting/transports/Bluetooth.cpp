/*
 * Finds Bluetooth devices and carries a job's bytes to one of them over a link from the registered
 * radio. Calls to the radio and the link go through ZR_CallOnMain, and their events change shared
 * state under the lock of a Signals, which wakes the waiting worker. Opening checks the radio,
 * scans first if the port is LE, then connects; after that, each write waits until the piece
 * before it is confirmed.
 */
#include "cutting/transports/Openers.h"

#include <condition_variable>
#include <thread>

#include "core/threads/MainQueue.h"
#include "cutting/transports/Radio.h"

using namespace std::chrono_literals;

namespace {

constexpr auto kLongestScan = 8s, kLongestConnecting = 20s;

// Signals come from the main thread, and a worker waits for them.
class Signals {
 public:
  // The change is made under the mutex that waiters test with, so none can miss it between testing
  // and sleeping. It must not call back into the same Signals, as the mutex is not recursive.
  void Tell(const auto& change) {
    const std::lock_guard lock(m_mutex);
    change();
    m_changed.notify_all();
  }
  bool Wait(std::chrono::milliseconds limit, const auto& isOver) {
    std::unique_lock lock(m_mutex);
    return m_changed.wait_for(lock, limit, isOver);
  }
  // Waits in slices of 100 ms so that a cancel is noticed soon; 8 s makes up to 80 slices. The
  // caller must look at its own state to learn how it ended.
  void Wait(std::chrono::milliseconds limit, const CZR_VyrnProgress& progress, const auto& isOver) {
    for (; limit > 0ms && !progress.IsCancelled() && !Wait(100ms, isOver);) limit -= 100ms;
  }

 private:
  std::mutex m_mutex;
  std::condition_variable m_changed;
};

PortProblem::Reason CheckRadio() {
  PortProblem::Reason problem = PortProblem::NoAdapter;
  if (ZR_Radio()) ZR_CallOnMain([&] { problem = ZR_Radio()->GetProblem(); });
  return problem;
}

class BluetoothTransport : public Transport, Radio::LinkEvents {
 public:
  // The link reports to this object, so it goes before the members do; left to itself, it would
  // outlive m_signals.
  ~BluetoothTransport() override {
    ZR_CallOnMain([this] { m_link.reset(); });
  }

  bool Connect(const CZR_VyrnDevicePort& port, const CZR_VyrnProgress& progress);
  Medium GetMedium() const override { return Medium::Network; }
  std::optional<std::size_t> Write(std::string_view bytes, std::chrono::milliseconds wait) override;
  std::optional<std::size_t> Read(std::span<char> into, std::chrono::milliseconds wait) override;
  std::optional<bool> Drain(std::chrono::milliseconds wait) override;

 private:
  void OnConnected(bool isUnconfirmed) override {
    m_signals.Tell([&] { m_isUnconfirmed = isUnconfirmed, m_isConnected = true; });
  }
  void OnSent(std::size_t count) override {
    // A count above what is outstanding ends at 0 instead of wrapping round.
    m_signals.Tell([&] { m_unsent -= std::min(count, m_unsent); });
  }
  void OnReceived(std::string_view bytes) override {
    constexpr std::size_t kMostUnread = 1 << 17;
    // What exceeds the limit is dropped: with 131000 bytes held, 72 of 200 new ones are kept.
    m_signals.Tell([&] { m_received += bytes.substr(0, kMostUnread - m_received.size()); });
  }
  void OnLost() override {
    m_signals.Tell([&] { m_isLost = true; });
  }

  std::unique_ptr<Radio::Link> m_link;  // only the main thread may touch it
  Signals m_signals;
  std::atomic<bool> m_isConnected = false, m_isLost = false, m_isUnconfirmed = false;
  // This and m_received are not atomic, so they are touched only inside Tell() or a Wait()
  // condition.
  std::size_t m_unsent = 0;
  std::string m_received;
};

bool BluetoothTransport::Connect(const CZR_VyrnDevicePort& port, const CZR_VyrnProgress& progress) {
  ZR_CallOnMain([&] { m_link = ZR_Radio()->Connect(port, *this); });
  m_signals.Wait(kLongestConnecting, progress, [this] { return m_isConnected || m_isLost; });
  return m_isConnected && !m_isLost;
}

// One piece is under way at a time, so a cutter that takes no more holds the job up.
std::optional<std::size_t> BluetoothTransport::Write(std::string_view bytes, std::chrono::milliseconds wait) {
  constexpr std::size_t kPacket = 20, kLongestPiece = 512;
  // A lost link gives nullopt; a piece still unconfirmed after the wait gives 0, and nothing is
  // sent.
  if (const std::optional<bool> isFree = Drain(wait); isFree != true)
    return isFree ? std::optional<std::size_t>(0) : std::nullopt;
  bytes = bytes.substr(0, m_isUnconfirmed ? kPacket : kLongestPiece);
  // Set before sending, since a confirmation that came first would be lost and the next Drain()
  // would wait in vain. 1200 bytes go as 512, 512 and 176 over successive calls.
  m_signals.Tell([&] { m_unsent = m_isUnconfirmed ? 0 : bytes.size(); });
  ZR_CallOnMain([&] { m_link->Send(bytes); });
  // Without confirmations only this pause slows the job: 50 full packets take at least a second.
  if (m_isUnconfirmed && bytes.size() == kPacket) std::this_thread::sleep_for(20ms);
  return bytes.size();
}

std::optional<std::size_t> BluetoothTransport::Read(std::span<char> into, std::chrono::milliseconds wait) {
  std::size_t count = 0;
  // The condition itself takes the bytes, under the lock. Those that came before a loss are still
  // handed out; nullopt follows once none are left.
  m_signals.Wait(wait, [&] {
    count = m_received.copy(into.data(), into.size());
    m_received.erase(0, count);
    return count > 0 || m_isLost;
  });
  return count == 0 && m_isLost ? std::nullopt : std::optional(count);
}

std::optional<bool> BluetoothTransport::Drain(std::chrono::milliseconds wait) {
  const bool isDrained = m_signals.Wait(wait, [this] { return m_unsent == 0 || m_isLost; });
  return m_isLost ? std::nullopt : std::optional(isDrained);
}

}  // namespace

Radio*& ZR_Radio() {
  static Radio* radio = nullptr;
  return radio;
}

FoundPorts ZR_ScanBluetooth(PortKind kind, const CZR_VyrnProgress& progress, const CZR_VyrnDevicePort* wanted) {
  FoundPorts found{.problem = CheckRadio()};
  if (found.problem) return found;
  Signals signals;
  bool isOver = false;
  const auto add = [&](const CZR_VyrnDevicePort& port) {
    if (port.name.empty()) return;
    const auto known = std::ranges::find(found.ports, port.path, &CZR_VyrnDevicePort::path);
    (known == found.ports.end() ? found.ports.emplace_back() : *known) = port;
    if (wanted && wanted->IsSame(port)) signals.Tell([&] { isOver = true; });
  };
  std::shared_ptr<void> scan;
  ZR_CallOnMain([&] { scan = ZR_Radio()->StartScan(kind, add, [&] { signals.Tell([&] { isOver = true; }); }); });
  signals.Wait(kLongestScan, progress, [&] { return isOver; });
  // The callbacks refer to locals of this function, so the scan is let go before they vanish.
  ZR_CallOnMain([&] { scan.reset(); });
  return found;
}

// An LE device is looked for first: the system connects only to those that it has seen lately.
OpenedPort ZR_OpenBluetooth(const CZR_VyrnDevicePort& port, const CZR_VyrnProgress& progress) {
  if (const PortProblem::Reason reason = CheckRadio()) return OpenedPort::Failed(reason, port.GetLabel());
  if (port.path.empty()) return OpenedPort::Failed(PortProblem::NotFound, port.GetLabel());
  // The result is not used: connecting is tried even if the scan did not see the device.
  if (port.kind == PortKind::BluetoothLE) ZR_ScanBluetooth(port.kind, progress, &port);
  auto transport = std::make_unique<BluetoothTransport>();
  if (!transport->Connect(port, progress)) return OpenedPort::Failed(PortProblem::NotFound, port.GetLabel());
  return {std::move(transport), port.GetLabel()};
}
