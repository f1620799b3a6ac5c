#include "core/crypto/SealedData.h"

#include <cryptopp/aes.h>
#include <cryptopp/misc.h>
#include <cryptopp/modes.h>
#include <cryptopp/osrng.h>
#include <cryptopp/pwdbased.h>
#include <cryptopp/sha.h>

#include <algorithm>

namespace {

// Sealed: the counter's start, the encrypted data, the tag over both.
constexpr std::size_t kStart = 16, kTag = 32;

const std::uint8_t* Data(std::string_view bytes) { return reinterpret_cast<const std::uint8_t*>(bytes.data()); }

SealingKey Derive(std::string_view password, std::string_view salt, unsigned iterations) {
  SealingKey key{};
  CryptoPP::PKCS5_PBKDF2_HMAC<CryptoPP::SHA256>().DeriveKey(key.data(), key.size(), 0, Data(password), password.size(),
                                                            Data(salt), salt.size(), std::max(iterations, 1u));
  return key;
}

SealingKey Tag(std::string_view startAndData, const SealingKey& key) {
  return Derive(startAndData, {reinterpret_cast<const char*>(key.data()), key.size()}, 1000);
}

// Encrypts and decrypts: both are the same operation.
void Crypt(const SealingKey& key, const std::uint8_t* start, std::string_view from, std::uint8_t* to) {
  CryptoPP::CTR_Mode<CryptoPP::AES>::Encryption(key.data(), key.size(), start).ProcessData(to, Data(from), from.size());
}

std::string_view UpToZero(std::string_view text) { return text.substr(0, text.find('\0')); }

}  // namespace

SealingKey::~SealingKey() { CryptoPP::SecureWipeArray(data(), size()); }

SealingKey ZR_DeriveKey(std::string_view password, std::string_view salt, unsigned iterations) {
  return Derive(UpToZero(password), UpToZero(salt), iterations);
}

Bytes ZR_EncryptData(const SealingKey& key, std::string_view data) {
  Bytes sealed(kStart + data.size() + kTag);
  CryptoPP::AutoSeededRandomPool().GenerateBlock(sealed.data(), kStart);
  Crypt(key, sealed.data(), data, sealed.data() + kStart);
  std::ranges::copy(Tag(ZR_AsText(sealed).substr(0, sealed.size() - kTag), key), sealed.end() - kTag);
  return sealed;
}

std::optional<Bytes> ZR_DecryptData(std::string_view sealed, const SealingKey& key) {
  if (sealed.size() < kStart + kTag) return std::nullopt;
  const std::string_view startAndData = sealed.substr(0, sealed.size() - kTag);
  const SealingKey tag = Tag(startAndData, key);
  if (!CryptoPP::VerifyBufsEqual(tag.data(), Data(sealed) + startAndData.size(), kTag)) return std::nullopt;
  Bytes data(startAndData.size() - kStart);
  Crypt(key, Data(sealed), startAndData.substr(kStart), data.data());
  return data;
}

Bytes ZR_EncryptString(std::string_view text, std::string_view password, std::string_view salt, unsigned iterations) {
  return ZR_EncryptData(ZR_DeriveKey(password, salt, iterations), text);
}

std::optional<CZR_String> ZR_DecryptString(std::string_view sealed, std::string_view password, std::string_view salt,
                                           unsigned iterations) {
  const std::optional<Bytes> text = ZR_DecryptData(sealed, ZR_DeriveKey(password, salt, iterations));
  if (!text) return std::nullopt;
  return CZR_String(UpToZero(ZR_AsText(*text)));
}
