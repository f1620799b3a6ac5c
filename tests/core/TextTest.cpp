/*
 * Pins down the text helpers with short pairs of input and result: formats, lengths, editing,
 * numbers, Unicode and unique names. Many inputs are malformed, and the expected value then shows
 * the fallback, such as the format itself, 0 or an empty text. The tests share no state.
 */
#include <gtest/gtest.h>

#include <clocale>

#include "core/text/Lengths.h"
#include "core/text/Numbers.h"
#include "core/text/String.h"
#include "core/text/Unicode.h"
#include "core/text/UniqueNames.h"

TEST(String, FormatsWhateverTheTranslatorWrote) {
  const CZR_String name("mat");
  EXPECT_EQ(ZR_FormatText(CZR_String("%s has %d of %.1f%%"), name, 3, 2.5), "mat has 3 of 2.5%");
  // A format that does not suit the arguments comes back unchanged instead of being filled in
  // halfway.
  for (const char* wrong : {"%d %s", "%s %s %s", "%", "%n", "%5$s", "%s %1$s", "%99999999999s"}) {
    EXPECT_EQ(ZR_FormatText(CZR_String(wrong), name, 3), wrong);
  }
  const std::vector<char> cut = {'a', '%'};  // nothing after it may be read
  EXPECT_EQ(ZR_FormatArguments({cut.data(), cut.size()}, {3}), "a%");
}

TEST(String, RefusesAWrongFormatWhenItIsCompiled) {
  using enum FormatKind;
  // "%.*f" takes two arguments, a Whole for the precision and then the Real, while "%%" takes
  // none; that makes six.
  static_assert(ZR_FitsFormat("PU%d,%+04d;%% %.*f%c%s", {Whole, Whole, Whole, Real, Whole, Text}));
  static_assert(!ZR_FitsFormat("QF%d,%d;", {Whole}));
  static_assert(!ZR_FitsFormat("SP%d;", {Whole, Whole}));
  static_assert(!ZR_FitsFormat("VS%d;", {Real}) && !ZR_FitsFormat("VS%.1f;", {Whole}) && !ZR_FitsFormat("%s", {Whole}));
  static_assert(!ZR_FitsFormat("100 %", {}) && !ZR_FitsFormat("%n", {Whole}) && !ZR_FitsFormat("% %", {}));
}

TEST(Lengths, HaveTwoDecimalsAndWholeOnesNone) {
  EXPECT_EQ(ZR_SaySize(11.75, 8.5, Unit::Inch), "11.75 × 8.50 in");
  // Sizes are passed in inches: 12 * 25.4 = 304.80, and 305 / 25.4 must come back as a whole 305
  // despite rounding.
  EXPECT_EQ(ZR_SaySize(305 / 25.4, 12, Unit::Millimetre), "305 × 304.80 mm");
  // -0.001 in is -0.00254 cm, which rounds to 0 and must not keep its minus sign.
  EXPECT_EQ(ZR_SayLength(100, Unit::Inch) + ZR_SayLength(-0.001, Unit::Centimetre), "100 in0 cm");
}

TEST(String, EditsInPlace) {
  CZR_String text("  a b  ");
  text.Trim();
  EXPECT_EQ(text, "a b");
  EXPECT_EQ(ZR_Trim(" \t\n"), "");
  text = "aba";
  // The search goes on behind the inserted text, otherwise the new "a" would be replaced again
  // without end.
  text.ReplaceAll("a", "aa");
  EXPECT_EQ(text, "aabaa");
  text = "a~b c\xC3";
  text.ReplaceUnprintable('_');
  EXPECT_EQ(text, "a_b_c_");
  // A suffix that is the whole text is not removed, so the text never becomes empty this way.
  EXPECT_FALSE(text.RemoveSuffix("a_b_c_"));
  EXPECT_TRUE(text.RemoveSuffix("c_"));
  text.DeleteRight(1);
  EXPECT_EQ(text, "a_b");
  text.DeleteRight(9);
  EXPECT_EQ(text, "");
}

TEST(String, FindsParts) {
  CZR_String after("kept");
  // When nothing follows the last separator the result is false and the output stays untouched.
  EXPECT_FALSE(CZR_String("a/").GetAfterLast("/", after));
  EXPECT_EQ(after, "kept");
  EXPECT_TRUE(CZR_String("a/b/").GetAfterLast("/", after));
  EXPECT_EQ(after, "b/");
  // The argument is a set of separating characters, not one separator, and empty parts are
  // dropped.
  EXPECT_EQ(CZR_String(",a, b,,").Split(", "), (std::vector<CZR_String>{"a", "b"}));
  EXPECT_TRUE(CZR_String(" ").Split(" ").empty());
}

TEST(Numbers, ReadWhatFilesHold) {
  // ZR_ParseLong heeds the prefixes of C, so a leading 0 means octal; ZR_StringToLong reads
  // decimal.
  EXPECT_EQ(ZR_ParseLong("010"), 8);
  EXPECT_EQ(ZR_StringToLong("010"), 10);
  EXPECT_EQ(ZR_ParseLong(" -0x1Ag"), -26);
  EXPECT_EQ(ZR_ParseLong("0xg"), 0);
  EXPECT_EQ(ZR_ParseLong("+-5"), 0);
  EXPECT_EQ(ZR_HexToULong("0x1f"), 31u);
  EXPECT_EQ(ZR_HexToULong("ff"), 255u);
  EXPECT_EQ(ZR_ParseLong("-99999999999999999999"), std::numeric_limits<long>::min());
  // The minus sign wraps around as in strtoul, whereas values out of range stop at the limit.
  EXPECT_EQ(ZR_ParseULong("-1"), std::numeric_limits<unsigned long>::max());
  EXPECT_EQ(ZR_StringToDouble(" +2.5cm"), 2.5);
  EXPECT_EQ(ZR_StringToDouble("-.5e1e"), -5);
  EXPECT_EQ(ZR_StringToDouble("1e999"), std::numeric_limits<double>::infinity());
  EXPECT_EQ(ZR_StringToDouble("1e-999"), 0);
  for (const char* none : {"", "-", ".", "abc", "nan", "inf", "+-5"}) EXPECT_EQ(ZR_StringToDouble(none), 0) << none;
}

TEST(Numbers, ReadBackTheSame) {
  for (const double value : {0.1, -1.0 / 3, 1e300, 5e-324, 123456789.125}) {
    EXPECT_EQ(ZR_StringToDouble(ZR_ExactText(value)), value);
  }
  EXPECT_EQ(ZR_ExactText(0.1), "0.1");
}

TEST(Numbers, AreShownToUsers) {
  EXPECT_EQ(ZR_DoubleToText(1.5, 0, 0), "1.500000");
  // Zero decimals count only together with a width; without one, as above, six are shown.
  EXPECT_EQ(ZR_DoubleToText(3.14159, 5, 0), "    3");
  EXPECT_EQ(ZR_DoubleToText(3.14159, 6, 2), "  3.14");
  EXPECT_EQ(ZR_FormatMilliseconds(999), "00:00.99");
  // 61234 ms are 1 min, 1 s and 234 ms; the hundredths are cut off, not rounded.
  EXPECT_EQ(ZR_FormatMilliseconds(61234), "01:01.23");
  EXPECT_EQ(ZR_FormatMilliseconds(3600000), "60:00.00");
}

TEST(Unicode, RepairsAndConverts) {
  EXPECT_EQ(ZR_ValidUtf8("\xC3("), "\xEF\xBF\xBD(");
  EXPECT_EQ(ZR_ValidUtf8("a\xE2\x82"), "a\xEF\xBF\xBD");
  const std::string_view smile = "\xF0\x9F\x98\x80";
  EXPECT_EQ(ZR_Utf8ToUtf16(smile), u"\U0001F600");
  EXPECT_EQ(ZR_Utf16ToUtf8(u"\U0001F600"), smile);
  // Unlike ZR_ValidUtf8, the conversions repair nothing: one bad sequence makes the whole result
  // empty.
  EXPECT_EQ(ZR_Utf8ToUtf16("\xC3("), u"");
  const char16_t half[] = {0xD83D, 0};
  EXPECT_EQ(ZR_Utf16ToUtf8(half), "");
}

TEST(UniqueNames, FindTheNextThatIsFree) {
  UniqueNames names;
  for (const char* name : {"Layer", "Layer_1", "Shape"}) EXPECT_EQ(names.MakeUniqueName(name), name);
  // "Layer_1" was handed out under its own name, so the count moves on to 2.
  EXPECT_EQ(names.MakeUniqueName("Layer"), "Layer_2");
  EXPECT_EQ(names.MakeUniqueName("Layer"), "Layer_3");
}
