/*
 * Collects all drawings first, then converts them one by one, so that progress has a known total.
 * AddFolder and AddFile call each other, as a folder can hold archives and an unpacked archive is
 * a folder. The unpacked folders must last until the conversion is over, so the destructor deletes
 * them.
 */
#include "formats/craft/VyrnBatchFcmConverter.h"

#include <filesystem>

#include "core/files/ZipArchive.h"
#include "core/text/Ascii.h"
#include "formats/craft/Writers.h"
#include "formats/svg/VyrnObjectImporterSvg.h"

namespace fs = std::filesystem;
using Converter = CZR_VyrnBatchFcmConverter;

Converter::CZR_VyrnBatchFcmConverter(CZR_VyrnBatchFcmParams params, CZR_VyrnProgress& progress)
    : m_params(std::move(params)), m_progress(progress) {}

Converter::~CZR_VyrnBatchFcmConverter() {
  for (const CZR_Path& folder : m_unpacked) folder.DeleteFile();
}

Converter::Result Converter::Run(const CZR_PathList& items) {
  for (const CZR_Path& item : items) {
    if (item.IsDirectory()) {
      AddFolder(item, m_params.withSubfolders, 0);
    } else {
      AddFile({item, CZR_Path(item.GetFilename())}, 0);
    }
  }
  // After Cancel this still counts all that were collected; those not reached are not listed as
  // failed.
  Result result{.found = std::ssize(m_sources)};
  for (long i = 0; i < result.found && !m_progress.IsCancelled(); ++i) {
    m_progress.SetProgress(i, result.found);
    m_progress.SetStatus(m_sources[i].file.GetFilename());
    if (!ConvertFile(m_sources[i])) result.failed.push_back(m_sources[i].below);
  }
  return result;
}

// Links to folders are not followed: they may lead round in a circle.
void Converter::AddFolder(const CZR_Path& folder, bool withSubfolders, int archivesAround) {
  const fs::path root(folder.GetPath().c_str());
  std::vector<fs::path> files;
  std::error_code error, ignored;
  // With an error code nothing is thrown: a folder that cannot be opened gives the end at once,
  // and so no files.
  fs::recursive_directory_iterator entry(root, fs::directory_options::skip_permission_denied, error);
  for (; entry != fs::end(entry) && !m_progress.IsCancelled(); entry.increment(error)) {
    if (!withSubfolders) entry.disable_recursion_pending();
    if (entry->is_regular_file(ignored)) files.push_back(entry->path());
  }
  // The order of a directory is unspecified. Sorting makes it repeatable which of two equal names
  // is changed.
  std::ranges::sort(files);
  for (const fs::path& file : files)
    AddFile({CZR_Path(file.native()), CZR_Path(file.lexically_relative(root).native())}, archivesAround);
}

void Converter::AddFile(const Source& source, int archivesAround) {
  constexpr int kMostArchivesAround = 1;
  const CZR_String ending = ZR_Lower(source.file.GetExtension());
  if (ending == "svg" || ending == "svgz") m_sources.push_back(source);
  // An archive within an archive is still opened, as 1 lies around it; one deeper, with 2, is
  // passed over.
  if (ending != "zip" || archivesAround > kMostArchivesAround || !ZR_IsArchiveOf(source.file, "svgcuts")) return;
  const CZR_Path folder = CZR_Path().SetInTemporaryFolder(ZR_FormatText("zip%d", m_unpacked.size()));
  if (!ZR_ExtractArchive(source.file, folder, &m_progress)) return m_sources.push_back(source);  // it fails in its turn
  m_unpacked.push_back(folder);
  AddFolder(folder, true, archivesAround + 1);
}

bool Converter::ConvertFile(const Source& source) {
  CZR_VyrnObjectImporterSvg importer(m_params.svgDpi);
  importer.m_progress = &m_progress;
  const ObjectPtr design = importer.Import(source.file, ImportFlags::None);
  // A drawing that came with a problem counts as failed too, and is not written.
  if (!design || importer.m_report.problem != TextId{}) return false;
  CZR_Path name = m_params.keepsFolders ? source.below : CZR_Path(source.below.GetFilename());
  // The extension goes before the name is made unique, or a.svg and a.svgz would both become
  // a.fcm.
  const CZR_Path target =
      CZR_Path().SetInFolder(m_names.MakeUniqueName(name.SetExtension("").GetPath()) + ".fcm", m_params.output);
  std::error_code error;
  // Needed where folders are kept. An error here is not looked at, as the result of writing
  // decides.
  fs::create_directories(target.GetFolder().GetPath().c_str(), error);
  return ZR_WriteAsFcm(*design, target);
}
