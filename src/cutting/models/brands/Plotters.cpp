// Plotters that take plain HPGL or DMPL.
#include "cutting/models/brands/Brands.h"

namespace {

constexpr ModelTraits Plotter(CommandLanguage language, PortKinds ports, long flow) {
  return {.flags = ModelFlags(0x160E9D7F),
          .dialogGroups = DialogGroups(0x8007),
          .portKinds = ports,
          .defaults = {.language = language,
                       .laserOffset = {682, 972},
                       .useSoftwareSpeed = true,
                       .line = {.baud = 38400, .flow = flow}},
          .markKind = MarkKind::ByHand};
}

constexpr PortKinds kUsbOrQueue = PortKinds::Usb | PortKinds::Printer;
constexpr ModelTraits kHpgl = Plotter(CommandLanguage::Hpgl, kUsbOrQueue, 12);
constexpr ModelTraits kDmpl = Plotter(CommandLanguage::Dmpl, kUsbOrQueue, 12);
constexpr ModelTraits kFpt = Plotter(CommandLanguage::Hpgl, PortKinds::Usb, 5);

constexpr SliderRange kSpeeds{0, 200}, kPressures{1, 255};
constexpr CutterModel kGeneric[] = {{"HPGL", &kHpgl, kSpeeds, kPressures, "PlotterGenericHpgl"},
                                    {"DMPL", &kDmpl, kSpeeds, kPressures, "PlotterGenericDmpl"}};
constexpr CutterModel kFocusBinding[] = {{"FPT-330", &kFpt, kSpeeds, kPressures, "FocusBindingFpt"},
                                         {"FPT-630", &kFpt, kSpeeds, kPressures, "FocusBindingFpt"},
                                         {"FPT-1200", &kFpt, kSpeeds, kPressures, "FocusBindingFpt"}};

constexpr CutterBrand kBrands[] = {
    {"Plotter Generic", "plottergeneric", 33, 84, kGeneric},
    {"Focusbinding", "focusbinding", 29, 33, kFocusBinding},
};

}  // namespace

std::span<const CutterBrand> ZR_PlotterBrands() { return kBrands; }
