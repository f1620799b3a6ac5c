#include "app/documents/Recovery.h"

#include <spdlog/spdlog.h>

#include <map>

#include "app/VyrnWorkspaceDialog.h"
#include "app/documents/OpenClose.h"
#include "app/documents/Texts.h"
#include "app/welcome/VyrnRecoveredDocsUI.h"
#include "core/MessageBox.h"
#include "core/threads/Job.h"
#include "document/VyrnPage.h"
#include "document/undo/RecoveryMark.h"
#include "document/undo/UndoFolder.h"
#include "document/undo/UndoManager.h"
#include "document/undo/VyrnAutosave.h"
#include "generators/VyrnPatternFill.h"
#include "raster/VyrnObjectImage.h"
#include "workspace/LargeWork.h"

// Pictures, which crash the program most often, are taken out of the document; their files are copied into the folder.
static bool LeaveOutPictures(CZR_VyrnDocument& document, const CZR_Path& folder) {
  bool hasAny = false;
  const auto keep = [&](const PicturePtr& picture) {
    if (!picture->GetFile().IsEmpty()) picture->GetFile().CopyFileTo(folder, true);
    hasAny = true;
  };
  const auto findIn = [&](CZR_VyrnObject& top) {
    std::vector<CZR_VyrnObject*> pictures;
    top.Walk([&](CZR_VyrnObject& object) {
      if (const CZR_VyrnObjectImage* const image = ZR_AsImage(object)) {
        keep(image->GetPicture());
        pictures.push_back(&object);
      } else if (const CZR_VyrnPatternFill* const pattern = CZR_VyrnPatternFill::Of(object)) {
        keep(pattern->GetPicture());
        object.SetPatternFill(nullptr);
        object.SetFillType(FillType::Color);
      }
    });
    return pictures;
  };
  for (const auto& page : document.GetPages()) {
    page->DeleteObjects(findIn(page->GetRoot()));
    // The canvas template and the photograph of the mat lie below the objects. Either goes as a whole.
    const ObjectPtr &canvas = page->GetCanvasBackground(), &scan = page->GetScanBackground();
    if (canvas && !findIn(*canvas).empty()) page->SetCanvasBackground(nullptr);
    if (scan && !findIn(*scan).empty()) page->SetScanBackground(nullptr);
  }
  return hasAny;
}

// Rebuilds documents as a job, since thousands of objects take seconds.
static bool RebuildAll(const CZR_PathList& folders, const CZR_VyrnAutosave::LeaveOut& leaveOut = {}) {
  if (folders.empty()) return false;
  RecoveredDocuments recovered;
  const auto build = [&] {
    recovered = CZR_VyrnAutosave::BuildRecoveredDocuments(folders, leaveOut);
    return true;
  };
  const JobEnd end = ZR_RunJob(CZR_String(Text::kRecovering),
                               [&build](CZR_VyrnProgress& progress) { return ZR_WorkUntilCancelled(progress, build); });
  // The other documents are offered at the next start.
  if (end == JobEnd::Cancelled) return !recovered.projects.empty();
  const std::size_t missing = folders.size() - recovered.projects.size();
  if (missing > 0) ZR_MessageBoxById(Text::kCannotRecover, missing);
  if (!recovered.remains.empty()) ZR_MessageBoxById(Text::kPartsNotRecovered, recovered.remains.front().GetPath());
  return !recovered.projects.empty();
}

// A document whose recovery has crashed the program may do so again. The user can leave out its pictures, or open the
// saved file instead.
static bool RebuildIfWanted(CZR_VyrnWorkspaceDialog& window, const CZR_Path& folder, const FailedRecovery& failed) {
  const bool isSaved = !failed.file.IsEmpty();
  CZR_MessageBox box{.flags = ZR_MB_YESNOCANCEL | ZR_MB_ICONWARNING,
                     .title = CZR_String(Text::kRecoverDocuments),
                     .text = ZR_FormatText(CZR_String(Text::kRecoveryHasFailed), failed.name, folder.GetPath()),
                     .ok = CZR_String(Text::kTryAgain),
                     .no = CZR_String(isSaved ? Text::kAnotherWay : Text::kWithoutPictures),
                     .cancel = CZR_String(Text::kLater)};
  const Code answer = box.Show();
  if (answer == Answer::kOk) return RebuildAll({folder});
  if (answer != Answer::kNo) return false;
  if (!isSaved) return RebuildAll({folder}, LeaveOutPictures);
  box.text = CZR_String(Text::kAskAnotherWay);
  box.ok = CZR_String(Text::kWithoutPictures);
  box.no = CZR_String(Text::kOpenSavedFile);
  const Code way = box.Show();
  if (way == Answer::kNo) ZR_OpenProject(window, failed.file);
  return way == Answer::kOk && RebuildAll({folder}, LeaveOutPictures);
}

// Documents whose recovery has crashed the program come last: the others are safe by then.
static bool Rebuild(CZR_VyrnWorkspaceDialog& window, const CZR_PathList& folders) {
  CZR_PathList sound = folders;
  std::erase_if(sound, [](const CZR_Path& folder) { return ZR_FindFailedRecovery(folder).has_value(); });
  bool hasAny = RebuildAll(sound);
  for (const CZR_Path& folder : folders) {
    const std::optional<FailedRecovery> failed = ZR_FindFailedRecovery(folder);
    if (failed && RebuildIfWanted(window, folder, *failed)) hasAny = true;
  }
  return hasAny;
}

// The rebuilt projects of documents that were opened, by the folders of their undo.
static std::map<CZR_String, CZR_Path> s_opened;

static auto FindOpened(CZR_VyrnDocument& document) {
  return s_opened.find(document.GetUndoManager().GetFolder().GetPath());
}

static void Choose(CZR_VyrnWorkspaceDialog& window) {
  CZR_PathList opened;
  for (const auto& document : window.GetDocuments().GetDocuments()) {
    if (const auto known = FindOpened(*document); known != s_opened.end()) opened.push_back(known->second);
  }
  ZR_ChooseRecoveredDocuments(opened, [&window](const CZR_Path& project) {
    const Reopened reopened = ZR_OpenRecovered(window, project);
    if (reopened != Reopened::Whole) return reopened == Reopened::InPart;
    const CZR_Path& folder = window.GetDocument()->GetUndoManager().GetFolder();
    s_opened[folder.GetPath()] = project;
    ZR_NoteRebuilt(folder, project);
    return true;
  });
}

void ZR_ForgetRecovered(CZR_VyrnDocument& saved) {
  const auto known = FindOpened(saved);
  if (known == s_opened.end()) return;
  // The rebuilt file stays if the document was saved in its place.
  if (saved.GetFilePath() != known->second) ZR_DropRebuilt(known->second);
  s_opened.erase(known);
}

// Includes the documents for which the user chose "Later".
void ZR_ShowRecoveredDocuments(CZR_VyrnWorkspaceDialog& window) {
  Rebuild(window, CZR_VyrnAutosave::FindRecoverable());
  Choose(window);
}

static bool MayDelete() {
  const CZR_MessageBox box{.flags = ZR_MB_YESNO | ZR_MB_ICONWARNING,
                           .title = CZR_String(Text::kRecoverDocuments),
                           .text = CZR_String(Text::kAskDeleteRecovered)};
  return box.Show() == Answer::kOk;
}

void ZR_OfferRecovery(CZR_VyrnWorkspaceDialog& window) {
  const CZR_PathList folders = CZR_VyrnAutosave::FindRecoverable();
  spdlog::info("Documents to be recovered: {}", folders.size());
  if (folders.empty()) return;
  const CZR_MessageBox box{.flags = ZR_MB_YESNOCANCEL | ZR_MB_ICONWARNING,
                           .title = CZR_String(Text::kRecoverDocuments),
                           .text = CZR_String(Text::kAskRecover),
                           .ok = CZR_String(Text::kRecover),
                           .no = CZR_String(Text::kDeleteRecovered),
                           .cancel = CZR_String(Text::kLater)};
  const Code answer = box.Show();
  if (answer == Answer::kOk && Rebuild(window, folders)) Choose(window);
  if (answer != Answer::kNo) return;
  // The button that deletes lies beside "Later", and may have been clicked by mistake.
  if (!MayDelete()) return ZR_OfferRecovery(window);
  for (const CZR_Path& folder : folders) ZR_DeleteUndoFolder(folder);
}
