#include "panels/SideBarLayout.h"

#include <algorithm>
#include <ranges>

namespace {
constexpr long kFirstKind = 2;  // what saved layouts call the first section
constexpr long kTallest = 100000;
}  // namespace

CZR_VyrnWorkspaceLayout::Split ZR_MakeSplit(Panel first, long height) { return {kFirstKind + first, height}; }

std::vector<SideBarLayout::Group> SideBarLayout::GetGroups() const {
  std::vector<Group> groups = m_groups;
  long excess = -m_height;
  for (Group& group : groups) {
    group.height = std::max(group.height, group.GetMinimum());
    excess += group.height;
  }
  // The lowest groups give up first what is too much. If there is room left over, the excess is below 0: the last group
  // takes all of it.
  for (Group& group : std::views::reverse(groups)) {
    const long given = std::min(excess, group.height - group.GetMinimum());
    group.height -= given;
    excess -= given;
  }
  for (std::size_t i = 1; i < groups.size(); ++i) groups[i].top = groups[i - 1].GetBottom();
  return groups;
}

std::optional<Panel> SideBarLayout::FindIcon(long y) const {
  for (const Group& group : GetGroups()) {
    for (int panel = group.first; panel < group.end; ++panel)
      if (y >= group.GetIconTop(panel) && y < group.GetIconTop(panel) + kIcon) return Panel(panel);
  }
  return std::nullopt;
}

std::optional<Panel> SideBarLayout::FindHeader(long y) const {
  for (const Group& group : GetGroups()) {
    if (y >= group.top && y < group.top + kHeader) return group.current;
  }
  return std::nullopt;
}

std::optional<std::size_t> SideBarLayout::FindBand(long y) const {
  const std::vector<Group> groups = GetGroups();
  for (std::size_t i = 0; i + 1 < groups.size(); ++i) {
    if (y >= groups[i].GetBottom() - kBand && y < groups[i].GetBottom()) return i;
  }
  return std::nullopt;
}

std::size_t SideBarLayout::IndexOf(Panel panel) const {
  return std::size_t(std::ranges::upper_bound(m_groups, int(panel), {}, &Group::end) - m_groups.begin());
}

void SideBarLayout::ChooseIfNone(Group& group) const {
  if (group.current && *group.current >= group.first && *group.current < group.end && !m_floats[*group.current]) return;
  const auto end = m_floats.begin() + group.end, docked = std::find(m_floats.begin() + group.first, end, false);
  group.current = docked == end ? std::nullopt : std::optional(Panel(docked - m_floats.begin()));
}

void SideBarLayout::SetCurrent(Panel panel) {
  if (!m_floats[panel]) m_groups[IndexOf(panel)].current = panel;
}

void SideBarLayout::SetFloating(Panel panel, bool floats) {
  m_floats[panel] = floats;
  SetCurrent(panel);
  ChooseIfNone(m_groups[IndexOf(panel)]);
}

void SideBarLayout::SplitAt(Panel panel) {
  const std::size_t index = IndexOf(panel);
  if (m_groups[index].first == panel) return;
  m_groups = GetGroups();
  const Group whole = m_groups[index];
  Group upper{.first = whole.first, .end = panel, .current = {}},
      lower{.first = panel, .end = whole.end, .current = {}};
  upper.height = upper.GetMinimum();
  lower.height = whole.height - upper.height;
  ChooseIfNone(upper);
  ChooseIfNone(lower);
  m_groups[index] = lower;
  m_groups.insert(m_groups.begin() + long(index), upper);
}

void SideBarLayout::MergeWithNext(std::size_t group) {
  if (group + 1 >= m_groups.size()) return;
  m_groups = GetGroups();
  m_groups[group].end = m_groups[group + 1].end;
  m_groups[group].height += m_groups[group + 1].height;
  m_groups.erase(m_groups.begin() + long(group) + 1);
  ChooseIfNone(m_groups[group]);
}

void SideBarLayout::ResizeGroup(std::size_t group, long height) {
  if (group + 1 >= m_groups.size()) return;
  m_groups = GetGroups();
  Group &upper = m_groups[group], &lower = m_groups[group + 1];
  const long both = upper.height + lower.height;
  upper.height = std::clamp(height, upper.GetMinimum(), both - lower.GetMinimum());
  lower.height = both - upper.height;
}

// Where Document and Position share a group, each takes the other's place. Document and Text also come to the front of
// a group without the layers list: with it, the user may be working in that list.
void SideBarLayout::AutoSelectSection(Selected selected) {
  const auto liesWith = [this](Panel one, Panel other) { return IndexOf(one) == IndexOf(other); };
  const bool arePair = liesWith(Panel::Document, Panel::Position);
  switch (selected) {
    case Selected::Nothing:
      if ((arePair && IsCurrent(Panel::Position)) || !liesWith(Panel::Document, Panel::Layers))
        SetCurrent(Panel::Document);
      return;
    case Selected::Objects:
      if (arePair && IsCurrent(Panel::Document)) SetCurrent(Panel::Position);
      return;
    case Selected::Texts:
      if (!liesWith(Panel::Text, Panel::Layers)) SetCurrent(Panel::Text);
      return;
  }
}

void SideBarLayout::SaveLayout(CZR_VyrnWorkspaceLayout& record) const {
  record.splits.clear();
  for (const Group& group : GetGroups()) record.splits.push_back(ZR_MakeSplit(Panel(group.first), group.height));
  for (std::size_t i = 0; i < m_floats.size(); ++i) record.panels[i].shown = m_floats[i];
}

void SideBarLayout::RestoreLayout(const CZR_VyrnWorkspaceLayout& record) {
  m_groups = {Group()};
  for (const auto& [kind, height] : record.splits) {
    if (kind >= kFirstKind && kind < kFirstKind + Panel::PanelCount) SplitAt(Panel(kind - kFirstKind));
  }
  for (std::size_t i = 0; i < m_floats.size(); ++i) m_floats[i] = record.panels[i].shown;
  for (Group& group : m_groups) {
    const auto split =
        std::ranges::find(record.splits, kFirstKind + group.first, &CZR_VyrnWorkspaceLayout::Split::position);
    group.height = split == record.splits.end() ? 0 : std::min(split->height, kTallest);
    ChooseIfNone(group);
  }
}
