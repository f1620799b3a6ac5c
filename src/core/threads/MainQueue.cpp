#include "core/threads/MainQueue.h"

#include <condition_variable>
#include <future>
#include <map>
#include <mutex>
#include <thread>

#include "core/Expects.h"

namespace {

const std::thread::id g_mainThread = std::this_thread::get_id();  // static objects are made on the main thread

// Serves calls while somebody waits in RunUntil: enough for tests and tools without windows.
class PlainQueue : public MainQueue {
  using Clock = std::chrono::steady_clock;

 public:
  void Post(std::chrono::milliseconds delay, std::function<void()> call) override {
    {
      const std::lock_guard lock(m_mutex);
      m_calls.emplace(Clock::now() + delay, std::move(call));
    }
    m_wake.notify_one();
  }

  void RunUntil(std::function<bool()> done) override {
    while (!done()) {
      if (std::function<void()> call = Next()) call();
    }
  }

 private:
  // Gives nothing when no call was due for a moment, as what `done` asks may also change without one.
  std::function<void()> Next() {
    std::unique_lock lock(m_mutex);
    const Clock::time_point due = m_calls.empty() ? Clock::time_point::max() : m_calls.begin()->first;
    if (due > Clock::now()) {
      m_wake.wait_until(lock, std::min(due, Clock::now() + std::chrono::milliseconds(10)));
      return {};
    }
    std::function<void()> call = std::move(m_calls.begin()->second);
    m_calls.erase(m_calls.begin());
    return call;
  }

  std::mutex m_mutex;
  std::condition_variable m_wake;
  std::multimap<Clock::time_point, std::function<void()>> m_calls;  // equal times keep their order
};

std::mutex g_posting;          // is held by whoever posts, and by who changes the queue
MainQueue* g_queue = nullptr;  // null: the plain one

// The plain queue is never destroyed: a thread that was left alone at the end of the program may still post.
MainQueue& Queue() {
  static MainQueue& plain = *new PlainQueue;
  return g_queue ? *g_queue : plain;
}

void Post(std::chrono::milliseconds delay, std::function<void()> call) {
  const std::lock_guard lock(g_posting);
  Queue().Post(delay, std::move(call));
}

}  // namespace

bool ZR_IsMainThread() { return std::this_thread::get_id() == g_mainThread; }

void ZR_SetMainQueue(MainQueue* queue) {
  const std::lock_guard lock(g_posting);
  g_queue = queue;
}

void ZR_PostToMain(std::function<void()> call) { Post({}, std::move(call)); }

void ZR_AfterOnMain(std::chrono::milliseconds delay, std::function<void()> call) { Post(delay, std::move(call)); }

void ZR_RunMainUntil(std::function<bool()> done) {
  ZR_EXPECTS(ZR_IsMainThread());
  Queue().RunUntil(std::move(done));
}

void ZR_RunMainHoldingInputUntil(std::function<bool()> done) {
  ZR_EXPECTS(ZR_IsMainThread());
  Queue().RunHoldingInputUntil(std::move(done));
}

void ZR_CallOnMain(std::function<void()> call) {
  if (ZR_IsMainThread()) return call();
  std::packaged_task<void()> task(std::move(call));
  std::future<void> result = task.get_future();
  Post({}, [&task] { task(); });
  result.get();  // what the call throws is thrown here
}
