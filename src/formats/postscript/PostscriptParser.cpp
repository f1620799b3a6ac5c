#include "formats/postscript/PostscriptParser.h"

#include <charconv>

#include "core/io/BitReaderLittleEndian.h"
#include "core/text/Numbers.h"
#include "formats/postscript/operators/Operators.h"

namespace postscript {

using Parser = CZR_PostscriptParser;

static constexpr std::string_view kSignature = "%!PS-Adobe", kPdfSignature = "%PDF-";

struct Parser::Block {
  enum Kind { Strict, Lenient, Skipped, LeftOut };  // a lenient one may fail; the user hears of what is left out
  std::string_view begin, end;
  Kind kind;

  bool IsRun() const { return kind == Strict || kind == Lenient; }
};

bool IsPdf(std::string_view file) { return file.find(kPdfSignature) < file.find(kSignature); }

// Reads the box from the arguments of the comment. If they are "(atend)", it is in the last comment of that name.
static std::optional<CZR_DoubleRect> ReadBox(std::string_view arguments, std::string_view file) {
  constexpr std::string_view kBoundingBox = "%%BoundingBox:";
  std::string_view rest = arguments;
  if (TakeWord(rest) == "(atend)") {
    const std::size_t last = file.rfind(kBoundingBox);
    if (last == file.npos) return std::nullopt;
    file.remove_prefix(last + kBoundingBox.size());
    arguments = TakeLine(file);
  }
  std::array<double, 4> sides{};
  for (double& side : sides) {
    const std::string_view word = TakeWord(arguments);
    if (std::from_chars(word.begin(), word.end(), side).ptr != word.end() || word.empty()) return std::nullopt;
  }
  const auto [left, low, right, high] = sides;
  return left < right && low < high ? std::optional(CZR_DoubleRect{left, low, right, high}) : std::nullopt;
}

std::optional<Program> FindProgram(std::string_view file) {
  if (file.starts_with("\xC5\xD0\xD3\xC6")) {  // a header says where the program lies beside its preview
    CZR_BitReaderLittleEndian header(file.substr(4));
    const std::size_t start = header.ReadUInt32(), length = header.ReadUInt32();
    if (start < file.size() && file.substr(start, length).starts_with(kSignature)) file = file.substr(start, length);
  }
  const std::size_t start = file.find(kSignature);
  if (start == file.npos || IsPdf(file)) return std::nullopt;
  file.remove_prefix(start);
  TakeLine(file);
  Program program{file};
  while (file.starts_with('%') || file.starts_with('\r') || file.starts_with('\n')) {
    const Comment comment = ReadComment(TakeLine(file));
    if (comment.keyword == "%%EndComments") break;
    program.interpretsPdf |= comment.keyword == "%%Creator:" && comment.arguments.ends_with("ps2write)");
    if (comment.keyword == "%%BoundingBox:") program.box = ReadBox(comment.arguments, file);
    const long level = comment.keyword == "%%LanguageLevel:" ? ZR_StringToLong(comment.arguments) : 0;
    if (level >= 1 && level <= 3) program.languageLevel = int(level);
  }
  return program;
}

bool Parser::Run() {
  m_vm.input = &m_tokenizer;
  while (!m_isOver && m_vm.Spend(1)) {
    if (const std::optional<Comment> comment = m_tokenizer.NextComment()) {
      DispatchComment(*comment);
    } else if (const std::optional<Value> token = m_tokenizer.NextToken()) {
      m_vm.ExecuteToken(*token);
    } else if (!m_vm.HasFailed()) {
      break;
    }
    if (m_vm.HasFailed()) Recover();
  }
  m_vm.input = nullptr;
  m_vm.EndCompound();
  if (m_vm.HasFailed()) return m_vm.GetError() == Error::Quit;
  // A file without an end mark is whole if it ends outside of all blocks, and with no path that waits to be painted.
  return m_isOver || m_vm.isPageShown || (m_blocks.empty() && m_vm.graphics.path.GetNodes().size() < 2);
}

void Parser::DispatchComment(const Comment& comment) {
  static constexpr Block kBlocks[] = {{"%%BeginProlog", "%%EndProlog", Block::Lenient},
                                      {"%%BeginResource:", "%%EndResource", Block::Lenient},
                                      {"%%BeginSetup", "%%EndSetup", Block::Lenient},
                                      {"%%BeginPageSetup", "%%EndPageSetup", Block::Lenient},
                                      {"%%BeginDefaults", "%%EndDefaults", Block::Lenient},
                                      {"%%Page:", "%%PageTrailer", Block::Strict},
                                      {"_BeginLayer", "_EndLayer--", Block::Strict},
                                      {"_BeginRaster", "_EndRaster", Block::LeftOut},
                                      {"_Begin_NonPrinting", "_End_NonPrinting--", Block::Skipped},
                                      {"_BeginPalette", "_EndPalette", Block::Skipped}};
  auto [keyword, arguments] = comment;
  const std::size_t outerBlocks = m_documents.empty() ? 0 : m_documents.back();
  if (const Block* const block = std::ranges::find(kBlocks, keyword, &Block::begin); block != std::end(kBlocks)) {
    if (block->IsRun())
      m_blocks.push_back(block);
    else
      Skip(*block);
  } else if (m_blocks.size() > outerBlocks && keyword == m_blocks.back()->end) {
    m_blocks.pop_back();
  } else if (keyword == "%%Trailer" || keyword == "%%EOF") {
    m_isOver = m_documents.empty();
  } else if (keyword == "%%BeginDocument:" || keyword == "%%BeginDocument") {
    m_documents.push_back(m_blocks.size());
  } else if (keyword == "%%EndDocument" && !m_documents.empty()) {
    m_blocks.resize(outerBlocks);
    m_documents.pop_back();
  } else if (keyword == "%%IncludeResource:" && TakeWord(arguments) == "procset") {
    // The file relies on procedures that it does not bring. An empty dictionary of that name stands in for them: the
    // program asks for it, and may define in it what it misses.
    if (const std::string_view name = TakeWord(arguments); !name.empty()) m_vm.Begin(*m_vm.NewDictionary(name));
  } else if (keyword == "%%BeginBinary:") {
    ReadBinary();
  }
}

void Parser::Skip(const Block& block) {
  m_vm.othersLeftOut += block.kind == Block::LeftOut;
  if (!m_tokenizer.SkipToComment([&block](std::string_view keyword) { return keyword == block.end; })) {
    m_vm.Fail(Error::Syntax);
  }
}

// A program that defines the command reads the data by itself.
void Parser::ReadBinary() {
  std::string_view header = m_tokenizer.TakeLine();
  std::string_view line = header;
  if (const Value* const command = m_vm.Lookup(m_vm.Intern(TakeWord(line))); command && command->IsProcedure()) {
    m_vm.RunText(header);
    if (!m_vm.HasFailed()) m_tokenizer.TakeUntil("%%EndBinary");
    m_tokenizer.TakeLine();
    return;
  }
  const std::optional<std::string_view> data = m_tokenizer.TakeUntil("%%EndBinary");
  m_tokenizer.TakeLine();
  if (data)
    ReadInlineImage(m_vm, TakeWord(header), *data);
  else
    m_vm.Fail(Error::Syntax);
}

// After a failure in a prolog or a setup, only the rest of that is skipped.
void Parser::Recover() {
  const std::size_t outerBlocks = m_documents.empty() ? 0 : m_documents.back();
  const auto isLenient = [this] { return !m_blocks.empty() && m_blocks.back()->kind == Block::Lenient; };
  if (!isLenient() || !m_vm.Absorb()) return;
  const std::optional<Comment> end = m_tokenizer.SkipToComment([](std::string_view keyword) {
    return keyword == "%%EndSetup" || keyword == "%%EndPageSetup" || keyword == "%%EOF";
  });
  if (!end || (end->keyword == "%%EOF" && m_documents.empty())) return m_vm.Fail(Error::Syntax);
  m_vm.othersLeftOut += end->keyword == "%%EOF";
  while (m_blocks.size() > outerBlocks && isLenient()) m_blocks.pop_back();
}

}  // namespace postscript
