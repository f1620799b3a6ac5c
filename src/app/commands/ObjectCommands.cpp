// Groups, clipping, what is hidden and locked, and layers.
#include "app/commands/CommandTable.h"
#include "canvas/SelectionEdits.h"
#include "document/verbs/Grouping.h"
#include "workspace/Edits.h"
#include "workspace/Needs.h"

namespace Text {
constexpr TextId kGroup{4002};
constexpr TextId kUngroup{4003};
constexpr TextId kDuplicateInPlace{4067};
}  // namespace Text

namespace {

// Neither hidden nor locked objects are selected.
void HideSelection(CZR_VyrnPage& page) {
  page.GetSelection().SetVisible(false);
  page.GetSelection().Clear();
}

void LockSelection(CZR_VyrnPage& page) {
  page.GetSelection().SetLocked(true);
  page.GetSelection().Clear();
}

void ClipSelection(CZR_VyrnPage& page, long mode) { ZR_ClipSelection(page, ClipMode(mode)); }

}  // namespace

Commands ZR_ObjectCommands() {
  static constexpr auto canClip = [](const CommandState& state) { return state.canClip; };
  static constexpr Command rows[] = {
      {"mObg"_code, EditPage<Text::kGroup, ZR_GroupSelection>, NeedsSeveral},
      {"mObu"_code, EditPage<Text::kUngroup, ZR_UngroupSelection>,
       [](const CommandState& state) { return state.canUngroup; }},
      {"mObh"_code, SetOnPage<HideSelection>, NeedsSelection},
      {.code = "mObH"_code, .run = SetOnPage<ZR_SetAllVisible>, .enabled = NeedsPage, .arg = false},
      {.code = "mObs"_code, .run = SetOnPage<ZR_SetAllVisible>, .enabled = NeedsPage, .arg = true},
      {"mObl"_code, SetOnPage<LockSelection>, NeedsSelection},
      {.code = "mObL"_code, .run = SetOnPage<ZR_SetAllLocked>, .enabled = NeedsPage, .arg = true},
      {.code = "mObk"_code, .run = SetOnPage<ZR_SetAllLocked>, .enabled = NeedsPage, .arg = false},

      // A clip is a group: the history has always called all that is done with clips "Group".
      {.code = "mCPm"_code,
       .run = EditPage<Text::kGroup, ClipSelection>,
       .enabled = canClip,
       .arg = long(ClipMode::Path)},
      {.code = "mCMm"_code,
       .run = EditPage<Text::kGroup, ClipSelection>,
       .enabled = canClip,
       .arg = long(ClipMode::Mask)},
      {"mCPr"_code, EditPage<Text::kGroup, ZR_ReleaseClips>,
       [](const CommandState& state) { return state.clipMode == ClipMode::Path; }},
      {"mCMr"_code, EditPage<Text::kGroup, ZR_ReleaseClips>,
       [](const CommandState& state) { return state.clipMode == ClipMode::Mask; }},

      {"mLyc"_code, EditPage<Text::kDuplicateInPlace, ZR_DuplicateSelection>, NeedsSelection},
  };
  return rows;
}
