#include "library/Errands.h"

#include <spdlog/spdlog.h>

#include "core/threads/MainQueue.h"

// All threads are told to stop before any is waited for, or the others would go on to their next errands.
Errands::~Errands() {
  for (std::jthread& thread : m_threads) thread.request_stop();
}

void Errands::Add(Errand errand) {
  constexpr std::size_t kThreads = 3;  // a huge file does not hold up the others
  {
    const std::lock_guard lock(m_lock);
    m_waiting.push_back(std::move(errand));
  }
  if (m_threads.size() < kThreads) m_threads.emplace_back([this](const std::stop_token& stop) { Serve(stop); });
  m_wake.notify_one();
}

void Errands::Serve(const std::stop_token& stop) {
  while (true) {
    std::unique_lock lock(m_lock);
    if (!m_wake.wait(lock, stop, [this] { return !m_waiting.empty(); }) || stop.stop_requested()) return;
    Errand errand = std::move(m_waiting.back());
    m_waiting.pop_back();
    lock.unlock();
    if (errand.wanted.expired()) continue;
    try {
      errand.work();
    } catch (const std::exception& error) {
      spdlog::error("An errand has failed: {}", error.what());
    }
    ZR_PostToMain([errand = std::move(errand)] {
      if (!errand.wanted.expired()) errand.done();
    });
  }
}
