// The formats that can be imported and exported, a row each. ZR_AddFileFormats (project/) adds the rows, and the front
// adds the questions that they ask.
#pragma once

#include <functional>
#include <map>

#include "core/files/WriteResult.h"
#include "formats/base/PlotOptions.h"
#include "formats/base/VyrnObjectImporter.h"
#include "output/VyrnImageExportOptions.h"

struct Importer {
  std::function<std::unique_ptr<CZR_VyrnObjectImporter>()> make{};
  // Asks the user on the main thread, before the job, and sets the importer up with his answers. False: cancelled.
  std::function<bool(const CZR_Path& file, CZR_VyrnObjectImporter& importer)> ask{};
  bool onlyAdvises = false;  // it cannot read the file, and tells the user how to save it otherwise
};

enum class ExportParts { All, Selected };

// The user's answers for one file. They are made on the main thread.
struct ExportAnswers {
  ExportAnswers(ExportParts which = ExportParts::All, const PlotOptions& how = {}) : parts(which), plot(how) {}

  ExportParts parts;
  PlotOptions plot;
  // The options of pictures, some of which count for PDF and SVG, too. They are kept in the settings: `ask` leaves them
  // out, and whoever calls `write` fills them in.
  CZR_VyrnImageExportOptions stored{};
  std::optional<CZR_DoubleRect> paper{};  // units: that a sheet with marks will be printed on, if all lies on it
};

struct Exporter {
  // Writes the page, on a worker.
  std::function<WriteResult(const CZR_VyrnPage& page, const CZR_Path& file, const ExportAnswers& answers)> write{};
  // Asks the user, and stores what is proposed the next time. None: cancelled.
  std::function<std::optional<ExportAnswers>(const CZR_VyrnPage& page)> ask{};
  decltype(write) writeTiles{};  // writes a file for each of the page's tiles; few formats have it
  std::function<bool(const CZR_VyrnPage& page)> findsCuts{};  // for formats of cutters; false: the file would be empty
};

// The key is the ending of the file's type (core/FileTypes.h): "jpg" also stands for "jpeg".
std::map<CZR_String, Importer>& ZR_Importers();
std::map<CZR_String, Exporter>& ZR_Exporters();
const Importer* ZR_FindImporter(const CZR_Path& file);  // also finds pictures by their content; null: there is none
const Exporter* ZR_FindExporter(const CZR_Path& file);

// Makes the row of a format that is read by one function, which uses the importer for Cancel and for its report.
using ImportFunction =
    std::function<ObjectPtr(const CZR_Path& file, ImportFlags flags, CZR_VyrnObjectImporter& importer)>;
Importer ZR_ImporterOf(ImportFunction read);
