// A few words beside a box that has refused what was typed; they go by themselves.
#pragma once

#include <string_view>

#include "core/text/String.h"

class QWidget;

namespace Text {
inline constexpr TextId kValueRefused{9001};
}

// The Return or the click that has ended the typing doesn't confirm the window, whose value is the old one; unless the
// window itself sees to that.
enum class Confirming { Held, Free };
void ZR_ShowRefused(QWidget* box, std::string_view typed, Confirming confirming = Confirming::Held);
