// Reads an SVG text into a tree of plain nodes, with its ids and its style sheet. Links and styles are not resolved.
#pragma once

#include <deque>
#include <functional>
#include <memory_resource>
#include <span>
#include <unordered_map>

#include "formats/svg/CssStyleSheet.h"

namespace zrsvgparser {

// The groups stand in this order, as the questions below go by it.
enum class Element {
  // These contain other elements.
  Svg,
  Group,
  Link,
  Switch,
  Use,
  // These may have markers, such as arrow heads.
  Path,
  Polyline,
  Polygon,
  Line,
  // These have no markers.
  Rect,
  Circle,
  Ellipse,
  Image,
  Text,
  // These are never drawn where they stand.
  Defs,
  Symbol,
  ClipPath,
  Mask,
  Pattern,
  LinearGradient,
  RadialGradient,
  Stop,
  Style,
  Filter,
  FilterStep,  // whatever its name
};
constexpr bool SvgHoldsOthers(Element kind) { return kind <= Element::Use || kind == Element::Symbol; }
constexpr bool SvgMayHaveMarkers(Element kind) { return kind >= Element::Path && kind <= Element::Line; }
constexpr bool SvgIsDrawn(Element kind) { return kind < Element::Defs; }

struct SvgAttribute {
  std::string_view name, value;
};

struct SvgNode {
  Element kind;
  std::span<const SvgAttribute> attributes{};
  const SvgNode *firstChild = nullptr, *next = nullptr, *parent = nullptr;

  std::string_view Get(std::string_view name) const;  // empty: there is no such attribute
  std::string_view GetLink() const;                   // the attribute href or xlink:href
};

std::optional<Element> SvgFindElement(std::string_view name);

class CZR_SvgParser {
 public:
  enum class Result { Whole, Damaged, TooLarge, Cancelled };

  // Call it once. The text may be compressed with gzip. What was read before a fault stays. Unknown elements are
  // dropped with all that is in them.
  Result ParseMemory(std::string_view text, const std::function<bool()>& isCancelled);

  const SvgNode* GetRoot() const { return m_root; }  // null: there is no svg element
  const std::deque<SvgNode>& GetNodes() const { return m_nodes; }
  const SvgNode* FindLinked(std::string_view reference) const;  // for "#id" or "url(#id)"; null: there is none
  const CZR_CssStyleSheet& GetStyleSheet() const { return m_sheet; }
  std::size_t GetTextSize() const { return m_size; }         // of all attributes and style sheets
  std::string_view GetHeading() const { return m_heading; }  // the comments before the root

 private:
  class Reader;

  std::pmr::monotonic_buffer_resource m_memory;  // attributes and their texts
  std::deque<SvgNode> m_nodes;
  const SvgNode* m_root = nullptr;
  std::pmr::unordered_map<std::string_view, const SvgNode*> m_ids{&m_memory};
  CZR_CssStyleSheet m_sheet;
  std::size_t m_size = 0;
  std::string m_heading;
};

}  // namespace zrsvgparser
