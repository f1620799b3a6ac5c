// Remembers which projects were saved on this computer. These may name pictures anywhere on it. If a project from
// somebody else could do that, the next Save would embed private pictures, and nobody would see it.
#pragma once

#include "core/files/Path.h"

// A project is recognised by its content: if somebody has changed it, it is no longer known, but it may be moved.
void ZR_NoteOwnProject(const CZR_Path& file);
bool ZR_IsOwnProject(const CZR_Path& file);
