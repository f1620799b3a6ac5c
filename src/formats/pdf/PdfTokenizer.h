// Reads tokens from the content of a page, or from a character map. It copies nothing.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace pdf {

struct Token {
  enum Kind { Number, Name, String, HexString, Array, Dictionary, Keyword } kind = Keyword;
  std::string_view text{};  // without its delimiters
  double number = 0;

  std::string GetName() const;   // empty: the token is no name
  std::string GetBytes() const;  // for both kinds of strings
};

class Tokenizer {
 public:
  explicit Tokenizer(std::string_view text) : m_rest(text) {}

  std::optional<Token> Next();  // none: the end
  void SkipInlineImage();       // call it after the operator BI
  std::size_t GetRemaining() const { return m_rest.size(); }
  bool IsCutOff() const { return m_isCutOff; }  // the text has ended inside a token

 private:
  void SkipWhiteSpace();
  std::string_view Take(std::size_t length, std::size_t delimiter = 0);
  std::string_view TakeRegular();
  std::string_view TakeString();
  std::string_view TakeNested();

  std::string_view m_rest;
  bool m_isCutOff = false;
};

}  // namespace pdf
