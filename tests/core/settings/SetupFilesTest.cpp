/*
 * Checks that the installer's XML and the configuration XML arrive in the settings. Every case
 * writes its text to a temporary file, hands that to the reader and then looks at global settings,
 * so values left by one reading are still there when the next begins.
 */
#include "core/settings/SetupFiles.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "core/settings/groups/ViewSettings.h"

namespace {
// A file with that text for as long as it is read.
template <class Call>
auto WithFile(std::string_view text, Call call) {
  const CZR_Path file(
      (std::filesystem::temp_directory_path() / ("zandrel-setup-" + std::to_string(getpid()))).native());
  EXPECT_TRUE(file.WriteWholeFile(text));
  const auto result = call(file);
  file.DeleteFile();
  return result;
}
}  // namespace

TEST(SetupFiles, InstallersChoice) {
  EXPECT_TRUE(
      WithFile("<r><vyrn_install bundle='wessmar' units='mm' mat='a3'/><vyrn_install bundle='KOV'/>"
               "<vyrn_install units='mm'/></r>",
               ZR_ReadInstallerXml));
  EXPECT_EQ(ZR_GetInstallerSetup().bundle, InstallerBundle::Wessmar);
  EXPECT_EQ(ZR_GetInstallerSetup().units, Unit::Millimetre);
  EXPECT_EQ(ZR_GetInstallerSetup().matLong, 16540);
  // Here the element is the root itself and not a child: the reading fails, and the earlier
  // Wessmar gives way to None.
  EXPECT_FALSE(WithFile("<vyrn_install bundle='kov'/>", ZR_ReadInstallerXml));
  EXPECT_EQ(ZR_GetInstallerSetup().bundle, InstallerBundle::None);
}

TEST(SetupFiles, DarknessOfTheGrid) {
  const struct {
    const char* dark;
    // The first grey is 100 less the darkness, held within 0 to 100, and the second lies 8 lower,
    // but not below 0: 0x10 is 16 and gives 84 and 76, while 95 gives 5 and 0. An empty text gives
    // what 10 would.
    long grid, subgrid;
  } cases[] = {{"0", 100, 92}, {"0x10", 84, 76}, {"95", 5, 0}, {"1000", 0, 0}, {"-5", 100, 92}, {"", 90, 82}};
  for (const auto& one : cases) {
    CZR_VyrnWebAdFlags flags{.test = true};
    const std::string text =
        "<r><vyrn_config><webad disable='TRUE'/><grid dark='" + std::string(one.dark) + "'/></vyrn_config></r>";
    EXPECT_TRUE(WithFile(text, [&](const CZR_Path& file) { return ZR_ReadConfigFile(flags, file); }));
    EXPECT_TRUE(flags.test && flags.disable);
    EXPECT_EQ(ZR_Settings<ViewSettings>().minorGridGrey, one.grid) << one.dark;
    EXPECT_EQ(ZR_Settings<ViewSettings>().majorGridGrey, one.subgrid) << one.dark;
  }
}
