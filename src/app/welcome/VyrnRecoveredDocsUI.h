// The documents that were rebuilt after a crash: the user opens one, or throws them all away.
#pragma once

#include <optional>

#include "core/files/Path.h"

std::optional<CZR_Path> ZR_ChooseRecoveredDocument();
