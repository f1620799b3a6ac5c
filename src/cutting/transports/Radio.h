// Bluetooth, as the desktop offers it. All of it belongs to the main thread; nothing waits.
#pragma once

#include <functional>
#include <memory>

#include "cutting/transports/VyrnDevicePort.h"

class Radio {
 public:
  // What goes on for as long as it is kept, and tells nothing afterwards.
  struct Scan {
    virtual ~Scan() = default;
  };
  struct Link {
    virtual ~Link() = default;
    virtual void Send(std::string_view bytes) = 0;
  };
  struct LinkEvents {
    virtual ~LinkEvents() = default;
    virtual void OnConnected(bool isUnconfirmed) = 0;  // then only small packets, with pauses, arrive
    virtual void OnSent(std::size_t count) = 0;
    virtual void OnReceived(std::string_view bytes) = 0;
    virtual void OnLost() = 0;  // or never made
  };
  enum class State { Missing, Off, On };

  virtual ~Radio() = default;
  virtual State GetState() = 0;  // the others need it to have said On
  // Of the kind Bluetooth or BluetoothLE. A device may be told more than once.
  virtual std::unique_ptr<Scan> StartScan(PortKind kind, std::function<void(const CZR_VyrnDevicePort&)> found,
                                          std::function<void()> ended) = 0;
  // A serial link, or over LE the characteristic FFE1 of the service FFE0.
  virtual std::unique_ptr<Link> Connect(const CZR_VyrnDevicePort& port, LinkEvents& events) = 0;
};

Radio*& ZR_Radio();  // null: there is none
