// Where a cutter is connected, and how a line to it is set up.
#pragma once

#include <cstdint>

#include "core/Flags.h"
#include "core/text/String.h"

enum class PortKind : int {  // their numbers are in files
  Usb,
  Serial,
  Bluetooth,
  Parallel,
  Printer,
  LocalNetwork,  // cutters that tell of themselves on the network: none is found yet
  AirPrint,      // printers that do so
  Tcp,           // an address, as a cutter has it on the Wi-Fi
  BluetoothLE,
  File,
  LocalServer,  // as Tcp, to a program of Saga's on this computer, which finds the marks
  UsbReal,      // only the devices themselves, without serial and printer nodes
};
inline constexpr std::size_t kPortKindCount = 12;

// A set of them: each has the bit of its number.
enum class PortKinds : unsigned {
  None = 0,
  Usb = 0x1,
  Serial = 0x2,
  Bluetooth = 0x4,
  Parallel = 0x8,
  Printer = 0x10,
  LocalNetwork = 0x20,
  AirPrint = 0x40,
  Tcp = 0x80,
  BluetoothLE = 0x100,
  File = 0x200,
  LocalServer = 0x400,
  UsbReal = 0x800,
};
constexpr bool ZR_HasPortKind(PortKinds kinds, PortKind kind) { return unsigned(kinds) >> unsigned(kind) & 1; }

struct UsbId {
  std::uint16_t vendor = 0, product = 0;
  friend constexpr bool operator==(UsbId, UsbId) = default;
};

struct CZR_VyrnDevicePort {
  PortKind kind = PortKind::Usb;
  // A node, a file, "host" or "host:port", or "usb:0f0b:8002" for a device without a node. Printers have only a name.
  CZR_String path{};
  CZR_String name{};  // the device's own name
  long number = 0;    // of the TCP port; 0: that of the line's settings. Other kinds do not need it

  bool IsChosen() const { return !path.empty() || !name.empty(); }
  bool IsSame(const CZR_VyrnDevicePort& other) const;  // by the path; without one, by the name
  CZR_String GetLabel() const;
};

struct LineSettings {
  enum Parity : long { NoParity, Odd, Even };
  enum StopBits : long { One, OneAndAHalf, Two };
  enum Flow : long { NoFlow = 0, RtsCts = 0x1 | 0x8, DtrDsr = 0x2 | 0x10, XonXoff = 0x4 };  // either bit counts

  long baud = 9600;
  long parity = NoParity, stopBits = One, dataBits = 8;
  long flow = XonXoff, xon = 0x11, xoff = 0x13;
  long tcpPort = 9100;
};
