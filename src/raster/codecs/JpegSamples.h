// The raw numbers in a JPEG file, for documents such as PDF that say themselves which colours they mean.
#pragma once

#include <optional>
#include <span>

#include "core/Bytes.h"

struct JpegSamples {
  long width = 0, height = 0;
  std::size_t components = 0;  // 1: greys; 3: red, green and blue; 4: inks, as in the file
  Bytes samples{};             // a byte each, row by row
};
std::optional<JpegSamples> ZR_ReadJpegSamples(std::span<const std::uint8_t> file);

// Gives 1 for greys and 3 for colours. 0: it is no JPEG, or one of a kind that not every reader of PDF can show.
std::size_t ZR_CountPlainJpegComponents(std::span<const std::uint8_t> file);

// Gives the length of the JPEG file with which the data begins.
std::size_t ZR_FindJpegEnd(std::span<const std::uint8_t> data);
