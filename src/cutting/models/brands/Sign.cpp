// Vinyl cutters for sign makers, most of them driven with plain HPGL.
#include "cutting/models/brands/Brands.h"
#include "cutting/models/brands/Presets.h"
#include "cutting/models/brands/Traits.h"
#include "cutting/models/brands/UsbIds.h"

namespace {

using enum CommandLanguage;
using enum DialogGroups;
using enum ModelFlags;

// Assembles the brand table for sign cutters by composing small functions. A Setup holds the line
// and step values, Sign joins it with controls, dialog groups and ports, and wrappers such as
// Plain, Speaking or FindingMarks then adjust the copy. They run from the inside out, so an outer
// one has the last word on a field. Model rows point to the finished constants, and related models
// often share one. This function makes the commonest Setup, which cuts from the origin at 9600
// baud with 1016 steps unless told otherwise.
constexpr Setup FromOrigin(long baud = 9600, long flow = 1, long steps = 1016, Steps laser = {}) {
  return {.steps = steps, .mode = CutMode::Origin, .laser = laser, .baud = baud, .flow = flow};
}

constexpr ModelTraits Sign(ModelFlags controls, DialogGroups groups, PortKinds ports, const Setup& setup) {
  // Assumes a roll and marks found by hand. A machine with a mat, or one that finds its marks
  // itself, has to change that afterwards, as kSkyCut does.
  return {.flags = controls,
          .dialogGroups = groups,
          .portKinds = ports,
          .defaults = setup,
          .feedsRoll = true,
          .markKind = MarkKind::ByHand};
}

// Has to be wrapped around Sign, which sets ByHand. It leaves the dialog alone, so its callers
// also pass kGroupsWithoutMarks.
constexpr ModelTraits WithoutMarks(ModelTraits traits) {
  traits.markKind = MarkKind::None;
  return traits;
}

// The base of this brand. Several models use it as it is and the other sets are copied from it, so
// a change here reaches the whole of kNalbrooks.
constexpr ModelTraits kNalbrook =
    Plain(Sign(kPlainControls | SaveButton, kUsualGroups | CurveResolution, kUsb, FromOrigin()));
constexpr ModelTraits kThessel = Uncompensated(kNalbrook),
                      kGleamer3 = FindingMarks(kNalbrook, MarkLayouts::kMillimetre);
// Differs from the base by its 998 steps in place of 1016. A drawing of one inch is thus sent as
// 998 units.
constexpr ModelTraits kGleamer2 = With(kNalbrook, kUsb, FromOrigin(9600, 1, 998));
constexpr ModelTraits kMh = With(kNalbrook, kUsualPorts, FromOrigin());
constexpr ModelTraits kSc = With(kNalbrook, kUsb, FromOrigin(9600, 3));
// The same flow of 3 as kSc, but at 57600 baud, six times as fast.
constexpr ModelTraits kSc2 = With(kNalbrook, kUsb, FromOrigin(57600, 3));
constexpr ModelTraits kArdley = With(kNalbrook, kUsbOrQueue, FromOrigin(38400, 1, 1016, {1080, -730}));
// Both kOrmond and kOrmond3 are copied from this one, so they have Sensitivity as well. What
// kOrmond adds, allowsNegative, doesn't reach kOrmond3.
constexpr ModelTraits kOrmond2 = With(kArdley, [](ModelTraits& traits) { traits.dialogGroups |= Sensitivity; });
constexpr ModelTraits kOrmond = With(kOrmond2, [](ModelTraits& traits) { traits.allowsNegative = true; });
// The laser's offset is set after FindingMarks and replaces the {1080, -730} that came down from
// kArdley.
constexpr ModelTraits kOrmond3 = With(FindingMarks(kOrmond2, MarkLayouts::kOrmond3), [](ModelTraits& traits) {
  traits.defaults.laserOffset = {-952, 190};
  traits.mapsInPerspective = true;
});
// Rows give a name and traits and leave the ranges of the sliders to the defaults. "Gleamer I",
// "KESTRA", "TC" and "Quietcut" share kNalbrook; to change one of them alone, give it a set of its
// own.
constexpr CutterModel kNalbrooks[] = {
    {"Thessel", &kThessel},
    {"Gleamer I", &kNalbrook},
    {"Gleamer II", &kGleamer2},
    {"Gleamer III", &kGleamer3},
    {"MH", &kMh},
    {"KESTRA", &kNalbrook},
    {"SC", &kSc},
    {"SC2", &kSc2},
    {"Ardley", &kArdley},
    {"TC", &kNalbrook},
    {"ORMOND", &kOrmond},
    {"ORMOND2", &kOrmond2},
    {"ORMOND3", &kOrmond3},
    {"ORMOND3 SE", &kOrmond3},
    {"Quietcut", &kNalbrook},
};

constexpr ModelTraits kLiyu = Plain(Sign(kPlainControls | PrintAndCut, kUsualGroups, kUsb, FromOrigin()));
constexpr ModelTraits kLiyuTc = Uncompensated(kLiyu), kLiyuF = With(kLiyu, kUsb, FromOrigin(9600, 1, 998));
// This and the two sets below differ in their baud rate: 9600, 38400 and 57600. They are offered
// kUsbOrQueue, where the base has kUsb.
constexpr ModelTraits kLiyuHt = With(kLiyu, kUsbOrQueue, FromOrigin());
constexpr ModelTraits kLiyuHc = With(kLiyu, kUsbOrQueue, FromOrigin(38400));
constexpr ModelTraits kLiyuA = With(kLiyu, kUsbOrQueue, FromOrigin(57600));
// The TC alone has USB ids, given on its row, since the brand has none.
constexpr CutterModel kLiyus[] = {
    {"DF", &kLiyuF},    {"HC", &kLiyuHc},
    {"HC-AF", &kLiyuA}, {"HF", &kLiyuF},
    {"HT", &kLiyuHt},   {"SC-A", &kLiyuA},
    {"SC-AM", &kLiyuA}, {"SC-E", &kLiyu},
    {"SC-L", &kLiyu},   {.name = "TC", .traits = &kLiyuTc, .usbIds = UsbIds::kLiyuCdc},
    {"TC-A", &kLiyuA},  {"TC-AA", &kLiyuA},
};

// The names stand in the order of the tools, and their number has to match the toolCount of 2
// wherever they are used.
constexpr const char* kLeftAndRight[] = {"1 (L)", "2 (R)"};
constexpr ModelTraits kSkyCut =
    With(Plain(Sign(kPlainControls | PrintAndCut | CenterCutMode | SaveButton, kUsualGroups | OriginReset | SegmentY,
                    kUsualPorts | PortKinds::Tcp, {.baud = 115200, .tcpPort = 8080})),
         [](ModelTraits& traits) {
           // Replaces the whole set, so it comes first, and the lines below then change single
           // fields of the result. Put after them, it could undo what they set.
           traits = FindingMarks(traits, MarkLayouts::kSkyCut);
           traits.feedsRoll = false;  // it has a mat, too
           traits.allowsNegative = traits.gathersCuts = true;
           // Both start at speed 4 and pressure 80, which lie within the 1 to 12 and 1 to 160 of
           // the rows below.
           traits.cut = traits.draw = {4, 80};
           traits.materials = Presets::kSkyCut;
           traits.extras = ExtraValues::Cylinder;
         });
// One thing makes a D: a second tool, with names for both. The rest follows kSkyCut.
constexpr ModelTraits kSkyCutD = With(kSkyCut, [](ModelTraits& traits) {
  traits.toolCount = 2;
  traits.toolNames = kLeftAndRight;
});
// Copied from kSkyCut and not from kSkyCutD, so it has no second tool. It starts on TCP, which is
// among the ports it takes over, along with the TCP port 8080.
constexpr ModelTraits kSpangletcut = With(kSkyCut, [](ModelTraits& traits) {
  traits.defaults.afterCut = AfterCut::Nothing;
  traits.defaults.portKind = PortKind::Tcp;
  // The same speed and force as "Copy Paper" in its presets. A speed of 400 needs the wider
  // slider, 1 to 800, that its model row gives it.
  traits.cut = traits.draw = {400, 70};
  traits.materials = Presets::kSpangletcut;
  traits.squareMat = 15000;
  traits.address = "192.168.1.200";
});
// Keeps the two tools and the way of finding marks from kSkyCutD. The dialog groups are assigned
// anew, not added to, and so lose SegmentY.
constexpr ModelTraits kMoMo = With(kSkyCutD, [](ModelTraits& traits) {
  traits.dialogGroups = kUsualGroups | OriginReset;
  traits.portKinds = kUsbOrQueue | PortKinds::Tcp;
  traits.allowsNegative = traits.gathersCuts = false;
  traits.cut = traits.draw = {10, 50};
  traits.materials = Presets::kMoMo;
});
// kSlowJinka is for the "H", which is sold as a MoMo but doesn't share the traits of the other
// models there.
constexpr ModelTraits kJinka = OfRolls(Usual(DeviceKind::Plotter, Dialects::kJinka)), kSlowJinka = Slow(kJinka);
constexpr SliderRange kSkySpeeds{1, 12}, kSkyForces{1, 160};
constexpr CutterModel kSkyCuts[] = {
    Model("C", kSkyCut, kSkySpeeds, kSkyForces),
    Model("CX", kSkyCut, kSkySpeeds, kSkyForces),
    Model("D", kSkyCutD, kSkySpeeds, kSkyForces),
    Model("V", kSkyCut, kSkySpeeds, kSkyForces),
};
constexpr CutterModel kSpangletcuts[] = {Model("Spangletcut", kSpangletcut, {1, 800}, {1, 800})};
constexpr CutterModel kMoMos[] = {
    Model("H", kSlowJinka, kSkySpeeds, kSkyForces),
    Model("MM-CAH", kMoMo, kSkySpeeds, kSkyForces),
    Model("MM-VAD", kMoMo, kSkySpeeds, kSkyForces),
    Model("MM-VAH", kMoMo, kSkySpeeds, kSkyForces),
};
constexpr CutterModel kJinkas[] = {Model("JK", kJinka, kWideSpeeds, kWideForces)};

constexpr ModelTraits kWessmar = OfRolls(Usual(DeviceKind::Wessmar, Dialects::kWessmar)),
                      kWessmarA = FindingMarks(kWessmar, MarkLayouts::kMillimetre);
// Starts again from Usual rather than from kWessmar, so as not to take over what OfRolls does:
// this one cuts sheets.
constexpr ModelTraits kWessmarSheet =
    FindingMarks(Usual(DeviceKind::Wessmar, Dialects::kWessmar), MarkLayouts::kWessmarSheet);
constexpr ModelTraits kWessmarB = FindingMarks(kWessmar, MarkLayouts::kWessmarDiscs);
constexpr CutterModel kWessmars[] = {
    Model("WESSMAR-L", kWessmar, kWideSpeeds, kWideForces),
    Model("WESSMAR-A", kWessmarA, kWideSpeeds, kWideForces),
    Model("WESSMAR-A2", kWessmarA, kWideSpeeds, kWideForces),
    Model("Sheet Cutter", kWessmarSheet, kWideSpeeds, kWideForces),
    Model("WESSMAR-BCut", kWessmarB, kWideSpeeds, kWideForces),
};

constexpr ModelTraits AmCoZa(CommandLanguage language, long steps, long baud, long flow) {
  // The language decides both the default in the Setup and the dialect, so the two can't disagree.
  // A caller that changes the language later must change the dialect as well.
  return Speaking(Sign(kPlainControls | CenterCutMode | SaveButton, kUsualGroups, kUsualPorts | PortKinds::Tcp,
                       {.steps = steps, .language = language, .sendsSpeed = true, .baud = baud, .flow = flow}),
                  language == Dmpl ? Dialects::kAmCoZaDmpl : Dialects::kAmCoZaHpgl, DeviceKind::AmCoZa);
}
constexpr ModelTraits kAmDmpl = AmCoZa(Dmpl, 1000, 9600, 12), kAmHpgl = AmCoZa(Hpgl, 1000, 9600, 12);
// Both use 38400 baud, but they differ in steps, 1000 against 1016, and in flow, 12 against 8.
constexpr ModelTraits kAmPrinter = AmCoZa(Hpgl, 1000, 38400, 12), kAmSmart = AmCoZa(Hpgl, 1016, 38400, 8);
constexpr ModelTraits kAmAuto = With(FindingMarks(AmCoZa(Dmpl, 1016, 38400, 8), MarkLayouts::kMillimetre),
                                     [](ModelTraits& traits) { traits.dialogGroups |= SegmentY; });
// Language and dialect change together, because kAmAuto was made for DMPL. Steps, baud, flow and
// the SegmentY group stay as they were.
constexpr ModelTraits kFlatCut = With(kAmAuto, [](ModelTraits& traits) {
  traits.defaults.language = Hpgl;
  traits.dialect = &Dialects::kFlatCut;
  traits.feedsRoll = false;
  traits.markLayout = &MarkLayouts::kWessmarDiscs;
  traits.toolCount = 2;
  traits.toolNames = kLeftAndRight;
});
constexpr auto kAmCoZas = [] {
  // The rows give just a name and traits; the loop below fills in the rest, so a new row needs
  // nothing more.
  auto models = std::to_array<CutterModel>(
      {{"AM-Generic DMPL", &kAmDmpl},   {"AM-Generic HPGL", &kAmHpgl},    {"V-Series V-360", &kAmPrinter},
       {"V-Series V-800", &kAmPrinter}, {"V-Series V-850", &kAmHpgl},     {"V-Series V-1120", &kAmPrinter},
       {"V-Series V-1130", &kAmHpgl},   {"V-Series V-1330", &kAmHpgl},    {"V-Series V-1360", &kAmPrinter},
       {"V-Series V-1660", &kAmHpgl},   {"V-Series V-1700", &kAmPrinter}, {"V-Smart V3-440", &kAmSmart},
       {"V-Smart V3-740", &kAmSmart},   {"V-Smart V3-1080", &kAmSmart},   {"V-Smart V3-1310", &kAmSmart},
       {"V-Smart V3-1660", &kAmSmart},  {"V-Smart+ V3-1360", &kAmAuto},   {"V-Smart+ V3-1660", &kAmAuto},
       {"V-Auto V6-900", &kAmAuto},     {"V-Auto V6-1500", &kAmAuto},     {"V-Auto V6-1800", &kAmAuto},
       {"FlatCUT", &kFlatCut}});
  // Gives the same wide ranges to the whole table. It also overwrites a range written in a row, so
  // a model that needs its own must be set after this loop.
  for (CutterModel& model : models) model.speeds = kWideSpeeds, model.pressures = kWideForces;
  return models;
}();

constexpr ModelTraits kIoline = Speaking(Sign(kPlainControls, kUsualGroups, kUsb, FromOrigin()), Dialects::kIoline);
constexpr CutterModel kIolines[] = {
    {"600Ae", &kIoline},  {"Classic", &kIoline}, {"LP", &kIoline},       {"SmartTrac", &kIoline},
    {"Studio", &kIoline}, {"Summit", &kIoline},  {"Super 88", &kIoline},
};

constexpr ModelTraits kVicSign = OfRolls(Slow(Usual(DeviceKind::Plotter, Dialects::kVicSign)));
constexpr CutterModel kVicSigns[] = {
    {"HL", &kVicSign},  {"HP", &kVicSign}, {"HS", &kVicSign},  {"HSF", &kVicSign},
    {"HSQ", &kVicSign}, {"HW", &kVicSign}, {"HWF", &kVicSign}, {"HWQ", &kVicSign},
};

// Offset and overcut are set in the lambda, since Sign has no parameters for them. kLarken and
// kTrelwickTc replace both, 15 and 51, with 12 and 40.
constexpr ModelTraits kAshmere =
    With(Speaking(Sign(kPlainControls, kUsualGroups, kWires | PortKinds::Bluetooth,
                       {.language = Dmpl, .mode = CutMode::Origin, .flow = 8, .port = PortKind::Serial}),
                  Dialects::kTrelwick, DeviceKind::Trelwick),
         [](ModelTraits& traits) { traits.bladeOffset = 15, traits.overcut = 51; });
constexpr ModelTraits kLarken = With(FindingMarks(kAshmere, MarkLayouts::kAutoScan), [](ModelTraits& traits) {
  // The nominal steps and those of both axes are separate fields. They must agree, or drawings
  // would come out in the wrong size, so the three are set to 800 together.
  traits.defaults.nominalSteps = 800;
  traits.defaults.stepsPerInch = {800, 800};
  traits.defaults.line.baud = 38400;
  traits.bladeOffset = 12, traits.overcut = 40;
});
// Has the same offset and overcut as kLarken but is copied from kAshmere, so it keeps the steps
// and the baud rate of that one.
constexpr ModelTraits kTrelwickTc = With(FindingMarks(kAshmere, MarkLayouts::kMillimetre), [](ModelTraits& traits) {
  traits.dialect = &Dialects::kTrelwickTc;
  traits.scansWithJob = true;
  traits.bladeOffset = 12, traits.overcut = 40;
});
constexpr CutterModel kTrelwicks[] = {
    {"ASHMERE", &kAshmere},
    {"LARKEN720", &kLarken},
    {"LARKEN720S", &kLarken},
    {"TC", &kTrelwickTc},
};

// Speeds are shown in mm/s; the sliders of both models run from 1 to 19.
constexpr ModelTraits kSaga = With(Speaking(Sign(kPlainControls | PrintAndCut, kUsualGroups, kUsbOrQueue,
                                                 {.laser = kUsualLaser, .sendsSpeed = true, .baud = 38400}),
                                            Dialects::kSaga, DeviceKind::Saga),
                                   [](ModelTraits& traits) { traits.speed.format = "%dmm/s"; });
// LocalServer has to be among these kinds, since kSagaArms gives its address for that one.
constexpr PortKinds kServerOrLine = kUsb | PortKinds::Tcp | PortKinds::LocalServer;
// The Setup is passed as a whole, so sendsSpeed and the 38400 baud of kSaga are written again.
// Left out here, they would go back to the defaults of Setup.
constexpr ModelTraits kSagaArms = With(With(FindingMarks(kSaga, MarkLayouts::kOrmond3), kServerOrLine,
                                            {.laser = {-825, 190}, .sendsSpeed = true, .baud = 38400, .tcpPort = 9101}),
                                       [](ModelTraits& traits) {
                                         traits.dialogGroups |= Sensitivity;
                                         traits.dialect = &Dialects::kSagaArms;
                                         traits.mapsInPerspective = true;
                                         traits.scanHint = "scan_origin";
                                         traits.address = "127.0.0.1";
                                         traits.addressKind = PortKind::LocalServer;
                                       });
constexpr CutterModel kSagas[] = {
    Model("Saga", kSaga, {1, 19}, kWideForces),
    Model("Saga ARMS", kSagaArms, {1, 19}, kWideForces),
};

// For machines without a use for marks. The mark kind is a separate field: kRabbit and kRamtin
// take these groups but keep the ByHand that Sign sets.
constexpr DialogGroups kGroupsWithoutMarks = kUsualGroups & ~Marks;
constexpr ModelTraits kPixMax = Plain(Sign(kPlainControls, kUsualGroups | CurveResolution, kUsbOrQueue, FromOrigin()));
constexpr ModelTraits kRedsail = Uncompensated(Plain(Sign(kPlainControls, kUsualGroups, kWires, FromOrigin(9600, 8))));
// InDmpl goes around Plain, so DMPL has the last word on the language. The machine starts on its
// serial port, at 38400 baud.
constexpr ModelTraits kBrulo = InDmpl(Plain(
    Sign(kPlainControls | CenterCutMode, kUsualGroups, kWires, {.baud = 38400, .flow = 1, .port = PortKind::Serial})));
constexpr ModelTraits kRheinstern =
    Uncompensated(Plain(Sign(kPlainControls | PrintAndCut, kUsualGroups, kUsb, FromOrigin(9600, 1, 1000))));
constexpr ModelTraits kSignMax = Uncompensated(Plain(Sign(kPlainControls, kUsualGroups, kUsb, FromOrigin(9600, 8))));
// The empty braces leave each line and step value at the default of Setup. Its dialog is cut down
// to two groups, Resolution and Jog.
constexpr ModelTraits kAsc365 = Speaking(Sign(kPlainControls, Resolution | Jog, kUsb, {}), Dialects::kAsc365);
constexpr ModelTraits kRabbit = Speaking(Sign(kPlainControls | PrintAndCut | CenterCutMode, kGroupsWithoutMarks,
                                              kUsbOrQueue, {.laser = kNearLaser, .sendsSpeed = true}),
                                         Dialects::kRabbit);
// Marks are left out twice, once from the dialog through its groups and once from the traits
// through WithoutMarks.
constexpr ModelTraits kRoskfeldter =
    WithoutMarks(Plain(Sign(kBareControls, kGroupsWithoutMarks, kUsb,
                            {.language = Hpgl, .mode = CutMode::Origin, .laser = kNearLaser, .flow = 6})));
constexpr LanguageRow kRamtinLanguages[] = {{Dmpl, &Dialects::kRamtinDmpl}};
// The brackets matter: speed, force, offset and overcut are first taken out of the bare controls,
// and PrintAndCut is added to what remains.
constexpr ModelTraits kRamtin =
    With(Speaking(Sign((kBareControls & ~(SpeedAndForce | BladeOffsetBox | OvercutBox)) | PrintAndCut,
                       kGroupsWithoutMarks, kUsb, {.language = Hpgl, .laser = kNearLaser}),
                  Dialects::kRamtinHpgl),
         [](ModelTraits& traits) { traits.languages = kRamtinLanguages; });
constexpr ModelTraits kGerCutter =
    WithoutMarks(Speaking(Sign(kBareControls, kGroupsWithoutMarks, kUsb, {.laser = kNearLaser}), Dialects::kGerCutter));
// Takes its feed and mark settings from Usual and OfRolls rather than from Sign, so changes to
// Sign don't reach it.
constexpr ModelTraits kGoldcut = OfRolls(Plain(Usual(DeviceKind::PlainHpgl)));

constexpr CutterModel kPixMaxes[] = {{"721", &kPixMax}};
constexpr CutterModel kRedsails[] = {Model("RS", kRedsail, {1, 60}, {1, 50})};
constexpr CutterModel kBrulos[] = {Model("BRULO-SL", kBrulo, kWideSpeeds, kWideForces)};
constexpr CutterModel kRheinsterns[] = {{"RheinsternLB", &kRheinstern}};
constexpr CutterModel kSignMaxes[] = {{"SM", &kSignMax}};
constexpr CutterModel kAsc365s[] = {{"ASC-1", &kAsc365}};
constexpr CutterModel kRabbits[] = {
    {"HX-G", &kRabbit},
    {"HX-N", &kRabbit},
};
constexpr CutterModel kRoskfeldters[] = {{.name = "RF2000", .traits = &kRoskfeldter, .fileName = "MasterRF"}};
// Three names with one set of traits and one file name, so whatever is looked up by file name is
// the same for the three.
constexpr CutterModel kRamtins[] = {
    {.name = "UK360", .traits = &kRamtin, .fileName = "Ramtin"},
    {.name = "UK720", .traits = &kRamtin, .fileName = "Ramtin"},
    {.name = "UK1350", .traits = &kRamtin, .fileName = "Ramtin"},
};
constexpr CutterModel kGerCutters[] = {{.name = "PRO", .traits = &kGerCutter, .fileName = "Ger"}};
constexpr CutterModel kGoldcuts[] = {{"JK", &kGoldcut}};

// Brands with USB ids are written field by field, and those without go through Brand(). To give
// ids to one of the latter, write its row out like the one for "SkyCut", or put the ids on a
// model, as the TC of Liyu does.
constexpr CutterBrand kBrands[] = {
    {.company = "AM.CO.ZA", .shortName = "amcoza", .ids = {1, 3}, .models = kAmCoZas, .usbIds = UsbIds::kAmCoZa},
    Brand("ASC365", "ASC365", {6, 9}, kAsc365s),
    Brand("Brulo", "brulo", {27, 45}, kBrulos, {MatLook::Grey}, Housing::Usual),
    Brand("Gercutter", "Gercutter", {41, 40}, kGerCutters, {MatLook::Grey}, Housing::Usual),
    {.company = "Goldcut", .shortName = "goldcut", .ids = {42, 41}, .models = kGoldcuts, .usbIds = UsbIds::kGoldcut},
    Brand("Ioline", "ioline", {48, 53}, kIolines),
    Brand("Jinka", "jinka", {50, 55}, kJinkas, {MatLook::Grey}, Housing::Usual),
    Brand("Liyu", "liyu", {56, 64}, kLiyus, {MatLook::Grey, "LIYU"}),
    Brand("Master Roskfeldter", "masterroskfeldter", {59, 68}, kRoskfeldters, {MatLook::Plain, ""}),
    Brand("MoMo", "momo", {60, 70}, kMoMos, {MatLook::Grey, "MOMO"}, Housing::Usual),
    Brand("Nalbrook", "nalbrook", {102, 125}, kNalbrooks, {MatLook::Nalbrook}),
    Brand("PixMax", "pixmax", {70, 83}, kPixMaxes, {MatLook::Grey}, Housing::Usual),
    Brand("Rabbit", "Rabbit", {76, 89}, kRabbits),
    Brand("Ramtin", "ramtin", {77, 90}, kRamtins, {MatLook::Grey}, Housing::Usual),
    Brand("Redsail", "redsail", {78, 91}, kRedsails),
    Brand("Rheinstern", "rheinstern", {80, 93}, kRheinsterns, {MatLook::Grey}, Housing::Usual),
    Brand("Saga", "saga", {83, 96}, kSagas, {MatLook::Grey}, Housing::Usual),
    Brand("SignMax", "signmax", {86, 100}, kSignMaxes, {MatLook::Grey}, Housing::Usual),
    {.company = "SkyCut", .shortName = "skycut", .ids = {33, 118}, .models = kSkyCuts, .usbIds = UsbIds::kSkyCut},
    Brand("Spangletcut", "spangletcut", {73, 127}, kSpangletcuts, {MatLook::Grey}, Housing::Usual),
    Brand("Trelwick", "trelwick", {47, 51}, kTrelwicks),
    Brand("VicSign", "vicsign", {105, 130}, kVicSigns, {MatLook::Grey}, Housing::Usual),
    Brand("Wessmar", "wessmar", {100, 122}, kWessmars),
};

}  // namespace

// The span refers to the constant table itself, so it stays valid for the life of the program and
// nothing needs to be freed.
std::span<const CutterBrand> ZR_SignBrands() { return kBrands; }
