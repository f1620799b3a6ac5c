// What is ticked for the work on one document, whatever cutter does it. Another document begins without.
#pragma once

struct CutChoices {
  bool onlySelected = false;

  friend bool operator==(const CutChoices&, const CutChoices&) = default;
};
