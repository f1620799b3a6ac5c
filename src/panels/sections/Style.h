// What becomes of the selected objects beyond their look: shadow, welding, clipping, and what the cutter does with
// them.
#pragma once

#include "panels/NumberBox.h"
#include "panels/VyrnPropertiesSectionUI4.h"
#include "ui/ControlButton.h"
#include "ui/ControlDropList.h"
#include "ui/ControlStaticText.h"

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
  void OnStyleChanged();
  void OnCutLineTypeChanged();
  void OnClipChanged();

  CZR_ControlDropList m_style, m_cutType, m_clip;
  CZR_ControlStaticText m_sizeLabel, m_miterLabel;
  NumberBox m_size, m_miter;
  CZR_ControlCheckBox m_weld;
  std::vector<int> m_cutTypes;  // of the list's items
};
