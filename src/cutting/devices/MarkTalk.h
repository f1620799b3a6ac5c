// What several makers' cutters are told of their marks, and what they answer.
#pragma once

#include "cutting/devices/Replies.h"
#include "cutting/models/VyrnCutter.h"

struct ToldMarks {
  std::vector<Steps> places{};  // none: it has failed
  bool isRefused = false;       // with "FA"
};
ToldMarks ZR_ReadToldMarks(Output& output, std::size_t count);  // "!1:12,34;" for each, then "!OK;"

// In the order in which cutters find them, from the one nearest to their origin.
std::array<Corner, 4> ZR_GetMarkOrder(const DocumentMat& mat);
// Steps in the page's directions, of four places in that order.
Corners ZR_PlacesOnPage(std::span<const Steps> places, const DocumentMat& mat, const CutFrame& frame);

// "TB99" to "TB99": the cutter finds L marks by itself. The last command but one has their distances.
std::string ZR_Tb99Block(const CZR_VyrnCutterSettings& settings, const char* scan, Steps apart, const char* end);
