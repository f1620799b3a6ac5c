// Asks for the name of an arrangement of the windows: of a new one, or of one that gets another name.
#pragma once

#include "ui/Dialog.h"
#include "ui/controls/ControlEditBox.h"

class CZR_VyrnSaveWorkspaceDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnSaveWorkspaceDialog(const CZR_String& name) : m_name(name) {}
  bool Run() { return DoModal("CZRNS_VyrnSaveWorkspaceWindowController") == Answer::kOk; }
  const CZR_String& GetName() const { return m_name; }  // after Run gave true, never empty

 protected:
  virtual bool MayTake(const CZR_String& name);  // asks before a name replaces another arrangement

 private:
  void InitControls() override { AttachControls({{"eNam"_code, &m_edit}}); }
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;

  CZR_String m_name;
  CZR_ControlEditBox m_edit;
};

class CZR_VyrnRenameWorkspaceDialog : public CZR_VyrnSaveWorkspaceDialog {
 public:
  explicit CZR_VyrnRenameWorkspaceDialog(const CZR_String& name) : CZR_VyrnSaveWorkspaceDialog(name), m_old(name) {}

 private:
  void SetupControls() override;
  bool MayTake(const CZR_String& name) override;

  CZR_String m_old;
};
