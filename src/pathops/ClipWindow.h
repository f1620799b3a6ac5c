// What a clipping or masking group lets through of its members' outlines.
#pragma once

#include "pathops/Inputs.h"

class ClipWindow {
 public:
  explicit ClipWindow(const CZR_VyrnObject& group);  // of its front member
  ~ClipWindow();

  // With the leaf's look, tool and preset; an area ends along the window's edge, lines just end there.
  // Null: nothing shows. None: it shows whole, or the window has no edge to go by.
  std::optional<ObjectPtr> Clip(const CZR_VyrnObject& leaf, bool asArea) const;
  bool IsFilledBy(const CZR_VyrnObject& leaf) const;

 private:
  struct Area;

  std::unique_ptr<const Area> m_area;
};
