// The kinds of files that come in and go out, a row each. ZR_AddFileFormats (project/) brings the rows; the front adds
// their questions.
#pragma once

#include <functional>
#include <map>

#include "core/files/WriteResult.h"
#include "formats/base/PlotOptions.h"
#include "formats/base/VyrnObjectImporter.h"
#include "output/VyrnImageExportOptions.h"

struct Importer {
  std::function<std::unique_ptr<CZR_VyrnObjectImporter>()> make{};
  // Before the job, on the main thread: sets the importer up with the user's answers. False: cancelled.
  std::function<bool(const CZR_Path& file, CZR_VyrnObjectImporter& importer)> ask{};
  bool onlyAdvises = false;  // cannot read it, and says how to save it otherwise
};

enum class ExportParts { All, Selected };

// Made on the main thread, for one file.
struct ExportAnswers {
  ExportAnswers(ExportParts which = ExportParts::All, const PlotOptions& how = {}) : parts(which), plot(how) {}

  ExportParts parts;
  PlotOptions plot;
  CZR_VyrnImageExportOptions stored{};  // as the user has chosen last: ZR_ExportTo fills it in
};

struct Exporter {
  // On a worker.
  std::function<WriteResult(const CZR_VyrnPage& page, const CZR_Path& file, const ExportAnswers& answers)> write{};
  // Stores what is to be kept for the next time. None: cancelled.
  std::function<std::optional<ExportAnswers>(const CZR_VyrnPage& page)> ask{};
  decltype(write) writeTiles{};                               // a file for each of the page's tiles; few have it
  std::function<bool(const CZR_VyrnPage& page)> findsCuts{};  // of one that cutters follow: false, if it would be empty
};

// By the ending of the file's type (core/FileTypes.h): "jpg" serves "jpeg", too.
std::map<CZR_String, Importer>& ZR_Importers();
std::map<CZR_String, Exporter>& ZR_Exporters();
const Importer* ZR_FindImporter(const CZR_Path& file);  // pictures by their content, too; null: there is none
const Exporter* ZR_FindExporter(const CZR_Path& file);

// The row of a format that is one function. The importer is there for Cancel and the report.
using ImportFunction =
    std::function<ObjectPtr(const CZR_Path& file, ImportFlags flags, CZR_VyrnObjectImporter& importer)>;
Importer ZR_ImporterOf(ImportFunction read);
