// The outline of a letter or a shape of version 1, in its own units, and what its styles make of it.
#pragma once

#include <vector>

#include "core/xml/XmlReader.h"
#include "geometry/VyrnPathList.h"

struct CricutOutline {
  struct Contour {
    std::unique_ptr<CZR_VyrnPath> path;
    PathKind kind = PathKind::Outer;  // Outer: not known yet
    CZR_DoubleRect box{};             // of all its points, and what the file says
  };

  void Read(CZR_XmlElement element);  // "outlines"; adds to what it has
  void RemoveMarkedHoles();           // those that the file calls so
  void RemoveHoles();                 // also those of no kind whose box lies in that of another
  void Grow(double distance);         // into its shadow
  void AddTo(CZR_VyrnPathList& paths, const CZR_Matrix& matrix) const;  // all closed

  Point em;
  std::vector<Contour> contours{};
  bool isDamaged = false;  // a point has no place
};
