// Whom a path list tells that its geometry changed: the object that it draws.
#pragma once

#include "core/color/Color.h"

class PathListOwner {
 public:
  virtual ~PathListOwner() = default;
  virtual void RecomputeBoundsFromPaths() = 0;
  virtual void OnParentGroupPath() {}       // nodes were moved: what depends on them, as a text along the path, follows
  virtual CZR_Color PathColor() const = 0;  // the color that AddPathsTo gives to cut paths
};
