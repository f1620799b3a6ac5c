#include "cutting/devices/Devices.h"

#include "cutting/devices/VyrnDeviceHpgl.h"

std::map<DeviceKind, DeviceMaker>& ZR_DeviceMakers() {
  using enum DeviceKind;
  static std::map<DeviceKind, DeviceMaker> makers{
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
  return makers;
}

std::unique_ptr<CZR_VyrnDevice> ZR_CreateDevice(CZR_VyrnCutter& cutter) {
  const auto maker = ZR_DeviceMakers().find(cutter.GetTraits().device);
  return maker == ZR_DeviceMakers().end() ? nullptr : maker->second(cutter);
}
