// Puts the selection's top left corner at a place, or moves it by so much.
#pragma once

#include "core/settings/groups/ToolSettings.h"
#include "tools/dialogs/TransformDialog.h"

class CZR_VyrnObjectMoveDialog : public TransformDialog {
 public:
  explicit CZR_VyrnObjectMoveDialog(CZR_VyrnWorkspaceUI& workspace);

 private:
  void InitControls() override;
  void Transform(CZR_UndoAction_Vyrn& action, bool isFinal) override;
  Point GetInPlace(MoveMode mode) const {
    return mode == MoveMode::Offset ? Point{} : m_start;
  }  // the values that move nothing

  const Point m_start;  // inches
  MoveMode m_mode;
  Point m_typed;
};
