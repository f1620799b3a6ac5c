// What makes trees of XML: whole ones, and those of which most is never in memory.
#include <libxml/parser.h>
#include <libxml/parserInternals.h>

#include <algorithm>
#include <cstring>
#include <exception>
#include <filesystem>
#include <fstream>
#include <limits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "core/xml/XmlPieces.h"
#include "core/xml/XmlReader.h"
#include "core/xml/XmlStream.h"

namespace {

constexpr std::size_t kMostEntityText = 10'000'000;  // bytes that all entities of a document may stand for
constexpr int kDeepestElement = 2'000;               // callers recurse over the tree
constexpr std::size_t kPiece = 1 << 20;              // bytes
constexpr std::size_t kLargestPiece = 16 << 20;      // likewise; a larger file is never in memory as a whole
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
    return m_sizes[&entity] = size;
  }

 private:
  std::size_t m_spent = 0;
  int m_depth = 0;
  std::unordered_map<const xmlEntity*, std::size_t> m_sizes;
};

struct Parsing {
  EntityBudget budget{};
  const XmlPieces::IsDone* isDone = nullptr;  // null: no pieces are wanted
  void* stream = nullptr;                     // that elements belong to until they end; null: there is none
  std::exception_ptr thrown{};                // by it; the library's own functions cannot pass it on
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

// A project has a photograph once for each of its copies. Equal values that are so long are kept once.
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

// Some projects have an attribute twice, with one value: that must not cost the whole file. The library goes on only
// where it recovers, and calls the file malformed.
void PassDoubledAttributes(void*, xmlError* error) {
  if (error->domain == XML_FROM_PARSER && error->code == XML_ERR_ATTRIBUTE_REDEFINED && error->ctxt)
    static_cast<xmlParserCtxt*>(error->ctxt)->recovery = 1;
}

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

void DropThrough(xmlNode& last) {
  for (const xmlNode* const parent = last.parent; xmlNode* const node = parent->children;) {
    const bool isLast = node == &last;
    xmlUnlinkNode(node);
    xmlFreeNode(node);
    if (isLast) return;
  }
}

void EndElement(void* context, const xmlChar* name, const xmlChar* prefix, const xmlChar* uri) {
  auto* parser = static_cast<xmlParserCtxt*>(context);
  xmlNode* const element = parser->node;
  const int depth = parser->nodeNr;
  xmlSAX2EndElementNs(context, name, prefix, uri);
  Parsing& parsing = ParsingOf(parser);
  if (!element || !parser->wellFormed) return;
  try {
    if ((*parsing.isDone)(XmlPiece(element, depth)) && depth > 1) DropThrough(*element);
  } catch (...) {
    parsing.thrown = std::current_exception();
    Refuse(parser);
  }
}

void EndStreamElement(void* context, const xmlChar* name, const xmlChar* prefix, const xmlChar* uri) {
  auto* parser = static_cast<xmlParserCtxt*>(context);
  if (parser->node) parser->node->_private = nullptr;
  xmlSAX2EndElementNs(context, name, prefix, uri);
}

using ParserPtr = std::unique_ptr<xmlParserCtxt, decltype(&xmlFreeParserCtxt)>;

// Null: there is no memory.
ParserPtr MakeParser(Parsing& parsing) {
  [[maybe_unused]] static const bool ready = (xmlInitParser(), true);  // never cleaned up: other threads may be reading
  ParserPtr parser(xmlNewParserCtxt(), xmlFreeParserCtxt);
  if (!parser) return parser;
  parser->_private = &parsing;
  xmlSetStructuredErrorFunc(nullptr, PassDoubledAttributes);  // this thread's; some print in spite of the options
  parser->sax->getEntity = GetEntity;
  parser->sax->getParameterEntity = GetParameterEntity;
  parser->sax->startElementNs = StartElement;
  if (parsing.isDone) parser->sax->endElementNs = EndElement;
  if (parsing.stream) parser->sax->endElementNs = EndStreamElement;
  return parser;
}

// Null: it is not well formed.
template <class Read>
xmlDoc* Parse(Read read, const XmlPieces::IsDone* isDone = nullptr) {
  Parsing parsing{.isDone = isDone};
  const ParserPtr parser = MakeParser(parsing);
  if (!parser) return nullptr;
  xmlDoc* const document = read(parser.get());
  if (parsing.thrown) {
    xmlFreeDoc(document);
    std::rethrow_exception(parsing.thrown);
  }
  return document;
}

// At once, the library takes no more than 2 GB, and copies them.
class FileInPieces {
 public:
  explicit FileInPieces(const CZR_Path& path) : m_file(path.GetPath().c_str(), std::ios::binary) {}

  bool StartParser(xmlParserCtxt* parser) const {
    if (!m_file || xmlCtxtResetPush(parser, nullptr, 0, nullptr, nullptr) != 0) return false;
    xmlCtxtUseOptions(parser, kOptions);
    return true;
  }
  bool HasMore() const { return bool(m_file); }
  std::size_t GetDone() const { return m_done; }

  // False: it is not well formed, or cannot be read.
  bool FeedTo(xmlParserCtxt* parser) {
    m_file.read(m_piece.data(), std::ssize(m_piece));
    const auto size = static_cast<std::size_t>(m_file.gcount());
    m_done += size;
    xmlParseChunk(parser, m_piece.data(), static_cast<int>(size), !m_file);
    // The parser looks through an unfinished tag again with each piece, and a picture in an attribute takes many.
    const bool isWithinTag = !std::memchr(m_piece.data(), '<', size);
    m_piece.resize(isWithinTag ? std::min(2 * m_piece.size(), kLargestPiece) : kPiece);
    return parser->wellFormed && parser->errNo != XML_ERR_NO_MEMORY && (m_file || m_file.eof());
  }

 private:
  std::ifstream m_file;
  std::vector<char> m_piece = std::vector<char>(kPiece);
  std::size_t m_done = 0;
};

xmlDoc* ReadInPieces(xmlParserCtxt* parser, const CZR_Path& path) {
  FileInPieces file(path);
  bool isSound = file.StartParser(parser);
  while (isSound && file.HasMore()) isSound = file.FeedTo(parser);
  xmlDoc* const document = std::exchange(parser->myDoc, nullptr);
  if (isSound) return document;
  xmlFreeDoc(document);
  return nullptr;
}

xmlDoc* ParseText(std::string_view text, const XmlPieces::IsDone* isDone = nullptr) {
  if (text.size() > std::numeric_limits<int>::max()) return nullptr;
  const auto read = [text](xmlParserCtxt* parser) {
    return xmlCtxtReadMemory(parser, text.data(), static_cast<int>(text.size()), nullptr, nullptr, kOptions);
  };
  return Parse(read, isDone);
}

xmlDoc* ParseWholeFile(const CZR_Path& path, const XmlPieces::IsDone* isDone = nullptr) {
  std::error_code error;
  if (std::filesystem::file_size(path.GetPath().c_str(), error) > kLargestPiece && !error)
    return Parse([&path](xmlParserCtxt* parser) { return ReadInPieces(parser, path); }, isDone);
  const auto bytes = path.ReadWholeFile();
  return bytes ? ParseText(ZR_AsText(*bytes), isDone) : nullptr;
}

CZR_XmlElement RootOf(xmlDoc* document) { return CZR_XmlElement(document ? xmlDocGetRootElement(document) : nullptr); }

}  // namespace

void CZR_XmlReader::FreeDocument::operator()(xmlDoc* document) const { xmlFreeDoc(document); }

bool CZR_XmlReader::ParseFile(const CZR_Path& path) {
  m_document.reset();  // two trees may be too much
  m_document.reset(ParseWholeFile(path));
  return m_document != nullptr;
}

bool CZR_XmlReader::ParseMemory(std::string_view text) {
  m_document.reset();
  m_document.reset(ParseText(text));
  return m_document != nullptr;
}

CZR_XmlElement CZR_XmlReader::GetRootElement() const { return RootOf(m_document.get()); }
CZR_XmlElement XmlPieces::GetRootElement() const { return RootOf(m_document.get()); }

CZR_XmlElement XmlPiece::GetElement(int depth) const {
  const xmlNode* element = m_element;
  for (int at = m_depth; at > depth; --at) element = element->parent;
  return CZR_XmlElement(element);
}

bool XmlPieces::ParseFile(const CZR_Path& path, const IsDone& isDone) {
  m_document.reset(ParseWholeFile(path, &isDone), xmlFreeDoc);
  return m_document != nullptr;
}

bool XmlPieces::ParseMemory(std::string_view text, const IsDone& isDone) {
  m_document.reset(ParseText(text, &isDone), xmlFreeDoc);
  return m_document != nullptr;
}

class XmlStream::Source {
 public:
  Source(const CZR_Path& path, OnRead onRead) : m_file(path), m_onRead(std::move(onRead)) {
    std::error_code error;
    m_size = std::filesystem::file_size(path.GetPath().c_str(), error);
    m_isSound = !error && m_parser && m_file.StartParser(m_parser.get());
  }
  ~Source() { xmlFreeDoc(GetDocument()); }
  Source(const Source&) = delete;
  Source& operator=(const Source&) = delete;

  xmlDoc* GetDocument() const { return m_parser ? m_parser->myDoc : nullptr; }
  bool HasMore() const { return m_isSound && m_file.HasMore(); }

  void ReadOn() {
    if (!HasMore()) throw XmlIsDamaged();
    if (m_onRead) m_onRead(m_file.GetDone(), m_size);
    m_isSound = m_file.FeedTo(m_parser.get());
    if (!m_isSound) throw XmlIsDamaged();
  }

 private:
  Parsing m_parsing{.stream = this};
  ParserPtr m_parser = MakeParser(m_parsing);
  FileInPieces m_file;
  OnRead m_onRead;
  std::uintmax_t m_size = 0;
  bool m_isSound = false;
};

XmlStream::XmlStream(const CZR_Path& path, OnRead onRead)
    : m_source(std::make_unique<Source>(path, std::move(onRead))) {}

XmlStream::~XmlStream() = default;

CZR_XmlElement XmlStream::GetRootElement() const {
  while (!RootOf(m_source->GetDocument()) && m_source->HasMore()) m_source->ReadOn();
  return RootOf(m_source->GetDocument());
}

void XmlStream::ReadToEnd() {
  while (m_source->HasMore()) m_source->ReadOn();
}

void XmlStream::ReadOn(const xmlNode& open) { static_cast<Source*>(open._private)->ReadOn(); }

void XmlStream::Drop(CZR_XmlElement element) {
  if (element.m_node->doc->_private) DropThrough(const_cast<xmlNode&>(*element.m_node));
}
