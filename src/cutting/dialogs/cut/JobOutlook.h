// What a cutter's windows tell of a job before it begins, in the user's words.
#pragma once

#include "cutting/dialogs/CutSession.h"
#include "cutting/jobs/CutPieces.h"
#include "ui/controls/ControlStaticParts.h"

struct OutlookPart {
  CZR_String text{};     // "8 pieces, 8 holes"
  CutObjects objects{};  // the page's objects that the text is about; empty: all
  bool spoilsJob = false;
  void (*switches)(CutSession&) = nullptr;  // what a click does to the job, see CutQuestions.h
  CZR_String tip{};
};

struct JobOutlook {
  CutObjects cut{};                  // or drawn: each object once
  CutObjects leftOut{};              // the page's objects that no job has
  CutObjects doubtful{};             // objects that are cut otherwise than they look
  std::vector<OutlookPart> parts{};  // what spoils the job comes first
};

// Of a session whose jobs are built, with their pieces.
JobOutlook ZR_FindOutlook(const CutSession& session, std::span<const CutPiece> pieces);
std::vector<LabelPart> ZR_GetLabelParts(std::span<const OutlookPart> outlook);

// Tells of texts in the job that lose letters, as the curve on which they lie has no room for all. Empty: there are
// none.
CZR_String ZR_SayLettersLost(const CZR_VyrnDocument& document, const CZR_VyrnCutJobList& jobs,
                             const CZR_VyrnCutter& cutter);

// Takes a text with both forms, as "1 piece|%d pieces".
CZR_String ZR_SayCount(std::size_t count, TextId oneAndMany);
