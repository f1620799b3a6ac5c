// Whether a window's confirmation has to wait for a look at a refused value.
#pragma once

class QWidget;

// True once, right after something that was typed in that window was refused.
bool ZR_TakeRefusal(const QWidget& window);
