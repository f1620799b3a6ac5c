// Serial lines, those behind USB bridges too.
#pragma once

#include "cutting/transports/Transport.h"

OpenedPort ZR_OpenSerial(const CZR_String& path, const LineSettings& line);
