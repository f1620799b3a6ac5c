// The questions that are asked before a cut, one row each: only about faults that ruin the material, and that the user
// does not see at a glance.
#pragma once

#include <span>

#include "core/Flags.h"
#include "document/cut/Doubts.h"

struct CutSession;

// The ways to a cutter on which a question makes sense: Cut, Print and Cut, a laser.
enum class CutWay : unsigned { Plain = 1, Printed = 2, Laser = 4, Blade = Plain | Printed, All = Blade | Laser };

struct CutQuestion {
  // `what` is inserted into the question's text. The user is asked again only if `about` has changed.
  struct Found {
    CZR_String what{}, about{};
    Code mending = 0;  // the command that puts it right; 0: there is none
    TextId command{};  // the text of its button
  };

  const char* name;  // by which the plan keeps the user's answer; never shown
  TextId text;       // the first sentence tells what becomes of the material
  std::optional<Found> (*find)(const CutSession& session, CutWay way);
  CutWay when;
};

std::span<const CutQuestion> ZR_ListCutQuestions();
std::vector<Doubt> ZR_FindDoubts(const CutSession& session, bool isPrinted = false);
