#include "library/BackgroundTasks.h"

#include <spdlog/spdlog.h>

#include "core/threads/MainQueue.h"

// Tells all threads to stop before any is waited for: otherwise the others would begin further tasks meanwhile.
BackgroundTasks::~BackgroundTasks() {
  for (std::jthread& thread : m_threads) thread.request_stop();
}

void BackgroundTasks::Add(Task task) {
  constexpr std::size_t kThreads = 3;  // so that a huge file does not hold up the others
  {
    const std::lock_guard lock(m_lock);
    m_waiting.push_back(std::move(task));
  }
  if (m_threads.size() < kThreads) m_threads.emplace_back([this](const std::stop_token& stop) { Serve(stop); });
  m_wake.notify_one();
}

void BackgroundTasks::Serve(const std::stop_token& stop) {
  while (true) {
    std::unique_lock lock(m_lock);
    if (!m_wake.wait(lock, stop, [this] { return !m_waiting.empty(); }) || stop.stop_requested()) return;
    Task task = std::move(m_waiting.back());
    m_waiting.pop_back();
    lock.unlock();
    if (task.wanted.expired()) continue;
    try {
      task.work();
    } catch (const std::exception& error) {
      spdlog::error("A task has failed: {}", error.what());
    }
    ZR_PostToMain([task = std::move(task)] {
      if (!task.wanted.expired()) task.done();
    });
  }
}
