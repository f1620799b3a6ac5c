// What a PostScript program paints with. Every colour is kept in RGB.
#pragma once

#include "formats/postscript/PaintedPage.h"
#include "formats/postscript/PostscriptValue.h"

namespace postscript {

struct GraphicsState {
  CZR_Matrix ctm{};    // to device space: the page's points
  PaintedPath path{};  // in device space
  Rgb fillColor{}, strokeColor{};
  Value colorSpace{};  // a name, or an array that begins with one; null: DeviceGray
  const Dictionary* pattern = nullptr;
  PaintedPage::Place place = nullptr;
  // Only for the program to ask.
  double lineWidth = 1, lineCap = 0, lineJoin = 0, miterLimit = 10, flatness = 1;
  bool strokeAdjust = false;

  std::size_t GetBytes() const { return sizeof(*this) + path.GetNodes().size_bytes(); }
};

enum class ColorTarget { Stroke, Fill, Both };
void SetColor(GraphicsState& state, ColorTarget target, const Rgb& color);  // in place of a pattern, too

struct ColorSpace {
  std::string_view name;
  std::size_t components;
  bool IsDevice() const { return name == "DeviceGray" || name == "DeviceRGB" || name == "DeviceCMYK"; }
};
ColorSpace ReadColorSpace(const Value& space);
Rgb DeviceToRgb(std::span<const double> components);  // grey, RGB or CMYK, by their number
Rgb DeviceToRgb(const Value* components, std::size_t count);

}  // namespace postscript
