// Asks for a new project's name, mat and unit. The boxes hold the size as the mat will be seen; the list, which names
// upright mats, fills them, and follows them.
#pragma once

#include "app/dialogs/SizeBoxes.h"
#include "app/documents/NewProject.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlDropList.h"

class CZR_VyrnNewProjectDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnNewProjectDialog(NewProject& project) : m_project(project) {}
  bool Run() { return DoModal("CZRNS_VyrnNewProjectWindowController") == Answer::kOk; }

  bool OnCommand(Code command) override;

 private:
  struct Item {
    CZR_String title{};             // empty: a line
    std::optional<MatSize> size{};  // none: a line, or whatever is typed
    CZR_String name{};              // that the user has given it
  };

  void InitControls() override;
  void SetupControls() override;
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;
  void OnEditEnd(CZR_Control& control) override;
  void SelectItemOfSize();
  void TurnLimits();
  // Of an upright mat from the size in the boxes, and back.
  MatSize Turned(MatSize size) const { return m_isHorizontal ? MatSize{size.height, size.width} : size; }
  const Item& GetItem() const { return m_items[std::size_t(m_sizes.GetCurSel())]; }

  NewProject& m_project;
  std::vector<Item> m_items;
  bool m_isHorizontal = false;
  SizeBoxes m_boxes{ZR_MatLimits()};
  CZR_ControlEditBox m_name;
  CZR_ControlDropList m_sizes, m_orientation, m_units;
};
