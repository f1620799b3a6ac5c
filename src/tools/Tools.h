// The table of tools: what the mat, the main window, the footer and the hints know of each.
#pragma once

#include <span>

#include "canvas/ToolStack.h"

std::span<const ToolInfo> ZR_GetTools();
const ToolInfo* ZR_FindTool(int id);  // null: there is none

std::vector<ToolStack::Tool> ZR_MakeTools(CZR_VyrnControlMatUI& mat);
