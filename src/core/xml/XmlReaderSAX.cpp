/*
 * Turns the callbacks of expat into calls that return one element at a time. Start opens the input
 * and sets the handler; Advance then feeds chunks until TakeElement meets a wanted start tag and
 * suspends the parser. The next Advance resumes there, within the same chunk. There is a single
 * m_element, which each Advance empties and fills anew.
 */
#include "core/xml/XmlReaderSAX.h"

#include <expat.h>

#include <algorithm>

namespace {
constexpr int kFirstChunk = 1 << 12;
constexpr int kLargestChunk = 1 << 26;
}  // namespace

std::string_view CZR_XmlSAXElement::GetAttribute(std::string_view name) const {
  for (const auto& [key, value] : m_attributes) {
    if (key == name) return value;
  }
  return {};
}

void CZR_XmlReaderSAX::Free::operator()(XML_ParserStruct* parser) const { XML_ParserFree(parser); }

bool CZR_XmlReaderSAX::ParseFile(const CZR_Path& path) { return Start(std::fopen(path.GetPath().c_str(), "rb")); }

bool CZR_XmlReaderSAX::ParseBuffer(std::string_view text) {
  return Start(fmemopen(const_cast<char*>(text.data()), text.size(), "rb"));
}

bool CZR_XmlReaderSAX::Start(std::FILE* input) {
  m_element = {};
  m_chunk = kFirstChunk;
  m_parser.reset();
  m_input.reset(input);
  // The parser stays null here, so a later Advance returns null at once.
  if (!input) return false;
  m_parser.reset(XML_ParserCreate(nullptr));
  if (!m_parser) return false;
  XML_SetUserData(m_parser.get(), this);
  XML_SetStartElementHandler(m_parser.get(), [](void* self, const char* name, const char** attributes) {
    static_cast<CZR_XmlReaderSAX*>(self)->TakeElement(name, attributes);
  });
  return true;
}

void CZR_XmlReaderSAX::TakeElement(const char* name, const char** attributes) {
  if (!m_wanted.empty() && m_wanted != name) return;
  m_element.m_name = name;
  // Names and values alternate, and a null ends the array. They are copied, since expat's strings
  // last only as long as the callback.
  for (; *attributes; attributes += 2) m_element.m_attributes.emplace_back(attributes[0], attributes[1]);
  m_isFound = true;
  XML_StopParser(m_parser.get(), XML_TRUE);  // until we go on
}

const CZR_XmlSAXElement* CZR_XmlReaderSAX::Advance(std::string_view name) {
  m_element = {};
  m_wanted = name;
  m_isFound = false;
  while (m_parser && !m_isFound) {
    XML_ParsingStatus status;
    XML_GetParsingStatus(m_parser.get(), &status);
    if (status.parsing == XML_FINISHED) return nullptr;
    // A suspended parser still has the rest of its chunk to work through, and takes no new one
    // until it is resumed.
    const bool isFine =
        status.parsing == XML_SUSPENDED ? XML_ResumeParser(m_parser.get()) != XML_STATUS_ERROR : ParseChunk();
    if (!isFine) return nullptr;
  }
  return m_isFound ? &m_element : nullptr;
}

// Each chunk is four times as long as the last: the parser starts a tag again with each, and a picture in an attribute
// takes many.
bool CZR_XmlReaderSAX::ParseChunk() {
  void* buffer = XML_GetBuffer(m_parser.get(), m_chunk);
  if (!buffer) return false;
  const int length = static_cast<int>(std::fread(buffer, 1, m_chunk, m_input.get()));
  // 4 KiB, 16 KiB and so on, up to 64 MiB from the eighth chunk; four times that still fits an
  // int.
  m_chunk = std::min(4 * m_chunk, kLargestChunk);
  // A length of 0 tells expat that the text is over, which makes an element left open an error. A
  // suspended parser counts as success.
  return XML_ParseBuffer(m_parser.get(), length, length == 0) != XML_STATUS_ERROR;
}
