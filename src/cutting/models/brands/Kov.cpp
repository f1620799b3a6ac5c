// KOV's vinyl cutters.
#include "cutting/models/brands/Brands.h"
#include "cutting/models/brands/Traits.h"
#include "cutting/models/brands/UsbIds.h"

namespace {

constexpr ModelTraits kDesk = [] {
  ModelTraits desk = kSlowKov;
  desk.isSimplified = true;
  desk.feedsRoll = false;
  desk.device = DeviceKind::KovDesk;
  desk.markLayout = &MarkLayouts::kKovDesk;
  desk.portKinds |= PortKinds::AirPrint;
  return desk;
}();

constexpr ModelTraits kOneTool = With(kBarcodeKov, [](ModelTraits& its) { its.isSimplified = true; });
constexpr ModelTraits kTwoTools = With(kOneTool, [](ModelTraits& its) {
  its.toolCount = 2;
  its.secondHolderTakesPens = false;
});

// The 52-inch models share the settings of their 24-inch ones.
constexpr CutterModel kModels[] = {
    {.name = "HOLLIN24", .traits = &kSlowKov, .speeds = {1, 13}, .pressures = {1, 50}},
    {.name = "Ostrel", .traits = &kKov, .speeds = {1, 20}, .pressures = {1, 80}},
    {.name = "Calder 24", .traits = &kSlowKov, .speeds = {1, 13}, .pressures = {1, 50}},
    {.name = "Calder 24LX", .traits = &kSlowKov, .speeds = {1, 13}, .pressures = {1, 50}},
    {.name = "Calder 52", .traits = &kSlowKov, .speeds = {1, 13}, .pressures = {1, 50}, .fileName = "Calder 24"},
    {.name = "Calder 52LX", .traits = &kSlowKov, .speeds = {1, 13}, .pressures = {1, 50}, .fileName = "Calder 24LX"},
    {.name = "Calder II 24", .traits = &kSlowKov, .speeds = {1, 17}, .pressures = {1, 70}},
    {.name = "Calder II 24LX", .traits = &kSlowKov, .speeds = {1, 17}, .pressures = {1, 70}},
    {.name = "Calder II 52", .traits = &kSlowKov, .speeds = {1, 15}, .pressures = {1, 70}, .fileName = "Calder II 24"},
    {.name = "Calder II 52LX",
     .traits = &kSlowKov,
     .speeds = {1, 15},
     .pressures = {1, 70},
     .fileName = "Calder II 24LX"},
    {.name = "Calder PRO", .traits = &kKov, .speeds = {1, 20}, .pressures = {1, 80}},
    {.name = "Mendra II", .traits = &kKov, .speeds = {1, 51}, .pressures = {1, 120}},
    {.name = "Mendra III", .traits = &kKov, .speeds = {1, 51}, .pressures = {1, 120}},
    {.name = "Mendra IV", .traits = &kKov, .speeds = {1, 51}, .pressures = {1, 120}},
    {.name = "Mendra V", .traits = &kBarcodeKov, .speeds = {1, 51}, .pressures = {1, 120}},
    {.name = "Mendra V LX", .traits = &kBarcodeKov, .speeds = {1, 51}, .pressures = {1, 120}},
    {.name = "Mendra VI", .traits = &kBarcodeKov, .speeds = {1, 51}, .pressures = {1, 140}},
    {.name = "Torvin III", .traits = &kKov, .speeds = {1, 20}, .pressures = {1, 80}},
    {.name = "Torvin III DX", .traits = &kKov, .speeds = {1, 20}, .pressures = {1, 80}},
    {.name = "Torvin IV", .traits = &kKov, .speeds = {1, 24}, .pressures = {1, 100}},
    {.name = "Torvin IV LX", .traits = &kKov, .speeds = {1, 24}, .pressures = {1, 100}},
    {.name = "Drey", .traits = &kKov, .speeds = {1, 51}, .pressures = {1, 120}},
    {.name = "Quillet", .traits = &kSlowKov, .speeds = {1, 13}, .pressures = {1, 50}},
};
constexpr CutterModel kLisk[] = {{.name = "Lisk", .traits = &kDesk, .speeds = {1, 10}, .pressures = {1, 50}}};
constexpr CutterModel kDreyII[] = {{.name = "Drey II", .traits = &kOneTool, .speeds = {1, 51}, .pressures = {1, 120}}};
constexpr CutterModel kDreyIICr[] = {
    {.name = "Drey II-CR", .traits = &kTwoTools, .speeds = {1, 51}, .pressures = {1, 120}}};
constexpr CutterModel kPanther[] = {{.name = "Panther", .traits = &kKov, .speeds = {1, 51}, .pressures = {1, 120}}};

constexpr std::uint16_t kVendor = UsbIds::kKovVendor;
constexpr auto& kIds = UsbIds::kKov;
constexpr UsbId kDreyIIIds[] = {{kVendor, 0x800E}}, kDreyIICrIds[] = {{kVendor, 0x8023}};

constexpr CutterBrand kBrands[] = {
    {.company = "KOV",
     .shortName = "kov",
     .ids = {35, 36},
     .models = kModels,
     .mat = {MatLook::GreyWithoutArrow},
     .housing = Housing::Kov,
     .firstModel = 2,
     .usbIds = kIds},
    {.company = "KOV Lisk",
     .shortName = "kovlisk",
     .ids = {37, 36},
     .models = kLisk,
     .mat = {MatLook::SkyBlue, "KOV Desk"},
     .housing = Housing::KovDesk,
     .usbIds = kIds},
    {.company = "KOV DreyII",
     .shortName = "kovdreyii",
     .ids = {38, 36},
     .models = kDreyII,
     .housing = Housing::Kov,
     .usbIds = kDreyIIIds},
    {.company = "KOV DreyII-CR",
     .shortName = "kovdreyiicr",
     .ids = {39, 36},
     .models = kDreyIICr,
     .housing = Housing::Kov,
     .usbIds = kDreyIICrIds},
    {.company = "VinylExpress Panther",
     .shortName = "vinylexpresspanther",
     .ids = {107, 36},
     .models = kPanther,
     .housing = Housing::Kov,
     .usbIds = kIds},
};

}  // namespace

std::span<const CutterBrand> ZR_KovBrands() { return kBrands; }
