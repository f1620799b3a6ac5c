// Bluetooth, as the desktop offers it. All of it belongs to the main thread; nothing waits.
#pragma once

#include <functional>

#include "cutting/transports/Transport.h"

class Radio {
 public:
  struct Link {
    virtual ~Link() = default;
    virtual void Send(std::string_view bytes) = 0;
  };
  struct LinkEvents {
    virtual ~LinkEvents() = default;
    virtual void OnConnected(bool isUnconfirmed) = 0;  // then only small packets, with pauses, arrive
    virtual void OnSent(std::size_t count) = 0;
    virtual void OnReceived(std::string_view bytes) = 0;
    virtual void OnLost() = 0;  // the connection was lost, or could not be made
  };

  virtual ~Radio() = default;
  virtual PortProblem::Reason GetProblem() = 0;  // None: it is on, and the others may be called
  // Looks for devices of the kind Bluetooth or BluetoothLE while the result is kept, and may tell one more than once.
  virtual std::shared_ptr<void> StartScan(PortKind kind, std::function<void(const CZR_VyrnDevicePort&)> found,
                                          std::function<void()> ended) = 0;
  // A serial link, or over LE the characteristic FFE1 of the service FFE0.
  virtual std::unique_ptr<Link> Connect(const CZR_VyrnDevicePort& port, LinkEvents& events) = 0;
};

Radio*& ZR_Radio();  // null: there is none
