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

// The folder keeps the new name only once it is flushed itself.
void FlushFolder(const fs::path& file) {
  const fs::path folder = file.has_parent_path() ? file.parent_path() : fs::path(".");
  const int descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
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

  m_written = ZR_MakeNameBeside(m_target);
  const mode_t mode = exists || privateFile ? 0600 : 0666;
  const int descriptor = open(m_written.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, mode);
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
  if (m_file) std::fwrite(bytes.data(), 1, bytes.size(), m_file);  // ferror() remembers a failure
}

bool AtomicFile::Commit(bool flush) {
  if (!m_file) return false;
  const bool flushed = std::fflush(m_file) == 0 && !std::ferror(m_file) && (!flush || fsync(fileno(m_file)) == 0);
  const bool closed = std::fclose(m_file) == 0;
  m_file = nullptr;
  if (!flushed || !closed || std::rename(m_written.c_str(), m_target.c_str()) != 0) {
    unlink(m_written.c_str());
    return false;
  }
  if (flush) FlushFolder(m_target);
  return true;
}
