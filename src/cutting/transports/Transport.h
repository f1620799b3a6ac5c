// A line to a cutter, or what stands for one: a plot file, a printer queue.
#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <span>
#include <string_view>

#include "core/files/WriteResult.h"
#include "cutting/transports/VyrnDevicePort.h"

// Spool: the bytes are collected and handed over as a whole. Nobody answers, and nobody needs pauses.
enum class Medium { Serial, Usb, Network, Spool };

class Transport {
 public:
  virtual ~Transport() = default;
  virtual Medium GetMedium() const = 0;

  // Each waits no longer than that. Nothing: the line is broken.
  virtual std::optional<std::size_t> Write(std::string_view bytes, std::chrono::milliseconds wait) = 0;
  virtual std::optional<std::size_t> Read(std::span<char> into, std::chrono::milliseconds wait) = 0;
  virtual std::optional<bool> Drain(std::chrono::milliseconds) { return true; }  // whether all has left this machine
  virtual std::size_t TakeBack() { return 0; }  // drops the bytes that have not, and counts them

  // Ends a job after Drain: a line is closed, a queue gets its job, and a file its name. Without it, files and queues
  // get nothing, and a line drops what it has not sent.
  virtual WriteResult Finish() { return {}; }
};

// A problem with a port, as the user is told of it.
struct PortProblem {
  enum Reason {
    None,
    NotFound,
    Busy,
    NoPermission,
    Unwritable,
    NoSuchSpeed,
    Broken,
    Refused,
    NoAdapter,
    RadioOff,
    NoBrowser
  };

  Reason reason = None;
  CZR_String port{};   // empty: none was chosen, and none found
  CZR_String group{};  // NoPermission: whose members may use the node
  UsbId usb{};         // NoPermission: of a device that no group may use
  WriteResult file{};  // Unwritable
};

struct OpenedPort {
  std::unique_ptr<Transport> transport{};  // null: there is a problem
  CZR_String label{};
  PortProblem problem{};
  PortProblem::Reason ifLost = PortProblem::Broken;  // what it means when bytes do not arrive

  static OpenedPort Failed(PortProblem::Reason reason, const CZR_String& port) { return {.problem = {reason, port}}; }
};
