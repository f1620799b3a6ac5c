// What is asked before a cut, a row for each question: only what ruins a sheet, and no glance at the window shows.
#pragma once

#include <span>

#include "core/Flags.h"
#include "document/cut/Doubts.h"

struct CutSession;

// The ways to a cutter on which a question makes sense: Cut, Print and Cut, a laser.
enum class CutWay : unsigned { Plain = 1, Printed = 2, Laser = 4, Blade = Plain | Printed, All = Blade | Laser };

struct CutQuestion {
  // What the question is about. `what` stands in its text; the answer holds until `about` is another one.
  struct Found {
    CZR_String what{}, about{};
    Code mending = 0;
    TextId command{};
  };

  const char* name;
  TextId text;  // the first sentence tells what becomes of the material
  std::optional<Found> (*find)(const CutSession& session, CutWay way);
  CutWay when;
};

std::span<const CutQuestion> ZR_ListCutQuestions();
std::vector<Doubt> ZR_FindDoubts(const CutSession& session, bool isPrinted = false);
