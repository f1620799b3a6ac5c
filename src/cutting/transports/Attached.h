// What is plugged into this machine, as the kernel tells it.
#pragma once

#include <vector>

#include "core/files/Path.h"
#include "cutting/transports/VyrnDevicePort.h"

struct Attached {
  enum Kind { SerialNode, UsbDevice, PrinterNode };  // a cutter that shows as several of them is tried in this order

  Kind kind = SerialNode;
  // For a port that is chosen. A node may have another number in its path when it is plugged in again. Where several
  // devices have the same maker's name, the serial number or the socket is in the name, too.
  CZR_String path{}, name{};

  // Every device on the USB has these, also one that is no port.
  UsbId id{};
  CZR_String model{}, serial{};     // maker and product; many have no number, or all the same
  CZR_String socket{}, endpoint{};  // "1-2.3", "1-2.3:1.0"

  bool IsUsb() const { return id != UsbId{}; }
  std::vector<CZR_String> ListNames() const;  // names that a saved port may have, the plainest first
};

std::vector<Attached> ZR_ListAttached();  // by kind, then by path
CZR_Path& ZR_SystemRoot();                // where "sys" and "dev" lie; tests have their own
