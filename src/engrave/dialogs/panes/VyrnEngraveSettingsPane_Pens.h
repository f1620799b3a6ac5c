// The table of the sixteen pens, and the values of the chosen one.
#pragma once

#include "engrave/dialogs/EngravePane.h"
#include "ui/color/ControlColorButton.h"
#include "ui/controls/ControlListView.h"

class CZR_VyrnEngraveSettingsPane_Pens : public EngravePane {
 public:
  using EngravePane::EngravePane;
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void ShowRules() override;
  std::size_t GetPenIndex() const override { return m_pen; }
  void FillPenList();

  CZR_ControlListView m_table;
  CZR_ControlColorButton m_color;
  CZR_Control m_colorText;
  std::size_t m_pen = 0;
  std::vector<std::size_t> m_order;              // the rows' pens: those that the job uses come first
  const EngraverModel* m_listedModel = nullptr;  // what the table shows
  CZR_VyrnEngravePenPalette m_listedPens;
  PenColors m_listedColors;
};
