// For readers that must not take a damaged number for 0.
#pragma once

#include "core/xml/XmlReader.h"

// True for "nan", "inf" or a word. False if the attribute is missing.
inline bool ZR_IsNoNumber(CZR_XmlElement attribute) {
  return attribute && attribute.GetText().find_first_of("0123456789") == CZR_String::npos;
}
