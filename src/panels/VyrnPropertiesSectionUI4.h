// What the sections of the side bar have in common. Each is a pane that is made when it is first shown, and made anew
// when it floats or docks. While it is seen, UpdateControlsFromData follows the changes that its row in Sections.cpp
// names.
#pragma once

#include <functional>

#include "core/Unit.h"
#include "document/selection/VyrnSelection.h"
#include "ui/Dialog.h"
#include "workspace/VyrnWorkspaceUI.h"

class CZR_VyrnPropertiesSectionUI4 : public CZR_Dialog {
 public:
  explicit CZR_VyrnPropertiesSectionUI4(CZR_VyrnWorkspaceUI& workspace) : m_workspace(workspace) {}

  void Refresh() { UpdateControlsFromData(); }
  virtual void FinishDrag() {}  // a command comes, or the section is closed, while the mouse drags something in it
  bool OnCommand(Code command) override { return m_workspace.OnCommand(command); }  // also the commands of menus

 protected:
  CZR_VyrnSelection* GetSelection() const;  // null: no object is selected
  Unit GetUnit() const;                     // of the current document

  // Changes the selection as one step in the history, after the current tool has finished. Does
  // nothing without a selection.
  void EditSelection(TextId name, const std::function<void(CZR_VyrnSelection&)>& change);  // changes attributes
  template <class T>
  void SetOnSelection(TextId name, const Attribute<T>& attribute, const std::type_identity_t<T>& value) {
    EditSelection(name, [&](CZR_VyrnSelection& selection) { selection.Set(attribute, value); });
  }

  CZR_VyrnWorkspaceUI& m_workspace;
};
