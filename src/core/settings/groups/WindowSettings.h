// Where the windows lie, and the layouts that the user has saved.
#pragma once

#include <vector>

#include "core/settings/Settings.h"
#include "core/settings/VyrnWorkspaceLayout.h"

struct WindowSettings {
#define KEYS "core/settings/groups/WindowKeys.inc"
#include "core/settings/groups/Members.inc"
  WindowFrame lstwnd_shape{}, lstwnd_work{};  // the shapes window and the main one; empty: not placed yet
  std::vector<CZR_VyrnWorkspaceLayout> workspaces{};

  CZR_VyrnWorkspaceLayout* FindWorkspaceLayout(std::string_view name);
  void AddWorkspaceLayout(const CZR_VyrnWorkspaceLayout& layout);  // a new one becomes the current one
  void RemoveWorkspaceLayout(std::size_t index);
};
