// What makes every dialog work by keyboard in the same way.
#pragma once

class QPushButton;
class QWidget;

// Makes Tab follow the window's layout. It would reach panes last, since they come into the window after it was loaded.
void ZR_OrderTabs(QWidget& window);

// Puts the focus on the first control, or on the first one with the property "firstFocus", unless the dialog has placed
// it itself. Call it before the window is shown. A box's text gets selected, so that typing replaces it.
void ZR_PlaceFirstFocus(QWidget& window);

// Return presses this button once Tab has led to it, and otherwise the default one. A click
// does not change the default.
void ZR_HearReturn(QPushButton& button);

// Arranges the buttons of one of Qt's own panels as in our layouts: Cancel, then OK, and without icons.
void ZR_ArrangeButtons(QWidget& panel);
