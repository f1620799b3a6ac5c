// In which order the paths of a document are cut.
#pragma once

struct CZR_VyrnCutOrderOptions {
  enum class Sort : int { ClosestToOrigin, FarthestFromOrigin, BackToFront, FrontToBack };
  using enum Sort;

  Sort sort = ClosestToOrigin;
  double bandHeight = 3;  // inches
  bool keepCompoundPaths = false, innerFirst = true;
  bool minimizeRoller = true;  // band by band
  bool inSections = false;     // with minimizeRoller: paths are interrupted where a band ends
  bool entryPresets = false;   // kept for the files that have it: no cutter is told

  friend bool operator==(const CZR_VyrnCutOrderOptions&, const CZR_VyrnCutOrderOptions&) = default;
};
