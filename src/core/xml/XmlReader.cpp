#include "core/xml/XmlReader.h"

#include <libxml/parser.h>
#include <libxml/parserInternals.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <exception>
#include <filesystem>
#include <fstream>
#include <limits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "core/codec/Base64.h"
#include "core/files/RelativePath.h"
#include "core/text/Numbers.h"
#include "core/xml/XmlPieces.h"

namespace {

constexpr std::size_t kMostEntityText = 10'000'000;  // bytes that all entities of a document may stand for
constexpr int kDeepestElement = 2'000;               // callers recurse over the tree
constexpr std::size_t kPiece = 16 << 20;             // bytes; a larger file is never in memory as a whole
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
  const XmlPieces::IsDone* isDone = nullptr;  // null: the whole tree is wanted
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
  if (parser->node && parser->node->doc) ShareLongValues(*parser->node);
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

// Null: it is not well formed.
template <class Read>
xmlDoc* Parse(Read read, const XmlPieces::IsDone* isDone = nullptr) {
  [[maybe_unused]] static const bool ready = (xmlInitParser(), true);  // never cleaned up: other threads may be reading
  const std::unique_ptr<xmlParserCtxt, decltype(&xmlFreeParserCtxt)> parser(xmlNewParserCtxt(), xmlFreeParserCtxt);
  if (!parser) return nullptr;
  Parsing parsing{.isDone = isDone};
  parser->_private = &parsing;
  xmlSetStructuredErrorFunc(nullptr, PassDoubledAttributes);  // this thread's; some print in spite of the options
  parser->sax->getEntity = GetEntity;
  parser->sax->getParameterEntity = GetParameterEntity;
  parser->sax->startElementNs = StartElement;
  if (isDone) parser->sax->endElementNs = EndElement;
  xmlDoc* const document = read(parser.get());
  if (parsing.thrown) {
    xmlFreeDoc(document);
    std::rethrow_exception(parsing.thrown);
  }
  return document;
}

// At once, the library takes no more than 2 GB, and copies them.
xmlDoc* ReadInPieces(xmlParserCtxt* parser, const CZR_Path& path) {
  std::ifstream file(path.GetPath().c_str(), std::ios::binary);
  if (xmlCtxtResetPush(parser, nullptr, 0, nullptr, nullptr) != 0) return nullptr;
  xmlCtxtUseOptions(parser, kOptions);
  for (std::vector<char> piece(kPiece); file && parser->wellFormed;) {
    file.read(piece.data(), kPiece);
    xmlParseChunk(parser, piece.data(), static_cast<int>(file.gcount()), !file);
  }
  xmlDoc* const document = std::exchange(parser->myDoc, nullptr);
  if (parser->wellFormed && parser->errNo != XML_ERR_NO_MEMORY && file.eof()) return document;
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
  if (std::filesystem::file_size(path.GetPath().c_str(), error) > kPiece && !error)
    return Parse([&path](xmlParserCtxt* parser) { return ReadInPieces(parser, path); }, isDone);
  const auto bytes = path.ReadWholeFile();
  return bytes ? ParseText(ZR_AsText(*bytes), isDone) : nullptr;
}

std::string_view ContentOf(const xmlNode& node) { return node.content ? AsText(node.content) : ""; }
bool IsText(const xmlNode& node) { return node.type == XML_TEXT_NODE || node.type == XML_CDATA_SECTION_NODE; }

std::string EntityText(const xmlNode& reference) {
  const auto* entity = reinterpret_cast<const xmlEntity*>(reference.children);
  if (!entity) return {};
  xmlChar* text = xmlNodeListGetString(reference.doc, entity->children, 1);
  std::string result = text ? AsText(text) : "";
  xmlFree(text);
  return result;
}

std::string CollectText(const xmlNode* first) {
  std::string text;
  for (const xmlNode* node = first; node; node = node->next) {
    if (IsText(*node)) text += ContentOf(*node);
    if (node->type == XML_ENTITY_REF_NODE) text += EntityText(*node);
  }
  return text;
}

CZR_Color ParseColor(std::string_view text, CZR_Color color) {
  std::vector<std::string_view> fields;
  for (std::size_t at = 0; at < text.size() && fields.size() < 5;) {
    const std::size_t end = std::min(text.find(';', at), text.size());
    if (end > at) fields.push_back(text.substr(at, end - at));
    at = end + 1;
  }
  const auto number = [&](int field) { return ZR_StringToDouble(fields[field]); };
  if (fields.size() >= 4 && fields[0] == "rgb") {
    color.SetColorMode(CZR_Color::kRgb);
    color.SetRGB(number(1), number(2), number(3));
  } else if (fields.size() == 5 && fields[0] == "cmyk") {
    color.SetColorMode(CZR_Color::kCmyk);
    color.SetCMYK(number(1), number(2), number(3), number(4));
  }
  return color;
}

}  // namespace

// What `parse` makes of the text, if there is one. It lies in the document, unless it comes in pieces.
template <class T, class Parse>
T CZR_XmlElement::Read(const T& standard, Parse parse) const {
  if (!m_node) return standard;
  const xmlNode* first = m_node->children;
  const bool isWhole = first && !first->next && IsText(*first);
  const std::string pieces = isWhole ? std::string() : CollectText(first);
  const std::string_view text = isWhole ? ContentOf(*first) : pieces;
  return text.empty() && m_node->type == XML_ATTRIBUTE_NODE ? standard : parse(text);
}

std::string_view CZR_XmlElement::GetName() const { return m_node ? AsText(m_node->name) : ""; }

XmlChildren CZR_XmlElement::GetChildren() const {
  return XmlChildren(m_node && m_node->type == XML_ELEMENT_NODE ? m_node->children : nullptr);
}

CZR_XmlElement CZR_XmlElement::GetAttribute(std::string_view name) const {
  if (!m_node || m_node->type != XML_ELEMENT_NODE) return {};
  for (const xmlAttr* attribute = m_node->properties; attribute; attribute = attribute->next) {
    if (name == AsText(attribute->name)) return CZR_XmlElement(reinterpret_cast<const xmlNode*>(attribute));
  }
  return {};
}

CZR_XmlAttributes::CZR_XmlAttributes(CZR_XmlElement element) {
  const bool isElement = element.m_node && element.m_node->type == XML_ELEMENT_NODE;
  m_first = m_next = isElement ? reinterpret_cast<const xmlNode*>(element.m_node->properties) : nullptr;
}

CZR_XmlElement CZR_XmlAttributes::Find(std::string_view name) {
  const auto search = [&](const xmlNode* from, const xmlNode* to) {
    while (from != to && name != AsText(from->name)) from = from->next;
    return from == to ? nullptr : from;
  };
  const xmlNode* found = search(m_next, nullptr);
  if (!found) found = search(m_first, m_next);
  if (found) m_next = found->next;
  return CZR_XmlElement(found);
}

CZR_String CZR_XmlElement::GetText(std::string_view standard) const {
  return Read(CZR_String(standard), [](std::string_view text) { return CZR_String(text); });
}
long CZR_XmlElement::GetLong(long standard) const { return Read(standard, ZR_ParseLong); }
unsigned long CZR_XmlElement::GetULong(unsigned long standard) const { return Read(standard, ZR_ParseULong); }
double CZR_XmlElement::GetDouble(double standard) const { return Read(standard, ZR_StringToDouble); }
bool CZR_XmlElement::GetBool(bool standard) const { return Read(standard, ZR_IsTrue); }
Bytes CZR_XmlElement::GetBase64() const { return Read(Bytes(), ZR_Base64Decode); }

CZR_Color CZR_XmlElement::GetColor(const CZR_Color& standard) const {
  return Read(standard, [&](std::string_view text) { return ParseColor(text, standard); });
}

CZR_Path CZR_XmlElement::GetPath(const CZR_Path& folder) const {
  const CZR_Path path(GetText());
  return path.IsRelative() && !folder.IsEmpty() ? ZR_MakeAbsolutePath(path, folder) : path;
}

XmlChildren::Iterator::Iterator(const xmlNode* node) : m_node(node) {
  while (m_node && m_node->type != XML_ELEMENT_NODE) m_node = m_node->next;
}

XmlChildren::Iterator& XmlChildren::Iterator::operator++() { return *this = Iterator(m_node->next); }

XmlChildren::Iterator XmlChildren::Iterator::operator++(int) {
  const Iterator before = *this;
  ++*this;
  return before;
}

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

static CZR_XmlElement RootOf(xmlDoc* document) {
  return CZR_XmlElement(document ? xmlDocGetRootElement(document) : nullptr);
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
