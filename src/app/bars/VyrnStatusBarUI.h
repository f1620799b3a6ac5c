// The strip at the bottom of the main window: what is selected, a message, where the pointer is, and the zoom.
#pragma once

#include "ui/Dialog.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlStaticText.h"

class CZR_VyrnWorkspaceUI;

class CZR_VyrnStatusBarUI : public CZR_Dialog {
 public:
  explicit CZR_VyrnStatusBarUI(CZR_VyrnWorkspaceUI& workspace) : m_workspace(workspace) {}
  bool Open(CZR_Dialog& window, Code place) { return CreateView("CZRNS_VyrnStatusBarViewController", window, place); }

  void SetText(std::string_view text) { m_text.SetText(text); }
  void SetPointer(std::string_view text) { m_pointer.SetText(text); }
  void SetMessage(std::string_view text);  // stays until the next command
  void Refresh();
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void OnEditEnd(CZR_Control& control) override;
  void ZoomTo(double percent);
  void ShowZoom();

  CZR_VyrnWorkspaceUI& m_workspace;
  CZR_ControlStaticText m_text, m_message, m_pointer, m_zoomLabel;
  CZR_ControlComboBox m_zoom;
  double m_shownZoom = 0;
};
