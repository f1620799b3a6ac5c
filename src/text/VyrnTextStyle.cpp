#include "text/VyrnTextStyle.h"

#include <cmath>

#include "core/State.h"
#include "document/objects/Attributes.h"
#include "geometry/PageUnits.h"
#include "text/Texts.h"

namespace {

constexpr double kLeast = 1e-4, kMost = 1e5;  // nothing is divided by 0, and all stays within what can be drawn

using Style = CZR_VyrnTextStyle;
using enum TextSettingRow::Unit;
constexpr TextSettingRow kRows[] = {
    {TextSetting::Size, &Style::size, kLeast, kMost, Text::kUndoTextSize, "eTsz"_code, Length},
    {TextSetting::FixedSize, &Style::fixedSize, 0, 2, Text::kUndoTextSize, "mTfz"_code, Choice},
    {TextSetting::Width, &Style::width, kLeast, kMost, Text::kUndoTextWidth, "eTwd"_code, Percent},
    {TextSetting::Tracking, &Style::tracking, kLeast, kMost, Text::kUndoTextSpacing, "eTtk"_code, Percent},
    {TextSetting::VOffset, &Style::vOffset, -kMost, kMost, Text::kUndoTextOffset, "eTvo"_code, Length},
    {TextSetting::Rotate, &Style::rotate, -kMost, kMost, Text::kUndoTextRotation, "eTra"_code, Degrees},
    {TextSetting::Skew, &Style::skew, -kMost, kMost, Text::kUndoTextSkew, "eTrs"_code, Degrees},
    {TextSetting::RotateType, &Style::rotateType, 0, 1, Text::kUndoTextRotation, "eTro"_code, Choice},
    {TextSetting::LineSpacing, &Style::lineSpacing, -kMost, kMost, Text::kUndoTextSpacing, "eLed"_code, Length},
    {TextSetting::Justify, &Style::justify, 0, 3, Text::kUndoTextStyle, 0, Choice},
};

}  // namespace

std::span<const TextSettingRow> ZR_TextSettingRows() { return kRows; }

bool TextSettings::IsValid() const {
  const auto isLength = [](double inches) { return inches >= kLeast && inches <= kMost; };
  return isLength(full.width) && isLength(arch.radius) && std::abs(arch.angle) < 360 &&
         std::abs(lineSpacing) <= kMost && startOffset >= 0 && startOffset <= kMost * kUnitsPerInch;
}

double CZR_VyrnTextStyle::Get(TextSetting setting) const {
  return std::visit([this](auto member) { return double(this->*member); }, kRows[std::size_t(setting)].member);
}

bool CZR_VyrnTextStyle::Set(TextSetting setting, double value) {
  const TextSettingRow& row = kRows[std::size_t(setting)];
  if (!(value >= row.least && value <= row.most)) return false;
  std::visit([&]<class T>(T CZR_VyrnTextStyle::*member) { this->*member = T(value); }, row.member);
  m_mixed[std::size_t(setting)] = false;
  const bool turns = setting == TextSetting::Rotate || setting == TextSetting::RotateType;
  if (turns && rotateType == RotateType::Angle) Set(TextSetting::Skew, rotate);
  return true;
}

void CZR_VyrnTextStyle::SetFont(const CZR_VyrnFontRef& chosen) {
  font = chosen;
  m_isFontMixed = false;
}

CZR_VyrnTextStyle CZR_VyrnTextStyle::Enlarged(double factor) const {
  constexpr double kPerInch = 1e6;  // what is alike stays so after many steps
  CZR_VyrnTextStyle style = *this;
  for (const TextSettingRow& row : kRows) {
    if (row.unit == Length && factor != 1)
      style.Set(row.setting, std::round(Get(row.setting) * factor * kPerInch) / kPerInch);
  }
  return style;
}

void CZR_VyrnTextStyle::Include(const CZR_VyrnTextStyle& other) {
  m_isFontMixed = m_isFontMixed || !font.IsSameFont(other.font);
  for (const TextSettingRow& row : kRows) {
    if (!ZR_AreTypedAlike(Get(row.setting), other.Get(row.setting))) m_mixed[std::size_t(row.setting)] = true;
  }
}

namespace {
struct TextState {
  CZR_VyrnTextStyle selected{}, next{};
  ArchSettings arch{};
};
}  // namespace

CZR_VyrnTextStyle& ZR_TextStyle() { return ZR_State<TextState>().selected; }
CZR_VyrnTextStyle& ZR_NextTextStyle() { return ZR_State<TextState>().next; }
ArchSettings& ZR_DefaultArch() { return ZR_State<TextState>().arch; }
