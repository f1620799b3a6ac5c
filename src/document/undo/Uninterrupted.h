// While it lives, the user's Cancel does not stop the work: an edit is recorded, applied or taken back as a whole.
#pragma once

#include "core/threads/Stopping.h"

struct Uninterrupted : StopScope {
  Uninterrupted() : StopScope([] { return false; }) {}
};
