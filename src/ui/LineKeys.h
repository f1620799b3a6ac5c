// Keys that only texts know. Apart from the others, which nearly all of the front includes.
#pragma once

#include "ui/View.h"

inline constexpr Key kHomeKey{100}, kEndKey{101};
