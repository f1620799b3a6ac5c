// Brother's cutters take drawings, not moves: a job is saved as an FCM file, with its curves.
#include <unordered_map>
#include <unordered_set>

#include "cutting/devices/Devices.h"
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

constexpr double kRounding = 0.01;  // inches

// The number of the piece that each path belongs to. An object of the design, with all its lines, is one piece on the
// machine.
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

CutDrawType TypeOf(CutAction action) {
  if (action == CutAction::Draw) return CutDrawType::Draw;
  return action == CutAction::Score ? CutDrawType::Score : CutDrawType::Cut;
}

ObjectPtr MakeShape(const CZR_VyrnPath& path, CutDrawType type, const std::function<Point(Point)>& place) {
  std::unique_ptr<CZR_VyrnPath> outline = path.Clone(PathPositions::Current);
  outline->MapPoints(place);
  outline->CommitPositions();
  auto shape = std::make_unique<CZR_VyrnObjectShape>();
  shape->GetPathList().AddPath(std::move(outline));
  shape->GetPathList().UpdateBoundsAndNotify();
  shape->SetCutDrawType(type);
  shape->SetFillType(FillType::None);  // unfilled, as the machine's picture shows windows, and what is drawn on a piece
  shape->SetStrokeType(StrokeType::Color);
  return shape;
}

class CZR_VyrnDeviceBrother : public CZR_VyrnDevice {
 public:
  using CZR_VyrnDevice::CZR_VyrnDevice;

  const char* GetFileExtension() const override { return "fcm"; }

  bool CutJob(const CutRequest& request, CZR_VyrnProgress& progress) override {
    progress.DisablePause();
    if (!request.file) return Fail(DeviceError::FileOnly);
    const std::optional<PreparedJob> job = Prepare(request, progress);
    if (!job) return false;
    CZR_VyrnDocument drawing;
    const Point page = GetPageSize(), most = m_settings.GetTraits().largestMat;
    const bool needsLongMat = std::max(page.x, page.y) > most.x + kRounding;
    DocumentMat mat;
    mat.SetOrientation(DocumentMat::Horizontal);  // width and height then count as given; else they change places
    mat.SetMatSize({most.x, needsLongMat ? most.y : most.x});                 // the short mat is a square
    mat.UpdateUsableArea({.margins = {-most.y, -most.y, -most.y, -most.y}});  // the job is cropped already
    drawing.SetMat(mat);
    ZR_TakeAsFinished(drawing.GetCutPlan());  // several passes are lines that lie on each other
    CZR_VyrnPage& sheet = drawing.AddPage(std::make_unique<CZR_VyrnPage>(drawing));
    const CZR_Matrix way = GetWayOntoMat(*job);
    for (long copy = 0; copy < job->placement.GetCopyCount(); ++copy) {
      if (progress.IsCancelled()) return Fail(DeviceError::Cancelled);
      AddCopy(*job, job->placement.GetCopyOffset(copy), way, sheet);
    }
    const Exporter* const exporter = ZR_FindExporter(CZR_Path(*request.file).SetExtension(GetFileExtension()));
    const WriteResult result = exporter ? exporter->write(sheet, *request.file, ExportParts::All) : WriteResult{EINVAL};
    return result || FailOnPort({.reason = PortProblem::Unwritable, .port = request.file->GetPath(), .file = result});
  }

 private:
  Steps PlaceForRegMarks(const BuiltMarks& marks, const CutFrame& frame) const override {
    return ZR_PlaceAtFirstMark(marks, frame);
  }

  // Inches, in the job's directions.
  Point GetPageSize() const {
    const Point size = m_mat.GetMatSize();
    return {size.y, size.x};
  }

  // From the job's units to those of the machine's mat, which stands upright.
  CZR_Matrix GetWayOntoMat(const PreparedJob& job) const {
    const Point most = m_settings.GetTraits().largestMat * kUnitsPerInch, page = GetPageSize() * kUnitsPerInch;
    const CZR_VyrnCutJobList& jobs = job.request.jobs;
    const CZR_DoubleRect units = jobs.GetPlacedBox(jobs.GetJobs()[job.request.job], m_cutter);
    const CZR_DoubleRect steps = job.placement.Cover(
        ZR_BoxBetween(job.frame.ToDevice({units.left, units.top}), job.frame.ToDevice({units.right, units.bottom})));
    const CZR_DoubleRect placed = ZR_ScaledBox(steps, GetUnitsPerStep());
    const CZR_DoubleRect mat = ZR_Inset({0, 0, most.x, most.y}, -kRounding * kUnitsPerInch);
    const CZR_Matrix upright, turned = CZR_Matrix::Affine(0, 1, -1, 0, page.y, 0);
    // A page that lies, and is too wide for the mat, is turned as a whole.
    if (page.x > mat.right && page.x > page.y && mat.Contains(ZR_MapBox(turned, placed))) return turned;
    if (mat.Contains(placed)) return upright;
    // The job would be beside the mat, as the tiles of a larger page are: it is moved to the mat's corner.
    const bool fitsTurned = placed.Width() > mat.Width() && placed.Height() <= mat.Width();
    const CZR_Matrix& way = fitsTurned ? turned : upright;
    const CZR_DoubleRect box = ZR_MapBox(way, placed);
    return CZR_Matrix::Multiply(way, CZR_Matrix::Translation(-box.left, -box.top));
  }

  struct Piece {
    std::size_t last = 0;  // the job's command that finishes the piece
    std::vector<ObjectPtr> shapes{};
  };

  // Adds one copy of the job to the drawing. Each piece is a group there, in the order in which the pieces are
  // finished.
  void AddCopy(const PreparedJob& job, Steps offset, const CZR_Matrix& way, CZR_VyrnPage& page) const {
    const CZR_VyrnCutJobList& jobs = job.request.jobs;
    const Point center = job.frame.ToDevice(jobs.GetMirrorMiddle(jobs.GetJobs()[job.request.job], m_cutter));
    const auto place = [&](Point units) {
      const Point at = job.frame.ToDevice(units);
      const Point steps{(job.mirrorsX ? 2 * center.x - at.x : at.x) + double(offset.x),
                        (job.mirrorsY ? 2 * center.y - at.y : at.y) + double(offset.y)};
      return way.TransformPoint(steps * GetUnitsPerStep());
    };
    std::vector<Piece> pieces = MakePieces(job, place);
    std::ranges::sort(pieces, {}, &Piece::last);
    for (Piece& piece : pieces)
      page.AddObject(ZR_NewContainer(ObjectKind::Group))->AddChildren(std::move(piece.shapes));
  }

  // The job's paths, each in the piece that it belongs to. They are placed by the function.
  static std::vector<Piece> MakePieces(const PreparedJob& job, const std::function<Point(Point)>& place) {
    auto pieceOf = FindPieces(job.request);
    std::unordered_map<std::size_t, Piece> pieces;
    std::unordered_set<const CZR_VyrnPath*> drawn;  // beside cuts
    CutDrawType type = CutDrawType::Cut;
    const std::span<const CutCommand> commands = job.builder.GetCommands();
    for (std::size_t i = 0; i < commands.size(); ++i) {
      if (const auto* const action = std::get_if<CutAction>(&commands[i])) type = TypeOf(*action);
      const auto* const path = std::get_if<CutPathCommand>(&commands[i]);
      if (!path) continue;
      const CZR_VyrnPath& source = *path->source.path;
      // The passes of a job that also cuts are the blade's: what is drawn there is drawn once.
      const bool isOnce = type == CutDrawType::Draw && !job.GetFirstTool().Draws();
      if (isOnce && !drawn.insert(&source).second) continue;
      Piece& piece = pieces[pieceOf[&source]];
      piece.last = i;
      // A closed path has all its passes in this command; an open one has a command for each.
      const long laps = source.IsClosed() && !isOnce ? path->passes : 1;
      for (long lap = 0; lap < laps; ++lap) piece.shapes.push_back(MakeShape(source, type, place));
    }
    std::vector<Piece> made;
    for (auto& [number, piece] : pieces) made.push_back(std::move(piece));
    return made;
  }

  double GetUnitsPerStep() const { return kUnitsPerInch / double(m_settings.nominalSteps); }
};

}  // namespace

const DeviceMaker ZR_MakeBrotherDevice = ZR_MakeDevice<CZR_VyrnDeviceBrother>;
