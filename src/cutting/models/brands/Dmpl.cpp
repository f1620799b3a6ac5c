// Madrel, and the brands whose cutters are akin to its own.
#include "cutting/models/brands/Axes.h"
#include "cutting/models/brands/Brands.h"
#include "cutting/models/brands/Presets.h"
#include "cutting/models/brands/Scales.h"
#include "cutting/models/brands/Traits.h"

namespace {

using Scales::kMillimetres;

constexpr SliderRange kSpeeds{1, 19}, kForces{1, 160};
constexpr PortKinds kUsbOrBluetooth = PortKinds::Usb | PortKinds::Bluetooth;
constexpr ValueScale kFifties = kMillimetres<Scales::Fifties>;

constexpr ModelTraits Scaled(ModelTraits traits, const ValueScale& speed) {
  traits.speed = speed;
  return traits;
}

constexpr ModelTraits kMadrel = Scaled(Slow(Usual(DeviceKind::Madrel)), kFifties),
                      kMadrelPro = FindingMarks(kMadrel, MarkLayoutId::Koala);
constexpr CutterModel kMadrels[] = {{"C12/24/48", &kMadrel, kSpeeds, kWideForces, "MadrelCx"},
                                    {"C12/24/48 Pro", &kMadrelPro, kSpeeds, kWideForces, "MadrelCxPro"},
                                    {"S24/48", &kMadrel, kSpeeds, kWideForces, "MadrelSx", 3}};

constexpr ModelTraits kKnk = Scaled(Slow(Usual(DeviceKind::Knk)), kFifties);
constexpr ModelTraits kMaxxAir = Scaled(Usual(DeviceKind::Knk), kMillimetres<Scales::MaxxAir>);
constexpr ModelTraits kZing = Scaled(kKnk, {.toDevice = Scales::Fifties});
constexpr ModelTraits kZingAir = With(kZing, [](ModelTraits& its) { its.originAtPointer = true; });
constexpr CutterModel kKnks[] = {{"Groove-E", &kKnk, kSpeeds, kWideForces},
                                 {"Maxx", &kKnk, kSpeeds, kWideForces},
                                 {"MaxxAir", &kMaxxAir, {1, 168}, kWideForces},
                                 {"XL", &kKnk, kSpeeds, kWideForces},
                                 {"Zing", &kZing, {1, 20}, kForces},
                                 {"Zing Air", &kZingAir, {1, 38}, kForces}};

constexpr ModelTraits kOrbit = {.device = DeviceKind::Madrel,
                                .flags = ModelFlags(0x360EBD7F),
                                .flags2 = ModelFlags2::SecondSpeedSlider,
                                .dialogGroups = DialogGroups(0x1808007),
                                .portKinds = kUsbOrBluetooth | PortKinds::Tcp,
                                .defaults = Setup{.sendsSpeed = true, .baud = 57600, .flow = 5, .tcpPort = 8080},
                                .allowsNegative = true,
                                .markKind = MarkKind::ByCutter,
                                .markLayout = MarkLayoutId::KnkOrbit,
                                .gathersCuts = true,
                                .cutSpeed = 10,
                                .cutPressure = 50,
                                .drawSpeed = 10,
                                .drawPressure = 50,
                                .materials = Presets::kOrbit,
                                .extras = ExtraValues::Orbit};
constexpr CutterModel kOrbits[] = {{"Orbit", &kOrbit, kSpeeds, kForces, "KNKOrbit"}};

constexpr const char* kForceTools[] = {"1 (left)", "2 (right)"};
constexpr ModelTraits kForce = {.device = DeviceKind::KnkForce,
                                .flags = ModelFlags(0x700EAD7F),
                                .flags2 = ModelFlags2(0x4F),
                                .dialogGroups = DialogGroups(0x10408005),
                                .portKinds = PortKinds::Tcp,
                                .defaults = {.laserOffset = {850, 228},
                                             .secondToolOffset = {0, 1778},
                                             .useSoftwareSpeed = true,
                                             .portKind = PortKind::Tcp,
                                             .line = {.baud = 57600, .flow = 5, .tcpPort = 54322}},
                                .axes = Axes::KnkForce,
                                .allowsNegative = true,
                                .markKind = MarkKind::ByHand,
                                .markLayout = MarkLayoutId::KnkForce,
                                .toolCount = 2,
                                .toolNames = kForceTools,
                                .gathersCuts = true,
                                .materials = Presets::kKnkForce,
                                .presetValues = ModelTraits().presetValues | PresetValues(0x6C00),
                                .extras = ExtraValues::KnkForce};
constexpr CutterModel kKnkForces[] = {{"Force", &kForce, {1, 40}, kWideForces, "KNKForce"}};

constexpr ModelTraits kTamber = {.device = DeviceKind::Koala,
                                 .flags = ModelFlags(0x060E3D7B),
                                 .dialogGroups = DialogGroups(0x800B),
                                 .portKinds = kUsbOrBluetooth | PortKinds::BluetoothLE,
                                 .defaults = Setup{.sendsSpeed = true, .baud = 38400},
                                 .allowsNegative = true,
                                 .markKind = MarkKind::ByCutter,
                                 .markLayout = MarkLayoutId::Koala,
                                 .gathersCuts = true,
                                 .cutSpeed = 4,
                                 .cutPressure = 50,
                                 .drawSpeed = 4,
                                 .drawPressure = 50,
                                 .speed = kFifties,
                                 .materials = Presets::kTamber};
constexpr ModelTraits kTamberManual = With(kTamber, [](ModelTraits& its) {
  its.dialogGroups = DialogGroups(0x8007);
  its.defaults.laserOffset = kUsualLaser;
  its.allowsNegative = its.gathersCuts = false;
  its.markKind = MarkKind::ByHand;
  its.markLayout = MarkLayoutId::Plain;
});
constexpr CutterModel kTambers[] = {{"TAMBER (AutoMark)", &kTamber, kSpeeds, kForces, "Tamber"},
                                    {"TAMBER (Manual)", &kTamberManual, kSpeeds, kForces, "TamberManual"}};
constexpr CutterModel kProtos[] = {{"proto", &kTamber, kSpeeds, kForces, "Tamber", -1, {}, "SZProto"}};
constexpr CutterModel kZgs[] = {{"eclips 2 ZG", &kTamber, kSpeeds, kForces, "Tamber", -1, {}, "Sizzix_eclips2zg"}};
constexpr CutterModel kMyDigiDis[] = {{"Curve", &kTamber, kSpeeds, kForces, nullptr, -1, {}, "MyDigiDi"},
                                      {"Pro", &kTamber, kSpeeds, kForces}};

constexpr ModelTraits kPrinter = With(kTamber, [](ModelTraits& its) {
  its.device = DeviceKind::MadrelPrinter;
  its.flags |= ModelFlags::SaveButton;
  its.flags2 = ModelFlags2::PagesBox;
  its.markLayout = MarkLayoutId::MadrelPrinter;
});
constexpr ModelTraits kPrinter2 = With(kPrinter, [](ModelTraits& its) { its.scansWithJob = its.repeatsSheets = true; });
constexpr CutterModel kPrinters[] = {{"PR", &kPrinter, kSpeeds, kForces}, {"PR2", &kPrinter2, kSpeeds, kForces}};

constexpr ModelTraits kCougar = {.device = DeviceKind::BlackCat,
                                 .flags = ModelFlags(0x160EBD7F),
                                 .dialogGroups = DialogGroups(0x8007),
                                 .portKinds = kUsbOrBluetooth,
                                 .defaults = Setup{.laser = kUsualLaser, .sendsSpeed = true, .baud = 38400, .flow = 5},
                                 .allowsNegative = true,
                                 .markKind = MarkKind::ByHand,
                                 .gathersCuts = true,
                                 .cutSpeed = 67,
                                 .cutPressure = 50,
                                 .drawSpeed = 50,
                                 .drawPressure = 30,
                                 .speed = kMillimetres<Scales::OnesThenFives>,
                                 .materials = Presets::kBlackCat};
constexpr ModelTraits kLynx = Scaled(kCougar, kMillimetres<Scales::Lynx>);
constexpr ModelTraits kCougarPro = {.device = DeviceKind::BlackCat,
                                    .flags = kCougar.flags,
                                    .dialogGroups = DialogGroups(0x800B),
                                    .portKinds = kUsbOrBluetooth,
                                    .defaults = kTamber.defaults,
                                    .markKind = MarkKind::ByCutter,
                                    .markLayout = MarkLayoutId::AutoScan,
                                    .speed = kCougar.speed};
constexpr CutterModel kBlackCats[] = {{"Cougar", &kCougar, {0, 127}, kWideForces, "BlackCat_Cougar"},
                                      {"Lynx", &kLynx, {1, 12}, {1, 159}, "BlackCat_Lynx"},
                                      {"Cougar Plus", &kCougar, {0, 167}, kWideForces, "BlackCat_CougarPlus"},
                                      {"Cougar Pro", &kCougarPro, {0, 167}, kWideForces, "BlackCat_CougarPro"}};

constexpr ModelTraits kSilverBullet = Scaled(Plain(Usual(DeviceKind::PlainHpgl)), kCougar.speed);
constexpr CutterModel kSilverBullets[] = {{"Professional", &kSilverBullet, {1, 167}, kWideForces},
                                          {"Platinum Pro", &kSilverBullet, {1, 167}, kWideForces}};

constexpr CutterBrand kBrands[] = {
    {.company = "Black Cat Cougar/Lynx",
     .shortName = "blackcat",
     .id = 9,
     .subId = 13,
     .models = kBlackCats,
     .prefsName = "Black Cat"},
    {"KNK", "knk", 54, 60, kKnks},
    {"KNK Force", "knk_force", 54, Family::KnkForce, kKnkForces},
    {"KNK Orbit", "knk_orbit", 54, Family::KnkOrbit, kOrbits},
    {"Madrel", "madrel", 30, Family::Madrel, kMadrels},
    {"Madrel PR", "madrel_test", 30, 47, kPrinters},
    {"MyDigiDi", "mydigidi", 65, 77, kMyDigiDis},
    {"Silver Bullet", "silverbullet", 95, 116, kSilverBullets},
    {"Sizzix eclips 2 ZG", "eclips2 ZG", 93, 115, kZgs},
    {"SZProto", "szproto", 0, 115, kProtos},
    {"TAMBER", "madrel_tamber", 55, 63, kTambers},
};

}  // namespace

std::span<const CutterBrand> ZR_DmplBrands() { return kBrands; }
