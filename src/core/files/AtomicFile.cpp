#include "core/files/AtomicFile.h"

#include <fcntl.h>
#include <fmt/printf.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>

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

// Below 0: the file system has no files without a name, or they could not be given one.
int OpenNameless(const fs::path& target, mode_t mode) {
  if (access("/proc/self/fd", X_OK) != 0) return -1;
  return open(FolderOf(target).c_str(), O_TMPFILE | O_WRONLY | O_CLOEXEC, mode);
}

bool GiveName(int descriptor, const std::string& name) {
  const std::string link = fmt::sprintf("/proc/self/fd/%d", descriptor);
  return linkat(AT_FDCWD, link.c_str(), AT_FDCWD, name.c_str(), AT_SYMLINK_FOLLOW) == 0;
}

// What killed programs have left. The folder may be shared with other machines, so only age tells.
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

AtomicFile::AtomicFile(const CZR_Path& target, bool privateFile) : m_target(FollowLinks(target.GetPath().c_str())) {
  struct stat old {};
  const bool exists = stat(m_target.c_str(), &old) == 0;
  if (exists && !S_ISREG(old.st_mode)) return;  // a folder or a device is nothing to rename over
  if (exists && access(m_target.c_str(), W_OK) != 0) return;

  const mode_t mode = exists || privateFile ? 0600 : 0666;
  int descriptor = OpenNameless(m_target, mode);
  if (descriptor < 0) {
    DeleteLeftovers(m_target);
    m_written = ZR_MakeNameBeside(m_target);
    descriptor = open(m_written.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, mode);
  }
  if (descriptor < 0) return;
  if (exists) {
    // Only root may give a file away; another group's rights are not handed to ours.
    const bool sameGroup = fchown(descriptor, old.st_uid, old.st_gid) == 0 || fchown(descriptor, -1, old.st_gid) == 0;
    fchmod(descriptor, old.st_mode & (sameGroup ? 0777 : 0707));
  }
  m_file = fdopen(descriptor, "wb");
}

AtomicFile::~AtomicFile() {
  if (!m_file) return;
  std::fclose(m_file);
  unlink(m_written.c_str());
}

void AtomicFile::Write(std::string_view bytes) {
  if (m_file && !bytes.empty()) std::fwrite(bytes.data(), 1, bytes.size(), m_file);  // ferror() remembers a failure
}

bool AtomicFile::Commit(bool flush) {
  if (!m_file) return false;
  const bool flushed = std::fflush(m_file) == 0 && !std::ferror(m_file) && (!flush || fsync(fileno(m_file)) == 0);
  if (flushed && m_written.empty()) {
    const std::string name = ZR_MakeNameBeside(m_target);
    if (GiveName(fileno(m_file), name)) m_written = name;
  }
  const bool closed = std::fclose(m_file) == 0;
  m_file = nullptr;
  if (!flushed || !closed || std::rename(m_written.c_str(), m_target.c_str()) != 0) {
    unlink(m_written.c_str());
    return false;
  }
  if (flush) FlushFolder(m_target);
  return true;
}
