// Files for a library, in the home of this run.
#pragma once

#include <gmock/gmock.h>

#include "core/files/VyrnAppFolders.h"
#include "core/platform/RunProgram.h"
#include "library/VyrnMyLibraryManager.h"
#include "tests/core/Outside.h"

inline constexpr std::string_view kSquare =
    R"(<svg xmlns="http://www.w3.org/2000/svg" width="2in" height="1in" viewBox="0 0 2 1"><path d="M0 0h2v1H0z"/></svg>)";

inline CZR_Path operator/(const CZR_Path& folder, std::string_view name) {
  return CZR_Path().SetInFolder(name, folder);
}

inline CZR_Path Put(const CZR_Path& file, std::string_view bytes = kSquare) {
  std::filesystem::create_directories(file.GetFolder().GetPath().c_str());
  EXPECT_TRUE(file.WriteWholeFile(bytes)) << file.GetPath();
  return file;
}

inline std::string MakeDesign(std::int64_t id, const char* title) {
  const CZR_Path file = CZR_Path().SetInTemporaryFolder("made.vyrn");
  EXPECT_TRUE(ZR_WriteDesignFile(file, {.id = id, .tags = {title}, .items = {{"", "a.svg"}}},
                                 {{"a.svg", ZR_AsBytes(kSquare)}}));
  return ContentOf(file);
}

inline std::vector<std::string> Titles(const Entries& entries) {
  std::vector<std::string> titles;
  for (const EntryPtr& entry : entries) titles.push_back(entry->GetTitle());
  return titles;
}

inline Entries Load(CZR_VyrnMyLibraryManager& manager, FolderKind kind, const CZR_Path& path = {}) {
  const EntryPtr folder = CZR_VyrnFileEntry::MakeFolder(kind, path);
  manager.LoadFolder(*folder);
  return folder->files;
}

inline std::string Output(const std::vector<CZR_String>& command) {
  const std::optional<ProgramResult> result = ZR_RunProgram(command, std::chrono::seconds(120));
  EXPECT_TRUE(result && result->status == 0) << command.front();
  return result ? result->output : "";
}

// As another program sees a database in the data folder.
inline std::string Ask(std::string_view database, const char* query) {
  return Output({"sqlite3", (GetAppFolders()[AppFolder::Data] / database).GetPath(), query});
}
