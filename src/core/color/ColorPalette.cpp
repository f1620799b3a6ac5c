#include "core/color/ColorPalette.h"

#include <algorithm>

#include "core/color/ColorElement.h"
#include "core/text/Ascii.h"
#include "core/xml/XmlReader.h"

bool CZR_ColorPalette::LoadFile(const CZR_Path& file) {
  CZR_XmlReader reader;
  if (!reader.ParseFile(file)) return false;
  const XmlChildren elements = reader.GetRootElement().GetChildren();
  for (const CZR_XmlElement palette : elements) {
    if (palette.GetName() != "palette") continue;
    name = palette.GetAttribute("name").GetText(name);
    for (const CZR_XmlElement entry : palette.GetChildren()) {
      if (entry.GetName() != "c") continue;
      colors.push_back(
          {entry.GetAttribute("n").GetText(), ZR_ReadColorElement(entry, ColorNumbers::Whole).value_or(CZR_Color())});
    }
  }
  return !elements.empty();
}

void CZR_ColorPaletteList::LoadFolder(const CZR_Path& folder) {
  CZR_PathList files = folder.GetChildPaths();
  ZR_SortByFileName(files);
  for (const CZR_Path& file : files) {
    CZR_ColorPalette palette;
    if (ZR_IsEqualNoCase(file.GetExtension(), "pal") && palette.LoadFile(file)) AddSorted(std::move(palette));
  }
}

void CZR_ColorPaletteList::AddSorted(CZR_ColorPalette palette) {
  const auto place = std::ranges::upper_bound(m_palettes, palette.name, ZR_IsBeforeNoCase, &CZR_ColorPalette::name);
  m_palettes.insert(place, std::move(palette));
}
