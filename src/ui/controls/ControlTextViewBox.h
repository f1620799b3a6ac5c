// Several lines of typed text; in the layout a QPlainTextEdit, best with tabChangesFocus. Its dialog hears of each
// change as the end of an edit. SetText and GetText keep the line breaks.
#pragma once

#include "ui/controls/Control.h"

class CZR_ControlTextViewBox : public CZR_Control {};
