#include "formats/svg/SvgValues.h"

#include <charconv>
#include <cmath>

#include "core/text/Ascii.h"
#include "core/text/String.h"

namespace zrsvgparser {

namespace {

struct LengthUnit {
  std::string_view name;
  double inches, pixels;
};
constexpr LengthUnit kLengthUnits[] = {{"in", 1, 0},      {"cm", 1 / 2.54, 0}, {"mm", 1 / 25.4, 0}, {"pt", 1. / 72, 0},
                                       {"pc", 1. / 6, 0}, {"em", 0, 16},       {"ex", 0, 8}};

struct NamedColor {
  std::string_view name;
  unsigned rgb;
};
constexpr NamedColor kNamedColors[] = {
#include "formats/svg/SvgColorNames.inc"
};
static_assert(std::size(kNamedColors) == 147 && std::ranges::is_sorted(kNamedColors, {}, &NamedColor::name));

// Reads a number of a transform, which has a unit in style sheets. None: the unit depends on something else, as "%"
// does.
std::optional<double> ReadTransformValue(Scanner& scanner) {
  constexpr std::pair<std::string_view, double> kUnits[] = {
      {"", 1}, {"deg", 1}, {"grad", 0.9}, {"turn", 360}, {"rad", 180 / M_PI}};
  const std::optional<SvgLength> value = scanner.Length();
  const auto* const unit =
      std::ranges::find(kUnits, value ? value->unit : "%", &std::pair<std::string_view, double>::first);
  return unit == std::end(kUnits) ? std::nullopt : std::optional(value->value * unit->second);
}

std::optional<CZR_Matrix> MakeTransform(std::string_view name, const double (&v)[6], int count) {
  if (name == "matrix" && count == 6) return CZR_Matrix::Affine(v[0], v[1], v[2], v[3], v[4], v[5]);
  if (name == "translate" && count <= 2) return CZR_Matrix::Translation(v[0], v[1]);
  if (name == "scale" && count <= 2) return CZR_Matrix::Scaling(v[0], v[count - 1]);
  CZR_Matrix step;
  if (name == "rotate" && count <= 3) {
    step.RotateAbout(-v[0], count == 3 ? Point{v[1], v[2]} : Point{});
  } else if (name == "skewX" && count == 1) {
    step.SkewX(v[0]);
  } else if (name == "skewY" && count == 1) {
    step.SkewY(v[0]);
  } else {
    return std::nullopt;
  }
  return step;
}

// A colour has 3 or 6 digits, and one or two more for its alpha.
SvgColor ParseHexColor(std::string_view digits) {
  if (digits.size() < 3) return {};
  const std::size_t perChannel = digits.size() < 6 ? 1 : 2;
  const auto channel = [&](std::size_t i) {
    unsigned value = 0;
    const char* const start = &digits[i * perChannel];
    std::from_chars(start, start + perChannel, value, 16);
    return perChannel == 1 ? value * 17 : value;
  };
  const bool hasAlpha = digits.size() == 4 || digits.size() >= 8;
  return {channel(0) << 16 | channel(1) << 8 | channel(2), hasAlpha ? channel(3) / 255. : 1};
}

// Reads the alpha that may follow three components.
double ParseAlpha(Scanner& scanner) {
  scanner.Take('/');
  const std::optional<SvgLength> alpha = scanner.Length();
  return alpha ? std::clamp(alpha->value / (alpha->IsPercent() ? 100 : 1), 0.0, 1.0) : 1;
}

std::optional<SvgColor> ParseRgb(Scanner scanner) {
  if (!scanner.Take('(')) return std::nullopt;
  unsigned rgb = 0;
  for (int i = 0; i < 3; ++i) {
    const std::optional<double> value = scanner.Number();
    if (!value) return std::nullopt;
    constexpr double kRounding = 0.01;  // writers give 18 as 7.058824%
    rgb = rgb << 8 | unsigned(std::clamp(scanner.Take('%') ? *value * 255 / 100 + kRounding : *value, 0.0, 255.0));
  }
  return SvgColor{rgb, ParseAlpha(scanner)};
}

// The conversion to RGB is the formula of CSS.
std::optional<SvgColor> ParseHsl(Scanner scanner) {
  if (!scanner.Take('(')) return std::nullopt;
  const std::optional<SvgLength> hue = scanner.Length(), saturation = scanner.Length(), lightness = scanner.Length();
  if (!lightness) return std::nullopt;
  const double perTurn = hue->unit == "rad" ? 2 * M_PI : hue->unit == "grad" ? 400 : hue->unit == "turn" ? 1 : 360;
  const double s = std::clamp(saturation->value / 100, 0.0, 1.0), l = std::clamp(lightness->value / 100, 0.0, 1.0);
  const double turn = hue->value / perTurn - std::floor(hue->value / perTurn);
  unsigned rgb = 0;
  for (const double shift : {0., 8., 4.}) {
    const double k = std::fmod(shift + turn * 12, 12);
    const double value = l - s * std::min(l, 1 - l) * std::clamp(std::min(k - 3, 9 - k), -1.0, 1.0);
    rgb = rgb << 8 | unsigned(std::lround(value * 255));
  }
  return SvgColor{rgb, ParseAlpha(scanner)};
}

}  // namespace

bool SvgLength::IsReal() const {
  const auto* const found = std::ranges::find(kLengthUnits, unit, &LengthUnit::name);
  return found != std::end(kLengthUnits) && found->inches > 0;
}

double SvgLength::Resolve(const Viewport& viewport, Axis axis) const {
  if (unit.empty()) return value;
  if (IsPercent()) {
    const auto [width, height] = viewport.size;
    return value / 100 * (axis == Axis::X ? width : axis == Axis::Y ? height : std::hypot(width, height) / M_SQRT2);
  }
  const auto* const found = std::ranges::find(kLengthUnits, unit, &LengthUnit::name);
  return found == std::end(kLengthUnits) ? value : value * (found->inches * viewport.dpi + found->pixels);
}

void Scanner::SkipSeparators() {
  while (m_at != m_end && (*m_at == ' ' || *m_at == ',' || (*m_at >= '\t' && *m_at <= '\r'))) ++m_at;
}

std::optional<double> Scanner::Number() {
  SkipSeparators();
  if (m_at == m_end) return std::nullopt;
  const char* const digits = m_at + (*m_at == '+' || *m_at == '-');
  if (digits == m_end || !(ZR_IsDigit(*digits) || *digits == '.')) return std::nullopt;
  double value;
  const auto [end, error] = std::from_chars(digits, m_end, value);
  if (error != std::errc()) return std::nullopt;
  if (*m_at == '-') value = -value;
  m_at = end;
  return value;
}

std::optional<SvgLength> Scanner::Length() {
  const std::optional<double> value = Number();
  if (!value) return std::nullopt;
  const char* const unit = m_at;
  m_at = std::find_if(m_at, m_end, [](char c) { return !ZR_IsLetter(c) && c != '%'; });
  const std::string_view name(unit, m_at);
  return SvgLength{*value, name == "px" ? "" : name};
}

std::optional<bool> Scanner::Flag() {
  SkipSeparators();
  if (m_at == m_end || !ZR_IsDigit(*m_at)) return std::nullopt;
  return *m_at++ != '0';
}

bool Scanner::SkipFraction() {
  if (m_at == m_end || *m_at != '.') return false;
  m_at = std::find_if_not(m_at + 1, m_end, ZR_IsDigit);
  return true;
}

std::string_view Scanner::Word() {
  SkipSeparators();
  const char* const start = m_at;
  m_at = std::find_if_not(m_at, m_end, ZR_IsLetter);
  return {start, m_at};
}

char Scanner::Letter() {
  SkipSeparators();
  return m_at != m_end && ZR_IsLetter(*m_at) ? *m_at++ : 0;
}

bool Scanner::Take(char wanted) {
  SkipSeparators();
  if (m_at == m_end || *m_at != wanted) return false;
  ++m_at;
  return true;
}

std::optional<double> SvgParseFraction(std::string_view text) {
  const std::optional<SvgLength> length = Scanner(text).Length();
  if (!length) return std::nullopt;
  return std::clamp(length->value / (length->IsPercent() ? 100 : 1), 0.0, 1.0);
}

CZR_Matrix SvgParseTransform(std::string_view text) {
  CZR_Matrix all;
  for (Scanner scanner(text);;) {
    const std::string_view name = scanner.Word();
    if (!scanner.Take('(')) return all;
    double values[6] = {};
    int count = 0;
    while (count < 6) {
      const std::optional<double> value = ReadTransformValue(scanner);
      if (!value) break;
      values[count++] = *value;
    }
    const auto step = count > 0 && scanner.Take(')') ? MakeTransform(name, values, count) : std::nullopt;
    if (!step) return all;
    all = CZR_Matrix::Multiply(*step, all);
  }
}

std::optional<CZR_DoubleRect> SvgParseViewBox(std::string_view text) {
  Scanner scanner(text);
  double v[4];
  for (double& value : v) value = scanner.Number().value_or(0);
  if (v[2] <= 0 || v[3] <= 0) return std::nullopt;
  return CZR_DoubleRect{v[0], v[1], v[0] + v[2], v[1] + v[3]};
}

CZR_Matrix SvgFitViewBox(const CZR_DoubleRect& box, const CZR_DoubleRect& area, std::string_view aspectRatio) {
  const auto says = [aspectRatio](std::string_view word) { return aspectRatio.find(word) != aspectRatio.npos; };
  double sx = area.Width() / box.Width(), sy = area.Height() / box.Height();
  if (!says("none")) sx = sy = says("slice") ? std::max(sx, sy) : std::min(sx, sy);
  // How much of the room that is left lies before the box.
  const double shareX = says("xMin") ? 0 : says("xMax") ? 1 : 0.5, shareY = says("YMin") ? 0 : says("YMax") ? 1 : 0.5;
  return CZR_Matrix::Affine(sx, 0, 0, sy, area.left - box.left * sx + (area.Width() - box.Width() * sx) * shareX,
                            area.top - box.top * sy + (area.Height() - box.Height() * sy) * shareY);
}

std::optional<SvgColor> ParseSvgColor(std::string_view text) {
  CZR_String name(ZR_Trim(text));
  if (name.starts_with('#')) return ParseHexColor(std::string_view(name).substr(1));
  name.MakeLower();
  const std::string_view components = std::string_view(name).substr(std::min(name.find('('), name.size()));
  if (name.starts_with("rgb")) return ParseRgb(Scanner(components));
  if (name.starts_with("hsl")) return ParseHsl(Scanner(components));
  if (name == "transparent") return SvgColor{0, 0};
  const auto* const found = std::ranges::lower_bound(kNamedColors, std::string_view(name), {}, &NamedColor::name);
  return SvgColor{found != std::end(kNamedColors) && found->name == name ? found->rgb : 0};
}

}  // namespace zrsvgparser
