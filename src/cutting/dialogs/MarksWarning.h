// Asked before a page with registration marks comes onto paper: by the printer, from a file, or for Print and Cut.
#pragma once

#include <functional>
#include <optional>

#include "geometry/Point.h"

class CZR_VyrnWorkspaceUI;
struct BuiltMarks;

// False: they reach past what is printable (inches, on the mat), or artwork hides them, and the user does not go on.
bool ZR_AgreesToMarks(const BuiltMarks& marks, const CZR_DoubleRect& printable, CZR_VyrnWorkspaceUI& workspace);
// The same for a sheet that is yet to be printed. Where it helps, the user may have the current cutter's marks inside
// the printable area: they must be built anew afterwards.
bool ZR_AgreesToNewMarks(const std::function<std::optional<BuiltMarks>()>& build, const CZR_DoubleRect& printable,
                         CZR_VyrnWorkspaceUI& workspace, bool onlySelected);
