#include "panels/sections/VyrnPropertiesSectionUI4Text.h"

#include "canvas/VyrnControlMatUI.h"
#include "core/settings/groups/GeneralSettings.h"
#include "core/text/SharedTexts.h"
#include "text/SelectionText.h"
#include "text/dialogs/FontLists.h"
#include "text/dialogs/VyrnTextJustificationDialog.h"

namespace Text {
constexpr TextId kRotateByAngle{1171}, kRotateAndSkew{1172};
constexpr TextId kStandardSize{15012}, kFixedHeight{15013}, kFixedProportional{15014};
constexpr TextId kAddFavoriteTip{2123}, kRemoveFavoriteTip{15015};
}  // namespace Text

namespace {

using SettingUnit = TextSettingRow::Unit;

constexpr double kLargest = 99999, kSmallestSize = 0.05;
constexpr Code kView = "mTvw"_code, kFont = "mTfn"_code, kFavorite = "bTfv"_code, kBold = "bTbl"_code,
               kItalic = "bTit"_code, kReloadFonts = "bTrf"_code, kAddFontFiles = "bFld"_code,
               kJustifySettings = "bJsS"_code;
constexpr Code kJustifyButtons[] = {"bJsl"_code, "bJsc"_code, "bJsr"_code, "bJsf"_code};

std::vector<CZR_String> Load(std::initializer_list<TextId> texts) { return {texts.begin(), texts.end()}; }

std::vector<CZR_String> GetChoices(TextSetting setting) {
  if (setting == TextSetting::RotateType) return Load({Text::kRotateByAngle, Text::kRotateAndSkew});
  return Load({Text::kStandardSize, Text::kFixedHeight, Text::kFixedProportional});
}

double GetLeast(const TextSettingRow& length) { return length.least > 0 ? 0.1 : -kLargest; }  // by the arrows

void SetUpBox(NumberBox& box, const TextSettingRow& row) {
  if (row.unit == SettingUnit::Degrees) {
    box.SetUnit(MeasureUnit::Degrees);
    box.AddSpinArrows(-360, 360, 10);
  } else if (row.unit == SettingUnit::Percent) {
    box.SetUnit(MeasureUnit::Percent);
    box.AddSpinArrows(5, kLargest, 5);
  } else {
    box.AddSpinArrows(GetLeast(row), kLargest, 0.1);
  }
}

}  // namespace

void CZR_VyrnPropertiesSectionUI4Text::InitControls() {
  AttachControls({{kView, &m_view},
                  {kFont, &m_fontList},
                  {kFavorite, &m_favorite},
                  {kBold, &m_bold},
                  {kItalic, &m_italic},
                  {kJustifySettings, &m_justifySettings},
                  {"sTrs"_code, &m_skewLabel}});
  for (std::size_t i = 0; i < m_justify.size(); ++i) AttachControls({{kJustifyButtons[i], &m_justify[i]}});
  for (const TextSettingRow& row : ZR_TextSettingRows()) {
    if (!row.IsChoice()) AttachControls({{row.control, &m_boxes[row.setting]}});
    if (row.IsChoice() && row.control) AttachControls({{row.control, &m_lists[row.setting]}});
  }
}

void CZR_VyrnPropertiesSectionUI4Text::SetupControls() {
  m_view.SetItems(Load({Text::kAllFonts, Text::kFavorites, Text::kFontsInUse}));
  for (auto& [setting, box] : m_boxes) SetUpBox(box, ZR_TextSettingRows()[std::size_t(setting)]);
}

void CZR_VyrnPropertiesSectionUI4Text::UpdateControlsFromData() {
  const CZR_VyrnTextStyle& style = ZR_TextStyle();
  ShowFonts();
  m_bold.SetPressed(style.font.bold);
  m_italic.SetPressed(style.font.italic);
  const std::optional<Justify> justify =
      style.IsMixed(TextSetting::Justify) ? std::nullopt : std::optional(style.justify);
  for (std::size_t i = 0; i < m_justify.size(); ++i) m_justify[i].SetPressed(Justify(i) == justify);
  m_justifySettings.Show(justify == Justify::Full);
  for (const TextSettingRow& row : ZR_TextSettingRows()) ShowSetting(row);
  const bool skews = style.rotateType == RotateType::Skew && !style.IsMixed(TextSetting::RotateType);
  m_boxes[TextSetting::Skew].Show(skews);
  m_skewLabel.Show(skews);
}

// A font that is missing, or not in this view, stands below those that can be chosen.
void CZR_VyrnPropertiesSectionUI4Text::ShowFonts() {
  CZR_VyrnFontList& all = m_workspace.GetFontList();
  if (GetView() == FontKind::Used) {
    CZR_VyrnFontUsage usage;
    if (m_workspace.GetDocument()) ZR_CountFonts(*m_workspace.GetDocument(), usage);
    all.SetUsedFonts(usage);
  }
  const bool showsSamples = ZR_Settings<GeneralSettings>().show_font_menu_sample;
  const CZR_VyrnTextStyle& style = ZR_TextStyle();
  const CZR_String name = style.IsFontMixed() ? CZR_String() : style.font.GetName();
  const CZR_VyrnFontList::Fonts& fonts = all.GetList(GetView());
  const auto current = std::ranges::find(fonts, name, &CZR_VyrnFontRef::GetName);
  const CZR_String other = current == fonts.end() ? name : CZR_String();
  const bool isOther = std::exchange(m_otherFont, other) != other;
  if (std::exchange(m_showsSamples, showsSamples) != showsSamples || m_fonts != fonts || isOther) {
    m_fonts = fonts;
    ZR_FillFontList(m_fontList, m_fonts, other);
  }
  // The item after the last font is m_otherFont.
  m_fontList.SetCurSel(name.empty() ? -1 : int(current - fonts.begin()));
  const bool removes = GetView() == FontKind::Listed;
  m_favorite.SetImage(removes ? "addfavorite2.svg" : "addfavorite.svg");
  m_favorite.SetToolTip(CZR_String(removes ? Text::kRemoveFavoriteTip : Text::kAddFavoriteTip));
  m_favorite.Enable(GetChosenFont());
}

const CZR_VyrnFontRef* CZR_VyrnPropertiesSectionUI4Text::GetChosenFont() const {
  const auto index = std::size_t(m_fontList.GetCurSel());
  return index < m_fonts.size() ? &m_fonts[index] : nullptr;
}

double CZR_VyrnPropertiesSectionUI4Text::GetFactor(const TextSettingRow& row) const {
  if (row.unit == SettingUnit::Length) return ZR_GetUnitInfo(GetUnit()).perInch;
  return row.unit == SettingUnit::Percent ? 100 : 1;
}

void CZR_VyrnPropertiesSectionUI4Text::ShowSetting(const TextSettingRow& row) {
  const CZR_VyrnTextStyle& style = ZR_TextStyle();
  const std::optional<double> value = style.IsMixed(row.setting) ? std::nullopt : std::optional(style.Get(row.setting));
  if (row.unit == SettingUnit::Length) {
    m_boxes[row.setting].SetRange(GetLeast(row), kLargest, GetUnit() == Unit::Millimetre ? 1 : 0.1);
    m_boxes[row.setting].ShowLength(value, GetUnit(), 2);
  } else if (!row.IsChoice()) {
    m_boxes[row.setting].ShowValue(value, 2, GetFactor(row));
  } else if (row.control) {
    CZR_ControlDropList& list = m_lists[row.setting];
    list.SetItems(GetChoices(row.setting));
    list.SetCurSel(value ? int(*value) : -1);
  }
}

void CZR_VyrnPropertiesSectionUI4Text::OnEditEnd(CZR_Control& control) {
  const auto rows = ZR_TextSettingRows();
  const TextSettingRow& row = *std::ranges::find(rows, control.GetCode(), &TextSettingRow::control);
  if (const std::optional<double> typed = m_boxes[row.setting].GetDouble()) {
    const double value = *typed / GetFactor(row);
    ZR_SetTextSetting(m_workspace.GetCurrentPage(), row.setting,
                      row.setting == TextSetting::Size ? std::max(value, kSmallestSize) : value);
  }
  UpdateControlsFromData();
  m_workspace.Changed(Change::Selection);
}

// A command does not interrupt the text tool: while its caret is shown, the next keys go to the mat again.
bool CZR_VyrnPropertiesSectionUI4Text::OnCommand(Code command) {
  if (!RunCommand(command)) return CZR_VyrnPropertiesSectionUI4::OnCommand(command);
  UpdateControlsFromData();
  m_workspace.Changed(Change::Selection);
  if (m_workspace.GetMatView().GetTextCaret().IsShown()) m_workspace.GetMatView().SetFocus();
  return true;
}

bool CZR_VyrnPropertiesSectionUI4Text::RunCommand(Code command) {
  CZR_VyrnPage* const page = m_workspace.GetCurrentPage();
  CZR_VyrnFontList& fonts = m_workspace.GetFontList();
  const CZR_VyrnFontRef* const font = GetChosenFont();
  if (const Code* const button = std::ranges::find(kJustifyButtons, command); button != std::end(kJustifyButtons)) {
    ZR_SetTextSetting(page, TextSetting::Justify, double(button - kJustifyButtons));
    return true;
  }
  for (const auto& [setting, list] : m_lists) {
    if (list.GetCode() != command) continue;
    ZR_SetTextSetting(page, setting, list.GetCurSel());
    return true;
  }
  switch (command) {
    case kView:
      return true;
    case kFont:
      if (font) ZR_ApplyFont(page, *font);
      return true;
    case kFavorite:
      if (!font) return true;
      if (GetView() == FontKind::Listed)
        fonts.RemoveListedFont(*font);
      else
        fonts.AddListedFont(*font);
      return true;
    case kBold:
      ZR_SetBold(page, m_bold.IsPressed());
      return true;
    case kItalic:
      ZR_SetItalic(page, m_italic.IsPressed());
      return true;
    case kReloadFonts:
      m_view.SetCurSel(int(FontKind::All));
      fonts.Reload();
      return true;
    case kAddFontFiles:
      ZR_ShowFontFileDialog();
      return true;
    case kJustifySettings:
      if (page) CZR_VyrnTextJustificationDialog::Run(m_workspace);
      return true;
    default:
      return false;
  }
}
