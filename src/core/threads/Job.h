// The one way to do long work: a job on a worker thread behind a modal window.
#pragma once

#include <chrono>
#include <functional>
#include <string_view>

// The job's side of the window: any thread, never waits.
class CZR_VyrnProgress {
 public:
  virtual ~CZR_VyrnProgress() = default;
  virtual void SetStatus(std::string_view text) = 0;
  virtual void SetProgress(long value, long of) = 0;
  virtual bool IsCancelled() const = 0;
  virtual void SetCanCancel(bool) {}  // until it says so, Cancel is offered once the job has asked IsCancelled

  // For cutters' jobs. Without a window nothing pauses, and Rewind and Done count as pressed at once.
  virtual void SetCanPause(bool) {}
  virtual void DisablePause() {}  // for all of this job
  virtual bool IsPaused() const { return false; }
  virtual void SetCanRewind(bool) {}  // offers Rewind in place of Cancel and Pause
  virtual bool IsRewindRequested() const { return true; }
  virtual void SetCanKeepConnectionAlive(bool) {}  // offers Done in their place; the line stays open until then
  virtual bool IsDoneRequested() const { return true; }
};

// The user's side. Cancel only asks the worker to stop: the window stays until End.
class JobWindow : public CZR_VyrnProgress {
 public:
  virtual void RunModal() = 0;               // back after End, also when End came first
  virtual void End() = 0;                    // main thread
  virtual bool HasToldOfCancel() const = 0;  // the job has asked IsCancelled, and the answer was yes
};

// Cancelled: the job has heard of it from IsCancelled. A job that never asked is Done or, if it
// returned false, has Failed.
enum class JobEnd { Done, Cancelled, Failed };

// Returns when the job's thread has ended. A job that throws has failed, and the log says why. One that is over within
// the patience has no window, and nothing else has happened meanwhile.
JobEnd ZR_RunJob(std::string_view title, std::function<bool(CZR_VyrnProgress&)> job,
                 std::chrono::milliseconds patience = {});
JobEnd ZR_RunJob(JobWindow& window, std::function<bool(CZR_VyrnProgress&)> job,  // behind a window of its own
                 std::chrono::milliseconds patience = {});
bool ZR_IsJobRunning();  // while true, nothing that the job reads may be touched, and no cached values filled in
void ZR_CallAfterJobs(std::function<void()> call);  // main thread; at once, if none is running
