// The lines of a page that go through the material, for files by which somebody else prints and cuts. It must outlive
// no edit of the page.
#pragma once

#include <string_view>
#include <vector>

#include "geometry/Point.h"

class CZR_VyrnObject;
class CZR_VyrnPage;

// Of folds and perforations, as their name tells it, or that of a group around them. Empty: it is none.
std::string_view ZR_GetFoldInk(const CZR_VyrnObject& line);

class CutLines {
 public:
  CutLines(const CZR_VyrnPage& page, bool selectionOnly);

  bool IsEmpty() const { return m_isEmpty; }
  // By which such a file tells what is to be done along a line. Empty: it is printed.
  std::string_view GetInk(const CZR_VyrnObject& object) const;

 private:
  // What lies inside an outline of print and cut belongs to the picture.
  bool GoesThrough(const CZR_VyrnObject& object) const;

  std::vector<CZR_DoubleRect> m_outlines;  // the boxes of those
  bool m_isEmpty = true;
};
