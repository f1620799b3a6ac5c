// The library and the store in the running program.
#include <QAbstractButton>
#include <QMimeData>
#include <QTabWidget>
#include <QTest>
#include <QTextBrowser>
#include <QTreeView>
#include <ctime>

#include "app/WorkspaceLayouts.h"
#include "core/codec/Base64.h"
#include "core/files/VyrnAppFolders.h"
#include "core/settings/VyrnAppSettings.h"
#include "core/threads/MainQueue.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/VyrnObjectCanvas.h"
#include "draw/Image.h"
#include "generators/VyrnPatternFill.h"
#include "library/dialogs/Dialogs.h"
#include "library/dialogs/LibraryWindow.h"
#include "library/dialogs/Placing.h"
#include "tests/core/WebServer.h"
#include "tests/driver/Disk.h"
#include "tests/driver/Widgets.h"
#include "tests/every/Program.h"
#include "tests/formats/craft/Samples.h"
#include "tests/library/Shelf.h"
#include "tests/ui/Input.h"
#include "tests/ui/Modal.h"
#include "text/VyrnObjectGroupText.h"
#include "ui/qt/ForeignHtml.h"
#include "workspace/NewLooks.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class InTheLibrary : public testing::Test {
 protected:
  InTheLibrary() {
    Program::Get().CloseAll();
    window.NewDocument();
    ZR_CloseLibraryWindow();
    ZR_SetLibraryFrame({0, 0, 700, 300});
  }
  ~InTheLibrary() override {
    ZR_CloseLibraryWindow();
    ZR_Settings<GeneralSettings>().store_address.clear();
  }

  std::string Run(const std::string& script, const std::function<void()>& then = {}) {
    const std::string said = program.Run(script, then);
    EXPECT_THAT(said, testing::Not(testing::ContainsRegex("fail|fault"))) << script;
    return said;
  }
  QWidget* Find(Code code) { return ZR_FindControl(nullptr, code); }
  void ShowTab(int tab) {
    if (!ZR_IsLibraryWindowShown()) Run("command mWlb");
    qobject_cast<QTabWidget*>(Find("uMyb"_code))->setCurrentIndex(tab);
    QApplication::processEvents();
  }
  static QPoint Cell(int index) { return {27 + 50 * index, 27}; }
  std::string InMenu(int cell, const std::string& answers) {
    return Run(answers, [=, this] { QTest::mouseClick(Find("uThm"_code), Qt::RightButton, {}, Cell(cell)); });
  }
  QTextBrowser& Browser() { return *qobject_cast<QTextBrowser*>(Find("uWeb"_code)); }
  int PictureWidth(const std::string& link) {
    return Browser().document()->resource(QTextDocument::ImageResource, QUrl(link.c_str())).value<QImage>().width();
  }
  CZR_VyrnPage& Page() { return *window.GetCurrentPage(); }
  std::span<const ObjectPtr> Objects() { return Page().GetRoot().GetChildren(); }

  Program& program = Program::Get();
  CZR_VyrnWorkspaceDialog& window = program.GetWindow();
  const CZR_Path home = CZR_Path(std::getenv("HOME"));
};

}  // namespace

TEST_F(InTheLibrary, EachClickOrDropMakesObjectsOfTheirOwn) {
  ShowTab(0);
  QWidget* const grid = Find("uThm"_code);
  QTest::mouseClick(grid, Qt::LeftButton, {}, Cell(0));
  QTest::mouseClick(grid, Qt::LeftButton, {}, Cell(0));
  QTest::mouseDClick(grid, Qt::LeftButton, {}, Cell(0));  // only the second half of one
  QTest::mouseClick(grid, Qt::LeftButton, Qt::ControlModifier, Cell(1));
  ASSERT_EQ(Objects().size(), 2u);
  const Entries stars = ZR_Library(Library::Designs).Search("Star");
  const DragContent drag = ZR_MakeDragContent({stars[0], stars[1]});
  const Point at = window.GetMatView().GetGeometry().DocToView({3, 4});
  ASSERT_TRUE(window.GetMatView().OnDrop({.at = at, .type = drag.type, .data = drag.data}));
  ASSERT_EQ(Objects().size(), 4u);
  EXPECT_NEAR(Objects()[3]->GetPosition().x, 3 + Objects()[2]->GetWidth() / 2, 0.05);  // the first hangs by its middle
  Run("command undV");
  EXPECT_EQ(Objects().size(), 2u);

  ShowTab(1);
  for (const int row : {0, 1}) ClickAt(Find("uThm"_code), Cell(row).transposed());
  EXPECT_EQ(ZR_AsTextObject(Objects().back().get())->GetChildren().size(), 2u);

  Run("save \"" + (ZR_Library(Library::Projects).GetOwnFolder() / "a.vyrp5").GetPath() + "\"\ncommand clos");
  ShowTab(2);
  ClickAt(Find("uThm"_code), Cell(0));
  ASSERT_TRUE(window.GetCurrentPage());
  EXPECT_EQ(Objects().size(), 3u);
}

// As for a laser, which engraves what is filled.
TEST_F(InTheLibrary, BasicShapesAndPuzzlesAreLinesWhereNewShapesAre) {
  ZR_BeginShapesFor(*window.GetDocument(), true);
  ShowTab(0);
  QTest::mouseClick(Find("uThm"_code), Qt::LeftButton, {}, Cell(0));
  Run("answer \"ok  \"\ncommand mOPz");
  ASSERT_EQ(Objects().size(), 2u);
  for (const ObjectPtr& object : Objects()) {
    EXPECT_EQ(object->GetFillType().value, FillType::None);
    EXPECT_EQ(object->GetStrokeColor().value, CZR_Color(StandardColor::Red));
  }
}

TEST_F(InTheLibrary, AnImportedDesignIsTaggedRenamedAndDeleted) {
  CZR_VyrnMyLibraryManager& library = ZR_Library(Library::Designs);
  const std::string add =
      "click bAdf\nset mCat 1\nset eKy2 boxy\nanswer ok\nset file " + Put(home / "box.svg").GetPath() + "\nanswer ok";
  ShowTab(0);
  const auto openMenu = [this] { Click(Find("bMym"_code)); };
  Run("answer mLIm\n" + add, openMenu);
  EXPECT_THAT(Run("answer mLIm\n" + add + "\nanswer bRep", openMenu), HasSubstr("Replace"));
  EXPECT_THAT(Titles(library.Search("boxy")), ElementsAre("box"));

  const EntryPtr box = library.Search("boxy")[0];
  Tags tags = box->design.tags;
  tags.category = "Of an earlier version";
  ASSERT_TRUE(library.SetTags(*box, tags));
  Click(Find("bRel"_code));
  InMenu(0, "answer mFav");
  InMenu(0, "answer mEtg\nset eTit Crate\nset eArt \"\"\nset eDes \"\"\nanswer ok");
  EXPECT_THAT(InMenu(0, "answer mRen\nset eNam ../x\nanswer ok\nanswer ok\nset eNam crate\nanswer ok"),
              HasSubstr("slash"));
  const Entries favorites = Load(library, FolderKind::Favorites);
  ASSERT_THAT(Titles(favorites), ElementsAre("crate")) << "the title follows the name";
  EXPECT_EQ(favorites[0]->design.tags.category, tags.category);
  EXPECT_EQ(favorites[0]->path, library.GetOwnFolder() / "crate.vyrn");
  Run("open \"" + favorites[0]->path.GetPath() + "\"");
  EXPECT_EQ(Objects().size(), 1u);
  InMenu(0, "answer mDel");
  EXPECT_THAT(Output({"trash-list"}), HasSubstr("crate.vyrn"));
  EXPECT_THAT(program.Run("open " + Put(home / "other.vyrn", "\x01\x02").GetPath()), HasSubstr("in a form"));
}

TEST_F(InTheLibrary, EachPageOfAFileBecomesADesign) {
  ShowTab(0);
  const std::string file = Put(home / "cards.mtc", MtcSample(7)).GetPath();
  Run("answer mLIm\nclick bAdf\nset mCat 1\nanswer ok\nset file " + file + "\nanswer ok",
      [this] { Click(Find("bMym"_code)); });
  EXPECT_THAT(Titles(ZR_Library(Library::Designs).Search("cards")),
              testing::UnorderedElementsAre("cards", "cards 2", "cards 3"));
  Run("open \"" + ZR_Library(Library::Designs).Search("cards")[0]->path.GetPath() + "\"");
  EXPECT_TRUE(ZR_IsFromFile(*Objects().back()));
}

TEST_F(InTheLibrary, FoldersAreMadeFilledLinkedAndDeleted) {
  const CZR_Path own = home / "chosen", far = Put(home / "far/moon.svg").GetFolder();
  ASSERT_TRUE(own.CreateFolder());
  ShowTab(0);
  ZR_Settings<GeneralSettings>().user_library_path = own.GetPath();
  window.Changed(Change::Settings);
  Run("command mZmf\nset lvFl chosen\ncommand mZmf");
  const auto press = [this](Code button, const std::string& answers) {
    return Run(answers, [=, this] { Click(Find(button)); });
  };
  press("bFad"_code, "set eNam new\nanswer ok");
  press("bAdd"_code, "set file " + Put(home / "sun.svg").GetPath() + "\nanswer ok");
  EXPECT_TRUE((own / "new/sun.svg").FileExists());
  EXPECT_THAT(InMenu(0, "answer mMov\nset file ~/chosen/new\nanswer ok"), HasSubstr("could not be moved"));
  InMenu(0, "answer mMov\nset file ~/chosen\nanswer ok");
  EXPECT_TRUE((own / "sun.svg").FileExists());

  press("bFad"_code, "click cLnk\nclick bLnk\nanswer ok\nanswer ok\nset file ~/far\nanswer ok");
  EXPECT_THAT(Titles(ZR_Library(Library::Designs).Search("moon")), testing::Contains("moon"));
  press("bFdl"_code, "answer ok");
  EXPECT_FALSE((own / "new/far").FileExists());
  EXPECT_TRUE((far / "moon.svg").FileExists());
  ZR_Settings<GeneralSettings>().user_library_path.clear();
}

TEST_F(InTheLibrary, AFolderOnAServerThatHasGoneIsWaitedFor) {
  const CZR_Path moon = Put(home / "server/moon.svg");
  ShowTab(0);
  ZR_Settings<GeneralSettings>().user_library_path = moon.GetFolder().GetPath();
  window.Changed(Change::Settings);
  Run("command mZmf\nset lvFl server\ncommand mZmf");
  const DragContent drag = ZR_MakeDragContent({CZR_VyrnFileEntry::FromFile(moon)});
  const std::function<void()> kWays[] = {
      [&] { QTest::mouseClick(Find("uThm"_code), Qt::LeftButton, {}, Cell(0)); },
      [&] { QTest::mouseClick(Find("uThm"_code), Qt::RightButton, {}, Cell(0)); },
      [&] { Click(Find("bFad"_code)); },
      [&] { window.GetMatView().OnDrop({.type = drag.type, .data = drag.data}); },
  };
  ZR_SetDiskTrouble(DiskTrouble::Silent, moon.GetFolder().GetPath());
  for (std::size_t way = 0; way < std::size(kWays); ++way)
    EXPECT_THAT(Run(way == 1 ? "answer mRen\nanswer not!" : "answer not!", kWays[way]), HasSubstr("Waiting")) << way;
  EXPECT_THAT(ZR_TakeFrozen(), testing::IsEmpty());
  ZR_SetDiskTrouble(DiskTrouble::None);
  ZR_Settings<GeneralSettings>().user_library_path.clear();
}

TEST_F(InTheLibrary, DesignsFallOnFoldersAndRowsHaveTheirMenu) {
  CZR_VyrnMyLibraryManager& library = ZR_Library(Library::Designs);
  const CZR_Path file = Put(library.GetDownloadsFolder() / "comet.svg"), moved = library.GetOwnFolder() / "comet.svg";
  ShowTab(0);
  const auto dropOn = [&](const char* folder) {
    const auto& tree = *qobject_cast<QTreeView*>(Find("lvFl"_code));
    const QPoint at =
        tree.visualRect(tree.model()->match(tree.model()->index(0, 0), Qt::DisplayRole, folder).value(0)).center();
    const DragContent drag = ZR_MakeDragContent({CZR_VyrnFileEntry::FromFile(file)});
    QMimeData data;
    data.setData(drag.type.c_str(), QByteArray::fromStdString(std::string(ZR_AsText(drag.data))));
    QDragEnterEvent enter(at, Qt::CopyAction, &data, Qt::LeftButton, {});
    QDropEvent drop(at, Qt::CopyAction, &data, Qt::LeftButton, {});
    return Run("", [&] {
      QApplication::sendEvent(tree.viewport(), &enter);
      QApplication::sendEvent(tree.viewport(), &drop);
      RunPosted();
    });
  };
  EXPECT_THAT(dropOn("Recent Downloads"), HasSubstr("cannot be moved into"));
  EXPECT_THAT(dropOn("Design Downloads"), HasSubstr("Not all"));
  EXPECT_EQ(dropOn("Favorites"), "");
  EXPECT_EQ(dropOn("My Designs"), "");
  EXPECT_EQ(Load(library, FolderKind::Favorites).at(0)->path, moved);

  ASSERT_TRUE(ZR_SetControl(Find("lvFl"_code), "Favorites (1)") && ZR_SetControl(Find("rViw"_code), "0"));
  Run("answer mDel", [this] {
    QWidget* const rows = qobject_cast<QTreeView*>(Find("lvTh"_code))->viewport();
    QTest::mouseClick(rows, Qt::RightButton, {}, {9, 9});
    QContextMenuEvent menu(QContextMenuEvent::Mouse, {9, 9}, rows->mapToGlobal(QPoint(9, 9)));
    QApplication::sendEvent(rows, &menu);
    RunPosted();
  });
  EXPECT_FALSE(moved.FileExists());
  EXPECT_TRUE(Objects().empty());
}

TEST_F(InTheLibrary, InstructionsReachOnlyTheirOwnPagesAndPictures) {
  const std::string outside = Put(home / "outside.png", ZR_AsText(*CZR_Image(9, 9, 24).EncodePng())).GetPath();
  const CZR_Path file = home / "box.vyrn";
  ASSERT_TRUE(ZR_WriteDesignFile(
      file, {.items = {{"", "a.svg"}}, .help = {"index.html", "step 2.html", "a b.png"}},
      {{"a.svg", ZR_AsBytes(kSquare)},
       {"index.html", ZR_AsBytes("Fold<img src='a%20b.png'><img src='" + outside + "'><img src='/dev/zero'>")},
       {"step 2.html", ZR_AsBytes("Glue")},
       {"a b.png", *CZR_Image(4, 2, 24).EncodePng()}}));
  ZR_ShowInstructions(*CZR_VyrnFileEntry::FromFile(file));
  EXPECT_EQ(PictureWidth("a%20b.png"), 4);
  EXPECT_EQ(PictureWidth(outside), 1);
  for (const std::string& link : {std::string("step%202.html#top"), outside, "file://" + outside}) {
    emit Browser().anchorClicked(QUrl(link.c_str()));
    EXPECT_EQ(Browser().toPlainText(), "Glue") << link;
  }
}

// Each would keep Qt busy for minutes.
TEST_F(InTheLibrary, InstructionsOpenAtOnceWhateverTheirPageHolds) {
  const CZR_Path file = home / "much.vyrn";
  const auto repeat = [](std::string_view text, int times) {
    std::string all;
    for (int i = 0; i < times; ++i) all += text;
    return all;
  };
  for (const std::string& before :
       {repeat("<table width='100%'><tr><td>", 30), repeat("<table><tr><td>", 20'000), repeat("<div>", 30'000),
        repeat("<b><i>", 50'000), repeat("<ul><li>", 20'000), repeat("<li>a", 30'000), repeat("<div></font>", 20'000),
        "<table>" + repeat("<tr><td>", 1000) + "<tr>" + repeat("<td>", 1000), repeat("<!--", 100'000) + "-->",
        " " + repeat("<", 150'000) + " ", " " + repeat("a", 150'000) + " ",
        std::string("<table border=1 cellpadding=2000000000><tr><td style='padding:2000000000px'>")}) {
    const std::string page = "<p>Fold" + before + "Glue";
    ASSERT_TRUE(ZR_WriteDesignFile(file, {.items = {{"", "a.svg"}}, .help = {"index.html"}},
                                   {{"a.svg", ZR_AsBytes(kSquare)}, {"index.html", ZR_AsBytes(page)}}));
    const std::clock_t start = std::clock();
    ZR_ShowInstructions(*CZR_VyrnFileEntry::FromFile(file));
    Browser().grab();
    EXPECT_LT(std::clock() - start, 10 * CLOCKS_PER_SEC) << before.substr(0, 40);
    EXPECT_THAT(Browser().toPlainText().toStdString(), AllOf(HasSubstr("Fold"), HasSubstr("Glue")));
  }
}

TEST(ForeignHtml, IsTakenOverWithoutItsLook) {
  const std::pair<const char*, const char*> kCases[] = {
      {"<!DOCTYPE html><head><title>x</title><style>p {}</style></head><H1 style='margin:9in'>Box</H1>",
       "<h1>Box</h1>"},
      {"<p class=a>Cut<p>3 < 4 &amp; <font size=7><strong>fold</strong></font>",
       "<p>Cut</p><p>3 &lt; 4 &amp; <b>fold</b></p>"},
      {"<ol type=a><li>One<ul><li>Two</ul><li>Three</ol>", "<ol><li>One<ul><li>Two</li></ul></li><li>Three</li></ol>"},
      {"<a href='b.html' onclick=x()>On</a><img width=9 src=a.png alt='a > b'>",
       "<a href=\"b.html\">On</a><img src=\"a.png\">"},
      {"<table border=1><tr><th>Side<td colspan=9>Two</td></tr><tr><td>a</table>b",
       "<table><tr><th>Side<td>Two<tr><td>a</table>b"},
  };
  for (const auto& [page, taken] : kCases) EXPECT_EQ(ZR_TakeForeignHtml(page).toStdString(), taken);
}

TEST_F(InTheLibrary, ASavedLayoutKeepsItsFrame) {
  ShowTab(0);
  ZR_SetLibraryFrame({2, 40, 396, 350});  // at scale 2 the screen is 400 x 400
  const long layout = kFirstSavedLayout + std::ssize(ZR_Settings<WindowSettings>().workspaces);
  ZR_Settings<WindowSettings>().workspaces.push_back(ZR_CaptureWindows(window));
  ZR_SetLibraryFrame({0, 0, 700, 300});
  Run("command mWlb");
  ZR_ArrangeWindows(window, layout);
  ZR_Settings<WindowSettings>().workspaces.pop_back();
  EXPECT_TRUE(ZR_IsLibraryWindowShown());
  const WindowFrame frame = ZR_GetLibraryFrame();
  EXPECT_EQ(std::tie(frame.x, frame.y, frame.width, frame.height), std::tuple(2, 40, 396, 350));
}

TEST_F(InTheLibrary, DrawingsGetTheirThumbnailsWhileTheUserGoesOn) {
  const CZR_Path folder = ZR_Library(Library::Designs).GetOwnFolder() / "Green";
  folder.CreateFolder();
  CZR_Image green(9, 9, 24);
  green.FillPacked(0x00FF00);
  const CZR_String picture = ZR_Base64Encode(ZR_AsText(green.EncodePng().value()));
  for (int i = 0; i < 40; ++i) {
    (folder / ZR_FormatText("%d.svg", i))
        .WriteWholeFile("<svg><image href='data:image/png;base64," + picture + "'/></svg>");
  }
  const auto countWorkingCopies = [] { return GetAppFolders()[AppFolder::Assets].GetChildPaths().size(); };
  const std::size_t workingCopies = countWorkingCopies();
  ShowTab(0);
  const auto becomesGreen = [this](QWidget* view, QPoint at) {
    const auto isGreen = [&] { return view->grab({at, QSize(1, 1)}).toImage().pixelColor(0, 0) == Qt::green; };
    return QTest::qWaitFor(isGreen, 20'000);
  };
  for (int i = 0; i < 2; ++i) {  // what was begun for the first showing is dropped
    ZR_Library(Library::Designs).m_OnChange.Fire(folder);
    Find("uThm"_code)->grab();
  }
  EXPECT_TRUE(becomesGreen(Find("uThm"_code), Cell(1)));
  Find("rViw"_code)->findChild<QAbstractButton*>()->click();
  EXPECT_TRUE(becomesGreen(qobject_cast<QAbstractScrollArea*>(Find("lvTh"_code))->viewport(), {18, 16}));
  EXPECT_EQ(countWorkingCopies(), workingCopies);
  folder.DeleteFolder(true);
}

TEST_F(InTheLibrary, AnUnpackedCollectionIsShown) {
  Put(home / "pack/Roses_3DSVG/rose.svg");
  Output({"cmake", "-E", "chdir", (home / "pack").GetPath(), "cmake", "-E", "tar", "c", "../a.zip", "--format=zip",
          "Roses_3DSVG"});
  ShowTab(0);
  Run("open ~/a.zip");
  EXPECT_TRUE((ZR_GetCollectionFolder("3DSVG") / "Roses_3DSVG/rose.svg").FileExists());
  ClickAt(Find("uThm"_code), Cell(0));
  ASSERT_EQ(Objects().size(), 1u);
  EXPECT_NEAR(Objects()[0]->GetWidth(), 2, 1e-3);
  ZR_GetCollectionFolder("3DSVG").DeleteFile();
  EXPECT_THAT(Run("", [this] { ClickAt(Find("uThm"_code), Cell(0)); }), HasSubstr("has gone"));
}

TEST_F(InTheLibrary, APatternIsOneStepOrNone) {
  ASSERT_TRUE(CZR_Image(4, 2, 24).SavePng(home / "tile.png"));
  program.OpenSample({"ring"});
  const std::string before = program.Report();
  const std::string choose = "set uMyb 1\nclick bAdd\nset eRot 30\nclick cMir\nclick bPrv\nclick bPrv\nanswer ";
  Run(choose + "not!\nset file ~/tile.png\nanswer ok\ncommand mFpt");
  EXPECT_EQ(program.Report(), before);
  Run(choose + "ok\nset file ~/tile.png\nanswer ok\ncommand mFpt");
  const CZR_VyrnPatternFill* const fill = CZR_VyrnPatternFill::Of(*Page().GetSelection().GetObjects().front());
  ASSERT_TRUE(fill);
  EXPECT_EQ(fill->GetLayout(), (PatternLayout{.rotation = 30, .mirrorH = true}));
  EXPECT_EQ(fill->GetPicture()->GetWidth(), 4);
  Run("command undV");
  EXPECT_EQ(program.Report(), before);

  Run("set uMyb 0\nset lvFl \"My Patterns\"\nclick bAdd\nset rViw 0\nset lvTh 0\nanswer ok\nset file "
      "~/tile.png\nanswer ok\ncommand mFpt");
  EXPECT_EQ(CZR_VyrnPatternFill::Of(*Page().GetSelection().GetObjects().front())->GetSource().file,
            ZR_Library(Library::Patterns).GetOwnFolder() / "tile.vyrnpat");
}

TEST_F(InTheLibrary, ASizedTemplateIsKept) {
  const auto canvas = [this] { return static_cast<const CZR_VyrnObjectCanvas*>(Page().GetCanvasBackground().get()); };
  Run("set rViw 0\nset lvTh 2\nset mViw 1\nset mSiz 1\nset ePsX 1\nclick cMir\nanswer ok\ncommand bCvs");
  Run("command undV");
  EXPECT_FALSE(canvas());
  Run("command redV\nsave ~/shirt.vyrp5\ncommand clos\nopen ~/shirt.vyrp5");
  ASSERT_TRUE(canvas());
  EXPECT_EQ(canvas()->GetName().value + canvas()->GetCanvasSource().viewName, "T-shirtBack");
  EXPECT_NEAR(canvas()->GetWidth(), 10, 1e-3);
  EXPECT_NEAR(canvas()->GetHeight(), 12, 1e-3);
  Run("set mSiz 0\nset eAng 90\nanswer ok\ncommand bCvs");
  EXPECT_NEAR(canvas()->GetWidth(), 11, 1e-3);
  Run("click bRem\nanswer ok\ncommand bCvs");
  EXPECT_FALSE(canvas());
}

TEST_F(InTheLibrary, TheStoreBringsWhatIsMissing) {
  for (const char* command : {"mLgI", "mSnc", "mBuy", "mDWM", "mShr"})
    EXPECT_THAT(Run("command " + std::string(command)), HasSubstr("No store is set up"));
  const std::string design = MakeDesign(7, "Rose");
  const WebServer store([&](const std::string& request) {
    const auto has = [&](const char* text) { return request.find(text) != request.npos; };
    if (has("POST /login")) return WebServer::Answer("token1", has("password=right") ? "200 OK" : "403 No");
    if (!has("Authorization: Bearer token1")) return WebServer::Answer("", "401 No");
    if (has("POST /share")) return WebServer::Answer("", has("<zandrel") && has("Roses, red") ? "200 OK" : "400 No");
    if (has("GET /store?v=2")) return WebServer::Answer("<h1>Roses</h1><img src='p.png'><a href='order'>Buy</a>");
    if (has("GET /p.png")) return WebServer::Answer(std::string(ZR_AsText(*CZR_Image(4, 2, 24).EncodePng())));
    if (has("GET /order")) return WebServer::Answer("<order><design name='Tulip' kind='svg' address='svg'/></order>");
    if (has("GET /svg")) return WebServer::Answer(std::string(kSquare));
    if (!has("POST /sync")) return WebServer::Answer(design);
    return WebServer::Answer(has("ids=7") ? "<order/>"
                                          : "<order><design id='7' name='Rose' kind='vyrn2' address='7'/></order>");
  });
  Run("set tbPf 2\nset eSto " + store.GetAddress() + "\nanswer ok\ncommand pref");
  const std::string said =
      Run("set eUsr ann\nset ePwd wrong\nanswer ok\nanswer ok\nset ePwd right\nanswer ok\nanswer bDwn\ncommand mSnc");
  EXPECT_THAT(said, HasSubstr("could not be logged in"));
  EXPECT_THAT(Titles(Load(ZR_Library(Library::Designs), FolderKind::RecentDownloads)), ElementsAre("Rose")) << said;
  EXPECT_THAT(Run("set eKy3 \"Roses, red\"\nanswer ok\ncommand mShr"), HasSubstr("has received"));
  EXPECT_EQ(Run("command mBuy"), "");
  EXPECT_THAT(Find("uWeb"_code)->property("plainText").toString().toStdString(), HasSubstr("Roses"));
  EXPECT_EQ(PictureWidth("p.png"), 4);
  Run("", [this] { emit Browser().anchorClicked(QUrl("order")); });
  Run("open " + Put(home / "a.vyrnorder", "<order><design name='Lily' kind='svg' address='svg'/></order>").GetPath());
  EXPECT_THAT(Titles(Load(ZR_Library(Library::Designs), FolderKind::RecentDownloads)),
              testing::UnorderedElementsAre("Rose", "Tulip", "Lily"));
  ZR_AppSettings().share_accounts[0].token = "expired";
  EXPECT_THAT(Run("set eUsr ann\nset ePwd right\nanswer ok\ncommand mSnc"), HasSubstr("Missing"));
  EXPECT_EQ(Run("command mLgI"), "");
  EXPECT_EQ(ZR_AppSettings().share_accounts[0].token, "");
}
