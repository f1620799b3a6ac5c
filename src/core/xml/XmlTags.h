// Cuts elements out of the text of XML without reading it. The text is such as CZR_XmlWriter writes: it has neither
// comments nor CDATA.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/xml/XmlStream.h"

// Follows the tags of a text that comes in parts, which may end anywhere.
class XmlTags {
 public:
  // Goes on to where the next tag begins or ends, or to the end of the text. Gives the number of characters.
  std::size_t Pass(std::string_view text);
  bool IsWithinTag() const { return m_isWithin; }
  int GetDepth() const { return m_depth; }  // of open elements

 private:
  void EndTag();

  int m_depth = 0;
  bool m_isWithin = false;
  char m_quote = 0;              // of the value that we are in
  char m_first = 0, m_last = 0;  // characters of the tag
};

// Cuts the children of an element out of its text, and gives each of the new texts a root.
class ChildTexts {
 public:
  ChildTexts(XmlTags& tags, const XmlStream::Choose& choose, std::vector<std::string>& texts)
      : m_tags(tags), m_choose(choose), m_texts(texts) {}
  bool AreEnough() const;  // there is work for all cores, and no child is cut in two: time to read what was taken
  // Gives how much of the text was used. Of a child that belongs into the tree, this puts the first tag into `forTree`:
  // whoever calls must read on there.
  std::size_t Take(std::string_view text, std::string& forTree);
  void Finish();  // call it once no more text is taken: it ends the root of each text

 private:
  void EndTag(int depthBefore, std::string& forTree);

  XmlTags& m_tags;
  const int m_listDepth = m_tags.GetDepth();  // of the element whose children they are
  const XmlStream::Choose& m_choose;
  std::vector<std::string>& m_texts;
  std::size_t m_size = 0;    // of all text that was taken
  std::size_t m_tag = 0;     // where the last tag begins in its text
  bool m_isPassing = false;  // within a child that is not wanted
};
