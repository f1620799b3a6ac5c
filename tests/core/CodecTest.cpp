#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/codec/Ascii85.h"
#include "core/codec/Base64.h"
#include "core/crypto/Digest.h"
#include "core/crypto/SealedData.h"

namespace {

std::string Decoded(std::string_view text) { return std::string(ZR_AsText(ZR_Base64Decode(text))); }

}  // namespace

TEST(Base64, ComesBackAtEveryLength) {
  std::string bytes;
  for (int i = 0; i < 300; ++i) {
    const CZR_String text = ZR_Base64Encode(bytes);
    EXPECT_EQ(text.size() % 4, 0u);
    ASSERT_EQ(Decoded(text), bytes);
    ASSERT_EQ(Decoded(text.substr(0, text.find('='))), bytes);
    bytes += char(i * 7);
  }
  EXPECT_EQ(ZR_Base64Encode("AB"), "QUI=");
}

TEST(Base64, TakesAnyText) {
  for (const char* text : {"QUJD", "QU JD", "QUJD\r\n", "\tQU\x80J\nD", "QUJDQ", "QUJD="})
    EXPECT_EQ(Decoded(text), "ABC");
  EXPECT_EQ(Decoded("QQ==QUJD"), "A");
  for (const char* text : {"", "Q", "=", "===", "\n"}) EXPECT_EQ(Decoded(text), "");
  EXPECT_EQ(Decoded("QU.DQUJD").size(), 6u);
}

TEST(Ascii85, EncodesAndDecodesWithinItsRoom) {
  Bytes bytes;
  for (int i = 0; i < 40; ++i) {
    std::vector<char> text((bytes.size() + 3) / 4 * 5);
    const long length = ZR_Ascii85Encode(bytes, text);
    Bytes back(std::size_t(length + 4) / 5 * 4 + 16);
    const long count = ZR_Ascii85Decode({text.data(), std::size_t(length)}, back);
    back.resize(std::size_t(count));
    ASSERT_EQ(back, bytes);
    bytes.push_back(i < 9 ? 0 : std::uint8_t(255 - i / 4));
  }
  std::uint8_t room[8];
  EXPECT_EQ(ZR_Ascii85Decode("uuuuu", room), kAscii85TooLarge);
  EXPECT_EQ(ZR_Ascii85Decode("ab cd", room), kAscii85BadCharacter);
  EXPECT_EQ(ZR_Ascii85Decode("!z", room), kAscii85BadCharacter);
  EXPECT_EQ(ZR_Ascii85Decode("zzz", room), kAscii85NoRoom);
  EXPECT_EQ(ZR_Ascii85Decode("!", room), 0);
  EXPECT_EQ(ZR_Ascii85Decode("!!!!!!!!!!!", room), kAscii85NoRoom);
  EXPECT_EQ(ZR_Ascii85Decode(std::string(16'777'216, 'x'), room), kAscii85InputTooLong);
}

TEST(Digest, IsSha256) {
  EXPECT_EQ(ZR_Sha256Hex("abc"), "BA7816BF8F01CFEA414140DE5DAE2223B00361A396177A9CB410FF61F20015AD");
}

TEST(SealedData, KeysAreThoseOfThePublishedVectors) {
  const SealingKey once = ZR_DeriveKey("password", "salt", 1), often = ZR_DeriveKey("password", "salt", 4096);
  EXPECT_THAT(std::vector(once.begin(), once.begin() + 4), testing::ElementsAre(0x12, 0x0f, 0xb6, 0xcf));
  EXPECT_THAT(std::vector(often.begin(), often.begin() + 4), testing::ElementsAre(0xc5, 0xe4, 0x78, 0xd5));
}

TEST(SealedData, OpensWholeOrNotAtAll) {
  const SealingKey key = ZR_DeriveKey("password", "salt", 10);
  for (const std::string_view data :
       {std::string_view(), std::string_view("hello"), std::string_view("\0sixteen-or-more", 17)}) {
    const Bytes sealed = ZR_EncryptData(key, data);
    ASSERT_EQ(sealed.size(), data.size() + 48);
    ASSERT_EQ(ZR_DecryptData(ZR_AsText(sealed), key), ZR_AsBytes(data));
    EXPECT_NE(ZR_EncryptData(key, data), sealed);
    for (std::size_t i = 0; i < sealed.size(); ++i) {
      Bytes damaged = sealed;
      damaged[i] ^= 0x10;
      ASSERT_FALSE(ZR_DecryptData(ZR_AsText(damaged), key)) << i;
      ASSERT_FALSE(ZR_DecryptData(ZR_AsText(sealed).substr(0, i), key)) << i;
    }
  }
}

TEST(SealedData, TextsNeedTheirPassword) {
  const Bytes sealed = ZR_EncryptString("secret", "password", "salt", 10);
  EXPECT_EQ(ZR_DecryptString(ZR_AsText(sealed), "password", "salt", 10), CZR_String("secret"));
  EXPECT_FALSE(ZR_DecryptString(ZR_AsText(sealed), "Password", "salt", 10));
}
