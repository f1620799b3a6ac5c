#include "app/documents/OpenClose.h"

#include <algorithm>
#include <filesystem>
#include <functional>

#include "app/VyrnWorkspaceDialog.h"
#include "app/documents/Pages.h"
#include "app/documents/Save.h"
#include "app/documents/Texts.h"
#include "app/documents/VyrnRecentFiles.h"
#include "core/MessageBox.h"
#include "core/files/WaitForFile.h"
#include "core/threads/Job.h"
#include "document/VyrnPage.h"
#include "document/cut/CutPlan.h"
#include "document/undo/EditScope.h"
#include "document/undo/RecoveryMark.h"
#include "document/undo/UndoManager.h"
#include "formats/base/VyrnObjectImporter.h"
#include "project/ProjectFile.h"
#include "raster/dialogs/VyrnImageMissingDialog.h"
#include "text/dialogs/VyrnFontMissingDialog.h"
#include "ui/Dialog.h"
#include "ui/WaitCursor.h"
#include "ui/controls/ControlListView.h"
#include "workspace/ToolIds.h"

using Window = CZR_VyrnWorkspaceDialog;

static std::size_t PlaceOf(Window& window, const CZR_VyrnDocument& document) {
  const auto documents = window.GetDocuments().GetDocuments();
  return std::size_t(std::ranges::find(documents, &document, &std::unique_ptr<CZR_VyrnDocument>::get) -
                     documents.begin());
}

static void Say(const CZR_String& text) { ZR_TellImports({&text, 1}); }

// False: nothing was left out.
static bool SayWhatWasLeftOut(const CZR_VyrnVyrpReader& reader, const CZR_Path& path) {
  if (reader.GetLeftOut() > 0)
    Say(ZR_FormatText(CZR_String(Text::kThingsLeftOut), path.GetFilename(), reader.GetLeftOut()));
  return reader.GetLeftOut() > 0;
}

static bool ReadNew(CZR_VyrnVyrpReader& reader, const CZR_Path& path, CZR_VyrnDocument& document,
                    CZR_VyrnProgress* progress) {
  if (!reader.Read(path, document, ReadFlags::None, progress)) return false;
  document.SetFilePath(path);
  document.GetUndoManager().Clear();
  if (!progress) return true;
  document.GetUndoManager().Autosave();  // within the job, as the first autosave writes the whole document
  return !progress->IsCancelled();
}

// A job is for large files: its window takes the keyboard. The small ones are read without progress.
static JobEnd ReadFile(const CZR_Path& path, const std::function<bool(CZR_VyrnProgress* progress)>& read) {
  constexpr std::uintmax_t kLarge = 4 << 20;  // bytes; some thousand objects
  std::error_code error;
  const std::uintmax_t size = std::filesystem::file_size(path.GetPath().c_str(), error);
  if (error || size < kLarge) {
    const CZR_WaitCursor wait;
    return read(nullptr) ? JobEnd::Done : JobEnd::Failed;
  }
  return ZR_RunJob(CZR_String(Text::kOpening), [&read](CZR_VyrnProgress& progress) { return read(&progress); });
}

// Waits for disks with linked pictures to wake up. If the user cancels, the project opens without those pictures.
// False: there is no picture to be read now.
static bool HaveAnyWokenUp(const CZR_PathList& pictures) {
  return std::ranges::find_if_not(pictures, ZR_WaitForFile) != pictures.begin();
}

static JobEnd ReadWithPictures(CZR_VyrnVyrpReader& reader, const CZR_Path& path,
                               const std::function<bool(CZR_VyrnProgress* progress)>& read) {
  const JobEnd end = ReadFile(path, read);
  return end == JobEnd::Done && HaveAnyWokenUp(reader.GetSilentPictures()) ? ReadFile(path, read) : end;
}

static void SayUnreadable(const CZR_Path& path) {
  if (!path.FileExists()) return Say(ZR_FormatText(CZR_String(Text::kFileIsGone), path.GetPath()));
  const CZR_String reason = ZR_SayWhyUnreadable(path);  // empty: it can be read, but its content is damaged
  Say(ZR_FormatText(CZR_String(Text::kCannotReadProject), path.GetPath() + (reason.empty() ? "" : "\n" + reason)));
}

static std::unique_ptr<CZR_VyrnDocument> ReadProject(const CZR_Path& path) {
  if (!path.FileExists()) {
    SayUnreadable(path);
    return nullptr;
  }
  std::unique_ptr<CZR_VyrnDocument> document;
  CZR_VyrnVyrpReader reader;
  const JobEnd end = ReadWithPictures(reader, path, [&](CZR_VyrnProgress* progress) {
    document = std::make_unique<CZR_VyrnDocument>();
    document->GetUndoManager().fileStamp = ZR_GetFileStamp(path);
    return ReadNew(reader, path, *document, progress);
  });
  if (end == JobEnd::Failed) SayUnreadable(path);
  if (end != JobEnd::Done) return nullptr;
  // The file keeps what this version cannot read: Save asks for another one.
  if (SayWhatWasLeftOut(reader, path)) {
    document->SetFilePath({});
    document->SetName(path.GetStem() + " 2");
  }
  if (ZR_AskForMissingFonts(*document)) document->GetUndoManager().MarkChanged();
  if (ZR_AskForMissingImages(reader.GetMissingImages())) document->GetUndoManager().MarkChanged();
  return document;
}

static CZR_VyrnDocument& Show(Window& window, std::unique_ptr<CZR_VyrnDocument> document,
                              CZR_VyrnDataList::Naming naming = CZR_VyrnDataList::Naming::AsItIs) {
  CZR_VyrnDocument& shown = window.AddDocument(std::move(document), naming);
  window.SelectTool(ToolId::Arrow);  // a project opens with the arrow, and not with the tool that it was saved with
  window.OnCurrentCutterChanged();
  window.FitMat();
  shown.GetUndoManager().Autosave();
  return shown;
}

// Reads the file before it closes the old document, whose place in the list the new one takes.
static bool Reload(Window& window, CZR_VyrnDocument& old) {
  std::unique_ptr<CZR_VyrnDocument> document = ReadProject(old.GetFilePath());
  if (!document) return false;
  const std::size_t place = PlaceOf(window, old);
  Show(window, std::move(document));
  window.GetDocuments().RemoveDocument(old);
  const std::size_t last = window.GetDocuments().GetDocuments().size() - 1;
  window.GetDocuments().MoveDocument(last, place);
  window.SelectDocument(place);
  return true;
}

static bool MayGiveUpChanges() {
  const CZR_MessageBox box{.flags = ZR_MB_YESNO | ZR_MB_ICONWARNING,
                           .title = CZR_String(Text::kRevert),
                           .text = CZR_String(Text::kAskRevert)};
  return box.Show() == Answer::kOk;
}

// True: somebody else has saved the project's file since.
static bool HasNewerFile(CZR_VyrnDocument& document) {
  const FileStamp before = document.GetUndoManager().fileStamp;
  return before.IsOfFile() && before != ZR_GetFileStamp(document.GetFilePath());
}

// Shows the open document of a file, which is read again if either has changed. The user is asked before unsaved
// changes are given up.
static bool ShowOrReload(Window& window, CZR_VyrnDocument& document) {
  window.SelectDocument(PlaceOf(window, document));
  const bool hasChanges = document.GetUndoManager().HasUnsavedChanges();
  if (!hasChanges && !HasNewerFile(document)) return true;
  return (hasChanges && !MayGiveUpChanges()) || Reload(window, document);
}

// The path now leads to the project of another memory stick with the same name. This document keeps no file: Save asks
// for a new one.
static void LetGoOfFile(CZR_VyrnDocument& document) {
  const CZR_String name = document.GetFilePath().GetStem() + " 2";
  document.SetFilePath({});
  document.SetName(name);
  document.GetUndoManager().fileStamp = {};
  document.GetUndoManager().MarkChanged();
}

bool ZR_OpenProject(Window& window, const CZR_Path& path) {
  if (!ZR_WaitForFile(path)) return false;
  // Memory sticks are often called alike, and so are the projects on them: then both are wanted.
  CZR_VyrnDocument* const open = window.GetDocuments().FindByPath(path);
  const bool areBothWanted = open && open->GetUndoManager().HasUnsavedChanges() && HasNewerFile(*open);
  if (open && !areBothWanted) return ShowOrReload(window, *open);
  std::unique_ptr<CZR_VyrnDocument> document = ReadProject(path);
  if (!document) {
    if (ZR_HasGoneForGood(path)) ZR_RecentFiles().Remove(path);
    window.Changed(Change::Documents);
    return false;
  }
  if (areBothWanted) LetGoOfFile(*open);
  Show(window, std::move(document));
  ZR_RecentFiles().Add(path);
  return true;
}

bool ZR_MergeProject(Window& window, const CZR_Path& path) {
  CZR_VyrnDocument* const document = window.GetDocument();
  if (!document) return ZR_OpenProject(window, path);
  if (!ZR_WaitForFile(path)) return false;
  CZR_VyrnVyrpReader reader;
  const JobEnd end = ReadWithPictures(
      reader, path, [&](CZR_VyrnProgress* progress) { return reader.ReadToJoin(path, *document, progress); });
  if (end == JobEnd::Failed) SayUnreadable(path);
  if (end != JobEnd::Done) return false;
  EditScope edit(*document, CZR_String(Text::kAddObject));
  reader.Join(*document, ReadFlags::ReplaceEmptyPage);
  ZR_AskForMissingImages(reader.GetMissingImages());
  ZR_AskForMissingFonts(*document);
  edit.Commit();
  SayWhatWasLeftOut(reader, path);
  if (reader.WasMirrored() && document->GetCutPlan().mirror == CutMirror())
    ZR_TellImport(Text::kNoLongerMirrored, path.GetFilename());
  return true;
}

bool ZR_Revert(Window& window) {
  CZR_VyrnDocument* const document = window.GetDocument();
  if (!document) return false;
  if (!ZR_WaitForFile(document->GetFilePath())) return false;
  if (document->GetFilePath().FileExists()) return ShowOrReload(window, *document);
  if (document->GetPageCount() == 0 || !MayGiveUpChanges()) return false;
  EditScope edit(*document, CZR_String(Text::kRevert));
  while (document->GetPageCount() > 0) document->DetachPage(*document->GetPage(0));
  document->AddPage(ZR_MakePage(*document));
  return edit.Commit();
}

// True: another document has the same file, or the same name while neither has a file.
static bool IsTaken(Window& window, const CZR_VyrnDocument& document) {
  const CZR_Path& file = document.GetFilePath();
  if (!file.IsEmpty()) return window.GetDocuments().FindByPath(file);
  return std::ranges::any_of(window.GetDocuments().GetDocuments(), [&](const auto& other) {
    return other->GetFilePath().IsEmpty() && other->GetName() == document.GetName();
  });
}

Reopened ZR_OpenRecovered(Window& window, const CZR_Path& path) {
  std::unique_ptr<CZR_VyrnDocument> document = ReadProject(path);
  if (!document) return Reopened::No;
  const bool isWhole = !document->GetFilePath().IsEmpty();  // ReadProject takes the path away if it left things out
  document->ResetPathAndName();
  document->GetUndoManager().MarkChanged();
  const bool isKnown = CZR_VyrnVyrp::ReadOrigin(path, *document) && !IsTaken(window, *document);
  if (!isKnown) document->ResetPathAndName();
  CZR_VyrnDocument& shown = Show(window, std::move(document),
                                 isKnown ? CZR_VyrnDataList::Naming::AsItIs : CZR_VyrnDataList::Naming::Untitled);
  // A recovered document may crash the program when it is drawn. Until that is done, its recovery counts as failed.
  constexpr std::chrono::seconds kUntilItIsPainted{5};
  const CZR_Path folder = shown.GetUndoManager().GetFolder();
  ZR_BeginRecovery(folder);
  window.After(kUntilItIsPainted, [folder] { ZR_EndRecovery(folder); });
  return isWhole ? Reopened::Whole : Reopened::InPart;
}

// Whether the window has the only copy of something: there are unsaved changes, or the file is gone, or its server is
// away.
static bool IsOnlyHere(CZR_VyrnDocument& document) {
  const CZR_Path& path = document.GetFilePath();
  return document.GetUndoManager().HasUnsavedChanges() ||
         (!path.IsEmpty() && !(ZR_AnswersAtOnce(path) && path.FileExists()));
}

// Whether the document can be closed without a question. Notes of a cut are saved first, except in a file that was only
// opened and cut: it may be somebody else's, or hold what this version does not know.
static bool HasAllInFile(CZR_VyrnDocument& document) {
  const bool savesNotes = document.GetCutPlan().isNoted && document.GetUndoManager().keepsNotes;
  return !IsOnlyHere(document) && (!savesNotes || ZR_SaveNotes(document));
}

static bool MayClose(Window& window, CZR_VyrnDocument& document) {
  if (HasAllInFile(document)) return true;
  if (&document != window.GetDocument()) window.SelectDocument(PlaceOf(window, document));
  window.BringToFront();
  CZR_MessageBox box{.flags = ZR_MB_SAVEDONTSAVE | ZR_MB_ICONWARNING, .title = CZR_String(Text::kSaveChanges)};
  box.text = ZR_FormatText(CZR_String(Text::kAskSaveChanges), document.GetName());
  const Code answer = box.Show();
  if (answer == Answer::kCancel) return false;
  return answer != Answer::kOk || ZR_Save(window);
}

static void Close(Window& window) {
  window.SelectTool(ToolId::Arrow);
  window.CloseDocument();
}

bool ZR_CloseDocument(Window& window) {
  CZR_VyrnDocument* const document = window.GetDocument();
  if (!document) return true;
  if (!MayClose(window, *document)) return false;
  Close(window);
  return true;
}

namespace {

// Which of several projects are saved before they go.
class SaveSeveral : public CZR_Dialog {
 public:
  explicit SaveSeveral(std::vector<CZR_VyrnDocument*>& changed) : m_changed(changed) {}  // keeps those to be saved
  bool OnCommand(Code command) override {
    if (command == Answer::kOk) KeepTicked();
    if (command != Answer::kNo) return CZR_Dialog::OnCommand(command);
    m_changed.clear();
    EndDialog(command);
    return true;
  }

 private:
  void InitControls() override {
    AttachControls({{"lvFl"_code, &m_list}});
    for (const CZR_VyrnDocument* const document : m_changed)
      m_list.InsertRow({.cells = {{.text = document->GetName(), .check = true}}});
  }

  void KeepTicked() {
    for (int row = m_list.GetRowCount(); row-- > 0;)
      if (!*m_list.GetRow(row)->cells[0].check) m_changed.erase(m_changed.begin() + row);
  }

  std::vector<CZR_VyrnDocument*>& m_changed;
  CZR_ControlListView m_list;
};

}  // namespace

static bool MayCloseAll(Window& window, std::vector<CZR_VyrnDocument*> documents) {
  std::erase_if(documents, [](CZR_VyrnDocument* document) { return HasAllInFile(*document); });
  if (documents.size() < 2) return documents.empty() || MayClose(window, *documents[0]);
  window.BringToFront();
  if (SaveSeveral(documents).DoModal("CZRNS_VyrnSaveSeveralWindowController") == Answer::kCancel) return false;
  return std::ranges::all_of(documents, [&window](CZR_VyrnDocument* document) {
    if (document != window.GetDocument()) window.SelectDocument(PlaceOf(window, *document));
    return ZR_Save(window);
  });
}

// Asks about all documents before the first one is closed: if the user cancels, all stay open.
bool ZR_CloseAllDocuments(Window& window) {
  std::vector<CZR_VyrnDocument*> documents;
  for (const auto& document : window.GetDocuments().GetDocuments()) documents.push_back(document.get());
  if (!MayCloseAll(window, std::move(documents))) return false;
  while (window.GetDocument()) Close(window);
  return true;
}
