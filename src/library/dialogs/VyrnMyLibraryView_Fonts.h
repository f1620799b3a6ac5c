// The tab with fonts on the left, and the letters of one of them on the right: a click types a letter.
#pragma once

#include "library/VyrnShapeLibrary.h"
#include "library/dialogs/GridTab.h"
#include "text/VyrnFontList.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlListView.h"
#include "ui/controls/ControlSplitBar.h"

class CZR_VyrnWorkspaceUI;

class CZR_VyrnMyLibraryView_Fonts : public GridTab {
 public:
  explicit CZR_VyrnMyLibraryView_Fonts(CZR_VyrnWorkspaceUI& workspace);

  void Refresh(Change what);
  void FillMenu(CZR_Menu& menu) const override;
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void SetupControls() override;
  void Reload();  // call it when the list of fonts has changed
  void OnKindChosen();
  void OnFontChosen();
  void ShowFont(const CZR_VyrnFontRef& font);
  void TypeLetter(std::size_t index);

  CZR_VyrnWorkspaceUI& m_workspace;
  FontKind m_kind = FontKind::All;
  CZR_VyrnFontList::Fonts m_fonts;  // the fonts in the list's rows
  std::optional<CZR_VyrnShapeLibrary> m_letters;

  CZR_ControlSplitBar m_splitBar;
  CZR_ControlDropList m_kinds;
  CZR_ControlButton m_favorite;
  CZR_ControlListView m_list;
};
