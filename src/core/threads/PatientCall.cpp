#include "core/threads/PatientCall.h"

#include <condition_variable>
#include <exception>
#include <mutex>
#include <system_error>
#include <thread>

struct PatientCall::State {
  void Run() {
    std::exception_ptr hasThrown;
    try {
      call();
    } catch (...) {
      hasThrown = std::current_exception();
    }
    call = nullptr;  // what the call owns is destroyed here, and not by the thread that waits
    const std::lock_guard guard(lock);
    thrown = hasThrown;
    isOver = true;
    change.notify_all();
  }

  std::function<void()> call;
  std::mutex lock{};
  std::condition_variable change{};
  std::exception_ptr thrown{};
  bool isOver = false;
};

PatientCall::PatientCall(std::function<void()> call) : m_state(std::make_shared<State>(std::move(call))) {
  try {
    std::thread([state = m_state] { state->Run(); }).detach();
  } catch (const std::system_error&) {  // no more threads are to be had
    m_state->Run();
  }
}

bool PatientCall::WaitFor(std::chrono::milliseconds time) const {
  std::unique_lock lock(m_state->lock);
  if (!m_state->change.wait_for(lock, time, [this] { return m_state->isOver; })) return false;
  if (m_state->thrown) std::rethrow_exception(m_state->thrown);
  return true;
}
