// What a PostScript program paints with: matrix, path, colours, line. Every colour is kept in RGB.
#pragma once

#include "formats/postscript/PaintedPage.h"
#include "formats/postscript/PostscriptValue.h"

namespace postscript {

class CZR_PostscriptVM;

struct GraphicsState {
  CZR_Matrix ctm{};    // from the program's units to device space, which is in points
  PaintedPath path{};  // in device space
  Rgb fillColor{}, strokeColor{};
  std::optional<Cmyk> inks{};               // of the last colour that was set in CMYK
  std::string_view fillInk{}, strokeInk{};  // names of spot colours; empty: an ordinary colour
  Value colorSpace{};                       // a name, or an array that begins with one; of type Null: DeviceGray
  Dictionary* pattern = nullptr;
  PaintedPage::Place place = nullptr;
  bool isUnseen = false;   // the colour is the ink "None", which prints nothing
  bool isBare = false;     // a spot colour with a tint of 0: areas are white, and lines are left out
  bool isEvenOdd = false;  // the rule of Illustrator's operators, which do not state one
  LineStyle line{};
  // These have no effect here. The program may set them, and asks for them later.
  Value dashArray{};
  double dashOffset = 0, flatness = 1;
  bool strokeAdjust = false;

  std::size_t GetBytes() const {
    return sizeof(*this) + path.GetNodes().size_bytes() + std::span(line.dashes).size_bytes();
  }
};

enum class ColorTarget { Stroke, Fill, Both };
// Also ends the use of a pattern.
void SetColor(GraphicsState& state, ColorTarget target, const Rgb& color, std::string_view ink = {});

struct ColorSpace {
  std::string_view name;
  std::size_t components;
  bool IsDevice() const { return name == "DeviceGray" || name == "DeviceRGB" || name == "DeviceCMYK"; }
};
ColorSpace ReadColorSpace(const Value& space);
Rgb DeviceToRgb(std::span<const double> components);  // one component is grey, three are RGB, four CMYK
Rgb DeviceToRgb(const Value* components, std::size_t count);
// Runs the procedures that the colour space brings along. None: the ink prints nothing.
std::optional<Rgb> ToRgb(CZR_PostscriptVM& vm, const Value& space, std::span<const double> components);

}  // namespace postscript
