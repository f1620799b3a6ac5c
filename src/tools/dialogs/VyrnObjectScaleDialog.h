// Gives the selection a size, or scales it by percentages: as a whole or each object, on this page or on all.
#pragma once

#include "core/settings/groups/ArrangeSettings.h"
#include "tools/dialogs/TransformDialog.h"
#include "ui/controls/ControlEditBoxMeasure.h"

class CZR_VyrnObjectScaleDialog : public TransformDialog {
 public:
  explicit CZR_VyrnObjectScaleDialog(CZR_VyrnWorkspaceUI& workspace);

 private:
  void InitControls() override;
  void UpdateControlsFromData() override;
  void OnValueChanged(Code) override { UpdateControlsFromData(); }
  void OnEditEnd(CZR_Control& control) override;
  void Transform(CZR_UndoAction_Vyrn& action, bool isFinal) override;

  void OnModeChanged();
  Point GetFactors(Point size) const;  // for something of that size, by the dialog's values
  // Scales the objects as one block by these factors, or each by its own when the user has chosen that.
  void Scale(CZR_UndoAction_Vyrn& action, const CZR_VyrnSelection& objects, Point blockFactors) const;

  const Point m_start;                               // inches: the selection's size at first
  ScaleMode m_mode, m_valuesMode = ScaleMode::Size;  // as chosen; what m_values are now
  Point m_values;                                    // inches, or factors
  bool m_keepsProportions, m_allPages = false, m_individually = false;
  bool m_heightLeads = false;  // the height was typed last: with proportions kept, the width follows it
  CZR_ControlEditBoxMeasure m_width, m_height;
};
