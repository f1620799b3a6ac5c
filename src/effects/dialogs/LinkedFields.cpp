/*
 * Adds the fields of effects in which one entry changes several settings, or in which a box shows
 * another measure than the one stored. The setters write straight into the settings through
 * references, then bring linked values into line, so the settings must outlive the dialog's
 * fields. The wrapper's values also make a round trip through the application's settings: its
 * constructor loads them, and Remember writes them back.
 */
#include "effects/dialogs/LinkedFields.h"

#include <cmath>

#include "core/settings/RoundLengths.h"
#include "core/settings/groups/OutlineSettings.h"

namespace Text {
constexpr TextId kIndependent{1258}, kParallel{1259}, kMirrored{1260};
constexpr TextId kTopDiameter{1272}, kTopRadius{1273}, kTopCircumference{1274};
constexpr TextId kBottomDiameter{1275}, kBottomRadius{1276}, kBottomCircumference{1277};
constexpr TextId kSlantHeight{1278}, kVerticalHeight{1279};
}  // namespace Text

namespace {

// Shows the value; `store` takes what the user enters.
FieldValue Through(const double& value, std::function<void(double)> store) {
  // Holds a reference, so the value must outlive the field. The setter reports true whatever the
  // store does: a store that limits its input changes the number and does not refuse it.
  return {[&value] { return value; },
          [store = std::move(store)](double next) {
            store(next);
            return true;
          }};
}

struct SideCodes {
  Code offset, curve;
};

// Adds the boxes for two opposite sides and the list that links them. Each write to either side
// ends with pair.Follow(), so the pair is brought into line after every entry.
void AddSides(FieldsDialog& dialog, CZR_VyrnFxBulgeSettings::Pair& pair, SideCodes first, SideCodes second, Code link) {
  for (const auto& [codes, side] : {std::pair{first, &pair.first}, std::pair{second, &pair.second}}) {
    // Copies the pointer to the side, because the loop's own variables are gone by the time the
    // user types.
    const auto setOffset = [&pair, side = side](double offset) {
      side->offset = offset;
      pair.Follow();
    };
    const auto setCurve = [&pair, side = side](double curve) {
      // Keeps the curve within 0 to 100: 130 is stored as 100, and -5 as 0.
      side->curve = std::clamp(curve, 0., 100.);
      pair.Follow();
    };
    dialog.AddLength(codes.offset, Through(side->offset, setOffset), {.step = 0.1, .decimals = 1});
    dialog.AddNumber(codes.curve, Through(side->curve, setCurve), {.min = 0, .step = 5, .decimals = 0});
  }
  // A new link takes effect at once and does not wait for the next typed value.
  dialog.AddList(link, pair.link, {Text::kIndependent, Text::kParallel, Text::kMirrored}, [&pair] { pair.Follow(); });
  // Only the second side is locked while the two are linked; the first one leads.
  for (const Code code : {second.offset, second.curve})
    dialog.EnableWhen(code, [&pair] { return pair.link == pair.Independent; });
}

// The box and the slider share one value, so both go through the same folding.
void AddAngle(FieldsDialog& dialog, Code box, Code slider, double& angle) {
  const FieldValue folded = Through(angle, [&angle](double degrees) {
    // Folds the angle into one turn and keeps its sign: 370 becomes 10, and -450 becomes -90.
    // Whole turns would fold to 0, so they are kept as a full turn: 720 becomes 360 and -360
    // stays, which lets the slider rest at its ends.
    const double rest = std::fmod(degrees, 360);
    angle = rest == 0 && degrees != 0 ? std::copysign(360, degrees) : rest;
  });
  dialog.AddNumber(box, folded, {.min = -360, .max = 360, .step = 10, .decimals = 0});
  dialog.AddSlider(slider, folded, -360, 360);
}

// Only the diameter is stored. The mode is read again at each call, so choosing another measure
// changes what the box shows but not the cup: a diameter of 4 shows as 4, 2 or about 12.57, and 2
// typed as a radius stores 4.
FieldValue Rim(double& diameter, const WrapperFields::RimMode& mode) {
  // In the order of RimMode, whose values are the index.
  static constexpr double kFactors[] = {1, 0.5, std::numbers::pi};
  return {[&] { return diameter * kFactors[int(mode)]; },
          [&](double value) {
            diameter = value / kFactors[int(mode)];
            return true;
          }};
}

using Cup = CZR_VyrnFxWrapperSettings;
// The constructor and Remember both walk this table, so a number added here is loaded and saved
// alike. New entries belong after the three sizes at its start.
constexpr std::pair<double Cup::*, double OutlineSettings::*> kRemembered[] = {
    {&Cup::topDiameter, &OutlineSettings::fx_wrapper_td}, {&Cup::bottomDiameter, &OutlineSettings::fx_wrapper_bd},
    {&Cup::slantHeight, &OutlineSettings::fx_wrapper_sh}, {&Cup::xOffset, &OutlineSettings::fx_wrapper_x},
    {&Cup::yOffset, &OutlineSettings::fx_wrapper_y},      {&Cup::xFactor, &OutlineSettings::fx_wrapper_w},
    {&Cup::yFactor, &OutlineSettings::fx_wrapper_h}};

}  // namespace

void ZR_AddFields(FieldsDialog& dialog, CZR_VyrnFxBulgeSettings& bulge, const CZR_DoubleRect&) {
  AddSides(dialog, bulge.topBottom, {"eTof"_code, "eTan"_code}, {"eBof"_code, "eBan"_code}, "mTop"_code);
  AddSides(dialog, bulge.leftRight, {"eLof"_code, "eLan"_code}, {"eRof"_code, "eRan"_code}, "mLef"_code);
}

void ZR_AddFields(FieldsDialog& dialog, CZR_VyrnFxBridgeWarpSettings& bridge, const CZR_DoubleRect& box) {
  // Rounded before the field is added, so the first number shown is already the one in use.
  bridge.bottomOffset = ZR_RoundIn(dialog.GetUnit(), bridge.bottomOffset);
  // The target size starts as the selection's own, turned from units into inches.
  bridge.targetWidth = box.Width() / kUnitsPerInch;
  bridge.targetHeight = box.Height() / kUnitsPerInch;
  // Copies the box, since the setter lives on after this call. Each setter writes its own offset
  // and has the other one computed directly, not through the other setter, so the two can't call
  // each other in a circle.
  const auto setTop = [&bridge, box](double offset) {
    bridge.topOffset = offset;
    if (bridge.syncOffsets) bridge.SyncBottomOffset(box);
  };
  const auto setBottom = [&bridge, box](double offset) {
    bridge.bottomOffset = offset;
    if (bridge.syncOffsets) bridge.SyncTopOffset(box);
  };
  constexpr FieldRange kOffset{.step = 0.1, .decimals = 2};
  constexpr FieldRange kSize{.step = 0.1, .decimals = 2, .least = FieldRange::kAboveZero, .reverts = true};
  dialog.AddLength("eTof"_code, Through(bridge.topOffset, setTop), kOffset);
  dialog.AddLength("eBof"_code, Through(bridge.bottomOffset, setBottom), kOffset);
  dialog.AddLength("eScx"_code, bridge.targetWidth, kSize);
  dialog.AddLength("eScy"_code, bridge.targetHeight, kSize);
  dialog.AddCheck("cStr"_code, bridge.straight);  // has never changed the offsets; the next typed one does that
  // Switching the link on applies the current top offset again, which makes the bottom one follow.
  // With the link off this only writes the same value back.
  dialog.AddCheck("cSyc"_code, bridge.syncOffsets, [&bridge, setTop] { setTop(bridge.topOffset); });
}

void ZR_AddFields(FieldsDialog& dialog, CZR_VyrnFx3dRotateSettings& turn, const CZR_DoubleRect&) {
  AddAngle(dialog, "eOfx"_code, "sOfx"_code, turn.angleX);
  AddAngle(dialog, "eOfy"_code, "sOfy"_code, turn.angleY);
  AddAngle(dialog, "eOfz"_code, "sOfz"_code, turn.angleZ);
  dialog.AddNumber("ePer"_code, turn.perspective, {.min = 0, .step = 5, .decimals = 1, .least = 0, .most = 100});
  dialog.AddSlider("sPer"_code, turn.perspective, 0, 100);
}

// The measures chosen in the lists are not loaded, so the boxes start with diameters and the slant
// each time.
WrapperFields::WrapperFields() {
  for (const auto& [own, setting] : kRemembered) this->*own = ZR_Settings<OutlineSettings>().*setting;
  addTemplate = ZR_Settings<OutlineSettings>().fx_wrapper_at;
  keepProportions = ZR_Settings<OutlineSettings>().fx_wrapper_kp;
}

// Must mirror the constructor. The two flags are written by hand, as the table holds only numbers
// of type double.
void WrapperFields::Remember() const {
  for (const auto& [own, setting] : kRemembered) ZR_Settings<OutlineSettings>().*setting = this->*own;
  ZR_Settings<OutlineSettings>().fx_wrapper_at = addTemplate;
  ZR_Settings<OutlineSettings>().fx_wrapper_kp = keepProportions;
}

void ZR_AddFields(FieldsDialog& dialog, WrapperFields& cup, const CZR_DoubleRect&) {
  // Unless the user has typed some, both diameters and the slant are proposed in round numbers.
  constexpr std::size_t kSizes = 3;  // the first ones in the table
  for (const auto& [own, setting] : std::span(kRemembered).first(kSizes))
    cup.*own = ZR_GetLength(setting, cup.*own, dialog.GetUnit());
  // One box serves both heights, but only the slant is a plain member here. The upright height is
  // read and written through the cup's own methods.
  const FieldValue height([&cup] { return cup.heightMode == cup.Slant ? cup.slantHeight : cup.GetHeight(); },
                          [&cup](double value) {
                            if (cup.heightMode == cup.Upright)
                              cup.SetHeight(value);
                            else
                              cup.slantHeight = value;
                            return true;
                          });
  constexpr FieldRange kSize{.min = 0.01, .step = 0.25, .least = FieldRange::kAboveZero};
  constexpr FieldRange kFactor{.min = 0, .max = 300, .step = 5, .decimals = 0, .least = 1};
  dialog.AddLength("eDit"_code, Rim(cup.topDiameter, cup.topMode), kSize);
  dialog.AddLength("eDib"_code, Rim(cup.bottomDiameter, cup.bottomMode), kSize);
  dialog.AddLength("eHei"_code, height, kSize);
  // The texts stand in the order of RimMode, which is also the order of the factors in Rim.
  dialog.AddList("mDit"_code, cup.topMode, {Text::kTopDiameter, Text::kTopRadius, Text::kTopCircumference});
  dialog.AddList("mDib"_code, cup.bottomMode, {Text::kBottomDiameter, Text::kBottomRadius, Text::kBottomCircumference});
  dialog.AddList("mHei"_code, cup.heightMode, {Text::kSlantHeight, Text::kVerticalHeight});
  dialog.AddCheck("cBor"_code, cup.addTemplate);
  dialog.AddLength("eBrh"_code, cup.xOffset, {.step = 0.1});
  dialog.AddLength("eBrv"_code, cup.yOffset, {.step = 0.1});
  dialog.AddPercent("eScx"_code, Through(cup.xFactor, [&cup](double factor) { cup.SetXFactor(factor); }), kFactor);
  dialog.AddPercent("eScy"_code, Through(cup.yFactor, [&cup](double factor) { cup.SetYFactor(factor); }), kFactor);
  dialog.AddCheck("cRat"_code, cup.keepProportions);
}
