#include "core/crypto/Xxtea.h"

// As the cipher's authors have published it, with their y, z, sum and number of rounds.
bool ZR_Xxtea(std::span<std::uint32_t> block, XxteaWay way, std::array<std::uint32_t, 4> key) {
  constexpr std::uint32_t kDelta = 0x9E3779B9;
  const std::size_t count = block.size();
  if (count < 2) return count == 1;
  const auto mix = [&](std::size_t at, std::uint32_t round) {
    const std::uint32_t y = block[(at + 1) % count], z = block[(at + count - 1) % count], sum = round * kDelta;
    return ((z >> 5 ^ y << 2) + (y >> 3 ^ z << 4)) ^ ((sum ^ y) + (key[(at ^ sum >> 2) & 3] ^ z));
  };
  const auto rounds = std::uint32_t(6 + 52 / count);
  for (std::uint32_t round = 1; round <= rounds; ++round) {
    for (std::size_t at = 0, back = count - 1; at < count; ++at, --back) {
      if (way == XxteaWay::Encipher) {
        block[at] += mix(at, round);
      } else {
        block[back] -= mix(back, rounds + 1 - round);
      }
    }
  }
  return true;
}
