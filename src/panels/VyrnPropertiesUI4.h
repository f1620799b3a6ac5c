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

  // The main window binds these, and calls Open once it is shown.
  CZR_VyrnPropertiesParentView m_area{*this};
  CZR_VyrnPropSideBarUI m_strip{*this};
  CZR_ControlSplitBar m_splitBar;
  void Open();

  void Refresh(Change what);
  void FinishDrags();                 // before a command
  void EnableSections(bool enabled);  // all but the hints
  void ShowSection(Panel panel);      // where it is, also if its window was closed
  void ShowHint(int page);            // whenever the hints are looked at

  void ApplyBasicLayout();
  void ApplyAdvancedLayout();
  void SaveLayout(CZR_VyrnWorkspaceLayout& record) const;
  void RestoreLayout(const CZR_VyrnWorkspaceLayout& record);

  // For its views.
  const SideBarLayout& GetLayout() const { return m_layout; }
  void Rearrange(const std::function<void(SideBarLayout&)>& change);
  void SetFloating(Panel panel, bool floats);
  void PlaceSections();
  bool FocusSection(Panel panel);  // false: nothing in it takes keys
  void LeaveKeysToMat();
  const char* GetIcon(Panel panel) const;

 private:
  struct Entry;
  template <class Section>
  Section* Find(Panel panel) const;  // null: it was not made yet
  void FinishInput();
  void PlaceSection(Panel panel);
  void OpenWindow(Panel panel);
  void FollowSelection();

  CZR_VyrnWorkspaceUI& m_workspace;
  SideBarLayout m_layout;
  std::array<std::unique_ptr<Entry>, Panel::PanelCount> m_entries;
  std::array<std::int64_t, 3> m_selected{};  // how many objects, and the first and the last one, when last looked at
  int m_hint = 0;
  bool m_isOpen = false, m_isEnabled = true;
};
