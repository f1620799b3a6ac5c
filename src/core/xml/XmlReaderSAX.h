// Finds one element in a large file, and reads no more of it than needed: the preview of a project, its notes.
#pragma once

#include <cstdio>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/Bytes.h"
#include "core/codec/Base64.h"
#include "core/files/Path.h"
#include "core/text/String.h"

struct XML_ParserStruct;

// An element's name and attributes, valid until its reader goes on.
class CZR_XmlSAXElement {
 public:
  const CZR_String& GetName() const { return m_name; }
  std::string_view GetAttribute(std::string_view name) const;  // absent: empty
  const std::vector<std::pair<std::string, std::string>>& GetAttributes() const { return m_attributes; }
  Bytes GetBase64Attribute(std::string_view name) const { return ZR_Base64Decode(GetAttribute(name)); }

 private:
  friend class CZR_XmlReaderSAX;
  CZR_String m_name;
  std::vector<std::pair<std::string, std::string>> m_attributes;
};

class CZR_XmlReaderSAX {
 public:
  bool ParseFile(const CZR_Path& path);     // false: it cannot be opened
  bool ParseBuffer(std::string_view text);  // not copied

  // In the order of their start tags; null at the end, and where the text is not well formed.
  const CZR_XmlSAXElement* NextElement() { return Advance({}); }
  const CZR_XmlSAXElement* FindElement(std::string_view name) { return Advance(name); }

 private:
  struct Free {
    void operator()(std::FILE* file) const { std::fclose(file); }
    void operator()(XML_ParserStruct* parser) const;
  };
  bool Start(std::FILE* input);
  void TakeElement(const char* name, const char** attributes);
  const CZR_XmlSAXElement* Advance(std::string_view name);  // an empty name: any
  bool ParseChunk();

  std::unique_ptr<std::FILE, Free> m_input;
  std::unique_ptr<XML_ParserStruct, Free> m_parser;
  CZR_XmlSAXElement m_element;
  std::string_view m_wanted;
  bool m_isFound = false;
  int m_chunk = 0;  // bytes to read next
};
