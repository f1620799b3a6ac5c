// Devices that are more than a row of Dialects.
#pragma once

#include "cutting/devices/Devices.h"

template <class Device>
std::unique_ptr<CZR_VyrnDevice> ZR_MakeDevice(CZR_VyrnCutter& cutter) {
  return std::make_unique<Device>(cutter);
}

extern const DeviceMaker ZR_MakeBrotherDevice, ZR_MakeEclipsDevice, ZR_MakeGraphtecDevice, ZR_MakeKnkForceDevice,
    ZR_MakeKovDevice, ZR_MakeMadrelDevice, ZR_MakeMadrelPrinterDevice, ZR_MakePazzlesDevice, ZR_MakeRolandDevice,
    ZR_MakeSagaDevice, ZR_MakeSilhouetteDevice, ZR_MakeCameoDevice, ZR_MakePortraitDevice, ZR_MakeTrelwickDevice,
    ZR_MakeWessmarDevice;
