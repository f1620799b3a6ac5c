#include "formats/svg/SvgStyle.h"

#include "core/text/String.h"

namespace zrsvgparser {

namespace {

struct Value {
  std::string_view text;
  const CZR_SvgParser& tree;

  void ReadFraction(double& field) const { field = SvgParseFraction(text).value_or(field); }

  void ReadPaint(SvgPaint& paint) const {
    if (text == "none" || text == "transparent") {
      paint = {.isNone = true};
    } else if (text.starts_with("url(")) {
      const SvgNode* const node = tree.FindLinked(text);
      const bool paints = node && (node->kind == Element::LinearGradient || node->kind == Element::RadialGradient ||
                                   node->kind == Element::Pattern);
      if (paints) paint = {.server = node};
    } else if (const std::optional<unsigned> rgb = ParseSvgColor(text)) {
      paint = {.rgb = *rgb};
    }
  }

  const SvgNode* Find(Element kind) const {
    const SvgNode* const node = tree.FindLinked(text);
    return node && node->kind == kind ? node : nullptr;
  }
};

void ReadMarker(SvgStyle& style, Value value) { style.hasMarkers |= value.text != "none"; }

constexpr std::pair<std::string_view, void (*)(SvgStyle&, Value)> kProperties[] = {
    {"fill", [](SvgStyle& s, Value v) { v.ReadPaint(s.fill); }},
    {"stroke", [](SvgStyle& s, Value v) { v.ReadPaint(s.stroke); }},
    {"fill-opacity", [](SvgStyle& s, Value v) { v.ReadFraction(s.fillOpacity); }},
    {"stroke-opacity", [](SvgStyle& s, Value v) { v.ReadFraction(s.strokeOpacity); }},
    {"stroke-width", [](SvgStyle& s, Value v) { s.strokeWidth = Scanner(v.text).Length().value_or(s.strokeWidth); }},
    {"stroke-dasharray", [](SvgStyle& s, Value v) { s.dashes = v.text; }},
    {"opacity", [](SvgStyle& s, Value v) { v.ReadFraction(s.own.opacity); }},
    {"stop-opacity", [](SvgStyle& s, Value v) { v.ReadFraction(s.own.stopOpacity); }},
    {"stop-color", [](SvgStyle& s, Value v) { s.own.stopColor = ParseSvgColor(v.text).value_or(s.own.stopColor); }},
    {"clip-path", [](SvgStyle& s, Value v) { s.own.clip = v.Find(Element::ClipPath); }},
    {"mask", [](SvgStyle& s, Value v) { s.own.mask = v.Find(Element::Mask); }},
    {"display", [](SvgStyle& s, Value v) { s.own.displayed = v.text != "none"; }},
    {"visibility", [](SvgStyle& s, Value v) { s.own.visible = v.text != "hidden" && v.text != "collapse"; }},
    {"filter", [](SvgStyle& s, Value v) { s.own.hasFilter = v.text != "none"; }},
    {"marker", ReadMarker},
    {"marker-start", ReadMarker},
    {"marker-mid", ReadMarker},
    {"marker-end", ReadMarker},
};

void SetProperty(SvgStyle& style, std::string_view name, std::string_view text, const CZR_SvgParser& tree) {
  for (const auto& [property, read] : kProperties) {
    if (property != name) continue;
    text = ZR_Trim(text.substr(0, text.find("!important")));
    if (!text.empty() && text != "inherit") read(style, {text, tree});
    return;
  }
}

void SvgParseDeclarations(SvgStyle& style, std::string_view text, const CZR_SvgParser& tree) {
  while (!text.empty()) {
    const std::string_view piece = text.substr(0, text.find(';'));
    const std::size_t colon = piece.find(':');
    if (colon != piece.npos) SetProperty(style, ZR_Trim(piece.substr(0, colon)), piece.substr(colon + 1), tree);
    text.remove_prefix(std::min(piece.size() + 1, text.size()));
  }
}

}  // namespace

SvgStyle SvgReadStyle(const SvgNode& node, SvgStyle style, const CZR_SvgParser& tree, long& allowed) {
  style.own = {};
  for (const auto& [name, value] : node.attributes) {
    const bool isReadOnce = node.kind == Element::Image && name.ends_with("href");
    allowed -= std::ssize(name) + (isReadOnce ? 0 : std::ssize(value));
    SetProperty(style, name, value, tree);
  }
  if (const std::string_view classes = node.Get("class"); !classes.empty()) {
    tree.GetStyleSheet().VisitClassStyle(classes, [&](std::string_view declarations) {
      SvgParseDeclarations(style, declarations, tree);
      return (allowed -= std::ssize(declarations) + 1) >= 0;
    });
  }
  SvgParseDeclarations(style, node.Get("style"), tree);
  return style;
}

}  // namespace zrsvgparser
