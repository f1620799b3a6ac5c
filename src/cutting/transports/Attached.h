// What is plugged into this machine, as the kernel tells it.
#pragma once

#include <vector>

#include "core/files/Path.h"
#include "cutting/transports/VyrnDevicePort.h"

struct Attached {
  enum Kind { SerialNode, UsbDevice, PrinterNode };  // a cutter that shows as several of them is tried in this order

  Kind kind = SerialNode;
  CZR_String path{};  // a port's: nodes are numbered as they are found, and may have another number next time
  CZR_String name{};  // a port's: with the serial number or the socket, where the maker's name could mean another

  // Every device on the USB has these, also one that is no port.
  UsbId id{};
  CZR_String model{}, serial{};     // maker and product; many have no number, or all the same
  CZR_String socket{}, endpoint{};  // "1-2.3", "1-2.3:1.0"

  bool IsUsb() const { return id != UsbId{}; }
  std::vector<CZR_String> ListNames() const;  // names that a saved port may have, the plainest first
};

std::vector<Attached> ZR_ListAttached();  // by kind, then by path
CZR_Path& ZR_SystemRoot();                // where "sys" and "dev" lie; tests have their own
