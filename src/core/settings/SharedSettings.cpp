#include "core/settings/SharedSettings.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "core/files/AtomicFile.h"
#include "core/files/VyrnAppFolders.h"
#include "core/settings/VyrnAppSettings.h"

namespace {

constexpr std::string_view kName = "zandrel/settings";

bool IsPersonal(std::string_view line) {
  constexpr std::string_view kKeys[] = {"first_run", "share_", "user_ds",     "user_library_path",
                                        "stoken",    "wi_val", "server_pass", "user_art_path"};
  const bool isSealed = line.find(" = <") != line.npos;  // a password
  return isSealed || std::ranges::any_of(kKeys, [line](std::string_view key) { return line.starts_with(key); });
}

}  // namespace

CZR_Path ZR_GetMachineSettings() {
  const char* const listed = std::getenv("XDG_CONFIG_DIRS");
  CZR_Path first;
  for (const CZR_String& folder : CZR_String(listed && *listed ? listed : "/etc/xdg").Split(":")) {
    if (!folder.starts_with('/')) continue;
    const CZR_Path file = CZR_Path().SetInFolder(kName, CZR_Path(folder));
    if (file.FileExists()) return file;
    if (first.IsEmpty()) first = file;
  }
  return first;
}

CZR_Path ZR_GetSharedSettings() { return CZR_Path().SetInFolder("settings", GetAppFolders()[AppFolder::Shared]); }

bool ZR_CopySettingsToSharedLocation() {
  const CZR_Path own = CZR_Path().SetInPreferences(kName), shared = ZR_GetSharedSettings();
  const std::optional<Bytes> bytes = ZR_AppSettings().Save() ? own.ReadWholeFile() : std::nullopt;
  if (!bytes) return false;
  AtomicFile copy(shared);
  for (const CZR_String& line : CZR_String(ZR_AsText(*bytes)).Split("\n"))
    if (!line.empty() && !IsPersonal(line)) copy.Write(line + "\n");
  if (!copy.Commit()) return false;
  using std::filesystem::perms;
  std::error_code error;  // an older copy was for this user alone
  std::filesystem::permissions(shared.GetPath().c_str(),
                               perms::owner_read | perms::owner_write | perms::group_read | perms::others_read, error);
  return !error;
}

void ZR_BeginWithMachineSettings(const CZR_Path& own) {
  const std::optional<Bytes> bytes = own.FileExists() ? std::nullopt : ZR_GetMachineSettings().ReadWholeFile();
  if (!bytes || !own.GetFolder().CreateFolder()) return;
  AtomicFile file(own, true);
  file.Write(ZR_AsText(*bytes));
  file.Commit();
}
