// Menus, of the menu bar and popped up. An item is known by its command's code, also in the menus within a menu.
#pragma once

#include <functional>
#include <memory>

#include "core/Code.h"
#include "core/text/String.h"
#include "geometry/Point.h"

class CZR_Dialog;
class CZR_DrawContext;
class CZRNS_Menu_Impl;  // in ui/qt/

struct MenuItem {
  Code command = 0;
  CZR_String title{};
  CZR_String shortcut{};     // "Ctrl+Shift+G"; several: "Ctrl+Y; Ctrl+Shift+Z"
  CZR_String icon{};         // a file in res/icons/
  bool isChoice = false;     // one of several: a dot marks the chosen one, not a tick
  bool marksLetter = false;  // true: "&" stands before the letter that chooses the item; false: "&" is shown as it is
};

// What an item's own painter gets; the item's corner is at 0, 0.
struct ZR_MENU_DRAWITEM {
  CZR_DrawContext& context;
  Code command = 0;
  double width = 0, height = 0;
  bool highlighted = false;  // the selection's background is there already
};

class CZR_Menu {
 public:
  CZR_Menu();
  ~CZR_Menu();
  CZR_Menu(const CZR_Menu&) = delete;
  CZR_Menu& operator=(const CZR_Menu&) = delete;

  void AppendItem(Code command, std::string_view title);
  void AppendItem(const MenuItem& item);
  void InsertItem(Code before, const MenuItem& item);  // `before` names the item that follows; 0 or unknown: at the end
  void AppendSeparator();
  CZR_Menu& AppendMenu(std::string_view title, Code tag = 0);
  CZR_Menu& AppendMenu(const MenuItem& item);  // its command is the tag
  CZR_Menu* GetSubMenu(Code tag);              // null: none
  bool DeleteItem(Code command);               // false, here and below: no item has that command
  void RemoveAllItems();
  int GetItemCount() const;  // separators and menus included

  bool ShowItem(Code command, bool show);
  bool EnableItem(Code command, bool enable);
  bool IsItemEnabled(Code command) const;
  bool CheckItem(Code command, bool check);
  bool IsItemChecked(Code command) const;
  void UncheckAll();
  bool SetItemText(Code command, std::string_view title);
  bool SetItemText(const MenuItem& item);
  CZR_String GetItemText(Code command) const;  // as it is shown

  // The program itself paints the items of this menu.
  void SetItemDrawer(long width, long height, std::function<void(const ZR_MENU_DRAWITEM&)> draw);
  void SetOnOpening(std::function<void()> update);  // called each time before the menu is shown

  Code TrackPopup();                 // at the mouse; 0: nothing chosen
  Code TrackPopup(const Point& at);  // on the screen

 private:
  friend class CZR_MenuBar;
  friend class CZRNS_Menu_Impl;
  std::unique_ptr<CZRNS_Menu_Impl> m_impl;
};

// The menu bar of a main window, which gets the commands. Calls by an item's code find it in any of the bar's menus.
class CZR_MenuBar : public CZR_Menu {
 public:
  explicit CZR_MenuBar(CZR_Dialog& window);
};
