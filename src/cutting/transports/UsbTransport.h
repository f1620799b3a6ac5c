// A USB device itself, through libusb.
#pragma once

#include "cutting/transports/Transport.h"

// The first one with that id. The kernel's printer driver lets go of it meanwhile.
OpenedPort ZR_OpenUsbDevice(UsbId id, const CZR_String& label);
