// Work that nobody waits for, such as thumbnails: on a few threads, the newest first, while the user goes on.
#pragma once

#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

class BackgroundTasks {
 public:
  struct Task {
    std::weak_ptr<const void> wanted;  // once that has gone, neither of the two is called
    std::function<void()> work;        // on another thread; it owns all that it uses
    std::function<void()> done;        // on the main thread, also when the work has thrown
  };

  ~BackgroundTasks();

  void Add(Task task);

 private:
  void Serve(const std::stop_token& stop);

  std::mutex m_lock;
  std::condition_variable_any m_wake;
  std::vector<Task> m_waiting;
  std::vector<std::jthread> m_threads;  // last: they finish the work at hand before what they use goes
};
