#include "app/documents/Save.h"

#include "app/VyrnWorkspaceDialog.h"
#include "app/documents/RecentFiles.h"
#include "app/documents/Texts.h"
#include "core/MessageBox.h"
#include "core/settings/VyrnAppSettings.h"
#include "core/threads/Job.h"
#include "document/undo/UndoManager.h"
#include "library/dialogs/LibraryWindow.h"
#include "project/ProjectFile.h"
#include "ui/windows/FileDialog.h"

static constexpr std::string_view kEnding = "vyrp5";
static constexpr std::size_t kLongestName = 61;

bool ZR_SaveTo(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path) {
  if (!window.GetDocument()) return false;
  CZR_VyrnDocument& document = *window.GetDocument();
  const WriteFlags flags =
      WriteFlags::Thumbnail | (ZR_AppSettings().embed_image_vyrp ? WriteFlags::None : WriteFlags::LinkImages);
  const auto write = [&](CZR_VyrnProgress&) { return CZR_VyrnVyrpWriter().Write(path, document, flags); };
  if (ZR_RunJob(CZR_String(Text::kSaving), write) != JobEnd::Done) {
    ZR_MessageBoxById(Text::kCannotWrite, path.GetPath());
    return false;
  }
  document.GetUndoManager().MarkSaved();
  document.SetFilePath(path);
  ZR_RecentFiles().Add(path);
  ZR_ShowSavedProject(path);
  window.Changed(Change::Documents);
  return true;
}

static bool AskForFile(CZR_VyrnWorkspaceDialog& window, const CZR_String& name) {
  CZR_VyrnDocument* const document = window.GetDocument();
  CZR_FileDialogParams params{.name = name};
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

bool ZR_Save(CZR_VyrnWorkspaceDialog& window) {
  CZR_VyrnDocument* const document = window.GetDocument();
  if (!document) return false;
  const CZR_Path path = document->GetFilePath();
  if (path.FileExists() && ZR_IsEqualNoCase(path.GetExtension(), kEnding)) return ZR_SaveTo(window, path);
  const CZR_String name = path.IsEmpty() ? document->GetName() : path.GetStem();
  return AskForFile(window, name + "." + std::string(kEnding));
}

bool ZR_SaveAs(CZR_VyrnWorkspaceDialog& window) {
  if (!window.GetDocument()) return false;
  const CZR_Path path = window.GetDocument()->GetFilePath();
  const bool keepsName = path.FileExists() && path.GetFilename().size() <= kLongestName;
  return AskForFile(window, (keepsName ? path.GetStem() : CZR_String("Untitled")) + "." + std::string(kEnding));
}
