// What the nodes of a page are measured in.
#pragma once

inline constexpr double kUnitsPerInch = 96;
