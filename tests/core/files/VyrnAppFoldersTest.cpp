#include "core/files/VyrnAppFolders.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>

#include "core/platform/Process.h"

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
  ASSERT_TRUE(undo.CreateFolder() && left.CreateFolder() && ZR_InitTemporaryFolder());
  EXPECT_THAT(scratch.GetFolder().GetChildPaths(), testing::ElementsAre(scratch));
  ZR_DeleteTemporaryFolder();
  EXPECT_FALSE(scratch.FileExists());
  EXPECT_TRUE(undo.FileExists());
  for (const char* name : {"XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_STATE_HOME"}) unsetenv(name);

  ASSERT_TRUE(folders.CreateFolders());
  EXPECT_EQ(folders[AppFolder::Recovery].GetPath(), documents + "/Brenvik/Data/MORROWLINE/Recovery");
  const CZR_Path assets = folders[AppFolder::Assets].GetFolder();
  for (const char* name : {"1", "0", "name", "99999999"}) CZR_Path().SetInFolder(name, assets).CreateFolder();
  folders.DeleteStaleAssetFolders();
  EXPECT_EQ(assets.GetChildPaths().size(), 3u);  // "0", "name" and ours
  EXPECT_TRUE(folders[AppFolder::Assets].IsDirectory());
  EXPECT_THAT(ZR_FindEditionProcesses(), testing::Contains(ZR_GetProcessId()));
  EXPECT_EQ(std::filesystem::status(temporary.GetPath().c_str()).permissions(), std::filesystem::perms::owner_all);
  home.DeleteFile();
}
