// Devices that are more than a row of Dialects.
#pragma once

#include "cutting/devices/VyrnDevice.h"

std::unique_ptr<CZR_VyrnDevice> ZR_MakeKovDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakeKovDeskDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakeBlackCatDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakeWessmarDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakeAmCoZaDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakeBrotherDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakeEclipsDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakeGraphtecDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakeKnkForceDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakeMadrelDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakeMadrelPrinterDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakePazzlesDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakeRolandDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakeSagaDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakeSilhouetteDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakeCameoDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakePortraitDevice(CZR_VyrnCutter& cutter);
std::unique_ptr<CZR_VyrnDevice> ZR_MakeTrelwickDevice(CZR_VyrnCutter& cutter);
