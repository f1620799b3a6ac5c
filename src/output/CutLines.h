// The lines of a page that go through the material, for files by which somebody else prints and cuts. It must outlive
// no edit of the page.
#pragma once

#include <vector>

#include "geometry/Point.h"

class CZR_VyrnObject;
class CZR_VyrnPage;

class CutLines {
 public:
  CutLines(const CZR_VyrnPage& page, bool selectionOnly);

  bool IsEmpty() const { return m_isEmpty; }
  // Folds and perforations go not through. What lies inside an outline of print and cut belongs to the picture.
  bool Has(const CZR_VyrnObject& object) const;

 private:
  std::vector<CZR_DoubleRect> m_outlines;  // the boxes of those
  bool m_isEmpty = true;
};
