// Work whose length nobody knows before: few nodes may all lie on one another. It is over as if it had been done at
// once, or shows its progress and Cancel. Where it throws, most often for want of memory, the user is told here.
#pragma once

#include <functional>
#include <string_view>

#include "core/threads/Job.h"

class CZR_VyrnDocument;

// Does `work` within a job, so that Cancel ends it at any ZR_RunInParallel or ZR_StopIfAsked. False: the user has
// cancelled, or the work itself gave false.
bool ZR_WorkUntilCancelled(CZR_VyrnProgress& progress, const std::function<bool()>& work);

// Computes something, and touches no window. False: it was cancelled, or has failed.
bool ZR_RunStoppable(const std::function<void()>& work, std::string_view title = {});

// Changes a page as one edit; `change` touches no window. Cancel, or false from `change`, which means that it has
// Failed, puts everything back, perhaps as new objects. Within another edit, it is a part of that one.
JobEnd ZR_RunEdit(CZR_VyrnDocument& document, std::string_view name, const std::function<bool()>& change);
