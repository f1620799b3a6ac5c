// Madrel, and the brands whose cutters are akin to its own.
#include "cutting/models/brands/Axes.h"
#include "cutting/models/brands/Brands.h"
#include "cutting/models/brands/Presets.h"
#include "cutting/models/brands/Scales.h"
#include "cutting/models/brands/Traits.h"

namespace {

using enum ModelFlags;
using Scales::kMillimetres;

// Builds the tables of cutters that mostly share one kind of device and differ in dialect, speed
// scale and the way they find marks. Small constexpr functions take a ModelTraits by value, change
// some fields and return it, so a row reads as a chain from a common base to its own exceptions.
// The models point at dialects and traits with static storage, and the brands at the end gather
// the models. Some traits here are the base of others, so look for their uses before changing one.
constexpr SliderRange kSpeeds{1, 19}, kForces{1, 160};
constexpr PortKinds kUsbOrBluetooth = PortKinds::Usb | PortKinds::Bluetooth;
constexpr ValueScale kFifties = kMillimetres<Scales::Fifties>;

// Replaces the speed scale and leaves the pressure scale as it was. The argument is a copy, so a
// constant can be passed and stays unchanged.
constexpr ModelTraits Scaled(ModelTraits traits, const ValueScale& speed) {
  traits.speed = speed;
  return traits;
}

// The usual traits for a dialect, with kSentEffort added to the flags. ModelTraits holds its
// dialect by address, so pass one that lasts as long as the tables, not a temporary.
constexpr ModelTraits Speaker(const Dialect& dialect) {
  return With(Usual(DeviceKind::Madrel, dialect), [](ModelTraits& traits) { traits.flags |= kSentEffort; });
}

// The innermost call runs first, so the scale given to Scaled stands whatever Slow has done to the
// speed. The second constant may use the first in the same declaration, because declarators are
// initialised from left to right.
constexpr ModelTraits kMadrel = Scaled(Slow(Speaker(Dialects::kMadrel)), kFifties),
                      kMadrelPro = With(FindingMarks(kMadrel, MarkLayouts::kKoala),
                                        [](ModelTraits&traits) { traits.dialect = &Dialects::kMadrelPro; });
// The first and the last row share one traits object: they differ only in name and file name, and
// a change to kMadrel reaches both, and the Pro row made from it as well.
constexpr CutterModel kMadrels[] = {
    Model("C12/24/48", kMadrel, kSpeeds, kWideForces, "MadrelCx"),
    Model("C12/24/48 Pro", kMadrelPro, kSpeeds, kWideForces, "MadrelCxPro"),
    Model("S24/48", kMadrel, kSpeeds, kWideForces, "MadrelSx"),
};

// Goes the same way as kMadrel, but with a dialect and a scale of the caller's choice, and then
// sets keepsOrigin.
constexpr ModelTraits Knk(const Dialect& dialect, const ValueScale& speed) {
  return With(Scaled(Slow(Speaker(dialect)), speed), [](ModelTraits& traits) { traits.keepsOrigin = true; });
}
// Names the same conversion as kFifties, but on its own: the other fields of ValueScale keep their
// defaults instead of those that kMillimetres gives.
constexpr ValueScale kBareFifties{.toDevice = Scales::Fifties};
constexpr ModelTraits kMaxx = Knk(Dialects::kMaxx, kFifties);
// Takes off again what Speaker has added to the flags. The lambda runs after Knk, so it has the
// last word.
constexpr ModelTraits kXl =
    With(Knk(Dialects::kKnkXl, kFifties), [](ModelTraits& traits) { traits.flags &= ~kSentEffort; });
// Takes the cutting speed back to the default of ModelTraits, whatever Slow has made of it.
// Reading it from a fresh object keeps the two equal if that default changes. The drawing speed is
// left as Slow returned it.
constexpr ModelTraits kMaxxAir = With(Knk(Dialects::kMaxxAir, kMillimetres<Scales::MaxxAir>),
                                      [](ModelTraits& traits) { traits.cut.speed = ModelTraits().cut.speed; });
constexpr double kZingWidth = 15;  // inches
constexpr ModelTraits kZing =
    With(Knk(Dialects::kZing, kBareFifties), [](ModelTraits& traits) { traits.widestMat = kZingWidth; });
constexpr ModelTraits kZingAir = With(Knk(Dialects::kZingAir, kBareFifties), [](ModelTraits& traits) {
  traits.originAtPointer = true;
  traits.widestMat = kZingWidth;
});
// The ranges are positions on the sliders; the scale in the traits turns a position into what the
// device gets. A range and its scale therefore have to be changed together: the one that goes up
// to 168 has a scale of its own. The first two rows share kMaxx.
constexpr CutterModel kKnks[] = {
    Model("Groove-E", kMaxx, kSpeeds, kWideForces),
    Model("Maxx", kMaxx, kSpeeds, kWideForces),
    Model("MaxxAir", kMaxxAir, {1, 168}, kWideForces),
    Model("XL", kXl, kSpeeds, kWideForces),
    Model("Zing", kZing, {1, 20}, kForces),
    Model("Zing Air", kZingAir, {1, 38}, kForces),
};

// Written from scratch and not with Speaker or Knk, so a field that is not named here has the
// default of ModelTraits, and changes to those functions don't reach it. That is why keepsOrigin
// and sendsSpeed are set by hand.
constexpr ModelTraits kOrbit = {.device = DeviceKind::Madrel,
                                .dialect = &Dialects::kMadrel,
                                .flags = kUsualControls | PrintAndCut | CenterCutMode | OriginButton,
                                .flags2 = ModelFlags2::SecondSpeedSlider,
                                .dialogGroups = kUsualGroups | DialogGroups::OriginReset | DialogGroups::Firmware,
                                .portKinds = kUsbOrBluetooth | PortKinds::Tcp,
                                .defaults = Setup{.sendsSpeed = true, .baud = 57600, .flow = 5, .tcpPort = 8080},
                                .allowsNegative = true,
                                .keepsOrigin = true,
                                .markKind = MarkKind::ByCutter,
                                .markLayout = &MarkLayouts::kKnkOrbit,
                                .gathersCuts = true,
                                .cut = {10, 50},
                                .draw = {10, 50},
                                .materials = Presets::kOrbit,
                                .extras = ExtraValues::Orbit};
constexpr CutterModel kOrbits[] = {Model("Orbit", kOrbit, kSpeeds, kForces, "KNKOrbit")};

// A name for each tool, in order. Their number has to agree with toolCount in kForce, which is 2.
constexpr const char* kForceTools[] = {"1 (left)", "2 (right)"};
// Tcp is the only kind of port offered, so the default portKind has to be Tcp as well. The lists
// for depth, plunge and lift in flags2 go with the values added to presetValues: a list without
// its value there would not be kept in a preset. Axes::KnkForce exchanges the coordinates on a
// page that is not turned: at 1000 steps to the inch and a mat twelve inches wide, (100, 200)
// becomes (200, 11900).
constexpr ModelTraits kForce = {.device = DeviceKind::KnkForce,
                                .dialect = &Dialects::kKnkForce,
                                .dialogs = CutDialog::Usual | CutDialog::ReplaceTool,
                                .flags = kPlainControls | PrintAndCut | CenterCutMode | OriginButton,
                                .flags2 = ModelFlags2::DepthLists | ModelFlags2::PlungeAndLiftLists |
                                          ModelFlags2::SpeedList | ModelFlags2::SecondSpeedList,
                                .dialogGroups = DialogGroups::Resolution | DialogGroups::Marks | DialogGroups::Jog |
                                                DialogGroups::SecondTool | DialogGroups::ToolSurface,
                                .portKinds = PortKinds::Tcp,
                                .defaults = {.laserOffset = {850, 228},
                                             .secondToolOffset = {0, 1778},
                                             .useSoftwareSpeed = true,
                                             .portKind = PortKind::Tcp,
                                             .line = {.baud = 57600, .flow = 5, .tcpPort = 54322}},
                                .axes = Axes::KnkForce,
                                .allowsNegative = true,
                                .markKind = MarkKind::ByHand,
                                .markLayout = &MarkLayouts::kKnkForce,
                                .hasCamera = true,
                                .toolCount = 2,
                                .toolNames = kForceTools,
                                .gathersCuts = true,
                                .materials = Presets::kKnkForce,
                                .presetValues = kUsualPresetValues | PresetValues::StartDepth | PresetValues::EndDepth |
                                                PresetValues::PlungeSpeed | PresetValues::LiftSpeed,
                                .extras = ExtraValues::KnkForce};
constexpr CutterModel kKnkForces[] = {Model("Force", kForce, {1, 40}, kWideForces, "KNKForce")};

// More rests on this row than its own brand: kTamberManual, kMyDigiDi and kPrinter are copies with
// changes, kPrinter2 comes from it by way of kPrinter, kCougarPro takes its defaults, and kZgs
// points straight at it.
constexpr ModelTraits kTamber = {.device = DeviceKind::Madrel,
                                 .dialect = &Dialects::kKoala,
                                 .flags = (kPlainControls & ~MirrorBoxes) | PrintAndCut,
                                 .dialogGroups = kUsualGroups,
                                 .portKinds = kUsbOrBluetooth | PortKinds::BluetoothLE,
                                 .defaults = Setup{.sendsSpeed = true, .baud = 38400},
                                 .allowsNegative = true,
                                 .markKind = MarkKind::ByCutter,
                                 .markLayout = &MarkLayouts::kKoala,
                                 .gathersCuts = true,
                                 .cut = {4, 50},
                                 .draw = {4, 50},
                                 .speed = kFifties,
                                 .materials = Presets::kTamber};
// The same cutter with the marks found by hand, which brings a laser offset and the plain layout.
// Negative coordinates and gathered cuts are on in the base row, so they have to be switched off
// here.
constexpr ModelTraits kTamberManual = With(kTamber, [](ModelTraits& traits) {
  traits.defaults.laserOffset = kUsualLaser;
  traits.allowsNegative = traits.gathersCuts = false;
  traits.markKind = MarkKind::ByHand;
  traits.markLayout = &MarkLayouts::kPlain;
});
constexpr CutterModel kTambers[] = {
    Model("TAMBER (AutoMark)", kTamber, kSpeeds, kForces, "Tamber"),
    Model("TAMBER (Manual)", kTamberManual, kSpeeds, kForces, "TamberManual"),
};
// Written out to set presetName. The traits and the file name are those of the automatic row
// above, while the presets go by a name of their own.
constexpr CutterModel kZgs[] = {{.name = "eclips 2 ZG",
                                 .traits = &kTamber,
                                 .speeds = kSpeeds,
                                 .pressures = kForces,
                                 .fileName = "Tamber",
                                 .presetName = "Sizzix_eclips2zg"}};
constexpr ModelTraits kMyDigiDi = With(kTamber, [](ModelTraits& traits) { traits.offersNextSheet = true; });
// The first row is written out for its presetName and names no file, so fileName keeps the default
// of CutterModel.
constexpr CutterModel kMyDigiDis[] = {
    {.name = "Curve", .traits = &kMyDigiDi, .speeds = kSpeeds, .pressures = kForces, .presetName = "MyDigiDi"},
    Model("Pro", kMyDigiDi, kSpeeds, kForces),
};

constexpr ModelTraits kPrinter = With(kTamber, [](ModelTraits& traits) {
  traits.device = DeviceKind::MadrelPrinter;
  traits.dialect = &Dialects::kMadrelPrinter;
  // Assigned, not added to: this drops BluetoothLE, which the base row offers.
  traits.portKinds = kUsbOrBluetooth;
  traits.printsSheets = true;
  traits.flags |= kSentEffort | SaveButton;
  // Replaces flags2 as a whole. Nothing is lost, as kTamber sets none; flags above is added to
  // instead, because it already holds the controls of the base row.
  traits.flags2 = ModelFlags2::PagesBox;
  traits.markLayout = &MarkLayouts::kMadrelPrinter;
});
// Builds on kPrinter, so printsSheets, the ports and the mark layout come along; only the dialect
// and the two switches differ.
constexpr ModelTraits kPrinter2 = With(kPrinter, [](ModelTraits& traits) {
  traits.dialect = &Dialects::kMadrelPrinter2;
  traits.scansWithJob = traits.repeatsSheets = true;
});
constexpr CutterModel kPrinters[] = {
    Model("PR", kPrinter, kSpeeds, kForces),
    Model("PR2", kPrinter2, kSpeeds, kForces),
};

// Base of kLynx and kCougarPlus. The default cut is speed 67 and pressure 50, the default drawing
// 50 and 30. Its flags and speed scale are read further down too, so a change to them goes beyond
// the copies.
constexpr ModelTraits kCougar = {.device = DeviceKind::Madrel,
                                 .dialect = &Dialects::kCougar,
                                 .flags = kPlainControls | PrintAndCut | CenterCutMode,
                                 .dialogGroups = kUsualGroups,
                                 .portKinds = kUsbOrBluetooth,
                                 .defaults = Setup{.laser = kUsualLaser, .sendsSpeed = true, .baud = 38400, .flow = 5},
                                 .allowsNegative = true,
                                 .markKind = MarkKind::ByHand,
                                 .gathersCuts = true,
                                 .cut = {67, 50},
                                 .draw = {50, 30},
                                 .speed = kMillimetres<Scales::OnesThenFives>,
                                 .materials = Presets::kBlackCat};
// Scaled is outermost, so its scale replaces the one that comes with kCougar.
constexpr ModelTraits kLynx =
    Scaled(Speaking(kCougar, Dialects::kLynx, DeviceKind::Madrel), kMillimetres<Scales::Lynx>);
constexpr ModelTraits kCougarPlus = Speaking(kCougar, Dialects::kCougarPlus, DeviceKind::Madrel);
// Not a copy of kCougar: only the flags and the speed scale come from there, and the defaults from
// kTamber. The usual speeds, pressures and materials are those of ModelTraits, and other changes
// to kCougar have to be repeated here if they are wanted.
constexpr ModelTraits kCougarPro = {.device = DeviceKind::Madrel,
                                    .dialect = &Dialects::kCougarPro,
                                    .flags = kCougar.flags,
                                    .dialogGroups = kUsualGroups,
                                    .portKinds = kUsbOrBluetooth,
                                    .defaults = kTamber.defaults,
                                    .markKind = MarkKind::ByCutter,
                                    .markLayout = &MarkLayouts::kAutoScan,
                                    .speed = kCougar.speed};
constexpr CutterModel kBlackCats[] = {
    Model("Cougar", kCougar, {0, 127}, kWideForces, "BlackCat_Cougar"),
    Model("Lynx", kLynx, {1, 12}, {1, 159}, "BlackCat_Lynx"),
    Model("Cougar Plus", kCougarPlus, {0, 167}, kWideForces, "BlackCat_CougarPlus"),
    Model("Cougar Pro", kCougarPro, {0, 167}, kWideForces, "BlackCat_CougarPro"),
};

// Borrows the scale of kCougar, so a position on the speed slider is converted in the same way for
// both. The range starts at 1 here, where that of kCougar starts at 0.
constexpr ModelTraits kSilverBullet = Scaled(Plain(Usual(DeviceKind::PlainHpgl)), kCougar.speed);
constexpr CutterModel kSilverBullets[] = {
    Model("Professional", kSilverBullet, {1, 167}, kWideForces),
    Model("Platinum Pro", kSilverBullet, {1, 167}, kWideForces),
};

// The first number of ids may repeat, as 54 and 30 do, but the second differs from row to row.
// Only the first row needs prefsName, so the others go through Brand.
constexpr CutterBrand kBrands[] = {
    {.company = "Black Cat Cougar/Lynx",
     .shortName = "blackcat",
     .ids = {9, 13},
     .models = kBlackCats,
     .mat = {MatLook::BlackCat, "Black Cat"},
     .prefsName = "Black Cat"},
    Brand("KNK", "knk", {54, 60}, kKnks),
    Brand("KNK Force", "knk_force", {54, 61}, kKnkForces, {MatLook::Grey, "KNK"}),
    Brand("KNK Orbit", "knk_orbit", {54, 62}, kOrbits, {MatLook::Grey, "KNK"}),
    Brand("Madrel", "madrel", {30, 46}, kMadrels, {MatLook::Koala}),
    Brand("Madrel PR", "madrel_test", {30, 47}, kPrinters, {MatLook::Koala, "Madrel"}),
    Brand("MyDigiDi", "mydigidi", {65, 77}, kMyDigiDis, {MatLook::MyDigiDi}),
    Brand("Silver Bullet", "silverbullet", {95, 116}, kSilverBullets, {MatLook::SilverBullet}),
    Brand("Sizzix eclips 2 ZG", "eclips2 ZG", {93, 115}, kZgs, {MatLook::Eclips, "Sizzix eclips"}),
    Brand("TAMBER", "madrel_tamber", {55, 63}, kTambers, {MatLook::Koala, "KOALA"}),
};

}  // namespace

// Gives a view of the static table, which stays valid for the whole run. The name is fixed by the
// list of files in Brands.h.
std::span<const CutterBrand> ZR_DmplBrands() { return kBrands; }
