// The outline of what the printer reaches, with the printer's name above it.
#pragma once

#include "core/text/String.h"
#include "geometry/Point.h"

class CZR_DrawContext;
class CZR_VyrnDocument;

struct PrintArea {
  static PrintArea On(const CZR_VyrnDocument& document);  // by the document's page format; main thread
  void Draw(CZR_DrawContext& context) const;              // on a context in the page's units; any thread

  CZR_DoubleRect rect{};  // units
  CZR_String label{};
  friend bool operator==(const PrintArea&, const PrintArea&) = default;
};
