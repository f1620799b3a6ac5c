// What is plugged into this machine, as the kernel tells it.
#pragma once

#include <vector>

#include "core/files/Path.h"
#include "cutting/transports/VyrnDevicePort.h"

struct Attached {
  enum Kind { SerialNode, UsbDevice, PrinterNode };  // a cutter that shows as several is tried in this order

  Kind kind = SerialNode;
  CZR_String path{}, name{};  // as in a port
  UsbId id{};                 // of what is on the USB
  bool IsUsb() const { return id != UsbId{}; }
};

std::vector<Attached> ZR_ListAttached();  // by kind, then by path
CZR_Path& ZR_SystemRoot();                // where "sys" and "dev" lie; tests have their own
