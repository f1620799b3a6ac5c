#include "cutting/devices/Devices.h"

#include "cutting/devices/VyrnDeviceHpgl.h"
#include "cutting/devices/makers/Makers.h"

std::unique_ptr<CZR_VyrnDevice> ZR_CreateDevice(CZR_VyrnCutter& cutter) {
  switch (cutter.GetTraits().device) {
    case DeviceKind::None:
      return nullptr;
    case DeviceKind::Kov:
    case DeviceKind::KovDesk:
      return ZR_MakeKovDevice(cutter);
    case DeviceKind::BlackCat:
      return ZR_MakeBlackCatDevice(cutter);
    case DeviceKind::Wessmar:
      return ZR_MakeWessmarDevice(cutter);
    case DeviceKind::Brother:
      return ZR_MakeBrotherDevice(cutter);
    default:
      return std::make_unique<CZR_VyrnDeviceHpgl>(cutter);
  }
}
