// Reads the values of attributes: numbers, lengths, transforms, view boxes and colours.
#pragma once

#include <optional>
#include <string_view>

#include "geometry/Matrix.h"

namespace zrsvgparser {

inline constexpr std::string_view kBlanks = " \t\n\f\r";

// What a percentage refers to: the width, the height, or the mean of both.
enum class Axis { X, Y, Both };

struct Viewport {
  Point size{100, 100};  // user units
  double dpi = 72;       // user units an inch
};

struct SvgLength {
  double value = 0;
  std::string_view unit{};  // empty: pixels

  bool IsPercent() const { return unit == "%"; }
  bool IsReal() const;                                        // in inches, millimetres or the like, not in pixels
  double Resolve(const Viewport& viewport, Axis axis) const;  // user units
};

// Reads values from the front of a text. Blanks and commas before a value are skipped.
class Scanner {
 public:
  explicit Scanner(std::string_view text) : m_at(text.data()), m_end(m_at + text.size()) {}

  std::optional<double> Number();  // finite
  std::optional<SvgLength> Length();
  std::optional<bool> Flag();  // 0 or 1; the next value may follow without a blank
  bool SkipFraction();         // skips ".0" right here, as some programs write it after a flag; false: there is none
  std::string_view Word();     // letters
  char Letter();               // 0: the next character is no letter
  bool Take(char wanted);

 private:
  void SkipSeparators();

  const char *m_at, *m_end;
};

std::optional<double> SvgParseFraction(std::string_view text);  // reads "0.5" or "50%"; the result lies between 0 and 1
CZR_Matrix SvgParseTransform(std::string_view text);            // what comes after the first fault is ignored
std::optional<CZR_DoubleRect> SvgParseViewBox(std::string_view text);
// Fits the box into the area as the attribute preserveAspectRatio says.
CZR_Matrix SvgFitViewBox(const CZR_DoubleRect& box, const CZR_DoubleRect& area, std::string_view aspectRatio);

struct SvgColor {
  unsigned rgb = 0;  // 0xRRGGBB
  double alpha = 1;
};
std::optional<SvgColor> ParseSvgColor(std::string_view text);  // an unknown name is black

}  // namespace zrsvgparser
