// Runs a whole PostScript file, and follows the comments that give it its structure.
#pragma once

#include "formats/postscript/PostscriptVM.h"
#include "formats/postscript/PostscriptVM_Tokenizer.h"

namespace postscript {

struct Program {
  std::string_view text{};  // after its first line; without a preview
  int languageLevel = 3;
  std::optional<CZR_DoubleRect> box{};  // that it says it paints in; the top is below
  bool interpretsPdf = false;           // Ghostscript's: its pages are PDF, which its prolog reads by itself
};
std::optional<Program> FindProgram(std::string_view file);  // none: it is no PostScript
bool IsPdf(std::string_view file);                          // whatever it holds

class CZR_PostscriptParser {
 public:
  CZR_PostscriptParser(CZR_PostscriptVM& vm, std::string_view text) : m_vm(vm), m_tokenizer(vm, text) {}

  bool Run();  // false: it has failed, or is cut off; what was painted before stays

 private:
  struct Block;

  void DispatchComment(const Comment& comment);
  void Skip(const Block& block);
  void ReadBinary();
  void Recover();

  CZR_PostscriptVM& m_vm;
  CZR_PostscriptVM_Tokenizer m_tokenizer;
  std::vector<const Block*> m_blocks;    // open ones
  std::vector<std::size_t> m_documents;  // embedded ones: how many blocks were open around each
  bool m_isOver = false;
};

}  // namespace postscript
