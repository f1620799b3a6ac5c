// KOV's vinyl cutters.
#include "cutting/models/brands/Brands.h"
#include "cutting/models/brands/Traits.h"
#include "cutting/models/brands/UsbIds.h"

namespace {

// Builds, at compile time, the tables that describe these cutters. Trait sets are made first, each
// a changed copy of a shared or earlier one; model rows then point to a set, and brand rows refer
// to an array of models and to USB ids. ZR_KovBrands hands out the finished brand table. The rows
// hold pointers and spans rather than copies, so the sets and arrays must stay constants at
// namespace scope, defined before the rows that use them.
constexpr ModelTraits kDesk = With(kSlowKov, [](ModelTraits& traits) {
  traits.isSimplified = true;
  traits.feedsRoll = false;
  traits.device = DeviceKind::KovDesk;
  traits.markLayout = &MarkLayouts::kKovDesk;
  traits.portKinds |= PortKinds::AirPrint;
});

constexpr ModelTraits kOneTool = With(kBarcodeKov, [](ModelTraits& traits) { traits.isSimplified = true; });
// Starts from kOneTool, not kBarcodeKov, so it keeps isSimplified and whatever is later added
// there.
constexpr ModelTraits kTwoTools = With(kOneTool, [](ModelTraits& traits) {
  traits.toolCount = 2;
  traits.secondHolderTakesPens = false;
});

// Keeps the address of the traits, so pass a named constant. Both sliders begin at 1. A fileName
// lets a model borrow another's name without its limits: "Calder II 52" names "Calder II 24" but
// stops at speed 15, not 17.
constexpr CutterModel Kov(const char* name, const ModelTraits& traits, long fastest, long strongest,
                          const char* fileName = nullptr) {
  return {.name = name, .traits = &traits, .speeds = {1, fastest}, .pressures = {1, strongest}, .fileName = fileName};
}
// The 52-inch models share the settings of their 24-inch ones.
constexpr CutterModel kModels[] = {
    Kov("HOLLIN24", kSlowKov, 13, 50),
    Kov("Ostrel", kKov, 20, 80),
    Kov("Calder 24", kSlowKov, 13, 50),
    Kov("Calder 24LX", kSlowKov, 13, 50),
    Kov("Calder 52", kSlowKov, 13, 50, "Calder 24"),
    Kov("Calder 52LX", kSlowKov, 13, 50, "Calder 24LX"),
    Kov("Calder II 24", kSlowKov, 17, 70),
    Kov("Calder II 24LX", kSlowKov, 17, 70),
    Kov("Calder II 52", kSlowKov, 15, 70, "Calder II 24"),
    Kov("Calder II 52LX", kSlowKov, 15, 70, "Calder II 24LX"),
    Kov("Calder PRO", kKov, 20, 80),
    Kov("Mendra II", kKov, 51, 120),
    Kov("Mendra III", kKov, 51, 120),
    Kov("Mendra IV", kKov, 51, 120),
    Kov("Mendra V", kBarcodeKov, 51, 120),
    Kov("Mendra V LX", kBarcodeKov, 51, 120),
    Kov("Mendra VI", kBarcodeKov, 51, 140),
    Kov("Torvin III", kKov, 20, 80),
    Kov("Torvin III DX", kKov, 20, 80),
    Kov("Torvin IV", kKov, 24, 100),
    Kov("Torvin IV LX", kKov, 24, 100),
    Kov("Drey", kKov, 51, 120),
    Kov("Quillet", kSlowKov, 13, 50),
};
constexpr CutterModel kLisk[] = {Kov("Lisk", kDesk, 10, 50)};
constexpr CutterModel kDreyII[] = {Kov("Drey II", kOneTool, 51, 120)};
constexpr CutterModel kDreyIICr[] = {Kov("Drey II-CR", kTwoTools, 51, 120)};
constexpr CutterModel kPanther[] = {Kov("Panther", kKov, 51, 120)};

// The same vendor with two product ids, which is what tells the Drey II from the Drey II-CR.
constexpr UsbId kDreyIIIds[] = {{UsbIds::kKovVendor, 0x800E}}, kDreyIICrIds[] = {{UsbIds::kKovVendor, 0x8023}};

// Changes its own copy of the brand and returns that; the ids themselves are not copied, so they
// must outlive it.
constexpr CutterBrand With(CutterBrand brand, std::span<const UsbId> usbIds) {
  brand.usbIds = usbIds;
  return brand;
}
constexpr CutterBrand kBrands[] = {
    {.company = "KOV",
     .shortName = "kov",
     .ids = {35, 36},
     .models = kModels,
     .mat = {MatLook::GreyWithoutArrow},
     .housing = Housing::Kov,
     .firstModel = 2,
     .usbIds = UsbIds::kKov},
    With(Brand("KOV Lisk", "kovlisk", {37, 36}, kLisk, {MatLook::SkyBlue, "KOV Desk"}, Housing::KovDesk), UsbIds::kKov),
    With(Brand("KOV DreyII", "kovdreyii", {38, 36}, kDreyII, {MatLook::Grey}, Housing::Kov), kDreyIIIds),
    With(Brand("KOV DreyII-CR", "kovdreyiicr", {39, 36}, kDreyIICr, {MatLook::Grey}, Housing::Kov), kDreyIICrIds),
    With(Brand("VinylExpress Panther", "vinylexpresspanther", {107, 36}, kPanther, {MatLook::Grey}, Housing::Kov),
         UsbIds::kKov),
};

}  // namespace

std::span<const CutterBrand> ZR_KovBrands() { return kBrands; }
