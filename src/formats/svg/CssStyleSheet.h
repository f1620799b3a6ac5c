// The rules from a drawing's style elements.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace zrsvgparser {
enum class Element;
struct SvgNode;
}  // namespace zrsvgparser

class CZR_CssStyleSheet {
 public:
  // Adds rules. Selectors may name elements, classes, ids and attributes, and those of the elements around. Rules with
  // other selectors, and incomplete ones, are dropped.
  void Parse(std::string_view text);
  // Calls `visit` with the declarations of each rule that fits the element, the strongest last, until it answers false.
  // The work is subtracted from `allowed`; below 0 it stops.
  void VisitStyles(const zrsvgparser::SvgNode& node, long& allowed,
                   const std::function<bool(std::string_view)>& visit) const;

 private:
  struct Test {
    enum How { Exists, Equals, HasWord, BeginsWith, EndsWith, Holds, IsOfKind } how;  // IsOfKind: "en" fits "en-GB"
    std::string name, value;

    bool Passes(std::string_view text) const;
  };
  struct Compound {  // the conditions for one element
    std::optional<zrsvgparser::Element> kind{};
    std::vector<Test> tests{};
    bool isFirst = false, isLast = false;  // the element's place among its parent's children
    // True: the element is a child of the next one; false: it may lie anywhere in it.
    bool isChildOfNext = false;
  };
  struct Rule {
    std::vector<Compound> compounds{};  // the first is for the element itself, the next for one around it
    int strength = 0;
    std::size_t declarations = 0;
  };

  void AddRules(std::string_view selectors, std::string_view declarations);
  static std::optional<Rule> ReadSelector(std::string_view text);
  static bool ReadCompound(std::string_view& text, Compound& compound, int& strength);
  static bool AddTest(char sign, const std::string& name, std::string_view& text, Compound& compound);
  static std::optional<Test> ReadTest(std::string_view& text, std::string name);
  static bool Fits(const Rule& rule, std::size_t index, const zrsvgparser::SvgNode& node, long& allowed);

  std::vector<std::string> m_declarations;
  std::vector<Rule> m_rules;
  // The places of rules in m_rules, by a class or "#id" that an element must have; those under "" may fit any element.
  std::map<std::string, std::vector<std::size_t>, std::less<>> m_byName;
};
