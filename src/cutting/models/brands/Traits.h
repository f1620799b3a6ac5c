// What the rows of several makers are made of.
#pragma once

#include "cutting/models/CutterModel.h"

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

constexpr ModelTraits FindingMarks(ModelTraits traits, MarkLayoutId layout) {
  traits.markKind = MarkKind::ByCutter;
  traits.markLayout = layout;
  return traits;
}

// For a model whose own protocol is not known: it offers no speed and force that would not be sent.
constexpr ModelTraits Plain(ModelTraits traits) {
  traits.device = DeviceKind::PlainHpgl;
  traits.flags &= ~(ModelFlags::SoftwareSpeedBox | ModelFlags::SpeedSlider | ModelFlags::ForceSlider);
  traits.flags2 &= ~ModelFlags2::SecondSpeedSlider;
  traits.defaults.useSoftwareSpeed = false;
  return traits;
}

// For a model of which no more is known than who speaks to it.
constexpr ModelTraits Usual(DeviceKind device) {
  return {.device = device,
          .flags = ModelFlags(0x162E1D7B),
          .dialogGroups = DialogGroups(0x8007),
          .portKinds = PortKinds(0x43),
          .markKind = MarkKind::ByHand};
}

inline constexpr ModelTraits kKov = {
    .device = DeviceKind::Kov,
    .flags = ModelFlags(0x163E3D7B),
    .dialogGroups = DialogGroups(0x8007) | DialogGroups::BothSegments,
    .portKinds = PortKinds::Usb | PortKinds::Serial | PortKinds::Tcp | PortKinds::Printer,
    .overcutStyle = OvercutStyle::BothEnds,
    .markKind = MarkKind::ByCutter,
    .markLayout = MarkLayoutId::Kov,
    .scansWithJob = true,
    .speed = {"%d cm/s", 3},
    .pressure = {"%d g", 5},
};

inline constexpr ModelTraits kBarcodeKov = With(kKov, [](ModelTraits& its) {
  its.markLayout = MarkLayoutId::KovBarcode;
  its.dialogGroups |= DialogGroups::MarkOption;
});

// The default speed is more than these have.
constexpr ModelTraits Slow(ModelTraits traits) {
  traits.cutSpeed = 10;
  return traits;
}
inline constexpr ModelTraits kSlowKov = Slow(kKov);
