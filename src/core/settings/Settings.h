// The user's settings by subject: each group is a record with a header of its own, so that a new setting concerns only
// those who ask for its group. What the user has chosen in the whole program is in VyrnAppSettings.h.
#pragma once

#include <type_traits>

#include "core/Unit.h"
#include "core/color/Color.h"
#include "core/text/String.h"

template <class Group>
Group& ZR_Settings();     // the main thread changes them
bool ZR_StoreSettings();  // all of them; false: not written, and the end of the program tries again

// The type of a setting with this default: an enum class stays as it is, all whole numbers are long.
template <class Standard>
using NumberOrChoice = std::conditional_t<std::is_enum_v<Standard>, Standard, long>;
