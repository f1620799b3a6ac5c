#include "cutting/devices/PausingDevice.h"

void PausingDevice::OnPortOpened() {
  m_replies.emplace(*m_output, [this] { return HandlePauseOrCancel(); });
}

bool PausingDevice::CutJob(const CutRequest& request, CZR_VyrnProgress& progress) {
  const std::optional<PreparedJob> job = Prepare(request, progress);
  if (!job) return false;
  if (const auto& bounds = job->builder.GetBounds(); bounds && !CanReach(job->placement.Cover(*bounds))) {
    return Fail(DeviceError::BadCoordinates);
  }
  if (!Open(request.file, &progress)) return false;
  progress.SetCanPause(m_output->IsWire());
  m_progress = &progress;
  m_isPaused = false;
  const bool isSent = SendJob(*job, progress) && m_output->IsOk();
  m_progress = nullptr;
  if (isSent || !progress.IsCancelled()) return Close();
  if (m_output->IsWire()) {  // the cutter has a part of the job, and must be told to stop
    m_output->Unwatch();
    SendCancel(*job, m_isPaused);
    Close();
  }
  return Fail(DeviceError::Cancelled);
}

void PausingDevice::Say(std::string_view bytes, std::chrono::milliseconds pause) {
  if (!m_output) return;
  m_output->Send(bytes);
  m_output->Pause(pause);
}

bool PausingDevice::HandlePauseOrCancel() {
  const auto goesOn = [this] { return m_output->IsOk() && !m_output->IsCancelled(); };
  if (!m_progress || !m_progress->IsPaused() || !goesOn()) return goesOn();
  SendPause(m_isPaused = true);
  m_progress->SetCanPause(true);  // the button now resumes
  m_output->WaitUntil([this] { return !m_progress->IsPaused(); });
  if (!goesOn()) return false;
  SendPause(m_isPaused = false);
  m_progress->SetCanPause(true);
  return goesOn();
}

bool PausingDevice::ForEachPath(const PreparedJob& job, const std::function<bool(const PlacedPath&)>& send) {
  const long copies = job.placement.GetCopyCount();
  long done = 0;
  for (long copy = 0; copy < copies; ++copy) {
    CutAction action = CutAction::Cut;
    const CZR_VyrnCutterSettingsToolData* tool = &job.GetFirstTool();
    for (const CutCommand& command : job.builder.GetCommands()) {
      if (const auto* const next = std::get_if<CutAction>(&command)) action = *next;
      if (const auto* const next = std::get_if<const CZR_VyrnCutterSettingsToolData*>(&command)) tool = *next;
      const auto* const path = std::get_if<CutPathCommand>(&command);
      if (!path) continue;
      const auto sendLine = [&](const CutPathCommand& line) {
        return HandlePauseOrCancel() && send({line, action, *tool, job.placement.GetCopyOffset(copy), copy > 0});
      };
      const auto sendHole = [&](const CZR_VyrnCutPoint& hole) { return sendLine({.points = {hole, hole}}); };
      if (!job.request.onlyShows || !path->isInner) {
        const bool isSent = path->isPierced ? std::ranges::all_of(path->points, sendHole) : sendLine(*path);
        if (!isSent) return false;
      }
      m_progress->SetProgress(done += std::ssize(path->points), copies * long(job.builder.GetPointCount()));
    }
  }
  return true;
}
