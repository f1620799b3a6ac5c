// What makes trees of XML: whole ones, and those of which most is never in memory.
#include <libxml/parser.h>
#include <libxml/parserInternals.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <limits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "core/xml/XmlReader.h"
#include "core/xml/XmlStream.h"
#include "core/xml/XmlTags.h"

namespace {

constexpr std::size_t kMostEntityText = 10'000'000;  // bytes that all entities of a document may stand for
constexpr int kDeepestElement = 2'000;               // callers recurse over the tree
constexpr std::size_t kPiece = 1 << 20;              // bytes
constexpr std::size_t kLargestPiece = 16 << 20;      // bytes; a larger file is never in memory as a whole
constexpr int kOptions = XML_PARSE_NOERROR | XML_PARSE_NOWARNING | XML_PARSE_HUGE | XML_PARSE_NONET | XML_PARSE_COMPACT;

const char* AsText(const xmlChar* text) { return reinterpret_cast<const char*>(text); }

// The library's own check is off for documents with large texts (XML_PARSE_HUGE), so we count before it expands.
class EntityBudget {
 public:
  bool Spend(std::size_t size) {
    m_spent += std::min(size, kMostEntityText + 1);
    return m_spent <= kMostEntityText;
  }

  // The length of the entity's text with all entities in it expanded; beyond the limit where they go in circles.
  std::size_t ExpandedSize(xmlDoc* document, const xmlEntity& entity) {
    const auto [known, isNew] = m_sizes.try_emplace(&entity, kMostEntityText + 1);
    if (!isNew || m_depth > 40) return known->second;
    std::string_view text = entity.content ? AsText(entity.content) : "";
    std::size_t size = text.size();
    ++m_depth;
    for (std::size_t at = 0; size <= kMostEntityText && (at = text.find('&', at)) != text.npos; ++at) {
      const std::string name(text.substr(at + 1, text.find(';', at) - at - 1));
      const xmlEntity* inner = xmlGetDocEntity(document, reinterpret_cast<const xmlChar*>(name.c_str()));
      if (inner && inner->etype != XML_INTERNAL_PREDEFINED_ENTITY) size += ExpandedSize(document, *inner);
    }
    --m_depth;
    m_sizes[&entity] = size;
    return size;
  }

 private:
  std::size_t m_spent = 0;
  int m_depth = 0;
  std::unordered_map<const xmlEntity*, std::size_t> m_sizes;
};

struct Parsing {
  EntityBudget budget{};
  void* stream = nullptr;  // that elements belong to until they end; null: there is none
};

Parsing& ParsingOf(xmlParserCtxt* parser) { return *static_cast<Parsing*>(parser->_private); }

void Refuse(xmlParserCtxt* parser) {
  xmlStopParser(parser);
  parser->wellFormed = 0;
}

xmlEntity* GetEntity(void* context, const xmlChar* name) {
  auto* parser = static_cast<xmlParserCtxt*>(context);
  EntityBudget& budget = ParsingOf(parser).budget;
  xmlEntity* entity = xmlSAX2GetEntity(context, name);
  if (!entity || budget.Spend(budget.ExpandedSize(parser->myDoc, *entity))) return entity;
  Refuse(parser);
  return nullptr;
}

xmlEntity* GetParameterEntity(void* context, const xmlChar* name) {
  auto* parser = static_cast<xmlParserCtxt*>(context);
  xmlEntity* entity = xmlSAX2GetParameterEntity(context, name);
  if (!entity || ParsingOf(parser).budget.Spend(entity->length)) return entity;
  Refuse(parser);
  return nullptr;
}

// A project file repeats a photograph for each of its copies. Long values that are equal share their memory.
void ShareLongValues(xmlNode& element) {
  constexpr std::size_t kLong = 1 << 16;
  xmlDict* const shared = element.doc->dict;  // the library frees no text that lies there
  for (xmlAttr* attribute = element.properties; attribute; attribute = attribute->next) {
    xmlNode* const value = attribute->children;
    if (!value || value->type != XML_TEXT_NODE || strnlen(AsText(value->content), kLong) < kLong) continue;
    if (xmlDictOwns(shared, value->content)) continue;
    if (const xmlChar* kept = xmlDictLookup(shared, value->content, -1))
      xmlFree(std::exchange(value->content, const_cast<xmlChar*>(kept)));
  }
}

// Some projects have an attribute twice, with the same value, and must still open. The library calls such a file
// malformed, and reads on only if it is told to recover.
void PassDoubledAttributes(void*, xmlError* error) {
  if (error->domain == XML_FROM_PARSER && error->code == XML_ERR_ATTRIBUTE_REDEFINED && error->ctxt)
    static_cast<xmlParserCtxt*>(error->ctxt)->recovery = 1;
}

// So that only the element with the doubled attribute is read in spite of it.
void ForgetDoubledAttributes(xmlParserCtxt& parser) {
  if (parser.wellFormed || parser.errNo != XML_ERR_ATTRIBUTE_REDEFINED) return;
  parser.wellFormed = 1;
  parser.errNo = XML_ERR_OK;
  parser.recovery = 0;
}

void StartElement(void* context, const xmlChar* name, const xmlChar* prefix, const xmlChar* uri, int namespaces,
                  const xmlChar** namespaceList, int attributes, int defaulted, const xmlChar** attributeList) {
  auto* parser = static_cast<xmlParserCtxt*>(context);
  ForgetDoubledAttributes(*parser);
  if (parser->nodeNr >= kDeepestElement) return Refuse(parser);
  xmlSAX2StartElementNs(context, name, prefix, uri, namespaces, namespaceList, attributes, defaulted, attributeList);
  if (!parser->node || !parser->node->doc) return;
  ShareLongValues(*parser->node);
  parser->node->_private = parser->node->doc->_private = ParsingOf(parser).stream;
}

// Frees a child that was visited, and what lies before it.
void DropThrough(xmlNode& last) {
  for (const xmlNode* const parent = last.parent; xmlNode* const node = parent->children;) {
    const bool isLast = node == &last;
    xmlUnlinkNode(node);
    xmlFreeNode(node);
    if (isLast) return;
  }
}

void EndStreamElement(void* context, const xmlChar* name, const xmlChar* prefix, const xmlChar* uri) {
  auto* parser = static_cast<xmlParserCtxt*>(context);
  if (parser->node) parser->node->_private = nullptr;
  xmlSAX2EndElementNs(context, name, prefix, uri);
}

using ParserPtr = std::unique_ptr<xmlParserCtxt, decltype(&xmlFreeParserCtxt)>;

// Gives null when there is no memory.
ParserPtr MakeParser(Parsing& parsing) {
  [[maybe_unused]] static const bool ready = (xmlInitParser(), true);  // never cleaned up: other threads may be reading
  ParserPtr parser(xmlNewParserCtxt(), xmlFreeParserCtxt);
  if (!parser) return parser;
  parser->_private = &parsing;
  xmlSetStructuredErrorFunc(nullptr, PassDoubledAttributes);  // this thread's; some print in spite of the options
  parser->sax->getEntity = GetEntity;
  parser->sax->getParameterEntity = GetParameterEntity;
  parser->sax->startElementNs = StartElement;
  if (parsing.stream) parser->sax->endElementNs = EndStreamElement;
  return parser;
}

// 0: it cannot be told.
std::uintmax_t SizeOf(const CZR_Path& path) {
  std::error_code error;
  const std::uintmax_t size = std::filesystem::file_size(path.GetPath().c_str(), error);
  return error ? 0 : size;
}

struct CloseFile {
  void operator()(std::FILE* file) const { std::fclose(file); }
};
using Input = std::unique_ptr<std::FILE, CloseFile>;

Input Open(const CZR_Path& path) { return Input(std::fopen(path.GetPath().c_str(), "rb")); }
Input Open(std::string_view text) {
  return Input(text.empty() ? nullptr : fmemopen(const_cast<char*>(text.data()), text.size(), "rb"));
}

// A text that is given to the library in pieces: at once it takes no more than 2 GB, and copies them.
class InputInPieces {
 public:
  explicit InputInPieces(Input input) : m_input(std::move(input)) {}

  bool StartParser(xmlParserCtxt* parser) const {
    if (!m_input || xmlCtxtResetPush(parser, nullptr, 0, nullptr, nullptr) != 0) return false;
    xmlCtxtUseOptions(parser, kOptions);
    return true;
  }
  bool HasMore() const { return !m_rest.empty() || !std::feof(m_input.get()); }
  std::size_t GetDone() const { return m_done - m_rest.size(); }

  // What comes next, and has not been taken yet. Empty: it has ended, or cannot be read.
  std::string_view Look() {
    if (m_rest.empty() && HasMore()) {
      // The parser looks through an unfinished tag again with each piece, and a picture in an attribute takes many.
      const bool isWithinTag = m_done > 0 && !std::memchr(m_piece.data(), '<', m_size);
      m_piece.resize(isWithinTag ? std::min(2 * m_piece.size(), kLargestPiece) : kPiece);
      m_size = std::fread(m_piece.data(), 1, m_piece.size(), m_input.get());
      m_done += m_size;
      m_rest = {m_piece.data(), m_size};
    }
    return m_rest;
  }
  void Take(std::size_t size) { m_rest.remove_prefix(size); }

  // Gives false when the text is not well formed, or cannot be read.
  bool FeedTo(xmlParserCtxt* parser, std::size_t size) {
    const std::string_view text = Look().substr(0, size);
    Take(text.size());
    return Feed(parser, text);
  }
  bool Feed(xmlParserCtxt* parser, std::string_view text) const {
    xmlParseChunk(parser, text.data(), static_cast<int>(text.size()), !HasMore());
    return parser->wellFormed && parser->errNo != XML_ERR_NO_MEMORY && !std::ferror(m_input.get());
  }

 private:
  Input m_input;
  std::vector<char> m_piece = std::vector<char>(kPiece);
  std::size_t m_size = 0, m_done = 0;
  std::string_view m_rest;  // of the piece
};

// Gives null when the file is not well formed.
xmlDoc* ParseInPieces(const CZR_Path& path) {
  Parsing parsing;
  const ParserPtr parser = MakeParser(parsing);
  InputInPieces file(Open(path));
  bool isSound = parser && file.StartParser(parser.get());
  while (isSound && file.HasMore()) isSound = file.FeedTo(parser.get(), kLargestPiece);
  xmlDoc* const document = parser ? std::exchange(parser->myDoc, nullptr) : nullptr;
  if (isSound) return document;
  xmlFreeDoc(document);
  return nullptr;
}

xmlDoc* ParseText(std::string_view text) {
  Parsing parsing;
  const ParserPtr parser =
      text.size() <= std::numeric_limits<int>::max() ? MakeParser(parsing) : ParserPtr(nullptr, xmlFreeParserCtxt);
  if (!parser) return nullptr;
  return xmlCtxtReadMemory(parser.get(), text.data(), static_cast<int>(text.size()), nullptr, nullptr, kOptions);
}

xmlDoc* ParseFile(const CZR_Path& path) {
  if (SizeOf(path) > kLargestPiece) return ParseInPieces(path);
  const auto bytes = path.ReadWholeFile();
  return bytes ? ParseText(ZR_AsText(*bytes)) : nullptr;
}

CZR_XmlElement RootOf(xmlDoc* document) { return CZR_XmlElement(document ? xmlDocGetRootElement(document) : nullptr); }

}  // namespace

void CZR_XmlReader::FreeDocument::operator()(xmlDoc* document) const { xmlFreeDoc(document); }

bool CZR_XmlReader::ParseFile(const CZR_Path& path) {
  m_document.reset();  // two trees may be too much
  m_document.reset(::ParseFile(path));
  return m_document != nullptr;
}

bool CZR_XmlReader::ParseMemory(std::string_view text) {
  m_document.reset();
  m_document.reset(ParseText(text));
  return m_document != nullptr;
}

CZR_XmlElement CZR_XmlReader::GetRootElement() const { return RootOf(m_document.get()); }

class XmlStream::Source {
 public:
  Source(Input input, std::uintmax_t size, OnRead onRead)
      : m_input(std::move(input)), m_size(size), m_onRead(std::move(onRead)) {
    m_isSound = m_parser && m_input.StartParser(m_parser.get());
  }
  ~Source() { xmlFreeDoc(GetDocument()); }
  Source(const Source&) = delete;
  Source& operator=(const Source&) = delete;

  xmlDoc* GetDocument() const { return m_parser ? m_parser->myDoc : nullptr; }
  bool HasMore() const { return m_isSound && m_input.HasMore(); }

  void ReadOn() {
    BeginPiece();
    const std::string_view text = m_input.Look();
    for (std::size_t at = 0; at < text.size();) at += m_tags.Pass(text.substr(at));
    Check(m_input.FeedTo(m_parser.get(), text.size()));
  }

  // Puts the next children of an open element into texts instead of the tree. If a part of a child is in the tree
  // already, this reads only the rest of that child, into the tree, and a later call gives texts.
  void ReadTexts(const xmlNode& parent, const Choose& choose, std::vector<std::string>& texts) {
    const int depth = DepthOf(parent);
    if (!StandsIn(parent, depth)) return ReadToEndOfChild(depth);
    BeginPiece();
    ChildTexts children(m_tags, choose, texts);
    std::string forTree;
    while (forTree.empty() && !children.AreEnough()) {
      const std::string_view text = m_input.Look();
      Check(!text.empty());
      m_input.Take(children.Take(text, forTree));
    }
    children.Finish();
    if (!forTree.empty()) Check(m_input.Feed(m_parser.get(), forTree));
  }

 private:
  void BeginPiece() {
    Check(HasMore());
    if (m_onRead) m_onRead(m_input.GetDone(), m_size);
  }
  void Check(bool isSound) {
    m_isSound = isSound;
    if (!isSound) throw XmlIsDamaged();
  }

  static int DepthOf(const xmlNode& element) {
    int depth = 0;
    for (const xmlNode* node = &element; node && node->type == XML_ELEMENT_NODE; node = node->parent) ++depth;
    return depth;
  }

  // Whether the tree has all that was read, and is open at that element: neither we nor the parser stand within a tag.
  bool StandsIn(const xmlNode& element, int depth) const {
    const xmlParserInput& left = *m_parser->input;
    return m_tags.GetDepth() == depth && !m_tags.IsWithinTag() && m_parser->node == &element &&
           !std::memchr(left.cur, '<', std::size_t(left.end - left.cur));
  }

  void ReadToEndOfChild(int depth) {
    const std::string_view text = m_input.Look();
    std::size_t size = 0;
    while (size < text.size() && (m_tags.IsWithinTag() || m_tags.GetDepth() > depth))
      size += m_tags.Pass(text.substr(size));
    if (size == 0) return ReadOn();
    Check(m_input.FeedTo(m_parser.get(), size));
  }

  Parsing m_parsing{.stream = this};
  ParserPtr m_parser = MakeParser(m_parsing);
  InputInPieces m_input;
  XmlTags m_tags;
  std::uintmax_t m_size;
  OnRead m_onRead;
  bool m_isSound = false;
};

XmlStream::XmlStream(const CZR_Path& path, OnRead onRead)
    : m_source(std::make_unique<Source>(Open(path), SizeOf(path), std::move(onRead))) {}

XmlStream::XmlStream(std::string_view text) : m_source(std::make_unique<Source>(Open(text), text.size(), nullptr)) {}

XmlStream::~XmlStream() = default;

CZR_XmlElement XmlStream::GetRootElement() const {
  while (!RootOf(m_source->GetDocument()) && m_source->HasMore()) m_source->ReadOn();
  return RootOf(m_source->GetDocument());
}

void XmlStream::ReadToEnd() {
  while (m_source->HasMore()) m_source->ReadOn();
}

void XmlStream::ReadOn(const xmlNode& open) { static_cast<Source*>(open._private)->ReadOn(); }

CZR_XmlElement XmlStream::FindRead(CZR_XmlElement parent, CZR_XmlElement after) {
  const xmlNode* node = after ? after.m_node->next : parent ? parent.m_node->children : nullptr;
  while (node && node->type != XML_ELEMENT_NODE) node = node->next;
  return CZR_XmlElement(node);
}

bool XmlStream::ReadTexts(CZR_XmlElement parent, const Choose& choose, std::vector<std::string>& texts) {
  texts.clear();
  if (!parent || !parent.m_node->_private) return false;
  static_cast<Source*>(parent.m_node->_private)->ReadTexts(*parent.m_node, choose, texts);
  return true;
}

bool XmlStream::IsOpen(CZR_XmlElement element) { return element.m_node->_private; }

void XmlStream::Drop(CZR_XmlElement element) {
  if (element.m_node->doc->_private) DropThrough(const_cast<xmlNode&>(*element.m_node));
}
