#include "core/settings/SharedSettings.h"

#include <fmt/format.h>
#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "core/codec/Base64.h"
#include "core/files/AtomicFile.h"
#include "core/files/RelativePath.h"
#include "core/files/VyrnAppFolders.h"
#include "core/settings/VyrnAppSettings.h"

namespace {

namespace fs = std::filesystem;

constexpr std::string_view kName = "zandrel/settings";

// Ports, forces and presets are in files of the cutters' own: here, and one folder below. Each is a line of the shared
// settings: its name, a line's end, and what is in it.
constexpr std::string_view kCutterFile = "cutter_file";
constexpr std::pair<std::string_view, AppFolder> kFolders[] = {
    {"Prefs/", AppFolder::Prefs}, {"Presets/", AppFolder::Presets}, {"EngravePresets/", AppFolder::EngravePresets}};

std::string PackCutterFiles() {
  std::string lines;
  int number = 0;
  for (const auto& [name, folder] : kFolders) {
    const fs::path top(std::string_view(GetAppFolders()[folder].GetPath()));
    std::error_code error;
    for (fs::recursive_directory_iterator at(top, error), end; !error && at != end; at.increment(error)) {
      const auto bytes = at->is_regular_file(error) ? CZR_Path(at->path().native()).ReadWholeFile() : std::nullopt;
      if (!bytes || at.depth() > 1) continue;
      const std::string packed = std::string(name) + at->path().lexically_relative(top).native() + "\n";
      lines +=
          fmt::format("{}{} = <{}>\n", kCutterFile, number++, ZR_Base64Encode(packed + std::string(ZR_AsText(*bytes))));
    }
  }
  return lines;
}

// Writes a cutter's file that came with shared settings. A cutter that is there already stays as it is.
void UnpackCutterFile(std::string_view line) {
  const Bytes bytes = ZR_Base64Decode(line.substr(std::min(line.find('<') + 1, line.size())));
  const std::string_view packed = ZR_AsText(bytes), name = packed.substr(0, packed.find('\n'));
  for (const auto& [start, folder] : kFolders) {
    const std::vector<CZR_String> parts = CZR_String(name.substr(std::min(start.size(), name.size()))).Split("/");
    if (!name.starts_with(start) || name.size() == packed.size() || !std::ranges::all_of(parts, ZR_IsPlainName))
      continue;
    CZR_Path file = GetAppFolders()[folder];
    for (const CZR_String& part : parts) file.SetInFolder(part, CZR_Path(file));
    std::error_code error;
    fs::create_directories(file.GetFolder().GetPath().c_str(), error);
    file.WriteWholeFile(packed.substr(name.size() + 1), false);
  }
}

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

WriteResult ZR_CopySettingsToSharedLocation() {
  const CZR_Path own = CZR_Path().SetInPreferences(kName), shared = ZR_GetSharedSettings();
  if (const WriteResult saved = ZR_AppSettings().Save(); !saved) return saved;
  const std::optional<Bytes> bytes = own.ReadWholeFile();
  if (!bytes) return {EIO};
  AtomicFile copy(shared);
  copy.Write(PackCutterFiles());
  for (const CZR_String& line : CZR_String(ZR_AsText(*bytes)).Split("\n"))
    if (!line.empty() && !IsPersonal(line)) copy.Write(line + "\n");
  if (const WriteResult written = copy.Commit(); !written) return written;
  using fs::perms;
  std::error_code error;  // an older copy was for this user alone
  fs::permissions(shared.GetPath().c_str(),
                  perms::owner_read | perms::owner_write | perms::group_read | perms::others_read, error);
  return {error.value()};
}

void ZR_BeginWithMachineSettings(const CZR_Path& own) {
  const std::optional<Bytes> bytes = own.FileExists() ? std::nullopt : ZR_GetMachineSettings().ReadWholeFile();
  if (!bytes || !own.GetFolder().CreateFolder()) return;
  AtomicFile file(own, true);
  for (const CZR_String& line : CZR_String(ZR_AsText(*bytes)).Split("\n")) {
    if (line.starts_with(kCutterFile))
      UnpackCutterFile(line);
    else
      file.Write(line + "\n");
  }
  file.Commit();
}
