// The class rules of a drawing's style elements.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

class CZR_CssStyleSheet {
 public:
  // Adds to the rules that are there. Of a selector only a class at its end counts; what is not complete is dropped.
  void Parse(std::string_view text);
  // The declarations of a class attribute's names, in their order; those of one name in the order of the sheets.
  // `visit` answers false to stop.
  void VisitClassStyle(std::string_view classes, const std::function<bool(std::string_view)>& visit) const;

 private:
  void AddRule(std::string_view selectors, std::string_view declarations);

  std::vector<std::string> m_declarations;
  std::map<std::string, std::vector<std::size_t>, std::less<>> m_rules;
};
