// Who speaks to which cutter.
#pragma once

#include "cutting/devices/VyrnDevice.h"

std::unique_ptr<CZR_VyrnDevice> ZR_CreateDevice(CZR_VyrnCutter& cutter);  // for its model; null: it cannot be driven
