#include "engrave/dialogs/panes/Options.h"

#include <numbers>

#include "document/VyrnDocument.h"
#include "engrave/StampRowWriter.h"
#include "raster/filters/DitherTables.h"

namespace Text {
constexpr TextId kFirstPosition{1378}, kFirstVectorFunction{1382}, kFirstDirection{1386}, kFirstLaserMode{1411};
constexpr TextId kFirstHalftone{1388}, kFirstPattern{1390}, kFirstDiffusion{1394};
}  // namespace Text

using Advanced = CZR_VyrnEngraveSettingsPane_Advanced;
using Paper = CZR_VyrnEngraveSettingsPane_Paper;
using Raster = CZR_VyrnEngraveSettingsPane_Raster;
using Stamp = CZR_VyrnEngraveSettingsPane_Stamp;
using namespace EngraveRange;

namespace {

constexpr double kNarrowRotaryWidth = 440 / 25.4, kSmallDiameter = 140 / 25.4, kUsualDiameter = 180 / 25.4;

std::vector<long> ListMatrixSizes(long pattern) {
  return DitherPattern(pattern) == DitherPattern::Diagonal ? std::vector<long>{4, 6, 8, 10}
                                                           : std::vector<long>{2, 3, 4, 5, 6, 7, 8};
}

}  // namespace

void Advanced::InitControls() {
  AddNumber({"eScx"_code, "slSx"_code, &Preset::scalingX, kScaling});
  AddNumber({"eScy"_code, "slSy"_code, &Preset::scalingY, kScaling});
  AddList("mPos"_code, &Preset::position, [this] {
    Choices choices = ListTexts(Text::kFirstPosition, 4);
    if (GetPreset().rotary) choices.erase(choices.begin() + long(EngravePosition::Home));
    return choices;
  });
  AddCheck("cCen"_code, &Preset::useSmartCenter);
  AddCheck("cStr"_code, &Preset::useOriginal);
  AddLength("eStx"_code, &Preset::posX, 3);
  AddLength("eSty"_code, &Preset::posY, 3);
  AddList("mDir"_code, &Preset::bottomUp, Text::kFirstDirection, 2);
  AddCheck("cBor"_code, &Preset::borderCheck);
  AddLength("eBrx"_code, &Preset::borderHorizontalMargin, 3);
  AddLength("eBry"_code, &Preset::borderVerticalMargin, 3);
  AddList("mVec"_code, &Preset::vectorFunction, Text::kFirstVectorFunction, 4);
  AddCheck("cCls"_code, &Preset::clusterCheck);
  AddLength("eDis"_code, &Preset::clusterDist, 3);
  SetRange("eDis"_code, {0, 10});
  AddCheck("cEnh"_code, &Preset::lowSpeed);
  AddCheck("cSkW"_code, &Preset::noSkipWhite, 1, 0);  // ticked, white is skipped
  AddList("mLas"_code, &Preset::extraMode, Text::kFirstLaserMode, 3);
}

void Advanced::ShowRules() {
  const Preset& preset = GetPreset();
  for (const Code box : {"eStx"_code, "eBrx"_code}) SetRange(box, {0, GetModel().GetBed().x});
  for (const Code box : {"eSty"_code, "eBry"_code}) SetRange(box, {0, GetModel().GetBed().y});
  ShowIf(preset.position == EngravePosition::Center && !preset.rotary, {"cCen"_code});
  EnableIf(ZR_CountsFromHead(preset.position), {"cStr"_code});
  EnableIf(preset.useOriginal, {"eStx"_code, "eSty"_code});
  EnableIf(preset.borderCheck, {"eBrx"_code, "eBry"_code});
  EnableIf(preset.clusterCheck, {"eDis"_code});
  ShowIf(GetModel().Has(LaserFeatures::ExtraModes), {"xLas"_code, "mLas"_code});
}

void Paper::InitControls() {
  const auto unroll = [](Preset& preset, Pen&) { preset.fieldY = preset.rotaryDiameter * std::numbers::pi; };
  AddLength("ePax"_code, &Preset::fieldX, 2);
  AddLength("ePay"_code, &Preset::fieldY, 2);
  AddCheck("cRot"_code, {&Preset::rotary, [this](Preset& preset, Pen&) { FitFieldToRotary(preset); }});
  AddLength("eDia"_code, {&Preset::rotaryDiameter, unroll}, 2);
  AddLength("eRof"_code, &Preset::rotaryOffset, 2);
  SetRange("eRof"_code, kRotaryOffset);
  AddNumber({"eTun"_code, "slTu"_code, &Preset::factor, kTuning});
}

void Paper::FitFieldToRotary(Preset& preset) const {
  const Point flat = m_owner.GetFlatField().value_or(GetModel().GetBed());
  if (GetModel().Has(LaserFeatures::NarrowRotary)) preset.fieldX = preset.rotary ? kNarrowRotaryWidth : flat.x;
  preset.fieldY = preset.rotary ? preset.rotaryDiameter * std::numbers::pi : flat.y;
}

void Paper::ShowRules() {
  const Preset& preset = GetPreset();
  const EngraverModel& model = GetModel();
  SetRange("ePax"_code, {0, model.GetBed().x});
  SetRange("ePay"_code, {0, model.GetBed().y});
  SetRange("eDia"_code, {0, model.Has(LaserFeatures::SmallRotary) ? kSmallDiameter : kUsualDiameter});
  EnableIf(!preset.rotary, {"ePay"_code});
  EnableIf(preset.rotary, {"eRof"_code});
  ShowIf(preset.rotary, {"sDia"_code, "eDia"_code});
  ShowIf(!model.Has(LaserFeatures::NoRotary), {"xRot"_code, "sRof"_code, "eRof"_code, "cRot"_code});
}

void Raster::InitControls() {
  const auto fitMatrix = [](Preset& preset, Pen&) {
    const std::vector<long> sizes = ListMatrixSizes(preset.ditherPattern);
    if (!std::ranges::count(sizes, preset.ditherMatrix)) preset.ditherMatrix = sizes.front();
  };
  AddNumber({"eCon"_code, "slCn"_code, &Preset::contrast, kContrast});
  AddList("mHlf"_code, &Preset::halftone, Text::kFirstHalftone, 2);
  AddList("mPat"_code, {&Preset::ditherPattern, fitMatrix}, Text::kFirstPattern, 4);
  AddList("mMat"_code, &Preset::ditherMatrix, [this] {
    Choices choices;
    for (const long size : ListMatrixSizes(GetPreset().ditherPattern)) {
      choices.emplace_back(ZR_FormatText("%dx%d", size, size), size);
    }
    return choices;
  });
  AddList("mDif"_code, &Preset::errorDiffusionType, Text::kFirstDiffusion, 3);
}

void Raster::ShowRules() {
  const bool isOrdered = GetPreset().halftone == Halftone::Ordered;
  ShowIf(isOrdered, {"sMat"_code, "mMat"_code, "sPat"_code, "mPat"_code});
  ShowIf(!isOrdered, {"sDif"_code, "mDif"_code});
}

void Stamp::InitControls() {
  AttachControls({{"uPrv"_code, &m_profile}});
  AddNumber({.box = "ePit"_code,
             .slider = 0,
             .value = &Preset::pitch,
             .range = {0.05, kPitch.most},
             .decimals = 2,
             .step = 0.05,
             .measure = Measure::Millimetres});
  AddNumber({"eSh1"_code, "slS1"_code, &Preset::stampCurve, kStampCurve});
  AddNumber({"eSh2"_code, "slS2"_code, &Preset::stampLevelSpan, kStampSpan});
}

void Stamp::ShowRules() {
  m_profile.levels = ZR_GetStampLevels(GetPreset());
  m_profile.Redraw();
}

// Draws a section through the stamp: the artwork in black, and on both sides in blue the height that each level
// leaves. Even the deepest level leaves a low bar.
void Stamp::Profile::Paint(CZR_DrawContext& context, const CZR_Rect& dirty) {
  constexpr double kMargin = 24;
  const CZR_Rect all = GetClientRect();
  const double middle = double(all.Width() / 2), foot = double(all.Height()) - kMargin;
  context.FillRect(dirty, 0xFFFFFF);
  for (std::size_t band = 0; band < levels.size(); ++band) {
    const double away = 2 + 5 * double(band), share = levels[band] == 0 ? 1 : double(120 - levels[band]) / 123;
    for (const double x : {middle - away, middle + away}) {
      context.FillRect({x - 2, foot - share * (foot - kMargin), x + 2, foot}, band == 0 ? 0u : 0xFF0000u);
    }
  }
}
