// Cancel leaves nothing behind: in each window every value is changed, and once more it opens as it did before. Where a
// job is set up, the next one has the same bytes, too.
#include <gmock/gmock.h>

#include <map>

#include "app/MenuBar.h"
#include "app/commands/CommandTable.h"
#include "core/settings/VyrnAppSettings.h"
#include "cutting/models/VyrnCutterList.h"
#include "tests/every/Expectations.h"
#include "tests/every/Program.h"

namespace {

// Not taken back: which machine is there, and how it is reached.
constexpr std::string_view kAtOnce[] = {"mCtr", "mMod", "mCnT", "mPrt", "ePrt"};

using Values = std::map<std::string, std::string>;  // by the controls' codes

// `way`: answers to the windows before it.
Values Look(const std::string& command, const std::string& way, const std::string& steps) {
  // Answers are written ahead of the command that opens the windows, so `way` comes first, `steps`
  // act in the window to be looked at, and "not!" closes that one. The output is read line by
  // line: "eCol 2" becomes the value "2" under "eCol". A "dialog " line throws away what was
  // gathered so far, so the map ends up with the values of the last window and not those of the
  // windows on the way to it.
  Values values;
  const CZR_String printed = Program::Get().Run(way + steps + "answer not!\ncommand " + command);
  for (const CZR_String& line : printed.Split("\n")) {
    if (line.starts_with("dialog ")) values.clear();
    if (line.size() > 4 && line[4] == ' ') values[line.substr(0, 4)] = line.substr(5);
  }
  return values;
}

// The project must be set up by the caller. The window is opened three times: to list its values,
// to change them and cancel, and to compare what it shows then with the first list.
void ExpectNothingIsLeft(const std::string& command, const std::string& way = "") {
  const Values before = Look(command, way, "values\n");
  std::string lists, others;  // lists first: a preset brings other values with it
  for (const auto& [code, value] : before)
    if (std::ranges::count(kAtOnce, code) == 0) (code[0] == 'm' ? lists : others) += "change \"" + code + "\"\n";
  const std::string changes = lists + others;
  // A window without a value to change passes without further checks.
  if (changes.empty()) return;
  // The changed values must differ from the first ones, or the comparison after it would hold even
  // if no change had been made. This call also does the cancelling, so it has to stay ahead of the
  // next one.
  EXPECT_NE(Look(command, way, changes + "values\n"), before) << "nothing could be changed";
  EXPECT_EQ(Look(command, way, "values\n"), before);
}

}  // namespace

TEST(Cancel, TakesBackWhatWasChangedInAnyWindow) {
  Program& program = Program::Get();
  for (const MenuRow& item : ZR_MenuRows()) {
    const bool asks = item.text && std::string_view(item.text).ends_with("…");
    const Command* const command = asks ? ZR_FindCommand(item.code) : nullptr;
    if (!command || !command->run || IsAmong(*command, {"mFCM"_code, "mMgC"_code})) continue;  // these have no Cancel
    SCOPED_TRACE(item.text);
    // The samples are tried in order until one enables the command; the first that does is the one
    // used.
    for (const Program::Selection& selection : Program::GetSelections()) {
      program.OpenSample(selection);
      if (!program.IsEnabled(*command)) continue;
      ExpectNothingIsLeft(std::to_string(item.code));
      break;
    }
  }
  program.OpenSample({"ring"});
  // The file window is answered with a name and ok, so the values compared are those of the
  // options window that the ending leads to.
  for (const std::string ending : {"png", "svg", "pdf", "eps", "plt"}) {
    SCOPED_TRACE(ending);
    ExpectNothingIsLeft("mExp", "set file ~/page." + ending + "\nanswer ok\n");
  }
}

// The same project is cut alike on each computer.
TEST(Preferences, ChangeNothingOfAJob) {
  Program& program = Program::Get();
  CZR_VyrnAppSettings& settings = ZR_AppSettings();
  // A copy of the values part alone, which is what the cast further down puts back.
  const AppSettingsValues before = settings;
  for (const std::string cutter : {"silhouette_cameo3 \"CAMEO 3\"", "kovengraver \"Varden LS\""}) {
    program.OpenSample({"ring"});
    EXPECT_EQ(program.Run("cutter " + cutter), "");
    const auto cut = [&] {
      program.Run("answer ok\ncut ~/job");
      return CZR_Path().SetInFolder("job", CZR_Path(std::getenv("HOME"))).ReadWholeFile();
    };
    const std::optional<Bytes> usual = cut();
    // Two jobs that could not be read would compare as equal, so the first must have bytes.
    ASSERT_TRUE(usual && !usual->empty());
    // The key lists are included with BOOL giving one entry, a name and a pointer to the member,
    // and the other kinds giving nothing. A new BOOL key in these lists is thus tested without a
    // change here.
    const std::pair<const char*, bool AppSettingsValues::*> switches[] = {
#define BOOL(key, standard) {#key, &AppSettingsValues::key},
#define INTEGER(...)
#define REAL(...)
#define TEXT(...)
#define CHOICE(...)
#define COLOR(...)
#define PACKED(...)
#define UNIT(...)
#include "core/settings/AppSettingsKeys.inc"
#include "core/settings/groups/FileKeys.inc"
#include "core/settings/groups/GeneralKeys.inc"
#include "core/settings/groups/PreviewKeys.inc"
#include "core/settings/groups/ToolKeys.inc"
#include "core/settings/groups/ViewKeys.inc"
    };
    // All switches are turned over together, so a failure names the cutter but not the switch.
    for (const auto& [name, value] : switches) settings.*value = !(settings.*value);
    EXPECT_TRUE(cut() == usual) << cutter;
    // The next cutter's usual job has to be cut with the settings as they were.
    static_cast<AppSettingsValues&>(settings) = before;
  }
  ZR_UserCutters().Clear();
}

TEST(Cancel, LeavesTheNextJobAsItWas) {
  Program& program = Program::Get();
  const CZR_Path home(std::getenv("HOME"));
  for (const std::string cutter :
       {"silhouette_cameo3 \"CAMEO 3\"", "knk_force Force", "Roland GR2", "madrel S24/48", "plottergeneric HPGL",
        "kovengraver \"Varden LS\"", "kovengraver \"PaskelLS 40HHS\""}) {
    SCOPED_TRACE(cutter);
    program.OpenSample({"ring"});
    EXPECT_EQ(program.Run("cutter " + cutter), "");
    const auto cut = [&] {
      program.Run("answer ok\ncut ~/job");
      return CZR_Path().SetInFolder("job", home).ReadWholeFile();
    };
    // Cut once per cutter, before either window is opened, so what the first window left behind
    // would also show after the second.
    const std::optional<Bytes> before = cut();
    ASSERT_TRUE(before && !before->empty());
    for (const std::string command : {"mCut", "mP2c"}) {
      SCOPED_TRACE(command);
      ExpectNothingIsLeft(command);
      EXPECT_TRUE(cut() == before);
    }
  }
  ZR_UserCutters().Clear();
}
