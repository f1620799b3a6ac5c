// Names of objects, as the layers list and messages show them.
#pragma once

#include "core/text/String.h"

class CZR_VyrnObject;

std::u16string ZR_GetFirstLine(const std::u16string& text);  // the first line that is not blank; empty: there is none
CZR_String ZR_GetLayerName(const CZR_VyrnObject& object);    // in the user's language; the name in files may be another
