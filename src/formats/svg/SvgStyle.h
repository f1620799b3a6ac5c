// How an element looks: what it inherits, then its attributes, the rules that fit it, and its style attribute.
#pragma once

#include "document/objects/ObjectFlags.h"
#include "formats/svg/SvgParser.h"
#include "formats/svg/SvgValues.h"

namespace zrsvgparser {

struct SvgPaint {
  bool isNone = false;
  bool isCurrent = false;  // the element's own colour
  SvgColor color{};
  const SvgNode* server = nullptr;  // a gradient or a pattern; the rest is for one without anything in it

  bool IsNone() const { return isNone && !server; }
};

// What a filter makes of each colour; none changes the alpha.
enum class Recoloring { None, White, Negative };

struct SvgStyle {
  SvgPaint fill{}, stroke{.isNone = true};
  SvgColor color{};  // what "currentColor" means
  double fillOpacity = 1, strokeOpacity = 1;
  SvgLength strokeWidth{1};
  std::string_view dashes{};
  StrokeCap cap{};
  StrokeJoin join{};
  double miterLimit = 4;
  bool fillsEvenOdd = false, clipsEvenOdd = false;
  bool hasMarkers = false;
  bool strokesFirst = false;  // the fill covers the inner half of the line

  struct Own {  // not inherited
    double opacity = 1, stopOpacity = 1;
    SvgColor stopColor{};
    const SvgNode *clip = nullptr, *mask = nullptr;
    std::string_view transform{};
    bool displayed = true, hasFilter = false;
    bool blends = false;  // with what lies below, so that its own colours are not those that are seen
    Recoloring recoloring{};
    std::optional<bool> visible{};  // none: as what it is in
    bool showsAll = false;          // of a viewport: what lies beyond it, too
    bool masksByAlpha = false;      // whatever its colours
  } own{};
};

// A value that cannot be read changes nothing. `allowed` is how many bytes of declarations and attributes it may look
// at; it is lessened by them, and below 0 the style is not complete.
SvgStyle SvgReadStyle(const SvgNode& node, SvgStyle inherited, const CZR_SvgParser& tree, long& allowed);

}  // namespace zrsvgparser
