// Packing: minizip writes into a file that appears whole or not at all.
#include <sys/stat.h>
#include <zip.h>

#include <cerrno>
#include <ctime>
#include <fstream>

#include "core/files/AtomicFile.h"
#include "core/files/ZipArchive.h"

namespace {

constexpr int kLevel = 8, kMemoryLevel = 8;
// The field "version made by": version 2.3 of the format (0x17), on NTFS (0x0B, as Info-ZIP numbers file systems).
constexpr uLong kMadeBy = 0x0B17;
constexpr uLong kReadOnly = 0x01;                // a file's attribute on DOS
constexpr std::int64_t kMostBytes = 0xFFFFFFFE;  // what the format's fields hold
constexpr std::size_t kMostMembers = 0xFFFF;

zlib_filefunc64_def WritingTo(std::FILE* stream) {
  zlib_filefunc64_def functions{};
  fill_fopen64_filefunc(&functions);
  functions.opaque = stream;
  functions.zopen64_file = [](void* opened, const void*, int) { return opened; };
  functions.zclose_file = [](void*, void*) { return 0; };
  return functions;
}

bool IsPackedAlready(const CZR_Path& file) {
  const CZR_String ending = file.GetExtension();
  return std::ranges::any_of(std::array{"Z", "zip", "zoo", "arc", "lzh", "arj", "gz", "tgz"},
                             [&](const char* packed) { return ZR_IsEqualNoCase(ending, packed); });
}

zip_fileinfo Describe(const struct stat& status) {
  std::tm time{};
  gmtime_r(&status.st_mtime, &time);
  zip_fileinfo info{};
  info.dosDate = uLong((time.tm_year - 80) & 127) << 25 | uLong(time.tm_mon + 1) << 21 | uLong(time.tm_mday) << 16 |
                 uLong(time.tm_hour) << 11 | uLong(time.tm_min) << 5 | uLong(time.tm_sec / 2);
  info.external_fa = uLong(status.st_mode) << 16 | (status.st_mode & S_IWUSR ? 0 : kReadOnly);
  return info;
}

// The extra field of Unix times. Its 7 tells that a member's own header has all three; the archive's directory has only
// the first.
std::string TimesField(std::initializer_list<std::time_t> times) {
  std::string field{'U', 'T', char(1 + 4 * times.size()), 0, 7};
  for (const std::time_t time : times) {
    for (int shift = 0; shift < 32; shift += 8) field += char(time >> shift);
  }
  return field;
}

bool OpenMember(zipFile zip, const CZR_Path& file, const struct stat& status) {
  CZR_String name = file.GetFilename();
  name.ReplaceAll("\\", "/");
  if (name.starts_with('/') || ("/" + name + "/").find("/../") != name.npos) return false;  // it would leave the folder
  const zip_fileinfo info = Describe(status);
  const std::string local = TimesField({status.st_mtime, status.st_atime, status.st_ctime});
  const std::string central = TimesField({status.st_mtime});
  const bool isStored = IsPackedAlready(file);
  return zipOpenNewFileInZip4(zip, name.c_str(), &info, local.data(), uInt(local.size()), central.data(),
                              uInt(central.size()), nullptr, isStored ? 0 : Z_DEFLATED, isStored ? 0 : kLevel, 0,
                              -MAX_WBITS, kMemoryLevel, Z_DEFAULT_STRATEGY, nullptr, 0, kMadeBy, 0) == ZIP_OK;
}

bool AddMember(zipFile zip, const CZR_Path& file, const CZR_VyrnProgress* progress) {
  struct stat status {};
  if (stat(file.GetPath().c_str(), &status) != 0 || !S_ISREG(status.st_mode) || status.st_size > kMostBytes)
    return false;
  std::ifstream source(file.GetPath(), std::ios::binary);
  if (!source || !OpenMember(zip, file, status)) return false;
  std::array<char, 65536> part;
  while (source.read(part.data(), part.size()).gcount() > 0) {
    if (progress && progress->IsCancelled()) return false;
    if (zipWriteInFileInZip(zip, part.data(), unsigned(source.gcount())) != ZIP_OK) return false;
  }
  return !source.bad() && zipCloseFileInZip(zip) == ZIP_OK;
}

}  // namespace

WriteResult ZR_ZipFiles(const CZR_PathList& files, const CZR_Path& archive, const CZR_VyrnProgress* progress) {
  AtomicFile target(archive);
  if (!target.IsOpen()) return target.Commit();
  if (files.size() > kMostMembers) return {EFBIG};
  zlib_filefunc64_def functions = WritingTo(target.GetStream());
  const zipFile zip = zipOpen2_64("", APPEND_STATUS_CREATE, nullptr, &functions);
  if (!zip) return WriteResult::kNotMade;
  errno = 0;
  const bool isWhole = std::ranges::all_of(files, [&](const CZR_Path& file) {
    return AddMember(zip, file, progress) && ftello(target.GetStream()) <= kMostBytes;
  });
  const int reason = progress && progress->IsCancelled() ? ECANCELED : errno;
  if (zipClose(zip, nullptr) == ZIP_OK && isWhole) return target.Commit();
  return {reason ? reason : EIO};
}
