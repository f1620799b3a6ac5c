// By which side a mat goes into the cutter.
#pragma once

#include "document/DocumentMat.h"

// Gives the mat for a user who turns it before he puts it into the cutter, or for a job that only fits so. On the
// screen it stays as wide and as high, and so does the drawing on it; but what lay across the cutter now lies along its
// feed. The caller then updates its usable area, since the cutter's margins lie at other sides.
DocumentMat ZR_FedByOtherSide(const DocumentMat& mat);
