// Drivers of plotters that take curves as they are, in inches.
#pragma once

#include <span>

#include "cutting/commands/Commands.h"
#include "cutting/models/CutFrame.h"
#include "geometry/bezier/CubicBezier.h"

namespace Device {

// False: the message was not written.
class Generic {
 public:
  virtual ~Generic() = default;
  virtual void Open(std::string_view /*port*/) {}  // before ZR_DriveJob, by whoever has made the driver
  virtual CZR_String GetName() const { return "Virtual Device"; }
  virtual bool MoveTo(Point at) = 0;
  virtual bool LineTo(Point at) = 0;
  virtual bool CurveTo(const CZR_CubicBezier& curve) = 0;
  virtual bool Start() = 0;  // begins a job
  virtual bool Stop() = 0;   // after a job, and before the next one, as the last may have been broken off
  virtual Point GetWorkArea() const = 0;
};

}  // namespace Device

// A closed path is cut on past its start, by whole segments, for 200 of the frame's steps. False: the driver has
// failed, and was stopped.
bool ZR_DriveJob(Device::Generic& driver, std::span<const CutCommand> commands, const CutFrame& frame);
