// The base of dialogs that make something of the selection: the mat shows a preview, and OK is one edit.
#pragma once

#include "canvas/render/PageRenderer.h"
#include "document/undo/EditScope.h"
#include "pathops/Inputs.h"
#include "ui/FieldsDialog.h"

class CZR_VyrnPage;
class CZR_VyrnWorkspaceUI;

// Lengths are shown in the document's unit. There is a current page while it lives.
class CZR_VyrnFxDialog : public FieldsDialog {
 public:
  CZR_VyrnFxDialog(CZR_VyrnWorkspaceUI& workspace, std::string_view editName);
  ~CZR_VyrnFxDialog() override;  // clears the overlays

  bool OnCommand(Code command) override;

 protected:
  // Without them every change is previewed. Whether they do that is one setting for all effects, which OK keeps; but a
  // dialog may have its own.
  void AddPreviewControls(Code check = "cUpd"_code, Code button = "bUpd"_code);
  void AddPreviewControls(Code check, Code button, bool& isAutomatic);
  void AddPreviewButton(Code button) { m_previewButton = button; }  // nothing is previewed without it

  virtual void UpdatePreview() = 0;
  virtual void OnValuesConfirmed() {}      // by the preview button, or by OK
  virtual bool Prepare() { return true; }  // at OK, before the edit opens: the place for a job; false: it stays open
  virtual bool Apply() = 0;                // inside the edit; false: it is put back, and the dialog ends

  // What Apply changes or puts in: if it has many nodes, the edit is a job.
  virtual ObjectList GetEdited() const;

  void ShowPreview(ObjectPtr object, OverlayList list);  // in place of the last one; null: none
  void PreviewByApplying();  // to the selection itself, which is as it was before OK, and after Cancel
  void TakeBackPreview() { m_applied.reset(); }
  bool IsAutomatic() const { return m_isAutomatic ? *m_isAutomatic : m_previewButton == 0; }
  CZR_VyrnPage& GetPage() const;

  void SetupControls() override;  // moves the window off the middle of the mat
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;
  void OnValueChanged(Code code) override;
  void OnValueRefused(Code) override { ShowPreview(nullptr, OverlayList::Top); }

  CZR_VyrnWorkspaceUI& m_workspace;

 private:
  bool ConfirmValues();  // false: a box holds what was refused

  CZR_String m_editName;
  Code m_previewButton = 0;
  const bool* m_isAutomatic = nullptr;
  std::optional<bool> m_sharedAutomatic{};
  std::optional<EditScope> m_applied;  // as a preview
};
