// Where a cut ends on another one, since that has the rest of its outline or hides it, a drag knife would leave the
// corner uncut.
#pragma once

#include <functional>

#include "cutting/jobs/VyrnCutJob.h"

class CZR_VyrnCutterSettings;

// Such cuts run on as far as closed ones go past their start. They do so along the other one: no piece is cut into.
// Gives what takes the places of those objects, which must last as long as the job.
std::vector<ObjectPtr> ZR_LetCutsRunOn(CZR_VyrnCutJob& job, const CZR_VyrnCutterSettings& settings,
                                       const std::function<bool(const CZR_VyrnObject*)>& isRest);
