// Silhouette's cutters, and the Xyron, which speaks as they do.
#include "cutting/models/brands/Axes.h"
#include "cutting/models/brands/Brands.h"
#include "cutting/models/brands/Presets.h"
#include "cutting/models/brands/Traits.h"

namespace {

using enum CutDialog;
using enum ModelFlags;

// The base of the other traits here, directly or through kCurio, kCameo3 or kSd, so a change
// reaches each of them that does not set the field itself. SoftwareSpeedBox is taken out of the
// dialog, while the defaults turn useSoftwareSpeed on.
constexpr ModelTraits kFirst = {
    .device = DeviceKind::Silhouette,
    .dialect = &Dialects::kSilhouette,
    .dialogs = Cut | NextJob | PrintCutMarks | CalibrateEdit | Settings,
    .flags = (kUsualControls & ~(BladeOffsetBox | OvercutBox | SoftwareSpeedBox | SettingsButton)) | PrintAndCut |
             TestButton,
    .dialogGroups = DialogGroups::Resolution | DialogGroups::Marks,
    .defaults = {.nominalSteps = 508,
                 .stepsPerInch = {508, 508},
                 .bladeWidth = 0,
                 .leastAngle = 0,
                 .laserOffset = {},
                 .useSoftwareSpeed = true,
                 .line = {.flow = LineSettings::NoFlow}},
    .originCorner = 0,
    .axes = Axes::FeedFirst,
    .allowsNegative = true,
    .widestMat = 12,
    .pad = PadKind::Silhouette,
    .notFoundWindow = "CZRNS_VyrnCutterNotFoundSilhouetteWindowController",
    .markKind = MarkKind::ByCutter,
    .markLayout = &MarkLayouts::kSilhouette,
    .bladeOffset = 18,
    .overcut = 0,
    .cut = {8, 10},
    .draw = {8, 10},
    .materials = Presets::kXyron,
    .bladeListShowsOffsets = false};

constexpr double kPortraitWidth = 8;  // inches
// There must be as many names as the toolCount that kCurio sets.
constexpr const char* kHolders[] = {"1 (red)", "2 (blue)"};
// With() changes a copy, so kFirst stays as it is. A fresh ModelTraits() supplies the default
// window name in place of kFirst's.
constexpr ModelTraits kCurio = With(kFirst, [](ModelTraits& traits) {
  traits.notFoundWindow = ModelTraits().notFoundWindow;
  traits.toolCount = 2;
  traits.toolNames = kHolders;
  traits.materials = Presets::kCurio;
});
// Built on kCurio, so the two holders and the Curio's materials come along; Bluetooth is added to
// the port kinds already there.
constexpr ModelTraits kCameo3 = With(kCurio, [](ModelTraits& traits) {
  traits.portKinds |= PortKinds::Bluetooth;
  traits.blades = Presets::kCameo3Blades;
});
constexpr ModelTraits kPortrait2 = With(kCameo3, [](ModelTraits& traits) {
  // Count and names go back together, or one tool would be left with two names.
  traits.toolCount = 1;
  traits.toolNames = {};
  traits.widestMat = kPortraitWidth;
});
constexpr ModelTraits kSd = FindingMarks(kFirst, MarkLayouts::kSilhouetteCorners);
// The device is passed because Speaking() would otherwise set DeviceKind::Plotter.
constexpr ModelTraits kCameo = Speaking(kFirst, Dialects::kCameo, DeviceKind::SilhouetteCameo);
constexpr ModelTraits kPortrait =
    With(Speaking(kFirst, Dialects::kPortrait, DeviceKind::SilhouettePortrait), [](ModelTraits& traits) {
      traits.flags2 = ModelFlags2::MatBox;
      traits.widestMat = kPortraitWidth;
    });
// Uncompensated() takes the blade offset from 18 to 0. The dialect stays that of kFirst, while the
// language in the defaults becomes Gpgl.
constexpr ModelTraits kXyron = With(Uncompensated(kSd), [](ModelTraits& traits) {
  traits.notFoundWindow = ModelTraits().notFoundWindow;
  traits.defaults.language = CommandLanguage::Gpgl;
  traits.materials = Presets::kXyron;
});

// Keeps the address of the traits, so they must be lasting constants, not a temporary. The SD,
// CAMEO and Portrait pass no fileName and so share one.
constexpr CutterModel Silhouette(const char* name, const ModelTraits& traits, const char* fileName = "Silhouette") {
  return {.name = name, .traits = &traits, .speeds = {1, 10}, .pressures = {1, 33}, .fileName = fileName};
}
// Brand rows refer to their models through a span, so even a single model needs a named array.
constexpr CutterModel kSds[] = {Silhouette("SD", kSd)};
constexpr CutterModel kCameos[] = {Silhouette("CAMEO", kCameo)};
constexpr CutterModel kPortraits[] = {Silhouette("Portrait", kPortrait)};
constexpr CutterModel kCurios[] = {Silhouette("Curio", kCurio, "Silhouette Curio")};
constexpr CutterModel kCameo3s[] = {Silhouette("CAMEO 3", kCameo3, "Silhouette CAMEO 3")};
constexpr CutterModel kPortrait2s[] = {Silhouette("Portrait 2", kPortrait2, "Silhouette Portrait 2")};
constexpr CutterModel kXyrons[] = {Silhouette("Wishblade", kXyron, "XyronWishblade")};

// The ids alone do not tell brands apart: the first three rows all have 88 and 102. The first and
// last rows are written out because Brand() takes no margins or prefsName.
constexpr CutterBrand kBrands[] = {
    {.company = "Silhouette SD",
     .shortName = "silhouette",
     .ids = {88, 102},
     .models = kSds,
     .mat = {MatLook::Silhouette},
     .margins = {0.2, 0.2, 0.8, 0.2}},
    Brand("Silhouette CAMEO (1/2)", "silhouette_cameo", {88, 102}, kCameos, {MatLook::Silhouette}),
    Brand("Silhouette Portrait", "silhouette_portrait", {88, 102}, kPortraits, {MatLook::Silhouette}),
    Brand("Silhouette Curio", "silhouette_curio", {89, 106}, kCurios, {MatLook::Silhouette}),
    Brand("Silhouette CAMEO 3", "silhouette_cameo3", {90, 103}, kCameo3s, {MatLook::Silhouette}),
    Brand("Silhouette Portrait 2", "silhouette_portrait2", {88, 108}, kPortrait2s, {MatLook::Silhouette}),
    {.company = "Xyron Wishblade",
     .shortName = "xyron",
     .ids = {0, 135},
     .models = kXyrons,
     .mat = {MatLook::Plain, ""},
     .prefsName = "Xyron"},
};

}  // namespace

std::span<const CutterBrand> ZR_SilhouetteBrands() { return kBrands; }
