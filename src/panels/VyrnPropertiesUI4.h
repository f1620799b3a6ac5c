// The side bar: owns the sections, and puts them where its layout says, in the main window or in windows of their own.
#pragma once

#include <functional>
#include <memory>

#include "document/Change.h"
#include "panels/VyrnPropSideBarUI.h"
#include "ui/controls/ControlSplitBar.h"

class CZR_VyrnPropertiesSectionUI4;
class CZR_VyrnWorkspaceUI;

class CZR_VyrnPropertiesUI4 {
 public:
  explicit CZR_VyrnPropertiesUI4(CZR_VyrnWorkspaceUI& workspace);
  ~CZR_VyrnPropertiesUI4();

  // The main window binds these three controls, and calls Open once it is shown.
  CZR_VyrnPropertiesParentView m_area{*this};
  CZR_VyrnPropSideBarUI m_strip{*this};
  CZR_ControlSplitBar m_splitBar;
  void Open();

  void Refresh(Change what);
  void FinishDrags();                 // call it before a command
  void EnableSections(bool enabled);  // all but the hints, which need no document
  void ShowSection(Panel panel);      // opens the section where it is, or its window if that was closed
  void ShowHint(int page);            // the page is shown as soon as the user looks at the hints

  // When the user chooses one of the program's own arrangements of windows.
  void ApplyBasicLayout();     // one section is seen at a time
  void ApplyAdvancedLayout();  // the layers are seen below the other ones
  void SaveLayout(CZR_VyrnWorkspaceLayout& record) const;
  void RestoreLayout(const CZR_VyrnWorkspaceLayout& record);

  // The rest is for the two views of the side bar.
  const SideBarLayout& GetLayout() const { return m_layout; }
  void Rearrange(const std::function<void(SideBarLayout&)>& change);
  void SetFloating(Panel panel, bool floats);
  void PlaceSections();
  bool FocusSection(Panel panel);  // false: no control of the section takes keys
  void LeaveKeysToMat();
  const char* GetIcon(Panel panel) const;

 private:
  struct Entry;
  template <class Section>
  Section* Find(Panel panel) const;  // null: the section was not made yet
  void FinishInput();
  void PlaceSection(Panel panel);
  void OpenWindow(Panel panel);
  void FollowSelection();

  CZR_VyrnWorkspaceUI& m_workspace;
  SideBarLayout m_layout;
  std::array<std::unique_ptr<Entry>, Panel::PanelCount> m_entries;
  struct SelectionMark {  // tells whether the user has selected something else
    std::int64_t count = 0, firstId = 0, lastId = 0;
    friend bool operator==(const SelectionMark&, const SelectionMark&) = default;
  };
  SelectionMark m_selected{};  // at the last refresh
  int m_hint = 0;
  bool m_isOpen = false, m_isEnabled = true;
};
