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
constexpr CutterModel kModels[] = {
    {"HOLLIN24", &kSlowKov, {1, 13}, {1, 50}},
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
    {"Quillet", &kSlowKov, {1, 13}, {1, 50}},
};
constexpr CutterModel kLisk[] = {{"Lisk", &kDesk, {1, 10}, {1, 50}}};
constexpr CutterModel kDreyII[] = {{"Drey II", &kOneTool, {1, 51}, {1, 120}}};
constexpr CutterModel kDreyIICr[] = {{"Drey II-CR", &kTwoTools, {1, 51}, {1, 120}}};
constexpr CutterModel kPanther[] = {{"Panther", &kKov, {1, 51}, {1, 120}}};

constexpr std::uint16_t kVendor = UsbIds::kKovVendor;
constexpr auto& kIds = UsbIds::kKov;
constexpr UsbId kDreyIIIds[] = {{kVendor, 0x800E}}, kDreyIICrIds[] = {{kVendor, 0x8023}};

constexpr CutterBrand kBrands[] = {
    {"KOV", "kov", 35, 36, kModels, Housing::Kov, 2, kIds},
    {"KOV Lisk", "kovlisk", 37, 36, kLisk, Housing::KovDesk, 0, kIds},
    {"KOV DreyII", "kovdreyii", 38, 36, kDreyII, Housing::Kov, 0, kDreyIIIds},
    {"KOV DreyII-CR", "kovdreyiicr", 39, 36, kDreyIICr, Housing::Kov, 0, kDreyIICrIds},
    {"VinylExpress Panther", "vinylexpresspanther", 107, 36, kPanther, Housing::Kov, 0, kIds},
};

}  // namespace

std::span<const CutterBrand> ZR_KovBrands() { return kBrands; }
