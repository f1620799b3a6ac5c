// The window in which the user keeps the list of their cutters.
#pragma once

#include "cutting/dialogs/setup/CutterChoosers.h"
#include "cutting/models/VyrnCutterList.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlListView.h"

// The user's list changes at once, however the window ends. `leadsOn`: a cut waits for its cutter.
class CZR_VyrnCutterManagerDialog : public CZR_VyrnCutterChooseDialog {
 public:
  explicit CZR_VyrnCutterManagerDialog(bool leadsOn = false) : m_leadsOn(leadsOn) {}
  Code Run() override { return DoModal("CZRNS_VyrnCutterManagerWindowController"); }  // Done is "ok  "
  bool HasChanged() const { return m_hasChanged; }
  // The mat for the cutter that was added last. None: the document keeps its own, or no cutter was added.
  std::optional<MatSize> GetWantedMat() const;

  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;
  void OnValueChanged(Code code) override;
  void OnAddCutter();
  void OnRemoveCutter();
  void OnClearCutterList();
  CZR_VyrnCutter* GetSelectedCutter() const;

  CZR_ControlListView m_list;
  CZR_ControlButton m_add, m_remove, m_removeAll, m_close;
  const bool m_leadsOn;
  bool m_hasChanged = false;
  const CZR_VyrnCutter* m_lastAdded = nullptr;
};
