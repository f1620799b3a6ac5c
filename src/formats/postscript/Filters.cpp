/*
 * Unpacks the encodings in which PostScript and PDF store data, packs bytes with zlib, and picks
 * single samples out of rows. The text and run-length decoders give none for input they reject,
 * while the LZW and Inflate ones return an Unpacked that tells how far they came. These two also
 * report each portion of output to a callback, which can stop them, and take a limit against data
 * that grow without end.
 */
#include "formats/postscript/Filters.h"

#include <zlib.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cctype>
#include <memory>
#include <vector>

#include "core/codec/Ascii85.h"

std::optional<std::string> ZR_DecodeAscii85Text(std::string_view text) {
  constexpr std::size_t kGroups = 1024;  // decoded at a time
  text = text.substr(0, text.find("~>"));
  std::string bytes, digits;
  bytes.reserve(text.size() / 5 * 4 + 4);
  const auto flush = [&] {
    std::array<std::uint8_t, 4 * kGroups> piece;
    const long count = ZR_Ascii85Decode(digits, piece);
    if (count > 0) bytes.append(reinterpret_cast<const char*>(piece.data()), std::size_t(count));
    digits.clear();
    return count >= 0;
  };
  for (const char c : text) {
    // "z" stands for a whole group, so it may not come inside one.
    if (c == 'z' && digits.size() % 5 != 0) return std::nullopt;
    if (c == 'z') digits += "!!!!!";  // four bytes of 0
    // Other characters, such as line breaks, are passed over.
    if (c >= '!' && c <= 'u') digits += c;
    // The size cannot jump past this mark: "z" adds five digits, but only where the count is a
    // multiple of five.
    if (digits.size() == 5 * kGroups && !flush()) return std::nullopt;
  }
  return flush() ? std::optional(std::move(bytes)) : std::nullopt;
}

std::optional<std::string> ZR_DecodeHexText(std::string_view digits) {
  std::string bytes;
  bytes.reserve(digits.size() / 2 + 1);
  bool isHigh = true;
  for (const unsigned char c : digits) {
    if (c == ' ' || (c >= '\t' && c <= '\r')) continue;
    if (!std::isxdigit(c)) return std::nullopt;
    const int digit = c <= '9' ? c - '0' : (c | 0x20) - 'a' + 10;
    // The high digit opens a new byte whose low half is 0, so an odd last digit still counts: "4"
    // gives 0x40.
    if (isHigh) bytes += '\0';
    bytes.back() = char(bytes.back() | digit << (isHigh ? 4 : 0));
    isHigh = !isHigh;
  }
  return bytes;
}

std::optional<std::string> ZR_DecodeRunLength(std::string_view data, std::size_t most) {
  constexpr std::size_t kEnd = 128;
  std::string bytes;
  while (data.size() > 1 && std::uint8_t(data[0]) != kEnd) {
    const std::size_t code = std::uint8_t(data[0]);
    // A code below 128 is followed by code + 1 bytes to copy; one above it, by a single byte to
    // repeat 257 - code times. So 2 copies three bytes, and 254 repeats one three times.
    const std::string_view run = data.substr(1, code < kEnd ? code + 1 : 1);
    if (code < kEnd)
      bytes.append(run);
    else
      bytes.append(257 - code, run[0]);
    if (bytes.size() > most) return std::nullopt;
    // The run may have been cut short by the end of the data, so its real size is what counts.
    data.remove_prefix(1 + run.size());
  }
  return bytes;
}

std::size_t ZR_FindRunLengthEnd(std::string_view data) {
  constexpr std::size_t kEnd = 128;
  std::size_t at = 0;
  while (at < data.size() && std::uint8_t(data[at]) != kEnd) {
    const std::size_t code = std::uint8_t(data[at]);
    at += code < kEnd ? code + 2 : 2;
  }
  // The end mark is included, if there is one. A last run that is cut off would lead past the
  // data, hence the limit.
  return std::min(at + 1, data.size());
}

// Codes have 9 to 12 bits: more with each run that joins the table. As that is more than a byte, each byte completes at
// most one code.
Unpacked ZR_DecodeLzw(std::string_view packed, bool changesEarly, std::size_t most, const SpendOnBytes& spend) {
  constexpr unsigned kClear = 256, kEnd = 257, kFirst = 258, kCodes = 4096;
  struct Run {  // in what has been written
    std::size_t start, length;
  };
  // The table's size sets the width of the next code: with changesEarly, 254 runs give 257 + 254 +
  // 1 = 512, which needs 10 bits; without it, that takes 255 runs.
  std::vector<Run> table;
  Unpacked data;
  std::string& bytes = data.bytes;
  std::uint32_t waiting = 0;
  unsigned waitingBits = 0;
  for (const std::uint8_t byte : packed) {
    ++data.taken;
    waiting = waiting << 8 | byte;
    // The table has each run a code earlier than the format counts it, as its last byte only comes with that code.
    const auto bits = std::min(12u, unsigned(std::bit_width(kFirst - 1 + table.size() + changesEarly)));
    waitingBits += 8;
    if (waitingBits < bits) continue;
    waitingBits -= bits;
    const unsigned code = waiting >> waitingBits & ((1u << bits) - 1);
    if (code == kEnd) break;
    if (code == kClear) {
      table.clear();
      continue;
    }
    // No run has this code yet, so the data are damaged: what was read so far is returned, but not
    // as whole.
    if (code >= kFirst + table.size()) return data;
    const Run run = code < kClear ? Run{0, 1} : table[code - kFirst];
    if (bytes.size() > most) return {.isTooLarge = true};
    if (!spend(run.length)) return {};
    // A new run: this one, and the first byte of the next.
    if (kFirst + table.size() < kCodes) table.push_back({bytes.size(), run.length + 1});
    // Copied byte by byte, as a run may reach into what is being written. After "a", code 258 is
    // the run of two bytes from 0: its second byte is the one that this loop has just added.
    for (std::size_t i = 0; i < run.length; ++i) bytes += code < kClear ? char(code) : bytes[run.start + i];
  }
  data.isWhole = true;
  return data;
}

namespace {

constexpr std::size_t kPiece = 1 << 16, kUsualRatio = 16;

// Unpacks without header and checksum, which writers get wrong. Data that are longer than expected are measured before
// they are kept.
Unpacked InflateExpecting(std::size_t expected, std::string_view packed, std::size_t most, const SpendOnBytes& spend) {
  constexpr std::size_t kHeader = 2, kChecksum = 4;
  z_stream stream{};
  // A negative window size tells zlib to expect bare data, without header or checksum.
  if (packed.size() < kHeader || inflateInit2(&stream, -MAX_WBITS) != Z_OK) return {.isWhole = packed.empty()};
  const std::unique_ptr<z_stream, decltype(&inflateEnd)> end(&stream, inflateEnd);
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data() + kHeader));
  stream.avail_in = uInt(packed.size() - kHeader);
  std::string bytes;
  int status = Z_OK;
  while (status == Z_OK) {
    char piece[kPiece];
    stream.next_out = reinterpret_cast<Bytef*>(piece);
    stream.avail_out = kPiece;
    status = inflate(&stream, Z_NO_FLUSH);
    // Beyond the expected size nothing more is kept, but unpacking goes on to learn the full size.
    if (stream.total_out <= expected) bytes.append(piece, kPiece - stream.avail_out);
    if (stream.total_out > most) return {.isTooLarge = true};
    if (!spend(kPiece - stream.avail_out)) return {};
  }
  // The second pass knows the exact size and keeps everything. The callback is asked again for all
  // of it.
  if (stream.total_out > expected) return InflateExpecting(stream.total_out, packed, most, spend);
  // If the input ends early, inflate reports an error instead of Z_STREAM_END: the bytes are still
  // given, but not as whole. The checksum may be missing, so the count is held to the input's
  // size.
  return {.bytes = std::move(bytes),
          .isWhole = status == Z_STREAM_END,
          .taken = std::min(packed.size(), kHeader + stream.total_in + kChecksum)};
}

}  // namespace

Unpacked ZR_Inflate(std::string_view packed, std::size_t most, const SpendOnBytes& spend) {
  return InflateExpecting(kUsualRatio * packed.size() + kPiece, packed, most, spend);
}

std::string ZR_Deflate(std::string_view bytes) {
  constexpr int kEffort = 3;  // zlib's usual 6 takes twice as long, for a tenth less
  uLongf size = compressBound(bytes.size());
  std::string packed(size, '\0');
  const auto* const from = reinterpret_cast<const Bytef*>(bytes.data());
  if (compress2(reinterpret_cast<Bytef*>(packed.data()), &size, from, bytes.size(), kEffort) != Z_OK) {
    throw std::bad_alloc();
  }
  // compress2 has replaced the upper bound in size by the real length.
  packed.resize(size);
  return packed;
}

std::uint32_t ZR_GetSample(std::string_view row, std::size_t index, unsigned bits) {
  if (bits == 8) return std::uint8_t(row[index]);
  // Samples are packed from the highest bit down and may cross bytes. With 12 bits, sample 1
  // covers bits 12 to 23: of the bytes AB CD EF, the last two are joined and masked to DEF. The
  // row must be long enough, as nothing is checked here.
  const std::size_t first = index * bits, last = first + bits - 1;
  std::uint64_t value = 0;
  for (std::size_t at = first / 8; at <= last / 8; ++at) value = value << 8 | std::uint8_t(row[at]);
  return std::uint32_t(value >> (7 - last % 8) & ((std::uint64_t(1) << bits) - 1));
}
