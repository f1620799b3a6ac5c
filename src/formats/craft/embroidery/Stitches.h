// Embroidery as outlines: a decoder turns a file into steps and colours, and one function draws these.
#pragma once

#include <span>

#include "formats/base/VyrnObjectImporter.h"

struct Stitches {
  struct Step {
    std::int16_t dx, dy;  // tenths of a millimetre
    bool isStitch, beginsBlock;
  };

  void Add(int dx, int dy, bool isStitch) {
    steps.push_back({std::int16_t(dx), std::int16_t(dy), isStitch, std::exchange(isBlockOver, false)});
  }

  std::vector<Step> steps{};
  std::vector<CZR_Color> colors{};  // the colors of the blocks; further blocks are black
  bool isBlockOver = true;          // the next step begins a block
  bool isWhole = false;             // the file ends as it should
};

struct EmbroideryFormat {
  std::string_view ending;
  std::optional<Stitches> (*decode)(std::string_view file);  // none: it is no such file
  bool isUpward;                                             // whether y grows upward
};
std::span<const EmbroideryFormat> ZR_EmbroideryFormats();

// Gives a folder with a stroked shape for each block.
ObjectPtr ZR_ReadEmbroidery(const EmbroideryFormat& format, std::string_view file, CZR_VyrnObjectImporter& importer);
