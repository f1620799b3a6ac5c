/*
 * Takes an exclusive lock on a neighbour file, because a rename over the file itself would leave
 * waiters on the old one.
 */
#include "core/files/FileLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

FileLock::FileLock(const CZR_Path& file)
    : m_descriptor(open((file.GetPath() + ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
  if (m_descriptor >= 0) flock(m_descriptor, LOCK_EX);
}

FileLock::~FileLock() {
  if (m_descriptor >= 0) close(m_descriptor);
}
