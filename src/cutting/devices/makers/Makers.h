// Devices of the HPGL family that are more than a row of Dialects.
#pragma once

#include "cutting/devices/VyrnDevice.h"

std::unique_ptr<CZR_VyrnDevice> ZR_MakeKovDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakeBlackCatDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakeWessmarDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakeBrotherDevice(CZR_VyrnCutter& cutter);
