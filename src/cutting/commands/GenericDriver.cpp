/*
 * Sends a job's paths to a plotter driver as lines and curves in inches. The geometry comes from
 * each path's source, so the commands' points, swivels, tools and actions play no part. The first
 * call that fails ends the sending.
 */
#include "cutting/commands/GenericDriver.h"

namespace {

bool DrivePath(Device::Generic& driver, const CZR_VyrnPath& path, const CutFrame& frame) {
  const auto map = [&](const CZR_VyrnPathPoint* node) {
    return frame.ToDevice(node->position) * (1 / frame.stepsPerInch.x);
  };
  std::vector<CZR_CubicBezier> pieces;
  for (const auto& [start, control1, control2, end] : path.GetSegments()) {
    pieces.push_back({map(start), map(control1 ? control1 : start), map(control2 ? control2 : end), map(end)});
  }
  double overcut = path.IsClosed() ? 200 : 0;  // steps that are still to be cut past the start
  // Whole pieces are repeated: with pieces of 150 steps, two are added, which makes 300. The last
  // one never is, so a short path may get less.
  for (std::size_t i = 0, count = pieces.size(); i + 1 < count && overcut > 1e-6; ++i) {
    pieces.push_back(pieces[i]);
    overcut -= pieces[i].GetLength() * frame.stepsPerInch.x;
  }
  return driver.MoveTo(map(path.GetAnchor(0))) && std::ranges::all_of(pieces, [&](const CZR_CubicBezier& piece) {
           return piece.HasRetractedHandles() ? driver.LineTo(piece.end) : driver.CurveTo(piece);
         });
}

}  // namespace

bool ZR_DriveJob(Device::Generic& driver, std::span<const CutCommand> commands, const CutFrame& frame) {
  driver.Stop();
  const bool isSent = driver.Start() && std::ranges::all_of(commands, [&](const CutCommand& command) {
                        const auto* const path = std::get_if<CutPathCommand>(&command);
                        return !path || DrivePath(driver, *path->source.path, frame);
                      });
  // Stop is called first, so that it also runs after a failure.
  return driver.Stop() && isSent;
}
