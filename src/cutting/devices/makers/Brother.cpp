// Brother's cutters take drawings, not moves: a job is saved as an FCM file, with its curves.
#include <map>
#include <unordered_map>

#include "cutting/devices/makers/Makers.h"
#include "cutting/jobs/PlacedBox.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/Doubts.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObjectShape.h"
#include "formats/base/Formats.h"
#include "formats/craft/CutOutlines.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "pathops/Inputs.h"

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
  Steps GetWayOntoMat(const PreparedJob& job) const;
  void AddCopy(const PreparedJob& job, Steps offset, CZR_VyrnPage& page) const;
};

// What is one object of the design, with all its lines, is one piece on the machine. By their paths.
std::unordered_map<const CZR_VyrnPath*, std::size_t> FindPieces(const CutRequest& request) {
  const ObjectList tops = ZR_ListPieces(request.document.GetCurrentPage()->GetRoot());
  std::unordered_map<const CZR_VyrnPath*, std::size_t> pieces;
  std::vector<CutPath> paths;
  for (const CZR_VyrnObject* const object : request.jobs.GetJobs()[request.job].objects) {
    const auto next = std::ranges::upper_bound(tops, object->GetTreeOrder(), {}, &CZR_VyrnObject::GetTreeOrder);
    paths.clear();
    object->Walk([&paths](const CZR_VyrnObject& each) { ZR_CollectCutPaths(each, paths); });
    for (const CutPath& each : paths) pieces[each.path] = next - tops.begin();
  }
  return pieces;
}

// A job that lies beside the machine's mat, as the tiles of a larger one do, begins at its corner.
Steps CZR_VyrnDeviceBrother::GetWayOntoMat(const PreparedJob& job) const {
  constexpr CZR_DoubleRect kMat{-0.5, -0.5, 12 * kUnitsPerInch + 0.5, 24 * kUnitsPerInch + 0.5};
  const CZR_VyrnCutJobList& jobs = job.request.jobs;
  const CZR_DoubleRect units = ZR_GetPlacedBox(jobs, jobs.GetJobs()[job.request.job], m_settings.cutMode);
  const CZR_DoubleRect placed = job.placement.Cover(
      ZR_BoxBetween(job.frame.ToDevice({units.left, units.top}), job.frame.ToDevice({units.right, units.bottom})));
  return kMat.Contains(placed) ? Steps{} : ZR_RoundSteps({-placed.left, -placed.top});
}

void CZR_VyrnDeviceBrother::AddCopy(const PreparedJob& job, Steps offset, CZR_VyrnPage& page) const {
  const CZR_VyrnCutJobList& jobs = job.request.jobs;
  const Point center = job.frame.ToDevice(ZR_GetMirrorMiddle(jobs, jobs.GetJobs()[job.request.job], m_cutter));
  const auto place = [&](Point units) {
    const Point at = job.frame.ToDevice(units);
    return Point{(job.mirrorsX ? 2 * center.x - at.x : at.x) + double(offset.x),
                 (job.mirrorsY ? 2 * center.y - at.y : at.y) + double(offset.y)};
  };
  const auto pieceOf = FindPieces(job.request);
  struct Piece {
    std::size_t last = 0;  // the command that finishes it
    std::vector<ObjectPtr> shapes{};
  };
  std::unordered_map<std::size_t, Piece> pieces;
  CutDrawType type = CutDrawType::Cut;
  for (std::size_t number = 0; const CutCommand& command : job.builder.GetCommands()) {
    ++number;
    if (const auto* const action = std::get_if<CutAction>(&command)) {
      type = *action == CutAction::Draw    ? CutDrawType::Draw
             : *action == CutAction::Score ? CutDrawType::Score
                                           : CutDrawType::Cut;
    }
    const auto* const path = std::get_if<CutPathCommand>(&command);
    if (!path) continue;
    const auto known = pieceOf.find(path->source.path);
    Piece& piece = pieces[known == pieceOf.end() ? 0 : known->second];
    piece.last = number;
    for (long lap = 0; lap < (path->source.path->IsClosed() ? path->passes : 1); ++lap) {
      std::unique_ptr<CZR_VyrnPath> outline = path->source.path->Clone(PathPositions::Current);
      outline->MapPoints(place);
      outline->CommitPositions();
      ObjectPtr& shape = piece.shapes.emplace_back(std::make_unique<CZR_VyrnObjectShape>());
      shape->GetPathList().AddPath(std::move(outline));
      shape->GetPathList().UpdateBoundsAndNotify();
      shape->SetCutDrawType(type);
    }
  }
  std::map<std::size_t, std::vector<ObjectPtr>> inOrder;
  for (auto& [top, piece] : pieces) inOrder[piece.last] = std::move(piece.shapes);
  for (auto& [last, shapes] : inOrder)
    page.AddObject(ZR_NewContainer(ObjectKind::Group))->AddChildren(std::move(shapes));
}

bool CZR_VyrnDeviceBrother::CutJob(const CutRequest& request, CZR_VyrnProgress& progress) {
  progress.DisablePause();
  if (!request.file) return Fail(DeviceError::FileOnly);
  const std::optional<PreparedJob> job = Prepare(request, progress);
  if (!job) return false;
  CZR_VyrnDocument drawing;
  DocumentMat upright = m_mat;
  upright.SetOrientation(DocumentMat::Vertical);  // as the job is
  drawing.SetMat(upright);
  ZR_RefuseRemedies(drawing.GetCutPlan().answers);  // several passes are lines that lie on each other
  CZR_VyrnPage& page = drawing.AddPage(std::make_unique<CZR_VyrnPage>(drawing));
  for (long copy = 0; copy < job->placement.GetCopyCount(); ++copy) {
    if (progress.IsCancelled()) return Fail(DeviceError::Cancelled);
    AddCopy(*job, job->placement.GetCopyOffset(copy) + GetWayOntoMat(*job), page);
  }
  const Exporter* const exporter = ZR_FindExporter(CZR_Path(*request.file).SetExtension(GetFileExtension()));
  const WriteResult result = exporter ? exporter->write(page, *request.file, ExportParts::All) : WriteResult{EINVAL};
  return result || FailOnPort({.reason = PortProblem::Unwritable, .port = request.file->GetPath(), .file = result});
}

}  // namespace

std::unique_ptr<CZR_VyrnDevice> ZR_MakeBrotherDevice(CZR_VyrnCutter& cutter) {
  return std::make_unique<CZR_VyrnDeviceBrother>(cutter);
}
