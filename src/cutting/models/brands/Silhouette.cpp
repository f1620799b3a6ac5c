// Silhouette's cutters, and the Xyron, which speaks as they do.
#include "cutting/models/brands/Axes.h"
#include "cutting/models/brands/Brands.h"
#include "cutting/models/brands/Presets.h"
#include "cutting/models/brands/Traits.h"

namespace {

using enum CutDialog;
using enum ModelFlags;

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
constexpr const char* kHolders[] = {"1 (red)", "2 (blue)"};
constexpr ModelTraits kCurio = With(kFirst, [](ModelTraits& its) {
  its.notFoundWindow = ModelTraits().notFoundWindow;
  its.toolCount = 2;
  its.toolNames = kHolders;
  its.materials = Presets::kCurio;
});
constexpr ModelTraits kCameo3 = With(kCurio, [](ModelTraits& its) {
  its.portKinds |= PortKinds::Bluetooth;
  its.materials = Presets::kCurio;
  its.blades = Presets::kCameo3Blades;
});
constexpr ModelTraits kPortrait2 = With(kCameo3, [](ModelTraits& its) {
  its.toolCount = 1;
  its.toolNames = {};
  its.widestMat = kPortraitWidth;
});
constexpr ModelTraits kSd = FindingMarks(kFirst, MarkLayouts::kSilhouetteCorners);
constexpr ModelTraits kCameo = Speaking(kFirst, Dialects::kCameo, DeviceKind::SilhouetteCameo);
constexpr ModelTraits kPortrait =
    With(Speaking(kFirst, Dialects::kPortrait, DeviceKind::SilhouettePortrait), [](ModelTraits& its) {
      its.flags2 = ModelFlags2::MatBox;
      its.widestMat = kPortraitWidth;
    });
constexpr ModelTraits kXyron = With(Uncompensated(kSd), [](ModelTraits& its) {
  its.notFoundWindow = ModelTraits().notFoundWindow;
  its.defaults.language = CommandLanguage::Gpgl;
  its.materials = Presets::kXyron;
});

constexpr SliderRange kSpeeds{1, 10}, kForces{1, 33};
constexpr CutterModel kSds[] = {
    {.name = "SD", .traits = &kSd, .speeds = kSpeeds, .pressures = kForces, .fileName = "Silhouette"}};
constexpr CutterModel kCameos[] = {
    {.name = "CAMEO", .traits = &kCameo, .speeds = kSpeeds, .pressures = kForces, .fileName = "Silhouette"}};
constexpr CutterModel kPortraits[] = {
    {.name = "Portrait", .traits = &kPortrait, .speeds = kSpeeds, .pressures = kForces, .fileName = "Silhouette"}};
constexpr CutterModel kCurios[] = {
    {.name = "Curio", .traits = &kCurio, .speeds = kSpeeds, .pressures = kForces, .fileName = "Silhouette Curio"}};
constexpr CutterModel kCameo3s[] = {
    {.name = "CAMEO 3", .traits = &kCameo3, .speeds = kSpeeds, .pressures = kForces, .fileName = "Silhouette CAMEO 3"}};
constexpr CutterModel kPortrait2s[] = {{.name = "Portrait 2",
                                        .traits = &kPortrait2,
                                        .speeds = kSpeeds,
                                        .pressures = kForces,
                                        .fileName = "Silhouette Portrait 2"}};
constexpr CutterModel kXyrons[] = {
    {.name = "Wishblade", .traits = &kXyron, .speeds = kSpeeds, .pressures = kForces, .fileName = "XyronWishblade"}};

constexpr CutterBrand kBrands[] = {
    {.company = "Silhouette SD",
     .shortName = "silhouette",
     .ids = {88, 102},
     .models = kSds,
     .mat = {MatLook::Silhouette},
     .margins = {0.2, 0.2, 0.8, 0.2}},
    {.company = "Silhouette CAMEO (1/2)",
     .shortName = "silhouette_cameo",
     .ids = {88, 102},
     .models = kCameos,
     .mat = {MatLook::Silhouette}},
    {.company = "Silhouette Portrait",
     .shortName = "silhouette_portrait",
     .ids = {88, 102},
     .models = kPortraits,
     .mat = {MatLook::Silhouette}},
    {.company = "Silhouette Curio",
     .shortName = "silhouette_curio",
     .ids = {89, 106},
     .models = kCurios,
     .mat = {MatLook::Silhouette}},
    {.company = "Silhouette CAMEO 3",
     .shortName = "silhouette_cameo3",
     .ids = {90, 103},
     .models = kCameo3s,
     .mat = {MatLook::Silhouette}},
    {.company = "Silhouette Portrait 2",
     .shortName = "silhouette_portrait2",
     .ids = {88, 108},
     .models = kPortrait2s,
     .mat = {MatLook::Silhouette}},
    {.company = "Xyron Wishblade",
     .shortName = "xyron",
     .ids = {0, 135},
     .models = kXyrons,
     .mat = {MatLook::Plain, ""},
     .prefsName = "Xyron"},
};

}  // namespace

std::span<const CutterBrand> ZR_SilhouetteBrands() { return kBrands; }
