// Reads XML into a tree and hands out its values; what counts as true, a number or a colour is settled here for all
// files.
#pragma once

#include <cstddef>
#include <iterator>
#include <memory>
#include <string_view>

#include "core/Bytes.h"
#include "core/color/Color.h"
#include "core/files/Path.h"
#include "core/text/String.h"

struct _xmlDoc;
struct _xmlNode;
class XmlChildren;

// An element or an attribute: a handle as small as a pointer, valid while its CZR_XmlReader lives. Handles of one
// document may be read on several threads. The getters give their default where there is no element, no such attribute,
// or an empty one; an element without text reads as an empty text.
class CZR_XmlElement {
 public:
  CZR_XmlElement() = default;
  explicit CZR_XmlElement(const _xmlNode* node) : m_node(node) {}

  explicit operator bool() const { return m_node; }
  std::string_view GetName() const;  // without its namespace
  XmlChildren GetChildren() const;   // elements only
  CZR_XmlElement GetAttribute(std::string_view name) const;

  CZR_String GetText(std::string_view standard = {}) const;  // without that of child elements
  long GetLong(long standard = 0) const;                     // "0x10" is 16, "010" is 8, "12px" is 12, "px" is 0
  unsigned long GetULong(unsigned long standard = 0) const;
  double GetDouble(double standard = 0) const;
  bool GetBool(bool standard = false) const;                 // "true", in any case
  CZR_Color GetColor(const CZR_Color& standard = {}) const;  // "rgb;1;0;0" or "cmyk;0;0;0;1", else standard
  CZR_Path GetPath(const CZR_Path& folder = {}) const;       // a relative one is taken from that folder
  Bytes GetBase64() const;

  friend bool operator==(CZR_XmlElement, CZR_XmlElement) = default;

 private:
  friend class CZR_XmlAttributes;
  friend class XmlStream;
  template <class T, class Parse>
  T Read(const T& standard, Parse parse) const;

  const _xmlNode* m_node = nullptr;
};

// Finds the attributes of an element quickly when they are asked for in the order in which they stand.
class CZR_XmlAttributes {
 public:
  explicit CZR_XmlAttributes(CZR_XmlElement element);
  CZR_XmlElement Find(std::string_view name);

 private:
  const _xmlNode* m_first;
  const _xmlNode* m_next;  // after the last one found
};

class XmlChildren {
 public:
  class Iterator {
   public:
    using value_type = CZR_XmlElement;
    using difference_type = std::ptrdiff_t;
    Iterator() = default;
    explicit Iterator(const _xmlNode* element);

    CZR_XmlElement operator*() const { return CZR_XmlElement(m_node); }
    Iterator& operator++();
    Iterator operator++(int);
    friend bool operator==(Iterator, Iterator) = default;

   private:
    const _xmlNode* m_node = nullptr;
  };

  explicit XmlChildren(const _xmlNode* first) : m_first(first) {}
  Iterator begin() const { return m_first; }
  Iterator end() const { return {}; }
  bool empty() const { return begin() == end(); }

 private:
  Iterator m_first;
};

// Owns the document. False: the file cannot be read, the text is not well formed, its entities expand beyond reason, or
// its elements lie deeper than a caller can follow; then there is no root.
class CZR_XmlReader {
 public:
  bool ParseFile(const CZR_Path& path);
  bool ParseMemory(std::string_view text);
  CZR_XmlElement GetRootElement() const;

 private:
  struct FreeDocument {
    void operator()(_xmlDoc* document) const;
  };
  std::unique_ptr<_xmlDoc, FreeDocument> m_document;
};
