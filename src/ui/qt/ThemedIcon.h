// Our icons are drawn in a dark ink and a blue: on a dark desktop the ink becomes light.
#pragma once

#include <QIcon>

QIcon ZR_MakeThemed(const QString& file);
QIcon ZR_MakeThemed(const QIcon& icon);  // follows the desktop when it changes; an empty one stays empty
