// Cutters that announce themselves on the local network as printers. They are known by their names, since their
// addresses change.
#pragma once

#include "cutting/transports/Ports.h"

FoundPorts ZR_FindNetworkPrinters(const CZR_VyrnProgress& progress);
OpenedPort ZR_OpenNetworkPrinter(const CZR_String& name, const CZR_VyrnProgress& progress);  // no name: the first one
