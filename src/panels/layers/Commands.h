// What the menus do with a page's layers.
#pragma once

#include "workspace/Command.h"

Commands ZR_LayerCommands();
