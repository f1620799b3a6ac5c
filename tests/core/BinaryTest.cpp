#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/io/BitReaderLittleEndian.h"
#include "core/io/BitStreamLittleEndian.h"

TEST(Binary, WhatIsWrittenIsRead) {
  CZR_BitStreamLittleEndian stream;
  stream.WriteUInt32(0x01020304);
  stream.WriteBits(0b101, 3);
  stream.WriteUInt16(0xFFFE);
  stream.WriteDouble(1);
  stream.WriteFloat(-2.5f);
  stream.WriteString8(std::string(300, 'x'));
  stream.WriteString16("a\xC3(");
  stream.WriteUInt32(std::uint32_t(-7));
  const Bytes bytes = stream.GetByteVector();
  EXPECT_THAT(std::vector(bytes.begin(), bytes.begin() + 5), testing::ElementsAre(4, 3, 2, 1, 0xA0));

  CZR_BitReaderLittleEndian reader(bytes);
  EXPECT_EQ(reader.ReadInt32(), 0x01020304);
  EXPECT_EQ(reader.ReadBits(4, true), -6);
  EXPECT_EQ(reader.PeekUInt8(), 0xFE);
  EXPECT_EQ(reader.ReadUInt16(), 0xFFFE);
  EXPECT_EQ(reader.ReadDouble(), 1);
  EXPECT_EQ(reader.ReadFloat(), -2.5f);
  EXPECT_EQ(reader.ReadString8(), std::string(255, 'x'));
  EXPECT_EQ(reader.ReadString16(), "a\xEF\xBF\xBD(");
  EXPECT_EQ(reader.ReadInt32(), -7);
  EXPECT_EQ(reader.GetRemaining(), 0u);
  EXPECT_FALSE(reader.Failed());
}

TEST(Binary, BitsCrossBytes) {
  CZR_BitStreamLittleEndian stream, other;
  stream.WriteBits(0xABC, 12);
  other.WriteBits(0x12345678, 32);
  other.WriteBits(1, 1);
  stream.WriteBitsOf(other);
  EXPECT_EQ(stream.GetBitLength(), 45u);
  EXPECT_EQ(stream.GetSize(), 6u);

  CZR_BitReaderLittleEndian reader(stream.GetByteVector());
  EXPECT_EQ(reader.ReadBits(12), 0xABC);
  EXPECT_EQ(reader.ReadBits(32), 0x12345678);
  EXPECT_EQ(reader.ReadBits(1), 1);
  EXPECT_TRUE(reader.SkipBits(-33));
  EXPECT_EQ(reader.ReadBits(8), 0x12);
  EXPECT_EQ(reader.GetRemaining(), 4u);  // the started byte counts
  EXPECT_EQ(reader.ReadUInt8(), 0x45);
}

TEST(Binary, FillerIsTheSizeModTheBlock) {
  CZR_BitStreamLittleEndian stream;
  stream.WriteBytes(std::string(300, 'x'));
  stream.AppendRandomFiller(256);
  EXPECT_EQ(stream.GetSize(), 344u);
}

TEST(Binary, NothingOutsideTheDataIsRead) {
  CZR_BitReaderLittleEndian reader(Bytes{10, 0, 0, 0, 'a', 0, 'c', 'd'});
  EXPECT_EQ(reader.ReadString32(4), "a");
  EXPECT_EQ(reader.GetRemaining(), 0u);
  EXPECT_FALSE(reader.Failed());
  EXPECT_FALSE(reader.Skip(-9));
  EXPECT_FALSE(reader.Skip(1));
  EXPECT_FALSE(reader.SkipBits(-65));
  EXPECT_FALSE(reader.Seek(-1));
  EXPECT_FALSE(reader.Seek(9));
  EXPECT_TRUE(reader.Seek(5));
  EXPECT_EQ(reader.ReadInt32(), 0);
  EXPECT_EQ(reader.GetRemaining(), 3u);
  EXPECT_TRUE(reader.Failed());
  EXPECT_EQ(reader.ReadBytes(5), (Bytes{0, 'c', 'd'}));
  EXPECT_EQ(reader.ReadBits(32), 0);
  EXPECT_EQ(reader.ReadUInt8(), 0);
  EXPECT_EQ(reader.PeekUInt8(), 0);

  reader = CZR_BitReaderLittleEndian(Bytes{0xFF, 0xFF, 0xFF, 0xFF, 'a'});
  EXPECT_EQ(reader.ReadString32(~std::size_t(0)), "a");
  EXPECT_TRUE(reader.Failed());
  reader = CZR_BitReaderLittleEndian(Bytes{0xFF});
  EXPECT_EQ(reader.ReadBits(12), 0xFF0);
  EXPECT_TRUE(reader.Failed());
}
