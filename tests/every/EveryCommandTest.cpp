// Each command of the tables on the sample page: cancelled it changes nothing, confirmed it is one step that undo,
// redo and a project file keep. The first selection that it changes will do; with ZR_THOROUGH=1 all are tried.
#include <gmock/gmock.h>

#include <QWidget>

#include "app/Help.h"
#include "app/MenuBar.h"
#include "app/commands/CommandTable.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "raster/VyrnObjectImage.h"
#include "tests/driver/Widgets.h"
#include "tests/every/Expectations.h"
#include "tests/every/Program.h"

namespace {

using testing::HasSubstr;
using testing::Not;

// With the pixels of pictures, of which the report has only the outline.
std::string Describe() {
  Program& program = Program::Get();
  std::string text = program.Report();
  const CZR_VyrnPage* const page = program.GetWindow().GetCurrentPage();
  if (!page) return text;
  page->GetRoot().Walk([&text](const CZR_VyrnObject& object) {
    const CZR_VyrnObjectImage* const image = ZR_AsImage(object);
    const std::optional<CZR_Image> pixels = image ? image->LoadImageFile() : std::nullopt;
    if (pixels)
      text += "pixels " + std::to_string(std::hash<std::string_view>()(ZR_AsText(pixels->GetPixels()))) + "\n";
  });
  return text;
}

void ExpectOneStep(const Command& command, const std::string& before, const std::string& after) {
  Program& program = Program::Get();
  if (!IsNoStep(command)) {
    EXPECT_EQ(program.Run("command undV"), "");
    EXPECT_TRUE(AreAlike(before, Describe(), kUndoRounds)) << "after undo";
    EXPECT_FALSE(program.GetWindow().CountState().canUndo) << "more than one step";
    EXPECT_EQ(program.Run("command redV"), "");
    EXPECT_TRUE(AreAlike(after, Describe(), kUndoRounds)) << "after redo";
  }
  EXPECT_EQ(program.Run("save ~/edited.vyrp5\ncommand clos\nopen ~/edited.vyrp5"), "");
  EXPECT_TRUE(AreAlike(after, Describe(), kFilesRound)) << "saved and opened again";
}

// True: it has changed the page.
bool Try(const Command& command, const Program::Selection& selection) {
  Program& program = Program::Get();
  program.OpenSample(selection);
  if (!program.IsEnabled(command)) return false;
  SCOPED_TRACE(ZR_NameOf(command) + " on " + testing::PrintToString(selection));
  const std::string line = "command " + std::to_string(command.code), before = Describe();

  const std::string asked = program.Run(line);
  EXPECT_THAT(asked, Not(HasSubstr("fault: ")));
  if (asked.find("dialog \"") != asked.npos || asked.find("message \"") != asked.npos) {
    EXPECT_TRUE(AreAlike(before, Describe(), kUndoRounds)) << "cancelled";
    EXPECT_FALSE(program.GetWindow().CountState().canUndo) << "cancelled, and a step is left";
    if (IsOnlyCancelled(command)) return false;
    program.OpenSample(selection);
    EXPECT_THAT(program.Run("answer ok\n" + line), Not(HasSubstr("fault: ")));
  }
  const std::string after = Describe();
  if (after != before) ExpectOneStep(command, before, after);
  return after != before;
}

}  // namespace

TEST(EveryCommand, IsOneStepOrNone) {
  const bool isThorough = std::getenv("ZR_THOROUGH");
  const auto selections = Program::GetSelections();
  Program::Get().OpenSample({"ring"});
  Program::Get().Run("command copy");
  for (const Command* const command : ZR_CommandsToTry()) {
    if (LeavesTheDocument(*command)) continue;
    const bool needsSelection = command->enabled && !command->enabled({.documents = 1, .pages = 1});
    for (const Program::Selection& selection : needsSelection ? selections : selections.first(1))
      if (Try(*command, selection) && !isThorough) break;
  }
}

TEST(EveryCommand, ThatMakesNewShapesLeavesAPerforationOne) {
  Program& program = Program::Get();
  for (const std::string code : {"mNtx", "mOmg", "mNun", "mNba", "mNsp", "mOKn", "mOWv", "mOAr"}) {
    program.OpenSample({"pierced", "in the layer"});
    const std::string before = Describe();
    program.Run("answer ok\ncommand " + code);
    EXPECT_NE(Describe(), before) << code;
    program.Run("save ~/edited.vyrp5\ncommand clos\nopen ~/edited.vyrp5");
    bool hasHoles = false;
    program.GetWindow().GetCurrentPage()->GetRoot().Walk([&hasHoles](const CZR_VyrnObject& object) {
      for (const auto& path : object.GetRenderPathList(RenderFlags::All).GetPaths()) hasHoles |= path->pierce;
    });
    EXPECT_TRUE(hasHoles) << code;
  }
}

TEST(EveryCommand, HasItsMenuItem) {
  for (const Command* const command : ZR_CommandsToTry()) {
    if (IsAmong(*command, {"mLy0"_code, "mLy1"_code, "mLy2"_code, "mLy3"_code})) continue;  // the layers' own menu
    if (IsAmong(*command, {"mFgr"_code, "mFpt"_code, "bCvs"_code, "mWns"_code})) continue;  // the side bar's button
    if (IsAmong(*command, {"mSpn"_code, "bPrs"_code})) continue;                            // likewise
    if (IsAmong(*command, {"mMTl"_code, "mMTu"_code})) continue;                            // one item does both
    if (command->code == "mExT"_code) continue;  // a button of the tiling window
    if (command->code == "mClo"_code) continue;  // only for a cutter that cannot be driven
    if (command->code == "mMgN"_code) continue;  // the one for mMgC, when a cut has led there
    EXPECT_EQ(std::ranges::count(ZR_MenuRows(), command->code, &MenuRow::code), 1) << ZR_NameOf(*command);
  }
}

TEST(EveryCommand, InTheToolBarNamesItsShortcut) {
  Program& program = Program::Get();
  QWidget* const toolBar = program.GetWindow().GetNative().FindWidget("vQbr"_code);
  int cuts = 0;
  for (const MenuRow& row : ZR_MenuRows()) {
    const QWidget* const button = row.code ? ZR_FindControl(nullptr, row.code) : nullptr;
    if (!toolBar->isAncestorOf(button)) continue;
    const std::string tip = button->toolTip().toStdString(), keys = row.shortcut;
    const std::string first = keys.substr(0, keys.find(';'));
    EXPECT_EQ(tip.substr(std::min(tip.find(" ("), tip.size())), first.empty() ? "" : " (" + first + ")");
    cuts += tip.starts_with("Cut");
  }
  EXPECT_EQ(cuts, 1);
}
