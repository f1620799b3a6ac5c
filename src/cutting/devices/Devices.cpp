#include "cutting/devices/Devices.h"

#include <map>

#include "cutting/devices/VyrnDeviceHpgl.h"
#include "cutting/devices/makers/Makers.h"

DeviceMaker& ZR_EngraverMaker() {
  static DeviceMaker maker = nullptr;
  return maker;
}

std::unique_ptr<CZR_VyrnDevice> ZR_CreateDevice(CZR_VyrnCutter& cutter) {
  using enum DeviceKind;
  static const std::map<DeviceKind, DeviceMaker> makers{
      {Plotter, ZR_MakeDevice<CZR_VyrnDeviceHpgl>},
      {PlainHpgl, ZR_MakeDevice<CZR_VyrnDeviceHpgl>},
      {AmCoZa, ZR_MakeWessmarDevice},
      {Brother, ZR_MakeBrotherDevice},
      {Eclips, ZR_MakeEclipsDevice},
      {Graphtec, ZR_MakeGraphtecDevice},
      {KnkForce, ZR_MakeKnkForceDevice},
      {Kov, ZR_MakeKovDevice},
      {KovDesk, ZR_MakeKovDevice},
      {Madrel, ZR_MakeMadrelDevice},
      {MadrelPrinter, ZR_MakeMadrelPrinterDevice},
      {Pazzles, ZR_MakePazzlesDevice},
      {Roland, ZR_MakeRolandDevice},
      {Saga, ZR_MakeSagaDevice},
      {Silhouette, ZR_MakeSilhouetteDevice},
      {SilhouetteCameo, ZR_MakeCameoDevice},
      {SilhouettePortrait, ZR_MakePortraitDevice},
      {Trelwick, ZR_MakeTrelwickDevice},
      {Wessmar, ZR_MakeWessmarDevice},
  };
  const DeviceKind kind = cutter.GetTraits().device;
  const auto own = makers.find(kind);
  const DeviceMaker maker = kind == Engraver ? ZR_EngraverMaker() : own == makers.end() ? nullptr : own->second;
  return maker ? maker(cutter) : nullptr;
}
