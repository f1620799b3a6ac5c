// A button that opens a menu below itself. What is chosen there reaches the dialog as a command.
#pragma once

#include "core/events/Event.h"
#include "ui/Menu.h"
#include "ui/controls/ControlButton.h"

class CZR_ControlButtonMenu : public CZR_ControlButton {
 public:
  CZR_Menu& GetMenu() { return m_menu; }
  TZR_Event<CZR_Menu&> m_OnOpening;  // called before the menu opens, to bring it up to date

 protected:
  void OnAction() override;
  bool IsCommand() const override { return false; }

 private:
  CZR_Menu m_menu;
};

using CZR_VyrnMenuButton = CZR_ControlButtonMenu;
