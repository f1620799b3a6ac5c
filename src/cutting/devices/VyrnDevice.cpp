#include "cutting/devices/VyrnDevice.h"

#include "core/files/FreeName.h"
#include "core/files/VyrnAppFolders.h"
#include "core/text/SharedTexts.h"
#include "core/threads/MainQueue.h"
#include "core/threads/Stopping.h"
#include "core/threads/UnseenJobWindow.h"
#include "cutting/jobs/VyrnCutPathSorter.h"
#include "cutting/transports/Ports.h"
#include "document/VyrnDocument.h"

bool CZR_VyrnDevice::Connect(const CZR_VyrnDocument* document, const CZR_VyrnProgress* progress) {
  if (document) m_mat = document->GetMat();
  const bool isNew = !IsConnected();
  if (!Open({}, progress)) return false;
  if (isNew) OnConnected();
  m_output->SetProgress(nullptr);  // the progress does not last as long as the connection
  return true;
}

// A disk that does not answer is left by Cancel.
static OpenedPort OpenPlotFile(const CZR_Path& file, const CZR_VyrnProgress& progress) {
  const StopScope scope([&progress] { return progress.IsCancelled(); });
  try {
    return ZR_OpenPlotFile(file);
  } catch (const WorkStopped&) {
    return {};
  }
}

// If several ports may be meant, asks the user once, and keeps the answer. False: the user has cancelled.
static bool SettlePort(CZR_VyrnCutter& cutter) {
  const std::vector<CZR_VyrnDevicePort> ports = ZR_FindMeantPorts(cutter.GetSettings().GetPort(), cutter.ListUsbIds());
  if (ports.empty() || (ports.size() == 1 && ports[0].kind != PortKind::Printer)) return true;
  std::optional<CZR_VyrnDevicePort> chosen;
  ZR_CallOnMain([&] {
    if (ZR_PortQuestion()) chosen = ZR_PortQuestion()(ports);
    if (chosen) cutter.GetSettings().ApplyConnection(*chosen);
  });
  return chosen.has_value();
}

bool CZR_VyrnDevice::Open(const std::optional<CZR_Path>& file, const CZR_VyrnProgress* progress, std::string_view log) {
  m_error = DeviceError::None;
  m_abortion = DeviceError::Cancelled;
  m_problem = {};
  if (file || !IsConnected()) {  // else the open line goes on
    m_output.reset();
    const CZR_String name = ZR_FormatText("VYRN_%s.txt", log.empty() ? m_cutter.GetCompanyName() : CZR_String(log));
    m_log.SetPath(CZR_Path().SetInFolder(ZR_AsFileName(name), GetAppFolders()[AppFolder::Logs]));
    if (!file && !m_opener && !SettlePort(m_cutter)) return Fail(DeviceError::Cancelled);
    const UnseenJobWindow unwatched(UnseenJobWindow::Input::Served);
    const CZR_VyrnProgress& watcher = progress ? *progress : unwatched;
    OpenedPort port = file       ? OpenPlotFile(*file, watcher)
                      : m_opener ? m_opener()
                                 : ZR_OpenPort(m_settings.GetPort(), m_settings.line, m_cutter.ListUsbIds(), watcher);
    if (!port.transport && progress && progress->IsCancelled()) return Fail(DeviceError::Cancelled);
    if (!port.transport) {
      m_log.Printf("%s", port.problem.reason == PortProblem::NotFound ? "No devices found" : "Open Device Failed");
      return FailOnPort(port.problem);
    }
    m_output.emplace(std::move(port), GetWritePolicy(), m_log);
    m_head = {};
    OnPortOpened();
  }
  m_output->SetProgress(progress);
  return true;
}

bool CZR_VyrnDevice::Close() {
  if (!m_output) return true;
  const bool isAllSent = m_output->Finish();
  const PortProblem problem = m_output->GetProblem();
  m_output.reset();
  return isAllSent || (problem.reason ? FailOnPort(problem) : Fail(m_abortion));
}

bool CZR_VyrnDevice::Fail(long error) {
  m_output.reset();
  m_error = error;
  m_problem = {};
  return false;
}

bool CZR_VyrnDevice::SetError(long error) {
  m_error = m_output->IsCancelled() ? DeviceError::Cancelled : error;
  return false;
}

bool CZR_VyrnDevice::Abort(long error) {
  SetError(error);
  if (m_output->IsOk()) m_abortion = m_error;
  m_output->Stop();
  return false;
}

bool CZR_VyrnDevice::FailOnPort(const PortProblem& problem) {
  Fail(problem.reason == PortProblem::Unwritable ? DeviceError::CannotOpen : DeviceError::NotFound);
  m_problem = problem;
  return false;
}

Point CZR_VyrnDevice::GetPosition() const {
  const Steps steps = m_head - m_settings.headOrigin;
  return {m_settings.FromDeviceX(Unit::Inch, double(steps.x)), m_settings.FromDeviceY(Unit::Inch, double(steps.y))};
}

Steps CZR_VyrnDevice::GetJobShift(const BuiltMarks& marks) const {
  return m_settings.originOffset + m_settings.headOrigin + PlaceForRegMarks(marks, m_cutter.MakeFrame(m_mat));
}

// A job that follows marks is cut once: each copy would need marks of its own.
Placement CZR_VyrnDevice::Place(const CZR_DoubleRect& bounds, const CutFrame& frame, CutMode mode,
                                const CopyGrid& copies, const BuiltMarks* marks) const {
  Placement placement = marks ? Placement{PlaceForRegMarks(*marks, frame)}
                              : ZR_PlaceJob(bounds, frame, m_settings.GetTraits(), mode, m_mat, copies);
  placement.offset = placement.offset + m_settings.originOffset;
  return placement;
}

const CZR_VyrnCutterSettingsToolData& CZR_VyrnDevice::PreparedJob::GetFirstTool() const {
  for (const CutCommand& command : builder.GetCommands()) {
    if (const auto* const tool = std::get_if<const CZR_VyrnCutterSettingsToolData*>(&command)) return **tool;
  }
  return request.jobs.GetJobs()[request.job].tools[0];
}

std::optional<CZR_VyrnDevice::PreparedJob> CZR_VyrnDevice::Prepare(const CutRequest& request,
                                                                   CZR_VyrnProgress& progress) {
  const auto refuse = [this](long error) {
    Fail(error);
    return std::nullopt;
  };
  progress.SetStatus(CZR_String(Text::kConnecting));
  if (request.job >= request.jobs.GetJobs().size()) return refuse(DeviceError::CannotStart);
  if (m_settings.stepsPerInch.x <= 0 || m_settings.stepsPerInch.y <= 0) return refuse(DeviceError::BadResolution);
  const CZR_VyrnCutJob& job = request.jobs.GetJobs()[request.job];
  m_mat = request.document.GetMat();
  const CutFrame frame = m_cutter.MakeFrame(m_mat, request.correction);
  BuilderRules rules = GetBuilderRules();
  rules.flattensFinely = rules.flattensFinely || request.onlyShows;  // the pointer shows curves as a pen draws them

  PreparedJob prepared{request, frame, {frame, rules}};
  const CutPlan& plan = request.jobs.plan;
  const CZR_VyrnCutPathSorter sorter(m_mat, m_cutter, ZR_FindScoredLines(job));
  for (const OrderedPath& path : sorter.Sort(job.objects, plan.order, job.opened)) {
    if (progress.IsCancelled()) return refuse(DeviceError::Cancelled);
    ZR_EmitPath(path, job.GetToolFor(*path.object), prepared.builder);
  }
  const CopyGrid copies = request.jobs.GetCopies();
  if (copies.isOn) prepared.builder.PrepareCopies();
  const CZR_DoubleRect bounds = request.jobs.GetPlacedBox(job, m_cutter);
  const CutMirror mirror = request.mayMirror ? plan.mirror : CutMirror{};
  prepared.mirrorsX = frame.SwapsAxes() ? mirror.y : mirror.x;
  prepared.mirrorsY = frame.SwapsAxes() ? mirror.x : mirror.y;
  const Point middle = frame.ToDevice(request.jobs.GetMirrorMiddle(job, m_cutter));
  prepared.builder.MirrorAbout(prepared.mirrorsY, prepared.mirrorsX, middle);
  const CutMode mode = request.jobs.GetCutMode(m_cutter);
  prepared.placement = Place(bounds, frame, mode, copies, request.marks);
  // The start is rounded, but mirrored points, and those of some cutters, are cut off to whole steps: an edge could lie
  // a step before the origin, outside the area that is set, or where the cutter knows no numbers. Such a job begins a
  // step later. All films of a sheet have one box, and so still fit.
  if (mode == CutMode::Origin && !request.marks) {
    CZR_VyrnPathList box;
    box.AddRect(bounds);
    CZR_VyrnCommandBuilder edges(frame, rules);
    edges.PathUSBCommands({box.GetPaths()[0].get()}, false);
    edges.MirrorAbout(prepared.mirrorsY, prepared.mirrorsX, middle);
    if (const auto& at = edges.GetBounds()) {
      const Steps first = ZR_RoundSteps({at->left, at->top}) + prepared.placement.offset - m_settings.originOffset;
      prepared.placement.offset = prepared.placement.offset - Steps{std::min(first.x, 0L), std::min(first.y, 0L)};
    }
  }

  const CZR_DoubleRect all = prepared.placement.Cover(prepared.builder.GetBounds().value_or(CZR_DoubleRect{}));
  if (!prepared.builder.IsSound() || !ZR_FitsDevice({all.left, all.top}) || !ZR_FitsDevice({all.right, all.bottom})) {
    return refuse(DeviceError::BadCoordinates);
  }
  return prepared;
}
