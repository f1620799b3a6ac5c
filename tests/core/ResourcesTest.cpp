/*
 * Looks up numbered texts and nib files in small .lproj folders written to the temporary
 * directory, then checks the shipped texts themselves. The resource and language bundles are
 * shared by the whole process, so a test that switches them remembers the shipped folder first and
 * sets it again before deleting its own. The last test reads res and src relative to the working
 * directory, so it has to be started from the folder that holds both.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>

#include "core/resources/Resources.h"
#include "core/text/Numbers.h"

namespace fs = std::filesystem;

namespace {

void Write(const fs::path& file, std::string_view text) {
  fs::create_directories(file.parent_path());
  std::ofstream(file, std::ios::binary) << text;
}

// The arguments that a text asks for, in any order.
std::string Arguments(const std::string& text) {
  std::string letters;
  for (std::size_t at = 0; (at = text.find('%', at)) != text.npos; ++at) {
    // Skips flags, position, width, precision and length, so that "%2$s of %5.1f%%" gives "fs".
    // After "%%" the index stands on the second sign and the loop steps past it, so that sign does
    // not begin another argument.
    at = text.find_first_not_of("0123456789$-+ #.hljzt", at + 1);
    if (at == text.npos) return "unfinished";
    if (text[at] != '%') letters += text[at];
  }
  std::ranges::sort(letters);
  return letters;
}

std::map<unsigned long, std::string> ReadTexts(const fs::path& language) {
  std::map<unsigned long, std::string> texts;
  for (const fs::directory_entry& file : fs::directory_iterator(language)) {
    if (file.path().extension() != ".txt") continue;
    std::ifstream lines(file.path());
    unsigned long last = 0;
    for (std::string line; std::getline(lines, line);) {
      const unsigned long id = ZR_StringToULong(line);
      // A line without a number counts as 0 and is skipped below, but it too must not come after a
      // higher id. So comments can only stand ahead of the first text, which is where sort -n puts
      // them.
      EXPECT_GE(id, last) << "sort it: sort -n -o " << file.path() << " " << file.path();
      last = id;
      if (id == 0) continue;
      // The map spans all .txt files of the language, so this also finds an id that two files
      // share.
      EXPECT_TRUE(texts.emplace(id, line).second) << id << " is there twice: " << file.path();
    }
  }
  return texts;
}

}  // namespace

TEST(Resources, TextsFallBackToEnglishAndThenToDigits) {
  const CZR_Path shipped = CZR_Path().SetToResourceFolder();
  const fs::path folder = fs::temp_directory_path() / "zandrel-resources-test";
  // Holds a line without a number, a carriage return, "\n" next to an escaped backslash, an empty
  // line, an id without a text and a last line that no newline ends.
  Write(folder / "en.lproj/a.txt", "A comment\n7 Seven %d\r\n8 Eight\\n\\\\n\n\n9\n10 Ten");
  Write(folder / "en.lproj/b.txt", "1 One\n");
  Write(folder / "en.lproj/Size.ui", "");
  // The German 8 is empty and so counts as missing: the English text is used. For 9 the English
  // one is empty too, which leaves the digits.
  Write(folder / "de.lproj/a.txt", "7 Sieben %d\n8 \n");
  ASSERT_TRUE(ZR_SetResourceBundle(CZR_Path(folder.native())));
  ASSERT_TRUE(ZR_SetLanguageBundle(CZR_Path((folder / "de.lproj").native())));
  // A folder that is refused leaves the language as it was; the next line still gets German.
  EXPECT_FALSE(ZR_SetLanguageBundle(CZR_Path((folder / "xx.lproj").native())));
  EXPECT_EQ(CZR_String(TextId{7}), "Sieben %d");
  EXPECT_EQ(CZR_String(TextId{8}), "Eight\n\\n");
  EXPECT_EQ(CZR_String(TextId{9}), "9");
  EXPECT_EQ(CZR_String(TextId{10}), "Ten");
  EXPECT_EQ(CZR_String(TextId{1234}), "1234");

  CZR_Path path;
  // The file is asked for as .nib but found as .ui, and in English, because the German folder has
  // none.
  EXPECT_TRUE(ZR_FindNib("Size.nib", path));
  EXPECT_TRUE(path.GetPath().ends_with("en.lproj/Size.ui"));
  EXPECT_FALSE(path.SetToResource("nothing"));
  EXPECT_TRUE(path.SetToResource("de.lproj"));

  ZR_ReleaseLanguageBundle();
  EXPECT_EQ(CZR_String(TextId{7}), "Seven %d");
  ZR_SetResourceBundle(shipped);
  fs::remove_all(folder);
}

TEST(Resources, NameDamagedTexts) {
  EXPECT_TRUE(ZR_FindDamagedTexts().empty());
  const CZR_Path shipped = CZR_Path().SetToResourceFolder();
  const fs::path folder = fs::temp_directory_path() / ("zandrel-texts-" + std::to_string(getpid()));
  Write(folder / "en.lproj/good.txt", "7 Seven\n");
  Write(folder / "en.lproj/latin.txt", "8 \xe9\n");
  // A language folder without any .txt file is reported by its own name.
  Write(folder / "de.lproj/leer.ui", "");
  EXPECT_TRUE(ZR_SetResourceBundle(CZR_Path(folder.native())));
  EXPECT_TRUE(ZR_SetLanguageBundle(CZR_Path((folder / "de.lproj").native())));
  const CZR_PathList damaged = ZR_FindDamagedTexts();
  ASSERT_EQ(damaged.size(), 2u);
  EXPECT_EQ(damaged[0].GetFilename(), "latin.txt");
  EXPECT_EQ(damaged[1].GetFilename(), "de.lproj");
  ZR_SetResourceBundle(shipped);
  fs::remove_all(folder);
}

TEST(Resources, ShippedTextsAreInOrder) {
  const fs::path folder = CZR_Path().SetToResourceFolder().GetPath().c_str();
  const std::map<unsigned long, std::string> english = ReadTexts(folder / "en.lproj");
  for (const fs::directory_entry& language : fs::directory_iterator(folder)) {
    if (language.path().extension() != ".lproj") continue;
    // Goes one way only: an id that is missing in a translation passes, since English stands in
    // for it.
    for (const auto& [id, text] : ReadTexts(language)) {
      const auto original = english.find(id);
      ASSERT_NE(original, english.end()) << language.path() << " " << id;
      EXPECT_EQ(Arguments(text), Arguments(original->second)) << language.path() << " " << id;
    }
  }
}

TEST(Resources, CodeNamesOnlyTextsThatAreThere) {
  const std::map<unsigned long, std::string> english = ReadTexts("res/en.lproj");
  for (const fs::directory_entry& file : fs::recursive_directory_iterator("src")) {
    std::ifstream lines(file.path());
    for (std::string line; file.is_regular_file() && std::getline(lines, line);) {
      line.resize(std::min(line.find("//"), line.size()));
      if (line.find("TextId") == line.npos) continue;
      // In "kOpen = TextId{12}" the first group is kOpen; a bare "TextId{12}" leaves TextId there,
      // which the loop reports.
      static const std::regex number(R"((TextId|\bk\w+)(?: = TextId)?[{(](\d+)[})])");
      for (std::sregex_iterator use(line.begin(), line.end(), number), end; use != end; ++use) {
        EXPECT_NE((*use)[1], "TextId") << file.path() << " has a text without a name: " << line;
        EXPECT_TRUE(english.contains(std::stoul((*use)[2]))) << file.path() << " names no text: " << line;
      }
    }
  }
}
