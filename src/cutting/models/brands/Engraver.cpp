// KOV's laser engravers.
#include "cutting/models/EngraverModel.h"
#include "cutting/models/brands/Brands.h"
#include "cutting/models/brands/Traits.h"
#include "cutting/models/brands/UsbIds.h"

namespace {

using enum LaserFeatures;

constexpr LaserFeatures kHybrid = FrequencySet | Hybrid, kPaskel = FrequencySet | PulseModes;

constexpr EngraverModel kEngravers[] = {
    {"HaldenII", {458, 305}, SmallRotary | NoShift | NoStartShift},
    {"Brannock III", {635, 458}, NoShift},
    {"Wendel Hybrid", {960, 610}, NoShift | ExtraModes},
    {"Sternam 400 CO2", {1016, 610}},
    {"Sternam 400 30JML", {1016, 610}, Fiber},
    {"Sternam 400 60JML", {1016, 610}, Fiber, 60},
    {"Sternam 400 CO2/30JML", {1016, 610}, SelectableSource},
    {"Sternam 400 CO2/60JML", {1016, 610}, SelectableSource, 60},
    {"Sternam 400SE CO2", {1016, 610}},
    {"Sternam 400SE 30JML", {1016, 610}, Fiber},
    {"Sternam 400SE 60JML", {1016, 610}, Fiber, 60},
    {"Sternam 400SE CO2/30JML", {1016, 610}, SelectableSource},
    {"Sternam 400SE CO2/60JML", {1016, 610}, SelectableSource, 60},
    {"Tressel CO2", {916, 610}},
    {"Tressel JFL", {1016, 610}, ShowsSource | FinestResolution | NoWave, 30, 400},
    {"Tressel RMZ", {1016, 610}, ShowsSource | FinestResolution, 30, 500, 1},
    {"Varden", {640, 460}},
    {"Varden GE", {812, 460}, NoFocusOffset | NoOptionD},
    {"Varden GLS", {860, 610}},
    {"Varden GLS Hybrid", {860, 610}, kHybrid | ShowsSource | NarrowRotary, 30, 500, 1},
    {"Varden GLS Hybrid Pro CO2", {860, 610}, kHybrid | ShowsSource | NarrowRotary, 30, 500, 1},
    {"Varden GLS Hybrid Pro 30JML", {860, 610}, kHybrid | Fiber},
    {"Varden GLS Hybrid Pro 60JML", {860, 610}, kHybrid | Fiber, 60},
    {"Varden GLS Hybrid Pro CO2/30JML", {860, 610}, kHybrid | SelectableSource},
    {"Varden GLS Hybrid Pro CO2/60JML", {860, 610}, kHybrid | SelectableSource, 60},
    {"Varden LS", {640, 460}},
    {"Varden LS Pro CO2", {916, 610}},
    {"Varden LS Pro 30JML", {916, 610}, Fiber},
    {"Varden LS Pro 60JML", {916, 610}, Fiber, 60},
    {"PaskelLS 40HHS", {640, 460}, kPaskel, 30, 1000, 63},
    {"PaskelLS JFL", {640, 460}},
    {"PaskelLS RMZ", {640, 460}, kPaskel, 30, 500, 1},
    {"PaskelLS 20SHS", {640, 460}, kPaskel, 30, 1000, 63},
    {"Corvey", {1300, 905}, NoShift | NoFocusOffset | NoOptionD | NoRotary},
    {"Ellory II", {300, 210}, NoShift | NoOptionD | NoRotary | EvenResolutions},
    {"IdrinA", {635, 458}, NoShift},
    {"IdrinB", {966, 610}, NoShift},
    {"IdrinC III", {1300, 915}, NoShift | NoFocusOffset | NarrowRotary},
};

constexpr MaterialRow kMaterials[] = {{"Cardstock (120lb.)", 3, 14},
                                      {"Cardstock (250lb.)", 3, 31},
                                      {"Cardstock (350lb.)", 3, 45},
                                      {.name = "Copy Paper", .speed = 5, .pressure = 14, .isDefault = true},
                                      {"Flocked heat transfer", 5, 24},
                                      {"Heat transfer", 5, 21},
                                      {"Sign Vinyl", 8, 15},
                                      {"Soft magnet (0.2mm)", 3, 38},
                                      {"Printable tatoo paper (0.22mm)", 5, 27}};
constexpr BladeRow kBlades[] = {{"Regular Blade", 2, 0, BladeValues::OffsetIndex},
                                {"Advanced Blade", 5, 0, BladeValues::OffsetIndex},
                                {"Pen", 0, 0, BladeValues::OffsetIndex, ToolKind::Draw}};

constexpr ModelFlags kControls = [] {
  using enum ModelFlags;
  return (kUsualControls & ~(BladeOffsetBox | OvercutBox)) | BladeOffsetList | OvercutList | QualityList |
         AfterCutList | PrintAndCut | SaveButton;
}();
constexpr ModelTraits kLaser = {.device = DeviceKind::Engraver,
                                .dialogs = CutDialog::Engrave | CutDialog::NextJob | CutDialog::Settings,
                                .flags = kControls,
                                .dialogGroups = DialogGroups::Marks,
                                .portKinds = PortKinds::Usb | PortKinds::Tcp | PortKinds::Printer,
                                .defaults = Setup{.sendsSpeed = true, .port = PortKind::Printer},
                                .originCorner = 0,
                                .bladeOffset = 0,
                                .overcut = 0,
                                .cutSpeed = 5,
                                .cutPressure = 14,
                                .drawSpeed = 5,
                                .drawPressure = 14,
                                .speed = {"%d cm/s", 3},
                                .pressure = {"%d g", 5},
                                .materials = kMaterials,
                                .blades = kBlades};

constexpr auto kModels = [] {
  std::array<CutterModel, std::size(kEngravers)> models{};
  for (std::size_t i = 0; i < models.size(); ++i) {
    models[i] = {.name = kEngravers[i].name,
                 .traits = &kLaser,
                 .speeds = {1, 10},
                 .pressures = {1, 50},
                 .engraver = &kEngravers[i]};
  }
  return models;
}();

// The vinyl cutters have its company's name, too.
constexpr CutterBrand kBrands[] = {{.company = "KOV",
                                    .shortName = "kovengraver",
                                    .id = 36,
                                    .family = 37,
                                    .models = kModels,
                                    .housing = Housing::Engraver,
                                    .usbIds = UsbIds::kKov,
                                    .prefsName = "kovengraver"}};

}  // namespace

std::span<const CutterBrand> ZR_EngraverBrands() { return kBrands; }
