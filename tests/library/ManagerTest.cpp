/*
 * Checks the user's library against real files, SQLite indexes and command line tools. Most tests
 * use a fixture that empties the folders and creates a manager; they put files there, change them
 * through the manager or behind its back, and compare listings, searches and stored rows. Making
 * the manager anew shows what is kept on disk and not just in memory. The import list and the
 * fonts are checked with their own types.
 */
#include <unistd.h>

#include "core/files/ZipArchive.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "library/FileTags.h"
#include "library/ImportList.h"
#include "library/VyrnMatCatalog.h"
#include "library/VyrnShapeLibrary.h"
#include "project/FileFormats.h"
#include "project/ProjectFile.h"
#include "tests/core/FullDisk.h"
#include "tests/library/Shelf.h"
#include "text/VyrnFontList.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Gives each test empty folders and a new manager. The manager comes last, when the folders exist
// again and the file formats are registered.
class Shelf : public testing::Test {
 protected:
  Shelf() {
    for (const AppFolder each : {AppFolder::MyDesigns, AppFolder::MyProjects, AppFolder::Data})
      GetAppFolders()[each].DeleteFile();
    GetAppFolders().CreateFolders();
    ZR_AddFileFormats();
    Restart();
  }
  // Replacing the value destroys the old manager first, so the new one knows just what was stored.
  void Restart() { designs.emplace(Library::Designs); }

  const CZR_Path own = GetAppFolders()[AppFolder::MyDesigns];
  std::optional<CZR_VyrnMyLibraryManager> designs;
  // Quotes, angle brackets and an ampersand need escaping in XML, and the rose and the line break
  // must survive every way of storing.
  const Tags tags{"Rosé <1> & \"2\"", "Ann 🌹", "Flowers", "two\nlines", {"thorn", "red"}};
};

}  // namespace

TEST_F(Shelf, AFileIsFollowedThroughTagsNamesFoldersAndRestarts) {
  // Both sources lie beside the own folder, so each turn of the loop works on a fresh copy.
  const std::optional<CZR_VyrnPublishItem> imported = CZR_VyrnPublishItem::FromFile(Put(own / "../b.svg"));
  ASSERT_TRUE(imported && imported->Export(own / "../b.vyrn", "Me"));
  for (const CZR_Path& source : {Put(own / "../a.svg"), own / "../b.vyrn"}) {
    const CZR_Path file = own / source.GetFilename();
    ASSERT_TRUE(source.CopyFileTo(file, false) && designs->AddFile(file));
    const EntryPtr entry = CZR_VyrnFileEntry::FromFile(file);
    // Made a favourite before it is moved, so the favourite has to follow the file as well as the
    // index does.
    designs->AddFavorite(*entry);
    ASSERT_TRUE(designs->SetTags(*entry, tags));
    const CZR_String name = "new." + file.GetExtension();
    // The name has a letter beyond ASCII and a %, which SQL's LIKE would take for any text.
    ASSERT_TRUE((own / "é%").CreateFolder());
    ASSERT_TRUE(designs->Move(file, own / "é%" / name));
    // Renaming the folder must change the stored place of the file within it.
    ASSERT_TRUE(designs->Move(own / "é%", own / "in"));
    // Moving a file onto itself is refused, and the checks below show that it is still there.
    EXPECT_FALSE(designs->Move(own / "in" / name, own / "in" / name));

    Restart();
    // THO_N finds the keyword thorn: case is ignored, and _ stands for any one character.
    for (const Entries& found : {designs->Search("THO_N"), Load(*designs, FolderKind::Favorites)}) {
      ASSERT_EQ(found.size(), 1u) << name;
      EXPECT_EQ(found[0]->path, own / "in" / name);
      EXPECT_EQ(found[0]->design.tags, tags);
      EXPECT_NEAR(found[0]->MakeObject()->GetWidth(), 2, 1e-3);
    }
    EXPECT_EQ(Ask("Designs.dat", "SELECT fname, keywords FROM files"), name + "|thorn red\n");
    // The folder goes to the trash as a whole, and the rows of the file in it leave both
    // databases. The next turn needs that, as it uses the same folder names.
    ASSERT_TRUE(designs->MoveToTrash(own / "in"));
    EXPECT_EQ(Ask("Designs.dat", "SELECT * FROM files") + Ask("Favorites/Library.fav", "SELECT * FROM favorites"), "");
  }
  EXPECT_THAT(Output({"trash-list"}), HasSubstr("My Designs/in"));
}

TEST_F(Shelf, TagsChangeNothingElseInADrawing) {
  const std::string body = "<!-- mine -->\n<text>a <tspan>b</tspan> c&amp;</text>";
  // In turn: a declaration and a comment before the root, old tags to replace, an empty tag
  // element, a root without content, and a byte that is valid in the declared encoding but not in
  // UTF-8.
  for (const std::string& text :
       {"<?xml version='1.0'?><!-- a --><svg xmlns='http://www.w3.org/2000/svg'>" + body + "</svg>",
        "<svg><vyrn_meta title='old'><keywords><kw val='x'/></keywords></vyrn_meta>" + body + "</svg>",
        "<svg><vyrn_meta/>" + body + "</svg>", std::string("<svg width='1'/>"),
        std::string("<?xml version='1.0' encoding='ISO-8859-1'?><svg id='\xE9'></svg>")}) {
    for (const bool isPacked : {false, true}) {
      CZR_Path file = Put(own / "a.svg", text);
      // With the suffix z, gzip replaces a.svg by a.svgz.
      if (isPacked) Output({"gzip", "-f", "-S", "z", file.GetPath()}), file = own / "a.svgz";
      const auto withoutTags = [&] {
        // The canonical form evens out quotes and writes empty elements as a pair of tags. So the
        // closing tag, 12 characters long, is found even where the file has a single <vyrn_meta/>.
        std::string canonical = Output({"xmllint", "--c14n", file.GetPath()});
        const std::size_t from = canonical.find("<vyrn_meta");
        return from == canonical.npos ? canonical : canonical.erase(from, canonical.find("</vyrn_meta>") + 12 - from);
      };
      const std::string before = withoutTags();
      ASSERT_TRUE(ZR_WriteSvgTags(file, tags)) << text;
      EXPECT_EQ(withoutTags(), before);
      EXPECT_EQ(ZR_ReadSvgTags(file), tags) << text;
      // A packed file has to stay packed; these two bytes begin each gzip file.
      EXPECT_EQ(ContentOf(file).starts_with("\x1F\x8B"), isPacked);
    }
  }
  // Without its closing tags the drawing is refused, and its content stays as it was.
  EXPECT_FALSE(ZR_WriteSvgTags(Put(own / "cut.svg", "<svg><g>"), tags));
  EXPECT_EQ(ContentOf(own / "cut.svg"), "<svg><g>");
}

TEST_F(Shelf, ProjectsAreListedAndTaggedWithOrWithoutNotes) {
  CZR_VyrnMyLibraryManager projects(Library::Projects);
  CZR_VyrnDocument document;
  document.InitDefaults();
  document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  document.projectHelp.notes = "kept";
  document.projectHelp.helpKind = CZR_VyrnProjectHelp::Text;
  document.projectHelp.helpText = "Fold it.";
  // The second turn writes over the first one's file, so the listing still shows a single project.
  for (const WriteFlags flags : {WriteFlags::None, WriteFlags::NoNotes}) {
    const CZR_Path file = projects.GetOwnFolder() / "card.VYRP5";
    ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(file, document, flags));
    const Entries listed = Load(projects, FolderKind::Own, projects.GetOwnFolder());
    ASSERT_THAT(Titles(listed), ElementsAre("card.VYRP5"));
    EXPECT_EQ(listed[0]->ExtractInstructions(own), flags == WriteFlags::None);
    // The FullDisk object lives until the end of this expression, so the limit hits this one call
    // and the next SetTags can write. Reading the project afterwards shows that the failed attempt
    // did no damage.
    EXPECT_EQ((FullDisk(), projects.SetTags(*listed[0], tags).error), EFBIG);
    ASSERT_TRUE(projects.SetTags(*listed[0], tags));
    CZR_VyrnDocument read;
    ASSERT_TRUE(CZR_VyrnVyrpReader().Read(file, read));
    // Title and second keyword in one comparison. The notes must come through tagging unchanged,
    // or stay empty where they were never written.
    EXPECT_EQ(read.projectHelp.title + read.projectHelp.keywords[1], tags.title + "red");
    EXPECT_EQ(read.projectHelp.notes, flags == WriteFlags::None ? "kept" : "");
  }
  // Written in the first turn. The second one extracted nothing and left it alone.
  EXPECT_THAT(ContentOf(own / "index.html"), HasSubstr("Fold it."));
}

TEST_F(Shelf, WhatIsDamagedOrGoneIsLeftOut) {
  // Four files can be listed: the two copies of one design and two drawings, with endings in
  // either case. The halved design, the page named .svg and the ending .svg2 cannot.
  const std::string design = MakeDesign(7, "beta");
  Put(own / "b.vyrn", design), Put(own / "copy.VYRN2", design), Put(own / "Alpha.svg"), Put(own / "alphab.SVG");
  Put(own / "cut.vyrn", design.substr(0, design.size() / 2)), Put(own / "no.svg", "<html/>"), Put(own / "a.svg2");
  // Nine million spaces shrink to very little when packed, so the size of the file says nothing
  // about what unpacking it takes.
  const std::string padding(9'000'000, ' ');  // far beyond what their files weigh
  Put(own / "bomb.svgz", Output({"gzip", "-c", Put(own / "x/a", std::string(kSquare) + padding).GetPath()}));
  const std::string list = "<designs><design kind='cut'><item/></design></designs>";
  ASSERT_TRUE(ZR_ZipFiles({Put(own / "x/design.xml", list + padding)}, own / "bomb.vyrn"));
  // This is no SQLite database, yet after the restart the manager has to list, tag and search.
  Put(GetAppFolders()[AppFolder::Data] / "Designs.dat", std::string(5000, 'x'));
  Restart();
  const Entries listed = Load(*designs, FolderKind::Own, own);
  // Sorted by title without regard to case.
  ASSERT_THAT(Titles(listed), ElementsAre("Alpha", "alphab", "beta", "beta")) << "listing deletes no copy";
  EXPECT_FALSE(designs->SetTags(*listed[2], tags)) << "it is the store's";
  designs->SetTags(*listed[1], {"Frame", "", "", "", {"beta"}});
  // Matches in the title come before matches in the keywords.
  EXPECT_THAT(Titles(designs->Search("bet")), ElementsAre("beta", "beta", "Frame"));
  designs->SetTags(*listed[1], {"Äpfel", "", "", "", {"beta", "GRÖSSER"}});
  // Each word finds the one drawing except größ, where the comparison gives 0: case is ignored for
  // umlauts too, but ß does not match SS.
  for (const char* const word : {"äpfel", "ÄPF", "größ", "grösser"})
    EXPECT_EQ(designs->Search(word).size(), word != std::string("größ")) << word;
  designs->SetTags(*listed[1], {"Frame", "", "", "", {"beta"}});

  const EntryPtr onStick = CZR_VyrnFileEntry::FromFile(Put(own / "stick/moon.svg"));
  designs->AddFavorite(*onStick);
  // A favourite whose whole folder is away is hidden but remembered. Compare the deleted file
  // below: its folder is still there, so its row is removed for good.
  CZR_Path stick = own / "stick";
  ASSERT_TRUE(stick.RenameFile("away"));
  EXPECT_THAT(Load(*designs, FolderKind::Favorites), IsEmpty());
  ASSERT_TRUE(stick.RenameFile("stick"));
  EXPECT_EQ(Load(*designs, FolderKind::Favorites).size(), 1u) << "it has come back";
  designs->RemoveFavorite(*onStick);

  designs->AddFavorite(*listed[2]);
  listed[2]->path.DeleteFile();
  EXPECT_FALSE(listed[2]->MakeObject());
  EXPECT_THAT(Load(*designs, FolderKind::Favorites), IsEmpty());
  EXPECT_EQ(Ask("Favorites/Library.fav", "SELECT * FROM favorites"), "");
  // Asking for a type without ids succeeds too and gives an empty list. Of the two copies of
  // design 7, one was deleted; the id is still known among the new designs.
  for (const auto& [types, expected] : {std::pair<unsigned, LibraryFileIds>{OlderDesigns, {}}, {NewDesigns, {7}}}) {
    LibraryFileIds ids;
    EXPECT_TRUE(designs->GetIndex().GetFileIds(ids, types));
    EXPECT_EQ(ids, expected);
  }
}

TEST_F(Shelf, AMemberIsNeverReadFromOutsideItsFile) {
  // A proper drawing, so that a refusal can come from nothing but the way to it.
  Put(own / "secret.svg");
  const CZR_Path list = Put(own / "x/design.xml",
                            "<designs><design kind='cut'><item member='../secret.svg'/>"
                            "<help member='../secret.svg'/></design></designs>");
  ASSERT_TRUE(ZR_ZipFiles({list}, own / "x.vyrn"));
  // The same list is tried as a plain folder and packed as a file. Neither the drawing nor the
  // help may be taken from a path that leads out of it.
  for (const CZR_Path& file : {own / "x", own / "x.vyrn"}) {
    const EntryPtr entry = CZR_VyrnFileEntry::FromFile(file);
    EXPECT_FALSE(entry->MakeObject());
    EXPECT_FALSE(entry->ExtractInstructions(own / "x"));
  }
}

TEST_F(Shelf, LinksInACircleEnd) {
  Put(own / "a/1.svg"), Put(own / "b/2.svg");
  // a and b lead to each other, up leads to its own folder and lost to itself.
  for (const auto& [link, target] : {std::pair{"a/to", "../b"}, {"b/to", "../a"}, {"up", "."}, {"lost", "lost"}})
    ASSERT_EQ(symlink(target, (own / link).GetPath().c_str()), 0);
  Entries folders{CZR_VyrnFileEntry::MakeFolder(FolderKind::Own, own)};
  // The list grows while it is walked, which visits the whole tree. The limit of 20 ends the loop
  // if a circle is ever followed.
  for (std::size_t i = 0; i < folders.size() && i < 20; ++i)
    std::ranges::copy(designs->ListSubfolders(*folders[i]), std::back_inserter(folders));
  // Each to is shown once below a and b but leads no further, and up and lost are not shown at
  // all.
  EXPECT_THAT(Titles(folders), ElementsAre("My Designs", "a", "b", "to", "to"));
}

TEST_F(Shelf, AllThatComesWithTheProgramCanBeUsed) {
  for (const auto& [library, least] :
       {std::pair{Library::Designs, 30u}, {Library::Patterns, 4u}, {Library::Mats, 3u}}) {
    CZR_VyrnMyLibraryManager manager(library);
    manager.BuildTree();
    // As a wildcard, % matches every title.
    const Entries all = manager.Search("%");
    EXPECT_GE(all.size(), least);
    for (const EntryPtr& entry : all) {
      for (std::size_t item = 0; item < entry->design.items.size(); ++item)
        EXPECT_TRUE(entry->MakeObject(item) || entry->MakePicture()) << entry->GetTitle();
      manager.AddFavorite(*entry);
    }
    // Equal counts mean that no two entries share one favourite.
    EXPECT_EQ(Load(manager, FolderKind::Favorites).size(), all.size());
  }
  // The folder is stored as <lib> and not as a path, so the row does not depend on where the
  // program is installed.
  EXPECT_EQ(Ask("Favorites/Library.fav", "SELECT * FROM favorites WHERE title='Star'"),
            "Basic Shapes.vyrn|<lib>|1|Star|vyrn\n");
  CZR_VyrnMyLibraryManager mats(Library::Mats);
  const CZR_VyrnMatCatalog catalog(mats.GetIndex().GetDatabase());
  EXPECT_THAT(catalog.GetSizes("T-shirt", "Front"),
              ElementsAre(testing::FieldsAre("Small", 8, 11), testing::FieldsAre("Medium", 10, 12)));
  EXPECT_THAT(catalog.GetSizes("Hat", "Front"), IsEmpty());
}

TEST(ImportList, RefusesTitlesThatMakeNoFileOfTheirOwn) {
  using enum ImportFault;
  // Titles may have 30 characters, counted as characters and not as bytes: the one with umlauts
  // has 30 but takes 35 bytes in UTF-8. Two titles are the same when their files would be, so case
  // makes no difference, and a/b meets a_b.
  const std::pair<std::vector<std::string>, ImportFault> cases[] = {{{}, NoItems},
                                                                    {{"a", ""}, NoTitle},
                                                                    {{std::string(30, 'x'), "../a"}, None},
                                                                    {{"Äpfel, Öl, Übermut und Ärger ß"}, None},
                                                                    {{std::string(31, 'x')}, LongTitle},
                                                                    {{"Rose", "rose"}, SameTitles},
                                                                    {{"a/b", "a_b"}, SameTitles}};
  for (const auto& [titles, fault] : cases) {
    ImportList items;
    for (const std::string& title : titles) items.push_back({.design = {.tags = {.title = title, .category = "Love"}}});
    EXPECT_EQ(ZR_CheckImportList(items).fault, fault) << testing::PrintToString(titles);
    // Holds for refused titles too: no title, not even ../a, may put a slash into the file name.
    for (const auto& item : items) EXPECT_THAT(item.GetFileName(), testing::Not(HasSubstr("/")));
  }
}

TEST(ImportList, TitlesAfterFilesAreShortAndDiffer) {
  const std::string stag = "Christmas_Reindeer_Silhouette_Cut_File";
  ImportList items;
  for (const std::string& title : {std::string("Rose"), std::string("rose"), stag + "_1", stag + "_2", stag + "_3"})
    items.push_back({.design = {.tags = {.title = title, .category = "Love"}}});
  items[0].design.tags.title = "Rose 2";  // typed
  // Starts at index 1, so the typed title stays as it is. After that change rose is free and needs
  // no number.
  ZR_TellTitlesApart(items, 1);
  std::vector<std::string> titles;
  for (const auto& item : items) titles.push_back(item.design.tags.title);
  // The first long title is cut to 30 characters. The others lose two more to make room for a
  // space and their number: 28 + 2 = 30.
  EXPECT_THAT(titles, ElementsAre("Rose 2", "rose", "Christmas_Reindeer_Silhouette_", "Christmas_Reindeer_Silhouett 2",
                                  "Christmas_Reindeer_Silhouett 3"));
  EXPECT_EQ(ZR_CheckImportList(items).fault, ImportFault::None);
}

TEST_F(Shelf, EachWordIsFoundInTitleOrKeywords) {
  for (const char* const name : {"star_12", "star-frame", "moon"}) {
    const CZR_Path file = Put(own / (std::string(name) + ".svg"));
    ASSERT_TRUE(designs->AddFile(file));
    // The keyword frame is given to all three, so a search for it finds them whatever their titles
    // are.
    ASSERT_TRUE(designs->SetTags(*CZR_VyrnFileEntry::FromFile(file), {name, "", "", "", {"frame"}}));
  }
  // Here ü is u followed by a combining mark. The search below uses the single character and must
  // find it, while the title is returned as the file has it.
  const CZR_Path fromMac = Put(own / "Blu\u0308te.svg");
  ASSERT_TRUE(designs->AddFile(fromMac));
  ASSERT_TRUE(designs->AddFile(Put(own / "Μαριάμ σφραγίδες.svg")));
  const std::pair<const char*, std::vector<std::string>> cases[] = {{"bl\u00FCte", {"Blu\u0308te"}},
                                                                    {"star frame", {"star-frame", "star_12"}},
                                                                    {"star 12", {"star_12"}},
                                                                    {"Star_12", {"star_12"}},
                                                                    {"frame", {"star-frame", "moon", "star_12"}},
                                                                    {"moon star", {}},
                                                                    {"moon frame", {"moon"}},
                                                                    {"μαριαμ", {"Μαριάμ σφραγίδες"}},
                                                                    {"ΣΦΡΑΓΙΔΕΣ", {"Μαριάμ σφραγίδες"}}};
  // Every word has to be found, but one may be in the title and another in the keywords: star
  // frame finds star_12, while moon star finds nothing. In Greek, accents and the two forms of
  // small sigma make no difference.
  for (const auto& [text, found] : cases)
    EXPECT_THAT(Titles(designs->Search(text)), testing::UnorderedElementsAreArray(found)) << text;
}

TEST_F(Shelf, DesignsAreFoundInFoldersThatWereNeverShown) {
  const std::filesystem::path bought = (own / "../bought").GetPath().c_str();
  Put(CZR_Path((bought / "a/b/owl.svg").native()));
  // The folder is reached just through this link, and a link inside it leads back up. The file
  // must still be found, and once.
  std::filesystem::create_directory_symlink(bought, (own / "linked").GetPath().c_str());
  std::filesystem::create_directory_symlink("..", bought / "a/round");
  EXPECT_THAT(Titles(designs->Search("owl")), ElementsAre("owl"));
  // Renamed behind the manager's back. The next search has to notice both this and the new file,
  // and must not give owl at its old place as well.
  std::filesystem::rename(bought / "a", bought / "birds");
  Put(CZR_Path((bought / "night owl.svg").native()));
  EXPECT_THAT(Titles(designs->Search("owl")), testing::UnorderedElementsAre("owl", "night owl"));
}

TEST_F(Shelf, AnImportedFontIsOfferedWithAllItsLetters) {
  CZR_VyrnFontRef font;
  ASSERT_TRUE(font.SetSystemFont("DejaVu Sans"));
  CZR_VyrnShapeLibrary letters(font);
  EXPECT_EQ(letters.GetDisplayShape(0)->GetCharacter(), u'!');
  // Counted on from the exclamation mark, 33 + 85 = 118 is the code of v, so no character between
  // them is left out.
  EXPECT_EQ(letters.GetDisplayShape(85)->GetCharacter(), u'v');
  // At first the count is an upper limit. Asking for a shape beyond the end brings it down to the
  // real number, so the old value has to be read before that.
  const std::size_t atMost = letters.GetDisplayCount();
  EXPECT_FALSE(letters.GetDisplayShape(atMost));
  EXPECT_LT(letters.GetDisplayCount(), atMost);
  EXPECT_TRUE(letters.GetDisplayShape(letters.GetDisplayCount() - 1));

  const CZR_Path file = GetAppFolders()[AppFolder::MyFonts] / "Mine.vyrnfont";
  ASSERT_TRUE(CZR_VyrnPublishItem::FromFile(font.GetPath()).value().Export(file, "Me"));
  ASSERT_TRUE(CZR_VyrnMyLibraryManager(Library::Fonts).AddFile(file));
  // SetExtension changes the path it is called on, hence the copy. After export and import, the
  // font can be loaded from a .ttf file of the same name.
  EXPECT_TRUE(font.SetFontFile(CZR_Path(file).SetExtension("ttf")));
}
