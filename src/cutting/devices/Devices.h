// Who speaks to which cutter.
#pragma once

#include "cutting/devices/VyrnDevice.h"

std::unique_ptr<CZR_VyrnDevice> ZR_CreateDevice(CZR_VyrnCutter& cutter);  // for its model; null: it cannot be driven

// The lasers' device lies in a higher folder, and is put in at the start.
using DeviceMaker = std::unique_ptr<CZR_VyrnDevice> (*)(CZR_VyrnCutter& cutter);
DeviceMaker& ZR_EngraverMaker();
