// What only reads the page, and may take long when there is much on it.
#pragma once

#include <functional>

#include "core/threads/Job.h"
#include "pathops/Inputs.h"

// As a job whose Cancel ends it within any ZR_RunInParallel.
JobEnd ZR_RunStoppable(std::string_view title, const std::function<void()>& work);

// Many nodes: it runs as a job that can be cancelled. Few: at once, under the waiting pointer. False: it was cancelled,
// or has failed.
bool ZR_RunForNodes(ObjectSpan objects, const std::function<void()>& work);
