// Parts of a drawing that only its printed lines hold together, as a fish's eye and its head under black outlines.
#pragma once

#include <vector>

#include "document/objects/ObjectPtr.h"

struct DrawnPart {
  const CZR_VyrnObject* drawing;  // the drawing that the part belongs to
  CZR_VyrnObject* outline;        // the closed outline, without the width of its line
  double halfLine;                // units
  CZR_VyrnObject* piece;          // what is cut for the part and those that it overlaps; null: another of these has it
};

struct HeldParts {
  std::vector<CZR_VyrnObject*> outlines{};  // of the parts that give pieces
  ObjectPtr whole{};                        // all pieces of the drawing, joined where printed lines hold them
};
// Gives the held parts of each drawing that has some.
std::vector<HeldParts> ZR_HoldParts(const std::vector<DrawnPart>& parts);
