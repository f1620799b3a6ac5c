// Numbers to text and back, with '.' in every locale. White space before a number and what follows it are ignored;
// no number gives 0, a whole number out of range the nearest that fits.
#pragma once

#include <string_view>

#include "core/text/String.h"

long ZR_ParseLong(std::string_view text);  // "0x10" is 16 and "010" is 8: files rely on it
unsigned long ZR_ParseULong(std::string_view text);
long ZR_StringToLong(std::string_view text);  // decimal
unsigned long ZR_StringToULong(std::string_view text);
unsigned long ZR_HexToULong(std::string_view text);  // with or without "0x"
double ZR_StringToDouble(std::string_view text);

CZR_String ZR_ExactText(double value);  // the shortest that reads back the same
// At least `width` characters; precision 0 gives no decimals, but without a width either it gives six.
CZR_String ZR_DoubleToText(double value, int width, int precision);
CZR_String ZR_FormatMilliseconds(unsigned long ms);  // "01:01.23": minutes, seconds, hundredths
