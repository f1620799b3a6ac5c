// Archives of the kind "zip". The names in them are never trusted.
#pragma once

#include <vector>

#include "core/files/Path.h"
#include "core/files/WriteResult.h"
#include "core/threads/Job.h"

std::vector<CZR_String> ZR_ListArchive(const CZR_Path& archive);  // the members' names; none: it cannot be read
// Whether a bought design comes from that maker, whose files want special treatment: the word, given in small letters,
// is in the archive's name, or in that of a file or folder at its top, in any case.
bool ZR_IsArchiveOf(const CZR_Path& archive, std::string_view maker);

// None: there is no such member, it is damaged, or larger than that.
std::optional<Bytes> ZR_ReadArchiveMember(const CZR_Path& archive, std::string_view name, std::size_t mostBytes);

// Puts the files into an archive, without their folders. Either all of it is written, or nothing: as when a file cannot
// be read, the archive would pass 4 GiB or 65,535 members, or the user has cancelled.
WriteResult ZR_ZipFiles(const CZR_PathList& files, const CZR_Path& archive, const CZR_VyrnProgress* progress = nullptr);

// Makes the folder, which must not exist yet, with all members in it. False: the archive is damaged, a member would
// leave the folder, it is far too large, or the user has cancelled; then nothing is left.
bool ZR_ExtractArchive(const CZR_Path& archive, const CZR_Path& folder, const CZR_VyrnProgress* progress = nullptr);
