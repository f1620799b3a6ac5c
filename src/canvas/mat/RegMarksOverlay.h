// The current cutter's registration marks over the page. They are built anew only when something has changed.
#pragma once

#include <memory>

class CZR_DrawContext;
class CZR_VyrnPage;
class MatGeometry;

class RegMarksOverlay {
 public:
  void Draw(CZR_DrawContext& context, const MatGeometry& geometry, CZR_VyrnPage& page) const;  // in the view's points

 private:
  struct Kept;
  mutable std::shared_ptr<const Kept> m_kept;
};
