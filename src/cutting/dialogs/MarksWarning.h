// Asked before a page with registration marks comes onto paper: by the printer, from a file, or for Print and Cut.
#pragma once

#include <functional>
#include <optional>

#include "geometry/Point.h"

class CZR_VyrnWorkspaceUI;
struct BuiltMarks;

// Stop: the user goes back to the design. Moved: design or marks are others now, and the marks must be built anew.
enum class AboutMarks { GoOn, Stop, Moved };

// Asks when they reach past what is printable (inches, on the mat), or artwork hides them.
AboutMarks ZR_AskAboutMarks(const BuiltMarks& marks, const CZR_DoubleRect& printable, CZR_VyrnWorkspaceUI& workspace,
                            bool onlySelected = false);
