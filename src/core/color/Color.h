// Colours: in RGB and in inks, packed, and as pixels.
#pragma once

#include <cstdint>
#include <string_view>

#include "core/text/String.h"

// All components are 0 to 1.
struct Rgb {
  double red = 0, green = 0, blue = 0;
  friend constexpr bool operator==(const Rgb&, const Rgb&) = default;
};
struct Cmyk {
  double cyan = 0, magenta = 0, yellow = 0, black = 0;
  friend constexpr bool operator==(const Cmyk&, const Cmyk&) = default;
};
struct Hsv {
  double hue = 0, saturation = 0, value = 0;  // hue in degrees, 0 to 360
};

// Inks look as they were measured in print, not as the opposites of red, green and blue. So there and back does not
// give the same colour.
Rgb ZR_CMYKToRGB(const Cmyk& inks);
Cmyk ZR_RGBToCMYK(const Rgb& color);
bool ZR_HSVToRGB(const Hsv& hsv, Rgb& color);  // false, and nothing written, when out of range

// A packed colour is 0xAABBGGRR: the top byte is ignored in a given one, and 0xFF in a returned one.
CZR_String ZR_ColorToHexText(unsigned packed);                 // "#rrggbb"
unsigned ZR_AdjustPackedColor(unsigned packed, long percent);  // brighter, or darker below 0

struct ZR_RGBA {
  std::uint8_t red = 0, green = 0, blue = 0, alpha = 0;

  constexpr ZR_RGBA() = default;
  constexpr ZR_RGBA(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a)
      : red(r), green(g), blue(b), alpha(a) {}
  constexpr explicit ZR_RGBA(unsigned packed)  // alpha is 0
      : red(packed & 0xFF), green(packed >> 8 & 0xFF), blue(packed >> 16 & 0xFF) {}
  constexpr unsigned ToPacked() const { return red | green << 8 | blue << 16 | 0xFF000000u; }
  friend constexpr bool operator==(const ZR_RGBA&, const ZR_RGBA&) = default;
};

enum class StandardColor { White, Black, Red, Green, Blue, Grey };

// Keeps a colour in RGB and in inks; the mode says which of them counts. Files keep all fields.
class CZR_Color {
 public:
  static constexpr int kCmyk = 0, kRgb = 1, kHsv = 2, kGrey = 3;  // the last two, from colour lists, are kept in RGB

  constexpr CZR_Color() = default;  // black
  constexpr CZR_Color(double r, double g, double b) : fRed(r), fGreen(g), fBlue(b) {}
  constexpr CZR_Color(int r, int g, int b) : CZR_Color(r / 255.0, g / 255.0, b / 255.0) {}  // 0 to 255
  constexpr explicit CZR_Color(unsigned packed)
      : CZR_Color(int(packed & 0xFF), int(packed >> 8 & 0xFF), int(packed >> 16 & 0xFF)) {}
  explicit CZR_Color(StandardColor color);

  friend bool operator==(const CZR_Color& a, const CZR_Color& b);  // in the mode's own components, and alpha
  bool IsWhite() const { return GetRGB() == Rgb{1, 1, 1}; }

  void SetColorMode(int mode) { nColorMode = mode; }
  // These keep the mode and set both RGB and inks.
  void SetRGB(double r, double g, double b);
  void SetCMYK(double c, double m, double y, double k);
  void SetHSV(double hue, double saturation, double value);  // out of range: black
  // These set RGB only: a colour in inks becomes one in RGB.
  void SetRed(double red) { SetChannel(&CZR_Color::fRed, red); }
  void SetGreen(double green) { SetChannel(&CZR_Color::fGreen, green); }
  void SetBlue(double blue) { SetChannel(&CZR_Color::fBlue, blue); }
  void SetPacked(unsigned packed);
  void SetFromHexText(std::string_view text);  // "#rgb" or "#rrggbb", also without '#'; others are black

  Rgb GetRGB() const;           // in CMYK mode made from the inks
  unsigned GetPacked() const;   // red lowest, 0xFF on top: white is 0xFFFFFFFF
  Cmyk GetCMYK() const;         // in other modes made from RGB
  bool GetHSV(Hsv& hsv) const;  // false, and nothing written, when RGB is out of range
  double GetLuminance() const;

  double fRed = 0, fGreen = 0, fBlue = 0;
  double fCyan = 0, fMagenta = 0, fYellow = 0, fBlack = 0;
  double fAlpha = 1;
  int nColorMode = kRgb;

 private:
  void SetChannel(double CZR_Color::*channel, double value);
  void TakeRGB(const Rgb& color);
};
