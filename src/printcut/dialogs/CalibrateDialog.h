// The distance between a cutter's blade and what finds the marks, as numbers.
#pragma once

#include "cutting/dialogs/CutSession.h"

Code ZR_RunCalibrateEditDialog(CutSession& session);
