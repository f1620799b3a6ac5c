// What the user sees of a disk that does not answer, is full or has gone: whatever the command, the windows go on,
// there is a way out, and the reason is true.
#include <gmock/gmock.h>

#include "app/commands/CommandTable.h"
#include "core/settings/groups/FileSettings.h"
#include "core/settings/groups/GeneralSettings.h"
#include "tests/driver/Disk.h"
#include "tests/every/Program.h"

namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

// ~/share has the project that is open, "mine", and files of other kinds. What is said: null, where that cannot be.
struct Case {
  const char* name;
  const char* lines;
  const char* hanging;
  const char* full = nullptr;
  const char* gone = nullptr;
  DiskTrouble how = DiskTrouble::Silent;  // Unread: the panel must find the file first
};

constexpr const char *kWaiting = "progress \"Waiting for the file…\": not!", *kNoRoom = "The disk is full",
                     *kNoFolder = "Its folder is not there", *kNoFile = "No such file";

const Case kCases[] = {
    {"Save", "command save", kWaiting, kNoRoom, "Choose where to save your work"},
    {"SaveAs", "set file ~/share/new\nanswer ok\ncommand svas", kWaiting, kNoRoom, kNoFolder, DiskTrouble::Unread},
    {"SaveElsewhere", "set file ~/new\nanswer ok\ncommand svas", "dialog \"Save As\": ok"},
    {"Revert", "command rvrt", kWaiting},
    {"Close", "command clos", "save your changes", nullptr, "save your changes"},
    {"CloseAll", "command clsa", "save your changes", nullptr, "save your changes"},
    {"Open", "command open", "dialog \"Open\": not!"},
    {"OpenRecent", "open ~/share/other.vyrp5", kWaiting, nullptr, "not there any more"},
    {"OpenChosen", "set file ~/share/other.vyrp5\nanswer ok\ncommand open", kWaiting, nullptr, nullptr,
     DiskTrouble::Unread},
    {"OpenAnother", "open ~/local.vyrp5", ""},
    {"Drop", "open ~/share/a.svg", kWaiting, nullptr, kNoFile},
    {"Import", "set file ~/share/a.svg\nanswer ok\ncommand mImp", kWaiting, nullptr, nullptr, DiskTrouble::Unread},
    {"ImportImage", "set file ~/share/a.png\nanswer ok\ncommand mImg", kWaiting, nullptr, nullptr, DiskTrouble::Unread},
    {"Typed", "set file ~/share/a.svg\nanswer ok\ncommand mImp", kWaiting},
    {"LoadFont", "set file ~/share/a.ttf\nanswer ok\ncommand mTlf", kWaiting, nullptr, nullptr, DiskTrouble::Unread},
    {"Export", "export ~/share/new.svg", "progress \"Exporting…\": not!", kNoRoom, kNoFolder},
    {"ExportPicture", "export ~/share/new.png", "progress \"Exporting…\": not!", kNoRoom, kNoFolder},
    {"PlotFile", "cutter \"Plotter Generic\" HPGL\nanswer ok\ncut ~/share/new.plt", "not!", kNoRoom, kNoFolder},
    {"RefusedFolder", "save /proc/a.vyrp5", "You may not write there"},
    {"Library", "command mWlb\ncommand mWlb", ""},
};

class Disks : public testing::TestWithParam<Case> {
 protected:
  ~Disks() override {
    ZR_SetDiskTrouble(DiskTrouble::None);
    m_program.Run("shell \"rm -rf ~/share ~/local.vyrp5 ~/new.vyrp5\"");
    m_program.CloseAll();
  }

  void Expect(DiskTrouble trouble, const char* said) {
    if (!said) return;
    ZR_SetDiskTrouble(DiskTrouble::None);
    m_program.OpenSample({"ring"});
    m_program.Run(
        "shell \"mkdir -p ~/share && cp ~/sample.vyrp5 ~/share/other.vyrp5 && cp ~/sample.vyrp5 ~/local.vyrp5\"\n"
        "shell \"cd ~/share && touch a.svg a.png a.ttf\"\n"
        "save ~/share/mine.vyrp5");
    if (trouble == DiskTrouble::None) m_program.Run("shell \"rm -r ~/share\"");
    ZR_SetDiskTrouble(trouble, std::string(std::getenv("HOME")) + "/share");
    EXPECT_THAT(m_program.Run(GetParam().lines), AllOf(HasSubstr(said), Not(HasSubstr("fault: "))));
  }

 private:
  Program& m_program = Program::Get();
};

}  // namespace

TEST_P(Disks, KeepNobodyWaitingAndAreToldOf) {
  Expect(GetParam().how, GetParam().hanging);
  Expect(DiskTrouble::Full, GetParam().full);
  Expect(DiskTrouble::None, GetParam().gone);
}

INSTANTIATE_TEST_SUITE_P(Commands, Disks, testing::ValuesIn(kCases),
                         [](const auto& each) { return std::string(each.param.name); });

// The server falls silent while the panel is open.
TEST(FilePanel, WaitsOnEachWayToAFolder) {
  constexpr std::pair<const char*, const char*> kWays[] = {
      {"go Documents", "go Pictures"},
      {"go Pictures\ngo sub\ngo back", "go sub"},
      {"go Pictures\ngo sub\ngo back", "go a.svg"},
      {"go Pictures", "go newFolder"},
      {"go Pictures", "set file new"},
      {"go Pictures\ngo sub", "go toParent"},
      {"go Pictures\ngo toParent", "go back"},
      {"go Pictures\ngo Documents\ngo back\ngo back", "go forward"},
  };
  Program& program = Program::Get();
  program.Run("shell \"mkdir -p ~/Pictures/sub && touch ~/Pictures/a.svg\"");
  for (const auto& [before, way] : kWays) {
    const std::string lines = std::string(before) + "\ndisk silent ~/Pictures\n" + way + "\nanswer not!\ncommand open";
    EXPECT_THAT(program.Run(lines), AllOf(HasSubstr(kWaiting), Not(HasSubstr("fault: ")), Not(HasSubstr("failed: "))))
        << way;
    ZR_SetDiskTrouble(DiskTrouble::None);
  }
  program.Run("shell \"rm -r ~/Pictures\"");
}

TEST(FolderPanel, GoesPastOneThatIsSilent) {
  Program& program = Program::Get();
  program.Run("shell \"mkdir -p ~/places/a ~/places/gone ~/places/z\"");
  const CZR_String before = ZR_Settings<GeneralSettings>().user_art_path;
  ZR_Settings<GeneralSettings>().user_art_path = std::string(std::getenv("HOME")) + "/places";
  const std::string said = program.Run(
      "click bArt\nanswer ok\n"
      "go a\ngo toParent\nkeys list Home\ndisk silent ~/places/gone\nkeys list Down\nkeys list Down\nanswer ok\n"
      "answer not!\ncommand pref");
  ZR_SetDiskTrouble(DiskTrouble::None);
  EXPECT_THAT(said, AllOf(HasSubstr(kWaiting), Not(HasSubstr("fault: ")), Not(HasSubstr("failed: "))));
  EXPECT_THAT(std::exchange(ZR_Settings<GeneralSettings>().user_art_path, before), HasSubstr("places/z"));
  program.Run("shell \"rm -r ~/places\"");
}

// The project itself is on a sound disk.
TEST(LinkedPicture, IsWaitedForAsLongAsTheUserWants) {
  Program& program = Program::Get();
  const bool embeds = std::exchange(ZR_Settings<FileSettings>().embed_image_vyrp, false);
  program.OpenSample({"ring"});
  program.Run("shell \"mkdir -p ~/share\"\nexport ~/share/a.png\nopen ~/share/a.png\nsave ~/linked.vyrp5");
  const auto open = [&program](DiskTrouble trouble) {
    program.CloseAll();
    program.Run("shell \"rm ~/Documents/Brenvik/Assets/*/img_*\"");  // working copies would do, too
    ZR_SetDiskTrouble(trouble, std::string(std::getenv("HOME")) + "/share");
    const std::string said = program.Run("open ~/linked.vyrp5");
    ZR_SetDiskTrouble(DiskTrouble::None);
    EXPECT_THAT(said, Not(HasSubstr("fault: ")));
    return said;
  };
  EXPECT_THAT(open(DiskTrouble::Silent), AllOf(HasSubstr(kWaiting), HasSubstr("dialog \"Missing Image\"")));
  EXPECT_EQ(open(DiskTrouble::Asleep), "");
  program.CloseAll();
  ZR_Settings<FileSettings>().embed_image_vyrp = embeds;
}

TEST(SilentDisk, IsTouchedByNoCommandOfTheWindows) {
  Program& program = Program::Get();
  program.Run("shell \"mkdir -p ~/share\"");
  for (const Command* const command : ZR_CommandsToTry()) {
    if (command->code == "quit"_code) continue;
    ZR_SetDiskTrouble(DiskTrouble::None);
    const CZR_VyrnDocument* const document = program.GetWindow().GetDocument();
    const CommandState state = program.GetWindow().CountState();
    if (!document || document->GetFilePath().GetFilename() != "mine.vyrp5" || state.canUndo || state.canRedo) {
      program.OpenSample({"ring"});
      program.Run("save ~/share/mine.vyrp5");
    }
    ZR_SetDiskTrouble(DiskTrouble::Silent, std::string(std::getenv("HOME")) + "/share");
    EXPECT_THAT(program.Run("command " + std::to_string(command->code)), Not(HasSubstr("stand still")))
        << ZR_NameOf(*command);
  }
  ZR_SetDiskTrouble(DiskTrouble::None);
  program.CloseAll();
}
