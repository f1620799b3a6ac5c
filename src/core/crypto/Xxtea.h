// The block cipher XXTEA, which some cutters want their messages in. It keeps no secrets of the user's.
#pragma once

#include <array>
#include <cstdint>
#include <span>

enum class XxteaWay { Encipher, Decipher };

// In place; a single word stays as it is. False: the block is empty.
bool ZR_Xxtea(std::span<std::uint32_t> block, XxteaWay way, std::array<std::uint32_t, 4> key);
