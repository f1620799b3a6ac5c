// Finds how an element looks: from what it inherits, its attributes, the rules of style sheets, and its style
// attribute.
#pragma once

#include "document/objects/ObjectFlags.h"
#include "formats/svg/SvgParser.h"
#include "formats/svg/SvgValues.h"

namespace zrsvgparser {

struct SvgPaint {
  bool isNone = false;
  bool isCurrent = false;  // "currentColor": the value of the element's `color`
  SvgColor color{};
  const SvgNode* server = nullptr;  // a gradient or a pattern; if it is empty, the other fields count

  bool IsNone() const { return isNone && !server; }
};

// What a filter makes of all colours. Their alpha stays.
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
  bool strokesFirst = false;  // so that the fill covers the inner half of the line

  struct Own {  // not inherited
    double opacity = 1, stopOpacity = 1;
    SvgColor stopColor{};
    const SvgNode *clip = nullptr, *mask = nullptr;
    std::string_view transform{};
    bool displayed = true, hasFilter = false;
    bool blends = false;  // mixes with what lies below, so that its own colours are not those that are seen
    Recoloring recoloring{};
    std::optional<bool> visible{};  // none: as the element around
    bool showsAll = false;          // a viewport does not hide what lies beyond it
    bool masksByAlpha = false;      // a mask shows by its opacity, not by its brightness
  } own{};
};

// A value that cannot be read changes nothing. `allowed` is how many bytes of attributes and style sheets may be read;
// what is read is subtracted. Below 0 reading has stopped, and the style is not complete.
SvgStyle SvgReadStyle(const SvgNode& node, SvgStyle inherited, const CZR_SvgParser& tree, long& allowed);

}  // namespace zrsvgparser
