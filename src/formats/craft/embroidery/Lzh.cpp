#include "formats/craft/embroidery/Lzh.h"

#include <array>

#include "core/io/BitReaderLittleEndian.h"

namespace {

using Reader = CZR_BitReaderLittleEndian;

constexpr int kLongestCode = 16;
constexpr int kMainSymbols = 511, kLengthSymbols = 19, kPositionSymbols = 15;
constexpr int kEndSymbol = 510, kFirstMatch = 256, kShortestMatch = 3;
constexpr std::size_t kWindow = 1024;

// A canonical Huffman code: shorter codes come first, and equally long ones in the order of their symbols. So it
// follows from the lengths alone, which are all that the data have of it.
class Huffman {
 public:
  static std::optional<Huffman> OfOne(long symbol, int symbols) {  // a code of one symbol, which takes no bits
    Huffman code;
    code.m_counts[0] = 1;
    code.m_symbols = {int(symbol)};
    return symbol < symbols ? std::optional(code) : std::nullopt;
  }

  // Gives none unless each row of bits begins with exactly one code.
  static std::optional<Huffman> OfLengths(const std::vector<int>& lengths, int symbols) {
    Huffman code;
    long space = 0;
    for (int length = 1; length <= kLongestCode; ++length) {
      for (int symbol = 0; symbol < std::min(symbols, int(lengths.size())); ++symbol) {
        if (lengths[symbol] != length) continue;
        code.m_symbols.push_back(symbol);
        ++code.m_counts[length];
        space += 1 << (kLongestCode - length);
      }
    }
    return space == 1 << kLongestCode ? std::optional(code) : std::nullopt;
  }

  int Read(Reader& in) const {
    long rank = 0, shorter = 0;  // among the codes of this length; how many came before them
    for (int length = 0; rank >= m_counts[length]; ++length) {
      shorter += m_counts[length];
      rank = (rank - m_counts[length]) * 2 + in.ReadBits(1);
    }
    return m_symbols[shorter + rank];
  }

 private:
  std::array<int, kLongestCode + 1> m_counts{};
  std::vector<int> m_symbols;
};

// Reads the code for positions, or the one by which the lengths of the main code are packed. That one leaves up to
// three symbols out after the third.
std::optional<Huffman> ReadShortLengths(Reader& in, int symbols, bool skipsAfterThird) {
  const long count = in.ReadBits(5);
  if (count == 0) return Huffman::OfOne(in.ReadBits(5), symbols);
  std::vector<int> lengths;
  while (std::ssize(lengths) < count) {
    int length = int(in.ReadBits(3));
    while (length >= 7 && length <= kLongestCode && in.ReadBits(1)) ++length;
    lengths.push_back(length);
    if (skipsAfterThird && lengths.size() == 3) lengths.resize(3 + in.ReadBits(2));
  }
  return Huffman::OfLengths(lengths, symbols);
}

// The lengths of the main code are packed with a code of their own. Its symbols 0 to 2 stand for runs of symbols that
// are not used, the others for a length each.
std::optional<Huffman> ReadMainLengths(Reader& in) {
  const std::optional<Huffman> lengthCode = ReadShortLengths(in, kLengthSymbols, true);
  if (!lengthCode) return {};
  const long count = in.ReadBits(9);
  if (count == 0) return Huffman::OfOne(in.ReadBits(9), kMainSymbols);
  std::vector<int> lengths;
  while (std::ssize(lengths) < count) {
    const int symbol = lengthCode->Read(in);
    if (symbol > 2) {
      lengths.push_back(symbol - 2);
    } else {
      lengths.resize(lengths.size() + (symbol == 0 ? 1 : symbol == 1 ? in.ReadBits(4) + 3 : in.ReadBits(9) + 20));
    }
  }
  return Huffman::OfLengths(lengths, kMainSymbols);
}

// A block has its own codes, and then symbols: bytes, and matches, which repeat what came before. `size`: where the
// output ends. False: the data are damaged.
bool ReadBlock(Reader& in, std::size_t size, Bytes& out) {
  const long count = in.ReadBits(16);
  const std::optional<Huffman> main = ReadMainLengths(in), positions = ReadShortLengths(in, kPositionSymbols, false);
  if (!main || !positions) return false;
  for (long left = count == 0 ? 1 << 16 : count; left > 0 && out.size() < size; --left) {
    const int symbol = main->Read(in);
    if (symbol == kEndSymbol) return false;
    if (symbol < kFirstMatch) {
      out.push_back(std::uint8_t(symbol));
      continue;
    }
    const int bits = positions->Read(in);  // how many the distance has, the highest of which is not written
    const std::size_t back = (bits < 2 ? bits : (1 << (bits - 1)) + in.ReadBits(bits - 1)) % kWindow + 1;
    for (int length = symbol - kFirstMatch + kShortestMatch; length > 0 && out.size() < size; --length)
      out.push_back(back <= out.size() ? out[out.size() - back] : 0);
  }
  return !in.Failed();
}

}  // namespace

std::optional<Bytes> ZR_LzhDecode(std::string_view packed, std::size_t size) {
  Reader in(packed);
  Bytes out;
  while (out.size() < size) {
    if (!ReadBlock(in, size, out)) return {};
  }
  return out;
}
