#include "core/color/Color.h"

#include <fmt/format.h>
#include <algorithm>
#include <cmath>

#include "core/text/Numbers.h"

namespace {

double Clamp(double value) { return value > 0 ? std::min(value, 1.0) : 0; }  // no number is 0, too

// Paper printed with each set of inks; in the index, cyan is 8, magenta 4, yellow 2 and black 1.
constexpr Rgb kPrinted[16] = {
    {1, 1, 1},                 // paper
    {0.1373, 0.1216, 0.1255},  // black
    {1, 0.949, 0},             // yellow
    {0.1098, 0.102, 0},
    {0.9255, 0, 0.549},  // magenta
    {0.1412, 0, 0},
    {0.9294, 0.1098, 0.1412},
    {0.1333, 0, 0},
    {0, 0.6784, 0.9373},  // cyan
    {0, 0.0588, 0.1412},
    {0, 0.651, 0.3137},
    {0, 0.0745, 0},
    {0.1804, 0.1922, 0.5725},
    {0, 0, 0.0078},
    {0.2118, 0.2119, 0.2235},
    {0, 0, 0},
};

unsigned ToByte(double component) { return unsigned(Clamp(component) * 255 + 0.5); }

// Files write four digits or more. What was a byte is exactly that byte again, or it would be another colour.
double Restored(double component) {
  constexpr double kRounding = 0.0001;
  const double byte = ToByte(component) / 255.0;
  return std::abs(component - byte) < kRounding ? byte : Clamp(component);
}

}  // namespace

Rgb ZR_CMYKToRGB(const Cmyk& inks) {
  Rgb sum;
  for (unsigned set = 0; set < 16; ++set) {
    const double weight = (set & 8 ? inks.cyan : 1 - inks.cyan) * (set & 4 ? inks.magenta : 1 - inks.magenta) *
                          (set & 2 ? inks.yellow : 1 - inks.yellow) * (set & 1 ? inks.black : 1 - inks.black);
    sum.red += weight * kPrinted[set].red;
    sum.green += weight * kPrinted[set].green;
    sum.blue += weight * kPrinted[set].blue;
  }
  return {Clamp(sum.red), Clamp(sum.green), Clamp(sum.blue)};
}

Cmyk ZR_RGBToCMYK(const Rgb& color) {
  const double cyan = 1 - color.red, magenta = 1 - color.green, yellow = 1 - color.blue;
  const double black = std::min({cyan, magenta, yellow, 1.0});
  if (black == 1) return {0, 0, 0, 1};
  const double rest = 1 - black;
  return {(cyan - black) / rest, (magenta - black) / rest, (yellow - black) / rest, black};
}

bool ZR_HSVToRGB(const Hsv& hsv, Rgb& color) {
  const auto [hue, saturation, value] = hsv;
  const bool isValid = value >= 0 && value <= 1 && saturation >= 0 && saturation <= 1 && hue >= 0 && hue <= 360;
  if (!isValid) return false;
  const double turn = hue == 360 ? 0 : hue / 60;
  const int sector = int(turn);
  const double part = turn - sector;
  const double p = value * (1 - saturation), q = value * (1 - saturation * part),
               t = value * (1 - saturation * (1 - part));
  const Rgb sectors[] = {{value, t, p}, {q, value, p}, {p, value, t}, {p, q, value}, {t, p, value}, {value, p, q}};
  color = sectors[sector];
  return true;
}

CZR_String ZR_ColorToHexText(unsigned packed) {
  const ZR_RGBA color(packed);
  return fmt::format("#{:02x}{:02x}{:02x}", color.red, color.green, color.blue);
}

unsigned ZR_AdjustPackedColor(unsigned packed, long percent) {
  const long step = long(std::floor(double(percent) * 0.01 * 127));
  const ZR_RGBA color(packed);
  const auto adjust = [step](std::uint8_t channel) { return std::uint8_t(std::clamp(channel + step, 0L, 255L)); };
  return ZR_RGBA(adjust(color.red), adjust(color.green), adjust(color.blue), 0).ToPacked();
}

CZR_Color::CZR_Color(StandardColor color) {
  constexpr unsigned packed[] = {0xFFFFFF, 0, 0x0000FF, 0x00FF00, 0xFF0000, 0x808080};
  *this = CZR_Color(packed[int(color)]);
}

bool operator==(const CZR_Color& a, const CZR_Color& b) {
  if (a.nColorMode != b.nColorMode || a.fAlpha != b.fAlpha) return false;
  return a.nColorMode == CZR_Color::kCmyk ? a.GetCMYK() == b.GetCMYK() : a.GetRGB() == b.GetRGB();
}

void CZR_Color::TakeRGB(const Rgb& color) {
  fRed = color.red;
  fGreen = color.green;
  fBlue = color.blue;
}

void CZR_Color::SetChannel(double CZR_Color::*channel, double value) {
  TakeRGB(GetRGB());
  this->*channel = Clamp(value);
  if (nColorMode == kCmyk) nColorMode = kRgb;
}

void CZR_Color::SetRGB(double r, double g, double b) {
  TakeRGB({Restored(r), Restored(g), Restored(b)});
  const Cmyk inks = ZR_RGBToCMYK({fRed, fGreen, fBlue});
  fCyan = inks.cyan;
  fMagenta = inks.magenta;
  fYellow = inks.yellow;
  fBlack = inks.black;
}

void CZR_Color::SetCMYK(double c, double m, double y, double k) {
  fCyan = c;
  fMagenta = m;
  fYellow = y;
  fBlack = k;
  TakeRGB(ZR_CMYKToRGB({c, m, y, k}));
}

void CZR_Color::SetHSV(double hue, double saturation, double value) {
  Rgb color;
  ZR_HSVToRGB({hue, saturation, value}, color);
  SetRGB(color.red, color.green, color.blue);
}

void CZR_Color::SetPacked(unsigned packed) {
  const CZR_Color color(packed);
  TakeRGB({color.fRed, color.fGreen, color.fBlue});
  if (nColorMode == kCmyk) nColorMode = kRgb;
}

void CZR_Color::SetFromHexText(std::string_view text) {
  if (text.starts_with('#')) text.remove_prefix(1);
  const auto channel = [text](std::size_t i) {
    if (text.size() == 6) return unsigned(ZR_HexToULong(text.substr(2 * i, 2)));
    const char twice[] = {text[i], text[i]};
    return unsigned(ZR_HexToULong({twice, 2}));
  };
  const bool isColor = text.size() == 3 || text.size() == 6;
  SetPacked(isColor ? (channel(0) & 0xFF) | (channel(1) & 0xFF) << 8 | (channel(2) & 0xFF) << 16 : 0);
}

Rgb CZR_Color::GetRGB() const {
  if (nColorMode == kCmyk) return ZR_CMYKToRGB({fCyan, fMagenta, fYellow, fBlack});
  return {fRed, fGreen, fBlue};
}

unsigned CZR_Color::GetPacked() const {
  const Rgb color = GetRGB();
  return ToByte(color.red) | ToByte(color.green) << 8 | ToByte(color.blue) << 16 | 0xFF000000u;
}

Cmyk CZR_Color::GetCMYK() const {
  if (nColorMode == kCmyk) return {fCyan, fMagenta, fYellow, fBlack};
  return ZR_RGBToCMYK({fRed, fGreen, fBlue});
}

bool CZR_Color::GetHSV(Hsv& hsv) const {
  const auto [red, green, blue] = GetRGB();
  const double most = std::max({red, green, blue}), least = std::min({red, green, blue});
  if (!(most <= 1 && least >= 0)) return false;
  const double delta = most - least;
  hsv = {0, most == 0 ? 0 : delta / most, most};
  if (delta == 0) return true;
  if (red == most) {
    hsv.hue = 60 * ((green - blue) / delta);
  } else if (green == most) {
    hsv.hue = 60 * ((blue - red) / delta + 2);
  } else {
    hsv.hue = 60 * ((red - green) / delta + 4);
  }
  if (hsv.hue < 0) hsv.hue += 360;
  return true;
}

double CZR_Color::GetLuminance() const {
  const Rgb color = GetRGB();
  return 0.2126 * color.red + 0.7152 * color.green + 0.0722 * color.blue;
}
