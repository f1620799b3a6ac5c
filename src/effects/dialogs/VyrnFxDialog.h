// The base of dialogs that make something from the selection. The mat shows a preview, and OK makes one edit.
#pragma once

#include "canvas/render/PageRenderer.h"
#include "document/undo/EditScope.h"
#include "pathops/Inputs.h"
#include "ui/FieldsDialog.h"

class CZR_VyrnPage;
class CZR_VyrnWorkspaceUI;

// Lengths are shown in the document's unit. A page must be open while the dialog lives.
class CZR_VyrnFxDialog : public FieldsDialog {
 public:
  CZR_VyrnFxDialog(CZR_VyrnWorkspaceUI& workspace, std::string_view editName);
  ~CZR_VyrnFxDialog() override;  // clears the overlays

  bool OnCommand(Code command) override;

 protected:
  // Adds a tick for automatic previews, and a button for a preview; without them each change is previewed. The tick is
  // one setting for all effects, kept by OK, unless the dialog gives a value of its own.
  void AddPreviewControls(Code check = "cUpd"_code, Code button = "bUpd"_code);
  void AddPreviewControls(Code check, Code button, bool& isAutomatic);
  void AddPreviewButton(Code button) { m_previewButton = button; }  // there is no preview until it is clicked

  virtual void UpdatePreview() = 0;
  virtual void OnValuesConfirmed() {}      // called by the preview button and by OK
  virtual bool Prepare() { return true; }  // at OK, before the edit opens: for jobs; false: the dialog stays open
  virtual bool Apply() = 0;  // called within the edit; false: the edit is rolled back, and the dialog ends

  void ShowPreview(ObjectPtr object, OverlayList list);  // replaces the last preview; null: there is none
  void PreviewByApplying();  // previews on the selection itself, which is put back before OK, and after Cancel
  void TakeBackPreview() { m_applied.reset(); }
  bool IsAutomatic() const { return m_isAutomatic ? *m_isAutomatic : m_previewButton == 0; }
  CZR_VyrnPage& GetPage() const;

  void SetupControls() override;  // moves the window out of the middle of the mat
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;
  void OnValueChanged(Code code) override;
  void OnValueRefused(Code) override {
    m_isPreviewDue = false;
    ShowPreview(nullptr, OverlayList::Top);
  }

  CZR_VyrnWorkspaceUI& m_workspace;

 private:
  bool ConfirmValues();  // false: a box holds a refused value

  CZR_String m_editName;
  Code m_previewButton = 0;
  const bool* m_isAutomatic = nullptr;
  bool m_isPreviewDue = false;  // soon after a value has changed
  std::optional<bool> m_sharedAutomatic{};
  std::optional<EditScope> m_applied;  // the preview that was made on the selection
};
