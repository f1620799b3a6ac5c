// Brother's cutters take drawings, not moves: a job is saved as an FCM file, with its curves.
#include "cutting/devices/makers/Makers.h"
#include "cutting/jobs/PlacedBox.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectShape.h"
#include "formats/base/Formats.h"

namespace {

class CZR_VyrnDeviceBrother : public CZR_VyrnDevice {
 public:
  using CZR_VyrnDevice::CZR_VyrnDevice;

  const char* GetFileExtension() const override { return "fcm"; }
  bool CutJob(const CutRequest& request, CZR_VyrnProgress& progress) override;

 private:
  Steps PlaceForRegMarks(const BuiltMarks& marks, const CutFrame& frame) const override {
    return ZR_PlaceAtFirstMark(marks, frame);
  }
  void AddCopy(const PreparedJob& job, Steps offset, CZR_VyrnPage& page) const;
};

void CZR_VyrnDeviceBrother::AddCopy(const PreparedJob& job, Steps offset, CZR_VyrnPage& page) const {
  const CZR_VyrnCutJobList& jobs = job.request.jobs;
  const Point center =
      job.frame.ToDevice(ZR_GetPlacedBox(jobs, jobs.GetJobs()[job.request.job], m_settings.cutMode).Center());
  const auto place = [&](Point units) {
    const Point at = job.frame.ToDevice(units);
    return Point{(job.mirrorsX ? 2 * center.x - at.x : at.x) + double(offset.x),
                 (job.mirrorsY ? 2 * center.y - at.y : at.y) + double(offset.y)};
  };
  CutDrawType type = CutDrawType::Cut;
  for (const CutCommand& command : job.builder.GetCommands()) {
    if (const auto* const action = std::get_if<CutAction>(&command)) {
      type = *action == CutAction::Draw    ? CutDrawType::Draw
             : *action == CutAction::Score ? CutDrawType::Score
                                           : CutDrawType::Cut;
    }
    const auto* const path = std::get_if<CutPathCommand>(&command);
    for (long lap = 0; path && lap < (path->source.path->IsClosed() ? path->passes : 1); ++lap) {
      std::unique_ptr<CZR_VyrnPath> outline = path->source.path->Clone(PathPositions::Current);
      outline->MapPoints(place);
      outline->CommitPositions();
      auto shape = std::make_unique<CZR_VyrnObjectShape>();
      shape->GetPathList().AddPath(std::move(outline));
      shape->GetPathList().UpdateBoundsAndNotify();
      shape->SetCutDrawType(type);
      page.AddObject(std::move(shape));
    }
  }
}

bool CZR_VyrnDeviceBrother::CutJob(const CutRequest& request, CZR_VyrnProgress& progress) {
  progress.DisablePause();
  if (!request.file) return Fail(DeviceError::FileOnly);
  const std::optional<PreparedJob> job = Prepare(request, progress);
  if (!job) return false;
  CZR_VyrnDocument drawing;
  drawing.SetMat(m_mat);
  CZR_VyrnPage& page = drawing.AddPage(std::make_unique<CZR_VyrnPage>(drawing));
  for (long copy = 0; copy < job->placement.GetCopyCount(); ++copy) {
    if (progress.IsCancelled()) return Fail(DeviceError::Cancelled);
    AddCopy(*job, job->placement.GetCopyOffset(copy), page);
  }
  const Exporter* const exporter = ZR_FindExporter(CZR_Path(*request.file).SetExtension(GetFileExtension()));
  return (exporter && exporter->write(page, *request.file)) ||
         FailOnPort({PortProblem::Unwritable, request.file->GetPath()});
}

}  // namespace

std::unique_ptr<CZR_VyrnDevice> ZR_MakeBrotherDevice(CZR_VyrnCutter& cutter) {
  return std::make_unique<CZR_VyrnDeviceBrother>(cutter);
}
