#include "core/threads/Job.h"

#include <malloc.h>
#include <spdlog/spdlog.h>

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <exception>
#include <memory>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "core/Expects.h"
#include "core/platform/Platform.h"
#include "core/threads/MainQueue.h"
#include "core/threads/UnseenJobWindow.h"

namespace {

std::atomic<int> g_running = 0;
std::vector<std::function<void()>> g_waiting;  // main thread only

// While one lives, a job runs. With the last of them, those are called who wait for the end of all jobs.
struct Running {
  Running() { ++g_running; }
  ~Running() {
    if (--g_running > 0) return;
    for (const std::function<void()>& call : std::exchange(g_waiting, {})) call();
  }
};

// Returns memory that long work has freed to the system. That takes up to 0.3 s, while the user waits anyway.
class MemoryReturn {
 public:
  ~MemoryReturn() {
    if (std::chrono::steady_clock::now() - m_begin > std::chrono::seconds(1)) malloc_trim(0);
  }

 private:
  const std::chrono::steady_clock::time_point m_begin = std::chrono::steady_clock::now();
};

}  // namespace

bool ZR_IsJobRunning() { return g_running > 0; }

void ZR_CallAfterJobs(std::function<void()> call) {
  ZR_EXPECTS(ZR_IsMainThread());
  if (!ZR_IsJobRunning()) return call();
  g_waiting.push_back(std::move(call));
}

JobEnd ZR_RunJob(std::string_view title, std::function<bool(CZR_VyrnProgress&)> job,
                 std::chrono::milliseconds patience) {
  const auto& make = ZR_Platform().jobWindow;
  const std::unique_ptr<JobWindow> window =
      make ? make(title) : std::make_unique<UnseenJobWindow>(UnseenJobWindow::Input::Served);
  return ZR_RunJob(*window, std::move(job), patience);
}

JobEnd ZR_RunJob(JobWindow& window, std::function<bool(CZR_VyrnProgress&)> job, std::chrono::milliseconds patience) {
  ZR_EXPECTS(ZR_IsMainThread());
  bool succeeded = false, isOver = false, isShown = false;
  std::mutex lock;  // for isOver and isShown: a job that is over in time gets no window, and any other must End its own
  std::condition_variable over;
  const Running running;
  std::jthread worker([&] {
    try {
      const MemoryReturn afterwards;
      succeeded = job(window);
    } catch (const std::exception& error) {
      spdlog::error("A job has failed: {}", error.what());
    } catch (...) {
      spdlog::error("A job has failed with an unknown exception");
    }
    const std::lock_guard locked(lock);
    isOver = true;
    if (isShown) ZR_PostToMain([&window] { window.End(); });
    over.notify_one();
  });
  {
    std::unique_lock locked(lock);
    isShown = !over.wait_for(locked, patience, [&isOver] { return isOver; });
  }
  if (isShown) window.RunModal();
  worker.join();
  if (window.HasToldOfCancel()) return JobEnd::Cancelled;
  return succeeded ? JobEnd::Done : JobEnd::Failed;
}
