// What becomes of the selected objects beyond their look: shadow, welding, clipping, and what the cutter does with
// them.
#pragma once

#include "panels/NumberBox.h"
#include "panels/VyrnPropertiesSectionUI4.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlStaticText.h"

// A list whose items depend on the current cutter. It may be open while the section is refreshed.
class CutterDropList : public CZR_ControlDropList {
 public:
  void ShowItems(const std::vector<CZR_String>& items, std::optional<long> chosen);

 private:
  std::vector<CZR_String> m_items;
};

class CZR_VyrnPropertiesSectionUI4Style : public CZR_VyrnPropertiesSectionUI4 {
 public:
  using CZR_VyrnPropertiesSectionUI4::CZR_VyrnPropertiesSectionUI4;
  bool OnCommand(Code command) override;

 private:
  struct Values;
  void InitControls() override;
  void SetupControls() override;
  void UpdateControlsFromData() override;
  void OnEditEnd(CZR_Control& control) override;

  void ShowShadow(const Values& values);
  void ShowCutLineType(const Values& values);
  void ShowClipping();
  void ShowTools(const Values& values);
  void ShowPresets(const Values& values);
  void OnStyleChanged();
  void OnCutLineTypeChanged();
  void OnClipChanged();
  void OnToolChanged();

  CZR_ControlDropList m_style, m_clip;
  CutterDropList m_cutType, m_tool, m_preset;
  CZR_ControlStaticText m_sizeLabel, m_miterLabel, m_toolLabel, m_presetLabel;
  CZR_ControlButton m_editPresets;
  NumberBox m_size, m_miter;
  CZR_ControlCheckBox m_weld;
  std::vector<CutDrawType> m_cutTypes;  // what the items of the cut type lists stand for
  std::vector<CutPresetPtr> m_presets;
};
