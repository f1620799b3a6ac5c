// What the tabs of the library's windows have in common: the grid, its slider, its line of text, and a menu.
#pragma once

#include "library/VyrnFileEntry.h"
#include "library/dialogs/VyrnControlMyLibraryThumbnails.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButtonMenu.h"
#include "ui/controls/ControlSlider.h"
#include "ui/controls/ControlStaticText.h"
#include "ui/controls/ControlTab.h"

class GridTab : public CZR_Dialog {
 public:
  using Grid = CZR_VyrnControlMyLibraryThumbnails;

  Grid& GetThumbnails() { return m_grid; }
  virtual void FillMenu(CZR_Menu& menu) const;  // for the window's button; its commands reach OnCommand
  bool OnCommand(Code command) override;

 protected:
  // `scope`: the LibraryTypes that the store is asked for; 0: none.
  explicit GridTab(unsigned scope) : m_scope(scope) {}
  void InitControls() override;
  Grid::Items ItemsOf(const Entries& entries);  // the entries must not change while they are shown

  Grid m_grid;
  CZR_ControlSlider m_size;
  CZR_ControlStaticText m_info;

 private:
  const unsigned m_scope;
};

// The tabs of one window, with the button at the end of their strip.
class GridTabs {
 public:
  CZR_ControlTab strip;
  CZR_VyrnMenuButton button;

  GridTabs();
  void Add(GridTab& tab, std::string_view layout, TextId title);
  bool OnCommand(Code command) { return GetCurrent().OnCommand(command); }  // a command of the button's menu

 private:
  GridTab& GetCurrent() { return *m_tabs[std::size_t(strip.GetSelectedTab())]; }
  std::vector<GridTab*> m_tabs;
};

// Draws a small picture on white, for a row of a list.
CZR_Image ZR_MakeListPicture(long width, long height, const std::function<void(CZR_DrawContext&)>& draw);
