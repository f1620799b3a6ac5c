// For cutters that answer while they cut, and can be paused and cancelled in the middle of a job.
#pragma once

#include "cutting/devices/Replies.h"
#include "cutting/devices/VyrnDevice.h"

class PausingDevice : public CZR_VyrnDevice {
 public:
  using CZR_VyrnDevice::CZR_VyrnDevice;

  bool CutJob(const CutRequest& request, CZR_VyrnProgress& progress) final;

 protected:
  struct PlacedPath {
    const CutPathCommand& command;
    CutAction action;
    const CZR_VyrnCutterSettingsToolData& tool;
    Steps offset;
    bool isCopy = false;  // a copy of a job that was cut before

    Steps Place(Point at) const { return ZR_RoundSteps(at) + offset; }
  };

  virtual bool CanReach(const CZR_DoubleRect& /*steps*/) const { return true; }
  virtual bool SendJob(const PreparedJob& job, CZR_VyrnProgress& progress) = 0;  // false: aborted or cancelled
  virtual void SendPause(bool pauses) = 0;
  virtual void SendCancel(const PreparedJob& job, bool isPaused) = 0;

  WritePolicy GetWritePolicy() const override { return {.chunk = 65536, .pause = {}}; }
  void OnPortOpened() override;

  void Say(std::string_view bytes, std::chrono::milliseconds pause);  // the pause comes after the bytes
  bool HandlePauseOrCancel();  // waits as long as the user pauses the job; false: it was cancelled, or the line is lost
  // Sends all paths copy by copy, as long as it gives true. Each hole is a path of no length; the pointer shows no
  // inner paths.
  bool ForEachPath(const PreparedJob& job, const std::function<bool(const PlacedPath&)>& send);

  std::optional<Replies> m_replies;  // while the port is open

 private:
  CZR_VyrnProgress* m_progress = nullptr;  // during a job
  bool m_isPaused = false;
};
