// Letters against HarfBuzz's own tools, and fonts that are special or damaged.
#include <filesystem>
#include <regex>

#include "core/platform/RunProgram.h"
#include "tests/text/Letters.h"
#include "text/FontUsage.h"

namespace {

std::string Ask(const char* tool, const CZR_VyrnFontRef& font, const char* text, std::vector<CZR_String> options) {
  options.insert(options.begin(), {"env", "LC_ALL=C.UTF-8", tool, "--features=-kern,-liga", "--font-size=960"});
  options.insert(options.end(), {font.GetPath().GetPath(), CZR_String("--text=") + text});
  const auto result = ZR_RunProgram(options, std::chrono::seconds(60));
  EXPECT_TRUE(result && result->status == 0) << tool;
  return result ? result->output : "";
}

// The first path of an SVG picture: the ends of its segments, and the control points between them.
CZR_VyrnPathList& ReadOutline(const std::string& svg, CZR_VyrnPathList& paths) {
  const std::size_t from = svg.find(" d=\"") + 4;
  std::istringstream words(svg.substr(from, svg.find('"', from) - from));
  for (char command; words >> command;) {
    double n[6];
    for (int i = 0; i < (command == 'C' ? 6 : command == 'Z' ? 0 : 2); ++i) words >> n[i];
    if (command == 'M') paths.MoveTo(PathEnd::Close, n[0], n[1]);
    if (command == 'L') paths.LineTo(n[0], n[1]);
    if (command == 'C') paths.CurveTo(n[0], n[1], n[2], n[3], n[4], n[5]);
    if (command == 'Z') paths.EndPath(PathEnd::Close);
  }
  return paths;
}

CZR_Path CopyOfFont(const char* name, const std::function<void(Bytes&)>& change = {}) {
  Bytes bytes = *InstalledFont().GetPath().ReadWholeFile();
  if (change) change(bytes);
  const CZR_Path path((std::filesystem::temp_directory_path() / (std::to_string(getpid()) + name)).native());
  path.WriteWholeFile(ZR_AsText(bytes));
  return path;
}

}  // namespace

TEST(Outlines, AreThoseOfHarfBuzz) {
  for (const char* name : {"Liberation Serif", "NimbusRoman-Regular"}) {  // TrueType and CFF
    const LetterStyle style{.font = InstalledFont(name), .size = 10};
    const TextPtr text = ZR_MakeText("AVfi é&8", style, TextKind::Straight);
    const std::string shaped = Ask("hb-shape", style.font, "AVfi é&8", {"--no-glyph-names"});
    const std::regex advance(R"(\+(\d+))");
    std::size_t i = 0;
    for (std::sregex_iterator each(shaped.begin(), shaped.end(), advance), end; each != end; ++each)
      EXPECT_NEAR(text->GetLetter(i++).GetAdvance() * 96, std::stod((*each)[1]), 0.51) << name << " " << i;
    EXPECT_EQ(i, text->GetLetterCount());

    for (const char* character : {"A", "é", "&", "8"}) {
      SCOPED_TRACE(std::string(name) + " " + character);
      CZR_VyrnPathList wanted;
      ReadOutline(Ask("hb-view", style.font, character, {"--output-format=svg"}), wanted);
      const TextPtr letter = ZR_MakeText(character, style, TextKind::Straight);
      const CZR_VyrnPathList& found = letter->GetLetter(0).GetPathList();
      ASSERT_EQ(found.GetPaths().size(), wanted.GetPaths().size());
      for (const auto& path : found.GetPaths()) EXPECT_TRUE(path->IsClosed());
      for (const auto& path : wanted.GetPaths())
        for (const Point at : path->Flatten({.step = 40})) EXPECT_LT(found.FindNearestHit(at)->distance, 0.5);
    }
  }
}

TEST(Outlines, OfSingleLineFontsStayOpenAndUnfilled) {
  const CZR_Path path = CopyOfFont("lines.opf");
  LetterStyle style;
  ASSERT_TRUE(style.font.SetFontFile(path));
  const TextPtr text = ZR_MakeText("L", style, TextKind::Straight);
  path.DeleteFile();
  const CZR_VyrnPath& stroke = *text->GetLetter(0).GetPathList().GetPath(0);
  EXPECT_FALSE(stroke.IsClosed());
  EXPECT_EQ(stroke.GetPointCount(), 6u);  // its corners, and no line back to the first
  text->SetFillType(FillType::Color);
  EXPECT_EQ(text->GetFillType().value, FillType::None);
}

// As engravers buy them: an ordinary file, in which each line runs there and back. It is seen, and engraved once.
TEST(Outlines, ThatHaveNoInsideAreSingleLines) {
  CZR_VyrnFontRef font;
  ASSERT_TRUE(font.SetFontFile(CZR_Path(ZR_FIXTURES "/ThereAndBack.ttf")));
  const TextPtr text = ZR_MakeText("HT", {.font = font, .size = 1}, TextKind::Straight);
  const double wanted[] = {1.8, 1.3};  // of the letters' lines, in ems
  for (std::size_t i = 0; i < 2; ++i) {
    EXPECT_EQ(text->GetLetter(i).GetFillType().value, FillType::None);
    double length = 0;
    for (const auto& path : text->GetLetter(i).GetPathList().GetPaths()) {
      EXPECT_FALSE(path->IsClosed());
      for (const PathSegment& line : path->GetSegments())
        length += ZR_Length(line.end->original - line.start->original);
    }
    EXPECT_NEAR(length / CZR_VyrnObjectGlyph::kEm, wanted[i], 1e-3);
  }
}

// A name on a place card is whole in any font, and who prints the card is told.
TEST(Outlines, ThatTheFontLacksComeFromAnotherOrAreABox) {
  CZR_VyrnFontRef font;
  ASSERT_TRUE(font.SetFontFile(CZR_Path(ZR_FIXTURES "/Stems.ttf")));
  const TextPtr text = ZR_MakeText("I\u1EC5\U0001F389\uE123", {.font = font}, TextKind::Straight);
  ASSERT_EQ(LettersIn(*text).size(), 4u);
  EXPECT_EQ(text->GetLetter(1).GetPathList().GetPaths().size(), 4u);  // the letter, the hole in it, and two accents
  EXPECT_GT(text->GetLetter(3).GetAdvance(), 0.1);
  const auto lacking = [all = static_cast<const CZR_VyrnObject*>(text.get())] {
    return ZR_FindLackingLetters({&all, 1});
  };
  EXPECT_EQ(lacking()[font.GetName()], u"\u1EC5\uFFFD\uE123");
  text->Restyle(text->GetAll(), [](LetterStyle& style) { style.font = InstalledFont("DejaVu Sans"); });
  EXPECT_EQ(lacking()["DejaVu Sans"], u"\uFFFD\uE123");
}

// A brush font for Japanese has Greek letters, too, but nothing is to be seen of them.
TEST(Outlines, ThatAreBlankComeFromAnotherFont) {
  Bytes stems = CZR_Path(ZR_FIXTURES "/Stems.ttf").ReadWholeFile().value();
  stems[ZR_AsText(stems).find("\xFF\xE1\xFF\xB9") + 3] = 0xB8;  // its I gets the glyph of the blank
  const CZR_Path path = CZR_Path().SetInTemporaryFolder("blank.ttf");
  ASSERT_TRUE(path.WriteWholeFile(ZR_AsText(stems)));
  CZR_VyrnFontRef font;
  ASSERT_TRUE(font.SetFontFile(path));
  const TextPtr text = ZR_MakeText("I I", {.font = font}, TextKind::Straight);
  const CZR_VyrnObject* const all = text.get();
  EXPECT_EQ(text->GetLetter(0).GetPathList().GetPaths().size(), 1u);
  EXPECT_TRUE(text->GetLetter(1).GetPathList().GetPaths().empty());
  EXPECT_EQ(ZR_FindLackingLetters({&all, 1})[font.GetName()], u"I");
  path.DeleteFile();
}

TEST(Outlines, ThatCannotBeReadGiveNoLetter) {
  const CZR_Path gone = CopyOfFont("gone.ttf"),
                 damaged = CopyOfFont("damaged.ttf", [](Bytes&bytes) {
                   const auto entry = bytes.begin() + ZR_AsText(bytes).find("glyf");
                   const auto number = [&](int at) {
                     return entry[at] << 24 | entry[at + 1] << 16 | entry[at + 2] << 8 | entry[at + 3];
                   };
                   std::fill_n(bytes.begin() + number(8), number(12) / 8, 0x7F);  // its first letters
                 });
  const TextPtr text = ZR_MakeText("Ab", {.font = InstalledFont()}, TextKind::Straight);
  const auto before = LettersIn(*text);
  for (const CZR_Path& path : {gone, damaged}) {
    CZR_VyrnFontRef font;
    ASSERT_TRUE(font.SetFontFile(path));
    if (path == gone) path.DeleteFile();
    EXPECT_FALSE(ZR_MakeText("Ab", {.font = font}, TextKind::Straight));
    text->Restyle(text->GetAll(), [&](LetterStyle& style) { style.font = font; });
    EXPECT_TRUE(StandAlike(before, LettersIn(*text)));
    path.DeleteFile();
  }
  EXPECT_EQ(ZR_MakeText("a\U0001F600\x01\r\nb\xFF", {.font = InstalledFont()}, TextKind::Straight)->GetText(),
            u"a\uFFFD\nb\uFFFD");
  EXPECT_EQ(ZR_MakeText("Jo\u0308rg a\u0323\u0302 g\u0308", {.font = InstalledFont()}, TextKind::Straight)->GetText(),
            u"J\u00F6rg \u1EAD g\u0308");
}
