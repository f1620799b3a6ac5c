// Cutters over Bluetooth, for workers: the radio answers through the main thread, which must not wait meanwhile.
#pragma once

#include "cutting/transports/Ports.h"

// For eight seconds, or until the wanted one is there. Devices without a name are left out.
FoundPorts ZR_ScanBluetooth(PortKind kind, const CZR_VyrnProgress& progress,
                            const CZR_VyrnDevicePort* wanted = nullptr);
OpenedPort ZR_OpenBluetooth(const CZR_VyrnDevicePort& port, const CZR_VyrnProgress& progress);
