// Where the head of the laser is, and the commands that move it between bands and paths. It is kept in whole pixels
// and steps, as the engraver has them, so that relative moves never drift.
#pragma once

#include "cutting/models/CutterValues.h"
#include "engrave/EngraveJob.h"

class LaserHead {
 public:
  static constexpr double kStepsPerInch = 1016;

  LaserHead(const EngraveJob& job, const EngraverModel& model);

  void SetRasterPen(std::size_t pen) { m_rasterPen = pen; }  // whose focus is sought after each move from now on
  // To pixels of the field. Where the job has a fixed place on the bed, its first band or path is reached by that
  // place, and all others by their distance. A repeat engraves the same band once more.
  std::string MoveToBand(CZR_Point<long> start, bool isFirst, bool isRepeat);
  std::string MoveToPath(Steps start, bool isFirst);
  std::string ReturnAfterJob();

  void PassRows(long rows) { m_at.y += rows; }
  void PassSteps(Steps steps) { m_steps = m_steps + steps; }

 private:
  CZR_Point<long> ToPixels(Point inches) const;
  std::string MoveTo(CZR_Point<long> target, bool isAbsolute, bool pulses);

  const EngraveJob& m_job;
  double m_bedWidth;
  bool m_isOnBed;            // else all counts from where the head was
  CZR_Point<long> m_start;   // the start point with the shift, if there is one
  CZR_Point<long> m_offset;  // from the field to the bed
  CZR_Point<long> m_at;
  Steps m_steps;  // how far paths have gone on from m_at
  std::optional<std::size_t> m_rasterPen;
};
