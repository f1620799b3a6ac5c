// The stitch files of embroidery machines, a function each. None: the file is of another kind, or has no stitches.
#include "core/io/BitReaderLittleEndian.h"
#include "core/text/Numbers.h"
#include "formats/craft/ShapeBuilder.h"
#include "formats/craft/embroidery/Lzh.h"
#include "formats/craft/embroidery/Palettes.h"
#include "formats/craft/embroidery/Stitches.h"

namespace {

using Reader = CZR_BitReaderLittleEndian;
using Decoded = std::optional<Stitches>;

// Most formats are pairs of signed bytes. After this first one, the second says what follows.
constexpr int kEscape = -128, kEndCode = 0x10;
CZR_Point<int> ReadPair(Reader& in) { return {std::int8_t(in.ReadUInt8()), std::int8_t(in.ReadUInt8())}; }
bool IsJumpCode(int code) { return code == 2 || code == 4 || code == 6; }
bool IsEnd(CZR_Point<int> pair) { return pair.x == kEscape && pair.y == kEndCode; }

// One of a step's two distances, which is signed. It has seven bits; or twelve in two bytes, after flags that may say
// that the needle only moves.
int ReadPecValue(Reader& in, bool& isStitch) {
  constexpr int kIsLong = 0x80, kJumpOrTrim = 0x30;
  const int first = in.ReadUInt8();
  if (!(first & kIsLong)) return first < 0x40 ? first : first - 0x80;
  if (first & kJumpOrTrim) isStitch = false;
  const int value = (first & 0x0F) << 8 | in.ReadUInt8();
  return value < 0x800 ? value : value - 0x1000;
}

// The stitches of a PES file are a whole PEC file inside it. What else it has is for editing.
Decoded DecodePes(std::string_view file) {
  constexpr long kColorsAt = 48, kStepsAt = 532;
  Reader in(file);
  if (!(file.starts_with("#PES") || file.starts_with("#PEC")) || !in.Seek(8)) return {};
  const long start = file.starts_with("#PES") ? in.ReadUInt32() : 8;
  if (!in.Seek(start) || in.ReadChars(3) != "LA:" || !in.Seek(start + kColorsAt)) return {};
  Stitches out;
  // The file counts the changes of the thread: there is one colour more.
  for (int changes = in.ReadUInt8(); changes >= 0; --changes) out.colors.push_back(ZR_BrotherThread(in.ReadUInt8()));
  if (!in.Seek(start + kStepsAt)) return {};
  while (in.GetRemaining() >= 2) {
    const std::string_view next = file.substr(file.size() - in.GetRemaining(), 2);
    out.isWhole = next == std::string_view("\xFF\0", 2);
    if (out.isWhole) break;
    if (next == "\xFE\xB0") {  // the thread changes; a byte follows that is not needed
      in.ReadBytes(3);
      out.isBlockOver = true;
      continue;
    }
    bool isStitch = true;
    const int dx = ReadPecValue(in, isStitch), dy = ReadPecValue(in, isStitch);
    if (!in.Failed()) out.Add(dx, dy, isStitch);
  }
  return out;
}

// The colours in a header of fields like "TC:ff", each up to a carriage return.
std::vector<CZR_Color> ReadDstColors(std::string_view header) {
  std::vector<CZR_Color> colors;
  for (std::size_t colon = 0, end = 2; (colon = header.find(':', end)) != header.npos;) {
    end = header.find('\r', colon);
    if (end == header.npos) break;
    if (ZR_IsEqualNoCase(header.substr(colon - 2, 2), "TC"))
      colors.emplace_back(unsigned(ZR_HexToULong(header.substr(colon + 1, end - colon - 1))));
  }
  return colors;
}

// A step has three bytes. Its distances are sums of 1, 3, 9, 27 and 81, each of which one bit adds and another one
// takes away.
Decoded DecodeDst(std::string_view file) {
  constexpr std::size_t kHeaderBytes = 512;
  constexpr int kEnd = 0xF3, kChangesColor = 0x40, kJumps = 0x80;
  if (file.size() < kHeaderBytes) return {};
  Stitches out{.colors = ReadDstColors(file.substr(0, kHeaderBytes))};
  out.steps.reserve(file.size() / 3);
  for (std::size_t at = kHeaderBytes; at + 3 <= file.size(); at += 3) {
    const std::uint8_t a = file[at], b = file[at + 1], c = file[at + 2];
    out.isWhole = c == kEnd;
    if (out.isWhole) break;
    // 1, 0 or -1, by the two bits with these numbers.
    const auto digit = [](int byte, int plus, int minus) { return (byte >> plus & 1) - (byte >> minus & 1); };
    if (c & kChangesColor) out.isBlockOver = true;
    out.Add(digit(a, 0, 1) + 3 * digit(b, 0, 1) + 9 * digit(a, 2, 3) + 27 * digit(b, 2, 3) + 81 * digit(c, 2, 3),
            digit(a, 7, 6) + 3 * digit(b, 7, 6) + 9 * digit(a, 5, 4) + 27 * digit(b, 5, 4) + 81 * digit(c, 5, 4),
            !(c & (kChangesColor | kJumps)));
  }
  return out;
}

Decoded DecodeJef(std::string_view file) {
  constexpr long kColorCountAt = 24, kColorsAt = 116;
  Reader in(file);
  const long start = in.ReadUInt32();
  in.Seek(kColorCountAt);
  const std::size_t colors = in.ReadUInt32();
  if (!in.Seek(kColorsAt) || colors > in.GetRemaining() / 4) return {};
  Stitches out;
  constexpr std::size_t kThreads = 79;  // in Janome's table; higher numbers begin again at the first
  while (out.colors.size() < colors) out.colors.push_back(ZR_JanomeThread(in.ReadUInt32() % kThreads));
  if (!in.Seek(start)) return {};
  while (true) {
    CZR_Point<int> step = ReadPair(in);
    out.isWhole = IsEnd(step);
    if (out.isWhole) return out;
    const bool changesColor = step.x == kEscape && step.y % 2 != 0;
    const bool moves = changesColor || (step.x == kEscape && IsJumpCode(step.y));
    if (moves) step = ReadPair(in);
    if (in.GetRemaining() == 0) return out;
    if (changesColor) out.isBlockOver = true;
    out.Add(step.x, step.y, !moves);
  }
}

// The step after a jump is a move as well. Steps of 127 have never counted as distances: the needle stays where it is,
// and the next step is a move.
Decoded DecodeSew(std::string_view file) {
  constexpr long kStepsAt = 7544;
  Reader in(file);
  Stitches out;
  for (int left = in.ReadUInt16(); left > 0; --left) out.colors.push_back(ZR_JanomeThread(in.ReadUInt16()));
  if (in.Failed() || !in.Seek(kStepsAt)) return {};
  for (bool hasJumped = false;;) {
    CZR_Point<int> step = ReadPair(in);
    out.isWhole = IsEnd(step);
    if (out.isWhole) return out;
    const int code = step.x == kEscape ? step.y : 0;
    const bool changesColor = code == 1, jumps = code == 2 || code == 4, moves = changesColor || jumps;
    if (moves) step = ReadPair(in);
    if (in.Failed()) return out;
    if (changesColor) out.isBlockOver = true;
    const bool isPassedOver = std::abs(step.x) == 127 || std::abs(step.y) == 127;
    if (!isPassedOver) out.Add(step.x, step.y, !moves && !hasJumped);
    hasJumped = jumps || isPassedOver;
  }
}

// EXP files have no colours and no end mark, and each jump begins a block.
Decoded DecodeExp(std::string_view file) {
  Reader in(file);
  Stitches out;
  while (in.GetRemaining() > 0) {
    CZR_Point<int> step = ReadPair(in);
    const bool trims = step.x == kEscape && step.y == kEscape;
    const bool moves = trims || (step.x == kEscape && (step.y % 2 != 0 || IsJumpCode(step.y)));
    if (moves) step = ReadPair(in) * (trims ? 0 : 1);
    if (in.Failed()) return out;
    if (moves) out.isBlockOver = true;
    out.Add(step.x, step.y, !moves);
  }
  out.isWhole = true;
  return out;
}

// Three packed sections: commands, x and y. The colours of VIP files are scrambled with a key that is not known here.
template <bool kHasColors>
Decoded DecodeHus(std::string_view file) {
  constexpr long kOffsetsAt = 20, kColorsAt = 42;
  constexpr int kJump = 0x81, kColorChange = 0x84, kEnd = 0x90;
  Reader in(file);
  in.ReadUInt32();  // the same in every file
  const std::size_t count = in.ReadUInt32(), colors = in.ReadUInt32();
  in.Seek(kOffsetsAt);
  const std::size_t offsets[] = {in.ReadUInt32(), in.ReadUInt32(), in.ReadUInt32(), file.size()};
  if (!in.Seek(kColorsAt) || colors > in.GetRemaining() / 2 || count > ShapeBuilder::kMostPoints) return {};
  if (!std::ranges::is_sorted(offsets)) return {};
  Stitches out{.isWhole = true};
  while (kHasColors && out.colors.size() < colors) out.colors.push_back(ZR_HusqvarnaThread(in.ReadUInt16()));
  const auto expand = [&](int i) { return ZR_LzhDecode(file.substr(offsets[i], offsets[i + 1] - offsets[i]), count); };
  const std::optional<Bytes> commands = expand(0), xs = expand(1), ys = expand(2);
  if (!commands || !xs || !ys) return {};
  for (std::size_t i = 0; i < count; ++i) {
    const int command = (*commands)[i];
    if (command == kColorChange) out.isBlockOver = true;
    out.Add(std::int8_t((*xs)[i]), std::int8_t((*ys)[i]),
            command != kJump && command != kColorChange && command != kEnd);
  }
  return out;
}

}  // namespace

std::span<const EmbroideryFormat> ZR_EmbroideryFormats() {
  static constexpr EmbroideryFormat kFormats[] = {{"pes", DecodePes, false},      {"pec", DecodePes, false},
                                                  {"dst", DecodeDst, true},       {"jef", DecodeJef, true},
                                                  {"sew", DecodeSew, true},       {"exp", DecodeExp, true},
                                                  {"hus", DecodeHus<true>, true}, {"vip", DecodeHus<false>, true}};
  return kFormats;
}
