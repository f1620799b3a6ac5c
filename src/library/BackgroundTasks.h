// Work that nobody waits for, such as making thumbnails: it runs on a few threads, the newest task
// first, while the user goes on.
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
    std::weak_ptr<const void> wanted;  // once that has gone, neither `work` nor `done` is called
    std::function<void()> work;        // runs on another thread, and owns all that it uses
    std::function<void()> done;        // runs on the main thread, also when `work` has thrown
  };

  ~BackgroundTasks();

  void Add(Task task);

 private:
  void Serve(const std::stop_token& stop);

  std::mutex m_lock;
  std::condition_variable_any m_wake;
  std::vector<Task> m_waiting;
  std::vector<std::jthread> m_threads;  // last, so that they end their tasks before what these use is destroyed
};
