#include "app/documents/Save.h"

#include <unistd.h>

#include <filesystem>

#include "app/VyrnWorkspaceDialog.h"
#include "app/documents/RecentFiles.h"
#include "app/documents/Texts.h"
#include "core/MessageBox.h"
#include "core/settings/groups/FileSettings.h"
#include "core/threads/Job.h"
#include "document/undo/UndoManager.h"
#include "library/FileTags.h"
#include "library/dialogs/LibraryWindow.h"
#include "project/ProjectFile.h"
#include "ui/windows/FileDialog.h"

static constexpr std::string_view kEnding = "vyrp5";

// Null: nobody knows.
static TextId WhyNotWritten(const CZR_Path& path) {
  constexpr std::uintmax_t kNearlyFull = 1 << 20;  // bytes: a project is rarely smaller than what is left then
  const std::string folder = path.GetFolder().IsEmpty() ? "." : std::string(path.GetFolder().GetPath());
  std::error_code error;
  if (!std::filesystem::is_directory(folder, error)) return Text::kNoSuchFolder;
  if (access(path.FileExists() ? path.GetPath().c_str() : folder.c_str(), W_OK) != 0) return Text::kNotAllowedThere;
  return std::filesystem::space(folder, error).available < kNearlyFull && !error ? Text::kDiskIsFull : TextId{};
}

static void SayNotWritten(const CZR_Path& path) {
  const TextId why = WhyNotWritten(path);
  const CZR_String text = ZR_FormatText(CZR_String(Text::kCannotWrite), path.GetPath());
  CZR_MessageBox{.flags = ZR_MB_OK | ZR_MB_ICONERROR,
                 .title = CZR_String(Text::kProduct),
                 .text = why == TextId{} ? text : CZR_String(text + "\n" + CZR_String(why))}
      .Show();
}

bool ZR_SaveTo(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path) {
  if (!window.GetDocument()) return false;
  CZR_VyrnDocument& document = *window.GetDocument();
  const WriteFlags flags = WriteFlags::Thumbnail |
                           (ZR_Settings<FileSettings>().embed_image_vyrp ? WriteFlags::None : WriteFlags::LinkImages);
  const JobEnd end = ZR_RunJob(CZR_String(Text::kSaving), [&](CZR_VyrnProgress& progress) {
    return CZR_VyrnVyrpWriter().Write(path, document, flags, nullptr, &progress);
  });
  if (end == JobEnd::Failed) SayNotWritten(path);
  if (end != JobEnd::Done) return false;
  document.GetUndoManager().MarkSaved();
  document.SetFilePath(path);
  document.GetUndoManager().fileStamp = ZR_GetFileStamp(path);
  document.GetUndoManager().Autosave();  // recovery knows its name and its file
  ZR_RecentFiles().Add(path);
  ZR_ShowSavedProject(path);
  window.Changed(Change::Documents);
  return true;
}

// Proposes its name, which need not be one for files: "Cards 5/7".
static bool AskForFile(CZR_VyrnWorkspaceDialog& window) {
  CZR_VyrnDocument* const document = window.GetDocument();
  CZR_String name = document->GetFilePath().IsEmpty() ? document->GetName() : document->GetFilePath().GetStem();
  name.ReplaceAll("/", "-");
  CZR_FileDialogParams params{.name = name + "." + std::string(kEnding)};
  params.folder =
      document->GetFilePath().FileExists() ? document->GetFilePath().GetFolder() : ZR_RecentFiles().GetFolder();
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

// Somebody else has written the file, or another copy of the program.
static bool SaveOverOthers(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path) {
  const CZR_MessageBox box{.flags = ZR_MB_YESNOCANCEL | ZR_MB_ICONWARNING,
                           .title = CZR_String(Text::kSaveChanges),
                           .text = ZR_FormatText(CZR_String(Text::kChangedByOthers), path.GetFilename()),
                           .ok = CZR_String(Text::kOverwrite),
                           .no = CZR_String(Text::kSaveUnderOtherName)};
  const Code answer = box.Show();
  if (answer == "No!!"_code) return ZR_SaveAs(window);
  return answer == "ok  "_code && ZR_SaveTo(window, path);
}

bool ZR_Save(CZR_VyrnWorkspaceDialog& window) {
  CZR_VyrnDocument* const document = window.GetDocument();
  if (!document) return false;
  const CZR_Path path = document->GetFilePath();
  if (!path.FileExists() || !ZR_IsEqualNoCase(path.GetExtension(), kEnding)) return AskForFile(window);
  const bool isAsLeft =
      !document->GetUndoManager().fileStamp.IsOfFile() || document->GetUndoManager().fileStamp == ZR_GetFileStamp(path);
  return isAsLeft ? ZR_SaveTo(window, path) : SaveOverOthers(window, path);
}

bool ZR_SaveAs(CZR_VyrnWorkspaceDialog& window) { return window.GetDocument() && AskForFile(window); }

void ZR_TakeTags(CZR_VyrnWorkspaceDialog& window, const CZR_Path& file) {
  CZR_VyrnDocument* const document = window.GetDocuments().FindByPath(file);
  const std::optional<ProjectNotes> notes = document ? ZR_ReadProjectTags(file) : std::nullopt;
  if (!notes) return;
  CZR_VyrnProjectHelp& help = document->projectHelp;
  help.title = notes->tags.title;
  help.author = notes->tags.artist;
  help.category = notes->tags.category;
  help.description = notes->tags.description;
  for (std::size_t i = 0; i < std::size(help.keywords); ++i) help.keywords[i] = notes->tags.GetKeyword(i);
  document->GetUndoManager().fileStamp = ZR_GetFileStamp(file);
}
