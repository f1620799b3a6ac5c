// The outline of a letter or shape of version 1, in its own units, changed by its styles.
#pragma once

#include <vector>

#include "core/xml/XmlReader.h"
#include "geometry/VyrnPathList.h"

struct CricutOutline {
  struct Contour {
    std::unique_ptr<CZR_VyrnPath> path;
    PathKind kind = PathKind::Outer;  // Outer: maybe a hole, the file does not say; Only: surely none
    CZR_DoubleRect box{};             // around all points, and the box that the file states
  };

  void Read(CZR_XmlElement element);  // the element "outlines"; adds to the outline
  void RemoveMarkedHoles();           // those that the file marks as holes
  void RemoveHoles();                 // also contours of unknown kind that lie in another one's box
  void Grow(double distance);         // as for a letter's shadow
  void AddTo(CZR_VyrnPathList& paths, const CZR_Matrix& matrix) const;  // closes all contours

  Point em;  // the width and the height of the box in which the letter or shape was drawn
  std::vector<Contour> contours{};
  bool isDamaged = false;  // some point has no coordinates
};
