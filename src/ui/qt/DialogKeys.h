// What makes every dialog work by keyboard in the same way.
#pragma once

class QPushButton;
class QWidget;

// Panes come into a window after it was loaded, and Tab would reach them last.
void ZR_OrderTabs(QWidget& window);

// Before a window is shown whose dialog has not placed the focus itself: it goes to the first control, or the first
// that has the property "firstFocus". What a box holds is selected, so that typing replaces it.
void ZR_PlaceFirstFocus(QWidget& window);

// Return presses this button after Tab has led to it, and else the default one: a click does not change which that is.
void ZR_HearReturn(QPushButton& button);

// The buttons of one of Qt's own panels stand and look as in our layouts: Cancel, then OK, and without icons.
void ZR_ArrangeButtons(QWidget& panel);
