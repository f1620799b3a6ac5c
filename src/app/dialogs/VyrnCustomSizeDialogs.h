// The windows in which a size is typed. None: cancelled.
#pragma once

#include <optional>

#include "core/Unit.h"
#include "document/DocumentMat.h"

// Asks for a mat's size. The user may also name it, and remove named sizes: those stay removed, even after Cancel.
std::optional<MatSize> ZR_AskForMatSize(MatSize size, Unit unit);
std::optional<MatSize> ZR_AskForMaterialSize(MatSize size, Unit unit);
