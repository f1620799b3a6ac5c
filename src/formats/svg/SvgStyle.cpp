#include "formats/svg/SvgStyle.h"

#include <cmath>

#include "core/text/String.h"

namespace zrsvgparser {

namespace {

struct Value {
  std::string_view text;
  const CZR_SvgParser& tree;

  void ReadFraction(double& field) const { field = SvgParseFraction(text).value_or(field); }

  void ReadPaint(SvgPaint& paint) const {
    if (text.starts_with("url(")) return ReadServer(paint);
    if (text == "none" || text == "transparent") {
      paint = {.isNone = true};
    } else if (ZR_IsEqualNoCase(text, "currentColor")) {
      paint = {.isCurrent = true};
    } else if (const std::optional<SvgColor> color = ParseSvgColor(text)) {
      paint = {.isNone = color->alpha == 0, .color = *color};
    }
  }

  // If the link leads to nothing, the colour after it counts.
  void ReadServer(SvgPaint& paint) const {
    const SvgNode* const node = tree.FindLinked(text);
    const bool paints = node && (node->kind == Element::LinearGradient || node->kind == Element::RadialGradient ||
                                 node->kind == Element::Pattern);
    paint = {.isNone = true};
    const std::string_view rest = ZR_Trim(text.substr(std::min(text.find(')'), text.size() - 1) + 1));
    if (!rest.empty() && !rest.starts_with("url(")) Value{rest, tree}.ReadPaint(paint);
    if (paints) paint.server = node;
  }

  void ReadColor(SvgColor& color, const SvgColor& current) const {
    color = ZR_IsEqualNoCase(text, "currentColor") ? current : ParseSvgColor(text).value_or(color);
  }

  // Sets the field to the word's number in the list. An unknown word changes nothing.
  template <class Choice>
  void ReadWord(Choice& field, std::initializer_list<std::string_view> words) const {
    const auto* const found = std::ranges::find(words, text);
    if (found != words.end()) field = Choice(found - words.begin());
  }

  const SvgNode* Find(Element kind) const {
    const SvgNode* const node = tree.FindLinked(text);
    return node && node->kind == kind ? node : nullptr;
  }
};

// Parts that the value does not name are painted after those that it names, the fill first.
void ReadPaintOrder(SvgStyle& style, Value value) {
  const std::size_t stroke = value.text.find("stroke");
  style.strokesFirst = stroke != value.text.npos && stroke < value.text.find("fill");
}

// Reads a filter that only applies one of the known matrices to the colours. Masks have such filters, to act by their
// alpha or to show what is dark. None: another filter.
std::optional<Recoloring> ReadRecoloring(const SvgNode& filter) {
  // A row for each of red, green, blue and alpha, of which the last number is added.
  using Matrix = std::array<double, 20>;
  constexpr std::pair<Recoloring, Matrix> kKnown[] = {
      {Recoloring::None, {1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0}},
      {Recoloring::White, {0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 1, 0}},
      {Recoloring::Negative, {-1, 0, 0, 0, 1, 0, -1, 0, 0, 1, 0, 0, -1, 0, 1, 0, 0, 0, 1, 0}}};
  const SvgNode* const step = filter.firstChild;
  if (!step || step->next || (step->Get("type") != "matrix" && !step->Get("type").empty())) return std::nullopt;
  Scanner scanner(step->Get("values"));
  Matrix matrix;
  for (double& value : matrix) value = scanner.Number().value_or(NAN);
  const auto* const known = std::ranges::find(kKnown, matrix, &std::pair<Recoloring, Matrix>::second);
  return known == std::end(kKnown) ? std::nullopt : std::optional(known->first);
}

void ReadFilter(SvgStyle& style, Value value) {
  const SvgNode* const filter = value.Find(Element::Filter);
  const std::optional<Recoloring> recoloring = filter ? ReadRecoloring(*filter) : std::nullopt;
  style.own.recoloring = recoloring.value_or(Recoloring::None);
  style.own.hasFilter = value.text != "none" && !recoloring;
}

// On white paper, "multiply" and "darken" show the plain colors. No other mode does.
void ReadBlendMode(SvgStyle& style, Value value) {
  style.own.blends = value.text != "normal" && value.text != "multiply" && value.text != "darken";
}

void ReadMarker(SvgStyle& style, Value value) { style.hasMarkers |= value.text != "none"; }

constexpr std::pair<std::string_view, void (*)(SvgStyle&, Value)> kProperties[] = {
    {"color", [](SvgStyle& s, Value v) { v.ReadColor(s.color, s.color); }},
    {"fill", [](SvgStyle& s, Value v) { v.ReadPaint(s.fill); }},
    {"stroke", [](SvgStyle& s, Value v) { v.ReadPaint(s.stroke); }},
    {"fill-opacity", [](SvgStyle& s, Value v) { v.ReadFraction(s.fillOpacity); }},
    {"stroke-opacity", [](SvgStyle& s, Value v) { v.ReadFraction(s.strokeOpacity); }},
    {"stroke-width", [](SvgStyle& s, Value v) { s.strokeWidth = Scanner(v.text).Length().value_or(s.strokeWidth); }},
    {"stroke-linecap",
     [](SvgStyle& s, Value v) {
       v.ReadWord(s.cap, {"butt", "round", "square"});
     }},
    {"stroke-linejoin",
     [](SvgStyle& s, Value v) {
       v.ReadWord(s.join, {"miter", "round", "bevel"});
     }},
    {"stroke-miterlimit", [](SvgStyle& s, Value v) { s.miterLimit = Scanner(v.text).Number().value_or(s.miterLimit); }},
    {"fill-rule", [](SvgStyle& s, Value v) { s.fillsEvenOdd = v.text == "evenodd"; }},
    {"clip-rule", [](SvgStyle& s, Value v) { s.clipsEvenOdd = v.text == "evenodd"; }},
    {"stroke-dasharray", [](SvgStyle& s, Value v) { s.dashes = v.text; }},
    {"opacity", [](SvgStyle& s, Value v) { v.ReadFraction(s.own.opacity); }},
    {"stop-opacity", [](SvgStyle& s, Value v) { v.ReadFraction(s.own.stopOpacity); }},
    {"stop-color", [](SvgStyle& s, Value v) { v.ReadColor(s.own.stopColor, s.color); }},
    {"clip-path", [](SvgStyle& s, Value v) { s.own.clip = v.Find(Element::ClipPath); }},
    {"mask", [](SvgStyle& s, Value v) { s.own.mask = v.Find(Element::Mask); }},
    {"display", [](SvgStyle& s, Value v) { s.own.displayed = v.text != "none"; }},
    {"visibility", [](SvgStyle& s, Value v) { s.own.visible = v.text != "hidden" && v.text != "collapse"; }},
    {"overflow", [](SvgStyle& s, Value v) { s.own.showsAll = v.text == "visible" || v.text == "auto"; }},
    {"mask-type", [](SvgStyle& s, Value v) { s.own.masksByAlpha = v.text == "alpha"; }},
    {"transform", [](SvgStyle& s, Value v) { s.own.transform = v.text; }},
    {"paint-order", ReadPaintOrder},
    {"filter", ReadFilter},
    {"mix-blend-mode", ReadBlendMode},
    {"marker", ReadMarker},
    {"marker-start", ReadMarker},
    {"marker-mid", ReadMarker},
    {"marker-end", ReadMarker},
};

constexpr std::string_view kImportant = "!important";

void SetProperty(SvgStyle& style, std::string_view name, std::string_view text, const CZR_SvgParser& tree) {
  for (const auto& [property, read] : kProperties) {
    if (property != name) continue;
    text = ZR_Trim(text.substr(0, text.find(kImportant)));
    if (!text.empty() && text != "inherit") read(style, {text, tree});
    return;
  }
}

// Reads either the important declarations of the list, or the others.
void SvgParseDeclarations(SvgStyle& style, std::string_view text, const CZR_SvgParser& tree, bool important) {
  if (important && text.find(kImportant) == text.npos) return;
  while (!text.empty()) {
    const std::string_view declaration = text.substr(0, text.find(';'));
    const std::size_t colon = declaration.find(':');
    const bool isImportant = declaration.find(kImportant) != declaration.npos;
    if (colon != declaration.npos && isImportant == important)
      SetProperty(style, ZR_Trim(declaration.substr(0, colon)), declaration.substr(colon + 1), tree);
    text.remove_prefix(std::min(declaration.size() + 1, text.size()));
  }
}

}  // namespace

SvgStyle SvgReadStyle(const SvgNode& node, SvgStyle style, const CZR_SvgParser& tree, long& allowed) {
  style.own = {};
  for (const auto& [name, value] : node.attributes) {
    // The data of a picture are long, but decoded only once, however often it is used.
    const bool isReadOnce = node.kind == Element::Image && name.ends_with("href");
    allowed -= std::ssize(name) + (isReadOnce ? 0 : std::ssize(value));
    SetProperty(style, name, value, tree);
  }
  std::vector<std::string_view> lists;  // of declarations, the weakest first; important ones beat all others
  tree.GetStyleSheet().VisitStyles(node, allowed, [&](std::string_view declarations) {
    lists.push_back(declarations);
    allowed -= std::ssize(declarations) + 1;
    return allowed >= 0;
  });
  if (const std::string_view own = node.Get("style"); !own.empty()) lists.push_back(own);
  for (const bool important : {false, true}) {
    for (const std::string_view list : lists) SvgParseDeclarations(style, list, tree, important);
  }
  return style;
}

}  // namespace zrsvgparser
