// Our icons are drawn in a dark ink and a blue: on a dark desktop the ink becomes light.
#pragma once

#include <QIcon>
#include <string_view>

// A drawing in res/icons/, which follows the desktop when that changes. One that is missing is logged, and empty.
QIcon ZR_LoadIcon(std::string_view name);
