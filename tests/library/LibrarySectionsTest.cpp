/*
 * Checks the library's index files by opening them in a temporary folder, writing rows through a
 * second SQLite connection and asking for file ids by type. Types are flags that can be combined
 * in one question. The steps build on each other: the folder must exist before OpenAll, and the
 * ids read first are compared with the index after a row was removed.
 */
#include "library/VyrnLibrarySections.h"

#include <gmock/gmock.h>
#include <sqlite3.h>
#include <unistd.h>

#include <filesystem>

TEST(LibrarySections, AnswerForAllTypesAskedFor) {
  // The process id in the name keeps test runs at the same time apart.
  const CZR_Path folder(
      (std::filesystem::temp_directory_path() / ("zandrel-library-" + std::to_string(getpid()))).native());
  CZR_VyrnLibrarySections sections;
  EXPECT_FALSE(sections.OpenAll(folder));
  LibraryFileIds ids;
  EXPECT_FALSE(sections.GetFileIds(ids, NewDesigns));

  ASSERT_TRUE(folder.CreateFolder());
  ASSERT_TRUE(sections.OpenAll(folder));
  const CZR_Path there = CZR_Path().SetInFolder("Designs.dat", folder);
  sqlite3* database = nullptr;
  ASSERT_EQ(sqlite3_open(there.GetPath().c_str(), &database), SQLITE_OK);
  // The first row names the index file itself, which surely exists; the file 'gone' does not. Id 0
  // and the font's id 9 must not turn up below.
  const std::string rows =
      "INSERT INTO files (fname, path, flags, file_id, title, type) VALUES "
      "('Designs.dat', '" +
      folder.GetPath() +
      "', 0, 7, 'a', 'vyrn2'),"
      "('gone', '" +
      folder.GetPath() +
      "', 0, 8, 'b', 'vyrn'),"
      "('own', '', 0, 0, 'c', 'vyrn'), ('font', '', 0, 9, 'd', 'vyrnfont')";
  EXPECT_EQ(sqlite3_exec(database, rows.c_str(), nullptr, nullptr, nullptr), SQLITE_OK);
  sqlite3_close(database);

  EXPECT_TRUE(sections.GetFileIds(ids, NewDesigns | OlderDesigns | LibraryFonts));
  EXPECT_THAT(ids, testing::ElementsAre(7, 8));
  EXPECT_FALSE(sections.GetFileIds(ids, OtherPatterns));  // no type of the index

  EXPECT_TRUE(sections.RemoveMissingFiles(NewDesigns | OlderDesigns));
  // Takes out the ids that the index has and leaves those it lacks: 7 goes, 8 stays since its row
  // was just removed. The answer is false.
  EXPECT_FALSE(sections.KeepExistingIds(ids, NewDesigns | OlderDesigns));
  EXPECT_THAT(ids, testing::ElementsAre(8));
  folder.DeleteFolder(true);
}
