#include "core/files/Path.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>

#include "core/files/AtomicFile.h"
#include "core/files/RelativePath.h"
#include "core/files/ShownName.h"

namespace fs = std::filesystem;

namespace {
class Files : public testing::Test {
 protected:
  Files() { fs::create_directory(root.GetPath().c_str()); }
  ~Files() override { root.DeleteFile(); }

  CZR_Path At(std::string_view name) const { return CZR_Path().SetInFolder(name, root); }
  CZR_Path Make(std::string_view name, std::string_view text) const {
    fs::create_directories(At(name).GetFolder().GetPath().c_str());
    EXPECT_TRUE(At(name).WriteWholeFile(text));
    return At(name);
  }
  static std::string Read(const CZR_Path& path) {
    const auto bytes = path.ReadWholeFile();
    return bytes ? std::string(ZR_AsText(*bytes)) : "(none)";
  }

  const CZR_Path root{(fs::temp_directory_path() / ("zandrel-files-" + std::to_string(getpid()))).native()};
};
}  // namespace

TEST(Path, ItsText) {
  struct {
    const char *path, *name, *stem, *extension, *folder, *asSvg, *asX;
  } const cases[] = {
      {"/a/b.txt", "b.txt", "b", "txt", "/a", "/a/b.svg", "/a/x"},
      {"/a/b.tar.gz", "b.tar.gz", "b.tar", "gz", "/a", "/a/b.tar.svg", "/a/x"},
      {"/a.b/c", "c", "c", "", "/a.b", "/a.b/c.svg", "/a.b/x"},
      {"/a/.hidden", ".hidden", ".hidden", "hidden", "/a", "/a/.hidden.svg", "/a/x"},
      {"/a/b/", "b", "b", "", "/a", "/a/b.svg", "/a/b/x"},
      {"name.png", "name.png", "name", "png", "", "name.svg", "x"},
      {"/a", "a", "a", "", "/", "/a.svg", "/x"},
      {"", "", "", "", "", "", "x"},
  };
  for (const auto& one : cases) {
    const CZR_Path path(one.path);
    EXPECT_EQ(path.GetFilename(), one.name);
    EXPECT_EQ(path.GetStem(), one.stem);
    EXPECT_EQ(path.GetExtension(), one.extension);
    EXPECT_EQ(path.GetFolder().GetPath(), one.folder);
    EXPECT_EQ(CZR_Path(path).SetExtension("svg").GetPath(), one.asSvg);
    EXPECT_EQ(CZR_Path(path).ReplaceFilename("x").GetPath(), one.asX);
  }
  EXPECT_EQ(CZR_Path("/a/b/"), CZR_Path("/a/b"));
  EXPECT_NE(CZR_Path("/a/B"), CZR_Path("/a/b"));
  EXPECT_EQ(CZR_Path().SetInFolder("a", CZR_Path("/")).GetPath(), "/a");
}

TEST(Path, RelativeTextsAndBack) {
  struct {
    const char *base, *target, *relative;
  } const cases[] = {
      {"/x/y/doc.vyrp", "/x/y/a.png", "./a.png"},      {"/x/y/doc.vyrp", "/x/y/img/a.png", "./img/a.png"},
      {"/x/y/doc.vyrp", "/x/z/a.png", "../z/a.png"},   {"/x/y/doc.vyrp", "/a.png", "../../a.png"},
      {"/x/y/doc.vyrp", "/x/yz/a.png", "../yz/a.png"}, {"/x/doc", "/xy/a.png", "../xy/a.png"},
      {"/x/y/", "/x/z/a.png", "../z/a.png"},
  };
  for (const auto& one : cases) {
    EXPECT_EQ(ZR_MakeRelativePath(CZR_Path(one.base), CZR_Path(one.target)), one.relative);
    EXPECT_EQ(ZR_MakeAbsolutePath(CZR_Path(one.relative), CZR_Path(one.base)).GetPath(), one.target);
  }
  EXPECT_EQ(ZR_MakeRelativePath(CZR_Path(), CZR_Path("/x/a.png")), "./x/a.png");
  EXPECT_EQ(ZR_MakeAbsolutePath(CZR_Path("a//b\\c"), CZR_Path("/x/doc")).GetPath(), "/x/a/b/c");
  EXPECT_EQ(ZR_MakeAbsolutePath(CZR_Path("../../.."), CZR_Path("/x")).GetPath(), "/");
  EXPECT_EQ(ZR_MakeAbsolutePath(CZR_Path("\\abs"), CZR_Path("/x")).GetPath(), "\\abs");
}

TEST_F(Files, OntoItselfChangesNothing) {
  CZR_Path file = Make("a/file", "text");
  fs::create_symlink(file.GetPath().c_str(), At("link").GetPath().c_str());
  CZR_Path folder = At("a");
  EXPECT_TRUE(file.CopyFileTo(file, true));
  EXPECT_TRUE(file.CopyFileTo(folder, true));
  EXPECT_TRUE(file.CopyFileTo(At("link"), true));
  EXPECT_TRUE(file.MoveFileTo(file, true));
  EXPECT_TRUE(At("link").MoveFileTo(file, true));
  EXPECT_TRUE(folder.MoveFileTo(root, true));
  EXPECT_FALSE(folder.CopyFileTo(folder, true));  // into itself
  EXPECT_FALSE(folder.MoveFileTo(At("a/new"), true));
  Make("a/a/deep", "deep");
  CZR_Path inner = At("a/a");
  EXPECT_FALSE(inner.MoveFileTo(root, true));  // over the folder that it lies in
  EXPECT_EQ(Read(file), "text");
  EXPECT_EQ(Read(At("a/a/deep")), "deep");
}

TEST_F(Files, MovingAndCopyingReplaceOnlyWhenAsked) {
  CZR_Path a = Make("a", "a");
  const CZR_Path b = Make("b", "b");
  Make("old/a/x", "x");
  EXPECT_FALSE(a.MoveFileTo(b, false));
  EXPECT_FALSE(a.CopyFileTo(b, false));
  EXPECT_EQ(Read(b), "b");
  EXPECT_TRUE(a.CopyFileTo(b, true));
  EXPECT_EQ(Read(b), "a");
  EXPECT_TRUE(a.MoveFileTo(At("old"), true));  // in place of a folder
  EXPECT_EQ(a, At("old/a"));
  EXPECT_EQ(Read(a), "a");
  EXPECT_TRUE(At("old").CopyFileTo(At("copy"), false));
  EXPECT_EQ(Read(At("copy/a")), "a");
  EXPECT_FALSE(a.RenameFile("../b"));
  EXPECT_TRUE(a.RenameFile("c"));
  EXPECT_EQ(Read(At("old/c")), "a");
  EXPECT_EQ(root.GetChildPaths().size(), 3u) << "something was left over";
}

TEST_F(Files, DeletingNeverFollowsLinks) {
  const CZR_Path precious = Make("precious/file", "text");
  Make("doomed/sub/file", "");
  const auto link = [&] { fs::create_symlink(At("precious").GetPath().c_str(), At("doomed/link").GetPath().c_str()); };
  link();
  EXPECT_TRUE(At("doomed").EmptyFolder(true));
  EXPECT_TRUE(At("doomed").GetChildPaths().empty());
  link();
  EXPECT_TRUE(At("doomed/link/").DeleteFile());
  EXPECT_FALSE(At("doomed/link").FileExists());
  link();
  EXPECT_FALSE(At("doomed").DeleteFolder(false));
  EXPECT_TRUE(At("doomed").DeleteFolder(true));
  EXPECT_FALSE(At("doomed").FileExists());
  EXPECT_EQ(Read(precious), "text");
}

TEST_F(Files, AppearWholeOrNotAtAll) {
  const CZR_Path file = Make("file", "old");
  {
    AtomicFile half(file);
    half.Write("half");
    EXPECT_EQ(root.GetChildPaths().size(), 1u) << "a kill would leave something";
  }
  EXPECT_EQ(Read(file), "old");

  fs::permissions(file.GetPath().c_str(), fs::perms(0640));
  fs::create_symlink("file", At("link").GetPath().c_str());
  EXPECT_TRUE(At("link").WriteWholeFile("new"));
  EXPECT_TRUE(fs::is_symlink(At("link").GetPath().c_str()));
  EXPECT_EQ(Read(file), "new");
  EXPECT_EQ(fs::status(file.GetPath().c_str()).permissions(), fs::perms(0640));

  EXPECT_FALSE(file.WriteWholeFile("no", false));
  EXPECT_FALSE(root.WriteWholeFile("no"));
  EXPECT_FALSE(At("none/file").WriteWholeFile("no"));
  AtomicFile full(CZR_Path("/dev/full"));
  full.Write("no");
  EXPECT_FALSE(full.Commit());
  EXPECT_EQ(root.GetChildPaths().size(), 2u) << "something was left over";
  EXPECT_EQ(Read(Make("empty", "")), "");
  EXPECT_EQ(Read(root), "(none)");
}

TEST_F(Files, TrashKeepsWhereTheyCameFrom) {
  const CZR_Path file = Make("a b.txt", "text");
  setenv("XDG_DATA_HOME", root.GetPath().c_str(), 1);
  EXPECT_TRUE(file.MoveFileToTrash());
  EXPECT_TRUE(Make("a b.txt", "second").MoveFileToTrash());
  unsetenv("XDG_DATA_HOME");
  EXPECT_FALSE(file.FileExists());
  EXPECT_EQ(Read(At("Trash/files/a b.2.txt")), "second");
  EXPECT_THAT(Read(At("Trash/info/a b.txt.trashinfo")), testing::HasSubstr("/a%20b.txt\nDeletionDate=2"));
}

TEST_F(Files, AreFoundByNamesThatAreNoText) {
  ASSERT_TRUE(At("caf\xE9 d'\xE9t\xE9.svg").WriteWholeFile("old"));
  EXPECT_EQ(Read(ZR_FindShownFile(At("caf\uFFFD d'\uFFFDt\uFFFD.svg").GetPath())), "old");
  EXPECT_EQ(ZR_FindShownFile(At("tea\uFFFD.svg").GetPath()), At("tea\uFFFD.svg"));

  const std::string folder = At("").GetPath();
  EXPECT_EQ(Read(ZR_ReadFileArgument("file://" + folder + "caf%E9%20d'%E9t%E9.svg")), "old");
  EXPECT_EQ(Read(ZR_ReadFileArgument("file:" + folder + "caf%E9%20d'%E9t%E9.svg")), "old");
  EXPECT_EQ(ZR_ReadFileArgument("file:x.svg"), ZR_ReadFileArgument("x.svg"));
  EXPECT_EQ(ZR_ReadFileArgument("x.svg").GetFolder().GetPath(), std::filesystem::current_path().native());
}
