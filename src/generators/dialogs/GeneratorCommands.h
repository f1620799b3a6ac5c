// The commands of the generators and fills.
#pragma once

#include "workspace/Command.h"

Commands ZR_GeneratorCommands();
