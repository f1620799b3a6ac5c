// Reads tokens and comments from a PostScript program in memory.
#pragma once

#include <functional>
#include <optional>

#include "formats/postscript/PostscriptValue.h"

namespace postscript {

class CZR_PostscriptVM;

struct Comment {
  // With its percent signs; "%AI5_BeginLayer" of any version of Illustrator is "_BeginLayer".
  std::string_view keyword{};
  std::string_view arguments{};  // the rest of its line
};

std::string_view TakeLine(std::string_view& text);  // the line without CR and LF
std::string_view TakeWord(std::string_view& text);  // up to white space
Comment ReadComment(std::string_view line);

class CZR_PostscriptVM_Tokenizer {
 public:
  CZR_PostscriptVM_Tokenizer(CZR_PostscriptVM& vm, std::string_view text) : m_vm(vm), m_rest(text) {}

  std::optional<Comment> NextComment();  // none: the next thing is a token, or the end
  // Skips comments. None: the end, or a malformed token, after which the interpreter has failed.
  std::optional<Value> NextToken();

  // Skip parts of the program. None: it ended first.
  std::optional<Comment> SkipToComment(const std::function<bool(std::string_view keyword)>& isWanted);
  std::optional<std::string_view> TakeUntil(std::string_view mark);  // skips the mark, too
  std::string_view TakeLine() { return postscript::TakeLine(m_rest); }

  // For operators that read the rest as data.
  std::string_view GetRest() const { return m_rest; }
  void Pass(std::size_t count) { m_rest.remove_prefix(count); }

 private:
  void SkipWhiteSpace();
  bool Take(std::string_view start);
  std::string_view TakeRegular();
  std::optional<Value> ReadToken(int depth);
  std::optional<Value> ReadProcedure(int depth);
  std::optional<std::string> ReadString();
  std::optional<std::string> ReadAngleString();
  Value ReadName();
  Value ExecutableName(std::string_view text);

  CZR_PostscriptVM& m_vm;
  std::string_view m_rest;
};

}  // namespace postscript
