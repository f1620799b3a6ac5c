// The XML files in which the program keeps what is the user's own: cutters, presets, pens, dashes, colors.
#pragma once

#include "core/files/Path.h"
#include "core/xml/XmlReader.h"

// Reads of a damaged file what can be read. Such a file is kept beside it as it was, so that nothing is lost when
// another takes its place, and the user is told where. False: there is none, or it cannot be read at all.
bool ZR_ReadOwnFile(const CZR_Path& file, CZR_XmlReader& reader);
