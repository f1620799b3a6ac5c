// The windows in which a tool's values get a name.
#pragma once

#include <deque>

#include "cutting/models/VyrnCutter.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"

void ZR_SavePresets(const CZR_VyrnCutter& cutter);  // the user is told where that fails

// The user ticks which of the values that the preset defines it is to keep.
class CZR_VyrnCutAddPreset4Dialog : public CZR_Dialog {
 public:
  CZR_VyrnCutAddPreset4Dialog(CZR_VyrnCutter& cutter, CZR_VyrnCutMaterialPreset preset)
      : m_cutter(cutter), m_preset(std::move(preset)) {}
  const CZR_VyrnCutMaterialPreset* Run();  // as the model has it now; null: cancelled

 private:
  struct Row {
    PresetValues bits;
    CZR_ControlCheckBox check{};
    CZR_Control text{};
  };

  void InitControls() override;
  bool UpdateDataFromControls() override;

  CZR_VyrnCutter& m_cutter;
  CZR_VyrnCutMaterialPreset m_preset;
  const CZR_VyrnCutMaterialPreset* m_added = nullptr;
  CZR_ControlEditBox m_name;
  CZR_Control m_type;
  std::deque<Row> m_rows;
};

class CZR_VyrnCutAddBladePreset4Dialog : public CZR_Dialog {
 public:
  CZR_VyrnCutAddBladePreset4Dialog(CZR_VyrnCutter& cutter, CZR_VyrnBladePreset blade)
      : m_cutter(cutter), m_blade(std::move(blade)) {}
  const CZR_VyrnBladePreset* Run();  // as the model has it now; null: cancelled

 private:
  void InitControls() override;
  bool UpdateDataFromControls() override;

  CZR_VyrnCutter& m_cutter;
  CZR_VyrnBladePreset m_blade;
  CZR_ControlEditBox m_name;
  CZR_ControlDropList m_type;
  CZR_Control m_offsetLabel, m_offset, m_overcutLabel, m_overcut;
};
