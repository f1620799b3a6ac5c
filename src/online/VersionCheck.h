// Asks the update server for the program's latest version.
#pragma once

#include <optional>
#include <string_view>

#include "core/ProgramVersion.h"

class CZR_VyrnProgress;

struct VersionCheck {
  // For workers. None: the server has not answered with two numbers.
  static std::optional<VersionCheck> Query(std::string_view server, CZR_VyrnProgress* progress = nullptr);

  // Another major version is a product of its own, and no update.
  bool IsNewer() const { return latest.major == kProgramVersion.major && latest.minor > kProgramVersion.minor; }

  ProgramVersion latest{};
};
