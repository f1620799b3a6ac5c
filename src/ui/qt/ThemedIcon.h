// Our icons are drawn in a dark ink and a blue: on a dark desktop the ink becomes light.
#pragma once

#include <QIcon>
#include <string_view>

// An icon from a drawing in res/icons/. It follows the desktop when that turns dark. If it is missing, that is
// logged, and the icon is empty.
QIcon ZR_LoadIcon(std::string_view name);
