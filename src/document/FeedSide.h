// By which side a mat goes into the cutter.
#pragma once

#include "document/DocumentMat.h"

// The mat looks as before, but what lay across the cutter lies along its feed. Its usable area is to be updated.
DocumentMat ZR_FedByOtherSide(const DocumentMat& mat);
