#include "formats/svg/CssStyleSheet.h"

#include <algorithm>

#include "core/text/Ascii.h"
#include "core/text/String.h"
#include "formats/svg/SvgParser.h"
#include "formats/svg/SvgValues.h"

using zrsvgparser::kBlanks;
using zrsvgparser::SvgNode;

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

// A rule is a list of selectors and a block of declarations in braces. Blocks within that belong to it, as in "@media".
void CZR_CssStyleSheet::Parse(std::string_view text) {
  const std::string plain = WithoutComments(text);
  const std::string_view sheet = plain;
  std::size_t rule = 0, block = 0, depth = 0;  // where the rule and its block begin; how many braces are open
  for (std::size_t at = 0; at < sheet.size(); ++at) {
    if (sheet[at] == '{' && depth++ == 0) block = at;
    if (sheet[at] == '}' && depth > 0 && --depth == 0) {
      AddRules(ZR_Trim(sheet.substr(rule, block - rule)), sheet.substr(block + 1, at - block - 1));
    }
    if (depth == 0 && (sheet[at] == '}' || sheet[at] == ';')) rule = at + 1;
  }
}

void CZR_CssStyleSheet::AddRules(std::string_view selectors, std::string_view declarations) {
  if (selectors.starts_with('@')) return;
  m_declarations.emplace_back(declarations);
  for (const CZR_String& selector : CZR_String(selectors).Split(",")) {
    std::optional<Rule> rule = ReadSelector(ZR_Trim(selector));
    if (!rule) continue;
    std::string name;  // the key in m_byName
    for (const Test& test : rule->compounds.front().tests) {
      if (test.how == Test::Equals && test.name == "id") name = "#" + test.value;
      if (test.how == Test::HasWord && test.name == "class" && name.empty()) name = test.value;
    }
    rule->declarations = m_declarations.size() - 1;
    m_byName[name].push_back(m_rules.size());
    m_rules.push_back(std::move(*rule));
  }
}

// Reads a selector such as "g.red > path": from the element outside to the one that the rule is for.
std::optional<CZR_CssStyleSheet::Rule> CZR_CssStyleSheet::ReadSelector(std::string_view text) {
  Rule rule;
  for (bool isChild = false; !text.empty() || isChild;) {  // after ">" an element must follow
    Compound compound{.isChildOfNext = isChild};
    if (!ReadCompound(text, compound, rule.strength)) return std::nullopt;
    rule.compounds.insert(rule.compounds.begin(), std::move(compound));
    text = ZR_Trim(text);
    isChild = text.starts_with('>');
    if (isChild) text = ZR_Trim(text.substr(1));
  }
  return rule.compounds.empty() ? std::nullopt : std::optional(std::move(rule));
}

static std::string_view TakeName(std::string_view& text) {
  const auto isPart = [](char c) { return ZR_IsLetter(c) || ZR_IsDigit(c) || c == '-' || c == '_' || (c & 0x80); };
  const std::string_view name(text.begin(), std::ranges::find_if_not(text, isPart));
  text.remove_prefix(name.size());
  return name;
}

// Reads the rest of a test like [name="value"]. `text` begins after the name, and in the end after the bracket.
std::optional<CZR_CssStyleSheet::Test> CZR_CssStyleSheet::ReadTest(std::string_view& text, std::string name) {
  constexpr std::pair<char, Test::How> kSigns[] = {
      {'~', Test::HasWord}, {'^', Test::BeginsWith}, {'$', Test::EndsWith}, {'*', Test::Holds}, {'|', Test::IsOfKind}};
  const std::size_t end = text.find(']');
  if (end == text.npos) return std::nullopt;
  std::string_view value = text.substr(0, end);
  text.remove_prefix(end + 1);
  if (value.empty()) return Test{Test::Exists, std::move(name), {}};
  Test::How how = Test::Equals;
  for (const auto& [sign, meaning] : kSigns) {
    if (value[0] == sign) how = meaning;
  }
  if (how != Test::Equals) value.remove_prefix(1);
  if (!value.starts_with('=')) return std::nullopt;
  value = ZR_Trim(value.substr(1));
  if (value.size() > 1 && (value[0] == '"' || value[0] == '\'')) value = value.substr(1, value.size() - 2);
  return Test{how, std::move(name), std::string(value)};
}

// Adds the condition that a sign and a name express, such as ".name" or "#name". `text` begins after the name.
bool CZR_CssStyleSheet::AddTest(char sign, const std::string& name, std::string_view& text, Compound& compound) {
  if (sign == '.') {
    compound.tests.push_back({Test::HasWord, "class", name});
  } else if (sign == '#') {
    compound.tests.push_back({Test::Equals, "id", name});
  } else if (sign == ':' && name == "first-child") {
    compound.isFirst = true;
  } else if (sign == ':' && name == "last-child") {
    compound.isLast = true;
  } else if (sign == '[') {
    std::optional<Test> test = ReadTest(text, name);
    if (!test) return false;
    compound.tests.push_back(std::move(*test));
  } else {
    return false;
  }
  return true;
}

// Reads up to the next blank or ">". An id makes a rule stronger than any number of classes, and a class stronger than
// any number of element names.
bool CZR_CssStyleSheet::ReadCompound(std::string_view& text, Compound& compound, int& strength) {
  constexpr int kOfName = 1, kOfClass = 1000, kOfId = 1'000'000;
  const std::size_t before = text.size();
  if (text.starts_with('*')) {
    text.remove_prefix(1);
  } else if (const std::string_view name = TakeName(text); !name.empty()) {
    compound.kind = zrsvgparser::SvgFindElement(name);
    if (!compound.kind) return false;
    strength += kOfName;
  }
  while (!text.empty() && text[0] != '>' && kBlanks.find(text[0]) == kBlanks.npos) {
    const char sign = text[0];
    text.remove_prefix(1);
    const std::string name(TakeName(text));
    if (name.empty()) return false;
    strength += sign == '#' ? kOfId : kOfClass;
    if (!AddTest(sign, name, text, compound)) return false;
  }
  return text.size() < before;
}

template <class Visit>
static void ForEachWord(std::string_view text, Visit visit) {
  for (std::size_t start, end = 0; (start = text.find_first_not_of(kBlanks, end)) != text.npos;) {
    end = std::min(text.find_first_of(kBlanks, start), text.size());
    visit(text.substr(start, end - start));
  }
}

bool CZR_CssStyleSheet::Test::Passes(std::string_view text) const {
  bool found = false;
  switch (how) {
    case Exists:
      return text.data() != nullptr;  // null: the element has no such attribute
    case Equals:
      return text.data() && text == value;
    case HasWord:
      ForEachWord(text, [&](std::string_view each) { found |= each == value; });
      return found;
    case BeginsWith:
      return !value.empty() && text.starts_with(value);
    case EndsWith:
      return !value.empty() && text.ends_with(value);
    case Holds:
      return !value.empty() && text.find(value) != text.npos;
    case IsOfKind:
      return text.starts_with(value) && (text.size() == value.size() || text[value.size()] == '-');
  }
  return false;
}

// Whether the element fits the rule's compound of that index, and elements around it the further ones.
bool CZR_CssStyleSheet::Fits(const Rule& rule, std::size_t index, const SvgNode& node, long& allowed) {
  const Compound& compound = rule.compounds[index];
  if (--allowed < 0) return false;
  if (compound.kind && *compound.kind != node.kind) return false;
  if (compound.isFirst && node.parent && node.parent->firstChild != &node) return false;
  if (compound.isLast && node.next) return false;
  const bool passes = std::ranges::all_of(compound.tests, [&](const Test& test) {
    const std::string_view value = node.Get(test.name);
    allowed -= std::ssize(value);
    return test.Passes(value);
  });
  if (!passes || index + 1 == rule.compounds.size()) return passes;
  for (const SvgNode* outer = node.parent; outer && allowed >= 0; outer = outer->parent) {
    if (Fits(rule, index + 1, *outer, allowed)) return true;
    if (compound.isChildOfNext) break;
  }
  return false;
}

void CZR_CssStyleSheet::VisitStyles(const SvgNode& node, long& allowed,
                                    const std::function<bool(std::string_view)>& visit) const {
  if (m_rules.empty()) return;
  std::vector<std::size_t> fitting;
  const auto add = [&](std::string_view name) {
    const auto found = m_byName.find(name);
    if (found == m_byName.end()) return;
    for (const std::size_t rule : found->second) {
      if (allowed >= 0 && Fits(m_rules[rule], 0, node, allowed)) fitting.push_back(rule);
    }
  };
  add("");
  if (const std::string_view id = node.Get("id"); !id.empty()) add("#" + std::string(id));
  ForEachWord(node.Get("class"), add);
  std::ranges::sort(fitting, {}, [this](std::size_t rule) { return std::pair(m_rules[rule].strength, rule); });
  for (const std::size_t rule : fitting) {
    if (!visit(m_declarations[m_rules[rule].declarations])) return;
  }
}
