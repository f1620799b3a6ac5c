// Graphtec, Roland, Summa and Mutoh, and Vinyl Express, which sells the machines of others.
#include "cutting/models/brands/Axes.h"
#include "cutting/models/brands/Brands.h"
#include "cutting/models/brands/Traits.h"
#include "cutting/models/brands/UsbIds.h"

namespace {

using enum ModelFlags;

// Builds the brand table for cutters that mostly use a maker's own dialect or way of finding
// marks. A base trait set or a small function holds what a family shares, and its variants are
// copies with a few fields changed. Models point to those sets, and the resold machines at the end
// wrap sets made for other makers, so a change to a base reaches them too. The labels below follow
// from steps per inch: 25.4 mm divided by 254 is 0.10 mm, and by 1016 is 0.025 mm.
constexpr StepSize kStepSizes[] = {
    {254, "254 (0.10 mm)"}, {508, "508 (0.05 mm)"}, {1016, "1016 (0.025 mm)"}, {2540, "2540 (0.010 mm)"}};
// Pairs a language with the dialect that writes it. The default language set in kGraphtec, Gpgl,
// has to be among these rows.
constexpr LanguageRow kGraphtecLanguages[] = {{CommandLanguage::Gpgl, &Dialects::kGpgl},
                                              {CommandLanguage::Hpgl, &Dialects::kGraphtecHpgl}};
// Leaves out PrintCutMarks, which kGraphtec adds for itself and kRoland goes without.
constexpr CutDialog kSettable = CutDialog::Cut | CutDialog::NextJob | CutDialog::Settings;
// For machines that make up for the blade themselves: the boxes for offset and overcut go, so that
// the user can't have the same correction made twice.
constexpr ModelFlags kSelfCompensating = kUsualControls & ~(BladeOffsetBox | OvercutBox);

// As they are written, its axes are those of HPGL.
constexpr ModelTraits kGraphtec = {
    .device = DeviceKind::Graphtec,
    .dialect = &Dialects::kPlainGpgl,
    .dialogs = kSettable | CutDialog::PrintCutMarks,
    .flags = kSelfCompensating,
    .dialogGroups = DialogGroups::Resolution | DialogGroups::Marks | DialogGroups::Language | DialogGroups::StepSize,
    .portKinds = kUsualPorts | PortKinds::Tcp,
    .defaults = {.nominalSteps = 254,
                 .stepsPerInch = {254, 254},
                 .language = CommandLanguage::Gpgl,
                 .bladeWidth = 0,
                 .leastAngle = 0,
                 .laserOffset = {}},
    .allowsNegative = true,
    .compensatesItself = true,
    .feedsRoll = true,
    .markKind = MarkKind::ByCutter,
    .markLayout = &MarkLayouts::kGraphtec,
    .bladeOffset = 0,
    .overcut = 0,
    .cut = {10, 10},
    .draw = {10, 10},
    .bladeListShowsOffsets = false,
    .stepSizes = kStepSizes,
    .languages = kGraphtecLanguages,
};
// A copy of kGraphtec, made for the CC100 alone. It has a dialect of its own and feeds no roll;
// the CC200 and CC300 stay with the base set.
constexpr ModelTraits kCraftRobo = With(kGraphtec, [](ModelTraits& traits) {
  traits.dialect = &Dialects::kCraftRobo;
  traits.feedsRoll = false;
});
constexpr CutterModel Graphtec(const char* name, long fastest, std::span<const UsbId> ids,
                               const ModelTraits& traits = kGraphtec) {
  // Pressure runs from 1 to 33 for the whole family, so rows differ in their top speed, their USB
  // ids and, once, their traits. The ids sit on the model, which lets a connected machine point to
  // its row and not just to the brand.
  return {.name = name, .traits = &traits, .speeds = {1, fastest}, .pressures = {1, 33}, .usbIds = ids};
}
constexpr CutterModel kGraphtecs[] = {
    Graphtec("CC100", 10, UsbIds::kCc100, kCraftRobo),
    Graphtec("CC200", 10, UsbIds::kCc100),
    Graphtec("CC300", 10, UsbIds::kCc300),
    Graphtec("CE-3000", 10, UsbIds::kCe3000),
    Graphtec("CE-5000", 10, UsbIds::kCe5000),
    Graphtec("CE-6000", 50, UsbIds::kCe6000),
    Graphtec("CE-7000", 10, UsbIds::kCe7000),
    Graphtec("CE-8000", 10, UsbIds::kCe8000),
    Graphtec("CE-Lite", 10, UsbIds::kCeLite),
    Graphtec("FC", 110, UsbIds::kFc),
};

// This one is reached through a printer driver, hence no device to talk to. It works with 508
// steps, twice the 254 of kGraphtec, and with upright axes from corner 0.
constexpr ModelTraits kGraphtecPrinter = Uncompensated({.device = DeviceKind::None,
                                                        .defaults = Setup{.steps = 508},
                                                        .originCorner = 0,
                                                        .axes = Axes::Upright,
                                                        .markKind = MarkKind::ByCutter,
                                                        .markLayout = &MarkLayouts::kSilhouetteCorners,
                                                        .cut = {10, 10}});
constexpr CutterModel kGraphtecPrinters[] = {
    Model("Graphtec Printer Driver", kGraphtecPrinter, {1, 10}, {1, 33}, "GraphtecPrinter")};

// Its marks are printed for the cutter's own menu: no window leads a cut by them.
constexpr ModelTraits kRoland = {
    .device = DeviceKind::Roland,
    .dialect = &Dialects::kRoland,
    .dialogs = kSettable,
    .flags = kUsualControls & ~OvercutBox,
    .dialogGroups = DialogGroups::Resolution | DialogGroups::Marks,
    .portKinds = kUsualPorts,
    .defaults = Setup{.laser = kUsualLaser, .flow = 8},
    .originCorner = 2,
    .axes = Axes::Roland,
    .copiesRunAlongX = true,
    .compensatesItself = true,
    .feedsRoll = true,
    .markKind = MarkKind::ByCutter,
    .markLayout = &MarkLayouts::kRoland,
    .bladeOffset = 10,
};
// Gives cutting and drawing the same speed but different forces, 140 and 120. It sets the TCP port
// without adding TCP to the kinds of port; a model that offers it has to do that too, as kGx24
// does.
constexpr ModelTraits Roland(long speed, long tcpPort = 9100) {
  ModelTraits traits = kRoland;
  traits.defaults.line.tcpPort = tcpPort;
  traits.cut = {speed, 140};
  traits.draw = {speed, 120};
  return traits;
}
// The two differ in their TCP port: 8080 for the GR, and the usual 9100 for the GR2.
constexpr ModelTraits kGr = Roland(50, 8080), kGr2 = Roland(50);
constexpr ModelTraits kGs = Roland(30);
constexpr ModelTraits kGx24 = With(Roland(30, 8080), [](ModelTraits& traits) { traits.portKinds |= PortKinds::Tcp; });
// Corner, axes and the direction of copies describe one coordinate system, so they change
// together. Taking over just one of them would turn or misplace the drawing.
constexpr ModelTraits kStika = With(Roland(20), [](ModelTraits& traits) {
  traits.dialect = &Dialects::kStika;
  traits.flags &= ~ForceSlider;  // it is told a speed alone
  traits.originCorner = 0;
  traits.axes = Axes::Upright;
  traits.copiesRunAlongX = false;
});
// CM, CX and PNC use kRoland directly and so skip the starting speed and forces that Roland()
// sets. For the others, the starting speed must lie within the slider's range: 20 for the STIKA is
// within its 12 to 40, and 30 for the GX within 1 to 85.
constexpr CutterModel kRolands[] = {
    Model("CM", kRoland, {1, 50}, kWideForces),    Model("CX", kRoland, {1, 50}, kWideForces),
    Model("GR", kGr, {1, 105}, {20, 600}),         Model("GR2", kGr2, {3, 153}, {5, 600}),
    Model("GS", kGs, {0, 50}, {20, 350}),          Model("GX", kGs, {1, 85}, {20, 350}),
    Model("GX-24", kGx24, {0, 50}, kWideForces),   Model("PNC", kRoland, {1, 50}, kWideForces),
    Model("STIKA", kStika, {12, 40}, kWideForces),
};

// Yields the HPGL form with 1000 steps; the DMPL sets pass this result through InDmpl. Drawing
// starts with less force than cutting, 20 against 30, at the same speed of 50.
constexpr ModelTraits Summa(PortKinds ports) {
  return Uncompensated(
      {.dialect = &Dialects::kSummaHpgl,
       .flags = kSelfCompensating,
       .dialogGroups = kUsualGroups,
       .portKinds = ports,
       .defaults = Setup{.steps = 1000, .language = CommandLanguage::Hpgl, .sendsSpeed = true, .flow = 5},
       .feedsRoll = true,
       .markKind = MarkKind::ByCutter,
       .markLayout = &MarkLayouts::kSumma,
       .scansWithJob = true,
       .cut = {50, 30},
       .draw = {50, 20}});
}
constexpr ModelTraits kSummaHpgl = Summa(kUsualPorts | PortKinds::Tcp);
constexpr ModelTraits kSummaDmpl = InDmpl(Summa(kWires | PortKinds::Tcp), Dialects::kSummaDmpl);
// Differs from kSummaDmpl in its ports alone: the D isn't offered TCP.
constexpr ModelTraits kSummaD = InDmpl(Summa(kWires), Dialects::kSummaDmpl);
constexpr CutterModel kSummas[] = {
    Model("Summa HPGL", kSummaHpgl, kWideSpeeds, kWideForces),
    Model("Summa DMPL", kSummaDmpl, kWideSpeeds, kWideForces),
    Model("D", kSummaD, kWideSpeeds, kWideForces),
};

constexpr ModelTraits kKona = {.dialect = &Dialects::kMutoh,
                               .flags = kPlainControls | PrintAndCut | CenterCutMode,
                               .dialogGroups = kUsualGroups,
                               .portKinds = kUsualPorts,
                               .defaults = Setup{.language = CommandLanguage::Dmpl, .sendsSpeed = true, .flow = 8},
                               .feedsRoll = true,
                               .markKind = MarkKind::ByCutter,
                               .markLayout = &MarkLayouts::kMutoh,
                               .scansWithJob = true};
// The same as the Kona but for a flow of 12 in place of 8.
constexpr ModelTraits kMutohSc = With(kKona, [](ModelTraits& traits) { traits.defaults.line.flow = 12; });
// The flags are cleared last, on the finished copy, so that neither Resold nor Speaking can bring
// them back.
constexpr ModelTraits kValueCut =
    With(Speaking(Resold(kBarcodeKov), Dialects::kMutoh), [](ModelTraits& traits) { traits.flags &= ~kSentEffort; });
// Kona and SC give no ranges and keep those CutterModel starts with. The VC has its own, the same
// 1 to 51 and 1 to 120 as KOV's "Mendra V", whose kBarcodeKov its traits are also made from.
constexpr CutterModel kMutohs[] = {
    {"Kona", &kKona},
    {"SC", &kMutohSc},
    Model("VC", kValueCut, {1, 51}, {1, 120}),
};

// The group for marks is taken out of the dialog, in keeping with flags that hold no more than the
// plain controls.
constexpr ModelTraits kVinylExpress =
    Plain({.flags = kPlainControls, .dialogGroups = kUsualGroups & ~DialogGroups::Marks, .feedsRoll = true});
constexpr ModelTraits kEnduracut = Resold(kSlowKov), kEnduracutPlus = Resold(kKov);
// Made from the traits of Roland's GS, and its row below repeats the GS ranges, 0 to 50 and 20 to
// 350. Change them together.
constexpr ModelTraits kMendra = Resold(kGs);
constexpr ModelTraits kQ = Resold(kGraphtec);
constexpr SliderRange kFifty{1, 50};
// The machines come from several makers, so USB ids are given by row: KOV's for the Enduracuts,
// Roland's for the "Mendra II", Graphtec's for the Q and QE. The brand itself has none to fall
// back on.
constexpr CutterModel kVinylExpresses[] = {
    {.name = "Enduracut 2", .traits = &kEnduracut, .speeds = kFifty, .pressures = kWideForces, .usbIds = UsbIds::kKov},
    {.name = "Enduracut 3", .traits = &kEnduracut, .speeds = kFifty, .pressures = kWideForces, .usbIds = UsbIds::kKov},
    {.name = "Enduracut Plus",
     .traits = &kEnduracutPlus,
     .speeds = kFifty,
     .pressures = kWideForces,
     .usbIds = UsbIds::kKov},
    Model("GRC", kVinylExpress, kFifty, kWideForces),
    {.name = "Mendra II", .traits = &kMendra, .speeds = {0, 50}, .pressures = {20, 350}, .usbIds = UsbIds::kRoland},
    Model("Lynx", kVinylExpress, kFifty, kWideForces),
    {.name = "Q Series", .traits = &kQ, .speeds = kFifty, .pressures = kWideForces, .usbIds = UsbIds::kFc},
    {.name = "QE", .traits = &kQ, .speeds = kFifty, .pressures = kWideForces, .usbIds = UsbIds::kGraphtec},
    Model("R Series", kVinylExpress, kFifty, kWideForces),
};

// Both Graphtec brands have 34 as their first id and are told apart by the second, 43 or 44, and
// by their short names. Their prefsName differs too, which keeps the settings of the driver apart
// from those of the cutter.
constexpr CutterBrand kBrands[] = {
    {.company = "Graphtec/CraftROBO",
     .shortName = "graphtec",
     .ids = {34, 43},
     .models = kGraphtecs,
     .housing = Housing::Usual,
     .usbIds = UsbIds::kGraphtec,
     .prefsName = "Graphtec"},
    {.company = "Graphtec/CraftROBO (Printer Driver)",
     .shortName = "graphtec_printer",
     .ids = {34, 44},
     .models = kGraphtecPrinters,
     .mat = {MatLook::Grey, "Graphtec/CraftROBO"},
     .housing = Housing::Usual,
     .prefsName = "Graphtec (Printer Driver)"},
    Brand("Mutoh", "mutoh", {63, 75}, kMutohs, {MatLook::Grey}, Housing::Usual),
    {.company = "Roland", .shortName = "Roland", .ids = {82, 95}, .models = kRolands, .usbIds = UsbIds::kRoland},
    Brand("Summa", "summa", {99, 121}, kSummas, {MatLook::Grey}, Housing::Usual),
    Brand("Vinyl Express", "vinylexpress", {106, 132}, kVinylExpresses, {MatLook::Grey, "VinylExpress"},
          Housing::Usual),
};

}  // namespace

std::span<const CutterBrand> ZR_ProfessionalBrands() { return kBrands; }
