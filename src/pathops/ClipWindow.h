// What a clipping or masking group lets through of its members' outlines.
#pragma once

#include "pathops/Inputs.h"

struct IntFigure;

class ClipWindow {
 public:
  explicit ClipWindow(const CZR_VyrnObject& group);  // of its front member
  ~ClipWindow();

  // With the leaf's look, tool and preset; a filled one ends along the window's edge. Null: nothing shows.
  // None: it shows whole, or the window has no edge to go by.
  std::optional<ObjectPtr> Clip(const CZR_VyrnObject& leaf) const;

 private:
  enum class Side { Inside, Outside, NearEdge };

  bool Contains(Point units) const;
  Side SideOf(const CZR_DoubleRect& box) const;

  std::unique_ptr<const IntFigure> m_area;
};
