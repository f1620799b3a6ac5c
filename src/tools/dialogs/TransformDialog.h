// What the dialogs that move, turn and scale the selection share: each Apply starts from the objects as they were, OK
// keeps the result as one step, and Cancel puts everything back.
#pragma once

#include "document/undo/EditScope.h"
#include "ui/FieldsDialog.h"

class CZR_VyrnSelection;
class CZR_VyrnWorkspaceUI;

class TransformDialog : public FieldsDialog {
 public:
  TransformDialog(CZR_VyrnWorkspaceUI& workspace, TextId name, Code apply);  // of its current page
  bool OnCommand(Code command) override;

 protected:
  // Perhaps on another thread. Records what it changes. It changes nothing where the values say what there is.
  virtual void Transform(CZR_UndoAction_Vyrn& action, bool isFinal) = 0;
  bool UpdateDataFromControls() final;
  virtual bool AreValuesUsable() { return true; }  // else the user is told
  double GetLengthStep() const;                    // of the arrows, as it is shown

  CZR_VyrnPage& m_page;
  CZR_VyrnSelection& m_selection;

 private:
  bool ReadValues();  // and puts back what they are for; false: the user was told what is wrong
  void Apply();

  TextId m_name;
  Code m_apply;
  std::optional<EditScope> m_edit{};
};
