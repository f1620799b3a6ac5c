// Each command of the tables on the sample page: cancelled it changes nothing, confirmed it is one step that undo,
// redo and a project file keep. The first selection that it changes will do; with ZR_THOROUGH=1 all are tried.
#include <gmock/gmock.h>

#include <charconv>

#include "app/MenuBar.h"
#include "app/commands/CommandTable.h"
#include "tests/every/Program.h"

namespace {

using testing::HasSubstr;
using testing::Not;

bool IsAmong(const Command& command, std::initializer_list<Code> codes) {
  return std::ranges::count(codes, command.code) > 0;
}

bool IsAmong(const Command& command, Commands rows) { return &command >= rows.data() && &command < rows.end().base(); }

// Another document, or none, is shown after them.
bool LeavesTheDocument(const Command& command) {
  return IsAmong(command, {"new "_code, "clos"_code, "clsa"_code, "quit"_code, 4000, 5000});
}

// Confirmed, they would write over the sample, or leave the machine.
bool IsOnlyCancelled(const Command& command) {
  return IsAmong(command, {"save"_code, "svas"_code, "prnt"_code, "mCut"_code});
}

// What is hidden or locked, and the mat, stay as they are when edits are undone.
bool IsNoStep(const Command& command) {
  return IsAmong(command,
                 {"mObh"_code, "mObH"_code, "mObs"_code, "mObl"_code, "mObL"_code, "mObk"_code, "mLsw"_code,
                  "mLhd"_code, "mLvt"_code, "mLlk"_code, "mLun"_code, "mLlt"_code, "mMoH"_code, "mMoV"_code}) ||
         IsAmong(command, ZR_MatSizeCommands()) || IsAmong(command, ZR_MaterialSizeCommands());
}

constexpr double kUndoRounds = 1e-9, kFilesRound = 0.02;

bool IsNearly(std::string_view a, std::string_view b, double within) {
  while (!a.empty() && !b.empty()) {
    double x = 0, y = 0;
    const auto first = std::from_chars(a.begin(), a.end(), x), second = std::from_chars(b.begin(), b.end(), y);
    const bool areNumbers = first.ec == std::errc() && second.ec == std::errc();
    if (areNumbers ? !(std::abs(x - y) < within) : a.front() != b.front()) return false;
    a = {areNumbers ? first.ptr : a.begin() + 1, a.end()};
    b = {areNumbers ? second.ptr : b.begin() + 1, b.end()};
  }
  return a.empty() && b.empty();
}

testing::AssertionResult AreAlike(const std::string& expected, const std::string& found, double within) {
  const std::vector<CZR_String> a = CZR_String(expected).Split("\n"), b = CZR_String(found).Split("\n");
  const auto [first, second] = std::ranges::mismatch(
      a, b, [&](const CZR_String& x, const CZR_String& y) { return x == y || IsNearly(x, y, within); });
  if (first == a.end() && second == b.end()) return testing::AssertionSuccess();
  return testing::AssertionFailure() << "line " << first - a.begin() + 1 << " of the report should be\n"
                                     << (first == a.end() ? "(none)" : *first) << "\nand is\n"
                                     << (second == b.end() ? "(none)" : *second);
}

void ExpectOneStep(const Command& command, const std::string& before, const std::string& after) {
  Program& program = Program::Get();
  if (!IsNoStep(command)) {
    EXPECT_EQ(program.Run("command undV"), "");
    EXPECT_TRUE(AreAlike(before, program.Report(), kUndoRounds)) << "after undo";
    EXPECT_FALSE(program.GetWindow().CountState().canUndo) << "more than one step";
    EXPECT_EQ(program.Run("command redV"), "");
    EXPECT_TRUE(AreAlike(after, program.Report(), kUndoRounds)) << "after redo";
  }
  EXPECT_EQ(program.Run("save ~/edited.vyrp5\ncommand clos\nopen ~/edited.vyrp5"), "");
  EXPECT_TRUE(AreAlike(after, program.Report(), kFilesRound)) << "saved and opened again";
}

// True: it has changed the page.
bool Try(const Command& command, const Program::Selection& selection) {
  Program& program = Program::Get();
  program.OpenSample(selection);
  if (!program.IsEnabled(command)) return false;
  SCOPED_TRACE(ZR_NameOf(command) + " on " + testing::PrintToString(selection));
  const std::string line = "command " + std::to_string(command.code), before = program.Report();

  const std::string asked = program.Run(line);
  EXPECT_THAT(asked, Not(HasSubstr("fault: ")));
  if (asked.find("dialog \"") != asked.npos || asked.find("message \"") != asked.npos) {
    EXPECT_TRUE(AreAlike(before, program.Report(), kUndoRounds)) << "cancelled";
    EXPECT_FALSE(program.GetWindow().CountState().canUndo) << "cancelled, and a step is left";
    if (IsOnlyCancelled(command)) return false;
    program.OpenSample(selection);
    EXPECT_THAT(program.Run("answer ok\n" + line), Not(HasSubstr("fault: ")));
  }
  const std::string after = program.Report();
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

TEST(EveryCommand, HasItsMenuItem) {
  for (const Command* const command : ZR_CommandsToTry())
    EXPECT_EQ(std::ranges::count(ZR_MenuRows(), command->code, &MenuRow::code), 1) << ZR_NameOf(*command);
}
