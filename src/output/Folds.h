// What becomes of scoring lines on their way out.
#pragma once

#include <functional>

// Whether the user's cutter cannot score, and would cut folds through: they go out as dashes. The start fills it in.
std::function<bool()>& ZR_CutsFoldsAsDashes();
