// The commands that tracing brings to the main window.
#pragma once

#include "workspace/Command.h"

Commands ZR_TraceCommands();
