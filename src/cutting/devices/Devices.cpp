#include "cutting/devices/Devices.h"

#include "cutting/devices/VyrnDeviceHpgl.h"
#include "cutting/devices/makers/Makers.h"

DeviceMaker& ZR_EngraverMaker() {
  static DeviceMaker maker = nullptr;
  return maker;
}

std::unique_ptr<CZR_VyrnDevice> ZR_CreateDevice(CZR_VyrnCutter& cutter) {
  switch (cutter.GetTraits().device) {
    case DeviceKind::None:
      return nullptr;
    case DeviceKind::Kov:
      return ZR_MakeKovDevice(cutter);
    case DeviceKind::KovDesk:
      return ZR_MakeKovDeskDevice(cutter);
    case DeviceKind::BlackCat:
      return ZR_MakeBlackCatDevice(cutter);
    case DeviceKind::Wessmar:
      return ZR_MakeWessmarDevice(cutter);
    case DeviceKind::AmCoZa:
      return ZR_MakeAmCoZaDevice(cutter);
    case DeviceKind::Brother:
      return ZR_MakeBrotherDevice(cutter);
    case DeviceKind::Eclips:
      return ZR_MakeEclipsDevice(cutter);
    case DeviceKind::Engraver:
      return ZR_EngraverMaker() ? ZR_EngraverMaker()(cutter) : nullptr;
    case DeviceKind::Graphtec:
      return ZR_MakeGraphtecDevice(cutter);
    case DeviceKind::KnkForce:
      return ZR_MakeKnkForceDevice(cutter);
    case DeviceKind::Madrel:
      return ZR_MakeMadrelDevice(cutter);
    case DeviceKind::MadrelPrinter:
      return ZR_MakeMadrelPrinterDevice(cutter);
    case DeviceKind::Pazzles:
      return ZR_MakePazzlesDevice(cutter);
    case DeviceKind::Roland:
      return ZR_MakeRolandDevice(cutter);
    case DeviceKind::Saga:
      return ZR_MakeSagaDevice(cutter);
    case DeviceKind::Silhouette:
      return ZR_MakeSilhouetteDevice(cutter);
    case DeviceKind::SilhouetteCameo:
      return ZR_MakeCameoDevice(cutter);
    case DeviceKind::SilhouettePortrait:
      return ZR_MakePortraitDevice(cutter);
    case DeviceKind::Trelwick:
      return ZR_MakeTrelwickDevice(cutter);
    default:
      return std::make_unique<CZR_VyrnDeviceHpgl>(cutter);
  }
}
