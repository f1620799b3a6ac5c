#include "formats/craft/BatchFcm.h"

#include <filesystem>

#include "core/files/ZipArchive.h"
#include "core/text/Ascii.h"
#include "core/text/UniqueNames.h"
#include "formats/craft/Writers.h"
#include "formats/svg/VyrnObjectImporterSvg.h"

namespace fs = std::filesystem;

namespace {

struct Source {
  CZR_Path file, below;  // `below`: relative to the folder or archive in which it was found
};

// Finds the drawings in folders and archives. What it has unpacked is deleted with it.
class Finder {
 public:
  explicit Finder(CZR_VyrnProgress& progress) : m_progress(progress) {}
  Finder(const Finder&) = delete;
  ~Finder() {
    for (const CZR_Path& folder : m_unpacked) folder.DeleteFile();
  }

  // Links to folders are not followed: they may lead round in a circle.
  void AddFolder(const CZR_Path& folder, bool withSubfolders, int archivesAround = 0) {
    const fs::path root(folder.GetPath().c_str());
    std::vector<fs::path> files;
    std::error_code error, ignored;
    fs::recursive_directory_iterator entry(root, fs::directory_options::skip_permission_denied, error);
    for (; entry != fs::end(entry) && !m_progress.IsCancelled(); entry.increment(error)) {
      if (!withSubfolders) entry.disable_recursion_pending();
      if (entry->is_regular_file(ignored)) files.push_back(entry->path());
    }
    std::ranges::sort(files);
    for (const fs::path& file : files)
      AddFile({CZR_Path(file.native()), CZR_Path(file.lexically_relative(root).native())}, archivesAround);
  }

  void AddFile(const Source& source, int archivesAround = 0) {
    constexpr int kMostArchivesAround = 1;  // an archive in an archive is opened, but none within that
    const CZR_String ending = ZR_Lower(source.file.GetExtension());
    if (ending == "svg" || ending == "svgz") found.push_back(source);
    if (ending != "zip" || archivesAround > kMostArchivesAround || !ZR_IsArchiveOf(source.file, "svgcuts")) return;
    const CZR_Path folder = CZR_Path().SetInTemporaryFolder(ZR_FormatText("zip%d", m_unpacked.size()));
    // A damaged archive is listed like a drawing, and then fails like one.
    if (!ZR_ExtractArchive(source.file, folder, &m_progress)) return found.push_back(source);
    m_unpacked.push_back(folder);
    AddFolder(folder, true, archivesAround + 1);
  }

  std::vector<Source> found{};

 private:
  CZR_VyrnProgress& m_progress;
  CZR_PathList m_unpacked{};  // temporary folders
};

}  // namespace

BatchFcmResult ZR_ConvertToFcm(const CZR_PathList& items, const CZR_VyrnBatchFcmParams& params,
                               CZR_VyrnProgress& progress) {
  Finder finder(progress);
  for (const CZR_Path& item : items) {
    if (item.IsDirectory()) {
      finder.AddFolder(item, params.withSubfolders);
    } else {
      finder.AddFile({item, CZR_Path(item.GetFilename())});
    }
  }
  UniqueNames names;
  const auto convert = [&](const Source& source) {
    CZR_VyrnObjectImporterSvg importer(params.svgDpi);
    importer.m_progress = &progress;
    const ObjectPtr design = importer.Import(source.file, ImportFlags::None);
    if (!design || importer.m_report.problem != TextId{}) return false;
    CZR_Path name = params.keepsFolders ? source.below : CZR_Path(source.below.GetFilename());
    const CZR_String unique = names.MakeUniqueName(name.SetExtension("").GetPath());
    const CZR_Path target = CZR_Path().SetInFolder(unique + ".fcm", params.output);
    std::error_code error;
    fs::create_directories(target.GetFolder().GetPath().c_str(), error);
    return ZR_WriteAsFcm(*design, target);
  };
  BatchFcmResult result{.found = std::ssize(finder.found)};
  for (long i = 0; i < result.found && !progress.IsCancelled(); ++i) {
    progress.SetProgress(i, result.found);
    progress.SetStatus(finder.found[i].file.GetFilename());
    if (!convert(finder.found[i])) result.failed.push_back(finder.found[i].below);
  }
  return result;
}
