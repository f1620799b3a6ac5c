// What a page was printed with, if there were marks: that sheet is cut by it, whatever has changed since. Inches.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "core/text/String.h"
#include "document/DocumentMat.h"
#include "geometry/Point.h"

struct PrintedSheet {
  struct Item {
    std::int64_t id = 0;
    CZR_DoubleRect box{};
    std::optional<std::array<double, 3>> lean{};  // to the right, down and along the diagonal; older projects have none
    std::optional<double> length{};               // of its outlines; likewise
  };

  CZR_String cutter{};  // whose marks they are
  CZR_String marks{};   // how they were set: an element, as that cutter's files have it
  DocumentMat::Orientation orientation{};
  Point mat{}, paper{};
  CZR_DoubleRect printable{};  // of the paper
  CZR_DoubleRect artwork{};    // that they may go around
  std::vector<Item> items{};   // that can be moved by themselves

  bool isFile = false;  // exported with marks: for a printer elsewhere, or just to be shown
  CZR_String file{};    // its name, once it is written
  long left = 0;        // sheets that were printed, and not cut; of a file, any number once one was cut
};
