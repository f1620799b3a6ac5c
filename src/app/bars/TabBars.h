// The tabs above the mat, for the open documents, and those below it, for the pages of the current one.
#pragma once

#include "ui/controls/TabStrip.h"

class CZR_VyrnWorkspaceDialog;

class CZR_VyrnControlProjectBar : public TabStrip {
 public:
  explicit CZR_VyrnControlProjectBar(CZR_VyrnWorkspaceDialog& window);
  void Refresh();

 private:
  void OnSelect(std::size_t index) override;
  void OnAdd() override;
  void OnClose() override;

  CZR_VyrnWorkspaceDialog& m_window;
};

class CZR_VyrnControlPageBar : public TabStrip {
 public:
  explicit CZR_VyrnControlPageBar(CZR_VyrnWorkspaceDialog& window);
  void Refresh();
  void ShowPagesMenu();

 private:
  void OnSelect(std::size_t index) override;
  void OnAdd() override;
  void OnClose() override;
  void OnDoubleClick() override;
  void OnContextMenu() override { ShowPagesMenu(); }
  void OnMove(std::size_t from, std::size_t to) override;

  CZR_VyrnWorkspaceDialog& m_window;
};
