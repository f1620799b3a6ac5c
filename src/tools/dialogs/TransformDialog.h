// What the dialogs that move, turn and scale the selection share: each Apply starts from the objects as they were, OK
// keeps the result as one step, and Cancel puts everything back.
#pragma once

#include "document/undo/EditScope.h"
#include "ui/FieldsDialog.h"

class CZR_VyrnSelection;
class CZR_VyrnWorkspaceUI;

class TransformDialog : public FieldsDialog {
 public:
  TransformDialog(CZR_VyrnWorkspaceUI& workspace, TextId name, Code apply);  // for the selection of the current page
  bool OnCommand(Code command) override;

 protected:
  // Changes the selection by the dialog's values, and records that in `action`; it may run on another thread. Values
  // that are as the selection is change nothing. isFinal: called by OK, which may also change other pages; Apply only
  // shows the result on this one.
  virtual void Transform(CZR_UndoAction_Vyrn& action, bool isFinal) = 0;
  bool UpdateDataFromControls() final;
  virtual bool AreValuesUsable() { return true; }  // false: they are not, and the user was told why
  double GetLengthStep() const;                    // the step of the arrows, in the shown unit

  CZR_VyrnPage& m_page;
  CZR_VyrnSelection& m_selection;

 private:
  bool ReadValues();  // undoes the last Apply; false: a value is wrong, which the user was told
  void Apply();

  TextId m_name;
  Code m_apply;
  std::optional<EditScope> m_edit{};
};
