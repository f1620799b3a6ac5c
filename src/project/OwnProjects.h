// Projects that were saved on this computer. They may name pictures anywhere on it: those
// from somebody else would take what they name along with the next Save, and nobody would see it.
#pragma once

#include "core/files/Path.h"

// By what is in the file: one that somebody has changed is no longer known, and one that was moved still is.
void ZR_NoteOwnProject(const CZR_Path& file);
bool ZR_IsOwnProject(const CZR_Path& file);
