// Documents name the files beside them by where these lie from the document.
#pragma once

#include "core/files/Path.h"

// "./img/a.png" or "../a.png"; `base` is the document, or a folder that ends with '/'.
CZR_String ZR_MakeRelativePath(const CZR_Path& base, const CZR_Path& target);
// The other way; `base` may also be any existing folder. What is not relative stays as it is, '\' serves as '/'.
CZR_Path ZR_MakeAbsolutePath(const CZR_Path& relative, const CZR_Path& base);

// Whether it is a plain file in the folder or below it, also when links lead there. What comes from elsewhere may name
// those; to read others for it could give them away.
bool ZR_IsFileBelow(const CZR_Path& file, const CZR_Path& folder);

// A name from outside that stays in the folder that it is put into.
bool ZR_IsPlainName(std::string_view name);
