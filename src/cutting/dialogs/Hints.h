// The pages of hints that stand beside a dialog's controls.
#pragma once

#include <string_view>

class HtmlView;

// Shows the page NAME.html from that folder of res/Hints/, in the user's language. If there is none, the view stays as
// it is.
void ZR_ShowHintPage(HtmlView& view, std::string_view folder, std::string_view name);
