#include "formats/svg/SvgWriter.h"

#include <fmt/format.h>
#include <utf8.h>

#include <charconv>
#include <cmath>

#include "core/text/Unicode.h"

namespace svgout {

static constexpr std::string_view kOwnNamespace = "urn:zandrel:vyrn";
static constexpr std::size_t kPiece = 1 << 16;

// Rounds down to the digits that are written: rounded up, the sheet would get another row of pixels.
static double RoundDown(double length) {
  const double step = std::pow(10, std::ceil(std::log10(std::max(length, 1e-6))) - 6);
  return std::floor(length / step + 1e-3) * step;
}

void CZR_SvgWriter::WriteHeader(const CZR_SvgHeader& header) {
  Write(R"(<?xml version="1.0" encoding="UTF-8" ?>
<!-- Zandrel -->
<!DOCTYPE svg PUBLIC "-//W3C//DTD SVG 1.1//EN" "http://www.w3.org/Graphics/SVG/1.1/DTD/svg11.dtd">
<svg version="1.1" xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink")");
  WriteAttribute("xmlns:vyrn", kOwnNamespace);
  WriteAttribute("vyrn:dpi", header.dpi);
  const auto [width, height] = header.size;
  for (const auto& [name, length] : {std::pair("x", 0.0), {"y", 0.0}, {"width", width}, {"height", height}}) {
    if (!header.onlyViewBox) WriteAttribute(name, RoundDown(length), header.unit);
  }
  WriteAttribute("viewBox", "0 0 ", width * header.viewBoxFactor, " ", height * header.viewBoxFactor);
  Write(" xml:space=\"preserve\">\n");
}

WriteResult CZR_SvgWriter::Close() {
  m_file.Write(m_text + "\n</svg>");
  return m_file.Commit();
}

void CZR_SvgWriter::Put(std::string_view text) {
  m_text += text;
  if (m_text.size() < kPiece) return;
  m_file.Write(m_text);
  m_text.clear();
}

void CZR_SvgWriter::Put(double value) {
  char digits[32];
  m_text.append(digits, std::to_chars(digits, std::end(digits), value, std::chars_format::general, 6).ptr);
}

std::string CZR_SvgWriter::Escaped(std::string_view text) {
  constexpr std::pair<char32_t, std::string_view> kEntities[] = {
      {'"', "&quot;"}, {'&', "&amp;"}, {'\'', "&apos;"}, {'<', "&lt;"}, {'>', "&gt;"}};
  const CZR_String valid = ZR_ValidUtf8(text);
  std::string escaped;
  for (auto at = valid.begin(); at != valid.end();) {
    const char32_t code = utf8::unchecked::next(at);
    const auto* const entity = std::ranges::find(kEntities, code, &std::pair<char32_t, std::string_view>::first);
    if (entity != std::end(kEntities)) {
      escaped += entity->second;
    } else if (code == '\n' || code == '\r' || (code > 0x7F && code != 0xFFFE && code != 0xFFFF)) {
      escaped += fmt::format("&#x{:02x};", unsigned(code));
    } else if (code == '\t' || (code >= ' ' && code <= 0x7F)) {
      escaped += char(code);
    }
  }
  return escaped;
}

void CZR_SvgWriter::BeginGroup(const std::string& id, std::string_view attributes) {
  std::string unique = id;
  for (int number = 1; !m_openIds.insert(unique).second; ++number) unique = fmt::format("{}_{}", id, number);
  Write("<g id=\"", Escaped(unique), "\"", attributes, ">\n");
  m_openGroups.push_back(std::move(unique));
}

void CZR_SvgWriter::EndGroup() {
  m_openIds.erase(m_openGroups.back());
  m_openGroups.pop_back();
  Write("</g>\n");
}

}  // namespace svgout
