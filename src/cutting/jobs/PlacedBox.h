// What a job is placed by.
#pragma once

#include "cutting/jobs/VyrnCutJobList.h"

// In units. The jobs of all colours fit each other, also when they are copied or mirrored: films are laid on each
// other. Only as tiles that are not cut as on the mat, each colour lies on a sheet of its own.
CZR_DoubleRect ZR_GetPlacedBox(const CZR_VyrnCutJobList& jobs, const CZR_VyrnCutJob& job, CutMode mode);

// What it is mirrored about, in units: as on the mat, what is cut later still fits, be it another colour or a
// selection.
Point ZR_GetMirrorMiddle(const CZR_VyrnCutJobList& jobs, const CZR_VyrnCutJob& job, const CZR_VyrnCutter& cutter);
