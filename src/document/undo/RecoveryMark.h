// A document that ends the program while it is recovered must not do so at each start: its folder is marked meanwhile.
#pragma once

#include "core/files/Path.h"

struct FailedRecovery {
  CZR_String name{};
  CZR_Path file{};  // as it was last saved; empty: never, or it has gone
};

void ZR_BeginRecovery(const CZR_Path& folder);
void ZR_EndRecovery(const CZR_Path& folder);
std::optional<FailedRecovery> ZR_FindFailedRecovery(const CZR_Path& folder);  // one that began and never ended
// The rebuilt project that a document was opened from is no longer needed once that document is rebuilt itself.
void ZR_NoteRebuilt(const CZR_Path& folder, const CZR_Path& project);
CZR_Path ZR_GetRebuilt(const CZR_Path& folder);  // empty: it was not opened from one
