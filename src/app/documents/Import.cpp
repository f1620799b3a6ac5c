#include "app/documents/Import.h"

#include "app/VyrnWorkspaceDialog.h"
#include "app/dialogs/VyrnImportDialog.h"
#include "app/documents/OpenClose.h"
#include "app/documents/RecentFiles.h"
#include "app/documents/Texts.h"
#include "core/FileTypes.h"
#include "core/MessageBox.h"
#include "core/files/VyrnAppFolders.h"
#include "core/files/ZipArchive.h"

using Window = CZR_VyrnWorkspaceDialog;

namespace {

bool Import(Window& window, const CZR_Path& path) {
  CZR_String ending = path.GetExtension();
  ending.MakeLower();
  const auto importer = ZR_Importers().find(ending);
  if (importer == ZR_Importers().end()) {
    ZR_MessageBoxById(Text::kCannotOpenKind, path.GetFilename());
    return false;
  }
  ObjectPtr object;
  const JobEnd end = ZR_RunJob(CZR_String(Text::kImporting), [&](CZR_VyrnProgress& progress) {
    object = importer->second(path, progress);
    return object != nullptr;
  });
  if (end == JobEnd::Cancelled) return false;
  if (!object) {
    ZR_MessageBoxById(Text::kCannotRead, path.GetFilename());
    return false;
  }
  if (!window.GetCurrentPage()) window.NewDocument();
  return window.AddObjectToPage(std::move(object));
}

// Collections of designs that some makers sell; no other archive is for us.
bool IsCollection(const CZR_Path& archive, const std::vector<CZR_String>& members) {
  const auto isMaker = [](CZR_String name) {
    name.MakeLower();
    return name.Contains("svgcuts") || name.Contains("3dsvg");
  };
  return !members.empty() &&
         (isMaker(archive.GetFilename()) || std::ranges::any_of(members, [&](const CZR_String& member) {
            const std::vector<CZR_String> parts = member.Split("/\\");
            return !parts.empty() && isMaker(parts[0]);
          }));
}

// Into the user's designs, in a folder of its own.
bool UnpackCollection(Window& window, const CZR_Path& archive) {
  if (!IsCollection(archive, ZR_ListArchive(archive))) {
    ZR_MessageBoxById(Text::kCannotOpenKind, archive.GetFilename());
    return false;
  }
  const CZR_Path& designs = GetAppFolders()[AppFolder::MyDesigns];
  CZR_Path folder = CZR_Path().SetInFolder(archive.GetStem(), designs);
  for (int copy = 2; folder.FileExists(); ++copy)
    folder.SetInFolder(ZR_FormatText("%s %d", archive.GetStem(), copy), designs);
  const JobEnd end = ZR_RunJob(CZR_String(Text::kImporting), [&](CZR_VyrnProgress& progress) {
    return designs.CreateFolder() && ZR_ExtractArchive(archive, folder, &progress);
  });
  if (end == JobEnd::Cancelled) return false;
  if (end == JobEnd::Failed) {
    ZR_MessageBoxById(Text::kCannotRead, archive.GetFilename());
    return false;
  }
  window.SetStatusText(ZR_FormatText(CZR_String(Text::kDesignsAreIn), folder.GetPath()));
  return true;
}

}  // namespace

std::map<CZR_String, Importer>& ZR_Importers() {
  static std::map<CZR_String, Importer> importers;
  return importers;
}

bool ZR_OpenFile(Window& window, const CZR_Path& path) {
  const FileType* const type = ZR_FindFileType(path.GetExtension());
  if (type && type->kind == FileKind::Project) return ZR_OpenProject(window, path);
  if (type && type->kind == FileKind::Archive) return UnpackCollection(window, path);
  return Import(window, path);
}

void ZR_ShowOpenDialog(Window& window) {
  CZR_FileDialogParams params{.folder = ZR_RecentFiles().GetFolder()};
  params.filters.AddFilterPatterns("All Zandrel Projects",
                                   {"*.vyrp6", "*.vyrp5", "*.vyrp4", "*.vyrp3", "*.vyrp2", "*.vyrp"});
  for (const char* const pattern : {"*.vyrp6", "*.vyrp5", "*.vyrp4", "*.vyrp3", "*.vyrp2", "*.vyrp"})
    params.filters.AddFilter(pattern);
  params.filters.AddAllFiles();
  for (const CZR_Path& path : ZR_OpenFiles(params).paths) ZR_OpenProject(window, path);
}

void ZR_ShowImportDialog(Window& window) {
  for (const CZR_Path& path : CZR_VyrnImportDialog().Show()) {
    const FileType* const type = ZR_FindFileType(path.GetExtension());
    if (type && type->kind == FileKind::Project) {
      ZR_MergeProject(window, path);
    } else {
      ZR_OpenFile(window, path);
    }
  }
}

void ZR_ShowImageDialog(Window& window) {
  CZR_FileDialogParams params{.title = CZR_String(Text::kImportImage)};
  params.filters.AddFilterPatterns("All Images", {"*.bmp", "*.gif", "*.jpg", "*.jpeg", "*.png", "*.tif", "*.tiff"});
  for (const char* const pattern : {"*.bmp", "*.gif", "*.jpg", "*.png", "*.tiff"}) params.filters.AddFilter(pattern);
  params.filters.AddAllFiles();
  for (const CZR_Path& path : ZR_OpenFiles(params).paths) Import(window, path);
}
