// A test's settings, and what the program remembers without them, are not the next one's.
#pragma once

#include <memory>

std::shared_ptr<void> KeepSettings();  // until it is dropped: then they are again as they are now
