// Binary data.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

using Bytes = std::vector<std::uint8_t>;

inline std::string_view ZR_AsText(const Bytes& bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}
inline Bytes ZR_AsBytes(std::string_view text) { return {text.begin(), text.end()}; }
