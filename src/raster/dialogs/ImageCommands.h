// The effects on pictures, each with its window.
#pragma once

#include "workspace/Command.h"

Commands ZR_ImageCommands();
