// Cutters for the craft table.
#include "cutting/models/brands/Axes.h"
#include "cutting/models/brands/Brands.h"
#include "cutting/models/brands/Presets.h"
#include "cutting/models/brands/Scales.h"
#include "cutting/models/brands/Traits.h"

namespace {

using enum ModelFlags;

// Builds the rows of these cutters at compile time, from the inside out. A ModelTraits value says
// how a cutter is driven, a CutterModel pairs it with ranges of speed and pressure, and a
// CutterBrand puts the models under a company with its mat. Several traits are made from another
// one by With, so a change to a base row reaches those derived from it. ZR_CraftBrands at the end
// hands out the finished table.
constexpr CutDialog kLeastDialogs = CutDialog::Cut | CutDialog::NextJob;
constexpr DialogGroups kGroupsWithoutMarks = kUsualGroups & ~DialogGroups::Marks;
// A lambda, so that the names of DialogGroups stay inside it and don't mix with those of
// ModelFlags, which are open to the whole namespace.
constexpr DialogGroups kEclipsGroups = [] {
  using enum DialogGroups;
  return Resolution | Marks | BladeWidth | Overcut | OriginOffset | CurveResolution | ScorePressure | SimpleSpeed;
}();

// Base of both eclips rows. Axes::FeedFirst swaps the coordinates on a turned page, so (100, 300)
// becomes (300, 100). On one that is not turned, x stays and y is counted from the far edge of the
// mat.
constexpr ModelTraits kEclips2 = {
    .device = DeviceKind::None,
    .dialogs = kLeastDialogs | CutDialog::Settings | CutDialog::PrintCut | CutDialog::CalibrateEdit,
    .flags = (kUsualControls & ~(BladeOffsetBox | OvercutBox | SoftwareSpeedBox)) | PrintAndCut | CenterCutMode,
    .dialogGroups = kEclipsGroups,
    .portKinds = PortKinds::Usb | PortKinds::Bluetooth,
    .defaults = {.originOffset = {0, 812},
                 .laserOffset = {-20, 892},
                 .useSoftwareSpeed = true,
                 .useSimpleSpeed = true,
                 .useMoveSpeed = true,
                 .moveSpeed = 8,
                 .scorePressure = 7,
                 .previewSpeed = 7,
                 .jogNormal = 101,
                 .jogFast = 508,
                 .line = {.baud = 38400, .flow = 1}},
    .originCorner = 0,
    .axes = Axes::FeedFirst,
    .allowsNegative = true,
    .widestMat = 12,
    .pad = PadKind::Eclips2,
    .markKind = MarkKind::ByHand,
    .markLayout = &MarkLayouts::kEclips,
    .markPlacement = MarkPlacement::Two,
    .gathersCuts = true,
    .bladeOffset = 28,
    .cut = {10, 25},
    .draw = {10, 25},
    .speed = Scales::kEclipsSpeed,
    .pressure = Scales::kEclipsForce,
    .materials = Presets::kEclips,
    .bladeListShowsOffsets = false};
// A changed copy, since kEclips2 itself is constant. It has to stand above, because a constant
// expression can read only constants that are already defined.
constexpr ModelTraits kEclips = With(kEclips2, [](ModelTraits& traits) {
  traits.device = DeviceKind::Eclips;
  // Goes together with takesMatSideways. This function has the two results of Axes::FeedFirst with
  // the cases of isTurned exchanged: here it is the page that is not turned on which (100, 300)
  // becomes (300, 100). Change one of the two lines alone, and the page comes out on the wrong
  // axes.
  traits.axes = Axes::SidewaysFeedFirst;
  traits.takesMatSideways = true;
  traits.pad = PadKind::Eclips;
});
constexpr CutterModel kEclipses[] = {Model("eclips", kEclips, {1, 19}, {1, 160}, "SizzixEclips")};
constexpr CutterModel kEclips2s[] = {Model("eclips 2", kEclips2, {1, 19}, {1, 160}, "SizzixEclips2")};

// At 1595 steps to the inch, Axes::Pazzles makes 1595 * 12 - x = 19140 - x of an x on a page that
// is not turned. The twelve inches are the carriage's, so a narrower mat does not move that
// origin.
constexpr ModelTraits kInspiration = {.device = DeviceKind::Pazzles,
                                      .flags = kUsualControls & ~SoftwareSpeedBox,  // it wants both in each job
                                      .dialogGroups = DialogGroups::Resolution,
                                      .defaults = Setup{.steps = 1595, .sendsSpeed = true, .baud = 57600},
                                      .originCorner = 1,
                                      .axes = Axes::Pazzles,
                                      .takesMatSideways = true,
                                      .widestMat = 12,
                                      .bladeOffset = 38,
                                      .overcut = 46,
                                      .cut = {3, 13},
                                      .draw = {3, 13},
                                      .materials = Presets::kPazzles};
// FindingMarks works on the base row first, and the lambda then has the last word on what both of
// them set.
constexpr ModelTraits kVue = With(FindingMarks(kInspiration, MarkLayouts::kPazzles), [](ModelTraits& traits) {
  traits.device = DeviceKind::None;
  traits.flags |= PrintAndCut;
  traits.dialogGroups |= DialogGroups::Marks;
  // The steps differ by axis, so a length has to be counted in those of its own coordinate. Twelve
  // inches are 19152 steps along x but 19356 along y; mixing them up would shift the page by 204
  // steps, about an eighth of an inch.
  traits.defaults.stepsPerInch = {1596, 1613};
  // Counts x from the mat's own height, not from the fixed twelve inches of the base row. The two
  // agree only when the mat is twelve inches high.
  traits.axes = Axes::Sideways;
  // Only the pressures change, from 13 to 15; the speeds of 3 stay as inherited.
  traits.cut.pressure = traits.draw.pressure = 15;
  traits.materials = Presets::kPazzlesVue;
});
constexpr ModelTraits kMighty = {
    .dialect = &Dialects::kPazzlesMighty,
    .flags = kBareControls,
    .dialogGroups = kGroupsWithoutMarks,
    .defaults = Setup{.mode = CutMode::Origin, .laser = kNearLaser, .baud = 19200, .flow = 1}};
constexpr CutterModel kInspirations[] = {Model("Inspiration", kInspiration, {1, 5}, {1, 50}, "Pazzles")};
constexpr CutterModel kVues[] = {Model("Vue", kVue, {1, 5}, {1, 50}, "PazzlesVue")};
// Written without Model, as it has no ranges to give: speeds and pressures keep the defaults of
// CutterModel.
constexpr CutterModel kMighties[] = {{.name = "Mighty", .traits = &kMighty, .fileName = "PazzlesMighty"}};

// Its jobs are drawings, whose steps are hundredths of a millimetre.
constexpr ModelTraits kBrother =
    With(With(Usual(DeviceKind::Brother), kUsualPorts, {.steps = 2540}), [](ModelTraits& traits) {
      traits.flags &= ~(BladeOffsetBox | OvercutBox | PortKindList | PortChooser);
      traits.flags2 = ModelFlags2::NoDirectOutput | ModelFlags2::MixedJobs;
      traits.dialogGroups = DialogGroups::Resolution;
      traits.originCorner = 0;
      // At 2540 steps to the inch and with a mat twelve inches high, (0, 100) on a page that is
      // not turned becomes (30480 - 100, 0) = (30380, 0).
      traits.axes = Axes::Upright;
      traits.largestMat = {12, 24};
      traits.markKind = MarkKind::None;
      // The boxes for both values are taken off above, so an inherited offset would stay in force
      // with nothing in their place to change it.
      traits.bladeOffset = traits.overcut = 0;
    });
constexpr CutterModel kBrothers[] = {Model("ScanNCut", kBrother, kWideSpeeds, kWideForces, "Brother")};

// Axes::Ecraft gives x as 0 or less for points on the mat. On a page that is not turned, 100
// becomes -100. On a turned one, with a mat twelve inches high at 96 steps to the inch, a y of 100
// becomes 100 - 1152 = -1052.
constexpr ModelTraits kEcraft =
    Uncompensated({.device = DeviceKind::None,
                   .dialogs = kLeastDialogs,
                   .flags = ModelList | PortKindList | PortChooser | MultiCutList | OvercutBox,
                   .defaults = Setup{.steps = 96, .flow = LineSettings::NoFlow},
                   .originCorner = 1,
                   .axes = Axes::Ecraft,
                   .takesMatSideways = true,
                   .extras = ExtraValues::Ecraft});
constexpr CutterModel kEcrafts[] = {{.name = "eCraft", .traits = &kEcraft, .fileName = "CraftwellEcraft"}};

constexpr ModelTraits kGazelle =
    Plain({.flags = (kPlainControls & ~MirrorBoxes) | PrintAndCut,
           .dialogGroups = kUsualGroups & ~DialogGroups::Baud,
           .portKinds = kUsbOrQueue,
           .defaults = Setup{.steps = 1000, .laser = {750, 500}, .flow = LineSettings::NoFlow},
           .markKind = MarkKind::ByHand,
           .cut = {2, 2},
           .draw = {2, 2},
           .materials = Presets::kGazelle});
constexpr CutterModel kGazelles[] = {Model("Gazelle", kGazelle, {1, 9}, {1, 6})};

constexpr ModelTraits kJanomeBottom = With(Plain(Usual(DeviceKind::PlainHpgl)), [](ModelTraits& traits) {
  traits.originCorner = 2;
  traits.axes = Axes::JanomeBottomLeft;
  traits.markLayout = &MarkLayouts::kKoala;
});
// The corner and the axes have to change together. Both functions give the same second coordinate,
// but count the first from opposite ends: on a page that is not turned, x stays x here and is
// stepsPerInch.x * mat.x - x in kJanomeBottom. The mark layout is inherited.
constexpr ModelTraits kJanomeTop = With(kJanomeBottom, [](ModelTraits& traits) {
  traits.originCorner = 0;
  traits.axes = Axes::FeedFirst;
});
constexpr CutterModel kJanomes[] = {
    Model("JanomeArtisticCut (BL)", kJanomeBottom, {1, 100}, {1, 160}),
    Model("JanomeArtisticCut (TL)", kJanomeTop, {1, 100}, {1, 160}),
};

constexpr ModelTraits kKatana = Plain({.flags = kBareControls & ~(BladeOffsetBox | OvercutBox),
                                       .dialogGroups = kGroupsWithoutMarks,
                                       .cut = {2, 40},
                                       .draw = {2, 30},
                                       .materials = Presets::kKatana});
constexpr CutterModel kKatanas[] = {Model("Katana", kKatana, kWideSpeeds, kWideForces)};

constexpr CZR_DoubleRect kPazzlesMargins{0.1, 0.1, 0.1, 0.1};
// Rows that set margins or prefsName are written out in full, since the calls of Brand pass
// neither.
constexpr CutterBrand kBrands[] = {
    {.company = "Boss Kut Gazelle",
     .shortName = "bosskut",
     .ids = {32, 35},
     .models = kGazelles,
     .mat = {MatLook::Gazelle, "Gazelle"},
     .prefsName = "Boss Kut"},
    Brand("Brother", "brother", {12, 17}, kBrothers, {MatLook::SkyBlue}, Housing::Usual),
    {.company = "Craftwell eCraft",
     .shortName = "craftwell",
     .ids = {26, 30},
     .models = kEcrafts,
     .mat = {MatLook::Plain, "eCraft"},
     .prefsName = "Craftwell"},
    Brand("Janome", "janome", {49, 54}, kJanomes),
    Brand("Katana", "katana", {52, 58}, kKatanas, {MatLook::Grey}, Housing::Usual),
    {.company = "Pazzles Inspiration",
     .shortName = "pazzles",
     .ids = {67, 79},
     .models = kInspirations,
     .mat = {MatLook::Pazzles, "Pazzles"},
     .margins = kPazzlesMargins,
     .prefsName = "Pazzles"},
    Brand("Pazzles Mighty", "pazzlesmighty", {67, 81}, kMighties, {MatLook::Pazzles, "Pazzles"}, Housing::Usual),
    {.company = "Pazzles Vue",
     .shortName = "pazzlesvue",
     .ids = {68, 80},
     .models = kVues,
     .mat = {MatLook::Pazzles},
     .margins = kPazzlesMargins},
    Brand("Sizzix eclips", "eclips", {93, 113}, kEclipses, {MatLook::Eclips}),
    Brand("Sizzix eclips 2", "eclips2", {94, 114}, kEclips2s, {MatLook::Eclips}),
};

}  // namespace

// The name has to fit the one that ZR_BRAND_FILES declares in Brands.h. The span points at a
// static table, so it stays valid for the whole run and the caller owns nothing.
std::span<const CutterBrand> ZR_CraftBrands() { return kBrands; }
