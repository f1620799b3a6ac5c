// What a page looked like when it was printed with registration marks. That sheet is cut by this copy, whatever has
// changed on the page since. Inches.
#pragma once

#include <memory>

#include "core/text/String.h"
#include "document/DocumentMat.h"
#include "geometry/Point.h"

class CZR_VyrnPage;

struct PrintedSheet {
  CZR_String cutter{};  // the cutter whose marks were printed
  CZR_String marks{};   // the settings of the marks, as an element of that cutter's files
  DocumentMat::Orientation orientation{};
  Point mat{}, paper{};
  CZR_DoubleRect printable{};            // the part of the paper that is printed
  CZR_DoubleRect artwork{};              // the area that the marks may stand around
  std::shared_ptr<CZR_VyrnPage> page{};  // a copy of the page, which is what is cut. Null: an older project
};
