// What a path does in the file system.
#include <sys/stat.h>

#include <filesystem>

#include "core/files/AtomicFile.h"
#include "core/files/Path.h"
#include "core/threads/PatientCall.h"

namespace fs = std::filesystem;

namespace {
// "link/" would be the folder that the link points to: deleting must not reach it.
fs::path Itself(const CZR_Path& path) {
  std::string text = path.GetPath();
  while (text.size() > 1 && text.ends_with('/')) text.pop_back();
  return text;
}

// A link that points to nothing counts as there too, unlike in FileExists, so it is not
// overwritten unasked.
bool IsThere(const fs::path& path) {
  std::error_code error;
  return fs::exists(fs::symlink_status(path, error));
}

// A link to a folder gives false: rename can replace a link at once, as it does a file.
bool IsRealFolder(const fs::path& path) {
  std::error_code error;
  return fs::is_directory(fs::symlink_status(path, error));
}

bool Delete(const fs::path& path) {
  std::error_code error;
  if (path == "/") return false;
  fs::remove_all(path, error);  // does not follow links
  return !error;
}

// Whether one path lies inside the other, or both are the same.
bool Overlap(const fs::path& a, const fs::path& b) {
  // Compares whole components with the links resolved: /a/b and /a/b/c overlap, /a/b and /a/bc do
  // not. A path that cannot be resolved comes back empty and counts as overlapping, so the callers
  // refuse.
  std::error_code error;
  const fs::path first = fs::weakly_canonical(a, error), second = fs::weakly_canonical(b, error);
  const auto [inFirst, inSecond] = std::mismatch(first.begin(), first.end(), second.begin(), second.end());
  return inFirst == first.end() || inSecond == second.end();
}

// Gives `item`, in the same file system, its final name; what had it before goes only when that has worked.
std::error_code PutInPlace(const fs::path& item, const fs::path& destination) {
  std::error_code error;
  // The system puts a file in the place of a file at once. Where a folder goes or comes, the old item must first go
  // aside.
  const bool mustGoAside = IsRealFolder(destination) || (IsRealFolder(item) && IsThere(destination));
  if (!mustGoAside) {
    fs::rename(item, destination, error);
    return error;
  }
  const fs::path old = ZR_MakeNameBeside(destination.native());
  fs::rename(destination, old, error);
  if (error) return error;
  fs::rename(item, destination, error);
  // The outcome of the way back is kept apart, so that the first error survives: Move looks in it
  // for cross_device_link.
  std::error_code ignored;
  if (error)
    fs::rename(old, destination, ignored);  // back to its place
  else
    Delete(old);
  return error;
}

bool CopyInPlace(const fs::path& item, const fs::path& destination) {
  // The copy is made beside the destination, where a rename can put it in place. Until then the
  // destination is untouched, and half a copy is deleted.
  const fs::path copy = ZR_MakeNameBeside(destination.native());
  std::error_code error;
  fs::copy(item, copy, fs::copy_options::recursive | fs::copy_options::copy_symlinks, error);
  if (!error && !PutInPlace(copy, destination)) return true;
  Delete(copy);
  return false;
}

bool Move(const fs::path& from, const fs::path& to) {
  const std::error_code error = PutInPlace(from, to);
  // A rename cannot cross file systems. Only then is the item copied, and it is deleted only once
  // the copy has its final name.
  if (error != std::errc::cross_device_link) return !error;
  return CopyInPlace(from, to) && Delete(from);
}

// Where moving and copying end; nothing when that must not be.
std::optional<CZR_Path> FindDestination(const CZR_Path& item, const CZR_Path& target, bool overwrite) {
  if (!IsThere(Itself(item)) || target.IsEmpty()) return std::nullopt;
  CZR_Path destination = target;
  if (target.IsDirectory()) destination.SetInFolder(item.GetFilename(), target);
  if (!overwrite && IsThere(Itself(destination))) return std::nullopt;
  return destination;
}

bool IsSame(const CZR_Path& a, const CZR_Path& b) {
  std::error_code error;
  // The text is compared first because equivalent fails for a link to nothing. It also holds for a
  // link and its target, or for two hard links to one file.
  return Itself(a) == Itself(b) || fs::equivalent(Itself(a), Itself(b), error);
}

std::optional<Bytes> ReadAll(const char* path) {
  const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path, "rb"), std::fclose);
  struct stat info {};
  if (!file || fstat(fileno(file.get()), &info) != 0 || S_ISDIR(info.st_mode)) return std::nullopt;
  // With room for one byte more the end is found at once. A file that grows, or tells no size, takes more turns.
  Bytes bytes(static_cast<std::size_t>(info.st_size) + 1);
  std::size_t length = 0;
  while (const std::size_t got = std::fread(bytes.data() + length, 1, bytes.size() - length, file.get())) {
    length += got;
    // The buffer must not stay full: fread would be asked for 0 bytes, and its 0 would look like
    // the end. A file that tells size 0 but holds 5 bytes goes through buffers of 1, 2, 4 and 8.
    if (length == bytes.size()) bytes.resize(length * 2);
  }
  if (std::ferror(file.get())) return std::nullopt;
  bytes.resize(length);
  return bytes;
}
}  // namespace

bool CZR_Path::FileExists() const {
  std::error_code error;
  return fs::exists(m_text.c_str(), error);
}

bool CZR_Path::IsDirectory() const {
  std::error_code error;
  return fs::is_directory(m_text.c_str(), error);
}

bool CZR_Path::CreateFolder() const {
  std::error_code error;
  return FileExists() || fs::create_directory(Itself(*this), error);
}

bool CZR_Path::DeleteFile() const { return !IsThere(Itself(*this)) || Delete(Itself(*this)); }

bool CZR_Path::DeleteFolder(bool force) const {
  std::error_code error;
  if (!IsDirectory()) return false;
  // is_empty follows a link, but Delete takes only the link itself. If the content cannot be read,
  // is_empty gives false and the folder stays.
  return (force || fs::is_empty(m_text.c_str(), error)) && Delete(Itself(*this));
}

bool CZR_Path::EmptyFolder(bool recursive) const {
  if (!IsDirectory()) return false;
  // The list is complete before the first deletion, so no iterator runs over a folder that
  // changes. Without recursive, links to folders stay as well, because IsDirectory follows them.
  for (const CZR_Path& child : GetChildPaths()) {
    if (recursive || !child.IsDirectory()) Delete(Itself(child));
  }
  return true;
}

CZR_PathList CZR_Path::GetChildPaths() const {
  CZR_PathList children;
  std::error_code error;
  // A folder that cannot be opened gives an empty list; an error on the way ends the list with
  // what was found so far.
  for (fs::directory_iterator entry(m_text.c_str(), error), end; !error && entry != end; entry.increment(error)) {
    children.emplace_back().SetInFolder(entry->path().filename().native(), *this);
  }
  return children;
}

bool CZR_Path::RenameFile(std::string_view name) {
  if (name.empty() || name == "." || name == ".." || name.find('/') != name.npos) return false;
  CZR_Path renamed;
  renamed.SetInFolder(name, GetFolder());
  if (renamed == *this) return FileExists();
  if (IsThere(Itself(renamed)) || PutInPlace(Itself(*this), Itself(renamed))) return false;
  *this = renamed;
  return true;
}

bool CZR_Path::MoveFileTo(const CZR_Path& target, bool overwrite) {
  const std::optional<CZR_Path> destination = FindDestination(*this, target, overwrite);
  if (!destination) return false;
  const fs::path from = Itself(*this), to = Itself(*destination);
  if (!IsSame(*this, *destination)) {
    // A folder cannot go into itself, nor can an item replace a folder that holds it: moving
    // /a/b/b into /a would put it over /a/b, where it lies.
    if ((IsRealFolder(from) || IsRealFolder(to)) && Overlap(from, to)) return false;
    if (!Move(from, to)) return false;
  }
  *this = *destination;
  return true;
}

std::optional<CZR_Path> CZR_Path::CopyFileTo(const CZR_Path& target, bool overwrite) const {
  const std::optional<CZR_Path> destination = FindDestination(*this, target, overwrite);
  if (!destination || IsSame(*this, *destination)) return destination;
  std::error_code error;
  // canonical follows the link, so what it points to is copied; links deeper in a folder stay
  // links.
  const fs::path from = fs::canonical(m_text.c_str(), error), to = Itself(*destination);
  if (error || ((IsRealFolder(from) || IsRealFolder(to)) && Overlap(from, to))) return std::nullopt;
  return CopyInPlace(from, to) ? destination : std::nullopt;
}

std::optional<Bytes> CZR_Path::ReadWholeFile() const {
  // The read may outlast this call when the job is cancelled, so it shares ownership of the result
  // and has its own copy of the path.
  const auto bytes = std::make_shared<std::optional<Bytes>>();
  ZR_CallPatiently([bytes, path = m_text] { *bytes = ReadAll(path.c_str()); });
  return std::move(*bytes);
}

bool CZR_Path::WriteWholeFile(std::string_view bytes, bool overwrite) const {
  return (overwrite || !IsThere(Itself(*this))) && ZR_WriteFile(*this, bytes);
}
