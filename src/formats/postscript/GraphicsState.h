// What a PostScript program paints with. Every colour is kept in RGB.
#pragma once

#include "formats/postscript/PaintedPage.h"
#include "formats/postscript/PostscriptValue.h"

namespace postscript {

class CZR_PostscriptVM;

struct GraphicsState {
  CZR_Matrix ctm{};    // to device space: the page's points
  PaintedPath path{};  // in device space
  Rgb fillColor{}, strokeColor{};
  std::optional<Cmyk> inks{};               // that the colours were set by
  std::string_view fillInk{}, strokeInk{};  // spot colours
  Value colorSpace{};                       // a name, or an array that begins with one; null: DeviceGray
  Dictionary* pattern = nullptr;
  PaintedPage::Place place = nullptr;
  bool isUnseen = false;   // its ink prints nothing
  bool isBare = false;     // a spot colour without any tint: its areas are white, and its lines are not there
  bool isEvenOdd = false;  // for operators that do not say it
  LineStyle line{};
  // Only for the program to ask.
  Value dashArray{};
  double dashOffset = 0, flatness = 1;
  bool strokeAdjust = false;

  std::size_t GetBytes() const {
    return sizeof(*this) + path.GetNodes().size_bytes() + std::span(line.dashes).size_bytes();
  }
};

enum class ColorTarget { Stroke, Fill, Both };
// In place of a pattern, too.
void SetColor(GraphicsState& state, ColorTarget target, const Rgb& color, std::string_view ink = {});

struct ColorSpace {
  std::string_view name;
  std::size_t components;
  bool IsDevice() const { return name == "DeviceGray" || name == "DeviceRGB" || name == "DeviceCMYK"; }
};
ColorSpace ReadColorSpace(const Value& space);
Rgb DeviceToRgb(std::span<const double> components);  // grey, RGB or CMYK, by their number
Rgb DeviceToRgb(const Value* components, std::size_t count);
// By the procedures that the space brings along. None: that ink prints nothing.
std::optional<Rgb> ToRgb(CZR_PostscriptVM& vm, const Value& space, std::span<const double> components);

}  // namespace postscript
