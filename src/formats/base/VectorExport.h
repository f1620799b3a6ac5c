// Turns the user's answers into options for exporters of vectors.
#pragma once

#include "formats/base/Formats.h"
#include "formats/base/VyrnObjectExporter.h"

// `own`: options of this format alone; the others follow from the answers.
WriteResult ZR_ExportVectors(CZR_VyrnObjectExporter&& exporter, const CZR_VyrnPage& page, const CZR_Path& file,
                             const ExportAnswers& answers, CZR_VyrnExportOptions own = {});
