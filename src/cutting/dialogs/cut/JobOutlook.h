// What the Cut window tells of a job before it begins.
#pragma once

#include "cutting/dialogs/CutSession.h"

struct JobOutlook {
  CutObjects cut{};           // or drawn: each once
  CutObjects leftOut{};       // of the page
  CutObjects open{}, wide{};  // cut open at the edge of the mat, and along the middle of a broad line
};

JobOutlook ZR_FindOutlook(const CutSession& session);  // whose jobs are built

// "150 × 140 mm · 3 pieces · not mirrored", and below it what is cut otherwise than it was drawn.
CZR_String ZR_SayOutlook(const CutSession& session, const JobOutlook& outlook);
