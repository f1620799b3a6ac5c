#include "output/Remedies.h"

#include "core/text/SharedTexts.h"

Doubt ZR_DoubtOpenAtEdge(std::span<const CZR_VyrnObject* const> crossing) {
  return {"fit", ZR_FormatText(CZR_String(Text::kBeyondReach), CZR_String(Text::kOpenAtEdge)),
          ZR_NameObjects(crossing)};
}
