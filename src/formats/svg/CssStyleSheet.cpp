#include "formats/svg/CssStyleSheet.h"

#include "core/text/String.h"
#include "formats/svg/SvgValues.h"

using zrsvgparser::kBlanks;

static std::string WithoutComments(std::string_view text) {
  std::string plain;
  for (;;) {
    const std::size_t start = text.find("/*");
    plain += text.substr(0, start);
    const std::size_t end = start == text.npos ? start : text.find("*/", start + 2);
    if (end == text.npos) return plain;
    text.remove_prefix(end + 2);
  }
}

void CZR_CssStyleSheet::Parse(std::string_view text) {
  const std::string plain = WithoutComments(text);
  const std::string_view sheet = plain;
  std::size_t rule = 0, block = 0, depth = 0;
  for (std::size_t at = 0; at < sheet.size(); ++at) {
    if (sheet[at] == '{' && depth++ == 0) block = at;
    if (sheet[at] == '}' && depth > 0 && --depth == 0) {
      AddRule(ZR_Trim(sheet.substr(rule, block - rule)), sheet.substr(block + 1, at - block - 1));
    }
    if (depth == 0 && (sheet[at] == '}' || sheet[at] == ';')) rule = at + 1;
  }
}

void CZR_CssStyleSheet::AddRule(std::string_view selectors, std::string_view declarations) {
  if (selectors.starts_with('@')) return;
  m_declarations.emplace_back(declarations);
  for (const CZR_String& each : CZR_String(selectors).Split(",")) {
    std::string_view selector = ZR_Trim(each);
    selector.remove_prefix(selector.find_last_of(kBlanks) + 1);
    if (selector.starts_with('.')) m_rules[std::string(selector.substr(1))].push_back(m_declarations.size() - 1);
  }
}

void CZR_CssStyleSheet::VisitClassStyle(std::string_view classes,
                                        const std::function<bool(std::string_view)>& visit) const {
  for (std::size_t start, end = 0; (start = classes.find_first_not_of(kBlanks, end)) != classes.npos;) {
    end = classes.find_first_of(kBlanks, start);
    const auto rules = m_rules.find(classes.substr(start, end - start));
    if (rules == m_rules.end()) continue;
    for (const std::size_t index : rules->second) {
      if (!visit(m_declarations[index])) return;
    }
  }
}
