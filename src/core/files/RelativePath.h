// Documents name the files beside them by where these lie from the document.
#pragma once

#include "core/files/Path.h"

// "./img/a.png" or "../a.png"; `base` is the document, or a folder that ends with '/'.
CZR_String ZR_MakeRelativePath(const CZR_Path& base, const CZR_Path& target);
// The other way; `base` may also be any existing folder. What is not relative stays as it is, '\' serves as '/'.
CZR_Path ZR_MakeAbsolutePath(const CZR_Path& relative, const CZR_Path& base);

// True for a plain file in the folder or below it, even if links lead there. Documents from elsewhere may name only
// such files: reading others for them could give away their content.
bool ZR_IsFileBelow(const CZR_Path& file, const CZR_Path& folder);

// True if a name from outside cannot lead out of the folder in which a file of that name is made.
bool ZR_IsPlainName(std::string_view name);
