// Turns the selection clockwise about its centre, or its two axes each by an angle of their own.
#pragma once

#include "tools/dialogs/TransformDialog.h"

class CZR_VyrnObjectRotateDialog : public TransformDialog {
 public:
  explicit CZR_VyrnObjectRotateDialog(CZR_VyrnWorkspaceUI& workspace);

 private:
  void InitControls() override;
  bool AreValuesUsable() override;
  void Transform(CZR_UndoAction_Vyrn& action, bool isFinal) override;

  RotateType m_mode;
  double m_angle, m_skew;  // degrees; with RotateType::Skew, m_angle turns the new x of each point, m_skew its new y
};
