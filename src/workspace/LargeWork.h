// Work that may take long, which nobody can know before: even a few nodes may all lie on one another. Only then it
// shows a window with its progress and Cancel. If it throws, most often for want of memory, the user is told here.
#pragma once

#include <functional>
#include <string_view>

#include "core/threads/Job.h"

class CZR_VyrnDocument;

// Does `work` within a job, so that Cancel ends it at any ZR_RunInParallel or ZR_StopIfAsked. False: the user has
// cancelled, or the work itself gave false.
bool ZR_WorkUntilCancelled(CZR_VyrnProgress& progress, const std::function<bool()>& work);

// Computes something, and touches no window. Without a title, the window says that outlines are built. False: it was
// cancelled, or has failed.
bool ZR_RunStoppable(const std::function<void()>& work, std::string_view title = {});

// Changes a page as one edit. `change` must touch no window; if it gives false, the edit has Failed. Then, and after
// Cancel, everything is put back, perhaps as new objects. Within another edit, it is a part of that one.
JobEnd ZR_RunEdit(CZR_VyrnDocument& document, std::string_view name, const std::function<bool()>& change);
