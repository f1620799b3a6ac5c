// A few words beside a box that has refused what was typed; they go by themselves.
#pragma once

#include <string_view>

#include "core/text/String.h"

class QWidget;

namespace Text {
inline constexpr TextId kValueRefused{9001};
}

// The Return or the click that has ended the typing doesn't confirm the window: its value is the old one.
void ZR_ShowRefused(QWidget* box, std::string_view typed);
