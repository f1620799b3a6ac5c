// The strip of tools beside the mat. A button stands for one tool, or for a family of tools: held down, or clicked with
// the right button, it offers the others.
#pragma once

#include <array>
#include <span>

#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"

class CZR_VyrnWorkspaceUI;

struct ToolEntry {
  int id;
  const char* icon;
  TextId name{};  // in the family's menu
};

class CZR_VyrnToolsButton : public CZR_ControlButtonSticky {
 public:
  void SetEntries(std::span<const ToolEntry> entries);
  int GetCurrentToolId() const { return m_current->id; }
  void SetCurrentTool(int id);  // if the tool is one of the button's, the button stands for it, and is down

 private:
  void ShowEntry(const ToolEntry& entry);
  void OpenExtras();

  std::span<const ToolEntry> m_entries;
  const ToolEntry* m_current = nullptr;
};

class CZR_VyrnToolsPanel : public CZR_Dialog {
 public:
  explicit CZR_VyrnToolsPanel(CZR_VyrnWorkspaceUI& workspace) : m_workspace(workspace) {}

  bool Open(CZR_Dialog& window, Code place) { return CreateView("CZRNS_VyrnToolsPanelViewController", window, place); }
  static std::vector<std::pair<int, TextId>> ListTools();  // all tools of the strip, with their names
  void SetCurrentTool(int id);                             // only shows which tool is chosen
  void ChooseTool(int id);                                 // switches to it
  bool OnCommand(Code command) override;                   // a button's code chooses the tool that it stands for

 private:
  void InitControls() override;

  CZR_VyrnWorkspaceUI& m_workspace;
  std::array<CZR_VyrnToolsButton, 17> m_buttons;
};
