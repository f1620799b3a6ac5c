// A page as the printer gets it: at its true size, where it lies on the mat.
#pragma once

#include <functional>

#include "core/files/WriteResult.h"
#include "print/Printer.h"

class CZR_DrawContext;
class CZR_VyrnPage;

struct PrintOptions {
  bool outlinesOnly = false, selectionOnly = false;
  bool openPathsApart = true;                         // open paths of filled objects are lines without a fill
  std::function<void(CZR_DrawContext&)> drawMarks{};  // above the objects, in the page's units
};

// One sheet, as a PDF. On any thread while nobody changes the page. False: it cannot be written.
WriteResult ZR_WritePrintFile(const CZR_VyrnPage& page, const PageFormat& format, const PrintOptions& options,
                              const CZR_Path& file);
