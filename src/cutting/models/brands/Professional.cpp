// Graphtec, Roland, Summa and Mutoh, and Vinyl Express, which sells the machines of others.
#include "cutting/models/brands/Axes.h"
#include "cutting/models/brands/Brands.h"
#include "cutting/models/brands/Traits.h"
#include "cutting/models/brands/UsbIds.h"

namespace {

constexpr StepSize kStepSizes[] = {
    {254, "254 (0.10 mm)"}, {508, "508 (0.05 mm)"}, {1016, "1016 (0.025 mm)"}, {2032, "2032 (0.010 mm)"}};
constexpr CommandLanguage kGraphtecLanguages[] = {CommandLanguage::Gpgl, CommandLanguage::Hpgl};

// As they are written, its axes are those of HPGL.
constexpr ModelTraits kGraphtec = {
    .device = DeviceKind::Graphtec,
    .flags = ModelFlags(0x160E117B),
    .dialogGroups = DialogGroups(0x200015),
    .portKinds = PortKinds(0x63),
    .defaults = {.nominalSteps = 254,
                 .stepsPerInch = {254, 254},
                 .language = CommandLanguage::Gpgl,
                 .bladeWidth = 0,
                 .leastAngle = 0,
                 .laserOffset = {}},
    .allowsNegative = true,
    .compensatesItself = true,
    .markKind = MarkKind::ByCutter,
    .markLayout = MarkLayoutId::Graphtec,
    .bladeOffset = 0,
    .overcut = 0,
    .cutSpeed = 10,
    .drawPressure = 10,
    .bladeListShowsOffsets = false,
    .stepSizes = kStepSizes,
    .languages = kGraphtecLanguages,
};
constexpr CutterModel Graphtec(const char* name, long fastest, std::span<const UsbId> ids) {
  return {.name = name, .traits = &kGraphtec, .speeds = {1, fastest}, .pressures = {1, 33}, .usbIds = ids};
}
constexpr CutterModel kGraphtecs[] = {
    Graphtec("CC100", 10, UsbIds::kCc100),    Graphtec("CC200", 10, UsbIds::kCc100),
    Graphtec("CC300", 10, UsbIds::kCc300),    Graphtec("CE-3000", 10, UsbIds::kCe3000),
    Graphtec("CE-5000", 10, UsbIds::kCe5000), Graphtec("CE-6000", 50, UsbIds::kCe6000),
    Graphtec("CE-7000", 10, UsbIds::kCe7000), Graphtec("CE-8000", 10, UsbIds::kCe8000),
    Graphtec("CE-Lite", 10, UsbIds::kCeLite), Graphtec("FC", 110, UsbIds::kFc)};

constexpr ModelTraits kGraphtecPrinter = Uncompensated({.device = DeviceKind::None,
                                                        .defaults = Setup{.steps = 508},
                                                        .originCorner = 0,
                                                        .axes = Axes::Upright,
                                                        .markKind = MarkKind::ByCutter,
                                                        .markLayout = MarkLayoutId::SilhouetteCorners,
                                                        .cutSpeed = 10});
constexpr CutterModel kGraphtecPrinters[] = {
    {"Graphtec Printer Driver", &kGraphtecPrinter, {1, 10}, {1, 33}, "GraphtecPrinter"}};

constexpr ModelTraits kRoland = {
    .device = DeviceKind::Roland,
    .flags = ModelFlags(0x120E1D7B),
    .dialogGroups = DialogGroups(0x5),
    .portKinds = PortKinds(0x43),
    .defaults = Setup{.laser = kUsualLaser, .flow = 8},
    .originCorner = 2,
    .axes = Axes::Roland,
    .copiesRunAlongX = true,
    .compensatesItself = true,
    .markKind = MarkKind::ByCutter,
    .markLayout = MarkLayoutId::Roland,
    .bladeOffset = 10,
};
constexpr ModelTraits Roland(long speed, ModelFlags more = {}, long tcpPort = 9100) {
  ModelTraits traits = kRoland;
  traits.flags |= more;
  traits.defaults.line.tcpPort = tcpPort;
  traits.cutSpeed = traits.drawSpeed = speed;
  traits.cutPressure = 140;
  traits.drawPressure = 120;
  return traits;
}
constexpr ModelTraits kGr = Roland(50, ModelFlags::ForceSlider, 8080), kGr2 = Roland(50, ModelFlags::ForceSlider);
constexpr ModelTraits kGs = Roland(30, ModelFlags::ForceSlider);
constexpr ModelTraits kGx24 = With(Roland(30, {}, 8080), [](ModelTraits& its) { its.portKinds |= PortKinds::Tcp; });
constexpr ModelTraits kStika = With(Roland(20), [](ModelTraits& its) {
  its.originCorner = 0;
  its.axes = Axes::Upright;
  its.copiesRunAlongX = false;
});
constexpr CutterModel kRolands[] = {{"CM", &kRoland, {1, 50}, kWideForces},   {"CX", &kRoland, {1, 50}, kWideForces},
                                    {"GR", &kGr, {1, 105}, {20, 600}},        {"GR2", &kGr2, {3, 153}, {5, 600}},
                                    {"GS", &kGs, {0, 50}, {20, 350}},         {"GX", &kGs, {1, 85}, {20, 350}},
                                    {"GX-24", &kGx24, {0, 50}, kWideForces},  {"PNC", &kRoland, {1, 50}, kWideForces},
                                    {"STIKA", &kStika, {12, 40}, kWideForces}};

constexpr ModelTraits Summa(CommandLanguage language, unsigned ports) {
  return Uncompensated({.device = DeviceKind::Summa,
                        .flags = ModelFlags(0x160E117B),
                        .dialogGroups = DialogGroups(0x8007),
                        .portKinds = PortKinds(ports),
                        .defaults = Setup{.steps = 1000, .language = language, .sendsSpeed = true, .flow = 5},
                        .markKind = MarkKind::ByCutter,
                        .markLayout = MarkLayoutId::Summa,
                        .scansWithJob = true,
                        .cutSpeed = 50,
                        .cutPressure = 30,
                        .drawSpeed = 50,
                        .drawPressure = 20});
}
constexpr ModelTraits kSummaHpgl = Summa(CommandLanguage::Hpgl, 0x63), kSummaDmpl = Summa(CommandLanguage::Dmpl, 0x23);
constexpr ModelTraits kSummaD = Summa(CommandLanguage::Dmpl, 0x3);
constexpr CutterModel kSummas[] = {{"Summa HPGL", &kSummaHpgl, kWideSpeeds, kWideForces},
                                   {"Summa DMPL", &kSummaDmpl, kWideSpeeds, kWideForces},
                                   {"D", &kSummaD, kWideSpeeds, kWideForces}};

constexpr ModelTraits kKona = {.device = DeviceKind::Mutoh,
                               .flags = ModelFlags(0x100EAD7F),
                               .dialogGroups = DialogGroups(0x8007),
                               .portKinds = PortKinds(0x43),
                               .defaults = Setup{.language = CommandLanguage::Dmpl, .sendsSpeed = true, .flow = 8},
                               .markKind = MarkKind::ByCutter,
                               .markLayout = MarkLayoutId::Mutoh,
                               .scansWithJob = true};
constexpr ModelTraits kMutohSc = With(kKona, [](ModelTraits& its) { its.defaults.line.flow = 12; });
constexpr ModelTraits kValueCut = With(kBarcodeKov, [](ModelTraits& its) { its.device = DeviceKind::Mutoh; });
constexpr CutterModel kMutohs[] = {{"Kona", &kKona}, {"SC", &kMutohSc}, {"VC", &kValueCut, {1, 51}, {1, 120}}};

// The numbers are those that the makers' devices know.
constexpr ModelTraits kVinylExpress = Plain({.flags = ModelFlags(0x160E1D7B), .dialogGroups = DialogGroups(0x8003)});
constexpr SliderRange kFifty{1, 50};
constexpr CutterModel kVinylExpresses[] = {{"Enduracut 2", &kSlowKov, kFifty, kWideForces, nullptr, 2, UsbIds::kKov},
                                           {"Enduracut 3", &kSlowKov, kFifty, kWideForces, nullptr, 2, UsbIds::kKov},
                                           {"Enduracut Plus", &kKov, kFifty, kWideForces, nullptr, 1, UsbIds::kKov},
                                           {"GRC", &kVinylExpress, kFifty, kWideForces},
                                           {"Mendra II", &kGs, {0, 50}, {20, 350}, nullptr, 4, UsbIds::kRoland},
                                           {"Lynx", &kVinylExpress, kFifty, kWideForces},
                                           {"Q Series", &kGraphtec, kFifty, kWideForces, nullptr, 9, UsbIds::kFc},
                                           {"QE", &kGraphtec, kFifty, kWideForces, nullptr, 9, UsbIds::kGraphtec},
                                           {"R Series", &kVinylExpress, kFifty, kWideForces}};

constexpr CutterBrand kBrands[] = {
    {"Graphtec/CraftROBO", "graphtec", 34, 43, kGraphtecs, 0, UsbIds::kGraphtec, {}, "Graphtec"},
    {"Graphtec/CraftROBO (Printer Driver)",
     "graphtec_printer",
     34,
     44,
     kGraphtecPrinters,
     0,
     {},
     {},
     "Graphtec (Printer Driver)"},
    {"Mutoh", "mutoh", 63, 75, kMutohs},
    {"Roland", "Roland", 82, 95, kRolands, 0, UsbIds::kRoland},
    {"Summa", "summa", 99, 121, kSummas},
    {"Vinyl Express", "vinylexpress", 106, 132, kVinylExpresses},
};

}  // namespace

std::span<const CutterBrand> ZR_ProfessionalBrands() { return kBrands; }
