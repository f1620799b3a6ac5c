#include "formats/svg/SvgParser.h"

#include <expat.h>
#include <zlib.h>

#include <cstring>
#include <memory>
#include <numeric>

#include "core/text/String.h"

namespace zrsvgparser {

namespace {

// The largest size of an unpacked file, and also that of its texts with all entities expanded.
constexpr std::size_t kMostBytes = 256 << 20;
// A larger file that was packed better than that is no drawing, but meant to fill the memory.
constexpr std::size_t kAlwaysUnpacked = 32 << 20, kBestPacking = 30;
constexpr std::size_t kMostElements = 4'000'000;
constexpr std::size_t kCancelEvery = 1024;  // elements
constexpr std::size_t kLongestHeading = 4096;

constexpr std::string_view kNamespace = "http://www.w3.org/2000/svg";

constexpr std::pair<std::string_view, Element> kElements[] = {
    {"path", Element::Path},
    {"g", Element::Group},
    {"use", Element::Use},
    {"rect", Element::Rect},
    {"circle", Element::Circle},
    {"ellipse", Element::Ellipse},
    {"line", Element::Line},
    {"polyline", Element::Polyline},
    {"polygon", Element::Polygon},
    {"image", Element::Image},
    {"text", Element::Text},
    {"flowRoot", Element::Text},
    {"svg", Element::Svg},
    {"a", Element::Link},
    {"switch", Element::Switch},
    {"defs", Element::Defs},
    {"symbol", Element::Symbol},
    {"clipPath", Element::ClipPath},
    {"mask", Element::Mask},
    {"pattern", Element::Pattern},
    {"linearGradient", Element::LinearGradient},
    {"radialGradient", Element::RadialGradient},
    {"stop", Element::Stop},
    {"style", Element::Style},
    {"filter", Element::Filter},
};

// Unpacks as much as there is, but little more than the limit. False: it is damaged.
bool Unpack(std::string_view packed, std::size_t limit, std::string& text) {
  z_stream stream{};
  if (inflateInit2(&stream, MAX_WBITS + 16) != Z_OK) return false;
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
  stream.avail_in = uInt(packed.size());
  int status = Z_OK;
  while (status == Z_OK && text.size() <= limit) {
    char chunk[1 << 16];
    stream.next_out = reinterpret_cast<Bytef*>(chunk);
    stream.avail_out = sizeof chunk;
    status = inflate(&stream, Z_NO_FLUSH);
    text.append(chunk, sizeof chunk - stream.avail_out);
  }
  inflateEnd(&stream);
  return status == Z_STREAM_END;
}

// The code pages of Windows differ from Latin-1 only in what names may hold.
int ReadAsLatin1(void*, const XML_Char*, XML_Encoding* encoding) {
  std::iota(std::begin(encoding->map), std::end(encoding->map), 0);
  return XML_STATUS_OK;
}

}  // namespace

std::optional<Element> SvgFindElement(std::string_view name) {
  for (const auto& [each, kind] : kElements) {
    if (each == name) return kind;
  }
  return ZR_IsEqualNoCase(name, "style") ? std::optional(Element::Style) : std::nullopt;
}

std::string_view SvgNode::Get(std::string_view name) const {
  const auto found = std::ranges::find(attributes, name, &SvgAttribute::name);
  return found == attributes.end() ? std::string_view() : found->value;
}

std::string_view SvgNode::GetLink() const {
  const std::string_view link = Get("href");
  return ZR_Trim(link.empty() ? Get("xlink:href") : link);
}

class CZR_SvgParser::Reader {
 public:
  Reader(CZR_SvgParser& tree, const std::function<bool()>& isCancelled) : m_tree(tree), m_isCancelled(isCancelled) {}

  Result Read(std::string_view text) {
    XML_Parser const parser = m_parser.get();
    if (!parser) return Result::TooLarge;
    XML_SetUserData(parser, this);
    XML_UseForeignDTD(parser, XML_TRUE);  // entities that nobody has declared are then no fault
    XML_SetUnknownEncodingHandler(parser, ReadAsLatin1, nullptr);
    XML_SetElementHandler(
        parser, [](void* self, const char* name, const char** list) { static_cast<Reader*>(self)->Start(name, list); },
        [](void* self, const char*) { static_cast<Reader*>(self)->End(); });
    XML_SetCharacterDataHandler(parser, [](void* self, const char* characters, int size) {
      static_cast<Reader*>(self)->AddText({characters, std::size_t(size)});
    });
    XML_SetCommentHandler(parser,
                          [](void* self, const char* comment) { static_cast<Reader*>(self)->AddComment(comment); });
    if (XML_Parse(parser, text.data(), int(text.size()), XML_TRUE) == XML_STATUS_OK) return Result::Whole;
    return XML_GetErrorCode(parser) == XML_ERROR_AMPLIFICATION_LIMIT_BREACH ? Result::TooLarge : m_failure;
  }

 private:
  struct Open {
    SvgNode *node, *lastChild;
  };

  void Stop(Result why) {
    m_failure = why;
    XML_StopParser(m_parser.get(), XML_FALSE);
  }

  void Count(std::size_t bytes) {
    m_tree.m_size += bytes;
    if (m_tree.m_size > kMostBytes) Stop(Result::TooLarge);
  }

  std::string_view Keep(std::string_view text) {
    Count(text.size());
    return {static_cast<char*>(std::memcpy(m_tree.m_memory.allocate(text.size() + 1, 1), text.data(), text.size())),
            text.size()};
  }

  std::span<const SvgAttribute> Keep(const char** list) {
    std::size_t count = 0;
    while (list[2 * count]) ++count;
    Count(count * sizeof(SvgAttribute));
    auto* const attributes = std::pmr::polymorphic_allocator<SvgAttribute>(&m_tree.m_memory).allocate(count);
    for (std::size_t i = 0; i < count; ++i) attributes[i] = {Keep(list[2 * i]), Keep(list[2 * i + 1])};
    return {attributes, count};
  }

  // A drawing may give all its own elements a prefix, and says so where it begins.
  std::string_view WithoutPrefix(std::string_view name, const char** attributes) {
    const std::size_t colon = name.find(':');
    for (const char** each = attributes; *each && (colon != name.npos || m_open.empty()); each += 2) {
      const std::string_view attribute = each[0];
      if (attribute.starts_with("xmlns:") && each[1] == kNamespace) m_prefix = attribute.substr(6);
    }
    return colon != name.npos && name.substr(0, colon) == m_prefix ? name.substr(colon + 1) : name;
  }

  void Start(std::string_view name, const char** attributes) {
    if (++m_elements > kMostElements) Stop(Result::TooLarge);
    if (m_elements % kCancelEvery == 0 && m_isCancelled()) Stop(Result::Cancelled);
    const bool isStep = !m_open.empty() && m_open.back().node->kind == Element::Filter;
    const std::optional<Element> kind = m_unknown > 0 ? std::nullopt
                                        : isStep      ? Element::FilterStep
                                                      : SvgFindElement(WithoutPrefix(name, attributes));
    if (!kind || (m_open.empty() && kind != Element::Svg)) {
      ++m_unknown;
      return;
    }
    SvgNode& node = m_tree.m_nodes.emplace_back(*kind, Keep(attributes));
    if (m_open.empty()) {
      m_tree.m_root = &node;
    } else {
      Open& parent = m_open.back();
      node.parent = parent.node;
      if (parent.lastChild)
        parent.lastChild->next = &node;
      else
        parent.node->firstChild = &node;
      parent.lastChild = &node;
    }
    m_open.push_back({&node, nullptr});
    if (const std::string_view id = node.Get("id"); !id.empty()) m_tree.m_ids.try_emplace(id, &node);
  }

  bool IsInStyle() const { return m_unknown == 0 && !m_open.empty() && m_open.back().node->kind == Element::Style; }

  void AddText(std::string_view text) {
    if (!IsInStyle()) return;
    Count(text.size());
    m_style += text;
  }

  void AddComment(std::string_view text) {
    if (!m_tree.m_root && m_tree.m_heading.size() < kLongestHeading)
      m_tree.m_heading += text.substr(0, kLongestHeading);
  }

  void End() {
    if (IsInStyle()) {
      const std::string_view type = m_open.back().node->Get("type");
      if (type.empty() || type == "text/css") m_tree.m_sheet.Parse(m_style);
      m_style.clear();
    }
    if (m_unknown > 0) {
      --m_unknown;
    } else {
      m_open.pop_back();
    }
  }

  CZR_SvgParser& m_tree;
  const std::function<bool()>& m_isCancelled;
  std::unique_ptr<XML_ParserStruct, void (*)(XML_Parser)> m_parser{XML_ParserCreate(nullptr), XML_ParserFree};
  std::vector<Open> m_open;
  std::size_t m_elements = 0, m_unknown = 0;  // all elements so far; the unknown ones that are open
  std::string m_style, m_prefix;
  Result m_failure = Result::Damaged;
};

CZR_SvgParser::Result CZR_SvgParser::ParseMemory(std::string_view text, const std::function<bool()>& isCancelled) {
  std::string unpacked;
  std::size_t limit = kMostBytes;
  bool intact = true;
  if (text.starts_with("\x1f\x8b") && text.size() <= kMostBytes) {
    limit = std::min(limit, kAlwaysUnpacked + kBestPacking * text.size());
    intact = Unpack(text, limit, unpacked);
    text = unpacked;
  }
  if (text.size() > limit) return Result::TooLarge;
  const Result result = Reader(*this, isCancelled).Read(text);
  return result == Result::Whole && !intact ? Result::Damaged : result;
}

const SvgNode* CZR_SvgParser::FindLinked(std::string_view reference) const {
  if (reference.starts_with("url(")) {
    reference = ZR_Trim(reference.substr(4, reference.find(')') - 4));
    if (reference.size() >= 2 && (reference[0] == '"' || reference[0] == '\'')) {
      reference = reference.substr(1, reference.size() - 2);
    }
  }
  if (!reference.starts_with('#')) return nullptr;
  const auto found = m_ids.find(reference.substr(1));
  return found == m_ids.end() ? nullptr : found->second;
}

}  // namespace zrsvgparser
