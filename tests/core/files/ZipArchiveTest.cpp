#include "core/files/ZipArchive.h"

#include <gmock/gmock.h>
#include <zip.h>

#include <filesystem>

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
  CZR_String bytes(std::string(ZR_AsText(*archive.ReadWholeFile())));
  bytes[40] ^= 1;  // packed data
  ASSERT_TRUE(archive.WriteWholeFile(bytes));
  EXPECT_FALSE(ZR_ExtractArchive(archive, folder));
  ASSERT_TRUE(archive.WriteWholeFile(bytes.substr(0, 60)));
  EXPECT_FALSE(ZR_ExtractArchive(archive, folder));
  EXPECT_TRUE(ZR_ListArchive(archive).empty());
  EXPECT_FALSE(folder.FileExists());
}
