// What a page was printed with, if there were marks: that sheet is cut by it, whatever has changed since. Inches.
#pragma once

#include <memory>

#include "core/text/String.h"
#include "document/DocumentMat.h"
#include "geometry/Point.h"

class CZR_VyrnPage;

struct PrintedSheet {
  CZR_String cutter{};  // whose marks they are
  CZR_String marks{};   // how they were set: an element, as that cutter's files have it
  DocumentMat::Orientation orientation{};
  Point mat{}, paper{};
  CZR_DoubleRect printable{};            // of the paper
  CZR_DoubleRect artwork{};              // that they may go around
  std::shared_ptr<CZR_VyrnPage> page{};  // what is on it: a copy, which is cut. Older projects have none
};
