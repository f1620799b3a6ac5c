// The numbers in a JPEG file, for documents that say themselves which colours those are.
#pragma once

#include <optional>
#include <span>

#include "core/Bytes.h"

struct JpegSamples {
  long width = 0, height = 0;
  std::size_t components = 0;  // 1: greys, 3: red, green and blue, 4: inks, as they stand in the file
  Bytes samples{};             // a byte each, by rows
};
std::optional<JpegSamples> ZR_ReadJpegSamples(std::span<const std::uint8_t> file);

// 1 for greys, 3 for colours; 0: it is none, or of a kind that readers of documents need not know.
std::size_t ZR_CountPlainJpegComponents(std::span<const std::uint8_t> file);

// How many bytes of the data belong to the JPEG file that they begin with.
std::size_t ZR_FindJpegEnd(std::span<const std::uint8_t> data);
