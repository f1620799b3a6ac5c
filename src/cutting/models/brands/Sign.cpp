// Vinyl cutters for sign makers, most of them driven with plain HPGL.
#include "cutting/models/brands/Brands.h"
#include "cutting/models/brands/Presets.h"
#include "cutting/models/brands/Traits.h"
#include "cutting/models/brands/UsbIds.h"

namespace {

using enum CommandLanguage;
using enum DeviceKind;

constexpr PortKinds kUsb = PortKinds::Usb, kUsbOrQueue = kUsb | PortKinds::Printer;

constexpr Setup FromOrigin(long baud = 9600, long flow = 1, long steps = 1016, Steps laser = {}) {
  return {.steps = steps, .mode = CutMode::Origin, .laser = laser, .baud = baud, .flow = flow};
}

constexpr ModelTraits Sign(DeviceKind device, unsigned flags, unsigned groups, PortKinds ports, const Setup& setup) {
  const ModelTraits traits{.device = device,
                           .flags = ModelFlags(flags),
                           .dialogGroups = DialogGroups(groups),
                           .portKinds = ports,
                           .defaults = setup,
                           .markKind = MarkKind::ByHand};
  return device == PlainHpgl ? Plain(traits) : traits;
}

constexpr ModelTraits WithoutMarks(ModelTraits traits) {
  traits.markKind = MarkKind::None;
  return traits;
}

constexpr ModelTraits kNalbrook = Sign(PlainHpgl, 0x102E0D7F, 0x8207, kUsb, FromOrigin());
constexpr ModelTraits kThessel = Uncompensated(kNalbrook),
                      kGleamer3 = FindingMarks(kNalbrook, MarkLayoutId::Millimetre);
constexpr ModelTraits kGleamer2 = With(kNalbrook, kUsb, FromOrigin(9600, 1, 998));
constexpr ModelTraits kMh = With(kNalbrook, PortKinds(0x43), FromOrigin());
constexpr ModelTraits kSc = With(kNalbrook, kUsb, FromOrigin(9600, 3));
constexpr ModelTraits kSc2 = With(kNalbrook, kUsb, FromOrigin(57600, 3));
constexpr ModelTraits kArdley = With(kNalbrook, kUsbOrQueue, FromOrigin(38400, 1, 1016, {1080, -730}));
constexpr ModelTraits kOrmond2 = With(kArdley, [](ModelTraits& its) { its.dialogGroups |= DialogGroups::Sensitivity; });
constexpr ModelTraits kOrmond = With(kOrmond2, [](ModelTraits& its) { its.allowsNegative = true; });
constexpr ModelTraits kOrmond3 = With(FindingMarks(kOrmond2, MarkLayoutId::Ormond3), [](ModelTraits& its) {
  its.defaults.laserOffset = {-952, 190};
  its.mapsInPerspective = true;
});
constexpr CutterModel kNalbrooks[] = {{"Thessel", &kThessel},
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
                                      {"Quietcut", &kNalbrook}};

constexpr ModelTraits kLiyu = Sign(PlainHpgl, 0x100E2D7F, 0x8007, kUsb, FromOrigin());
constexpr ModelTraits kLiyuTc = Uncompensated(kLiyu), kLiyuF = With(kLiyu, kUsb, FromOrigin(9600, 1, 998));
constexpr ModelTraits kLiyuHt = With(kLiyu, kUsbOrQueue, FromOrigin());
constexpr ModelTraits kLiyuHc = With(kLiyu, kUsbOrQueue, FromOrigin(38400));
constexpr ModelTraits kLiyuA = With(kLiyu, kUsbOrQueue, FromOrigin(57600));
constexpr CutterModel kLiyus[] = {{"DF", &kLiyuF},    {"HC", &kLiyuHc},
                                  {"HC-AF", &kLiyuA}, {"HF", &kLiyuF},
                                  {"HT", &kLiyuHt},   {"SC-A", &kLiyuA},
                                  {"SC-AM", &kLiyuA}, {"SC-E", &kLiyu},
                                  {"SC-L", &kLiyu},   {.name = "TC", .traits = &kLiyuTc, .usbIds = UsbIds::kLiyuCdc},
                                  {"TC-A", &kLiyuA},  {"TC-AA", &kLiyuA}};

constexpr const char* kLeftAndRight[] = {"1 (L)", "2 (R)"};
constexpr ModelTraits kSkyCut = With(
    Sign(PlainHpgl, 0x162EBD7F, 0x4808007, PortKinds(0x63), {.baud = 115200, .tcpPort = 8080}), [](ModelTraits& its) {
      its = FindingMarks(its, MarkLayoutId::SkyCut);
      its.allowsNegative = its.gathersCuts = true;
      its.cutSpeed = its.drawSpeed = 4;
      its.cutPressure = its.drawPressure = 80;
      its.materials = Presets::kSkyCut;
      its.extras = ExtraValues::Cylinder;
    });
constexpr ModelTraits kSkyCutD = With(kSkyCut, [](ModelTraits& its) {
  its.toolCount = 2;
  its.toolNames = kLeftAndRight;
});
constexpr ModelTraits kSpangletcut = With(kSkyCut, [](ModelTraits& its) {
  its.defaults.afterCut = AfterCut::Nothing;
  its.defaults.portKind = PortKind::Tcp;
  its.cutSpeed = its.drawSpeed = 400;
  its.cutPressure = its.drawPressure = 70;
  its.materials = Presets::kSpangletcut;
  its.address = "192.168.1.200";
});
constexpr ModelTraits kMoMo = With(kSkyCutD, [](ModelTraits& its) {
  its.dialogGroups = DialogGroups(0x808007);
  its.portKinds = PortKinds(0x61);
  its.allowsNegative = its.gathersCuts = false;
  its.cutSpeed = its.drawSpeed = 10;
  its.cutPressure = its.drawPressure = 50;
  its.materials = Presets::kMoMo;
});
constexpr ModelTraits kJinka = Usual(Jinka), kSlowJinka = Slow(kJinka);
constexpr SliderRange kSkySpeeds{1, 12}, kSkyForces{1, 160};
constexpr CutterModel kSkyCuts[] = {{"C", &kSkyCut, kSkySpeeds, kSkyForces},
                                    {"CX", &kSkyCut, kSkySpeeds, kSkyForces},
                                    {"D", &kSkyCutD, kSkySpeeds, kSkyForces},
                                    {"V", &kSkyCut, kSkySpeeds, kSkyForces}};
constexpr CutterModel kSpangletcuts[] = {{"Spangletcut", &kSpangletcut, {1, 800}, {1, 800}}};
constexpr CutterModel kMoMos[] = {{"H", &kSlowJinka, kSkySpeeds, kSkyForces},
                                  {"MM-CAH", &kMoMo, kSkySpeeds, kSkyForces},
                                  {"MM-VAD", &kMoMo, kSkySpeeds, kSkyForces},
                                  {"MM-VAH", &kMoMo, kSkySpeeds, kSkyForces}};
constexpr CutterModel kJinkas[] = {{"JK", &kJinka, kWideSpeeds, kWideForces}};

constexpr ModelTraits kWessmar = Usual(Wessmar), kWessmarA = FindingMarks(kWessmar, MarkLayoutId::Millimetre);
constexpr ModelTraits kWessmarSheet = FindingMarks(kWessmar, MarkLayoutId::WessmarSheet);
constexpr ModelTraits kWessmarB = FindingMarks(kWessmar, MarkLayoutId::WessmarDiscs);
constexpr CutterModel kWessmars[] = {{"WESSMAR-L", &kWessmar, kWideSpeeds, kWideForces},
                                     {"WESSMAR-A", &kWessmarA, kWideSpeeds, kWideForces},
                                     {"WESSMAR-A2", &kWessmarA, kWideSpeeds, kWideForces},
                                     {"Sheet Cutter", &kWessmarSheet, kWideSpeeds, kWideForces},
                                     {"WESSMAR-BCut", &kWessmarB, kWideSpeeds, kWideForces}};

constexpr ModelTraits AmCoZaOf(CommandLanguage language, long steps, long baud, long flow) {
  return Sign(AmCoZa, 0x102E8D7F, 0x8007, PortKinds(0x63),
              {.steps = steps, .language = language, .sendsSpeed = true, .baud = baud, .flow = flow});
}
constexpr ModelTraits kAmDmpl = AmCoZaOf(Dmpl, 1000, 9600, 12), kAmHpgl = AmCoZaOf(Hpgl, 1000, 9600, 12);
constexpr ModelTraits kAmPrinter = AmCoZaOf(Hpgl, 1000, 38400, 12), kAmSmart = AmCoZaOf(Hpgl, 1016, 38400, 8);
constexpr ModelTraits kAmAuto = With(FindingMarks(AmCoZaOf(Dmpl, 1016, 38400, 8), MarkLayoutId::Millimetre),
                                     [](ModelTraits& its) { its.dialogGroups |= DialogGroups::SegmentY; });
constexpr ModelTraits kFlatCut = With(kAmAuto, [](ModelTraits& its) {
  its.defaults.language = Hpgl;
  its.markLayout = MarkLayoutId::WessmarDiscs;
  its.toolCount = 2;
  its.toolNames = kLeftAndRight;
});
constexpr auto kAmCoZas = [] {
  auto models = std::to_array<CutterModel>(
      {{"AM-Generic DMPL", &kAmDmpl},   {"AM-Generic HPGL", &kAmHpgl},    {"V-Series V-360", &kAmPrinter},
       {"V-Series V-800", &kAmPrinter}, {"V-Series V-850", &kAmHpgl},     {"V-Series V-1120", &kAmPrinter},
       {"V-Series V-1130", &kAmHpgl},   {"V-Series V-1330", &kAmHpgl},    {"V-Series V-1360", &kAmPrinter},
       {"V-Series V-1660", &kAmHpgl},   {"V-Series V-1700", &kAmPrinter}, {"V-Smart V3-440", &kAmSmart},
       {"V-Smart V3-740", &kAmSmart},   {"V-Smart V3-1080", &kAmSmart},   {"V-Smart V3-1310", &kAmSmart},
       {"V-Smart V3-1660", &kAmSmart},  {"V-Smart+ V3-1360", &kAmAuto},   {"V-Smart+ V3-1660", &kAmAuto},
       {"V-Auto V6-900", &kAmAuto},     {"V-Auto V6-1500", &kAmAuto},     {"V-Auto V6-1800", &kAmAuto},
       {"FlatCUT", &kFlatCut}});
  for (CutterModel& model : models) model.speeds = kWideSpeeds, model.pressures = kWideForces;
  return models;
}();

constexpr ModelTraits kIoline = Sign(Ioline, 0x100E0D7F, 0x8007, kUsb, FromOrigin());
constexpr CutterModel kIolines[] = {{"600Ae", &kIoline},     {"Classic", &kIoline}, {"LP", &kIoline},
                                    {"SmartTrac", &kIoline}, {"Studio", &kIoline},  {"Summit", &kIoline},
                                    {"Super 88", &kIoline}};

constexpr ModelTraits kVicSign = Slow(Usual(VicSign));
constexpr CutterModel kVicSigns[] = {{"HL", &kVicSign},  {"HP", &kVicSign}, {"HS", &kVicSign},  {"HSF", &kVicSign},
                                     {"HSQ", &kVicSign}, {"HW", &kVicSign}, {"HWF", &kVicSign}, {"HWQ", &kVicSign}};

constexpr ModelTraits kAshmere =
    With(Sign(Trelwick, 0x100E0D7F, 0x8007, PortKinds(0xB),
              {.language = Dmpl, .mode = CutMode::Origin, .flow = 8, .port = PortKind::Serial}),
         [](ModelTraits& its) { its.bladeOffset = 15, its.overcut = 51; });
constexpr ModelTraits kTrelwickTc = With(FindingMarks(kAshmere, MarkLayoutId::Millimetre),
                                         [](ModelTraits& its) { its.bladeOffset = 12, its.overcut = 40; });
constexpr ModelTraits kLarken = With(kTrelwickTc, [](ModelTraits& its) {
  its.defaults.nominalSteps = 800;
  its.defaults.stepsPerInch = {800, 800};
  its.defaults.line.baud = 38400;
  its.markLayout = MarkLayoutId::AutoScan;
});
constexpr CutterModel kTrelwicks[] = {
    {"ASHMERE", &kAshmere}, {"LARKEN720", &kLarken}, {"LARKEN720S", &kLarken}, {"TC", &kTrelwickTc}};

constexpr ModelTraits kSaga = With(Sign(Saga, 0x100E2D7B, 0x8007, kUsbOrQueue, {.laser = kUsualLaser, .baud = 38400}),
                                   [](ModelTraits& its) { its.speed.format = "%dmm/s"; });
constexpr ModelTraits kSagaArms = With(With(FindingMarks(kSaga, MarkLayoutId::Ormond3), PortKinds(0x421),
                                            {.laser = {-825, 190}, .baud = 38400, .tcpPort = 9101}),
                                       [](ModelTraits& its) {
                                         its.dialogGroups |= DialogGroups::Sensitivity;
                                         its.mapsInPerspective = true;
                                         its.address = "127.0.0.1";
                                         its.addressKind = PortKind::LocalServer;
                                       });
constexpr CutterModel kSagas[] = {{"Saga", &kSaga, {1, 19}, kWideForces},
                                  {"Saga ARMS", &kSagaArms, {1, 19}, kWideForces}};

constexpr ModelTraits kPixMax = Sign(PlainHpgl, 0x100E0D7F, 0x8207, kUsbOrQueue, FromOrigin());
constexpr ModelTraits kRedsail =
    Uncompensated(Sign(PlainHpgl, 0x160E1D7F, 0x8007, PortKinds(0x3), FromOrigin(9600, 8)));
constexpr ModelTraits kBrulo = Sign(PlainHpgl, 0x100E8D7F, 0x8007, PortKinds(0x3),
                                    {.language = Dmpl, .baud = 38400, .flow = 1, .port = PortKind::Serial});
constexpr ModelTraits kRheinstern = Uncompensated(Sign(PlainHpgl, 0x100E2D7F, 0x8007, kUsb, FromOrigin(9600, 1, 1000)));
constexpr ModelTraits kSignMax = Uncompensated(Sign(PlainHpgl, 0x160E1D7F, 0x8007, kUsb, FromOrigin(9600, 8)));
constexpr ModelTraits kAsc365 = Sign(Asc365, 0x100E0D7B, 0x8001, kUsb, {});
constexpr ModelTraits kRabbit = Sign(Rabbit, 0x100EAD7B, 0x8003, kUsbOrQueue, {.laser = kNearLaser});
constexpr ModelTraits kRoskfeldter = WithoutMarks(Sign(
    PlainHpgl, 0xC0D7B, 0x8003, kUsb, {.language = Hpgl, .mode = CutMode::Origin, .laser = kNearLaser, .flow = 6}));
constexpr ModelTraits kRamtin = Sign(Ramtin, 0xC213B, 0x8003, kUsb, {.language = Hpgl, .laser = kNearLaser});
constexpr ModelTraits kGerCutter = WithoutMarks(Sign(GerCutter, 0xC0D7B, 0x8003, kUsb, {.laser = kNearLaser}));
constexpr ModelTraits kGoldcut = Plain(Usual(PlainHpgl));

constexpr CutterModel kPixMaxes[] = {{"721", &kPixMax}};
constexpr CutterModel kRedsails[] = {{"RS", &kRedsail, {1, 60}, {1, 50}}};
constexpr CutterModel kBrulos[] = {{"BRULO-SL", &kBrulo, kWideSpeeds, kWideForces}};
constexpr CutterModel kRheinsterns[] = {{"RheinsternLB", &kRheinstern}};
constexpr CutterModel kSignMaxes[] = {{"SM", &kSignMax}};
constexpr CutterModel kAsc365s[] = {{"ASC-1", &kAsc365}};
constexpr CutterModel kRabbits[] = {{"HX-G", &kRabbit}, {"HX-N", &kRabbit}};
constexpr CutterModel kRoskfeldters[] = {{"RF2000", &kRoskfeldter, {}, {}, "MasterRF"}};
constexpr CutterModel kRamtins[] = {{"UK360", &kRamtin, {}, {}, "Ramtin"},
                                    {"UK720", &kRamtin, {}, {}, "Ramtin"},
                                    {"UK1350", &kRamtin, {}, {}, "Ramtin"}};
constexpr CutterModel kGerCutters[] = {{"PRO", &kGerCutter, {}, {}, "Ger"}};
constexpr CutterModel kGoldcuts[] = {{"JK", &kGoldcut}};

constexpr CutterBrand kBrands[] = {
    {"AM.CO.ZA", "amcoza", 1, 3, kAmCoZas, 0, UsbIds::kAmCoZa},
    {"ASC365", "ASC365", 6, 9, kAsc365s},
    {"Brulo", "brulo", 27, 45, kBrulos},
    {"Gercutter", "Gercutter", 41, 40, kGerCutters},
    {"Goldcut", "goldcut", 42, 41, kGoldcuts, 0, UsbIds::kGoldcut},
    {"Ioline", "ioline", 48, 53, kIolines},
    {"Jinka", "jinka", 50, 55, kJinkas},
    {"Liyu", "liyu", 56, 64, kLiyus},
    {"Master Roskfeldter", "masterroskfeldter", 59, 68, kRoskfeldters},
    {"MoMo", "momo", 60, 70, kMoMos},
    {"Nalbrook", "nalbrook", 102, 125, kNalbrooks},
    {"PixMax", "pixmax", 70, 83, kPixMaxes},
    {"Rabbit", "Rabbit", 76, 89, kRabbits},
    {"Ramtin", "ramtin", 77, 90, kRamtins},
    {"Redsail", "redsail", 78, 91, kRedsails},
    {"Rheinstern", "rheinstern", 80, 93, kRheinsterns},
    {"Saga", "saga", 83, 96, kSagas},
    {"SignMax", "signmax", 86, 100, kSignMaxes},
    {"SkyCut", "skycut", 33, 118, kSkyCuts, 0, UsbIds::kSkyCut},
    {"Spangletcut", "spangletcut", 73, 127, kSpangletcuts},
    {"Trelwick", "trelwick", 47, 51, kTrelwicks},
    {"VicSign", "vicsign", 105, 130, kVicSigns},
    {"Wessmar", "wessmar", 100, 122, kWessmars},
};

}  // namespace

std::span<const CutterBrand> ZR_SignBrands() { return kBrands; }
