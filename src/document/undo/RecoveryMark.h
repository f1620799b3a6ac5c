// Marks the folder of a document while it is recovered. If that ends the program, the next start finds the
// mark, and does not try again.
#pragma once

#include "core/files/Path.h"

struct FailedRecovery {
  CZR_String name{};
  CZR_Path file{};  // the document as it was last saved; empty: it never was, or the file has gone
};

void ZR_BeginRecovery(const CZR_Path& folder);
void ZR_EndRecovery(const CZR_Path& folder);
std::optional<FailedRecovery> ZR_FindFailedRecovery(const CZR_Path& folder);  // none: no recovery there has failed
// Notes the rebuilt project from which a document was opened: once the document itself is rebuilt, that
// one is not needed any more.
void ZR_NoteRebuilt(const CZR_Path& folder, const CZR_Path& project);
CZR_Path ZR_GetRebuilt(const CZR_Path& folder);  // empty: the document was not opened from a rebuilt project
