// What attributes say: numbers, lengths, transforms, view boxes and colours. What cannot be read gives nothing.
#pragma once

#include <optional>
#include <string_view>

#include "geometry/Matrix.h"

namespace zrsvgparser {

inline constexpr std::string_view kBlanks = " \t\n\f\r";

// What a percentage is of.
enum class Axis { X, Y, Both };

struct Viewport {
  Point size{100, 100};  // user units
  double dpi = 72;       // user units an inch
};

struct SvgLength {
  double value = 0;
  std::string_view unit{};  // empty: pixels

  bool IsPercent() const { return unit == "%"; }
  bool IsReal() const;                                        // in inches, or millimetres, or the like
  double Resolve(const Viewport& viewport, Axis axis) const;  // user units
};

// Reads from the front of a text. Blanks and commas before a value are passed over.
class Scanner {
 public:
  explicit Scanner(std::string_view text) : m_at(text.data()), m_end(m_at + text.size()) {}

  std::optional<double> Number();  // finite
  std::optional<SvgLength> Length();
  std::optional<bool> Flag();  // one digit, which the next value may follow at once
  bool SkipFraction();         // ".0"; false: none follows at once
  std::string_view Word();     // letters
  char Letter();               // 0: none is next
  bool Take(char wanted);

 private:
  void SkipSeparators();

  const char *m_at, *m_end;
};

std::optional<double> SvgParseFraction(std::string_view text);  // or a percentage; taken into 0..1
CZR_Matrix SvgParseTransform(std::string_view text);            // up to the first fault
std::optional<CZR_DoubleRect> SvgParseViewBox(std::string_view text);
// Lays the box into the area as a preserveAspectRatio says.
CZR_Matrix SvgFitViewBox(const CZR_DoubleRect& box, const CZR_DoubleRect& area, std::string_view aspectRatio);

struct SvgColor {
  unsigned rgb = 0;  // 0xRRGGBB
  double alpha = 1;
};
std::optional<SvgColor> ParseSvgColor(std::string_view text);  // an unknown name is black

}  // namespace zrsvgparser
