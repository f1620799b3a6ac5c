// KOV's laser engravers.
#include "cutting/models/EngraverModel.h"
#include "cutting/models/brands/Brands.h"
#include "cutting/models/brands/Traits.h"
#include "cutting/models/brands/UsbIds.h"

namespace {

using enum LaserFeatures;

constexpr LaserFeatures kHybrid = FrequencySet | Hybrid, kPaskel = FrequencySet | PulseModes;

constexpr EngraverModel kEngravers[] = {
    {.name = "HaldenII", .bedMillimetres = {458, 305}, .features = SmallRotary | NoShift | NoStartShift},
    {.name = "Brannock III", .bedMillimetres = {635, 458}, .features = NoShift},
    {.name = "Wendel Hybrid", .bedMillimetres = {960, 610}, .features = NoShift | ExtraModes},
    {"Sternam 400 CO2", {1016, 610}},
    {.name = "Sternam 400 30JML", .bedMillimetres = {1016, 610}, .features = Fiber},
    {.name = "Sternam 400 60JML", .bedMillimetres = {1016, 610}, .features = Fiber, .laserClass = 60},
    {.name = "Sternam 400 CO2/30JML", .bedMillimetres = {1016, 610}, .features = SelectableSource},
    {.name = "Sternam 400 CO2/60JML", .bedMillimetres = {1016, 610}, .features = SelectableSource, .laserClass = 60},
    {"Sternam 400SE CO2", {1016, 610}},
    {.name = "Sternam 400SE 30JML", .bedMillimetres = {1016, 610}, .features = Fiber},
    {.name = "Sternam 400SE 60JML", .bedMillimetres = {1016, 610}, .features = Fiber, .laserClass = 60},
    {.name = "Sternam 400SE CO2/30JML", .bedMillimetres = {1016, 610}, .features = SelectableSource},
    {.name = "Sternam 400SE CO2/60JML", .bedMillimetres = {1016, 610}, .features = SelectableSource, .laserClass = 60},
    {"Tressel CO2", {916, 610}},
    {.name = "Tressel JFL",
     .bedMillimetres = {1016, 610},
     .features = ShowsSource | FinestResolution | NoWave,
     .mostFrequency = 400},
    {.name = "Tressel RMZ",
     .bedMillimetres = {1016, 610},
     .features = ShowsSource | FinestResolution,
     .mostFrequency = 500,
     .mostWave = 1},
    {"Varden", {640, 460}},
    {.name = "Varden GE", .bedMillimetres = {812, 460}, .features = NoFocusOffset | NoOptionD},
    {"Varden GLS", {860, 610}},
    {.name = "Varden GLS Hybrid",
     .bedMillimetres = {860, 610},
     .features = kHybrid | ShowsSource | NarrowRotary,
     .mostFrequency = 500,
     .mostWave = 1},
    {.name = "Varden GLS Hybrid Pro CO2",
     .bedMillimetres = {860, 610},
     .features = kHybrid | ShowsSource | NarrowRotary,
     .mostFrequency = 500,
     .mostWave = 1},
    {.name = "Varden GLS Hybrid Pro 30JML", .bedMillimetres = {860, 610}, .features = kHybrid | Fiber},
    {.name = "Varden GLS Hybrid Pro 60JML",
     .bedMillimetres = {860, 610},
     .features = kHybrid | Fiber,
     .laserClass = 60},
    {.name = "Varden GLS Hybrid Pro CO2/30JML", .bedMillimetres = {860, 610}, .features = kHybrid | SelectableSource},
    {.name = "Varden GLS Hybrid Pro CO2/60JML",
     .bedMillimetres = {860, 610},
     .features = kHybrid | SelectableSource,
     .laserClass = 60},
    {"Varden LS", {640, 460}},
    {"Varden LS Pro CO2", {916, 610}},
    {.name = "Varden LS Pro 30JML", .bedMillimetres = {916, 610}, .features = Fiber},
    {.name = "Varden LS Pro 60JML", .bedMillimetres = {916, 610}, .features = Fiber, .laserClass = 60},
    {.name = "PaskelLS 40HHS",
     .bedMillimetres = {640, 460},
     .features = kPaskel,
     .mostFrequency = 1000,
     .mostWave = 63},
    {"PaskelLS JFL", {640, 460}},
    {.name = "PaskelLS RMZ", .bedMillimetres = {640, 460}, .features = kPaskel, .mostFrequency = 500, .mostWave = 1},
    {.name = "PaskelLS 20SHS",
     .bedMillimetres = {640, 460},
     .features = kPaskel,
     .mostFrequency = 1000,
     .mostWave = 63},
    {.name = "Corvey", .bedMillimetres = {1300, 905}, .features = NoShift | NoFocusOffset | NoOptionD | NoRotary},
    {.name = "Ellory II", .bedMillimetres = {300, 210}, .features = NoShift | NoOptionD | NoRotary | EvenResolutions},
    {.name = "IdrinA", .bedMillimetres = {635, 458}, .features = NoShift},
    {.name = "IdrinB", .bedMillimetres = {966, 610}, .features = NoShift},
    {.name = "IdrinC III", .bedMillimetres = {1300, 915}, .features = NoShift | NoFocusOffset | NarrowRotary},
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
                                .cut = {5, 14},
                                .draw = {5, 14},
                                .speed = {"%d cm/s", 3},
                                .pressure = {"%d g", 5},
                                .materials = kMaterials,
                                .blades = kBlades,
                                .extras = ExtraValues::Laser};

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

// KOV's vinyl cutters have the same company.
constexpr CutterBrand kBrands[] = {{.company = "KOV",
                                    .shortName = "kovengraver",
                                    .ids = {36, 37},
                                    .models = kModels,
                                    .mat = {MatLook::Grey, "KOV Laser"},
                                    .housing = Housing::Engraver,
                                    .usbIds = UsbIds::kKov,
                                    .prefsName = "kovengraver"}};

}  // namespace

std::span<const CutterBrand> ZR_EngraverBrands() { return kBrands; }
