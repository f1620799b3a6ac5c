#include "core/color/CustomColors.h"

#include "core/color/ColorElement.h"
#include "core/xml/OwnFile.h"
#include "core/xml/XmlWriter.h"

CustomColors ZR_LoadCustomColours(const CZR_Path& path) {
  CustomColors colors;
  colors.fill(CZR_Color(StandardColor::White));
  CZR_XmlReader reader;
  if (!ZR_ReadOwnFile(path, reader)) return colors;
  for (const CZR_XmlElement custom : reader.GetRootElement().GetChildren()) {
    if (custom.GetName() != "custom") continue;
    auto slot = colors.begin();
    for (const CZR_XmlElement entry : custom.GetChildren()) {
      if (entry.GetName() == "c") *slot = ZR_ReadColorElement(entry, ColorNumbers::Fractions).value_or(*slot);
      if (++slot == colors.end()) break;
    }
  }
  return colors;
}

WriteResult ZR_SaveCustomColours(const CZR_Path& path, const CustomColors& colors) {
  CZR_XmlWriter writer;
  if (const WriteResult opened = writer.Open(path); !opened) return opened;
  writer.WriteText("<custom>");
  for (const CZR_Color& color : colors) writer.WriteText(ZR_WriteColorElement(color));
  return writer.WriteText("</custom>").Close();
}
