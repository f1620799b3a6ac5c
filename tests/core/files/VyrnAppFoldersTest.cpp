#include "core/files/VyrnAppFolders.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "core/files/RunFolder.h"
#include "core/platform/Process.h"

namespace {

enum class Lock { None, Free, Held };

// A folder as a run leaves it, untouched for so many days.
void MakeRunFolder(const std::string& folder, Lock lock, int days) {
  namespace fs = std::filesystem;
  fs::create_directories(folder);
  if (lock != Lock::None) std::ofstream(folder + "/running");
  if (lock == Lock::Held) flock(open((folder + "/running").c_str(), O_RDWR), LOCK_EX);  // until the test is over
  for (const std::string& path : {folder + "/running", folder}) {
    std::error_code error;
    fs::last_write_time(path, fs::file_time_type::clock::now() - std::chrono::hours(24 * days), error);
  }
}

}  // namespace

TEST(RunFolder, IsOverWhenItsLockIsFreeOnThisMachineOrAfterAMonth) {
  const CZR_Path home((std::filesystem::temp_directory_path() / ("zandrel-runs-" + std::to_string(getpid()))).native());
  const std::string ours = ZR_GetRunName(), machine = ours.substr(0, ours.find('_'));
  const struct {
    std::string name;
    Lock lock;
    int days;
    bool hasEnded;
  } kCases[] = {
      {machine + "_2_00000001", Lock::Free, 0, true},
      {machine + "_2_00000002", Lock::Held, 90, false},
      {machine + "_2_00000003", Lock::None, 0, false},
      {machine + "_2_00000004", Lock::None, 31, true},
      {"0123ABCD_2_00000001", Lock::Free, 29, false},
      {"0123ABCD_2_00000002", Lock::Free, 31, true},
      {"0123ABCD_2_00000003", Lock::Held, 90, false},
      // A machine may have digits only, as the names of older versions begin.
      {"01234567_2_00000001", Lock::Free, 0, false},
      {"1234", Lock::Free, 0, true},  // of older versions
      {"1234_2", Lock::Held, 0, false},
      {"4321", Lock::None, 0, false},
      {"My Pictures", Lock::Free, 90, false},
  };
  for (const auto& [name, lock, days, hasEnded] : kCases) {
    const CZR_Path folder = CZR_Path().SetInFolder(name, home);
    MakeRunFolder(folder.GetPath(), lock, days);
    EXPECT_EQ(ZR_HasRunEnded(folder), hasEnded) << name << " " << days;
  }
  const CZR_Path own = CZR_Path().SetInFolder(ours, home);
  ASSERT_TRUE(ZR_HoldRunFolder(own));
  EXPECT_FALSE(ZR_HasRunEnded(own));
  EXPECT_TRUE(ZR_IsRunFolderEmpty(own));
  home.DeleteFolder(true);
}

TEST(VyrnAppFolders, LoseOnlyWhatEndedRunsLeft) {
  const CZR_Path home((std::filesystem::temp_directory_path() / ("zandrel-home-" + std::to_string(getpid()))).native());
  for (const char* name : {"XDG_CONFIG_HOME", "XDG_DATA_HOME"}) setenv(name, home.GetPath().c_str(), 1);
  setenv("XDG_STATE_HOME", (home.GetPath() + "/state").c_str(), 1);
  ASSERT_TRUE(home.CreateFolder());
  const std::string documents = home.GetPath() + "/My Papers";
  ASSERT_TRUE(
      CZR_Path().SetInFolder("user-dirs.dirs", home).WriteWholeFile("XDG_DOCUMENTS_DIR=\"" + documents + "\"\n"));
  const CZR_VyrnAppFolders folders;
  const CZR_Path undo = CZR_Path().SetInStateFolder("undo"), temporary = undo.GetFolder();
  const CZR_Path scratch = CZR_Path().SetInTemporaryFolder("cb1.png").GetFolder();
  const CZR_Path left = CZR_Path(scratch).ReplaceFilename("99999999");
  MakeRunFolder(left.GetPath(), Lock::Free, 0);
  ASSERT_TRUE(undo.CreateFolder() && ZR_InitTemporaryFolder());
  EXPECT_THAT(scratch.GetFolder().GetChildPaths(), testing::ElementsAre(scratch));
  ZR_DeleteTemporaryFolder();
  EXPECT_FALSE(scratch.FileExists());
  EXPECT_TRUE(undo.FileExists());
  for (const char* name : {"XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_STATE_HOME"}) unsetenv(name);

  ASSERT_TRUE(folders.CreateFolders());
  EXPECT_EQ(folders[AppFolder::Recovery].GetPath(), documents + "/Brenvik/Data/MORROWLINE/Recovery");
  const CZR_Path assets = folders[AppFolder::Assets].GetFolder();
  for (const char* name : {"1", "name", "99999999"})
    MakeRunFolder(CZR_Path().SetInFolder(name, assets).GetPath(), Lock::Free, 0);
  folders.DeleteStaleAssetFolders([](const CZR_String& run) { return run == "1"; });
  EXPECT_EQ(assets.GetChildPaths().size(), 3u);  // "1", "name" and ours
  EXPECT_TRUE(folders[AppFolder::Assets].IsDirectory());
  EXPECT_THAT(ZR_FindEditionProcesses(), testing::Contains(ZR_GetProcessId()));
  EXPECT_EQ(std::filesystem::status(temporary.GetPath().c_str()).permissions(), std::filesystem::perms::owner_all);
  home.DeleteFile();
}

// The desktop then has another folder for documents, and leaves the old one where it was.
TEST(VyrnAppFolders, AreFoundAgainAfterTheDesktopsLanguageHasChanged) {
  const CZR_Path home(
      (std::filesystem::temp_directory_path() / ("zandrel-words-" + std::to_string(getpid()))).native());
  for (const char* name : {"XDG_CONFIG_HOME", "XDG_STATE_HOME"}) setenv(name, home.GetPath().c_str(), 1);
  ASSERT_TRUE(home.CreateFolder());
  const auto findWith = [&home](const char* documents) {
    CZR_Path()
        .SetInFolder("user-dirs.dirs", home)
        .WriteWholeFile("XDG_DOCUMENTS_DIR=\"" + home.GetPath() + documents + "\"\n");
    return CZR_VyrnAppFolders()[AppFolder::User];
  };
  const CZR_Path before = findWith("/Documents");
  ASSERT_TRUE(before.CreateFolder());
  EXPECT_EQ(findWith("/Έγγραφα"), before);
  const CZR_Path moved(home.GetPath() + "/Έγγραφα/Brenvik");
  ASSERT_TRUE(moved.CreateFolder());
  EXPECT_EQ(findWith("/Έγγραφα"), moved);
  for (const char* name : {"XDG_CONFIG_HOME", "XDG_STATE_HOME"}) unsetenv(name);
  home.DeleteFile();
}
