// Runs a whole PostScript file, and follows the comments that give it its structure.
#pragma once

#include "formats/postscript/PostscriptVM.h"
#include "formats/postscript/PostscriptVM_Tokenizer.h"

namespace postscript {

struct Program {
  std::string_view text{};  // without its first line, and without a preview picture
  int languageLevel = 3;
  std::optional<CZR_DoubleRect> box{};  // the frame that the file states, in points: `bottom` is its upper edge
  bool interpretsPdf = false;           // it was written by Ghostscript, and holds its pages as PDF
};
std::optional<Program> FindProgram(std::string_view file);  // none: the file is not PostScript
bool IsPdf(std::string_view file);                          // whether a file is PDF, whatever its name says

class CZR_PostscriptParser {
 public:
  CZR_PostscriptParser(CZR_PostscriptVM& vm, std::string_view text) : m_vm(vm), m_tokenizer(vm, text) {}

  bool Run();  // false: the program has failed, or its end is missing; what it painted before stays

 private:
  struct Block;

  void DispatchComment(const Comment& comment);
  void Skip(const Block& block);
  void ReadBinary();
  void Recover();

  CZR_PostscriptVM& m_vm;
  CZR_PostscriptVM_Tokenizer m_tokenizer;
  std::vector<const Block*> m_blocks;    // those that are open
  std::vector<std::size_t> m_documents;  // for each embedded document that is open: how many blocks are open around it
  bool m_isOver = false;
};

}  // namespace postscript
