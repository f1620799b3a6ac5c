// A few words beside a box that has refused what was typed; they go by themselves.
#pragma once

#include <string_view>

#include "core/text/String.h"

class QWidget;

namespace Text {
inline constexpr TextId kValueRefused{9001};
}

// Held: the Return or the click that ended the typing must not also confirm the window, which still has the old value.
// Free: the window itself sees to that.
enum class Confirming { Held, Free };
void ZR_ShowRefused(QWidget* box, std::string_view typed, Confirming confirming = Confirming::Held);
