// The welcome view, and the windows for a new project, its sizes and its notes.
#include <gmock/gmock.h>

#include <QAbstractItemView>
#include <QLabel>
#include <QTest>

#include "app/documents/VyrnRecentFiles.h"
#include "core/files/VyrnAppFolders.h"
#include "core/threads/MainQueue.h"
#include "document/VyrnPage.h"
#include "document/undo/UndoManager.h"
#include "tests/KeptSettings.h"
#include "tests/document/objects/Objects.h"
#include "tests/driver/Widgets.h"
#include "tests/every/Program.h"
#include "tests/ui/Input.h"
#include "tests/ui/Modal.h"
#include "workspace/VyrnCustomMat.h"

namespace {

using namespace testing;

class ProjectWindows : public Test {
 protected:
  ProjectWindows() { CloseAll(); }
  ~ProjectWindows() override {
    CloseAll();
    ZR_CustomMats().mats.clear();
  }

  void CloseAll() {
    Program::Get().CloseAll();
    Run("report");
  }
  std::string Run(const std::string& lines) {
    const std::string printed = Program::Get().Run(lines);
    EXPECT_THAT(printed, Not(AnyOf(HasSubstr("failed"), HasSubstr("fault")))) << lines;
    return printed;
  }
  const DocumentMat& Mat() { return window.GetDocument()->GetMat(); }
  void AddBox(const CZR_Color& color) {
    ObjectPtr box = Box(1, 1, 9, 9);
    box->SetFillColor(color);
    window.AddObjectToPage(std::move(box), {Placing::AsItIs});
  }
  static CZR_Path InHome(const std::string& name) { return CZR_Path(std::getenv("HOME") + ("/" + name)); }

  CZR_VyrnWorkspaceDialog& window = Program::Get().GetWindow();

 private:
  const std::shared_ptr<void> m_settings = KeepSettings();
};

}  // namespace

TEST_F(ProjectWindows, TheWelcomeViewShowsRecentProjectsNewestFirst) {
  ZR_RecentFiles().Clear();
  for (const char* const name : {"gone", "damaged", "red", "blue"}) {
    window.NewDocument();
    AddBox(name == std::string("red") ? CZR_Color(255, 0, 0) : CZR_Color(0, 0, 255));
    Run(ZR_FormatText("save ~/%s.vyrp5", name));
  }
  QWidget* const area = ZR_FindControl(nullptr, "vWel"_code);
  EXPECT_FALSE(area->isVisible());
  ASSERT_TRUE(InHome("gone.vyrp5").DeleteFile() &&
              InHome("damaged.vyrp5").WriteWholeFile("<xml><preview data=\"AAAA\""));
  CloseAll();
  ASSERT_TRUE(area->isVisible());
  ASSERT_TRUE(QTest::qWaitFor([] { return ZR_RecentFiles().GetFiles().size() == 3; }, 60'000));

  QWidget* const thumbs = ZR_FindControl(nullptr, "uThb"_code);
  const auto cell = [](int index) { return QPoint(116 + 216 * index, 110); };
  const auto colorOf = [&](int index) {
    return thumbs->grab().toImage().pixelColor(cell(index) * thumbs->devicePixelRatio());
  };
  ASSERT_TRUE(QTest::qWaitFor([&] { return colorOf(0) != Qt::white && colorOf(1) != Qt::white; }, 60'000));
  ZR_LeavePicture(*window.GetNative().GetWidget(), "welcome");
  EXPECT_GT(colorOf(0).blue(), colorOf(0).red() + 100);
  EXPECT_GT(colorOf(1).red(), colorOf(1).blue() + 100);
  EXPECT_EQ(colorOf(2), Qt::white);

  const QLabel& name = *qobject_cast<QLabel*>(ZR_FindControl(nullptr, "sRnm"_code));
  Run("key Right\nkey Right");
  EXPECT_EQ(name.text(), "red");
  ClickAt(thumbs, cell(3));
  EXPECT_FALSE(window.GetDocument());
  ClickAt(thumbs, cell(1));
  ASSERT_TRUE(window.GetDocument());
  EXPECT_EQ(window.GetDocument()->GetFilePath(), InHome("red.vyrp5"));

  CloseAll();
  Run("click bClr\nreport\nkey Right\nkey Return");
  EXPECT_THAT(ZR_RecentFiles().GetFiles(), IsEmpty());
  EXPECT_FALSE(window.GetDocument());
}

TEST_F(ProjectWindows, RemovedRecoveredDocumentsGoToTheTrash) {
  const auto recovered = [](const char* name) {
    return CZR_Path().SetInFolder(name, GetAppFolders()[AppFolder::Recovery]);
  };
  ASSERT_TRUE(recovered("a.vyrp5").WriteWholeFile("a") && recovered("b.txt").WriteWholeFile("b"));
  Run("answer bRem\ncommand bRec");
  EXPECT_THAT(GetAppFolders()[AppFolder::Recovery].GetChildPaths(), ElementsAre(recovered("b.txt")));
  EXPECT_TRUE(CZR_Path().SetInApplicationSupport("Trash/files/a.vyrp5").FileExists());
}

TEST_F(ProjectWindows, ASizeGivesTheSameMatWhereverItIsChosen) {
  const struct {
    const char *command, *item, *unit, *width, *height;
    Point seen;  // on a vertical mat
  } cases[] = {{"mSz3", "12 × 24 in", "Inches", "12", "24", {12, 24}},
               {"mSz7", "A4, 210 × 297 mm", "cm", "21", "29.7", {8.27, 11.69}},
               {"mSz8", "458 × 305 mm", "mm", "458", "305", {18.032, 12.008}}};
  for (const auto& [command, item, unit, width, height, seen] : cases) {
    const std::string ways[] = {
        ZR_FormatText("command %s", command), ZR_FormatText("set mSiz \"%s\"\nanswer ok\ncommand new", item),
        ZR_FormatText("set mUni %s\nset eWid %s\nset eHei %s\nanswer ok\ncommand new", unit, width, height),
        ZR_FormatText("set mUni mm\nset eMtw \"%s %s\"\nset eMth \"%s %s\"\nanswer ok\ncommand mSz5", width, unit,
                      height, unit)};
    for (const std::string& way : ways) {
      window.NewDocument({});
      Run(way);
      EXPECT_EQ(Mat().GetOrientedMatSize(), seen) << way;
    }
  }
}

TEST_F(ProjectWindows, ALongMatMayLieEitherWay) {
  window.NewDocument({.unit = Unit::Inch});
  ZR_SetMatLimitsOfEdition(1);
  for (const char* const way : {"set mOri Horizontal\nset eWid 100\nset eHei 20", "set mOri Vertical\nset eHei 100"}) {
    Run(way + std::string("\nset eNam Long\nanswer ok\ncommand new"));
    EXPECT_EQ(Mat().GetMatSizeUnits(), (MatSize{100000, 20000})) << way;
  }
  ZR_SetMatLimitsOfEdition(0);
}

TEST_F(ProjectWindows, OkWithoutTypingChangesNothing) {
  for (const Unit unit : {Unit::Inch, Unit::Millimetre, Unit::Centimetre}) {
    NewProject project{.unit = unit};
    project.mat.SetMatSizeUnits({71999, 8269});
    project.mat.SetMaterialSizeUnits({50001, 1003});
    window.NewDocument(project);
    const DocumentMat before = Mat();
    Run("set mUni cm\nset mUni mm\nanswer ok\ncommand mSz5\nanswer ok\ncommand mPz7");
    EXPECT_EQ(Mat(), before);
    Run("set eNam Next\nanswer ok\ncommand new");
    EXPECT_EQ(window.GetDocument()->GetName(), "Next");
    EXPECT_EQ(Unit(window.GetDocument()->displayUnit), unit);
    EXPECT_EQ(Mat().GetMatSizeUnits(), before.GetMatSizeUnits());
  }
}

TEST_F(ProjectWindows, MetricSizesComeBackAsTheyWereTyped) {
  const std::pair<const char*, const char*> cases[] = {
      {"1000", "600"}, {"210", "297"}, {"297", "210"}, {"610.5", "1233.3"}};
  for (const auto& [width, height] : cases) {
    Run(ZR_FormatText("set mUni mm\nset eWid %s\nset eHei %s\nanswer ok\ncommand new", width, height));
    Run("set eMtw 100\nanswer ok\ncommand mPz7");  // the material is smaller
    CloseAll();
    InNextDialog(
        [&](QWidget* dialog) {
          EXPECT_EQ(FindShown(dialog, "eWid"_code)->property("text").toString(),
                    QString("%1 mm").arg(atof(width), 0, 'f', 2));
          EXPECT_EQ(FindShown(dialog, "eHei"_code)->property("text").toString(),
                    QString("%1 mm").arg(atof(height), 0, 'f', 2));
        },
        "not!"_code);
    window.OnCommand("new "_code);
  }
}

TEST_F(ProjectWindows, WhatIsTypedCountsAndWhatIsRefusedIsTold) {
  window.NewDocument({});
  Run("set mSiz \"24 × 24 in\"\nset eWid 12\nanswer ok\ncommand new");
  EXPECT_EQ(Mat().GetOrientedMatSize(), (Point{12, 24}));
  Run("set eMtw 10.5555\nset eMth 30\nanswer ok\ncommand mPz7");
  EXPECT_EQ(Mat().GetOrientedMaterialSize(), (Point{10.555, 24})) << "no larger than the mat";

  const std::string before = Program::Get().Report();
  const std::pair<const char*, const char*> cases[] = {
      {"set eNam \" \"\nanswer ok\ncommand new", "type a name"},
      {"set eHei 300\nanswer ok\ncommand new", "between 1 in and 200 in"},
      {"set eHei 300\nset mOri Horizontal\nanswer ok\ncommand new", "between 1 in and 200 in"},
      {"set mUni cm\nset eMtw 2.5\nanswer ok\ncommand mSz5", "between 2.54 cm and 508 cm"},
      {"set eMtw 5\nclick cSav\nanswer ok\ncommand mSz5", "name for this size"},
      {"set eMth 1.99\nanswer ok\ncommand mPz7", "between 2 in and 40 in"}};
  for (const auto& [lines, told] : cases) {
    EXPECT_THAT(Run(lines), HasSubstr(told));
    EXPECT_EQ(Program::Get().Report(), before) << lines;
  }
}

TEST_F(ProjectWindows, SizesAreNamedReplacedAndRemoved) {
  window.NewDocument({});
  const auto save = [&](const char* name, const char* width, const char* more = "") {
    Run(ZR_FormatText("set eMtw %s\nclick cSav\nset eNam %s\nanswer ok\n%s\ncommand mSz5", width, name, more));
  };
  const auto titles = [] {
    std::vector<std::string> all;
    for (const CZR_VyrnCustomMat& mat : ZR_CustomMats().mats) all.push_back(mat.GetTitle());
    return all;
  };
  save("Card", "5");
  save("Band", "3");
  save("CARD", "6", "answer No!!");
  save("band", "4", "answer ok");
  EXPECT_THAT(titles(), ElementsAre("Card (5 × 12 in)", "Band (4 × 12 in)"));
  Run("set mSiz \"Card (5 × 12 in)\"\nanswer ok\ncommand new");
  Run("set lvSz 0\nclick bRem\nanswer not!\ncommand mSz5");
  EXPECT_THAT(titles(), ElementsAre("Band (4 × 12 in)"));
  EXPECT_EQ(Mat().GetOrientedMatSize(), (Point{5, 12}));
}

TEST_F(ProjectWindows, NotesAreUnsavedChangesAndSurviveTheFile) {
  window.NewDocument({});
  Run("set eTit Lost\nanswer not!\ncommand mWNt\nanswer ok\ncommand mWNt");
  EXPECT_FALSE(window.GetDocument()->GetUndoManager().HasUnsavedChanges());

  const std::string title(2000, 't'), notes = "One <line>\n\n\t\"another\" 🎀 ";
  ZR_PostToMain([&] {
    ZR_SetControl(ZR_FindControl(nullptr, "eTit"_code), title);
    ZR_SetControl(ZR_FindControl(nullptr, "eNot"_code), notes);
    ZR_ClickControl(ZR_FindControl(nullptr, "ok  "_code));
  });
  window.OnCommand("mWNt"_code);
  EXPECT_TRUE(window.GetDocument()->GetUndoManager().HasUnsavedChanges());
  Run("save ~/notes.vyrp5\ncommand clos\nopen ~/notes.vyrp5");
  EXPECT_EQ(window.GetDocument()->projectHelp.title, title);
  EXPECT_EQ(window.GetDocument()->projectHelp.notes, notes);
}

TEST_F(ProjectWindows, ColorsAndStonesAreCountedByPageOrTogether) {
  window.NewDocument({});
  AddBox(CZR_Color(255, 128, 0));
  Run("answer ok\ncommand mOrh\ncommand mPgc");
  AddBox(CZR_Color(255, 0, 0));

  std::vector<std::string> lists;
  ZR_PostToMain([&] {
    QWidget* const dialog = QApplication::activeModalWidget();
    for (const char* const tab : {"Colors", "Rhinestones"}) {
      for (const char* const page : {"2", "All Pages"}) {
        ZR_SetControl(ZR_FindControl(dialog, "tbPr"_code), tab);
        ZR_SetControl(ZR_FindControl(dialog, "mPag"_code), page);
        const QAbstractItemModel& rows =
            *qobject_cast<QAbstractItemView*>(ZR_FindControl(dialog, "lvSz"_code))->model();
        QString text = ZR_FindControl(dialog, "sCnt"_code)->property("text").toString();
        for (int i = 0; i < rows.rowCount() * rows.columnCount(); ++i)
          text += ", " + rows.index(i / rows.columnCount(), i % rows.columnCount()).data().toString();
        lists.push_back(text.toStdString());
        ZR_LeavePicture(*dialog, tab);
      }
    }
  });
  window.OnCommand("mWNt"_code);
  EXPECT_THAT(lists, ElementsAre("2, FF 00 00, 1, FF 80 00, 1", "2, FF 00 00, 1, FF 80 00, 2",
                                 "156, FF 80 00, 3.20 mm, 156", "312, FF 80 00, 3.20 mm, 312"));
}
