// KOV's laser engravers.
#include "cutting/models/EngraverModel.h"
#include "cutting/models/brands/Brands.h"
#include "cutting/models/brands/Traits.h"
#include "cutting/models/brands/UsbIds.h"

namespace {

using enum LaserFeatures;

// Lists the laser engravers and turns them into models for the same catalogue as the cutters. What
// sets one laser apart, such as its bed, features and limits, is in an EngraverModel. What the
// dialogs and the device need is the same for the whole list and stands once, in kLaser. kModels
// joins the two at compile time, one model for each laser in the same order, and a single brand
// takes them in.
constexpr LaserFeatures kHybrid = FrequencySet | Hybrid, kPaskel = FrequencySet | PulseModes;

// Sets only these three fields; the class and the limits of frequency and wave keep the defaults
// of EngraverModel unless OfClass60 or Tuned is put around the call.
constexpr EngraverModel Laser(const char* name, Point bedMillimetres, LaserFeatures features = LaserFeatures::None) {
  return {.name = name, .bedMillimetres = bedMillimetres, .features = features};
}
constexpr EngraverModel OfClass60(EngraverModel laser) {
  laser.laserClass = 60;
  return laser;
}
// Both limits are of type long, so the compiler won't notice when they are exchanged: the
// frequency comes first. Tuned(laser, 1000, 63) sets mostFrequency to 1000 and mostWave to 63. The
// row with NoWave passes 0 for the wave.
constexpr EngraverModel Tuned(EngraverModel laser, long mostFrequency, long mostWave) {
  laser.mostFrequency = mostFrequency;
  laser.mostWave = mostWave;
  return laser;
}

// To add a laser, add a row: kModels takes its size and order from here. Where a laser comes with
// several sources, each choice has a row, with Fiber or SelectableSource as its feature and
// OfClass60 around the stronger one.
constexpr EngraverModel kEngravers[] = {
    Laser("HaldenII", {458, 305}, SmallRotary | NoShift | NoStartShift),
    Laser("Brannock III", {635, 458}, NoShift),
    Laser("Wendel Hybrid", {960, 610}, NoShift | ExtraModes),
    Laser("Sternam 400 CO2", {1016, 610}),
    Laser("Sternam 400 30JML", {1016, 610}, Fiber),
    OfClass60(Laser("Sternam 400 60JML", {1016, 610}, Fiber)),
    Laser("Sternam 400 CO2/30JML", {1016, 610}, SelectableSource),
    OfClass60(Laser("Sternam 400 CO2/60JML", {1016, 610}, SelectableSource)),
    Laser("Sternam 400SE CO2", {1016, 610}),
    Laser("Sternam 400SE 30JML", {1016, 610}, Fiber),
    OfClass60(Laser("Sternam 400SE 60JML", {1016, 610}, Fiber)),
    Laser("Sternam 400SE CO2/30JML", {1016, 610}, SelectableSource),
    OfClass60(Laser("Sternam 400SE CO2/60JML", {1016, 610}, SelectableSource)),
    Laser("Tressel CO2", {916, 610}),
    Tuned(Laser("Tressel JFL", {1016, 610}, ShowsSource | FinestResolution | NoWave), 400, 0),
    Tuned(Laser("Tressel RMZ", {1016, 610}, ShowsSource | FinestResolution), 500, 1),
    Laser("Varden", {640, 460}),
    Laser("Varden GE", {812, 460}, NoFocusOffset | NoOptionD),
    Laser("Varden GLS", {860, 610}),
    Tuned(Laser("Varden GLS Hybrid", {860, 610}, kHybrid | ShowsSource | NarrowRotary), 500, 1),
    Tuned(Laser("Varden GLS Hybrid Pro CO2", {860, 610}, kHybrid | ShowsSource | NarrowRotary), 500, 1),
    Laser("Varden GLS Hybrid Pro 30JML", {860, 610}, kHybrid | Fiber),
    OfClass60(Laser("Varden GLS Hybrid Pro 60JML", {860, 610}, kHybrid | Fiber)),
    Laser("Varden GLS Hybrid Pro CO2/30JML", {860, 610}, kHybrid | SelectableSource),
    OfClass60(Laser("Varden GLS Hybrid Pro CO2/60JML", {860, 610}, kHybrid | SelectableSource)),
    Laser("Varden LS", {640, 460}),
    Laser("Varden LS Pro CO2", {916, 610}),
    Laser("Varden LS Pro 30JML", {916, 610}, Fiber),
    OfClass60(Laser("Varden LS Pro 60JML", {916, 610}, Fiber)),
    Tuned(Laser("PaskelLS 40HHS", {640, 460}, kPaskel), 1000, 63),
    Laser("PaskelLS JFL", {640, 460}),
    Tuned(Laser("PaskelLS RMZ", {640, 460}, kPaskel), 500, 1),
    Tuned(Laser("PaskelLS 20SHS", {640, 460}, kPaskel), 1000, 63),
    Laser("Corvey", {1300, 905}, NoShift | NoFocusOffset | NoOptionD | NoRotary),
    Laser("Ellory II", {300, 210}, NoShift | NoOptionD | NoRotary | EvenResolutions),
    Laser("IdrinA", {635, 458}, NoShift),
    Laser("IdrinB", {966, 610}, NoShift),
    Laser("IdrinC III", {1300, 915}, NoShift | NoFocusOffset | NarrowRotary),
};

// After the name come speed and pressure. They have to lie within the ranges that kModels gives, 1
// to 10 and 1 to 50. The default row names its fields because C++ doesn't let one initialiser mix
// named and unnamed ones, and isDefault has to be named. Its 5 and 14 are also the cut in kLaser,
// so change them together.
constexpr MaterialRow kMaterials[] = {{"Cardstock (120lb.)", 3, 14},
                                      {"Cardstock (250lb.)", 3, 31},
                                      {"Cardstock (350lb.)", 3, 45},
                                      {.name = "Copy Paper", .speed = 5, .pressure = 14, .isDefault = true},
                                      {"Flocked heat transfer", 5, 24},
                                      {"Heat transfer", 5, 21},
                                      {"Sign Vinyl", 8, 15},
                                      {"Soft magnet (0.2mm)", 3, 38},
                                      {"Printable tatoo paper (0.22mm)", 5, 27}};
// With OffsetIndex, the first number is a place in the list of offsets and not a length, which
// fits the BladeOffsetList in kControls. The pen is marked as a drawing tool; the blades leave
// that field at its default.
constexpr BladeRow kBlades[] = {{"Regular Blade", 2, 0, BladeValues::OffsetIndex},
                                {"Advanced Blade", 5, 0, BladeValues::OffsetIndex},
                                {"Pen", 0, 0, BladeValues::OffsetIndex, ToolKind::Draw}};

// The boxes for blade offset and overcut give way to lists, so the first two are taken off before
// the lists are added. The using stays inside the lambda, because the namespace has the names of
// LaserFeatures open.
constexpr ModelFlags kControls = [] {
  using enum ModelFlags;
  return (kUsualControls & ~(BladeOffsetBox | OvercutBox)) | BladeOffsetList | OvercutList | QualityList |
         AfterCutList | PrintAndCut | SaveButton;
}();
// Shared by address with the whole list of models, so a change here reaches each laser. What holds
// for one laser only belongs in its EngraverModel.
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

// A lambda, because filling an array takes a loop and the result has to be a constant. The
// addresses stored in it are allowed there since kLaser and kEngravers have static storage.
constexpr auto kModels = [] {
  std::array<CutterModel, std::size(kEngravers)> models{};
  for (std::size_t i = 0; i < models.size(); ++i) {
    // Model i points at laser i, so the two tables can't get out of step when a row is added or
    // moved.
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

// The span covers one brand, whose models are the whole list. It points at static data, so there
// is nothing to free.
std::span<const CutterBrand> ZR_EngraverBrands() { return kBrands; }
