// A USB device itself, through libusb.
#pragma once

#include "cutting/transports/Transport.h"

// The one with that id in that socket ("1-2.3"). The kernel's printer driver lets go of it meanwhile.
OpenedPort ZR_OpenUsbDevice(UsbId id, std::string_view socket, const CZR_String& label);
