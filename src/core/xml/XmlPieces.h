// Reads large XML and hands out each piece as soon as it ends, so that the tree never grows to the size of the file.
#pragma once

#include <functional>
#include <memory>

#include "core/xml/XmlReader.h"

// An element that has just ended, with those around it as far as they are read. The root's depth is 1.
class XmlPiece {
 public:
  XmlPiece(const _xmlNode* element, int depth) : m_element(element), m_depth(depth) {}
  int GetDepth() const { return m_depth; }
  CZR_XmlElement GetElement(int depth) const;  // itself, or the one around it at that depth

 private:
  const _xmlNode* m_element;
  int m_depth;
};

// Owns what is left of the document. False: the text is not well formed, though pieces may have been handed out.
class XmlPieces {
 public:
  // True: the piece is done with, and leaves the tree with all that stands before it in its parent.
  using IsDone = std::function<bool(const XmlPiece& piece)>;

  bool ParseFile(const CZR_Path& path, const IsDone& isDone);
  bool ParseMemory(std::string_view text, const IsDone& isDone);
  CZR_XmlElement GetRootElement() const;

 private:
  std::shared_ptr<_xmlDoc> m_document;
};
