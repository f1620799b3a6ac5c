// Parts of a drawing that only its printed lines hold together, as a fish's eye and its head under black outlines.
#pragma once

#include <vector>

#include "document/objects/ObjectPtr.h"

struct DrawnPart {
  const CZR_VyrnObject* drawing;  // that it is a part of
  CZR_VyrnObject* outline;        // closed, without its line
  double halfLine;                // units
  CZR_VyrnObject* piece;          // that it is by itself or with others that it overlaps; null: another part gives it
};

struct HeldParts {
  std::vector<CZR_VyrnObject*> outlines{};  // of the parts that give pieces
  ObjectPtr whole{};                        // with what it leaves apart, too
};
// Of drawings that have such.
std::vector<HeldParts> ZR_HoldParts(const std::vector<DrawnPart>& parts);
