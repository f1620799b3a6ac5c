// What a user does with the controls of a window, and what would strike them as wrong with it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/Code.h"

class QWidget;

// The control of that code, one that can be seen first; null: there is none. Without a window: in any that is open.
QWidget* ZR_FindControl(QWidget* window, Code code);

// A text is typed; a box is ticked by 1; an item, a row or a tab is chosen by its text, else by its place from 0.
// False, also below: there is no such control or item, or it is greyed.
bool ZR_SetControl(QWidget* control, std::string_view value);
bool ZR_ClickControl(QWidget* control);

// What it shows, as ZR_SetControl takes it; none: it has no value.
std::optional<std::string> ZR_ReadControl(const QWidget* control);
// The codes of those that have a value, also on tabs that are not in front.
std::vector<Code> ZR_ListValues(const QWidget& window);
// Gives it another value; false: it takes none.
bool ZR_ChangeControl(QWidget* window, Code code);

// What breaks the rules that hold for all windows (Inspection.cpp): a line each.
std::vector<std::string> ZR_InspectWindow(QWidget& window);

// Into the folder that ZR_PICTURES names, if it does.
void ZR_LeavePicture(QWidget& window, std::string_view name);
