// The mat that the next project begins with.
#pragma once

#include "document/DocumentMat.h"

class CZR_VyrnDocument;

// As it is seen, but turned as the user chose last: who turns a mat for one job does not mean the next project.
DocumentMat ZR_GetMatForNext(const CZR_VyrnDocument& document);
