// Named sets of named colours, from the files "*.pal".
#pragma once

#include <vector>

#include "core/color/Color.h"
#include "core/files/Path.h"

struct CZR_ColorPaletteColor {
  CZR_String name{};
  CZR_Color color{};
};

struct CZR_ColorPalette {
  CZR_String name{};
  std::vector<CZR_ColorPaletteColor> colors{};

  bool LoadFile(const CZR_Path& file);  // false: it is damaged, or holds nothing
};

class CZR_ColorPaletteList {
 public:
  void LoadFolder(const CZR_Path& folder);  // in addition to those that are there
  const std::vector<CZR_ColorPalette>& GetPalettes() const { return m_palettes; }  // by name; case does not count

 private:
  void AddSorted(CZR_ColorPalette palette);

  std::vector<CZR_ColorPalette> m_palettes{};
};
