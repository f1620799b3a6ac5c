// Windows that are higher than the screen: it is small, or its letters are large.
#pragma once

class QWidget;

// If the window is too high for the screen, its content scrolls from now on, and the last row, with the buttons, stays
// in sight.
void ZR_FitOntoScreen(QWidget& window);
