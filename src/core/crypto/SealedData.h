// Data sealed with AES-256 under a key made from a password: it opens whole and unchanged, or not at all.
#pragma once

#include <array>
#include <optional>
#include <string_view>

#include "core/Bytes.h"
#include "core/text/String.h"

struct SealingKey : std::array<std::uint8_t, 32> {
  ~SealingKey();  // leaves nothing in memory
};

// Password and salt end at a zero byte, also when they are digests: files rely on it.
SealingKey ZR_DeriveKey(std::string_view password, std::string_view salt, unsigned iterations);

Bytes ZR_EncryptData(const SealingKey& key, std::string_view data);  // 48 bytes longer
std::optional<Bytes> ZR_DecryptData(std::string_view sealed,
                                    const SealingKey& key);  // nothing: damaged, or another key

Bytes ZR_EncryptString(std::string_view text, std::string_view password, std::string_view salt, unsigned iterations);
std::optional<CZR_String> ZR_DecryptString(std::string_view sealed, std::string_view password, std::string_view salt,
                                           unsigned iterations);
