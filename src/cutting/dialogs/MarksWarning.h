// The warning before a page with registration marks is printed, exported, or cut by them.
#pragma once

#include <functional>
#include <optional>

#include "geometry/Point.h"

class CZR_VyrnWorkspaceUI;
struct BuiltMarks;

// Stop: the user goes back to the design. Moved: design or marks are others now, and the marks must be built anew.
enum class AboutMarks { GoOn, Stop, Moved };

// Warns if marks lie outside the printable area (inches, on the mat), or if artwork hides them. GoOn also: all is well.
AboutMarks ZR_AskAboutMarks(const BuiltMarks& marks, const CZR_DoubleRect& printable, CZR_VyrnWorkspaceUI& workspace,
                            bool onlySelected = false);
