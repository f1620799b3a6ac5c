// Keys that only text editing knows. They are not in View.h, which nearly all of the front includes.
#pragma once

#include "ui/View.h"

inline constexpr Key kHomeKey{100}, kEndKey{101};
