// KOV's vinyl cutters.
#include "cutting/models/brands/Brands.h"

namespace {

constexpr ModelTraits kKov = {
    .device = DeviceKind::Kov,
    .flags = ModelFlags(0x163E3D7B),
    .dialogGroups = DialogGroups(0x8007),
    .portKinds = PortKinds::Usb | PortKinds::Serial | PortKinds::Tcp | PortKinds::Printer,
    .overcutStyle = OvercutStyle::BothEnds,
    .markKind = MarkKind::ByCutter,
    .scansWithJob = true,
    .speed = {"%d cm/s", 3},
    .pressure = {"%d g", 5},
};

// The default speed is more than these have.
constexpr ModelTraits Slow(ModelTraits traits) {
  traits.cutSpeed = 10;
  return traits;
}
constexpr ModelTraits kSlowKov = Slow(kKov);

constexpr ModelTraits kDesk = [] {
  ModelTraits desk = kSlowKov;
  desk.device = DeviceKind::KovDesk;
  return desk;
}();

constexpr ModelTraits kTwoTools = [] {
  ModelTraits traits = kKov;
  traits.toolCount = 2;
  return traits;
}();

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
    {"Mendra V", &kKov, {1, 51}, {1, 120}},
    {"Mendra V LX", &kKov, {1, 51}, {1, 120}},
    {"Mendra VI", &kKov, {1, 51}, {1, 140}},
    {"Torvin III", &kKov, {1, 20}, {1, 80}},
    {"Torvin III DX", &kKov, {1, 20}, {1, 80}},
    {"Torvin IV", &kKov, {1, 24}, {1, 100}},
    {"Torvin IV LX", &kKov, {1, 24}, {1, 100}},
    {"Drey", &kKov, {1, 51}, {1, 120}},
    {"Quillet", &kSlowKov, {1, 13}, {1, 50}},
};
constexpr CutterModel kLisk[] = {{"Lisk", &kDesk, {1, 10}, {1, 50}, nullptr, 23}};
constexpr CutterModel kDreyII[] = {{"Drey II", &kKov, {1, 51}, {1, 120}, nullptr, 24}};
constexpr CutterModel kDreyIICr[] = {{"Drey II-CR", &kTwoTools, {1, 51}, {1, 120}, nullptr, 25}};
constexpr CutterModel kPanther[] = {{"Panther", &kKov, {1, 51}, {1, 120}, nullptr, 11}};

constexpr std::uint16_t kVendor = 0x0F0B;
constexpr auto kIds = [] {
  constexpr std::uint16_t kProducts[] = {
      0x8002, 0x8003, 0x8004, 0x0004, 0x8005, 0x8006, 0x8007, 0x0007, 0x8008, 0x8009, 0x0009, 0x800A, 0x0032,
      0x800B, 0x000B, 0x800C, 0x000C, 0x800D, 0x000D, 0x800E, 0x800F, 0x8010, 0x8011, 0x0011, 0x0031, 0x8012,
      0x8013, 0x0013, 0x8014, 0x0014, 0x8015, 0x0015, 0x801F, 0x001F, 0x8020, 0x0020, 0x801A, 0x001A, 0x801B,
      0x001B, 0x801C, 0x001C, 0x801D, 0x001D, 0x801E, 0x001E, 0x8021, 0x0021, 0x8022, 0x0022};
  std::array<UsbId, std::size(kProducts)> ids;
  for (std::size_t i = 0; i < ids.size(); ++i) ids[i] = {kVendor, kProducts[i]};
  return ids;
}();
constexpr UsbId kDreyIIIds[] = {{kVendor, 0x800E}}, kDreyIICrIds[] = {{kVendor, 0x8023}};

constexpr CutterBrand kBrands[] = {
    {"KOV", "kov", 35, Family::Kov, kModels, 2, kIds},
    {"KOV Lisk", "kovlisk", 37, Family::Kov, kLisk, 0, kIds},
    {"KOV DreyII", "kovdreyii", 38, Family::Kov, kDreyII, 0, kDreyIIIds},
    {"KOV DreyII-CR", "kovdreyiicr", 39, Family::Kov, kDreyIICr, 0, kDreyIICrIds},
    {"VinylExpress Panther", "vinylexpresspanther", 107, Family::Kov, kPanther, 0, kIds},
};

}  // namespace

std::span<const CutterBrand> ZR_KovBrands() { return kBrands; }
