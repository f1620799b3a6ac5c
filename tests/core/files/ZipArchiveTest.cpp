#include "core/files/ZipArchive.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/stat.h>
#include <zip.h>

#include <filesystem>

#include "core/platform/RunProgram.h"
#include "tests/core/Outside.h"

namespace {

using testing::ElementsAre;

class ZipArchive : public testing::Test {
 protected:
  ZipArchive() { EXPECT_TRUE(ZR_InitTemporaryFolder()); }
  ~ZipArchive() override { ZR_DeleteTemporaryFolder(); }

  // Members whose content is their name.
  void Pack(const std::vector<std::string>& names) const {
    const zipFile file = zipOpen64(archive.GetPath().c_str(), APPEND_STATUS_CREATE);
    for (const std::string& name : names) {
      zipOpenNewFileInZip(file, name.c_str(), nullptr, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED, 6);
      zipWriteInFileInZip(file, name.data(), unsigned(name.size()));
      zipCloseFileInZip(file);
    }
    zipClose(file, nullptr);
  }

  const CZR_Path archive = CZR_Path().SetInTemporaryFolder("archive.zip");
  const CZR_Path folder = CZR_Path().SetInTemporaryFolder("unpacked");
};

}  // namespace

TEST_F(ZipArchive, MembersStayInTheirFolder) {
  Pack({"a.svg", "Set/b.svg", "Set\\Inner\\c.svg"});
  EXPECT_THAT(ZR_ListArchive(archive), ElementsAre("a.svg", "Set/b.svg", "Set\\Inner\\c.svg"));
  ASSERT_TRUE(ZR_ExtractArchive(archive, folder));
  EXPECT_EQ(std::filesystem::file_size(folder.GetPath() + "/Set/Inner/c.svg"), 15u);
  EXPECT_FALSE(ZR_ExtractArchive(archive, folder));  // nothing is written over

  for (const char* const name : {"../out.svg", "Set/../../out.svg", "..\\out.svg", "/tmp/out.svg", "C:\\out.svg"}) {
    ASSERT_TRUE(folder.DeleteFile());
    Pack({"a.svg", name});
    EXPECT_FALSE(ZR_ExtractArchive(archive, folder)) << name;
    EXPECT_FALSE(folder.FileExists());
    EXPECT_FALSE(CZR_Path().SetInTemporaryFolder("out.svg").FileExists());
  }
}

TEST_F(ZipArchive, DamagedOnesLeaveNothing) {
  Pack({"a.svg", "b.svg"});
  CZR_String bytes(ContentOf(archive));
  bytes[40] ^= 1;  // packed data
  ASSERT_TRUE(archive.WriteWholeFile(bytes));
  EXPECT_FALSE(ZR_ExtractArchive(archive, folder));
  ASSERT_TRUE(archive.WriteWholeFile(bytes.substr(0, 60)));
  EXPECT_FALSE(ZR_ExtractArchive(archive, folder));
  EXPECT_TRUE(ZR_ListArchive(archive).empty());
  EXPECT_FALSE(folder.FileExists());
}

TEST_F(ZipArchive, OursAreAcceptedByUnzipAndGiveTheSameBytes) {
  std::mt19937 random;
  std::string noise(200'000, 0);
  std::ranges::generate(noise, [&] { return char(random()); });
  const std::map<std::string, std::string> contents{
      {"-a b é.txt", std::string(300'000, 'a')}, {"empty", ""}, {"noise.bin", noise}, {"packed.GZ", "stays"}};
  CZR_PathList files;
  for (const auto& [name, bytes] : contents) {
    ASSERT_TRUE(files.emplace_back().SetInTemporaryFolder(name).WriteWholeFile(bytes));
    const timespec times[2] = {{1'700'000'001, 0}, {1'700'000'001, 0}};
    utimensat(AT_FDCWD, files.back().GetPath().c_str(), times, 0);
  }
  ASSERT_TRUE(ZR_ZipFiles(files, archive));

  const std::chrono::seconds limit(60);
  EXPECT_EQ(ZR_RunProgram({"unzip", "-t", archive.GetPath()}, limit).value().status, 0);
  EXPECT_THAT(ZR_RunProgram({"env", "TZ=UTC", "unzip", "-Z", "-T", archive.GetPath()}, limit).value().output,
              testing::ContainsRegex("defX 20231114.221321 noise.bin\n.*stor 20231114.221321 packed.GZ"));
  ASSERT_TRUE(ZR_ExtractArchive(archive, folder));
  for (const auto& [name, bytes] : contents)
    EXPECT_TRUE(CZR_Path().SetInFolder(name, folder).ReadWholeFile() == ZR_AsBytes(bytes)) << name;
}

TEST_F(ZipArchive, WhatCannotBePackedLeavesTheOldArchive) {
  const CZR_Path good = CZR_Path().SetInTemporaryFolder("good"), huge = CZR_Path().SetInTemporaryFolder("huge");
  const CZR_Path leaving = CZR_Path().SetInTemporaryFolder("..\\out");
  ASSERT_TRUE(good.WriteWholeFile("good") && huge.WriteWholeFile("") && leaving.WriteWholeFile(""));
  ASSERT_TRUE(archive.WriteWholeFile("old"));
  std::filesystem::resize_file(huge.GetPath().c_str(), 1ull << 32);
  for (const CZR_Path& bad : {CZR_Path("/nowhere"), CZR_Path("/tmp"), CZR_Path("/proc/self/mem"), huge, leaving}) {
    EXPECT_FALSE(ZR_ZipFiles({good, bad}, archive)) << bad.GetPath();
    EXPECT_EQ(archive.ReadWholeFile(), ZR_AsBytes("old"));
  }
}
