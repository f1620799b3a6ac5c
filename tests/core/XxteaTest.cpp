#include "core/crypto/Xxtea.h"

#include <gtest/gtest.h>

TEST(Xxtea, MeetsThePublishedVectorAndUndoesItself) {
  std::vector<std::uint32_t> block{0, 0};
  EXPECT_TRUE(ZR_Xxtea(block, XxteaWay::Encipher, {}));
  EXPECT_EQ(block, (std::vector<std::uint32_t>{0x053704AB, 0x575D8C80}));
  for (const std::size_t count : {0, 1, 3, 53}) {
    block.resize(count, 7);
    const std::vector plain = block;
    EXPECT_EQ(ZR_Xxtea(block, XxteaWay::Encipher, {1, 2, 3, 4}), count > 0);
    EXPECT_EQ(block == plain, count < 2);
    ZR_Xxtea(block, XxteaWay::Decipher, {1, 2, 3, 4});
    EXPECT_EQ(block, plain);
  }
}
