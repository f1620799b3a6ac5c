// The pages of hints that stand beside a dialog's controls.
#pragma once

#include <string_view>

class HtmlView;

// From that folder of res/Hints/, in the user's language. One that there is not leaves the view as it is.
void ZR_ShowHintPage(HtmlView& view, std::string_view folder, std::string_view name);
