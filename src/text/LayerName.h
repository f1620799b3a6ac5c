// What objects are called, by the layers list and wherever the user is told of them.
#pragma once

#include "core/text/String.h"

class CZR_VyrnObject;

std::u16string ZR_GetFirstLine(const std::u16string& text);  // that says something; empty: none does
CZR_String ZR_GetLayerName(const CZR_VyrnObject& object);    // as people call it; files may have another
