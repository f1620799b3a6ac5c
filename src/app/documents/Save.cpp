#include "app/documents/Save.h"

#include <algorithm>

#include "app/VyrnWorkspaceDialog.h"
#include "app/documents/Recovery.h"
#include "app/documents/Texts.h"
#include "app/documents/VyrnRecentFiles.h"
#include "core/MessageBox.h"
#include "core/files/FreeName.h"
#include "core/files/WaitForFile.h"
#include "core/settings/groups/FileSettings.h"
#include "core/threads/Job.h"
#include "document/VyrnPage.h"
#include "document/cut/CutPlan.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/UndoManager.h"
#include "library/FileTags.h"
#include "library/VyrnMyLibraryManager.h"
#include "library/dialogs/LibraryWindow.h"
#include "project/ProjectFile.h"
#include "ui/windows/FileDialog.h"
#include "workspace/LargeWork.h"

static constexpr std::string_view kEnding = "vyrp5";

static JobEnd Write(CZR_VyrnVyrpWriter& writer, CZR_VyrnDocument& document, const CZR_Path& path, WriteResult& result) {
  const WriteFlags flags = WriteFlags::Thumbnail |
                           (ZR_Settings<FileSettings>().embed_image_vyrp ? WriteFlags::None : WriteFlags::LinkImages);
  FileStamp stamp;
  const JobEnd end = ZR_RunJob(CZR_String(Text::kSaving), [&](CZR_VyrnProgress& progress) {
    return ZR_WorkUntilCancelled(progress, [&] {
      result = writer.Write(path, document, flags, nullptr, &progress);
      if (result) stamp = ZR_GetFileStamp(path);
      return bool(result);
    });
  });
  if (end != JobEnd::Done) return end;
  document.GetUndoManager().MarkSaved();
  // Each cut notes in the plan how it was done, such as its material. The file now has the notes of all cuts until now;
  // those of later ones are added when the document is closed.
  document.GetCutPlan().isNoted = false;
  document.GetUndoManager().keepsNotes = true;
  document.GetUndoManager().fileStamp = stamp;
  return end;
}

bool ZR_SaveTo(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path) {
  if (!window.GetDocument()) return false;
  CZR_VyrnDocument& document = *window.GetDocument();
  CZR_VyrnVyrpWriter writer;
  WriteResult result = WriteResult::kNotMade;
  const JobEnd end = Write(writer, document, path, result);
  if (end == JobEnd::Failed && writer.GetLostPicture())
    ZR_MessageBoxById(Text::kPictureIsLost, *writer.GetLostPicture());
  else if (end == JobEnd::Failed)
    ZR_TellNotWritten(path, result);
  if (end != JobEnd::Done) return false;
  document.SetFilePath(path);
  document.GetUndoManager().Autosave();  // from now on, recovery knows the document's name and file
  ZR_RecentFiles().Add(path);
  ZR_ShowSavedProject(path);
  ZR_ForgetRecovered(document);
  window.Changed(Change::Documents);
  return true;
}

bool ZR_SaveNotes(CZR_VyrnDocument& document) {
  const CZR_Path path = document.GetFilePath();
  if (!ZR_IsEqualNoCase(path.GetExtension(), kEnding) || !ZR_AnswersAtOnce(path)) return false;
  const FileStamp now = ZR_GetFileStamp(path);
  if (!now.IsOfFile() || now != document.GetUndoManager().fileStamp) return false;
  CZR_VyrnVyrpWriter writer;
  WriteResult result = WriteResult::kNotMade;
  if (Write(writer, document, path, result) != JobEnd::Done) return false;
  ZR_ShowSavedProject(path);
  return true;
}

// Without a name from the user, a project is called as the drawing that was imported first.
static CZR_String ProposeName(const CZR_VyrnDocument& document) {
  if (!document.GetFilePath().IsEmpty()) return document.GetFilePath().GetStem();
  const CZR_VyrnPage* const page = document.GetCurrentPage();
  if (page && CZR_VyrnDataList::IsUntitled(document)) {
    const auto objects = page->GetRoot().GetChildren();
    const auto drawing = std::ranges::find_if(objects, [](const ObjectPtr& object) { return ZR_IsFromFile(*object); });
    if (drawing != objects.end()) return CZR_Path((*drawing)->GetOwn(Attributes::Library)).GetStem();
  }
  return ZR_AsFileName(document.GetName());
}

// `besides`: somebody else has changed the file of the document, so a free name beside it is proposed.
static bool AskForFile(CZR_VyrnWorkspaceDialog& window, bool besides = false) {
  CZR_VyrnDocument* const document = window.GetDocument();
  const CZR_Path& file = document->GetFilePath();
  const bool isThere = ZR_AnswersAtOnce(file) && file.FileExists();
  CZR_FileDialogParams params{.name = ProposeName(*document) + "." + std::string(kEnding),
                              .folder = isThere ? file.GetFolder() : ZR_RecentFiles().GetFolder()};
  if (besides) params.name = ZR_FindFreeName(CZR_Path().SetInFolder(params.name, params.folder)).GetFilename();
  params.filters.AddFilter("*.vyrp5");
  const CZR_FileDialogResult chosen = ZR_SaveFile(params);
  if (chosen.paths.empty()) return false;
  // Two documents with one file would write over each other.
  const CZR_VyrnDocument* const other = window.GetDocuments().FindByPath(chosen.paths[0]);
  if (other && other != document) {
    ZR_MessageBoxById(Text::kOpenAlready, chosen.paths[0].GetFilename());
    return false;
  }
  return ZR_SaveTo(window, chosen.paths[0]);
}

// Asks what to do when somebody else, or another copy of the program, has written the file.
static bool SaveBesideOthers(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path) {
  const CZR_MessageBox box{.flags = ZR_MB_YESNOCANCEL | ZR_MB_ICONWARNING,
                           .title = CZR_String(Text::kSaveChanges),
                           .text = ZR_FormatText(CZR_String(Text::kChangedByOthers), path.GetFilename()),
                           .ok = CZR_String(Text::kSaveUnderOtherName),
                           .no = CZR_String(Text::kOverwrite)};
  const Code answer = box.Show();
  if (answer == Answer::kOk) return AskForFile(window, true);
  return answer == Answer::kNo && ZR_SaveTo(window, path);
}

bool ZR_Save(CZR_VyrnWorkspaceDialog& window) {
  CZR_VyrnDocument* const document = window.GetDocument();
  if (!document) return false;
  const CZR_Path path = document->GetFilePath();
  if (!ZR_IsEqualNoCase(path.GetExtension(), kEnding)) return AskForFile(window);
  if (!ZR_WaitForFile(path)) return false;
  const FileStamp now = ZR_GetFileStamp(path), before = document->GetUndoManager().fileStamp;
  if (!now.IsOfFile()) {
    ZR_MessageBoxById(Text::kSaveElsewhere, path.GetPath());
    return AskForFile(window);
  }
  return !before.IsOfFile() || before == now ? ZR_SaveTo(window, path) : SaveBesideOthers(window, path);
}

bool ZR_SaveAs(CZR_VyrnWorkspaceDialog& window) { return window.GetDocument() && AskForFile(window); }

void ZR_TakeTags(CZR_VyrnWorkspaceDialog& window, const TaggedProject& tagged) {
  CZR_VyrnDocument* const document = window.GetDocuments().FindByPath(tagged.file);
  const std::optional<ProjectNotes> notes = document ? ZR_ReadProjectTags(tagged.file) : std::nullopt;
  if (!notes) return;
  CZR_VyrnProjectHelp& help = document->projectHelp;
  help.title = notes->tags.title;
  help.author = notes->tags.artist;
  help.category = notes->tags.category;
  help.description = notes->tags.description;
  for (std::size_t i = 0; i < std::size(help.keywords); ++i) help.keywords[i] = notes->tags.GetKeyword(i);
  FileStamp& stamp = document->GetUndoManager().fileStamp;
  // Any other stamp means that somebody else has saved the file: Save will ask.
  if (stamp == tagged.before) stamp = ZR_GetFileStamp(tagged.file);
}

void ZR_FollowFile(CZR_VyrnWorkspaceDialog& window, const MovedFile& moved) {
  for (const auto& document : window.GetDocuments().GetDocuments()) {
    const CZR_String file = document->GetFilePath().GetPath();
    const bool isInside = file.starts_with(moved.from.GetPath() + "/");
    if (!isInside && document->GetFilePath() != moved.from) continue;
    document->SetFilePath(CZR_Path(moved.to.GetPath() + file.substr(moved.from.GetPath().size())));
    document->GetUndoManager().Autosave();
    ZR_RecentFiles().Remove(CZR_Path(file));
    ZR_RecentFiles().Add(document->GetFilePath());
  }
  window.Changed(Change::Documents);
}
