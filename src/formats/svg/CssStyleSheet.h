// The rules of a drawing's style elements.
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
  // Adds to the rules that are there. Selectors may name elements, classes, ids and attributes, and what these stand
  // in; those that ask for more, and what is not complete, are dropped.
  void Parse(std::string_view text);
  // The declarations of all rules that fit the element, the strongest last; `visit` answers false to stop. Each look at
  // an element, and each byte of it, costs one of `allowed`; below 0 it stops.
  void VisitStyles(const zrsvgparser::SvgNode& node, long& allowed,
                   const std::function<bool(std::string_view)>& visit) const;

 private:
  struct Test {
    enum How { Exists, Equals, HasWord, BeginsWith, EndsWith, Holds, IsOfKind } how;  // the last: up to a hyphen
    std::string name, value;

    bool Passes(std::string_view text) const;
  };
  struct Compound {  // what one element must be
    std::optional<zrsvgparser::Element> kind{};
    std::vector<Test> tests{};
    bool isFirst = false, isLast = false;  // of its parent's children
    bool isChildOfNext = false;            // else anywhere below
  };
  struct Rule {
    std::vector<Compound> compounds{};  // from the element outwards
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
  // Their numbers, by a class or "#id" that the element must have; by nothing: any may fit.
  std::map<std::string, std::vector<std::size_t>, std::less<>> m_byName;
};
