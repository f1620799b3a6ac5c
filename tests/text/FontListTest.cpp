/*
 * Tests the list of fonts, and the references in it, on made-up names, on a temporary folder of
 * copied files and on a variable font installed for the user. The FontList fixture keeps the
 * favourites, the list built on them and a count of font changes; the other two fixtures derive
 * from it, put their files on disk when constructed and remove them when destroyed. Tests then
 * load or add fonts and look them up by name or kind. After a change among the installed files
 * fontconfig has to be reinitialized before the next lookup, as it goes on using what it read
 * before.
 */
#include "text/VyrnFontList.h"

#include <fontconfig/fontconfig.h>
#include <gmock/gmock.h>

#include <filesystem>

#include "geometry/VyrnPathList.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Has a full name and no file, which is enough where only names are compared.
CZR_VyrnFontRef Named(const char* name) { return {CZR_VyrnFontRef::Source::System, FontFile{.fullName = name}}; }

std::vector<std::string> NamesOf(const CZR_VyrnFontList::Fonts& fonts) {
  std::vector<std::string> names;
  for (const CZR_VyrnFontRef& font : fonts) names.push_back(font.GetName());
  return names;
}

class FontList : public testing::Test {
 protected:
  FontList() {
    // Adds 1 for a change of the fonts and 0 for other kinds of change.
    fonts.m_OnChange.Add([this](Change what) { changes += what == Change::Fonts; });
  }
  std::vector<std::string> Names(FontKind kind) const { return NamesOf(fonts.GetList(kind)); }

  // Must be declared before the list, which is constructed from it and updates it as fonts are
  // added and removed.
  std::vector<CZR_String> favorites;
  CZR_VyrnFontList fonts{favorites};
  int changes = 0;
};

// A folder of fonts, made of one that is installed.
class FontFolder : public FontList {
 protected:
  FontFolder() {
    std::filesystem::create_directories(folder / "within");
    // Takes the first face that is alone or first in its file, then prefers DejaVu Sans if it
    // turns up. Index 0 matters because a copy is later opened by its path alone.
    for (const FontFile& font : ZR_FindSystemFonts())
      if (font.index == 0 && (sample.path.IsEmpty() || font.fullName == "DejaVu Sans")) sample = font;
  }
  ~FontFolder() override {
    // Fontconfig keeps its cache of a folder elsewhere, so deleting the folder would leave that
    // behind.
    FcDirCacheUnlink(reinterpret_cast<const FcChar8*>(folder.c_str()), nullptr);
    std::filesystem::remove_all(folder);
  }
  // Writes the first `bytes` bytes of the sample, or all of it by default, so that damaged files
  // can be made from a good one.
  CZR_Path Copy(const char* name, std::size_t bytes = std::string::npos) const {
    const CZR_Path path((folder / name).native());
    const Bytes whole = *sample.path.ReadWholeFile();
    path.WriteWholeFile(ZR_AsText(whole).substr(0, bytes));
    return path;
  }

  // The process number keeps test programs that run at the same time out of each other's folder.
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("zandrel-fonts-" + std::to_string(getpid()));
  FontFile sample;
};

}  // namespace

TEST_F(FontList, FavouritesAreSortedAndTheirNamesOutliveTheFonts) {
  // A favourite without a font is not shown in the list, yet must stay among the saved names.
  favorites = {"Not Installed"};
  EXPECT_TRUE(fonts.AddListedFont(Named("beta")));
  EXPECT_TRUE(fonts.AddListedFont(Named("Gamma")));
  EXPECT_TRUE(fonts.AddListedFont(Named("Alpha")));
  EXPECT_TRUE(fonts.AddListedFont(Named("alpha")));  // another font
  EXPECT_FALSE(fonts.AddListedFont(Named("beta")));
  // Sorting ignores case; by character codes "Gamma" would come before "alpha". The saved names
  // below keep the order in which they were added.
  EXPECT_THAT(Names(FontKind::Listed), ElementsAre("Alpha", "alpha", "beta", "Gamma"));
  EXPECT_TRUE(fonts.RemoveListedFont(fonts.GetList(FontKind::Listed)[1]));
  EXPECT_FALSE(fonts.RemoveListedFont(Named("alpha")));
  EXPECT_THAT(favorites, ElementsAre("Not Installed", "beta", "Gamma", "Alpha"));
  // Four fonts added and one removed. The two refused calls report no change.
  EXPECT_EQ(changes, 5);
}

TEST_F(FontList, RecentFontsAreCutBeforeOneIsAdded) {
  for (int i = 0; i < 30; ++i) EXPECT_TRUE(fonts.AddRecentFont(Named(std::to_string(i).c_str())));
  EXPECT_FALSE(fonts.AddRecentFont(Named("12")));
  // The list is cut to 20 and then takes the new font, which makes 21: "29" down to "9". So "12"
  // is still there and is refused above.
  EXPECT_EQ(fonts.GetList(FontKind::Recent).size(), 21u);
  EXPECT_EQ(Names(FontKind::Recent).front(), "29");
}

TEST_F(FontList, AFileBringsAllItsStyles) {
  ASSERT_TRUE(fonts.AddFontFile(CZR_Path(ZR_FIXTURES "/Stems.ttf")));
  for (const char* name : {"Stem Test Regular", "Stem Test Light", "Stem Test Condensed Black"}) {
    const CZR_VyrnFontRef* const font = fonts.FindByName(name);
    ASSERT_TRUE(font) << name;
    EXPECT_TRUE(font->GetFace());
  }
  EXPECT_NE(fonts.FindByName("Stem Test Regular")->GetFace(), fonts.FindByName("Stem Test Light")->GetFace());
}

TEST_F(FontFolder, IsListedWithTheSystemsFontsAndWithoutDamagedFiles) {
  // Family and style together can differ from the full name: "DejaVu Sans Book" against "DejaVu
  // Sans". The font must be found by either.
  const CZR_String name = sample.family + " " + sample.style;
  favorites = {name};
  Copy("one.TTF");
  Copy("same.otf");
  Copy("note.txt");
  Copy("within/other.ttf");
  // Cuts at several lengths make reading fail at different depths, from an empty file to one with
  // much of its data.
  for (const std::size_t bytes : {0, 3, 100, 5000, 50000})
    Copy(("cut" + std::to_string(bytes) + ".ttf").c_str(), bytes);
  fonts.Load({CZR_Path(folder.native()), CZR_Path("/no/such/folder")});
  const CZR_VyrnFontRef* const font = fonts.FindByName(name);
  ASSERT_TRUE(font);
  // The same font is installed in the system too; the one from the folder takes precedence.
  EXPECT_EQ(font->GetSource(), CZR_VyrnFontRef::Source::File);
  EXPECT_THAT(Names(FontKind::Listed), ElementsAre(name));
  EXPECT_TRUE(fonts.FindByName(sample.fullName));
  EXPECT_TRUE(fonts.GetDefaultFont());
  int files = 0;
  for (const CZR_VyrnFontRef& each : fonts.GetList()) {
    files += each.GetSource() == CZR_VyrnFontRef::Source::File;
    EXPECT_TRUE(each.GetFace()) << each.GetName();
  }
  // The whole copies all hold one font, so they count once, and none of the cut ones may add an
  // entry.
  EXPECT_EQ(files, 1);
}

TEST_F(FontFolder, AReferenceFindsItsFace) {
  CZR_VyrnFontRef font;
  // The PostScript name is good enough to find the font, but the reference then goes by the full
  // name.
  EXPECT_TRUE(font.SetSystemFont(sample.postScriptName));
  EXPECT_EQ(font.GetName(), sample.fullName);
  const FontFace* const plain = font.GetFace();
  ASSERT_TRUE(plain);
  EXPECT_GT(plain->Shape("Hill", 96, 0, 0).advance, 50);
  font.bold = true;
  EXPECT_NE(font.GetFace(), plain);
  EXPECT_FALSE(font.SetSystemFont("Not Installed"));
  // A name that is not found is still kept, so that it is not lost, and a substitute face stands
  // in for it.
  EXPECT_EQ(font.GetName(), "Not Installed");
  EXPECT_TRUE(font.GetFace());

  EXPECT_FALSE(font.SetFontFile(Copy("cut.ttf", 3000)));
  // In contrast to an unknown name, a file that cannot be read leaves the reference as it was.
  EXPECT_EQ(font.GetName(), "Not Installed");
  const CZR_Path path = Copy("lines.OPF");
  EXPECT_TRUE(font.SetFontFile(path));
  EXPECT_TRUE(font.IsOpenPath());
  const FontFace::Metrics metrics = font.GetMetrics(50);
  EXPECT_NEAR(metrics.ascent + metrics.descent + metrics.lineGap, 50, 1e-9);
  path.DeleteFile();
  EXPECT_TRUE(font.GetFace());  // it is open

  const CZR_Path gone = Copy("gone.ttf");
  ASSERT_TRUE(font.SetFontFile(gone));
  gone.DeleteFile();
  // SetFontFile succeeded while the file existed, but no face had been asked for yet, so nothing
  // holds it open. The metrics then fall back to an ascent of the full size.
  EXPECT_FALSE(font.GetFace());
  EXPECT_EQ(font.GetMetrics(50).ascent, 50);
}

// Of a weight and a width, with one full name for all of its styles, as some variable fonts have it.
class VariableFont : public FontList {
 protected:
  VariableFont() {
    std::filesystem::create_directories(file.parent_path());
    std::filesystem::copy_file(ZR_FIXTURES "/Stems.ttf", file, std::filesystem::copy_options::overwrite_existing);
    // Makes fontconfig read its folders again, so that it notices the new file.
    FcInitReinitialize();
  }
  ~VariableFont() override {
    // Does nothing if a test has already moved the file away.
    std::filesystem::remove(file);
    FcInitReinitialize();
  }
  static CZR_VyrnFontRef Find(std::string_view name) {
    CZR_VyrnFontRef font;
    EXPECT_TRUE(font.SetSystemFont(name)) << name;
    return font;
  }

  // XDG_DATA_HOME must be set when the tests run, and fontconfig must look for fonts below it.
  const std::filesystem::path file = std::filesystem::path(getenv("XDG_DATA_HOME")) / "fonts" / "Stems.ttf";
};

TEST_F(VariableFont, HasANameForEachStyleAndIsStillFoundByTheOldOne) {
  favorites = {"Stem Test"};
  fonts.Load({});
  std::vector<std::string> names = Names(FontKind::All);
  // Other installed fonts differ from machine to machine.
  std::erase_if(names, [](const std::string& name) { return !name.starts_with("Stem"); });
  EXPECT_THAT(names, ElementsAre("Stem Test Black", "Stem Test Condensed", "Stem Test Condensed Black",
                                 "Stem Test Light", "Stem Test Regular"));
  for (const std::string& name : names) {
    EXPECT_EQ(Find(name).GetName(), name);
    EXPECT_EQ(Find(name).GetFace(), fonts.FindByName(name)->GetFace());
  }
  const CZR_VyrnFontRef old = Find("Stem Test");
  EXPECT_TRUE(fonts.FindByName(old.GetName()));
  EXPECT_THAT(Names(FontKind::Listed), ElementsAre(old.GetName()));
}

TEST_F(VariableFont, IsNotOfferedAsAWebFont) {
  const std::filesystem::path web = file.parent_path() / "Stems.WOFF";
  std::filesystem::rename(file, web);
  FcInitReinitialize();
  EXPECT_FALSE(CZR_VyrnFontRef().SetSystemFont("Stem Test")) << "fontconfig takes it for a TrueType font";
  // The fixture removes only the old name, so the renamed file has to go here.
  std::filesystem::remove(web);
}

TEST_F(VariableFont, BoldAndItalicKeepWeightAndWidth) {
  // Bold goes to a heavier style of the same width, and stays put where none is heavier. The rows
  // for URW Bookman, Nimbus Sans Narrow and Z003 need those fonts to be installed.
  const std::tuple<const char*, bool, bool, const char*> cases[] = {
      {"Stem Test Light", true, false, "Stem Test Black"},
      {"Stem Test Condensed", true, false, "Stem Test Condensed Black"},
      {"Stem Test Condensed Black", true, false, "Stem Test Condensed Black"},
      {"Stem Test Light", false, true, "Stem Test Light"},  // there is no italic
      {"Stem Test Condensed", true, true, "Stem Test Condensed Black"},
      {"URW Bookman Light", false, true, "URW Bookman Light Italic"},
      {"URW Bookman Light", true, false, "URW Bookman Demi"},
      {"URW Bookman Light Italic", true, false, "URW Bookman Demi Italic"},
      {"URW Bookman Light", true, true, "URW Bookman Demi Italic"},
      {"Nimbus Sans Narrow Regular", true, true, "Nimbus Sans Narrow Bold Oblique"},
      {"Z003 Medium Italic", true, false, "Z003 Medium Italic"},
  };
  for (const auto& [name, bold, italic, expected] : cases) {
    CZR_VyrnFontRef font = Find(name);
    font.bold = bold;
    font.italic = italic;
    EXPECT_EQ(font.GetFace(), Find(expected).GetFace()) << name << bold << italic;
  }
}

TEST_F(FontFolder, AFileThatChangesHarmsNoLetterAndIsReadAgainWithTheList) {
  const CZR_Path path = Copy("mine.ttf");
  CZR_VyrnFontRef font;
  ASSERT_TRUE(font.SetFontFile(path));
  // Asks the reference for its face at each call, so that it sees the effect of a reload. A letter
  // that is lost, or has no outline, counts as 0.
  const auto widthOf = [&](char16_t character) {
    CZR_VyrnPathList outline;
    const auto sign = font.GetFace()->AddOutline(character, FontFace::Contours::Closed, 96, {}, outline);
    return sign && !outline.GetPaths().empty() ? sign->advance : 0;
  };
  const double before = widthOf('i');
  std::filesystem::resize_file(path.GetPath().c_str(), 10);  // what a copy of a smaller file does to a mapped one
  // Letters not drawn before the file shrank must still come out, so the face may not depend on
  // the file any more.
  for (char16_t character = '!'; character < 0x7F; ++character) EXPECT_GT(widthOf(character), 0) << int(character);
  fonts.Reload();
  // Ten bytes are no font; reloading keeps the face that worked.
  EXPECT_EQ(widthOf('i'), before);

  for (const FontFile& other : ZR_FindSystemFonts())
    if (other.fullName == "Liberation Mono") path.WriteWholeFile(ZR_AsText(*other.path.ReadWholeFile()));
  EXPECT_EQ(widthOf('i'), before);
  fonts.Reload();
  // In a font of fixed width an "i" takes as much room as an "m", so the new file shows in its
  // advance, but not before the reload.
  EXPECT_GT(widthOf('i'), 1.5 * before);
}
