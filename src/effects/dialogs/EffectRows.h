// The commands of the warps, the shadows and the extrusion.
#pragma once

#include "workspace/Command.h"

Commands ZR_ShapeEffectCommands();
