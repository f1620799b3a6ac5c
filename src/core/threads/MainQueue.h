// Calls on the main thread, which owns every window and document. Served while a dialog is open, too.
#pragma once

#include <chrono>
#include <functional>

bool ZR_IsMainThread();
void ZR_PostToMain(std::function<void()> call);  // from any thread, in order
void ZR_CallOnMain(std::function<void()> call);  // returns when the call has run; on the main thread, it runs at once
void ZR_AfterOnMain(std::chrono::milliseconds delay, std::function<void()> call);
void ZR_RunMainUntil(std::function<bool()> done);              // main thread only; asks `done` after every call served
void ZR_RunMainHoldingInputUntil(std::function<bool()> done);  // keys and mouse wait until this returns

// What is behind them: the toolkit's event loop, or the plain queue that core/ has for tests.
class MainQueue {
 public:
  virtual ~MainQueue() = default;
  virtual void Post(std::chrono::milliseconds delay, std::function<void()> call) = 0;
  virtual void RunUntil(std::function<bool()> done) = 0;
  virtual void RunHoldingInputUntil(std::function<bool()> done) { RunUntil(std::move(done)); }
};

// Null: the plain one, where nobody serves what comes after the program's end. Once this has returned, the queue before
// gets no more calls, and can be destroyed.
void ZR_SetMainQueue(MainQueue* queue);
