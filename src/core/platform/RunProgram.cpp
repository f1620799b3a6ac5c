#include "core/platform/RunProgram.h"

#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <csignal>

namespace {

using Clock = std::chrono::steady_clock;

// Starts a program in a process group of its own. Signals that Zandrel ignores or blocks act there as usual.
std::optional<pid_t> Spawn(const std::vector<CZR_String>& arguments, int output) {
  std::vector<char*> words;
  for (const CZR_String& argument : arguments) words.push_back(const_cast<char*>(argument.c_str()));
  words.push_back(nullptr);

  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_adddup2(&files, output, STDOUT_FILENO);
  posix_spawn_file_actions_adddup2(&files, output, STDERR_FILENO);
  posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
  posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
  posix_spawnattr_t attributes;
  posix_spawnattr_init(&attributes);
  sigset_t all, none;
  sigfillset(&all);
  sigemptyset(&none);
  posix_spawnattr_setsigdefault(&attributes, &all);
  posix_spawnattr_setsigmask(&attributes, &none);
  posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETPGROUP | POSIX_SPAWN_SETSIGDEF | POSIX_SPAWN_SETSIGMASK);

  pid_t child = 0;
  const int error = posix_spawnp(&child, words.front(), &files, &attributes, words.data(), environ);
  posix_spawnattr_destroy(&attributes);
  posix_spawn_file_actions_destroy(&files);
  return error == 0 ? std::optional(child) : std::nullopt;
}

// Waits a moment for more; false: there was none.
bool ReadSome(pollfd& from, int milliseconds, CZR_String& output) {
  constexpr std::size_t kMost = 64 << 20;
  if (poll(&from, 1, milliseconds) <= 0) return false;
  std::array<char, 16384> part;
  const ssize_t count = read(from.fd, part.data(), part.size());
  if (count == 0) from.fd = -1;  // from now on poll only waits
  if (count > 0 && output.size() < kMost) output.append(part.data(), std::size_t(count));
  return count > 0;
}

// The end of the output tells nothing: the child may close it early, or leave it to a process that outlives it.
std::optional<ProgramResult> Await(pid_t child, int output, Clock::time_point deadline) {
  ProgramResult result;
  pollfd from{.fd = output, .events = POLLIN, .revents = 0};
  while (Clock::now() < deadline) {
    int status = 0;
    const pid_t ended = waitpid(child, &status, WNOHANG);
    if (ended < 0 && errno != EINTR) return {};
    if (ended == child) {
      while (Clock::now() < deadline && ReadSome(from, 0, result.output)) continue;
      result.status = WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
      return result;
    }
    // Milliseconds until we ask again whether the child has ended. When it closes its output, poll returns at once;
    // after that nothing wakes it.
    ReadSome(from, from.fd < 0 ? 1 : 20, result.output);
  }
  kill(-child, SIGKILL);
  while (waitpid(child, nullptr, 0) < 0 && errno == EINTR) continue;
  return {};
}

}  // namespace

std::optional<ProgramResult> ZR_RunProgram(const std::vector<CZR_String>& arguments, std::chrono::seconds limit) {
  std::array<int, 2> ends{};
  if (arguments.empty() || pipe2(ends.data(), O_CLOEXEC) != 0) return {};
  const std::optional<pid_t> child = Spawn(arguments, ends[1]);
  close(ends[1]);
  std::optional<ProgramResult> result = child ? Await(*child, ends[0], Clock::now() + limit) : std::nullopt;
  close(ends[0]);
  return result;
}
