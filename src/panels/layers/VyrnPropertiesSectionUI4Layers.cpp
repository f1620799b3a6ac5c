/*
 * Joins the layers list, its two buttons and its menu to the workspace's commands. The menu button
 * and a right click in the list show the same items, which FillMenu makes from kMenu. A chosen
 * item and a pressed button both end in OnCommand, which deletes by itself and passes all else to
 * the workspace. UpdateControlsFromData brings the delete button and the rows up to date.
 */
#include "panels/layers/VyrnPropertiesSectionUI4Layers.h"

#include "canvas/SelectionEdits.h"
#include "canvas/VyrnControlMatUI.h"
#include "core/resources/Resources.h"
#include "document/VyrnPage.h"
#include "workspace/CommandCodes.h"

namespace {

struct ItemRow {
  Code command = 0;  // 0: a line
  const char* title = "";
};
constexpr ItemRow kMenu[] = {{"mLyf"_code, "New Folder"},
                             {"mLyc"_code, "Duplicate in Place"},
                             {"mLyd"_code, "Delete"},
                             {},
                             {"mLy0"_code, "Bring to Front"},
                             {"mLy1"_code, "Bring Forward"},
                             {"mLy2"_code, "Send Backward"},
                             {"mLy3"_code, "Send to Back"},
                             {"mLyv"_code, "Send to Page…"},
                             {},
                             {"mLsw"_code, "Show All"},
                             {"mLhd"_code, "Hide All"},
                             {"mLvt"_code, "Invert Visibility"},
                             {},
                             {"mLlk"_code, "Lock All"},
                             {"mLun"_code, "Unlock All"},
                             {"mLlt"_code, "Invert Locks"},
                             {},
                             {"mLyp"_code, "Properties…"}};

}  // namespace

void CZR_VyrnPropertiesSectionUI4Layers::InitControls() {
  AttachControls({{"uLhr"_code, &m_header},
                  {"uLyv"_code, &m_list},
                  {"bLfl"_code, &m_newFolder},
                  {"bLtr"_code, &m_delete},
                  {"bMnu"_code, &m_menu}});
}

void CZR_VyrnPropertiesSectionUI4Layers::SetupControls() {
  m_list.m_OnClickBesideRows.Add([this](const auto&) {
    m_wasClickedBesideRows = true;
    m_workspace.Changed(Change::Selection);
  });
  m_list.m_OnContextMenu.Add([this](const auto&) {
    After({}, [this] {  // later: the click has changed the selection, and the menu's items depend on that
      CZR_Menu menu;
      FillMenu(menu);
      // 0 means that nothing was chosen, and no command is run.
      if (const Code chosen = menu.TrackPopup()) OnCommand(chosen);
    });
  });
  m_menu.m_OnOpening.Add([this](CZR_Menu& menu) { FillMenu(menu); });
}

void CZR_VyrnPropertiesSectionUI4Layers::FillMenu(CZR_Menu& menu) const {
  // Emptied first, or a menu that is filled a second time would show its items twice.
  menu.RemoveAllItems();
  for (const auto& [command, title] : kMenu) {
    if (command) {
      menu.AppendItem(command, ZR_TranslateText(title));
      // The state is asked for at this moment only, so the menu has to be filled again each time
      // it opens.
      menu.EnableItem(command, m_workspace.IsEnabled(command));
    } else {
      menu.AppendSeparator();
    }
  }
}

void CZR_VyrnPropertiesSectionUI4Layers::UpdateControlsFromData() {
  const CZR_VyrnPage* const page = m_workspace.GetCurrentPage();
  m_delete.Enable(page && !page->GetSelection().IsEmpty());  // also when only an empty folder is selected
  // Can be called at every update, since the rows are made anew only if the page or its tree has
  // changed.
  m_list.UpdateRows();
}

bool CZR_VyrnPropertiesSectionUI4Layers::OnCommand(Code command) {
  // The button for a new folder has a code of its own, which is exchanged here for the workspace's
  // command; other codes pass unchanged.
  if (command != m_delete.GetCode())
    return m_workspace.OnCommand(command == m_newFolder.GetCode() ? CommandCode::kNewFolder : command);
  // Whatever the mat's tool has begun is finished before the selection is deleted, as it may
  // concern the same objects.
  m_workspace.GetMatView().FinishToolActions();
  return m_workspace.GetDocument() && ZR_DeleteSelection(*m_workspace.GetDocument());
}
