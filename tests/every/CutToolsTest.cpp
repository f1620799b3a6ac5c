// Tiles, weeding and the preview, in the running program.
#include <gmock/gmock.h>

#include <set>

#include "core/settings/groups/PreviewSettings.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/CutPlan.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "library/dialogs/LibraryWindow.h"
#include "print/PageMarks.h"
#include "raster/dialogs/ExportOptionsDialogs.h"
#include "tests/document/objects/Objects.h"
#include "tests/driver/Widgets.h"
#include "tests/every/Program.h"
#include "tests/ui/Modal.h"

namespace {

using testing::HasSubstr;
using testing::Not;

class CutTools : public testing::Test {
 protected:
  CutTools() { program.OpenSample({}); }
  // A script that reports "failed" or "fault" fails the test. The output is dropped, so
  // program.Run is called directly where its text is needed.
  void Run(const std::string& lines) { EXPECT_THAT(program.Run(lines), Not(testing::ContainsRegex("failed|fault"))); }
  // Looked up anew at each call, since NewDocument and OpenSample change the current page; don't
  // hold the reference across them.
  CZR_VyrnPage& Page() { return *window.GetCurrentPage(); }
  // The driver answers what a script opens; this one is ours.
  void Open(Code command, std::function<void(QWidget*)> act) {
    // What to do in the dialog must be registered before the command that opens it. The answer's
    // two spaces fill its code up to four characters.
    InNextDialog(std::move(act), "ok  "_code);
    window.OnCommand(command);
  }

  Program& program = Program::Get();
  // Needs `program`, so it has to be declared after it.
  CZR_VyrnWorkspaceDialog& window = program.GetWindow();
};

TEST_F(CutTools, TilesAreExportedOneByOneAndBecomePagesInOneStep) {
  // A row count that is no number, in a cancelled window, must not leave the page divided.
  Run("set eCol 2\nset eRow words\nanswer not!\ncommand mOTl");
  EXPECT_LE(Page().tiling.tiles.size(), 1u);
  // Three windows are answered: the tiles with bExp, then the file name, then the options. Two
  // columns give two tiles and so two files whose names begin with "tiles".
  Run("set eCol 2\nanswer bExp\nset file ~/tiles.svg\nanswer ok\nanswer ok\ncommand mOTl");
  EXPECT_EQ(Page().tiling.tiles.size(), 2u);
  const auto isTile = [](const CZR_Path& file) { return file.GetFilename().starts_with("tiles"); };
  EXPECT_EQ(std::ranges::count_if(CZR_Path(std::getenv("HOME")).GetChildPaths(), isTile), 2);

  const std::string before = program.Report();
  // The two columns are still set from the run before, so two rows make 2 x 2 = 4 tiles; with the
  // page that was there, the document has 5. One undo must bring the whole report back.
  Run("set eRow 2\nanswer bPag\ncommand mOTl");
  EXPECT_EQ(window.GetDocument()->GetPageCount(), 5u);
  Run("command undV");
  EXPECT_EQ(program.Report(), before);
}

TEST_F(CutTools, StickersLieBetweenTheMarksAndAreExportedWithThem) {
  // Bounds are in 1/96 inch, so the sheet is 816 by 1056, while Box takes inches.
  const CZR_DoubleRect paper{0, 0, 8.5 * 96, 11 * 96};
  std::set<const MarkLayout*> tried;
  for (CZR_VyrnCutter* const cutter : ZR_CutterCatalogue().GetCutters()) {
    // Cutters that share a mark layout are tried once. The check for marks comes first, so a
    // cutter without them does not use up the layout for one that has them.
    if (!cutter->GetSettings().GetRegMarks() || !tried.insert(cutter->GetTraits().markLayout).second) continue;
    SCOPED_TRACE(cutter->GetCompanyName());
    // A copy, because the catalogue's own cutter is changed below; it is put back at the end of
    // the round so that later users of the catalogue find the marks as they were.
    const CZR_VyrnRegMarks usual = *cutter->GetSettings().GetRegMarks();
    ZR_UserCutters().AddUnique(*cutter);
    ZR_UserCutters().SetCurrent(cutter);
    const MarkKind foundBy = cutter->GetSettings().GetMarkKind();
    window.NewDocument({});
    window.AddObjectToPage(Box(3, 3, 5, 5), {Placing::AsItIs});
    EXPECT_FALSE(ZR_HasPrintOnMarks(Page(), ZR_BuildPageMarks(*cutter, Page()).value(), foundBy)) << "as they come";
    cutter->GetSettings().GetRegMarks()->SetOffsetType(MarkOffsetType::InsidePage);
    window.NewDocument({});
    EXPECT_FALSE(window.GetDocument()->GetCutPlan().showsMarks) << "those of the last project";
    window.GetDocument()->GetCutPlan().showsMarks = true;
    // Nine squares of 1.6 inches lie on top of each other at the corner. The command after this
    // has to spread them over the sheet and keep them off the marks.
    for (int i = 0; i < 9; ++i) window.AddObjectToPage(Box(0, 0, 1.6, 1.6), {Placing::AsItIs});
    Run("answer ok\ncommand mONs");
    const BuiltMarks marks = ZR_BuildPageMarks(*cutter, Page()).value();
    EXPECT_FALSE(marks.corners.empty());
    for (const ObjectPtr& sticker : Page().GetRoot().GetChildren()) {
      EXPECT_TRUE(paper.Contains(sticker->GetBounds())) << "it has found no room";
      for (const ObjectPtr& shape : marks.shapes) {
        ZR_VisitDrawnPaths(*shape, [&](const CZR_VyrnPath& path) {
          // The marks' drawn outlines are walked point by point, and none of the points may fall
          // within a sticker's bounds.
          for (const Point at : path.Flatten({.step = 1})) EXPECT_FALSE(sticker->GetBounds().Contains(at));
        });
      }
    }
    EXPECT_FALSE(ZR_HasPrintOnMarks(Page(), marks, foundBy));
    const CZR_DoubleRect mark = marks.shapes.front()->GetBounds();
    // `beside` is where the box's right edge lies from the mark's left edge, in inches: -0.05
    // stops about 1.3 mm short of it, 0.1 reaches 2.5 mm into it. The box starts 0.2 above the
    // mark's top and ends 0.2 below it, so it is level with the mark. The near miss counts as
    // print on the marks just for those found by the cutter; the overlap counts for both ways of
    // finding them.
    const auto add = [&](double beside) {
      const Point at{mark.left / 96 - 0.2 + beside, mark.top / 96 - 0.2};
      window.AddObjectToPage(Box(at.x, at.y, at.x + 0.2, at.y + 0.4), {Placing::AsItIs});
    };
    add(-0.05);
    EXPECT_EQ(ZR_HasPrintOnMarks(Page(), marks, foundBy), foundBy == MarkKind::ByCutter) << "1 mm beside it";
    add(0.1);
    EXPECT_TRUE(ZR_HasPrintOnMarks(Page(), marks, foundBy));

    window.NewDocument({});
    window.GetDocument()->GetCutPlan().showsMarks = true;
    window.AddObjectToPage(Box(0, 0, 1, 1), {Placing::AsItIs});
    // Export options are kept between exports, so they are set back to the defaults before the
    // sheet is written.
    ZR_KeepExportOptions({});
    // From one square the page is filled with copies, held in one group: the first child must have
    // more than five children of its own.
    Run("command sall\ncommand cut \ncommand mPsf\nset file ~/sheet.svg\nanswer ok\nanswer ok\ncommand mExp");
    EXPECT_GT(Page().GetRoot().GetChild(0)->GetChildren().size(), 5u);
    EXPECT_FALSE(ZR_HasPrintOnMarks(Page(), ZR_BuildPageMarks(*cutter, Page()).value(), foundBy)) << "filled";
    const CZR_Path file(std::getenv("HOME") + std::string("/sheet.svg"));
    EXPECT_THAT(std::string(ZR_AsText(*file.ReadWholeFile())), HasSubstr("Reg Marks")) << "as the mat shows them";
    *cutter->GetSettings().GetRegMarks() = usual;
  }
  ZR_UserCutters().Clear();
}

TEST_F(CutTools, ClicksSplitTilesAndLayWeedingLines) {
  // Two clicks on the preview, with bWsv pressed between them, must leave three tiles. The field
  // for the columns is gone by then, as the tiles no longer come from a plain count.
  Open("mOTl"_code, [](QWidget* dialog) {
    Click(FindShown(dialog, "uPrv"_code));
    Click(FindShown(dialog, "bWsv"_code));
    ClickAt(FindShown(dialog, "uPrv"_code), {200, 150});
    EXPECT_FALSE(FindShown(dialog, "eCol"_code));
    ZR_LeavePicture(*dialog, "tiles");
  });
  EXPECT_EQ(Page().tiling.tiles.size(), 3u);

  program.OpenSample({"ring"});
  Open("mOWd"_code, [](QWidget* dialog) {
    QWidget* const preview = FindShown(dialog, "uPrv"_code);
    Click(preview);
    Click(FindShown(dialog, "bWdv"_code));
    Click(preview);  // takes the first one up
    ZR_LeavePicture(*dialog, "weeding");
  });
  // New objects go to the end of the page, so the weeding lines are the last child.
  const CZR_VyrnObject& weeding = *Page().GetRoot().GetChildren().back();
  EXPECT_EQ(weeding.GetPathCount(), 4u) << "the border; above, in and below the ring";
  // The ring begins at 2 and the border lies 0.2 outside it, so the lines start at 1.8.
  EXPECT_NEAR(weeding.GetPosition().x, 2 - 0.2, 1e-6);
  EXPECT_EQ(Page().GetSelection().GetObjects().size(), 2u) << "the ring is moved and cut with its lines";
  EXPECT_EQ(weeding.GetCutDrawType().value, CutDrawType::Cut) << "it might cross the other colours' shapes";
  // A shape drawn right after weeding must not take over the lines' missing fill. It is undone
  // before the ring is weeded again.
  Run("tool 21\npress 6 6\ndrag 7 7\nrelease 7 7\ntool 0");
  EXPECT_NE(Page().GetRoot().GetChildren().back()->GetFillType().value, FillType::None) << "it looks like the lines";
  Run("command undV");
  Page().GetSelection().Clear();
  // The ring is picked by its name, so that it alone is selected when the window opens again.
  Page().GetRoot().Walk([this](CZR_VyrnObject& object) {
    if (object.GetName().value == "ring") Page().GetSelection().Add(object);
    return true;
  });
  // No line is laid this time, so one path, the border, is expected in place of the four from
  // before.
  Open("mOWd"_code, [](QWidget* dialog) { ZR_LeavePicture(*dialog, "weeding again"); });
  EXPECT_EQ(Page().GetRoot().GetChildren().back()->GetPathCount(), 1u) << "a new border has taken its place";
}

TEST_F(CutTools, WeedingLinesThatWereGroupedOrCopiedGiveWayToNewOnes) {
  // Two shapes are drawn, from 1 to 1.5 and from 5 to 5.5, and weeded one after the other. The
  // second weeding must leave the first alone, which gives the two found by name below.
  for (const char* const x : {"1", "5"}) {
    Run(ZR_FormatText("command mDsl\ntool 21\npress %s 1\ndrag %s.5 3\nrelease %s.5 3\ntool 0", x, x, x));
    Run("answer \"ok  \"\ncommand mOWd");
  }
  Page().GetSelection().Clear();
  for (const ObjectPtr& object : Page().GetRoot().GetChildren()) {
    if (object->GetName().value == "<Weeding>") Page().GetSelection().Add(*object);
  }
  ASSERT_EQ(Page().GetSelection().GetObjects().size(), 2u);
  // Copying makes four sets of lines, and some then lie deeper than the top of the page. Weeding
  // everything must replace them all with one.
  Run("command copy\ncommand past\ncommand mObg\ncommand sall\nanswer \"ok  \"\ncommand mOWd");
  std::size_t weedings = 0;
  // Walk also reaches objects inside groups, which a loop over the page's children would miss. The
  // bool adds 1 for a name that fits and 0 otherwise.
  Page().GetRoot().Walk([&](const CZR_VyrnObject& each) { weedings += each.GetName().value.starts_with("<Weeding>"); });
  EXPECT_EQ(weedings, 1u);
  EXPECT_EQ(Page().GetSelection().GetObjects().size(), Page().GetRoot().GetChildren().size());
}

TEST_F(CutTools, ThePreviewFollowsThePageAndGivesTheMatBack) {
  CZR_VyrnControlMatUI& mat = window.GetMatView();
  // The left side of the comma runs first: the view is brought to the same zoom before the picture
  // is taken, or pictures from different moments could not be compared.
  const auto look = [&] { return program.Run("command mZmf"), ZR_FindControl(nullptr, "uPgv"_code)->grab().toImage(); };
  const QImage plain = look();
  // Asking for the preview twice must still leave it on, with the library window hidden.
  Run("command mWlb\ncommand mPrv\ncommand mPrv\nset cNod 0");
  EXPECT_FALSE(ZR_IsLibraryWindowShown());
  const QImage previewed = look();
  EXPECT_NE(previewed, plain);
  EXPECT_FALSE(ZR_FindControl(nullptr, "vQbr"_code)->isEnabled());
  Run("set cNod 1");
  EXPECT_NE(look(), previewed);
  // An edit made while the preview is shown must change the picture, and undoing it must bring
  // back the very same pixels.
  Run("set cNod 0\ncommand sall\ncommand cut");
  EXPECT_NE(look(), previewed);
  Run("command undV");
  EXPECT_EQ(look(), previewed);

  const std::string before = program.Report();
  // The drag ends the preview and does nothing else: the report stays as it was, the disabled
  // control works again and the library window returns. The preview window's place is kept in the
  // settings by then, no longer -1.
  Run("press 1.5 1.5\ndrag 3 3\nrelease 3 3");
  EXPECT_FALSE(mat.IsPreviewing());
  EXPECT_EQ(program.Report(), before);
  EXPECT_TRUE(ZR_FindControl(nullptr, "vQbr"_code)->isEnabled());
  EXPECT_NE(ZR_Settings<PreviewSettings>().preview_window_x, -1);
  EXPECT_TRUE(ZR_IsLibraryWindowShown());
  // Closing the project must end the preview too.
  Run("command mWlb\ncommand mPrv\ncommand clos");
  EXPECT_FALSE(mat.IsPreviewing());
}

}  // namespace
