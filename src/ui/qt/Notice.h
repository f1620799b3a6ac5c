// Keeps Return or a click from confirming a window whose box has just refused what was typed.
#pragma once

class QWidget;

// True once, for a short while after the window has refused something typed.
bool ZR_TakeRefusal(const QWidget& window);
