// KOV's vinyl cutters.
#include "cutting/models/brands/Brands.h"
#include "cutting/models/brands/Traits.h"
#include "cutting/models/brands/UsbIds.h"

namespace {

constexpr ModelTraits kDesk = With(kSlowKov, [](ModelTraits& its) {
  its.isSimplified = true;
  its.feedsRoll = false;
  its.device = DeviceKind::KovDesk;
  its.markLayout = &MarkLayouts::kKovDesk;
  its.portKinds |= PortKinds::AirPrint;
});

constexpr ModelTraits kOneTool = With(kBarcodeKov, [](ModelTraits& its) { its.isSimplified = true; });
constexpr ModelTraits kTwoTools = With(kOneTool, [](ModelTraits& its) {
  its.toolCount = 2;
  its.secondHolderTakesPens = false;
});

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
