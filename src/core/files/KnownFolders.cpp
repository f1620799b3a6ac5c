// Where the desktop keeps what: the XDG folders.
#include <pwd.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "core/files/RunFolder.h"
#include "core/platform/System.h"

namespace fs = std::filesystem;

namespace {
fs::path GetHome() {
  // HOME counts only as an absolute path; otherwise the user database decides, and "/" stands in
  // when that has no entry.
  if (const char* home = std::getenv("HOME"); home && *home == '/') return home;
  const passwd* user = getpwuid(getuid());
  return user && user->pw_dir ? user->pw_dir : "/";
}

// A relative path in one of the variables does not count.
fs::path GetBase(const char* variable, const char* standard) {
  const char* value = std::getenv(variable);
  return value && *value == '/' ? fs::path(value) : GetHome() / standard;
}

// The desktop writes lines like XDG_DOCUMENTS_DIR="$HOME/Documents".
fs::path GetUserFolder(std::string_view key, const char* standard) {
  std::ifstream file(GetBase("XDG_CONFIG_HOME", ".config") / "user-dirs.dirs");
  const std::string start = std::string(key) + "=\"";
  for (std::string line; std::getline(file, line);) {
    const std::size_t end = line.rfind('"');
    // start ends with the opening quote. Where that is the only one, as in XDG_DESKTOP_DIR=", end
    // is 16 and start.size() is 17, and the length below would wrap round.
    if (!line.starts_with(start) || end < start.size()) continue;
    const std::string value = line.substr(start.size(), end - start.size());
    if (value.starts_with('/')) return value;
    // Six characters go, the '/' among them: joining an absolute path to the home folder would
    // discard the home folder.
    if (value.starts_with("$HOME/")) return GetHome() / value.substr(6);
  }
  return GetHome() / standard;
}

CZR_Path MakeFolder(const fs::path& path) {
  std::error_code error;
  // A failure is not reported here; the caller gets the path all the same and notices when using
  // it.
  fs::create_directories(path, error);
  return CZR_Path(path.native());
}

// Undo and recovery need it after a restart, and nobody else may look into it.
CZR_Path MakeStateFolder() {
  const fs::path path = GetBase("XDG_STATE_HOME", ".local/state") / "zandrel";
  std::error_code error;
  // create_directories gives true only when it has made the folder, so the rights of an existing
  // one are not touched here.
  if (fs::create_directories(path, error)) fs::permissions(path, fs::perms::owner_all, error);
  return CZR_Path(path.native());
}

// Several copies of the program may run.
fs::path GetTemporary() {
  // Asked once, so that each call in this run gives the same folder.
  static const std::string run = ZR_GetRunName();
  return fs::path(MakeStateFolder().GetPath().c_str()) / "scratch" / run;
}
}  // namespace

bool ZR_InitTemporaryFolder() {
  const CZR_Path folder(GetTemporary().native());
  ZR_HoldRunFolder(folder);
  for (const CZR_Path& other : folder.GetFolder().GetChildPaths()) {
    // The result is not looked at, so a leftover that cannot be deleted does not make the start
    // fail.
    if (ZR_HasRunEnded(other)) other.DeleteFile();
  }
  std::error_code error;
  // Needed besides MakeStateFolder, which sets the rights only on a folder it has just made; an
  // older one could still be open to others.
  fs::permissions(MakeStateFolder().GetPath().c_str(), fs::perms::owner_all, error);
  return !error && folder.IsDirectory();
}

bool ZR_DeleteTemporaryFolder() { return CZR_Path(GetTemporary().native()).DeleteFile(); }

CZR_Path& CZR_Path::SetInTemporaryFolder(std::string_view name) {
  return SetInFolder(name, MakeFolder(GetTemporary()));
}

CZR_Path& CZR_Path::SetInStateFolder(std::string_view name) { return SetInFolder(name, MakeStateFolder()); }

CZR_Path& CZR_Path::SetInDocuments(std::string_view name) {
  return SetInFolder(name, MakeFolder(GetUserFolder("XDG_DOCUMENTS_DIR", "Documents")));
}

// Only finds the folder; SetOnDesktop makes it when it is missing.
CZR_Path CZR_System::FindDesktop() { return CZR_Path(GetUserFolder("XDG_DESKTOP_DIR", "Desktop").native()); }

CZR_Path& CZR_Path::SetOnDesktop(std::string_view name) {
  return SetInFolder(name, MakeFolder(CZR_System::FindDesktop().GetPath().c_str()));
}

CZR_Path& CZR_Path::SetInApplicationSupport(std::string_view name) {
  return SetInFolder(name, MakeFolder(GetBase("XDG_DATA_HOME", ".local/share")));
}

CZR_Path& CZR_Path::SetInSharedFolder(std::string_view name) {
  return SetInFolder(name, MakeFolder(GetBase("XDG_DATA_HOME", ".local/share") / "zandrel/shared"));
}

CZR_Path& CZR_Path::SetInPreferences(std::string_view name) {
  return SetInFolder(name, MakeFolder(GetBase("XDG_CONFIG_HOME", ".config")));
}

CZR_Path& CZR_Path::SetInApplicationFolder(std::string_view name) {
  std::error_code error;
  // The system's link to the running program does not depend on the current folder. If it cannot
  // be read, the path stays as it was.
  const fs::path program = fs::read_symlink("/proc/self/exe", error);
  return error ? *this : SetInFolder(name, CZR_Path(program.parent_path().native()));
}
