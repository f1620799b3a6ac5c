// Lies over the mat while no document is open: the recent projects, and the ways to another one.
#pragma once

#include "app/welcome/ProjectThumbs.h"
#include "ui/controls/ControlImage.h"
#include "ui/controls/ControlStaticText.h"
#include "workspace/VyrnWorkspaceUI.h"

class CZR_VyrnWelcomeUI : public CZR_Dialog {
 public:
  explicit CZR_VyrnWelcomeUI(CZR_VyrnWorkspaceUI& workspace);

  void Refresh();  // call it when the view is shown, or the recent projects have changed
  bool OnCommand(Code command) override;

 private:
  // Files dropped here are opened, as on the mat.
  class CZR_VyrnControlWelcomeRecentThumbs : public ProjectThumbs {
   public:
    explicit CZR_VyrnControlWelcomeRecentThumbs(CZR_VyrnWorkspaceUI& workspace);
    bool OnDrop(const DropEvent& event) override;

   private:
    CZR_VyrnWorkspaceUI& m_workspace;
  };

  void InitControls() override;
  void ShowFiles();
  void ForgetDeleted();

  CZR_VyrnWorkspaceUI& m_workspace;
  CZR_VyrnControlWelcomeRecentThumbs m_thumbs{m_workspace};
  CZR_ControlImage m_logo;
  CZR_ControlStaticText m_recentName;
  CZR_Control m_recovered, m_clear;  // shown only when there are documents to recover, or recent projects to clear
};
