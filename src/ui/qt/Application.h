// The application object, and what the platform gives to portable code.
#pragma once

#include <QApplication>

#include "core/threads/MainQueue.h"

// Serves portable code's calls from the running event loop, nested ones included.
class QtMainQueue : public MainQueue {
 public:
  void Post(std::chrono::milliseconds delay, std::function<void()> call) override;
  void RunUntil(std::function<bool()> done) override;
};

// The one application object; fills in ZR_Platform() while it lives.
class Application : public QApplication {
 public:
  Application(int& argc, char** argv);
  ~Application() override;

 private:
  QtMainQueue m_queue;
};
