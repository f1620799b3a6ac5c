// The road of a job: sheet by sheet between marks, section by section, copy by copy, path by path.
#include "core/text/SharedTexts.h"
#include "cutting/devices/VyrnDeviceHpgl.h"
#include "document/VyrnDocument.h"
#include "geometry/Boxes.h"

using namespace std::chrono_literals;

namespace Text {
constexpr TextId kReadingMarks{1298};
constexpr TextId kPressDone{1503};
}  // namespace Text

// Sends the commands of a job for each copy, and for each window: the part of the mat that is cut before the next one.
class CZR_VyrnDeviceHpgl::Walk {
 public:
  // Parts: sheets, or the tiles of them that have marks of their own.
  Walk(CZR_VyrnDeviceHpgl& device, const PreparedJob& job, CZR_VyrnProgress& progress, std::size_t parts)
      : m_device(device), m_job(job), m_progress(progress), m_share(1 / double(parts)) {}

  // Cuts one part. A whole sheet is a tile without bounds.
  void CutPart(const MarkTile& tile) {
    m_placement = m_job.placement;
    const BuiltMarks* const marks = m_job.request.marks;
    // The first mark's place on the device. The tile's window is counted from there.
    const Steps firstMark = marks ? m_placement.offset - ZR_PlaceAtFirstMark(*marks, m_job.frame) : Steps{};
    m_placement.offset = m_placement.offset + m_device.m_settings.headOrigin - tile.corner;
    const std::vector<CZR_DoubleRect> windows = MakeWindows(ZR_MovedBox(tile.window, ToPoint(firstMark)));
    m_step = m_share / double(windows.size()) / double(m_placement.GetCopyCount()) /
             double(std::max<std::size_t>(m_job.builder.GetPointCount(), 1));
    m_perforates = false;
    CutCopies(windows);
    // Summa's FlexCut comes after all other cuts in every copy and section.
    m_perforates = !m_device.m_dialect->flexCut.empty();
    if (m_perforates) CutCopies(windows);
  }

  // The next three are called by CutCopies, for each command by its type.
  void operator()(CutAction action) {
    m_action = action;
    if (IsItsTurn()) m_device.OnAction(action);
  }

  void operator()(const Tool* tool) { m_device.OnTool(*(m_tool = tool)); }

  void operator()(const CutPathCommand& path) {
    if (!IsItsTurn()) return;
    const bool isShown = m_job.request.onlyShows;
    if (isShown && path.isInner) {  // the pointer shows outlines only
      m_done += m_step * double(path.points.size());
      return;
    }
    // Beside the path, the blade is first drawn along a short way that turns it towards the first cut. Cutters have
    // always got speed and force only after that way: it is drawn with what the cutter was told last.
    const std::vector<Point>& swivel = path.GetSwivel(m_isAgain);
    if (!isShown && !swivel.empty() && IsInWindow(Place(swivel.front()))) {
      m_device.PenUpTo(Place(swivel.front()));
      for (const Point at : std::span(swivel).subspan(1)) m_device.PenDownTo(Place(at));
    }
    const Effort effort{m_tool->slot, m_tool->moveSpeed, m_tool->speed,
                        m_action == CutAction::Score ? m_tool->secondPressure : m_tool->pressure};
    if (std::exchange(m_sent, effort) != effort) m_device.SendSpeedPressure(effort);
    if (path.isPierced)
      CutHoles(path);
    else
      CutLines(path);
    if (isShown) m_device.SetPointer(false);
  }

 private:
  static Point ToPoint(Steps at) { return {double(at.x), double(at.y)}; }
  Steps Place(Point at) const { return ZR_RoundSteps(at) + m_offset - m_device.m_toolOffset; }
  bool IsInWindow(Steps at) const { return m_window.Contains(ToPoint(at)); }
  bool IsItsTurn() const {
    return m_device.m_dialect->flexCut.empty() || (m_action == CutAction::FlexCutSumma) == m_perforates;
  }

  std::vector<CZR_DoubleRect> MakeWindows(const CZR_DoubleRect& whole) const {
    const CZR_VyrnCutOrderOptions& order = m_job.request.jobs.plan.order;
    if (!order.minimizeRoller || !order.inSections || !m_job.builder.GetBounds()) return {whole};
    const CZR_DoubleRect all = ZR_Intersect(m_placement.Cover(*m_job.builder.GetBounds()), whole);
    std::vector<CZR_DoubleRect> sections =
        ZR_MakeSections(all.left, all.right, order.bandHeight * m_job.frame.stepsPerInch.x);
    for (CZR_DoubleRect& section : sections) section = ZR_Intersect(section, whole);
    return sections;
  }

  void CutCopies(const std::vector<CZR_DoubleRect>& windows) {
    Output& output = *m_device.m_output;
    for (const CZR_DoubleRect& window : windows) {
      m_window = window;
      for (long copy = 0; copy < m_placement.GetCopyCount() && output.IsOk() && !output.IsCancelled(); ++copy) {
        m_offset = m_placement.GetCopyOffset(copy);
        m_sent.reset();
        for (const CutCommand& command : m_job.builder.GetCommands()) {
          if (output.IsOk()) std::visit(*this, command);
        }
        output.Flush();
        m_isAgain = true;
      }
    }
  }

  void Start(Steps at, const CutPathCommand& path) {
    m_device.SendDepth(*m_tool, m_pass, path.passes);
    m_device.PenUpTo(at);
    if (m_job.request.onlyShows) m_device.SetPointer(true);
  }

  void CutHoles(const CutPathCommand& path) {
    for (const auto& [at, pass] : path.points) {
      Advance();
      if (!IsInWindow(Place(at))) continue;
      m_pass = std::max(pass, 1);
      Start(Place(at), path);
      if (!m_job.request.onlyShows) m_device.PenDownTo(Place(at), true);
    }
  }

  void CutLines(const CutPathCommand& path) {
    Steps from = Place(path.points.front().at);
    m_pass = std::max(path.points.front().pass, 1);
    bool isUnderWay = false;
    Advance();
    for (const auto& [at, pass] : std::span(path.points).subspan(1)) {
      if (pass != CZR_VyrnCutPoint::kNoPass) {
        m_pass = pass;
        if (isUnderWay) m_device.SendDepth(*m_tool, pass, path.passes);
      }
      const Steps to = Place(at);
      isUnderWay = CutLine(std::exchange(from, to), to, isUnderWay, path);
      Advance();
    }
  }

  // True: the tool is down at the end of the line.
  bool CutLine(Steps from, Steps to, bool isUnderWay, const CutPathCommand& path) {
    if (ZR_IsCutBefore(ToPoint(from), ToPoint(to), m_window)) return false;
    const auto inside = ZR_ClipSegment(ToPoint(from), ToPoint(to), m_window);
    if (!inside) return false;
    if (!isUnderWay) Start(ZR_RoundSteps(inside->first), path);
    const Steps end = ZR_RoundSteps(inside->second);
    if (m_job.request.onlyShows)
      m_device.ShowTo(end);
    else
      m_device.PenDownTo(end);
    return IsInWindow(to);
  }

  void Advance() {
    constexpr long kAll = 1000;
    m_done += m_step;
    const long shown = std::min(long(m_done * kAll + 0.5), kAll);
    if (std::exchange(m_shown, shown) != shown) m_progress.SetProgress(shown, kAll);
  }

  CZR_VyrnDeviceHpgl& m_device;
  const PreparedJob& m_job;
  CZR_VyrnProgress& m_progress;
  Placement m_placement;
  CZR_DoubleRect m_window;
  Steps m_offset;
  bool m_isAgain = false;  // the job begins again, for its next copy or section
  int m_pass = 1;          // the pass that is under way
  CutAction m_action = CutAction::Cut;
  bool m_perforates = false;  // FlexCut's turn: no command leads back from that tool, so it comes last
  const Tool* m_tool = nullptr;
  std::optional<Effort> m_sent;
  double m_share, m_done = 0, m_step = 0;  // of the whole job: a part, what is done, a point
  long m_shown = -1;
};

// Gives the room that the holder needs to swing around corners at the origin: it cannot go below 0. Pens get the same
// room as the blades that may follow them on the same sheet.
Steps CZR_VyrnDeviceHpgl::GetRoomForSwing() const {
  if (!GetBuilderRules().compensates) return {};
  double swing = 0;
  for (long slot = 0; slot < m_settings.GetToolCount(); ++slot)
    swing = std::max(swing, m_settings.GetTool(slot, ToolKind::Cut).bladeOffset);
  const long most = std::lround(std::ceil(swing));
  const Steps start = m_settings.originOffset + m_settings.headOrigin;
  return {std::clamp(most - start.x, 0L, most), std::clamp(most - start.y, 0L, most)};
}

bool CZR_VyrnDeviceHpgl::CutJob(const CutRequest& request, CZR_VyrnProgress& progress) {
  progress.DisablePause();
  std::optional<PreparedJob> job = Prepare(request, progress);
  if (!job || !Open(request.file, &progress)) return false;
  // Coordinates below 0 are needed for a job around the origin. So they are if the first mark is the origin, for what
  // is printed beside it.
  const CutMode mode = request.jobs.GetCutMode(m_cutter);
  m_allowsNegative =
      m_settings.GetTraits().allowsNegative || (request.marks ? CountsFromFirstMark() : mode == CutMode::Center);
  if (!m_allowsNegative && !request.marks && mode == CutMode::Origin)
    job->placement.offset = job->placement.offset + GetRoomForSwing();
  m_toolOffset = {};
  if (!request.continuesSheet) m_farthest = {};
  m_job = &*job;
  SendPassHeader();
  CutSheets(*job, progress);
  m_job = nullptr;
  return EndCut(progress);
}

// Cuts as many sheets as the user wants; of a sheet with marks around each of its parts, one such tile after the other.
void CZR_VyrnDeviceHpgl::CutSheets(const PreparedJob& job, CZR_VyrnProgress& progress) {
  const CutRequest& request = job.request;
  const long pages = m_settings.GetTraits().repeatsSheets && !request.onlyShows ? std::max(request.jobs.pages, 1L) : 1;
  const std::vector<MarkTile> tiles = MakeMarkTiles(request.marks);
  const std::size_t parts = std::size_t(pages) * std::max<std::size_t>(tiles.size(), 1);
  Walk walk(*this, job, progress, parts);
  for (std::size_t part = 0; part < parts && m_output->IsOk(); ++part) {
    const MarkTile* const tile = tiles.empty() ? nullptr : &tiles[part % tiles.size()];
    const bool scans = request.marks && ScansWithJob();
    if (scans && !ScanRegMarks(*request.marks, tile, progress)) Abort(DeviceError::MarksNotFound);
    m_isLastSheet = part + 1 == parts;
    m_action = CutAction::Cut;
    SendInit(request.marks ? Purpose::JobAfterMarks : Purpose::Job);
    m_output->Flush();
    m_head = {};  // the commands of the start have put the tool at the origin, and up
    m_isDown = m_hasMoved = false;
    progress.SetStatus(CZR_String(request.file ? Text::kSavingPlotFile : Text::kSending));
    walk.CutPart(tile ? *tile : MarkTile{});
    if (tile)
      EndMarkTile(*tile);
    else
      ComputeFeed(progress);
    m_output->Drain();
    if (!tile) m_output->Pause(m_dialect->endWait);  // between tiles, the search for the next marks has its own pause
  }
  SendPassTrailer(!tiles.empty());
}

// Some serial bridges drop what they hold when the line is closed. So it stays open until the user says that the cutter
// has ended.
bool CZR_VyrnDeviceHpgl::EndCut(CZR_VyrnProgress& progress) {
  m_output->Drain();
  m_output->Pause(m_dialect->endWait);
  if (m_output->GetLine().GetMedium() == Medium::Serial && m_output->Drain()) {
    progress.SetStatus(CZR_String(Text::kPressDone));
    progress.SetCanKeepConnectionAlive(true);
    m_output->WaitUntil([&progress] { return progress.IsDoneRequested(); });
  }
  if (m_output->IsOk() || !m_output->IsCancelled()) return Close();
  const bool isWhole = !m_output->IsWire() || LiftTool();
  Close();
  return Fail(isWhole ? DeviceError::Cancelled : DeviceError::CancelledWithin);
}

// Lifts the tool where the job was broken off, so that no blade stays in the material.
bool CZR_VyrnDeviceHpgl::LiftTool() {
  const std::optional<Steps> at = m_output->BreakOff();
  m_isDown = true;
  if (at) PenUpTo(*at);
  return m_output->Drain();
}

bool CZR_VyrnDeviceHpgl::ScansWithJob() const {
  const ModelTraits& traits = m_settings.GetTraits();
  return traits.markKind == MarkKind::ByCutter && traits.scansWithJob;
}

bool CZR_VyrnDeviceHpgl::ScanRegMarks(const BuiltMarks& marks, const MarkTile* tile, CZR_VyrnProgress& progress) {
  progress.SetStatus(CZR_String(Text::kReadingMarks));
  m_settings.headOrigin = {};
  m_found.reset();
  Steps distances = ZR_GetMarkDistances(marks, m_mat.GetOrientation());
  if (tile) distances.x = tile->size.x;
  SendMarkDistances(marks, distances);
  const bool isOnItsWay = m_output->Drain() && !progress.IsCancelled();
  return (isOnItsWay && (!m_output->IsWire() || FindMarks(marks, progress))) || SetError(DeviceError::MarksNotFound);
}

// Divides a sheet that has marks around each of its parts. The cutter searches for the marks of each part when it comes
// to it.
std::vector<MarkTile> CZR_VyrnDeviceHpgl::MakeMarkTiles(const BuiltMarks* marks) const {
  if (!marks || marks->segment == Point{} || !CutsMarkTiles() || !ScansWithJob()) return {};
  const Point steps{marks->segment.x * marks->stepsPerInch.x, marks->segment.y * marks->stepsPerInch.y};
  const bool isVertical = m_mat.GetOrientation() == DocumentMat::Vertical;
  return ZR_MakeMarkTiles(ZR_GetMarkDistances(*marks, m_mat.GetOrientation()),
                          isVertical ? Point{steps.y, steps.x} : steps);
}

// Leaves the sensor near the first mark of the next tile.
void CZR_VyrnDeviceHpgl::EndMarkTile(const MarkTile& tile) {
  PenUpTo(tile.toNext + Steps{tile.toNext.x == 0 ? 0 : 200, 200});
  m_output->Append(m_dialect->pageEnd);
}

Steps CZR_VyrnDeviceHpgl::GetAdvanced() const {
  return {m_farthest.x + std::lround(m_settings.ToDeviceX(Unit::Inch, m_settings.advance)), m_settings.headOrigin.y};
}

// Sends the head to where the user wants it after a cut, by which the material is fed, too. If he wants to see the
// sheet first, it is fed back when he asks for that.
void CZR_VyrnDeviceHpgl::ComputeFeed(CZR_VyrnProgress& progress) {
  const AfterCut after = m_settings.afterCut;
  if (after == AfterCut::Nothing) PenUpTo(m_head);
  if (after == AfterCut::Advance || after == AfterCut::AdvanceAndRewind) PenUpTo(GetAdvanced());
  if (after == AfterCut::Rewind) PenUpTo(m_settings.headOrigin);
  if (after == AfterCut::AdvanceAndRewind) {
    if (!m_output->IsWire() || !m_output->Drain()) return;
    progress.SetCanRewind(true);
    m_output->WaitUntil([&progress] { return progress.IsRewindRequested(); });
    progress.SetCanRewind(false);
    PenUpTo(m_settings.headOrigin);
  }
  m_output->Append(m_dialect->pageEnd);
}
