// Font and settings of the selected texts or letters, or of those that are typed next.
#pragma once

#include <array>

#include "panels/NumberBox.h"
#include "panels/VyrnPropertiesSectionUI4.h"
#include "text/VyrnFontList.h"
#include "text/VyrnTextStyle.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"

class CZR_VyrnPropertiesSectionUI4Text : public CZR_VyrnPropertiesSectionUI4 {
 public:
  using CZR_VyrnPropertiesSectionUI4::CZR_VyrnPropertiesSectionUI4;
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void SetupControls() override;
  void UpdateControlsFromData() override;
  void OnEditEnd(CZR_Control& control) override;

  bool RunCommand(Code command);
  FontKind GetView() const { return FontKind(m_view.GetCurSel()); }
  const CZR_VyrnFontRef* GetChosenFont() const;  // null: none is chosen
  void ShowFonts();
  void ShowSetting(const TextSettingRow& row);
  double GetFactor(const TextSettingRow& row) const;  // from the setting's value to the number that is shown

  CZR_ControlDropList m_view, m_fontList;
  CZR_VyrnFontList::Fonts m_fonts;  // the fonts in m_fontList
  CZR_String m_otherFont{};         // the item below the fonts
  bool m_showsSamples = false;      // true: the list shows each font's name in that font
  CZR_ControlButton m_favorite, m_justifySettings;
  CZR_ControlButtonSticky m_bold, m_italic;
  std::array<CZR_ControlButtonSticky, 4> m_justify;
  CZR_Control m_skewLabel;
  std::map<TextSetting, NumberBox> m_boxes;
  std::map<TextSetting, CZR_ControlDropList> m_lists;
};
