// What may take long when there is much on the page. Of what is thrown in it, most often for want of memory, the user
// is told here: to the callers it has Failed.
#pragma once

#include <functional>
#include <string_view>

#include "core/threads/Job.h"
#include "pathops/Inputs.h"

class CZR_VyrnDocument;

// For a job: Cancel ends the work within any ZR_RunInParallel or ZR_StopIfAsked. False: it was, or the work said so.
bool ZR_WorkUntilCancelled(CZR_VyrnProgress& progress, const std::function<bool()>& work);

// A whole job of that kind.
JobEnd ZR_RunStoppable(std::string_view title, const std::function<void()>& work);

// Many nodes, in so many copies: it runs as a job that can be cancelled. Few: at once, under the waiting pointer.
// False: it was cancelled, or has failed.
bool ZR_RunForNodes(ObjectSpan objects, const std::function<void()>& work, std::string_view title = {},
                    std::size_t copies = 1);

// One edit. If the objects, which it changes or copies, have many nodes, it runs as a job, of which Cancel puts
// everything back; no window may be touched in it. False from `change` means that it has Failed, and also puts
// everything back. What was put back can be new objects. Within another edit, it is a part of that one and runs at
// once.
JobEnd ZR_RunEdit(CZR_VyrnDocument& document, std::string_view name, ObjectSpan objects,
                  const std::function<bool()>& change);
JobEnd ZR_RunEdit(CZR_VyrnDocument& document, std::string_view name, const std::function<bool()>& change);  // selected

std::size_t& ZR_ManyNodes();  // so many want a job; tests lower it
