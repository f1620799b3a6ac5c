// Plot files and printer queues: they get a job whole, or nothing.
#pragma once

#include <vector>

#include "core/files/Path.h"
#include "cutting/transports/Transport.h"

OpenedPort ZR_OpenPlotFile(const CZR_Path& file);
OpenedPort ZR_OpenQueue(const CZR_String& name);
std::vector<CZR_String> ZR_ListQueues();
