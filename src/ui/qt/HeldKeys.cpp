/*
 * Tells whether Option (Alt) is down now, not at the last event.
 */
#include "ui/HeldKeys.h"

#include <QGuiApplication>

bool ZR_IsOptionKeyHeld() { return QGuiApplication::queryKeyboardModifiers().testFlag(Qt::AltModifier); }
