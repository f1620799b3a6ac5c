// The window in which the user keeps the list of their cutters.
#pragma once

#include "cutting/models/VyrnCutterList.h"
#include "ui/ControlButton.h"
#include "ui/ControlDropList.h"
#include "ui/ControlListView.h"
#include "ui/Dialog.h"

// The user's list changes at once, however the window ends.
class CZR_VyrnCutterManagerDialog : public CZR_Dialog {
 public:
  bool Run();  // true: ended with Done
  bool HasChanged() const { return m_hasChanged; }
  std::optional<MatSize> GetWantedMat() const;  // of the cutter that was added last

  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void SetupControls() override;
  void ListUserCutters();
  void OnCompanyChanged();
  void OnAddCutter();
  void OnRemoveCutter();
  void OnClearCutterList();
  CZR_VyrnCutter* GetOfferedCutter() const;
  CZR_VyrnCutter* GetSelectedCutter() const;

  CZR_ControlListView m_list;
  CZR_ControlButton m_add, m_remove, m_removeAll;
  CZR_ControlDropList m_companies, m_models;
  bool m_hasChanged = false;
  const CZR_VyrnCutter* m_lastAdded = nullptr;
};
