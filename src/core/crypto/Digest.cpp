#include "core/crypto/Digest.h"

#include <cryptopp/sha.h>
#include <fmt/format.h>

std::array<std::uint8_t, 32> ZR_Sha256Digest(std::string_view bytes) {
  std::array<std::uint8_t, 32> digest{};
  CryptoPP::SHA256().CalculateDigest(digest.data(), reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size());
  return digest;
}

CZR_String ZR_Sha256Hex(std::string_view bytes) {
  CZR_String text;
  for (const std::uint8_t byte : ZR_Sha256Digest(bytes)) fmt::format_to(std::back_inserter(text), "{:02X}", byte);
  return text;
}
