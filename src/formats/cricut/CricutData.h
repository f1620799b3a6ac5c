// The design data of projects of version 1: lines of letters and shapes, each with an outline in a box of its own.
#pragma once

#include "core/xml/XmlReader.h"
#include "document/objects/ObjectPtr.h"

struct CricutDesign {
  static constexpr double kUnitsPerInch = 56;

  std::vector<ObjectPtr> groups{};  // one for each line, with a plain shape for each of its members
  int leftOut = 0;                  // members whose numbers make no sense
};

CricutDesign ZR_ReadCricutData(CZR_XmlElement element);  // "cricut_data"
