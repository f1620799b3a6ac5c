/*
 * Reads names, texts and typed values out of libxml2 nodes, with one kind of handle for elements
 * and attributes. The typed getters end up in Read, which gathers the text of a node and gives it
 * to a parser, while FindElement supplies child elements one by one. A node whose _private is set
 * has not been read to its end: both then call XmlStream::ReadOn and look again, so merely asking
 * for a value can make the tree grow.
 */
#include "core/xml/XmlReader.h"

#include <libxml/tree.h>

#include <algorithm>
#include <vector>

#include "core/codec/Base64.h"
#include "core/files/RelativePath.h"
#include "core/text/Numbers.h"
#include "core/xml/XmlStream.h"

namespace {

const char* AsText(const xmlChar* text) { return reinterpret_cast<const char*>(text); }

std::string_view ContentOf(const xmlNode& node) { return node.content ? AsText(node.content) : ""; }
bool IsText(const xmlNode& node) { return node.type == XML_TEXT_NODE || node.type == XML_CDATA_SECTION_NODE; }

std::string EntityText(const xmlNode& reference) {
  // The child of a reference node is the declaration of the entity, not a text. Without a
  // declaration the reference counts as empty.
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

// `color` comes in as the standard and goes back unchanged unless the text has one of the two
// forms.
CZR_Color ParseColor(std::string_view text, CZR_Color color) {
  std::vector<std::string_view> fields;
  for (std::size_t at = 0; at < text.size() && fields.size() < 5;) {
    const std::size_t end = std::min(text.find(';', at), text.size());
    // Empty fields are skipped, so "rgb;;1;0;0" reads like "rgb;1;0;0". The loop stops at five
    // fields, and what follows them is ignored.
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

// The first element in the parent after that child, or of all. In a stream it may not have been read yet.
const xmlNode* FindElement(const xmlNode& parent, const xmlNode* after) {
  while (true) {
    // Each round starts again from `after`, since ReadOn may have added siblings behind it. That
    // is why `after` must still be in the tree.
    const xmlNode* node = after ? after->next : parent.children;
    while (node && node->type != XML_ELEMENT_NODE) node = node->next;
    if (node || !parent._private) return node;
    XmlStream::ReadOn(parent);
  }
}

}  // namespace

// Gives what `parse` makes of the text, if there is one. The text lies in the document, unless that has it in parts.
template <class T, class Parse>
T CZR_XmlElement::Read(const T& standard, Parse parse) const {
  if (!m_node) return standard;
  while (m_node->_private) XmlStream::ReadOn(*m_node);
  // Taken only now, as reading on may have added the first child or further ones.
  const xmlNode* first = m_node->children;
  // A single text node is viewed in place, without a copy. Otherwise `pieces` holds the joined
  // text and has to live until `parse` returns.
  const bool isWhole = first && !first->next && IsText(*first);
  const std::string pieces = isWhole ? std::string() : CollectText(first);
  const std::string_view text = isWhole ? ContentOf(*first) : pieces;
  // Only an attribute falls back to the standard when its text is empty. With a standard of 5,
  // b="" gives 5, but an element without text goes to the parser.
  return text.empty() && m_node->type == XML_ATTRIBUTE_NODE ? standard : parse(text);
}

std::string_view CZR_XmlElement::GetName() const { return m_node ? AsText(m_node->name) : ""; }

XmlChildren CZR_XmlElement::GetChildren() const {
  return XmlChildren(m_node && m_node->type == XML_ELEMENT_NODE ? FindElement(*m_node, nullptr) : nullptr);
}

CZR_XmlElement CZR_XmlElement::GetAttribute(std::string_view name) const {
  if (!m_node || m_node->type != XML_ELEMENT_NODE) return {};
  for (const xmlAttr* attribute = m_node->properties; attribute; attribute = attribute->next) {
    // The cast works because xmlAttr begins with the same fields as xmlNode, among them type,
    // name, children and next. Code that gets such a handle must check the type before it uses
    // fields that only elements have.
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
  // First from behind the last hit to the end, then from the start up to there. With attributes a,
  // b and c, asking for b after a takes one comparison, and asking for a after that wraps around.
  // A name that is absent costs a full round and leaves m_next where it was.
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
  CZR_Path path(GetText());
  // Only a relative path is changed, and only if there is a folder to take it from.
  if (!path.IsRelative() || folder.IsEmpty()) return path;
  path = ZR_MakeAbsolutePath(path, folder);
  if (path.IsDirectory()) path.EnsureTrailingSlash();
  return path;
}

XmlChildren::Iterator::Iterator(const xmlNode* element) : m_node(element) {}

XmlChildren::Iterator& XmlChildren::Iterator::operator++() {
  // The next element is found through the current one and its parent, so this must come before the
  // current one is removed from the tree. The end iterator has no node and must not be advanced.
  m_node = FindElement(*m_node->parent, m_node);
  return *this;
}

XmlChildren::Iterator XmlChildren::Iterator::operator++(int) {
  const Iterator before = *this;
  ++*this;
  return before;
}
