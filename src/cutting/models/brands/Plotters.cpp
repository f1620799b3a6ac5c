// Plotters that take plain HPGL or DMPL.
#include "cutting/models/brands/Brands.h"
#include "cutting/models/brands/Traits.h"

namespace {

// Describes pen plotters and cutters that are driven with bare HPGL or DMPL, and returns them as
// one table of brands. This function fixes what the trait sets share, such as 38400 baud and marks
// found by hand, and leaves the ports and the flow to its callers. Models point to the resulting
// constants, and brands to the models.
constexpr ModelTraits Plotter(PortKinds ports, long flow) {
  return {.flags = kPlainControls | ModelFlags::CenterCutMode,
          .dialogGroups = kUsualGroups,
          .portKinds = ports,
          .defaults = {.language = CommandLanguage::Hpgl,
                       .laserOffset = {682, 972},
                       .useSoftwareSpeed = true,
                       .line = {.baud = 38400, .flow = flow}},
          .feedsRoll = true,
          .markKind = MarkKind::ByHand};
}

// kDmpl is made from kHpgl, so a change to the latter's ports or flow reaches both.
constexpr ModelTraits kHpgl = Plotter(kUsbOrQueue, 12), kDmpl = InDmpl(kHpgl), kFpt = Plotter(kUsb, 5);

constexpr SliderRange kSpeeds{0, 200}, kPressures{1, 255};
constexpr CutterModel kGeneric[] = {
    Model("HPGL", kHpgl, kSpeeds, kPressures, "PlotterGenericHpgl"),
    Model("DMPL", kDmpl, kSpeeds, kPressures, "PlotterGenericDmpl"),
};
constexpr CutterModel kFocusBinding[] = {
    Model("FPT-330", kFpt, kSpeeds, kPressures, "FocusBindingFpt"),
    Model("FPT-630", kFpt, kSpeeds, kPressures, "FocusBindingFpt"),
    Model("FPT-1200", kFpt, kSpeeds, kPressures, "FocusBindingFpt"),
};

constexpr CutterBrand kBrands[] = {
    Brand("Plotter Generic", "plottergeneric", {33, 84}, kGeneric),
    Brand("Focusbinding", "focusbinding", {29, 33}, kFocusBinding),
};

}  // namespace

std::span<const CutterBrand> ZR_PlotterBrands() { return kBrands; }
