// Work that may take long when there is much on the page. Where it throws, most often for want of memory, the user is
// told here, and the callers get JobEnd::Failed.
#pragma once

#include <functional>
#include <string_view>

#include "core/threads/Job.h"
#include "pathops/Inputs.h"

class CZR_VyrnDocument;

// Does `work` within a job, so that Cancel ends it at any ZR_RunInParallel or ZR_StopIfAsked. False: the user has
// cancelled, or the work itself gave false.
bool ZR_WorkUntilCancelled(CZR_VyrnProgress& progress, const std::function<bool()>& work);

// A whole job whose work Cancel ends in that way.
JobEnd ZR_RunStoppable(std::string_view title, const std::function<void()>& work,
                       std::chrono::milliseconds patience = {});

// Runs work on objects as a job that can be cancelled. With few nodes (counted once for each copy) it is mostly over
// before anything else happens. False: it was cancelled, or has failed.
bool ZR_RunForNodes(ObjectSpan objects, const std::function<void()>& work, std::string_view title = {},
                    std::size_t copies = 1);

// Changes a page as one edit. If the objects, which are changed or copied, have many nodes, `change` runs as a job, and
// must touch no window. Cancel, or false from `change`, which means that it has Failed, puts everything back, perhaps
// as new objects. Within another edit, it is a part of that one and runs at once.
JobEnd ZR_RunEdit(CZR_VyrnDocument& document, std::string_view name, ObjectSpan objects,
                  const std::function<bool()>& change);
JobEnd ZR_RunEdit(CZR_VyrnDocument& document, std::string_view name, const std::function<bool()>& change);  // selected

std::size_t& ZR_ManyNodes();  // the number of nodes from which work runs as a job; tests lower it
