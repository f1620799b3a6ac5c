#include "ui/WaitCursor.h"

#include <QCursor>
#include <QGuiApplication>

CZR_WaitCursor::CZR_WaitCursor() { QGuiApplication::setOverrideCursor(Qt::WaitCursor); }
CZR_WaitCursor::~CZR_WaitCursor() { QGuiApplication::restoreOverrideCursor(); }
