// What the user may not have meant, and is asked before a job. The project keeps the last answer to each question.
#pragma once

#include <span>

#include "core/Code.h"
#include "document/cut/CutPlan.h"

class CZR_VyrnObject;

struct Doubt {
  const char* name;    // the name of its answer in the plan
  CZR_String text{};   // what will happen
  CZR_String about{};  // how much of it there is: when that changes, the user is asked again
  Code mending = 0;    // a command that the user may give instead of the job; its name is next
  TextId command{};
};

using DoubtAnswers = decltype(CutPlan::answers);

bool ZR_IsAnswered(const DoubtAnswers& answers, const Doubt& doubt);
void ZR_Answer(DoubtAnswers& answers, const Doubt& doubt);
void ZR_TakeAsFinished(CutPlan& plan);  // a drawing that is a job already: it is cut as it is, and nothing asked

// The choices from here on are asked by no question, but made by a click in the line above the buttons. They are kept
// among the answers, since versions that do not know one of them still write it back.

// False: the user wants folds cut through; none: nothing was said, see FoldsCutThrough.h.
std::optional<bool> ZR_PerforatesFolds(const CutPlan& plan);
void ZR_SetPerforatesFolds(CutPlan& plan, bool perforates);

bool ZR_CutsStripes(const CutPlan& plan);  // thick lines are cut as they look; else only their middle is
void ZR_SetCutsStripes(CutPlan& plan, bool stripes);

bool ZR_CutsOnlyOutside(const CutPlan& plan);  // of drawings, as silhouettes; else all that is seen of them
void ZR_SetCutsOnlyOutside(CutPlan& plan, bool onlyOutside);

// What a laser does otherwise than the drawing says: one pen cuts all lines, whatever their colors.
struct LaserCut {
  unsigned color = 0;       // of that pen, 0x00BBGGRR
  bool alongEdges = false;  // areas are cut out, too, and not engraved

  friend bool operator==(const LaserCut&, const LaserCut&) = default;
};
std::optional<LaserCut> ZR_GetLaserCut(const CutPlan& plan);
void ZR_SetLaserCut(CutPlan& plan, const std::optional<LaserCut>& cut);

bool ZR_PrintsHoles(const CutPlan& plan);  // what looks like a hole in a printed piece is a circle for a stamp, say
void ZR_SetPrintsHoles(CutPlan& plan, bool prints);
// Dashed lines on printed pieces, which stay printed unless the user wants them cut, too.
bool ZR_CutsPrintedFolds(const CutPlan& plan);
void ZR_SetCutsPrintedFolds(CutPlan& plan, bool cuts);
bool ZR_CutsPrintedLines(const CutPlan& plan);  // the same for other lines on printed pieces
void ZR_SetCutsPrintedLines(CutPlan& plan, bool cuts);
// True: parts of a drawing from a file that touch, or that only its printed lines hold together, are cut out as one
// piece. New projects begin so. In older ones each part is cut out by itself, as labels on a sheet are.
bool ZR_JoinsParts(const CutPlan& plan);
void ZR_SetJoinsParts(CutPlan& plan, bool joins);

// By which side the mat goes into the cutter. ByJob: the user has not chosen; it is turned for jobs that fit only so.
enum class FeedSide { ByJob, AsOnMat, Other };
FeedSide ZR_GetFeedSide(const CutPlan& plan);
void ZR_SetFeedSide(CutPlan& plan, FeedSide side);

CZR_String ZR_NameObjects(std::span<const CZR_VyrnObject* const> objects);  // for Doubt::about
