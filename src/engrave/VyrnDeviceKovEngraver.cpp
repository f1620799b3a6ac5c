#include "engrave/VyrnDeviceKovEngraver.h"

#include "core/text/SharedTexts.h"
#include "cutting/devices/Devices.h"
#include "cutting/jobs/VyrnCutPathSorter.h"
#include "document/VyrnDocument.h"
#include "document/objects/VyrnObject.h"
#include "geometry/PageUnits.h"

using namespace std::chrono_literals;

namespace {

constexpr std::string_view kLog = "KOVLaser";

// Tells the connection of Cancel five seconds late, so that it does not break off in the middle of a row: in that time
// the job is ended properly.
class Patience : public CZR_VyrnProgress {
 public:
  explicit Patience(const CZR_VyrnProgress& user) : m_user(user) {}

  void SetStatus(std::string_view) override {}
  void SetProgress(long, long) override {}
  bool IsCancelled() const override {
    if (!m_user.IsCancelled()) return false;
    const auto now = std::chrono::steady_clock::now();
    if (!m_end) m_end = now + 5s;
    return now > *m_end;
  }

 private:
  const CZR_VyrnProgress& m_user;
  mutable std::optional<std::chrono::steady_clock::time_point> m_end;
};

}  // namespace

void CZR_VyrnDeviceKovEngraver::Register() {
  ZR_DeviceMakers()[DeviceKind::Engraver] = ZR_MakeDevice<CZR_VyrnDeviceKovEngraver>;
}

WritePolicy CZR_VyrnDeviceKovEngraver::GetWritePolicy() const {
  return {.chunk = 1 << 16, .pause = 0ms};  // the job makes its own pieces and pauses
}

// Gives the job's lines in the order in which they are cut. The builder makes them in the page's directions; the job
// then takes them to the laser's field. None: a point is out of every range.
std::optional<std::vector<LaserPath>> CZR_VyrnDeviceKovEngraver::BuildPaths(const EngraveJob& job,
                                                                            const CutRequest& request) const {
  BuilderRules rules = GetBuilderRules();
  rules.compensates = false;
  CZR_VyrnCommandBuilder builder({.axes = [](const CutFrame&, Point steps) { return steps; }}, rules);
  const CZR_VyrnCutPathSorter sorter(request.document.GetMat(), m_cutter,
                                     ZR_FindScoredLines(job.vectorObjects, job.preset));
  for (const OrderedPath& path : sorter.Sort(job.vectorObjects, request.jobs.plan.order, job.opened)) {
    // This adds the path. The object's stroke chooses its pen: that of a shadow has a colour that nobody sees.
    builder.PathUSBCommands({path.path.path, path.object->GetStrokeColor().value}, path.isInner);
  }
  if (!builder.IsSound()) return std::nullopt;

  constexpr double kSteps = LaserHead::kStepsPerInch;
  std::vector<LaserPath> paths;
  for (const CutCommand& command : builder.GetCommands()) {
    const auto& path = std::get<CutPathCommand>(command);
    paths.push_back({{}, job.preset.pens.FindNearestPen(path.source.color.GetPacked()), path.isPierced});
    for (const CZR_VyrnCutPoint& point : path.points) {
      const Point onPage = point.at * (kUnitsPerInch / kSteps);           // the builder counts in steps
      const Point inField = job.toField.TransformPoint(onPage) * kSteps;  // inches, and steps again
      paths.back().points.push_back(ZR_RoundSteps(inField));
    }
  }
  return paths;
}

bool CZR_VyrnDeviceKovEngraver::CutJob(const CutRequest& request, CZR_VyrnProgress& progress) try {
  progress.DisablePause();  // the engraver's language has no word for a pause
  progress.SetStatus(CZR_String(Text::kConnecting));
  // The engraver has no pointer: a pass that should only show the way would burn it.
  if (request.onlyShows || request.job >= request.jobs.GetJobs().size()) return Fail(DeviceError::CannotStart);
  const EngraverModel& model = *m_cutter.GetModel().engraver;
  const CZR_VyrnEngravePreset preset = ZR_GetLaserPreset(request.jobs.plan, m_cutter).values;
  const EngraveJob job(request.jobs.GetJobs()[request.job], request.document.GetMat(), preset,
                       preset.GetResolution(model));
  if (job.IsEmpty() && request.jobs.GetJobs().size() == 1)
    return Fail(DeviceError::NothingToCut);  // one of several tiles may be empty
  const std::optional<std::vector<LaserPath>> paths = BuildPaths(job, request);
  if (!paths) return Fail(DeviceError::BadCoordinates);
  if (!Open(request.file, &progress, kLog)) return false;

  progress.SetStatus(CZR_String(request.file ? Text::kSavingPlotFile : Text::kSending));
  const Patience patience(progress);
  m_output->SetProgress(&patience);
  if (LaserJob(job, model, *m_output, progress).Send(*paths) || !m_output->IsOk()) return Close();
  if (m_output->IsWire()) Close();  // no file and no queue gets half a job
  return Fail(DeviceError::Cancelled);
} catch (const std::bad_alloc&) {
  return Fail(DeviceError::CannotStart);
}

bool CZR_VyrnDeviceKovEngraver::TestConnection(CZR_VyrnProgress& progress) {
  if (!Open({}, &progress, kLog)) return false;
  const CZR_VyrnEngravePreset last = ZR_GetLaserPreset({}, m_cutter).values;
  ZR_SendLaserPreamble({last, *m_cutter.GetModel().engraver}, *m_output);
  m_output->WriteMove(LaserCommands::TestFrame());
  m_output->WriteMove(LaserCommands::JobTrailer());
  m_output->Drain();
  m_output->Pause(1000ms);
  return Close();
}
