// What the rows of several makers are made of.
#pragma once

#include "cutting/models/CutterModel.h"
#include "cutting/models/Dialects.h"

// What the cut dialog has for most models.
inline constexpr ModelFlags kSentEffort =
    ModelFlags::SoftwareSpeedBox | ModelFlags::SpeedSlider | ModelFlags::ForceSlider;
inline constexpr ModelFlags kBareControls = [] {  // speed, force and place are set on the cutter
  using enum ModelFlags;
  return ModelList | PortKindList | PortChooser | SettingsButton | CutModeList | BladeList | SpeedAndForce |
         BladeOffsetBox | OvercutBox | MultiCutList;
}();
inline constexpr ModelFlags kPlainControls = kBareControls | ModelFlags::CutSelectionBox | ModelFlags::MirrorBoxes;
inline constexpr ModelFlags kUsualControls = kPlainControls | kSentEffort;

// What the dialog of the cutter's settings has for most models.
inline constexpr DialogGroups kUsualGroups =
    DialogGroups::Resolution | DialogGroups::Baud | DialogGroups::Marks | DialogGroups::Jog;

inline constexpr PortKinds kUsb = PortKinds::Usb, kUsbOrQueue = kUsb | PortKinds::Printer;
inline constexpr PortKinds kWires = kUsb | PortKinds::Serial, kUsualPorts = kWires | PortKinds::Printer;

// The values that most models differ in.
struct Setup {
  long steps = 1016;
  CommandLanguage language = CommandLanguage::Custom;
  CutMode mode = CutMode::Wysiwyg;
  Steps laser{};
  bool sendsSpeed = false;
  long baud = 9600, flow = LineSettings::XonXoff, tcpPort = 9100;
  PortKind port = PortKind::Usb;

  constexpr operator CutterValues() const {
    return {.nominalSteps = steps,
            .stepsPerInch = {steps, steps},
            .language = language,
            .cutMode = mode,
            .laserOffset = laser,
            .useSoftwareSpeed = sendsSpeed,
            .portKind = port,
            .line = {.baud = baud, .flow = flow, .tcpPort = tcpPort}};
  }
};

inline constexpr Steps kUsualLaser{572, 952}, kNearLaser{445, 445};
inline constexpr SliderRange kWideSpeeds{0, 200}, kWideForces{1, 255};

constexpr ModelTraits With(ModelTraits traits, void (*change)(ModelTraits&)) {
  change(traits);
  return traits;
}

constexpr ModelTraits With(ModelTraits traits, PortKinds ports, const Setup& setup) {
  traits.portKinds = ports;
  traits.defaults = setup;
  return traits;
}

constexpr ModelTraits Uncompensated(ModelTraits traits) {
  traits.bladeOffset = traits.overcut = 0;
  return traits;
}

constexpr ModelTraits FindingMarks(ModelTraits traits, const MarkLayout& layout) {
  traits.markKind = MarkKind::ByCutter;
  traits.markLayout = &layout;
  return traits;
}

// For a model whose own protocol is not known: it offers no speed and force that would not be sent.
constexpr ModelTraits Plain(ModelTraits traits) {
  traits.device = DeviceKind::PlainHpgl;
  traits.flags &= ~kSentEffort;
  traits.flags2 &= ~ModelFlags2::SecondSpeedSlider;
  traits.defaults.useSoftwareSpeed = false;
  return traits;
}

// For a model of which no more is known than who speaks to it. Its speed and force are set on the cutter.
constexpr ModelTraits Usual(DeviceKind device, const Dialect& dialect = Dialects::kHpgl) {
  return {.device = device,
          .dialect = &dialect,
          .flags = kPlainControls | ModelFlags::SaveButton,
          .dialogGroups = kUsualGroups,
          .portKinds = kUsualPorts,
          .markKind = MarkKind::ByHand};
}

constexpr ModelTraits OfRolls(ModelTraits traits) {
  traits.feedsRoll = true;
  return traits;
}

// For one that others sell: without the dialogs of its maker.
constexpr ModelTraits Resold(ModelTraits traits) {
  traits.dialogs = CutDialog::Usual;
  traits.scanHint = nullptr;
  return traits;
}

constexpr ModelTraits Speaking(ModelTraits traits, const Dialect& dialect, DeviceKind device = DeviceKind::Plotter) {
  traits.device = device;
  traits.dialect = &dialect;
  return traits;
}

constexpr ModelTraits InDmpl(ModelTraits traits, const Dialect& dialect = Dialects::kDmpl) {
  traits.dialect = &dialect;
  traits.defaults.language = CommandLanguage::Dmpl;
  return traits;
}

inline constexpr ModelTraits kKov = {
    .device = DeviceKind::Kov,
    .dialect = &Dialects::kKov,
    .dialogs = CutDialog::Usual | CutDialog::TestCut,
    .flags = kUsualControls | ModelFlags::PrintAndCut | ModelFlags::SaveButton | ModelFlags::TestButton,
    .dialogGroups = kUsualGroups | DialogGroups::BothSegments,
    .portKinds = kUsualPorts | PortKinds::Tcp,
    .overcutStyle = OvercutStyle::BothEnds,
    .feedsRoll = true,
    .markKind = MarkKind::ByCutter,
    .markLayout = &MarkLayouts::kKov,
    .scansWithJob = true,
    .scanHint = "scan_quillet",
    .speed = {"%d cm/s", 3},
    .pressure = {"%d g", 5},
};

inline constexpr ModelTraits kBarcodeKov =
    With(kKov, [](ModelTraits& traits) { traits.markLayout = &MarkLayouts::kKovBarcode; });

// For models whose greatest speed lies below the usual default.
constexpr ModelTraits Slow(ModelTraits traits) {
  traits.cut.speed = 10;
  return traits;
}
inline constexpr ModelTraits kSlowKov = Slow(kKov);

// A row of a brand's models. The file is that of its settings; null: it is called as the model.
constexpr CutterModel Model(const char* name, const ModelTraits& traits, SliderRange speeds, SliderRange forces,
                            const char* fileName = nullptr) {
  return {.name = name, .traits = &traits, .speeds = speeds, .pressures = forces, .fileName = fileName};
}

// A row of a file's brands. In files, a brand has the short name, which no other one has.
constexpr CutterBrand Brand(const char* company, const char* shortName, BrandIds ids,
                            std::span<const CutterModel> models, CutterMat mat = {MatLook::Grey},
                            Housing housing = Housing::None) {
  return {.company = company, .shortName = shortName, .ids = ids, .models = models, .mat = mat, .housing = housing};
}
