/*
 * Turns numbers and colours into attribute text and back, rounded for files and exact for undo and
 * autosave. An exact colour is a list of numbers with spaces between them, and both directions
 * take its order from one table.
 */
#include "project/elements/Fields.h"

#include <algorithm>

namespace {

constexpr double CZR_Color::*kComponents[] = {&CZR_Color::fRed,  &CZR_Color::fGreen,   &CZR_Color::fBlue,
                                              &CZR_Color::fCyan, &CZR_Color::fMagenta, &CZR_Color::fYellow,
                                              &CZR_Color::fBlack};

}  // namespace

// The buffer needs no overflow check: the longest shortest-form double takes 24 characters. In
// files 1234567 becomes "1.23457e+06".
NumberText::NumberText(double value, Format format) {
  if (!std::isfinite(value)) value = 0;
  char* const end = m_text.data() + m_text.size();
  const auto written = format == Format::Exact
                           ? std::to_chars(m_text.data(), end, value)
                           : std::to_chars(m_text.data(), end, value, std::chars_format::general, 6);
  m_size = written.ptr - m_text.data();
}

// Exact: mode, alpha, and the components up to the last that is not 0.
void FieldWriter::Color(std::string_view name, const CZR_Color& color) {
  if (!IsExact()) {
    m_writer.WriteAttribute(name, color);
    return;
  }
  std::string text = std::to_string(color.nColorMode);
  text.append(" ").append(NumberText(color.fAlpha, m_format));
  // Marks the end of the last component that is not 0. Mode 1, alpha 1 and red 0.5 alone give "1 1
  // 0.5".
  std::size_t size = text.size();
  for (double CZR_Color::*component : kComponents) {
    text.append(" ").append(NumberText(color.*component, m_format));
    if (color.*component != 0) size = text.size();
  }
  Text(name, std::string_view(text).substr(0, size));
}

double FieldReader::Number(CZR_XmlElement attribute) const {
  const double number = attribute.GetDouble();
  if (IsExact()) return number;
  // NaN is tested first, because clamp would let it through.
  return std::isnan(number) ? 0 : std::clamp(number, -kLargestNumber, kLargestNumber);
}

CZR_Color FieldReader::Color(CZR_XmlElement attribute, CZR_Color standard) {
  if (!IsExact()) return attribute.GetColor(standard);
  const CZR_String text = attribute.GetText();
  // Components that the text leaves out stay 0, which undoes the shortening in FieldWriter::Color.
  std::array<double, 2 + std::size(kComponents)> numbers{1, 1};  // mode and alpha, then the components
  const char* at = text.data();
  for (double& number : numbers) {
    const auto [next, error] = std::from_chars(at, text.data() + text.size(), number);
    // The last number is already stored when this stops; going on would step past the end of the
    // text.
    if (error != std::errc() || next == text.data() + text.size()) break;
    at = next + 1;
  }
  CZR_Color color;
  color.nColorMode = int(numbers[0]);
  color.fAlpha = numbers[1];
  for (std::size_t i = 0; i < std::size(kComponents); ++i) color.*kComponents[i] = numbers[i + 2];
  return color;
}
