// The desktop's trash: the file itself, and beside it where it came from and when.
#include <fmt/chrono.h>
#include <fmt/printf.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "core/files/Path.h"
#include "core/net/Url.h"

namespace fs = std::filesystem;

namespace {
struct Trash {
  fs::path folder;
  fs::path top{};  // names in it are told from here; empty: from the root
};

dev_t GetDevice(const fs::path& path) {
  struct stat info {};
  return lstat(path.c_str(), &info) == 0 ? info.st_dev : 0;
}

// Files are only renamed, so that each file system has a trash of its own.
Trash FindTrash(const fs::path& item) {
  CZR_Path home;
  home.SetInApplicationSupport("Trash");
  const dev_t device = GetDevice(item.parent_path());
  if (GetDevice(home.GetFolder().GetPath().c_str()) == device) return {home.GetPath().c_str()};
  fs::path top = item.parent_path();
  while (top.has_relative_path() && GetDevice(top.parent_path()) == device) top = top.parent_path();
  return {top / fmt::sprintf(".Trash-%u", getuid()), top};
}

// Outside the user's home somebody else may have made the folder, to get at what is thrown away.
bool MakeTrash(const Trash& trash) {
  std::error_code error;
  if (fs::create_directories(trash.folder, error)) fs::permissions(trash.folder, fs::perms::owner_all, error);
  struct stat info {};
  if (!trash.top.empty() && (lstat(trash.folder.c_str(), &info) != 0 || !S_ISDIR(info.st_mode))) return false;
  if (!trash.top.empty() && info.st_uid != getuid()) return false;
  fs::create_directory(trash.folder / "files", error);
  fs::create_directory(trash.folder / "info", error);
  return !error;
}

// Reserves a free name by making its note; "x" refuses one that exists.
std::string WriteNote(const Trash& trash, const fs::path& item) {
  const fs::path from = trash.top.empty() ? item : item.lexically_relative(trash.top);
  const std::string note =
      fmt::format("[Trash Info]\nPath={}\nDeletionDate={:%Y-%m-%dT%H:%M:%S}\n",
                  CZR_Url::Encode(from.native(), "/-_.~").c_str(), fmt::localtime(std::time(nullptr)));
  for (int i = 1; i < 10000; ++i) {
    const std::string name = item.stem().native() + (i == 1 ? "" : fmt::sprintf(".%d", i)) + item.extension().native();
    std::FILE* file = std::fopen((trash.folder / "info" / (name + ".trashinfo")).c_str(), "wx");
    if (!file && errno == EEXIST) continue;
    if (!file) return {};
    std::fputs(note.c_str(), file);
    std::fclose(file);
    return name;
  }
  return {};
}
}  // namespace

bool CZR_Path::MoveFileToTrash() const {
  std::error_code error;
  fs::path item = fs::absolute(m_text.c_str(), error);
  if (!item.has_filename()) item = item.parent_path();
  if (error || !fs::exists(fs::symlink_status(item, error))) return false;

  const Trash trash = FindTrash(item);
  if (!MakeTrash(trash)) return false;
  const std::string name = WriteNote(trash, item);
  if (name.empty()) return false;
  fs::rename(item, trash.folder / "files" / name, error);
  if (!error) return true;
  fs::remove(trash.folder / "info" / (name + ".trashinfo"), error);
  return false;
}
