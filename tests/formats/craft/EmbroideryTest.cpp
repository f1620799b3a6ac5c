/*
 * Encodes one design of stitches, jumps and a colour change in eight embroidery formats and checks
 * that the importers give back the same lines and the right colours. The encoders all walk
 * kDesign, so a change there must also be made in kFirst and kSecond, which hold the expected
 * lines. Further tests cover closed outlines, unusual codes and the decoder for the packed
 * sections of HUS and VIP.
 */
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectShaping.h"
#include "formats/craft/embroidery/Lzh.h"
#include "tests/formats/craft/Imports.h"
#include "tests/formats/craft/Samples.h"

namespace {

// The order matters: Hus uses these values as an index into its command bytes.
enum Kind { kStitch, kJump, kColor };
struct Step {
  Kind kind;
  // In tenths of a millimetre, 254 to the inch. Pairs stores a step in signed bytes and begins a
  // command with 0x80, so dx must not be -128 here.
  double dx, dy;  // y upward
};

// After the jump the needle stays for a stitch: SEW draws one fewer there than the others.
constexpr Step kDesign[] = {{kJump, 10, 10},   {kStitch, 0, 0},    {kStitch, 0, 0}, {kStitch, 100, 0}, {kStitch, 0, 50},
                            {kJump, -90, 2},   {kStitch, 0, 0},    {kStitch, 0, 0}, {kStitch, 0, 40},  {kColor, 0, 0},
                            {kStitch, 20, 20}, {kStitch, -30, -5}, {kStitch, 7, 0}};
// Positions after each step, with y turned downward: the jump leads to 10,-10, then 100 right
// gives 110,-10 and 50 up gives 110,-60. The jump by -90,2 starts the second line at 20,-62.
const Lines kFirst{{{10, -10}, {110, -10}, {110, -60}}, {{20, -62}, {20, -102}}};
const Lines kSecond{{{40, -122}, {10, -117}, {17, -117}}};

std::string Pec() {
  Out out;
  // The stitches begin at byte 532. The first of the three bytes is the number of colours less
  // one, followed by their places in the palette.
  out.Raw("LA:").Pad(45).U8({1, 5, 2}).Pad(481);
  for (const auto& [kind, dx, dy] : kDesign) {
    if (kind == kColor) out.U8({0xFE, 0xB0, 0xFF});
    for (const int value : {int(dx), int(-dy)}) {
      const bool isShort = kind == kStitch && std::abs(value) < 64;
      // Short stitches take seven bits in one byte; anything else takes twelve bits in two, with
      // the kind in the upper half of the first. A stitch of 100 is 80 64, and a jump of -90 is 9F
      // A6.
      if (!isShort) out.WriteUInt8((kind == kStitch ? 0x80 : kind == kJump ? 0x90 : 0xA0) | (value >> 8 & 0x0F));
      out.WriteUInt8(isShort ? value & 0x7F : value);
    }
  }
  return out.U8({0xFF, 0}).Get();
}

std::string Dst() {
  Out out;
  // The first TC stands inside the label and must not be read as a colour. The two real ones
  // differ in case, in spacing and in the 0x, and the header is filled to 512 bytes.
  out.Raw("LA:TC:9\rTC:0000ff\rtc: 0xFF0000\r").Pad(512 - out.GetSize(), ' ');
  for (const auto& [kind, dx, dy] : kDesign) {
    int bits = kind == kStitch ? 0x030000 : kind == kJump ? 0x830000 : 0xC30000, x = dx, y = dy;
    for (const int place : {0, 8, 2, 10, 18}) {  // of x + 1, + 3, + 9 ...; those of y mirror them in their byte
      // Splits a step into digits of -1, 0 and 1 for 1, 3, 9, 27 and 81, so it may not exceed 121.
      // Adding 301 keeps the remainder from being negative. 100 gives 1, 0, -1, 1, 1, that is 1 -
      // 9 + 27 + 81. A digit of -1 sets the bit next to that of 1, above it for x and below it for
      // y.
      const int digitX = (x + 301) % 3 - 1, digitY = (y + 301) % 3 - 1, mirrored = place / 8 * 8 + 7 - place % 8;
      if (digitX) bits |= 1 << (place + (digitX < 0));
      if (digitY) bits |= 1 << (mirrored - (digitY < 0));
      x = (x - digitX) / 3, y = (y - digitY) / 3;
    }
    for (const int shift : {0, 8, 16}) out.WriteUInt8(bits >> shift);
  }
  return out.U8({0, 0, 0xF3}).Get();
}

std::string Pairs() {
  Out out;
  for (const auto& [kind, dx, dy] : kDesign) {
    // A command is two bytes and is still followed by its own pair of steps, even where both are
    // 0.
    if (kind != kStitch) out.U8({0x80, kind == kJump ? 2. : 1.});
    out.U8({dx, dy});
  }
  return out.Get();
}

void WriteBits(Out& out, std::initializer_list<std::pair<unsigned, unsigned>> fields) {
  for (const auto& [value, count] : fields) out.WriteBits(value, count);
}

// Each byte is its own code.
std::string Packed(std::string_view bytes) {
  Out out;
  // The lengths table holds the single symbol 10, which stands for length 8, so all 256 codes are
  // eight bits long and equal their bytes. The count in front has 16 bits and limits the input to
  // 65535 bytes.
  WriteBits(out, {{bytes.size(), 16}, {0, 5}, {10, 5}, {256, 9}, {0, 5}, {0, 5}});
  for (const std::uint8_t byte : bytes) out.WriteBits(byte, 8);
  return out.Get();
}

std::string Hus(const std::string& colors) {
  Out commands, xs, ys;
  for (const auto& [kind, dx, dy] : kDesign)
    commands.WriteUInt8(std::array{0x80, 0x81, 0x84}[kind]), xs.U8({dx}), ys.U8({dy});
  // The closing command 0x90 needs a partner in the other two sections, hence the added 9s and the
  // count of one more than the design.
  const std::string c = Packed(commands.U8({0x90}).Get()), x = Packed(xs.U8({9}).Get()), y = Packed(ys.U8({9}).Get());
  // The header has 42 bytes and the colours follow it, so the packed sections start here. The
  // three offsets must match the order in which they are appended.
  const double at = 42 + colors.size();
  Out out;
  out.Pad(4).I32({std::size(kDesign) + 1, 2}).Pad(8).I32({at, at + c.size(), at + c.size() + x.size()});
  return out.Pad(10).Raw(colors + c + x + y).Get();
}

}  // namespace

TEST(Embroidery, EachFormatGivesTheSameDesign) {
  struct Case {
    std::string name, file;
    const char *first, *second;
  };
  const Case cases[] = {
      {"a.pec", "#PEC0001" + Pec(), "#ed171f", "#0a55a3"},
      {"a.pes", Out().Raw("#PES0001").I32({40}).Pad(28).Get() + Pec(), "#ed171f", "#0a55a3"},
      {"a.dst", Dst(), "#ff0000", "#0000ff"},
      {"a.jef", Out().I32({130}).Pad(20).I32({2}).Pad(88).I32({42, 79 + 26}).Pad(6).Get() + Pairs() + "\x80\x10",
       "#ff0000", "#0b2f84"},
      {"a.sew", Out().U16({2, 42, 78}).Pad(7538).Get() + Pairs() + "\x80\x10", "#ff0000", "#e3be81"},
      {"a.exp", Pairs(), "#000000", "#000000"},
      {"a.hus", Hus(Out().U16({3, 7}).Get()), "#ff0000", "#339aff"},
      {"a.vip", Hus(Out().Pad(12).Get()), "#000000", "#000000"},
  };
  for (const auto& [name, file, first, second] : cases) {
    SCOPED_TRACE(name);
    const auto [folder, report] = Import(name, file);
    ASSERT_TRUE(folder);
    EXPECT_EQ(report.problem, TextId{});
    EXPECT_EQ(folder->GetName().value, name);
    // The same bytes end a shape at a jump in EXP, so its first colour arrives as two children.
    EXPECT_EQ(folder->GetChildren().size(), name == "a.exp" ? 3u : 2u);
    ZR_Scale(*folder, 254, 254);
    // Taken out of the folder so that what is left is the first colour alone; the pointer keeps it
    // alive.
    const ObjectPtr last = ZR_RemoveFromParent(*folder->GetChildren().back());
    EXPECT_TRUE(AreAlike(LinesOf(*folder), kFirst, 1e-6));
    EXPECT_TRUE(AreAlike(LinesOf(*last), kSecond, 1e-6));
    EXPECT_EQ(ZR_ColorToHexText(folder->GetStrokeColor().value.GetPacked()), first);
    EXPECT_EQ(ZR_ColorToHexText(last->GetStrokeColor().value.GetPacked()), second);
    // EXP has neither a count nor an end mark here, so a shortened file is just a shorter design.
    // SEW has a header of 7544 bytes, which makes trying every length slow.
    if (name != "a.exp") ExpectNeverWholeWhenCut(name, file, name == "a.sew" ? 29 : 1);
  }
}

// A placement line is to be cut along, and offset as an area.
TEST(Embroidery, ALineThatComesBackToItsFirstStitchIsClosed) {
  // 0x80 - 50 is -50 in seven bits. The steps go 50 right, down, left and up, and end on 10,10
  // where they began.
  const std::string steps = Out().U8({10, 10, 50, 0, 0, 50, 0x80 - 50, 0, 0, 0x80 - 50, 0xFF, 0}).Get();
  const std::string pec = Out().Raw("#PEC0001LA:").Pad(45).U8({0, 5}).Pad(482).Get() + steps;
  EXPECT_EQ(Describe(Import("a.pec", pec).object.get(), 254), "[10,10 60,10 60,60 10,60 10,10 z]");
}

TEST(Embroidery, OddCodes) {
  const std::string sew = Out().U16({0}).Pad(7542).Get(), start = Out().U8({0, 0, 0, 0, 10, 0}).Get();
  // In SEW the pair 127, 5 breaks the line without moving the needle: 10 and two steps of 10 make
  // 30. A 0x80 that starts no command is a step of -128, so 30 becomes -98. In EXP 0x80 0x80 also
  // swallows the next two bytes, 17 and 34. The bad counts of 1e9 and 2e9 must end in "nothing".
  const std::tuple<const char*, std::string, const char*> cases[] = {
      {"a.sew", sew + start + Out().U8({127, 5, 10, 0, 10, 0, 0x80, 6}).Get(), "[0,0 10,0 | 30,0 -98,-6]"},
      {"a.exp", start + Out().U8({0x80, 0x80, 17, 34, 10, 0, 0x80, 8}).Get(), "[0,0 10,0; 20,0 -108,-8]"},
      {"a.exp", start + Out().U8({0, 10, -10, -10}).Get(), "[0,0 10,0 10,-10 0,0 z]"},
      {"a.exp", "", "nothing"},
      {"a.pes", "#PEX0001" + Pec(), "nothing"},
      {"a.jef", Out().Pad(24, 0).I32({1e9}).Pad(200).Get(), "nothing"},
      {"a.hus", Out().I32({0, 2e9}).Get() + Hus("....").substr(8), "nothing"},
      {"a.xxx", start, "nothing"},
  };
  for (const auto& [name, file, expected] : cases) EXPECT_EQ(Describe(Import(name, file).object.get(), 254), expected);
}

TEST(Embroidery, PackedSectionsHaveCodesOfTheirOwnAndMatches) {
  Out out;
  WriteBits(out, {{4, 16}, {5, 5}, {0, 3}, {0, 3}, {1, 3}, {0, 2}, {2, 3}, {2, 3}});  // 0: a run; 10, 11: lengths 1, 2
  // A long run skips 20 codes more than its nine bits say, hence the subtractions. Only a, b and
  // 258 get codes, one bit for a and two for the others; 258 stands for a match of five bytes.
  WriteBits(out, {{259, 9}, {0, 1}, {'a' - 20, 9}, {2, 2}, {3, 2}, {0, 1}, {258 - 'c' - 20, 9}, {3, 2}});
  WriteBits(out, {{3, 5}, {0, 3}, {1, 3}, {1, 3}});  // of positions: 0 is two back; 1 three or four
  WriteBits(out, {{0, 1}, {2, 2}, {3, 2}, {0, 1}, {3, 2}, {1, 1}, {1, 1}});  // a, b, five from two back, five from four
  const std::string packed = out.Get() + std::string(4, '\0');
  // Two letters and two matches of five make 12 bytes. The first match reaches two back but copies
  // five, so it reads bytes it has just written and must go one by one. A smaller size stops
  // inside a match, and a size of 13 fails because the data has run out.
  EXPECT_EQ(ZR_LzhDecode(packed, 12), ZR_AsBytes("abababababab"));
  EXPECT_EQ(ZR_LzhDecode(packed, 4), ZR_AsBytes("abab"));
  EXPECT_FALSE(ZR_LzhDecode(packed, 13));
}
