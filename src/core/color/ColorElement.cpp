#include "core/color/ColorElement.h"

#include <fmt/format.h>
#include <algorithm>

#include "core/xml/XmlReader.h"

std::optional<CZR_Color> ZR_ReadColorElement(CZR_XmlElement element, ColorNumbers numbers) {
  const auto read = [&](std::string_view name, double highest) {  // `highest`: of whole numbers; a fraction's is 1
    const CZR_XmlElement attribute = element.GetAttribute(name);
    const double value =
        numbers == ColorNumbers::Whole ? double(attribute.GetULong()) / highest : attribute.GetDouble();
    return value > 0 ? std::min(value, 1.0) : 0;
  };
  const CZR_String mode = element.GetAttribute("m").GetText();
  CZR_Color color;
  if (mode == "rgb") {
    color.SetRGB(read("r", 255), read("g", 255), read("b", 255));
  } else if (mode == "gray") {
    color.SetRGB(read("g", 255), read("g", 255), read("g", 255));
  } else if (mode == "cmyk") {
    color.SetColorMode(CZR_Color::kCmyk);
    color.SetCMYK(read("c", 100), read("mg", 100), read("y", 100), read("k", 100));
  } else if (mode == "hsv") {
    color.SetColorMode(CZR_Color::kHsv);
    color.SetHSV(element.GetAttribute("h").GetDouble(), read("s", 100), read("v", 100));
  } else {
    return std::nullopt;
  }
  return color;
}

CZR_String ZR_WriteColorElement(const CZR_Color& color) {
  if (color.nColorMode == CZR_Color::kCmyk) {
    const auto [c, m, y, k] = color.GetCMYK();
    return fmt::format(R"(<c m="cmyk" c="{:g}" mg="{:g}" y="{:g}" k="{:g}"/>)", c, m, y, k);
  }
  if (Hsv hsv; color.nColorMode == CZR_Color::kHsv && color.GetHSV(hsv))
    return fmt::format(R"(<c m="hsv" h="{:g}" s="{:g}" v="{:g}"/>)", hsv.hue, hsv.saturation, hsv.value);
  const auto [r, g, b] = color.GetRGB();
  return fmt::format(R"(<c m="rgb" r="{:g}" g="{:g}" b="{:g}"/>)", r, g, b);
}
