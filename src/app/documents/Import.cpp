#include "app/documents/Import.h"

#include "app/VyrnWorkspaceDialog.h"
#include "app/dialogs/VyrnImportDialog.h"
#include "app/documents/FilePreviews.h"
#include "app/documents/NewProject.h"
#include "app/documents/OpenClose.h"
#include "app/documents/Texts.h"
#include "app/documents/VyrnRecentFiles.h"
#include "canvas/VyrnControlMatUI.h"
#include "core/FileTypes.h"
#include "core/MessageBox.h"
#include "core/files/AtomicFile.h"
#include "core/files/WaitForFile.h"
#include "core/files/ZipArchive.h"
#include "core/settings/groups/FileSettings.h"
#include "core/threads/Job.h"
#include "document/objects/VyrnObject.h"
#include "document/verbs/Arrange.h"
#include "formats/base/Formats.h"
#include "formats/dialogs/VyrnImportPdfDialog.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "library/VyrnMyLibraryManager.h"
#include "library/dialogs/Placing.h"
#include "online/dialogs/Store.h"
#include "panels/sections/VyrnPropertiesSectionUI4Hints.h"
#include "raster/dialogs/ImageFilePanel.h"
#include "workspace/DisplayUnit.h"
#include "workspace/LargeWork.h"

using Window = CZR_VyrnWorkspaceDialog;

namespace {

ImportPlace GetPlace(Window& window) {
  const CZR_VyrnDocument* const document = window.GetDocument();
  // Without a project, one is begun for the drawing.
  const NewProject next = document ? NewProject() : NewProject::FromSettings();
  const CZR_DoubleRect reach = ZR_GetOrientedUsableArea(document ? document->GetMat() : next.mat);
  return {document ? ZR_GetDisplayUnit(window) : next.unit, {reach.Width(), reach.Height()}};
}

// Not for jobs: it asks the view of the mat.
Point FindPlace(Window& window, const CZR_VyrnObject& object, const ImportReport& report) {
  const CZR_DoubleRect reach = ZR_GetOrientedUsableArea(window.GetDocument()->GetMat());
  const bool isInPlace = report.isOnMat && ZR_ScaledBox(reach, kUnitsPerInch).Contains(object.GetBounds());
  return isInPlace ? object.GetPosition() : window.FindPlace({}, object);
}

// Adds an imported object to the page. False: the user has cancelled.
bool Place(Window& window, const CZR_Path& file, ObjectPtr object, const CZR_VyrnObjectImporter& importer) {
  const bool needsDocument = !window.GetCurrentPage();
  if (needsDocument) window.NewDocument();
  const ImportReport& report = importer.m_report;
  CZR_VyrnObjectImporter::TakeIn(*object, file, report);
  if (report.unstatedSize) ZR_ShrinkToMat(window.GetDocument()->GetMat(), *report.unstatedSize, *object);
  const CZR_String note = ZR_NoteImport(report, object->GetSize(), ZR_GetDisplayUnit(window));
  const Point place = FindPlace(window, *object, report);
  const JobEnd end = ZR_RunEdit(*window.GetDocument(), CZR_String(Text::kAddObject), [&] {
    if (place != object->GetPosition()) object->SetPosition(place.x, place.y);
    window.AddObjectToPage(std::move(object), {Placing::AsItIs});
    importer.AdjustPage(*window.GetCurrentPage());
    return true;
  });
  if (end != JobEnd::Done && needsDocument) window.CloseDocument();
  if (end == JobEnd::Done && !note.empty()) window.ShowNote(note);
  return end == JobEnd::Done;
}

// Runs `read` as a job. False: the user has cancelled, or was told why it has failed.
bool Read(const CZR_Path& path, CZR_VyrnObjectImporter& importer, const std::function<bool()>& read) {
  const JobEnd end = ZR_RunJob(CZR_String(Text::kImporting), [&](CZR_VyrnProgress& progress) {
    importer.m_progress = &progress;
    return ZR_WorkUntilCancelled(progress, read);
  });
  importer.m_progress = nullptr;
  if (end == JobEnd::Failed) {
    CZR_String text = ZR_FormatText(CZR_String(Text::kCannotRead), path.GetFilename());
    if (const CZR_String reason = ZR_SayWhyUnreadable(path); !reason.empty()) text += "\n" + reason;
    ZR_TellImports(std::array<CZR_String, 1>{text + ZR_ListFaults(path, importer.m_report)});
  }
  return end == JobEnd::Done;
}

bool SayItFailed(TextId why, const CZR_Path& path) {
  ZR_TellImport(why, path.GetFilename());
  return false;
}

bool Import(Window& window, const CZR_Path& path, ImportFlags flags) {
  const Importer* const row = ZR_FindImporter(path);
  if (!row) return SayItFailed(Text::kCannotOpenKind, path);
  const std::unique_ptr<CZR_VyrnObjectImporter> importer = row->make();
  importer->m_place = GetPlace(window);
  if (row->ask && !row->ask(path, *importer)) return false;
  ObjectPtr object;
  long pages = 1;
  // Reads the drawing. Of a file with several pages, it only finds out how many there are.
  const auto readWhole = [&] {
    pages = importer->GetPageCount(path);
    if (pages < 2) object = importer->Import(path, flags);
    return pages > 1 || object;
  };
  // Called by the dialog that asks for a page, each time the user chooses one.
  const auto readPage = [&](long page, ImportFlags more) {
    return Read(path, *importer, [&] {
      object = importer->ImportPage(path, page, flags | more);
      return object != nullptr;
    });
  };
  if (!Read(path, *importer, readWhole)) return false;
  if (pages > 1 && !CZR_VyrnImportPdfDialog(path, pages, row->make, readPage).Ask()) return false;
  if (!Place(window, path, std::move(object), *importer)) return false;
  ZR_TellImports(std::array{ZR_DescribeImport(path, importer->m_report)});
  return true;
}

// The site that sold an archive of designs, told by the archive's own name, else by names inside. Empty: none that is
// known.
std::string_view FindCollection(const CZR_Path& archive) {
  CZR_String name = archive.GetFilename();
  name.MakeLower();
  std::string_view found;
  for (const std::string_view site : kCollections) {
    CZR_String mark(site);
    mark.MakeLower();
    if (!ZR_IsArchiveOf(archive, mark)) continue;
    if (name.Contains(mark)) return site;
    if (found.empty()) found = site;
  }
  return found;
}

// If all files of an archive are in one folder, that takes the place of the folder around it. Returns the folder with
// the files.
CZR_Path LiftSingleFolder(const CZR_Path& folder) {
  CZR_PathList inside = folder.GetChildPaths();
  if (inside.size() != 1 || !inside.front().IsDirectory()) return folder;
  const CZR_Path target = CZR_Path(folder).ReplaceFilename(inside.front().GetFilename());
  CZR_Path lifted(ZR_MakeNameBeside(folder.GetPath()));
  if ((target != folder && target.FileExists()) || !inside.front().MoveFileTo(lifted, false)) return folder;
  folder.DeleteFolder(false);
  lifted.MoveFileTo(target, false);
  return lifted;
}

// Unpacks an archive of designs into the library, to a folder of its own among those of the same site. Any other
// archive may hold whatever there is, and has no place there: the user is told to unpack it himself.
bool UnpackCollection(Window& window, const CZR_Path& archive) {
  const std::string_view site = FindCollection(archive);
  if (site.empty()) return SayItFailed(Text::kUnpackFirst, archive);
  const CZR_Path designs = ZR_GetCollectionFolder(site);
  CZR_Path folder = CZR_Path().SetInFolder(archive.GetStem(), designs);
  for (int copy = 2; folder.FileExists(); ++copy)
    folder.SetInFolder(ZR_FormatText("%s %d", archive.GetStem(), copy), designs);
  const JobEnd end = ZR_RunJob(CZR_String(Text::kImporting), [&](CZR_VyrnProgress& progress) {
    return designs.CreateFolder() && ZR_ExtractArchive(archive, folder, &progress);
  });
  if (end == JobEnd::Cancelled) return false;
  if (end == JobEnd::Failed) return SayItFailed(Text::kCannotRead, archive);
  folder = LiftSingleFolder(folder);
  CZR_VyrnMyLibraryManager& library = ZR_Library(Library::Designs);
  library.LoadFolder(*CZR_VyrnFileEntry::MakeFolder(FolderKind::Plain, folder));
  library.m_OnChange.Fire(folder);
  window.ShowNote(ZR_FormatText(CZR_String(Text::kDesignsAreIn), folder.GetPath()));
  return true;
}

}  // namespace

bool ZR_OpenFile(Window& window, const CZR_Path& path) {
  const FileType* const type = ZR_FindFileType(path.GetExtension());
  if (type && type->kind == FileKind::Project) return ZR_OpenProject(window, path);
  if (!ZR_WaitForFile(path)) return false;
  if (type && type->kind == FileKind::Archive) return UnpackCollection(window, path);
  if (type && type->kind == FileKind::Design) return ZR_OpenDesignFile(window, path);
  if (type && type->kind == FileKind::Order) return ZR_OpenOrderFile(path);
  return Import(window, path, ImportFlags::None);
}

void ZR_OpenTogether(Window& window, const CZR_PathList& paths) {
  ZR_TellTogether([&] {
    for (const CZR_Path& path : paths) ZR_OpenFile(window, path);
  });
}

bool ZR_ImportImage(Window& window, const CZR_Path& path) {
  return ZR_WaitForFile(path) && Import(window, path, ImportFlags::AsPicture);
}

static CZR_PathList ChooseFiles(CZR_FileDialogParams params) {
  const FilePreviews previews;
  params.multiple = true;
  if (ZR_Settings<FileSettings>().show_vyrp_preview && !ZR_Settings<FileSettings>().disable_open_preview)
    params.preview = previews.GetReader();
  return CZR_VyrnImportDialog().Show(params);
}

void ZR_ShowOpenDialog(Window& window) {
  ZR_OpenTogether(window, ChooseFiles({.folder = ZR_RecentFiles().GetFolder()}));
}

void ZR_ShowImportDialog(Window& window) {
  window.GetSideBar().ShowHint(Hint::Import);
  static CZR_Path folder;  // of the last drawing: projects lie elsewhere
  const CZR_PathList files = ChooseFiles({.title = CZR_String(Text::kImport), .folder = folder});
  if (!files.empty()) folder = files.front().GetFolder();
  ZR_TellTogether([&] {
    for (const CZR_Path& path : files) {
      const FileType* const type = ZR_FindFileType(path.GetExtension());
      if (type && type->kind == FileKind::Project) {
        ZR_MergeProject(window, path);
      } else {
        ZR_OpenFile(window, path);
      }
    }
  });
}

void ZR_ShowImageDialog(Window& window) {
  const CZR_PathList files = ZR_ChooseImageFiles();
  ZR_TellTogether([&] {
    for (const CZR_Path& path : files) ZR_ImportImage(window, path);
  });
}
