// Typing in a window instead of on the mat. The mat shows each change, and all of them are one edit.
#pragma once

#include "text/VyrnTextStyle.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlTextViewBox.h"

class CZR_VyrnWorkspaceUI;

bool& ZR_TypesInDialog();  // true: a click with a text tool opens this window; false at each start

class CZR_VyrnPropTextInputDialog : public CZR_Dialog {
 public:
  static void Run(CZR_VyrnWorkspaceUI& workspace, TextKind kind);  // the selected text, or else a new one of that kind

 private:
  CZR_VyrnPropTextInputDialog(CZR_VyrnWorkspaceUI& workspace, TextKind kind) : m_workspace(workspace), m_kind(kind) {}
  void InitControls() override { AttachControls({{"eTxt"_code, &m_box}}); }
  void UpdateControlsFromData() override;
  void OnEditEnd(CZR_Control&) override;

  CZR_VyrnWorkspaceUI& m_workspace;
  TextKind m_kind;
  CZR_ControlTextViewBox m_box;
};
