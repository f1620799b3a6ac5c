// A small picture of what lies on a page, as large as it fits: for the previews in files.
#pragma once

#include <cstddef>
#include <optional>

#include "core/color/Color.h"

class CZR_DrawContext;
class CZR_VyrnDocument;
class CZR_VyrnObject;

struct CZR_VyrnPageThumbnail {
  bool hasFrame = true;  // a line around the picture. False: the objects keep four more pixels from its edge
  long margin = 7;       // pixels
  CZR_Color background{1.0, 1.0, 1.0}, frameColor{0.75, 0.75, 0.75};
  std::optional<CZR_Color> objectColor{};  // draws all objects in this colour; none: in their own

  void Draw(const CZR_VyrnDocument& document, std::size_t page, CZR_DrawContext& context) const;  // fills the context
  void Draw(const CZR_VyrnObject* design, CZR_DrawContext& context) const;  // null: draws only the background
};
