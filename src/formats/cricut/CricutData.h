// Reads the design of a project of version 1, which has no pages: lines of letters and shapes, each with an outline in
// its own box.
#pragma once

#include "core/xml/XmlReader.h"
#include "document/objects/ObjectPtr.h"

struct CricutDesign {
  static constexpr double kUnitsPerInch = 56;  // of the groups' points: whoever puts them on a page enlarges them

  std::vector<ObjectPtr> groups{};  // one for each line; its members are plain shapes
  int leftOut = 0;                  // members whose numbers make no sense
};

CricutDesign ZR_ReadCricutData(CZR_XmlElement element);  // the element "cricut_data"
