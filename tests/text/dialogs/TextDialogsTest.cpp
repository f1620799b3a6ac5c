// The windows of texts.
#include <QApplication>
#include <QComboBox>
#include <QPushButton>
#include <QTimer>
#include <QTreeView>

#include "core/files/VyrnAppFolders.h"
#include "document/DocumentHooks.h"
#include "document/Report.h"
#include "document/undo/UndoManager.h"
#include "project/ProjectPageCodec.h"
#include "tests/canvas/MatWindow.h"
#include "tests/text/Letters.h"
#include "tests/ui/Modal.h"
#include "text/SelectionText.h"
#include "text/TextItems.h"
#include "text/dialogs/FontLists.h"
#include "text/dialogs/VyrnFontMissingDialog.h"
#include "text/dialogs/VyrnFontPreviewDialog.h"
#include "text/dialogs/VyrnProjectInfoPane_Fonts.h"
#include "text/dialogs/VyrnTextJustificationDialog.h"

namespace {

class TextDialogs : public testing::Test, public MatWindow {
 protected:
  TextDialogs() {
    ZR_DocumentHooks().codec = ZR_MakePageCodec;
    ZR_DocumentHooks().textItem = ZR_MakeTextItem;
    ZR_TextStyle() = CZR_VyrnTextStyle({.font = InstalledFont(), .size = 0.5});
    ZR_TypeText(*GetCurrentPage(), "a b\nc d e", TextKind::Straight);
  }
  CZR_VyrnObjectGroupText& Text() { return *ZR_GetSingleText(GetCurrentPage()->GetSelection()); }
};

}  // namespace

TEST_F(TextDialogs, PreviewsOfJustificationLeaveNoTraceAndOkIsOneStep) {
  ZR_SetTextSetting(GetCurrentPage(), TextSetting::Justify, double(Justify::Full));
  const std::string before = ZR_ReportDocument(document);
  for (const Code answer : {"not!"_code, "ok  "_code}) {
    InNextDialog(
        [&](QWidget* dialog) {
          EXPECT_FALSE(FindShown(dialog, "eWid"_code));
          ChooseItem(FindShown(dialog, "mWid"_code), int(CZR_VyrnTextJustifySettings::Custom));
          ChooseItem(FindShown(dialog, "mAdj"_code), int(CZR_VyrnTextJustifySettings::CharSize));
          Enter(FindShown(dialog, "eWid"_code), "8");
          Click(FindShown(dialog, "bUpd"_code));
          EXPECT_NEAR(Text().GetWidth(), 8, 0.5);
          ChooseItem(FindShown(dialog, "mAdj"_code), int(CZR_VyrnTextJustifySettings::Word));
          Enter(FindShown(dialog, "eWid"_code), "5");
        },
        answer);
    CZR_VyrnTextJustificationDialog::Run(*this);
    EXPECT_EQ(Text().GetLetter(0).GetLetterStyle().size, 0.5);
    if (answer == "ok  "_code) {
      EXPECT_NEAR(Text().GetWidth(), 5, 0.1);
      document.GetUndoManager().Undo();
    }
    EXPECT_EQ(ZR_ReportDocument(document), before);
  }
}

TEST_F(TextDialogs, ThePreviewGivesTheOneFontThatIsClickedOrKeyed) {
  ZR_FontList().Load({});
  InNextDialog(
      [](QWidget* dialog) {
        QWidget* const grid = FindShown(dialog, "uStv"_code);
        const auto click = [grid](double x) { ClickAt(grid, {x, 30}); };
        const QWidget* const apply = FindShown(dialog, "bChn"_code);
        click(grid->width() - 1);  // right of the last column
        EXPECT_FALSE(apply->isEnabled());
        click(140);
        click(306);
        EXPECT_FALSE(apply->isEnabled());
        for (const int key : {Qt::Key_Down, Qt::Key_Right, Qt::Key_Up, Qt::Key_Left, Qt::Key_Space}) Press(grid, key);
      },
      "bChn"_code);
  CZR_VyrnFontPreviewDialog::Run(*this);
  EXPECT_EQ(Text().GetLetter(4).GetLetterStyle().font.GetName(), ZR_FontList().GetList()[1].GetName());
}

TEST_F(TextDialogs, TheInformationCountsLettersByFontAndPage) {
  CZR_VyrnPage& second = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  second.AddObject(ZR_MakeText("xyz", {.font = InstalledFont("Liberation Serif")}, TextKind::Vertical));
  document.SetCurrentPage(&second);
  CZR_VyrnProjectInfoPane_Fonts pane(document);
  ASSERT_TRUE(pane.CreateWindow(pane.kLayout));
  const QAbstractItemModel& rows = *static_cast<QTreeView*>(pane.GetNative().FindWidget("lvSz"_code))->model();
  EXPECT_EQ(rows.rowCount(), 1);
  EXPECT_EQ(rows.index(0, 1).data(), "3");
  ChooseItem(pane.GetNative().FindWidget("mPag"_code), 0);
  EXPECT_EQ(rows.rowCount(), 2);
}

TEST_F(TextDialogs, AMissingFontStaysUnlessItIsReplaced) {
  ZR_FontList().Load({});
  CZR_VyrnObjectGlyph& letter = Text().GetLetter(0);
  letter.Restore('a', {.font = {CZR_VyrnFontRef::Source::System, "Liberation Sans Wide"}}, letter.GetMetrics());
  for (const Code answer : {"not!"_code, "bIgA"_code, "bRep"_code}) {
    InNextDialog(
        [](QWidget* dialog) {
          EXPECT_TRUE(static_cast<QPushButton*>(FindShown(dialog, "not!"_code))->isDefault());
          EXPECT_EQ(static_cast<QComboBox*>(FindShown(dialog, "mFnt"_code))->currentText().toStdString(),
                    "Liberation Sans");
        },
        answer);
    EXPECT_EQ(ZR_AskForMissingFonts(document), answer == "bRep"_code);
    EXPECT_EQ(letter.GetLetterStyle().font.IsMissing(), answer != "bRep"_code);
  }
  EXPECT_EQ(letter.GetLetterStyle().font.GetName(), CZR_String("Liberation Sans"));
}

// Or the project that uses it would ask for it on the next day.
TEST_F(TextDialogs, ALoadedFontIsKeptOnceInMyFonts) {
  ASSERT_TRUE(GetAppFolders().CreateFolders());
  const CZR_Path& kept = GetAppFolders()[AppFolder::MyFonts];
  const CZR_Path loaded = CZR_Path().SetInTemporaryFolder("Stems.ttf");
  ASSERT_TRUE(ZR_InitTemporaryFolder());
  ASSERT_TRUE(CZR_Path("tests/text/fixtures/Stems.ttf").CopyFileTo(loaded, true));
  QTimer confirm;
  QObject::connect(&confirm, &QTimer::timeout, [] {
    if (QWidget* const message = QApplication::activeModalWidget()) message->findChild<QPushButton*>()->click();
  });
  confirm.start(10);
  EXPECT_TRUE(ZR_AddFontFiles({loaded}));
  EXPECT_TRUE(ZR_AddFontFiles({loaded}));
  EXPECT_EQ(kept.GetChildPaths().size(), 1u);
  loaded.DeleteFile();
  ZR_FontList().Load({kept});
  EXPECT_TRUE(ZR_FontList().FindByName("Stem Test Regular"));
}

// Installed at home, loaded from the stick at the office: it goes by other names there.
TEST_F(TextDialogs, AMissingFontIsKnownAgainWhenItsFileIsLoaded) {
  ZR_FontList().Load({});
  const CZR_VyrnFontRef missing(CZR_VyrnFontRef::Source::System, CZR_String("StemTest"));
  CZR_VyrnObjectGlyph& letter = Text().GetLetter(0);
  letter.Restore('a', {.font = missing, .size = 0.5}, letter.GetMetrics());
  const std::vector<CZR_DoubleRect> before = LettersIn(Text());
  ASSERT_TRUE(ZR_FontList().AddFontFile(CZR_Path("tests/text/fixtures/Stems.ttf")));
  EXPECT_FALSE(ZR_AskForMissingFonts(document)) << "nothing to ask, nothing to save";
  const CZR_VyrnFontRef& font = letter.GetLetterStyle().font;
  EXPECT_FALSE(font.IsMissing());
  EXPECT_EQ(font.GetName(), missing.GetName());
  EXPECT_EQ(font.GetSource(), missing.GetSource()) << "lines are as high as at home";
  EXPECT_TRUE(StandAlike(before, LettersIn(Text())));
}
