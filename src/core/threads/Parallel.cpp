#include "core/threads/Parallel.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <exception>
#include <memory>
#include <mutex>
#include <system_error>
#include <thread>
#include <utility>
#include <vector>

#include "core/threads/PatientCall.h"
#include "core/threads/Stopping.h"

namespace {

thread_local const std::function<bool()>* t_isStopped = nullptr;

class Batch {
 public:
  Batch(std::size_t count, const std::function<void(std::size_t)>& work) : m_count(count), m_work(work) {}

  // Works on parts until none is left. A thread that comes too late finds no part, and so never uses the caller's data,
  // which may be gone.
  void Help() {
    const auto before = std::exchange(t_isStopped, m_isStopped);
    for (std::size_t part = m_next++; part < m_count; part = m_next++) {
      try {
        if (!m_hasThrown) ZR_StopIfAsked();
        if (!m_hasThrown) m_work(part);
      } catch (...) {
        if (!m_hasThrown.exchange(true)) m_thrown = std::current_exception();
      }
      if (++m_done == m_count) m_done.notify_all();
    }
    t_isStopped = before;
  }
  bool HasParts() const { return m_next < m_count; }
  void Finish() {
    for (std::size_t done = m_done; done < m_count; done = m_done) m_done.wait(done);
    if (m_thrown) std::rethrow_exception(m_thrown);
  }

 private:
  const std::size_t m_count;
  const std::function<void(std::size_t)>& m_work;                // the caller's, who waits for each part that was begun
  const std::function<bool()>* const m_isStopped = t_isStopped;  // the caller's, too
  std::atomic<std::size_t> m_next = 0, m_done = 0;
  std::atomic<bool> m_hasThrown = false;
  std::exception_ptr m_thrown;
};

// The threads are kept: on a busy machine, starting a new one takes longer than most of this work.
class Helpers {
 public:
  Helpers() {
    try {
      for (unsigned i = 1; i < std::thread::hardware_concurrency(); ++i)
        m_threads.emplace_back([this](const std::stop_token& stop) { Serve(stop); });
    } catch (const std::system_error&) {  // the system gives no more threads: those that there are do the work
    }
  }

  void Call(const std::shared_ptr<Batch>& batch) {
    {
      const std::lock_guard lock(m_lock);
      m_batches.push_back(batch);
    }
    m_wake.notify_all();
  }

 private:
  void Serve(const std::stop_token& stop) {
    std::unique_lock lock(m_lock);
    while (m_wake.wait(lock, stop, [this] { return !m_batches.empty(); })) {
      const std::shared_ptr<Batch> batch = m_batches.front();
      if (!batch->HasParts()) {
        m_batches.pop_front();
        continue;
      }
      lock.unlock();
      batch->Help();
      lock.lock();
    }
  }

  std::mutex m_lock;
  std::condition_variable_any m_wake;
  std::deque<std::shared_ptr<Batch>> m_batches;
  std::vector<std::jthread> m_threads;  // last: they end before what they use
};

}  // namespace

void ZR_RunInParallel(std::size_t count, const std::function<void(std::size_t part)>& work) {
  if (count == 0) return;
  const auto batch = std::make_shared<Batch>(count, work);
  if (count > 1) {
    static Helpers helpers;
    helpers.Call(batch);
  }
  batch->Help();
  batch->Finish();
}

StopScope::StopScope(std::function<bool()> isStopped)
    : m_isStopped(std::move(isStopped)), m_before(std::exchange(t_isStopped, &m_isStopped)) {}

StopScope::~StopScope() { t_isStopped = m_before; }

void ZR_StopIfAsked() {
  if (t_isStopped && (*t_isStopped)()) throw WorkStopped();
}

void ZR_CallPatiently(std::function<void()> call) {
  if (!t_isStopped) return call();
  constexpr std::chrono::milliseconds kSlice{50};
  const PatientCall running(std::move(call));
  while (!running.WaitFor(kSlice)) ZR_StopIfAsked();
}
