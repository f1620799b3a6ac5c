// Sends what a job engraves and cuts: raster bands pen by pen, then the paths. Cancel ends it after the row or the
// line that is being sent; the open block is closed, and the head goes back.
#pragma once

#include "cutting/devices/Output.h"
#include "engrave/LaserCommands.h"
#include "engrave/LaserHead.h"
#include "engrave/RowCoder.h"

struct LaserPath {
  std::vector<Steps> points;  // in the field; at least two
  std::size_t pen;
  bool isPierced;  // each point is a hole of its own
};

// The straight line that a pen with "option D" adds to the last path: up the field, or to its left. In steps.
Steps ZR_GetExtraCut(const CZR_VyrnEngravePen& pen);

// Shows the progress of a part of the job as a share of the whole.
class PartOfJob : public CZR_VyrnProgress {
 public:
  PartOfJob(CZR_VyrnProgress& whole, double from = 0, double to = 1) : m_whole(whole), m_from(from), m_to(to) {}

  PartOfJob GetPart(double from, double to) const { return {m_whole, At(from), At(to)}; }
  void SetStatus(std::string_view text) override { m_whole.SetStatus(text); }
  void SetProgress(long value, long of) override;
  bool IsCancelled() const override { return m_whole.IsCancelled(); }

 private:
  double At(double share) const { return m_from + (m_to - m_from) * share; }

  CZR_VyrnProgress& m_whole;
  double m_from, m_to;
};

class LaserJob {
 public:
  LaserJob(const EngraveJob& job, const EngraverModel& model, Output& output, CZR_VyrnProgress& progress)
      : m_job(job), m_commands{job.preset, model}, m_head(job, model), m_output(output), m_progress(progress) {}

  bool Send(std::span<const LaserPath> paths);  // false: the user has cancelled, or there was an error

 private:
  bool GoesOn();
  void SendPass(CZR_VyrnEngraveRasterPass pass, PartOfJob progress);
  void SendArea(RowCoder& rows, const CZR_Rect& area, const CZR_VyrnEngravePen& pen, PartOfJob progress);
  void SendRasterBand(RowCoder& rows, const CZR_Rect& band, const CZR_VyrnEngravePen& pen, PartOfJob progress);
  void SendCommands(std::span<const LaserPath> paths, PartOfJob progress);
  void SendPath(const LaserPath& path);
  void PenTo(Steps at, bool isDown);

  const EngraveJob& m_job;
  const LaserCommands m_commands;
  LaserHead m_head;
  Output& m_output;
  CZR_VyrnProgress& m_progress;
  bool m_isStopped = false;
  bool m_isFirst = true;  // no band was sent yet
  long m_blocks = 0;
  Steps m_lastStep;
};

void ZR_SendLaserPreamble(const LaserCommands& commands, Output& output);  // header, pen table and raster set-up
