// How a port of each kind is opened. Which one the user means is told by Ports.h.
#pragma once

#include "cutting/transports/Ports.h"

OpenedPort ZR_OpenSerial(const CZR_String& path, const LineSettings& line);  // also behind a USB bridge
OpenedPort ZR_OpenPrinterNode(const CZR_String& path);
// Through libusb: the device with that id in that socket ("1-2.3"). The kernel's printer driver lets go of it
// meanwhile.
OpenedPort ZR_OpenUsbDevice(UsbId id, std::string_view socket, const CZR_String& label);

// "host", "host:port" or "[v6]:port"; the number counts where the address has none. Cancel ends the attempt.
OpenedPort ZR_OpenTcp(std::string_view address, long port, const CZR_VyrnProgress& progress);
// Cutters that announce themselves on the local network as printers. They are known by their names, since their
// addresses change; no name: the first one.
FoundPorts ZR_FindNetworkPrinters(const CZR_VyrnProgress& progress);
OpenedPort ZR_OpenNetworkPrinter(const CZR_String& name, const CZR_VyrnProgress& progress);

// Bluetooth is for workers: the radio answers through the main thread, which must not wait meanwhile. A scan takes
// eight seconds, or until the wanted device is there. Those without a name are left out.
FoundPorts ZR_ScanBluetooth(PortKind kind, const CZR_VyrnProgress& progress,
                            const CZR_VyrnDevicePort* wanted = nullptr);
OpenedPort ZR_OpenBluetooth(const CZR_VyrnDevicePort& port, const CZR_VyrnProgress& progress);

OpenedPort ZR_OpenQueue(const CZR_String& name);  // it gets a job whole, or nothing
std::vector<CZR_String> ZR_ListQueues();
