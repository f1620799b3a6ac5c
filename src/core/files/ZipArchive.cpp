#include "core/files/ZipArchive.h"

#include <unzip.h>

#include <algorithm>
#include <array>
#include <fstream>
#include <memory>

namespace {

constexpr std::size_t kMostMembers = 100'000;
constexpr std::uint64_t kMostBytes = 4'000'000'000;  // unpacked: a small archive may claim to hold any number

struct CloseArchive {
  void operator()(void* file) const { unzClose(file); }
};

// Calls visit with the archive, at each member, and with its name, until it answers false. False: it did, or the
// archive is damaged.
template <class Visit>
bool ForEachMember(const CZR_Path& path, Visit visit) {
  const std::unique_ptr<void, CloseArchive> archive(unzOpen64(path.GetPath().c_str()));
  if (!archive) return false;
  int state = unzGoToFirstFile(archive.get());
  for (std::size_t count = 0; state == UNZ_OK && count < kMostMembers; ++count) {
    std::array<char, 4096> name{};
    state = unzGetCurrentFileInfo64(archive.get(), nullptr, name.data(), name.size() - 1, nullptr, 0, nullptr, 0);
    if (state != UNZ_OK || !visit(archive.get(), CZR_String(name.data()))) return false;
    state = unzGoToNextFile(archive.get());
  }
  return state == UNZ_END_OF_LIST_OF_FILE;
}

// The place of an archive's member in a folder; empty when it would lie outside.
CZR_Path PlaceIn(const CZR_Path& folder, const CZR_String& name) {
  const std::vector<CZR_String> parts = name.Split("/\\");
  const bool leaves = name.starts_with('/') || name.starts_with('\\') || name.Contains(":") ||
                      std::ranges::find(parts, "..") != parts.end();
  if (leaves || parts.empty()) return {};
  CZR_Path place = folder;
  for (const CZR_String& part : parts) {
    if (!place.CreateFolder()) return {};
    place = CZR_Path().SetInFolder(part, place);
  }
  return place;
}

bool WriteMember(void* archive, const CZR_Path& place, std::uint64_t& bytesLeft) {
  if (unzOpenCurrentFile(archive) != UNZ_OK) return false;
  std::ofstream file(place.GetPath(), std::ios::binary);
  std::array<char, 65536> part;
  int length = 0;
  while ((length = unzReadCurrentFile(archive, part.data(), part.size())) > 0 && std::uint64_t(length) <= bytesLeft) {
    file.write(part.data(), length);
    bytesLeft -= std::uint64_t(length);
  }
  const bool isWhole = unzCloseCurrentFile(archive) == UNZ_OK;  // its checksum is right
  return length == 0 && isWhole && file.flush().good();
}

}  // namespace

std::vector<CZR_String> ZR_ListArchive(const CZR_Path& archive) {
  std::vector<CZR_String> names;
  const auto add = [&names](void*, const CZR_String& name) {
    names.push_back(name);
    return true;
  };
  return ForEachMember(archive, add) ? names : std::vector<CZR_String>();
}

bool ZR_IsArchiveOf(const CZR_Path& archive, std::string_view maker) {
  const auto namesMaker = [maker](const CZR_String& path) {
    std::vector<CZR_String> parts = path.Split("/\\");
    if (parts.empty()) return false;
    parts[0].MakeLower();
    return parts[0].Contains(maker);
  };
  const std::vector<CZR_String> members = ZR_ListArchive(archive);
  return !members.empty() && (namesMaker(archive.GetFilename()) || std::ranges::any_of(members, namesMaker));
}

std::optional<Bytes> ZR_ReadArchiveMember(const CZR_Path& path, std::string_view name, std::size_t mostBytes) {
  const std::unique_ptr<void, CloseArchive> archive(unzOpen64(path.GetPath().c_str()));
  unz_file_info64 info{};
  if (!archive || unzLocateFile(archive.get(), std::string(name).c_str(), 1) != UNZ_OK ||
      unzGetCurrentFileInfo64(archive.get(), &info, nullptr, 0, nullptr, 0, nullptr, 0) != UNZ_OK ||
      info.uncompressed_size > mostBytes || unzOpenCurrentFile(archive.get()) != UNZ_OK)
    return {};
  Bytes bytes(info.uncompressed_size);
  const bool isWhole =
      bytes.empty() || unzReadCurrentFile(archive.get(), bytes.data(), unsigned(bytes.size())) == std::ssize(bytes);
  return unzCloseCurrentFile(archive.get()) == UNZ_OK && isWhole ? std::optional(std::move(bytes)) : std::nullopt;
}

bool ZR_ExtractArchive(const CZR_Path& archive, const CZR_Path& folder, const CZR_VyrnProgress* progress) {
  if (folder.FileExists()) return false;
  std::uint64_t bytesLeft = kMostBytes;
  const auto extract = [&](void* file, const CZR_String& name) {
    const CZR_Path place = PlaceIn(folder, name);
    if (place.IsEmpty() || (progress && progress->IsCancelled())) return false;
    const bool isFolder = name.ends_with('/') || name.ends_with('\\');
    return isFolder ? place.CreateFolder() : !place.IsDirectory() && WriteMember(file, place, bytesLeft);
  };
  if (ForEachMember(archive, extract)) return true;
  folder.DeleteFile();
  return false;
}
