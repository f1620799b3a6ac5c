// Files on a server that has gone, or on a drive that hangs: whoever reads them waits for ever.
#pragma once

#include "core/files/Path.h"

// Whether the file has answered, be it with "there is none". A window that the user can cancel opens when that takes
// long; what waits for the file is then left behind.
bool ZR_IsWithinReach(const CZR_Path& file);
