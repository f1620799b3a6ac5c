// The packing of HUS and VIP files: matches in a window of 1024 bytes, and Huffman codes that each block brings.
#pragma once

#include <optional>

#include "core/Bytes.h"

// Exactly that many bytes. None: the data are damaged, or end before.
std::optional<Bytes> ZR_LzhDecode(std::string_view packed, std::size_t size);
