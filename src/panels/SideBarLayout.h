// How the side bar is arranged, as a value. Its sections, always in the same order, are divided into groups that
// lie one above the other; each group shows one of its sections. A section may float in a window instead. Lengths
// are points from the top.
#pragma once

#include <array>
#include <optional>
#include <span>
#include <vector>

#include "core/settings/VyrnWorkspaceLayout.h"

using Panel = CZR_VyrnWorkspaceLayout::Panel;

class SideBarLayout {
 public:
  // A group begins with its header, and ends in a band that is dragged to size it. The
  // sections' icons lie between them.
  static constexpr long kHeader = 22, kBand = 7, kIcon = 32, kIconGap = 10;

  struct Group {
    int first = 0, end = Panel::PanelCount;
    std::optional<Panel> current = Panel::Document;  // the section that is shown; none: all of them float
    long top = 0, height = 0;

    long GetBottom() const { return top + height; }
    long GetMinimum() const { return kHeader + kBand + (end - first) * (kIcon + kIconGap); }
    long GetIconTop(int panel) const { return top + kHeader + (panel - first) * (kIcon + kIconGap); }
  };

  // The last group reaches to the bottom. While the side bar is too low for all, groups still remember their heights.
  void SetHeight(long height) { m_height = height; }
  std::vector<Group> GetGroups() const;

  std::optional<Panel> FindIcon(long y) const;
  std::optional<Panel> FindHeader(long y) const;      // the section whose title the header there shows
  std::optional<std::size_t> FindBand(long y) const;  // the group that this band ends

  void SetCurrent(Panel panel);  // the section must not float
  bool IsCurrent(Panel panel) const { return m_groups[IndexOf(panel)].current == panel; }
  void SetFloating(Panel panel, bool floats);
  bool IsFloating(Panel panel) const { return m_floats[panel]; }

  void SplitAt(Panel panel);  // the section becomes the first of a new group
  void MergeWithNext(std::size_t group);
  void ResizeGroup(std::size_t group, long height);  // the next group gets that much lower

  // Shows the section that suits what the user has just selected.
  enum class Selected { Nothing, Objects, Texts };
  void AutoSelectSection(Selected selected);

  void SaveLayout(CZR_VyrnWorkspaceLayout& record) const;
  void RestoreLayout(const CZR_VyrnWorkspaceLayout& record);  // parts of the record that make no sense are passed over

 private:
  std::size_t IndexOf(Panel panel) const;
  void ChooseIfNone(Group& group) const;  // shows the first docked section if the current one has gone

  std::vector<Group> m_groups{Group()};  // with the heights that the user gave them, whatever there is room for
  std::array<bool, Panel::PanelCount> m_floats{};
  long m_height = 0;
};

// A group as the settings keep it: the section that it begins with, and the group's height. The last one's is not used.
CZR_VyrnWorkspaceLayout::Split ZR_MakeSplit(Panel first, long height);
