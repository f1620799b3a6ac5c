// KOV's vinyl cutters.
#include "cutting/models/brands/Brands.h"
#include "cutting/models/brands/Traits.h"
#include "cutting/models/brands/UsbIds.h"

namespace {

constexpr ModelTraits kDesk = [] {
  ModelTraits desk = kSlowKov;
  desk.isSimplified = true;
  desk.device = DeviceKind::KovDesk;
  desk.markLayout = MarkLayoutId::KovDesk;
  desk.portKinds |= PortKinds::AirPrint;
  return desk;
}();

constexpr ModelTraits kOneTool = With(kBarcodeKov, [](ModelTraits& its) { its.isSimplified = true; });
constexpr ModelTraits kTwoTools = With(kOneTool, [](ModelTraits& its) {
  its.toolCount = 2;
  its.secondHolderTakesPens = false;
});

// The 52-inch models share the settings of their 24-inch ones.
constexpr CutterModel kModels[] = {{"HOLLIN24", &kSlowKov, {1, 13}, {1, 50}},
                                   {"Ostrel", &kKov, {1, 20}, {1, 80}},
                                   {"Calder 24", &kSlowKov, {1, 13}, {1, 50}},
                                   {"Calder 24LX", &kSlowKov, {1, 13}, {1, 50}},
                                   {"Calder 52", &kSlowKov, {1, 13}, {1, 50}, "Calder 24"},
                                   {"Calder 52LX", &kSlowKov, {1, 13}, {1, 50}, "Calder 24LX"},
                                   {"Calder II 24", &kSlowKov, {1, 17}, {1, 70}},
                                   {"Calder II 24LX", &kSlowKov, {1, 17}, {1, 70}},
                                   {"Calder II 52", &kSlowKov, {1, 15}, {1, 70}, "Calder II 24"},
                                   {"Calder II 52LX", &kSlowKov, {1, 15}, {1, 70}, "Calder II 24LX"},
                                   {"Calder PRO", &kKov, {1, 20}, {1, 80}},
                                   {"Mendra II", &kKov, {1, 51}, {1, 120}},
                                   {"Mendra III", &kKov, {1, 51}, {1, 120}},
                                   {"Mendra IV", &kKov, {1, 51}, {1, 120}},
                                   {"Mendra V", &kBarcodeKov, {1, 51}, {1, 120}},
                                   {"Mendra V LX", &kBarcodeKov, {1, 51}, {1, 120}},
                                   {"Mendra VI", &kBarcodeKov, {1, 51}, {1, 140}},
                                   {"Torvin III", &kKov, {1, 20}, {1, 80}},
                                   {"Torvin III DX", &kKov, {1, 20}, {1, 80}},
                                   {"Torvin IV", &kKov, {1, 24}, {1, 100}},
                                   {"Torvin IV LX", &kKov, {1, 24}, {1, 100}},
                                   {"Drey", &kKov, {1, 51}, {1, 120}},
                                   {"Quillet", &kSlowKov, {1, 13}, {1, 50}}};
constexpr CutterModel kLisk[] = {{"Lisk", &kDesk, {1, 10}, {1, 50}}};
constexpr CutterModel kDreyII[] = {{"Drey II", &kOneTool, {1, 51}, {1, 120}}};
constexpr CutterModel kDreyIICr[] = {{"Drey II-CR", &kTwoTools, {1, 51}, {1, 120}}};
constexpr CutterModel kPanther[] = {{"Panther", &kKov, {1, 51}, {1, 120}}};

constexpr std::uint16_t kVendor = UsbIds::kKovVendor;
constexpr auto& kIds = UsbIds::kKov;
constexpr UsbId kDreyIIIds[] = {{kVendor, 0x800E}}, kDreyIICrIds[] = {{kVendor, 0x8023}};

constexpr CutterBrand kBrands[] = {
    {.company = "KOV",
     .shortName = "kov",
     .id = 35,
     .family = 36,
     .models = kModels,
     .housing = Housing::Kov,
     .firstModel = 2,
     .usbIds = kIds},
    {.company = "KOV Lisk",
     .shortName = "kovlisk",
     .id = 37,
     .family = 36,
     .models = kLisk,
     .housing = Housing::KovDesk,
     .usbIds = kIds},
    {.company = "KOV DreyII",
     .shortName = "kovdreyii",
     .id = 38,
     .family = 36,
     .models = kDreyII,
     .housing = Housing::Kov,
     .usbIds = kDreyIIIds},
    {.company = "KOV DreyII-CR",
     .shortName = "kovdreyiicr",
     .id = 39,
     .family = 36,
     .models = kDreyIICr,
     .housing = Housing::Kov,
     .usbIds = kDreyIICrIds},
    {.company = "VinylExpress Panther",
     .shortName = "vinylexpresspanther",
     .id = 107,
     .family = 36,
     .models = kPanther,
     .housing = Housing::Kov,
     .usbIds = kIds},
};

}  // namespace

std::span<const CutterBrand> ZR_KovBrands() { return kBrands; }
