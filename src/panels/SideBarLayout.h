// How the side bar is arranged, as a value: its sections, always in their order, lie in groups one above the other.
// Each group shows one of them; a section may float in a window instead. Lengths are points from the top.
#pragma once

#include <array>
#include <optional>
#include <span>
#include <vector>

#include "core/settings/VyrnWorkspaceLayout.h"

using Panel = CZR_VyrnWorkspaceLayout::Panel;

class SideBarLayout {
 public:
  // A group begins with its header and ends in the band by which it is sized; the icons lie between them.
  static constexpr long kHeader = 22, kBand = 7, kIcon = 32, kIconGap = 10;

  struct Group {
    int first = 0, end = Panel::PanelCount;
    std::optional<Panel> current = Panel::Document;  // none: all of them float
    long top = 0, height = 0;

    long GetBottom() const { return top + height; }
    long GetMinimum() const { return kHeader + kBand + (end - first) * (kIcon + kIconGap); }
    long GetIconTop(int panel) const { return top + kHeader + (panel - first) * (kIcon + kIconGap); }
  };

  // The last group reaches the bottom. A side bar that is too low for a while forgets no group's height.
  void SetHeight(long height) { m_height = height; }
  std::vector<Group> GetGroups() const;

  std::optional<Panel> FindIcon(long y) const;
  std::optional<Panel> FindHeader(long y) const;      // whose title it shows
  std::optional<std::size_t> FindBand(long y) const;  // between that group and the next

  void SetCurrent(Panel panel);  // not one that floats
  bool IsCurrent(Panel panel) const { return m_groups[IndexOf(panel)].current == panel; }
  void SetFloating(Panel panel, bool floats);
  bool IsFloating(Panel panel) const { return m_floats[panel]; }

  void SplitAt(Panel panel);  // it begins a new group
  void MergeWithNext(std::size_t group);
  void ResizeGroup(std::size_t group, long height);  // at the cost of the next one

  // What a user who has just selected this wants to see.
  enum class Selected { Nothing, Objects, Texts };
  void AutoSelectSection(Selected selected);

  void SaveLayout(CZR_VyrnWorkspaceLayout& record) const;
  void RestoreLayout(const CZR_VyrnWorkspaceLayout& record);  // what makes no sense in it is passed over

 private:
  std::size_t IndexOf(Panel panel) const;
  void ChooseIfNone(Group& group) const;

  std::vector<Group> m_groups{Group()};  // with the heights that they were given
  std::array<bool, Panel::PanelCount> m_floats{};
  long m_height = 0;
};

CZR_VyrnWorkspaceLayout::Split ZR_MakeSplit(Panel first, long height);
