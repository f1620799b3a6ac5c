#include "panels/SideBarLayout.h"

#include <gtest/gtest.h>

namespace {

// A group is its first section, the one that it shows, and its height.
std::string Describe(const SideBarLayout& layout) {
  std::string text;
  for (const SideBarLayout::Group& group : layout.GetGroups())
    text += ZR_FormatText("[%d %d %d]", group.first, group.current ? int(*group.current) : -1, group.height);
  return text;
}

TEST(SideBarLayout, IsSplitSizedAndMerged) {
  using L = SideBarLayout&;
  const std::pair<void (*)(L), const char*> steps[] = {
      {[](L layout) { layout.SetHeight(700); }, "[0 0 700]"},
      {[](L layout) { layout.SplitAt(Panel::Document); }, "[0 0 700]"},
      {[](L layout) { layout.SplitAt(Panel::Text); }, "[0 0 197][4 4 503]"},
      {[](L layout) { layout.ResizeGroup(0, 247); }, "[0 0 247][4 4 453]"},
      {[](L layout) { layout.ResizeGroup(0, 9999); }, "[0 0 545][4 4 155]"},
      {[](L layout) { layout.SetHeight(100); }, "[0 0 197][4 4 155]"},
      {[](L layout) { layout.SetHeight(700); }, "[0 0 545][4 4 155]"},
      {[](L layout) { layout.SplitAt(Panel::Hints); }, "[0 0 516][4 4 113][6 6 71]"},
      {[](L layout) { layout.ResizeGroup(0, -5); }, "[0 0 197][4 4 432][6 6 71]"},
      {[](L layout) { layout.SetFloating(Panel::Hints, true); }, "[0 0 197][4 4 432][6 -1 71]"},
      {[](L layout) { layout.SetFloating(Panel::Text, true); }, "[0 0 197][4 5 432][6 -1 71]"},
      {[](L layout) { layout.SetCurrent(Panel::Text); }, "[0 0 197][4 5 432][6 -1 71]"},
      {[](L layout) { layout.MergeWithNext(2); }, "[0 0 197][4 5 432][6 -1 71]"},
      {[](L layout) { layout.MergeWithNext(1); }, "[0 0 197][4 5 503]"},
      {[](L layout) { layout.SetFloating(Panel::Hints, false); }, "[0 0 197][4 6 503]"},
      {[](L layout) { layout.AutoSelectSection(SideBarLayout::Selected::Objects); }, "[0 1 197][4 6 503]"},
      {[](L layout) { layout.MergeWithNext(0); }, "[0 1 700]"},
      {[](L layout) { layout.AutoSelectSection(SideBarLayout::Selected::Nothing); }, "[0 0 700]"},
      {[](L layout) { layout.SetCurrent(Panel::Layers); }, "[0 5 700]"},
      {[](L layout) { layout.AutoSelectSection(SideBarLayout::Selected::Nothing); }, "[0 5 700]"},
  };
  SideBarLayout layout;
  for (const auto& step : steps) {
    step.first(layout);
    ASSERT_EQ(Describe(layout), step.second) << "step " << &step - steps;
  }
}

TEST(SideBarLayout, KeepsWhatIsSoundInADamagedRecord) {
  constexpr long kHuge = std::numeric_limits<long>::max();
  SideBarLayout layout;
  layout.RestoreLayout({.splits = {{2, 250}, {99, 80}, {8, kHuge}, {-kHuge, 5}, {6, -kHuge}, {6, 300}}});
  layout.SetHeight(700);
  EXPECT_EQ(Describe(layout), "[0 0 250][4 4 113][6 6 337]");
  CZR_VyrnWorkspaceLayout record;
  layout.SaveLayout(record);
  EXPECT_EQ(record.splits.at(1).position, 6);
}

}  // namespace
