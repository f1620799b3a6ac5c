// What the vector formats take of the user's answers alike.
#pragma once

#include "formats/base/Formats.h"
#include "formats/base/VyrnObjectExporter.h"

// `own`: what the format alone knows of; the rest follows from the answers.
WriteResult ZR_ExportVectors(CZR_VyrnObjectExporter&& exporter, const CZR_VyrnPage& page, const CZR_Path& file,
                             const ExportAnswers& answers, CZR_VyrnExportOptions own = {});
