#include "core/files/AtomicFile.h"

#include <fcntl.h>
#include <fmt/printf.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <filesystem>
#include <utility>

#include "core/threads/PatientCall.h"

namespace fs = std::filesystem;

namespace {
constexpr int kMostLinks = 40;  // as many as the system follows

// Where the chain of links ends, also when nothing is there yet.
fs::path FollowLinks(fs::path path) {
  std::error_code error;
  for (int i = 0; i < kMostLinks && fs::is_symlink(path, error); ++i) {
    path = path.parent_path() / fs::read_symlink(path, error);
  }
  return path;
}

fs::path FolderOf(const fs::path& file) { return file.has_parent_path() ? file.parent_path() : fs::path("."); }

// Gives a descriptor below 0 where the file system has no files without a name, or could not name them later.
int OpenNameless(const fs::path& target, mode_t mode) {
  if (access("/proc/self/fd", X_OK) != 0) return -1;
  return open(FolderOf(target).c_str(), O_TMPFILE | O_WRONLY | O_CLOEXEC, mode);
}

bool GiveName(int descriptor, const std::string& name) {
  const std::string link = fmt::sprintf("/proc/self/fd/%d", descriptor);
  return linkat(AT_FDCWD, link.c_str(), AT_FDCWD, name.c_str(), AT_SYMLINK_FOLLOW) == 0;
}

// Deletes the files that killed programs have left. Other machines may be writing into the same folder, so only old
// files go.
void DeleteLeftovers(const fs::path& target) {
  std::error_code error;
  const auto longAgo = fs::file_time_type::clock::now() - std::chrono::hours(24);
  for (const CZR_Path& file : CZR_Path(FolderOf(target).native()).GetChildPaths()) {
    const CZR_String name = file.GetFilename();
    const char* const path = file.GetPath().c_str();
    if (name.starts_with(".zandrel-") && name.ends_with(".tmp") && fs::last_write_time(path, error) < longAgo && !error)
      unlink(path);
  }
}

// The folder keeps the new name only once it is flushed itself.
void FlushFolder(const fs::path& file) {
  const int descriptor = open(FolderOf(file).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (descriptor < 0) return;
  fsync(descriptor);
  close(descriptor);
}
}  // namespace

std::string ZR_MakeNameBeside(std::string_view path) {
  static std::atomic<unsigned> count = 0;
  std::error_code error;
  fs::path name;
  do {  // one can be left over from a program that ended early under the same number
    name = fs::path(path).parent_path() / fmt::sprintf(".zandrel-%d-%u.tmp", getpid(), count++);
  } while (fs::exists(fs::symlink_status(name, error)));
  return name;
}

// What the calls to the disk use. The last call may end long after the AtomicFile has gone.
struct AtomicFile::Disk {
  explicit Disk(const CZR_Path& path) : target(path.GetPath()) {}
  Disk(const Disk&) = delete;
  Disk& operator=(const Disk&) = delete;
  ~Disk() { Discard(); }

  void Open(bool isPrivate);
  void Write(std::string_view bytes);
  void Commit(bool flush);

  std::string target;
  std::string written{};      // empty: it has no name yet, and goes with the program, however that ends
  std::FILE* file = nullptr;  // null: it could not be made, or all is over
  std::uintmax_t size = 0;    // bytes that were to be written, whether there was room or not
  WriteResult result{};
  std::atomic<bool> isGivenUp = false;

 private:
  int Refuse(int error);
  int OpenBeside(bool isPrivate);
  void EnsureName();
  void Close();
  void Fail();
  void Discard();
};

int AtomicFile::Disk::Refuse(int error) {
  result = {error};
  return -1;
}

// Gives the descriptor of a new file beside the target. Below 0: there is none, and `result` says why.
int AtomicFile::Disk::OpenBeside(bool isPrivate) {
  target = FollowLinks(target);
  struct stat old {};
  const bool exists = stat(target.c_str(), &old) == 0;
  if (exists && !S_ISREG(old.st_mode))  // a folder or a device is nothing to rename over
    return Refuse(S_ISDIR(old.st_mode) ? EISDIR : EINVAL);
  // A new file could take its place all the same, but whoever has protected the file means its content.
  if (exists && access(target.c_str(), W_OK) != 0) return Refuse(errno);

  const mode_t mode = exists || isPrivate ? 0600 : 0666;  // an existing file's own permissions follow below
  int descriptor = OpenNameless(target, mode);
  if (descriptor < 0) {
    // The file gets a name, under which it would stay if the program were killed. Older ones that have stayed go now.
    DeleteLeftovers(target);
    written = ZR_MakeNameBeside(target);
    descriptor = open(written.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, mode);
  }
  if (descriptor < 0) {
    const int error = errno;
    written.clear();
    // A folder such as /proc takes no files.
    const bool takesNoFiles = error == ENOENT && CZR_Path(FolderOf(target).native()).IsDirectory();
    return Refuse(takesNoFiles ? EPERM : error);
  }
  if (exists) {
    // Only root may give a file away; another group's rights are not handed to ours.
    const bool sameGroup = fchown(descriptor, old.st_uid, old.st_gid) == 0 || fchown(descriptor, -1, old.st_gid) == 0;
    fchmod(descriptor, old.st_mode & (sameGroup ? 0777 : 0707));
  }
  return descriptor;
}

void AtomicFile::Disk::Open(bool isPrivate) {
  const int descriptor = OpenBeside(isPrivate);
  if (descriptor >= 0) file = fdopen(descriptor, "wb");
}

// Notes why it has failed. Later failures follow from the first one.
void AtomicFile::Disk::Fail() {
  if (result) result = {errno ? errno : EIO};
}

void AtomicFile::Disk::Write(std::string_view bytes) {
  size += bytes.size();
  if (file && result && !bytes.empty() && std::fwrite(bytes.data(), 1, bytes.size(), file) < bytes.size()) Fail();
}

void AtomicFile::Disk::Discard() {
  if (file) std::fclose(std::exchange(file, nullptr));
  if (!written.empty()) unlink(std::exchange(written, {}).c_str());
}

// A file without a name gets one, from which it can be renamed.
void AtomicFile::Disk::EnsureName() {
  if (!written.empty()) return;
  const std::string name = ZR_MakeNameBeside(target);
  if (GiveName(fileno(file), name)) {
    written = name;
  } else {
    Fail();
  }
}

void AtomicFile::Disk::Close() {
  if (std::fclose(std::exchange(file, nullptr)) != 0) Fail();
}

void AtomicFile::Disk::Commit(bool flush) {
  if (!file) return;
  if (std::fflush(file) != 0 || std::ferror(file) || (flush && fsync(fileno(file)) != 0)) Fail();
  if (result) EnsureName();
  if (result) Close();
  // The disk has answered so late that the AtomicFile has gone: what was saved since must not be replaced.
  if (result && isGivenUp) result = WriteResult::kCancelled;
  if (result && std::rename(written.c_str(), target.c_str()) != 0) Fail();
  if (result) {
    written.clear();
    if (flush) FlushFolder(target);
    return;
  }
  Discard();
  std::error_code error;
  result.size = size;
  result.free = fs::space(FolderOf(target), error).available;
}

AtomicFile::AtomicFile(const CZR_Path& target, bool privateFile) : m_disk(std::make_shared<Disk>(target)) {
  ZR_CallPatiently([disk = m_disk, privateFile] { disk->Open(privateFile); });
}

// Closing can take as long as writing.
AtomicFile::~AtomicFile() {
  constexpr std::chrono::seconds kLongEnough{1};
  m_disk->isGivenUp = true;
  if (m_disk.use_count() == 1 && m_disk->file)
    PatientCall([disk = std::move(m_disk)]() mutable { disk.reset(); }).WaitFor(kLongEnough);
}

bool AtomicFile::IsOpen() const { return m_disk->file; }
std::FILE* AtomicFile::GetStream() const { return m_disk->file; }

void AtomicFile::Write(std::string_view bytes) {
  constexpr std::size_t kPiece = 1 << 20;
  for (; !bytes.empty(); bytes.remove_prefix(std::min(bytes.size(), kPiece))) {
    m_text += bytes.substr(0, kPiece);
    if (m_text.size() >= kPiece) Flush();
  }
}

void AtomicFile::Flush() {
  const auto text = std::make_shared<std::string>(std::move(m_text));
  ZR_CallPatiently([disk = m_disk, text] { disk->Write(*text); });
  m_text = std::move(*text);  // the text's memory serves again
  m_text.clear();
}

WriteResult AtomicFile::Commit(bool flush) {
  ZR_CallPatiently([disk = m_disk, text = std::exchange(m_text, {}), flush] {
    disk->Write(text);
    disk->Commit(flush);
  });
  return m_disk->result;
}

WriteResult ZR_WriteFile(const CZR_Path& target, std::string_view bytes) {
  AtomicFile file(target);
  file.Write(bytes);
  return file.Commit();
}
