#include "core/threads/Parallel.h"

#include <algorithm>
#include <atomic>
#include <exception>
#include <system_error>
#include <thread>
#include <vector>

void ZR_RunInParallel(std::size_t count, const std::function<void(std::size_t part)>& work) {
  std::atomic<std::size_t> next = 0;
  std::atomic_flag hasThrown;
  std::exception_ptr thrown;
  const auto run = [&] {
    try {
      for (std::size_t part = next++; part < count; part = next++) work(part);
    } catch (...) {
      next = count;
      if (!hasThrown.test_and_set()) thrown = std::current_exception();
    }
  };
  {
    const std::size_t helpers = std::min<std::size_t>(count, std::thread::hardware_concurrency());
    std::vector<std::jthread> threads;
    try {
      while (threads.size() + 1 < helpers) threads.emplace_back(run);
    } catch (const std::system_error&) {  // no more threads to be had: those there are do it
    }
    run();
  }
  if (thrown) std::rethrow_exception(thrown);
}
