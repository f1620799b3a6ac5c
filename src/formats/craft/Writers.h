// The formats of machines that cut: each is one function, as a row of ZR_Exporters() has it, from a page to a file.
#pragma once

#include "formats/base/Formats.h"

WriteResult ZR_WritePlt(const CZR_VyrnPage& page, const CZR_Path& file, const ExportAnswers& answers);
// Millimetres from the bottom left of all that is written, y upward.
WriteResult ZR_WriteGCode(const CZR_VyrnPage& page, const CZR_Path& file, const ExportAnswers& answers);

// For ScanNCut: a piece for each object at the top of the page, or in a folder there, as imports are.
WriteResult ZR_WriteFcm(const CZR_VyrnPage& page, const CZR_Path& file, const ExportAnswers& answers);
// An object as one piece, neither welded, dashed nor cropped. It is moved to the origin. False: the file could
// not be written, or nothing is cut.
bool ZR_WriteAsFcm(CZR_VyrnObject& object, const CZR_Path& file);
