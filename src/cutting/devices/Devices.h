// Who speaks to which cutter.
#pragma once

#include <map>

#include "cutting/devices/VyrnDevice.h"

std::unique_ptr<CZR_VyrnDevice> ZR_CreateDevice(CZR_VyrnCutter& cutter);  // for its model; null: it cannot be driven

using DeviceMaker = std::unique_ptr<CZR_VyrnDevice> (*)(CZR_VyrnCutter& cutter);
std::map<DeviceKind, DeviceMaker>& ZR_DeviceMakers();  // the lasers' lies in a higher folder, which puts it in

template <class Device>
std::unique_ptr<CZR_VyrnDevice> ZR_MakeDevice(CZR_VyrnCutter& cutter) {
  return std::make_unique<Device>(cutter);
}

// Of devices that are more than a row of Dialects.
extern const DeviceMaker ZR_MakeBrotherDevice, ZR_MakeEclipsDevice, ZR_MakeGraphtecDevice, ZR_MakeKnkForceDevice,
    ZR_MakeKovDevice, ZR_MakeMadrelDevice, ZR_MakeMadrelPrinterDevice, ZR_MakePazzlesDevice, ZR_MakeRolandDevice,
    ZR_MakeSagaDevice, ZR_MakeSilhouetteDevice, ZR_MakeCameoDevice, ZR_MakePortraitDevice, ZR_MakeTrelwickDevice,
    ZR_MakeWessmarDevice;
