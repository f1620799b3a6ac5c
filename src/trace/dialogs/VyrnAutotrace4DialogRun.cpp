// What the trace dialog does: taking a picture, tracing it, and handing the result on.
#include "core/MessageBox.h"
#include "core/text/SharedTexts.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectCollect.h"
#include "document/undo/EditScope.h"
#include "document/verbs/Arrange.h"
#include "raster/VyrnObjectImage.h"
#include "raster/dialogs/ImageFilePanel.h"
#include "trace/PngCut.h"
#include "trace/dialogs/VyrnAutotrace4Dialog.h"
#include "ui/WaitCursor.h"
#include "ui/windows/FileDialog.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kNothingTraced{3020}, kUnreadableTitle{3022}, kNoBackground{3211};
constexpr TextId kContinueTitle{3199}, kContinue{3200};
constexpr TextId kNoForeground{17004};
}  // namespace Text

using Dialog = CZR_VyrnAutotrace4Dialog;
using End = TraceRun::End;

namespace {

bool IsDoneOrTell(End end) {
  if (end == End::Nothing) ZR_MessageBoxById(Text::kNothingTraced);
  if (end == End::NoForeground) ZR_MessageBoxById(Text::kNoForeground);
  return end == End::Done;
}

void TellUnreadable() {
  CZR_MessageBox{ZR_MB_OK | ZR_MB_ICONERROR, CZR_String(Text::kUnreadableTitle), CZR_String(Text::kImageUnreadable)}
      .Show();
}

std::optional<TraceSource> ChooseFile() {
  const CZR_PathList files = ZR_ChooseImageFiles();
  if (files.empty()) return {};
  std::optional<TraceSource> source = (CZR_WaitCursor(), TraceSource::FromFile(files.front()));
  if (!source) TellUnreadable();
  return source;
}

// A group stands for the picture in it: with its cut line, say, or clipped, as one from an EPS file.
const CZR_VyrnObject* FindPicture(const CZR_VyrnObject& selected) {
  const CZR_VyrnObject* picture = nullptr;
  selected.Walk([&picture](const CZR_VyrnObject& each) {
    if (!picture && ZR_AsImage(each)) picture = &each;
  });
  return picture;
}

bool AskToContinue() {
  const CZR_MessageBox box{ZR_MB_YESNO | ZR_MB_ICONINFO, CZR_String(Text::kContinueTitle), CZR_String(Text::kContinue)};
  return box.Show() == Answer::kOk;
}

}  // namespace

bool Dialog::FindSource() {
  const CZR_VyrnPage* const page = m_workspace.GetCurrentPage();
  const CZR_VyrnObject* const selected = page ? page->GetSelection().GetAt(0) : nullptr;
  const CZR_VyrnObject* picture = selected ? FindPicture(*selected) : nullptr;
  if (page && !picture) picture = ZR_FindBackgroundPicture(*page);
  std::optional<TraceSource> source = picture ? TraceSource::FromObject(*picture) : std::nullopt;
  if (!source) source = ChooseFile();
  if (source) m_run.SetSource(std::move(*source));
  return source.has_value();
}

void Dialog::ChooseSourceFile() { TakeSource(ChooseFile()); }

void Dialog::TracePageBackground() {
  const CZR_VyrnPage* const page = m_workspace.GetCurrentPage();
  const CZR_VyrnObject* const background = page ? ZR_FindBackgroundPicture(*page) : nullptr;
  std::optional<TraceSource> source = background ? TraceSource::FromObject(*background) : std::nullopt;
  if (source)
    TakeSource(std::move(source));
  else
    ZR_MessageBoxById(Text::kNoBackground);
}

void Dialog::TakeSource(std::optional<TraceSource> source) {
  if (!source) return;
  m_run.SetSource(std::move(*source));
  ShowSource();
  ShowFirstPreview();
}

void Dialog::ShowSource() {
  const TraceSource& source = m_run.GetSource();
  m_sourceName.SetText(source.IsFile() ? source.name : "(selection)");
  m_sourceSize.SetText(ZR_FormatText("(%d x %d)", source.image.GetWidth(), source.image.GetHeight()));
  constexpr long kThumbnail = 256;  // enough for any screen
  CZR_Image thumbnail = source.image.ResizedCopy(kThumbnail, kThumbnail, true);
  thumbnail.SetAlphaAll(1);
  m_thumbnail.SetImage(thumbnail, ImageFit::Fit);
  m_settingsAtStart.m_dThreshold = m_settings.m_dThreshold;
  m_nodeCount.SetText({});
  m_preview.SetResult(nullptr);
  m_preview.Zoom(CZR_VyrnControlAutotrace4Preview::ZoomKind::Fit);
  m_palette.Refresh();
  ApplyModeLayout();
}

// Colours and the foreground are not traced at once: it takes long, and the user mostly has to adjust something first.
void Dialog::ShowFirstPreview() {
  const bool waits = m_settings.m_nMode == TraceMode::ColorLayers || m_settings.m_nMode == TraceMode::Foreground;
  m_isTraced = false;
  m_preview.SetResult(nullptr);
  if (RefreshProcessing() && !waits) TracePreview();
}

bool Dialog::RefreshProcessing() {
  if (!m_run.HasSource() || !m_run.IsDirty()) return m_run.HasSource();
  const CZR_Rect before = m_run.GetPicture().GetRect();
  const End end = m_run.PrepareBitmap();
  if (m_run.GetPicture().GetRect() != before) {
    m_preview.SetResult(nullptr);
    m_preview.Zoom(CZR_VyrnControlAutotrace4Preview::ZoomKind::Fit);
  }
  m_palette.Refresh();
  UpdateControlStates();
  MarkPreviewStale(end == End::Done);
  return IsDoneOrTell(end);
}

// Outlines stay until nothing has changed for a moment; then they are traced again.
void Dialog::MarkPreviewStale(bool canTrace) {
  constexpr std::chrono::milliseconds kRest{300};
  KillTimer(m_retrace);
  const bool retraces = m_isTraced && canTrace;
  m_staleNotice.Show(!retraces);
  if (retraces) m_retrace = After(kRest, [this] { TracePreview(); });
}

void Dialog::StartPreviewTrace() {
  if (UpdateDataFromControls() && RefreshProcessing()) TracePreview();
}

void Dialog::TracePreview() {
  KillTimer(m_retrace);
  TraceRun::Traced traced = m_run.TracePreview();
  m_staleNotice.Show(traced.end == End::Cancelled);
  if (traced.end == End::Cancelled) return;
  m_isTraced = true;
  m_nodeCount.SetInt(traced.object ? long(ZR_CountRenderAnchors(*traced.object)) : 0);
  m_preview.SetResult(std::move(traced.object));
}

// Shrinks a trace as its picture would be shrunk by an import. So all traces of a photograph fit on the mat, and on
// each other.
static void ShrinkWithPicture(const CZR_Image& picture, const DocumentMat& mat, CZR_VyrnObject& traced) {
  if (ZR_StatesSize(picture)) return;
  const Point size{double(picture.GetWidth()) / picture.m_nDpiX, double(picture.GetHeight()) / picture.m_nDpiY};
  ZR_ShrinkToMat(mat, size, traced);
}

// The trace replaces the cut line that its picture had, or both would be cut. One with an image layer replaces the
// picture, too: a line that lies on another picture is only printed.
void Dialog::AddInPlaceOfCut(ObjectPtr traced, Placing::Where where) {
  EditScope edit(*m_workspace.GetDocument(), CZR_String(Text::kAddObject));
  CZR_VyrnPage& page = *m_workspace.GetCurrentPage();
  CZR_VyrnObject* const picture = page.FindObjectBySerial(m_run.GetSource().picture);
  if (picture) ZR_TakeCutFromPicture(page, *picture);
  const bool hasPicture = FindPicture(*traced);
  m_workspace.AddObjectToPage(std::move(traced), {where});
  if (picture && hasPicture) ZR_ReplacePicture(page, *picture, m_run.IsCropped());
  edit.Commit();
}

void Dialog::StartFinalTrace() {
  if (!UpdateDataFromControls() || !RefreshProcessing()) return;
  TraceRun::Traced traced = m_run.TraceResult();
  if (IsDoneOrTell(traced.end) && !m_gathered.Add(std::move(traced.object), m_run)) return TellUnreadable();
  if (traced.end == End::Cancelled || m_gathered.IsEmpty()) return;
  if (m_memory.continues && AskToContinue()) return UpdateControlStates();

  const bool isFile = m_run.GetSource().IsFile(), isNewPicture = m_settings.m_bIncludeImage && isFile;
  ObjectPtr result = m_gathered.Take(m_run);
  const DocumentMat& mat = m_workspace.GetDocument()->GetMat();
  const CZR_DoubleRect reach = ZR_GetOrientedUsableArea(mat);
  if (isFile) ShrinkWithPicture(m_run.GetSource().image, mat, *result);
  const Point end = result->GetPosition() + result->GetSize();
  const bool isOffMat = isFile && (end.x > reach.right || end.y > reach.bottom);
  AddInPlaceOfCut(std::move(result), isNewPicture || isOffMat ? Placing::InView : Placing::AsItIs);
  EndDialog(Answer::kOk);
}

void Dialog::ChooseSvgFile() {
  if (!UpdateDataFromControls()) return;
  CZR_FileDialogParams params{.name = CZR_Path(m_run.GetSource().name).GetStem() + ".svg"};
  params.filters.AddFilter("*.svg");
  params.filters.AddAllFiles();
  const CZR_PathList files = ZR_SaveFile(params).paths;
  if (files.empty() || !RefreshProcessing()) return;
  TraceRun::Traced traced = m_run.TraceResult();
  if (!IsDoneOrTell(traced.end)) return;
  const WriteResult result = m_gathered.SaveSvgWith(std::move(traced.object), m_run, files.front());
  if (!result) ZR_TellNotWritten(files.front(), result);
}
