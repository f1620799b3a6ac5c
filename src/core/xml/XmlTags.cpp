#include "core/xml/XmlTags.h"

#include <algorithm>
#include <utility>

std::size_t XmlTags::Pass(std::string_view text) {
  if (!m_isWithin) {
    const std::size_t tag = text.find('<');
    if (tag == text.npos) return text.size();
    m_isWithin = true;
    m_first = m_last = 0;
    return tag + 1;
  }
  for (std::size_t at = 0; at < text.size();) {
    if (m_quote) {
      at = text.find(m_quote, at);
      if (at == text.npos) break;
      m_quote = 0;
      ++at;
      continue;
    }
    const char next = text[at++];
    if (next == '>') {
      EndTag();
      return at;
    }
    if (next == '"' || next == '\'') m_quote = next;
    if (!m_first) m_first = next;
    m_last = next;
  }
  return text.size();
}

void XmlTags::EndTag() {
  m_isWithin = false;
  // "</x>" ends an element, "<x>" begins one; "<x/>", "<?x?>" and "<!x>" do neither.
  if (m_first == '/') {
    --m_depth;
  } else if (m_first != '?' && m_first != '!' && m_last != '/') {
    ++m_depth;
  }
}

static constexpr std::size_t kText = 3 << 13;  // bytes: the tree of so much text stays in a core's cache
static constexpr std::size_t kEnough = 256 * kText;
static constexpr std::string_view kBegin = "<x>", kEnd = "</x>";

bool ChildTexts::AreEnough() const {
  return m_size >= kEnough && !m_tags.IsWithinTag() && m_tags.GetDepth() == m_listDepth;
}

std::size_t ChildTexts::Take(std::string_view text, std::string& forTree) {
  const bool isBetween = !m_tags.IsWithinTag() && m_tags.GetDepth() == m_listDepth;
  if (m_texts.empty() || (isBetween && m_texts.back().size() >= kText)) m_texts.emplace_back(kBegin);
  const bool wasWithin = m_tags.IsWithinTag();
  const int depth = m_tags.GetDepth();
  const std::size_t size = m_tags.Pass(text);
  m_size += size;
  if (!m_isPassing) m_texts.back() += text.substr(0, size);
  if (!wasWithin && m_tags.IsWithinTag() && !m_isPassing) m_tag = m_texts.back().size() - 1;
  if (wasWithin && !m_tags.IsWithinTag()) EndTag(depth, forTree);
  return size;
}

// The text has just passed the end of a tag. If that tag begins a child, this asks how much of the child is wanted, and
// cuts the rest out of the text. What is for the tree goes into `forTree`.
void ChildTexts::EndTag(int depthBefore, std::string& forTree) {
  using enum XmlStream::Wanted;
  const bool isInChild = m_tags.GetDepth() > m_listDepth, isListOver = m_tags.GetDepth() < m_listDepth;
  if (m_isPassing) {
    m_isPassing = isInChild;
    return;
  }
  if (depthBefore > m_listDepth) return;  // the tag is within a child that is wanted whole, or ends it
  // Here the tag begins a child (then we are in it now), is a child without content, or ends the list.
  std::string& text = m_texts.back();
  // The end tag of the element around the list goes to the tree, too.
  const XmlStream::Wanted wanted = isListOver ? InTree : m_choose(std::string_view(text).substr(m_tag));
  if (wanted == Whole) return;
  if (wanted == Tag) {
    if (!isInChild) return;
    text.back() = '/';  // "<child>" becomes "<child/>", without its content
    text += '>';
  } else {
    if (wanted == InTree) forTree = text.substr(m_tag);
    text.resize(m_tag);
  }
  m_isPassing = isInChild && wanted != InTree;
}

void ChildTexts::Finish() {
  for (std::string& text : m_texts) text += kEnd;
}
