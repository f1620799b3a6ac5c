// The Open panel for pictures.
#pragma once

#include "core/files/Path.h"

CZR_PathList ZR_ChooseImageFiles();  // none: cancelled
