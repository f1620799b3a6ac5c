// The engraver and its connection, the kind of job, and the presets.
#pragma once

#include "cutting/dialogs/cut/PortControls.h"
#include "engrave/dialogs/EngravePane.h"

class CZR_VyrnEngraveSettingsPane_General : public EngravePane {
 public:
  using EngravePane::EngravePane;
  bool OnCommand(Code command) override;
  bool CanSend() const override;

 private:
  void InitControls() override;
  void ShowRules() override;
  void ShowTwoPresets();
  void TakeOtherPreset();
  void OnAddPreset();
  void OnRemovePreset();
  void OnOpenPreset();

  PortControls m_ports{m_owner.GetCutter()};
  CZR_ControlDropList m_model, m_presets;
  CZR_ControlCheckBox m_selectionOnly;
  CZR_Control m_twoPresets, m_takeOther;
  std::vector<CZR_String> m_presetNames;
};
