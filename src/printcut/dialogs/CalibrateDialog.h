// The distance between a cutter's blade and what finds the marks, as numbers.
#pragma once

#include "cutting/dialogs/CutSession.h"

// Gives kOk, with the distance in the cutter's settings, or kCancel. The window from which it was opened comes next.
Code ZR_RunCalibrateEditDialog(CutSession& session);
