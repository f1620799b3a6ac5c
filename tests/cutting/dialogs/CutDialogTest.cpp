// The cut dialog, used as a user does, down to what the cutter gets.
#include "cutting/dialogs/cut/VyrnCutSettings2Dialog.h"

#include <QComboBox>
#include <QLabel>
#include <QSlider>
#include <QTabWidget>
#include <QTextDocumentFragment>

#include "core/files/VyrnAppFolders.h"
#include "core/settings/groups/GeneralSettings.h"
#include "core/xml/XmlWriter.h"
#include "cutting/dialogs/CutTools.h"
#include "cutting/dialogs/VyrnCutUI.h"
#include "cutting/dialogs/cut/PortControls.h"
#include "cutting/dialogs/presets/PresetDialogs.h"
#include "cutting/jobs/TilingEdits.h"
#include "document/cut/PrintedSheet.h"
#include "tests/KeptSettings.h"
#include "tests/cutting/devices/Peer.h"
#include "tests/cutting/devices/Workshop.h"
#include "tests/cutting/dialogs/Messages.h"
#include "tests/cutting/dialogs/Mnemonics.h"
#include "tests/cutting/dialogs/Workspace.h"
#include "tests/ui/Modal.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using Dialog = CZR_VyrnCutSettings2Dialog;

enum Page { General, Layers, Colors, Copies };

QWidget* Find(Code code) { return FindShown(QApplication::activeModalWidget(), code); }
QComboBox& List(Code code) { return *qobject_cast<QComboBox*>(Find(code)); }
void Choose(Code code, int item) { ChooseItem(&List(code), item); }
void Choose(Code code, const char* text) { Choose(code, List(code).findText(text, Qt::MatchContains)); }
void Tick(Code code) { ClickAt(Find(code), {8, Find(code)->height() / 2.}); }
void Turn(Page page) { qobject_cast<QTabWidget*>(Find("tbCt"_code))->setCurrentIndex(page); }
std::string TextOf(Code code) { return Find(code)->property("text").toString().toStdString(); }

// In the window that is about to open, after those of jobs.
void Confirm() {
  ZR_AfterOnMain(1ms,
                 [] { QApplication::activeModalWidget() && Find("ok  "_code) ? Click(Find("ok  "_code)) : Confirm(); });
}

void Drag(QWidget* view, QPointF from, QPointF to) {
  for (const auto& [type, at] :
       {std::pair(QEvent::MouseButtonPress, from), {QEvent::MouseMove, to}, {QEvent::MouseButtonRelease, to}}) {
    QMouseEvent event(type, at, view->mapToGlobal(at), Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
    QApplication::sendEvent(view, &event);
  }
}

struct Shop : Workshop {
  explicit Shop(const char* brand = "kov") : Shop(BrandNamed(brand)) {}
  explicit Shop(const CutterBrand& brand, std::size_t model = SIZE_MAX) : Workshop(brand, model, false) {
    ZR_Settings<GeneralSettings>().show_cut_data_sent_window = false;
  }

  // The user does that, and then presses the button; where the dialog stays, Cancel.
  Code Use(const std::function<void(Dialog&)>& act, Code button = "bCut"_code, Dialog::Form form = Dialog::Tabbed) {
    session.jobs.PrepareFromDocument(page);
    if (session.GetDevice()) session.GetDevice()->SetOpener([this] { return wire.Open(); });
    Dialog dialog(session, form);
    AfterJobs([&] {
      act(dialog);
      Click(Find(button));
      if (dialog.IsVisible()) Click(Find("not!"_code));
    });
    return dialog.Run();
  }

  std::shared_ptr<void> preferences = KeepSettings();
  Messages messages;
  Workspace workspace{document};
  CutSession session{workspace, document, cutter};
};

std::string Saved(const CZR_VyrnCutterSettings& settings) {
  CZR_XmlWriterMemory writer;
  writer.Open();
  settings.WriteModelXml(writer);
  writer.Close();
  return writer.GetText();
}

// The line above the buttons.
std::string TellsOfJob() {
  return QTextDocumentFragment::fromHtml(TextOf("sJob"_code).c_str()).toPlainText().toStdString();
}
void ClickInLine(const char* part) {
  emit qobject_cast<QLabel*>(Find("sJob"_code))->linkActivated(part);
  QApplication::processEvents();
}

}  // namespace

// Two cards have a line in common, which is cut once, and one has a window; a fold is left to another tool. Who clicks
// that finds it selected on the mat.
TEST(CutDialog, TheLineAboveTheButtonsTellsWhatComesOut) {
  Shop shop;
  shop.Add({Square(1, 1, 2), Square(1.5, 1.5, 0.5)});
  shop.Add({Square(3, 1, 2)});
  CZR_VyrnObject& fold = shop.Add({{{1, 2.5}, {5, 2.5}}}, PathEnd::Open);
  fold.SetCutDrawType(CutDrawType::Draw);
  shop.Use(
      [&](Dialog&) {
        EXPECT_THAT(TellsOfJob(), HasSubstr("1 line drawn"));
        Choose("mClt"_code, "Cut through");
        EXPECT_THAT(TellsOfJob(), testing::StartsWith("1 line left out: set to Draw\n4 in across"));
        EXPECT_THAT(TellsOfJob(), HasSubstr("2 pieces, 1 hole  ·  not mirrored"));
        Tick("cMrh"_code);
        EXPECT_THAT(TellsOfJob(), HasSubstr("MIRRORED"));
        emit qobject_cast<QLabel*>(Find("sJob"_code))->linkActivated("0");
        QApplication::processEvents();
      },
      "not!"_code);
  EXPECT_THAT(shop.page.GetSelection().GetObjects(), ElementsAre(&fold));
}

// One color had a force of its own beside another preset, and its old one stayed in the line.
TEST(CutDialog, TheLineAboveTheButtonsFollowsTheForceOfAllColors) {
  Shop shop("silhouette_cameo3");
  for (const int i : {0, 1}) shop.Add({Square(1 + i, 1, 0.5)}).SetFillColor(CZR_Color(i * 200, 0, 0));
  shop.session.jobs.plan.jobs.byColor = true;
  shop.session.jobs.PrepareFromDocument(shop.page);
  shop.session.jobs.colorGroups.groups[0].tools[{shop.cutter.GetPlanKey(), 0, "Another"}] = "force=1";
  shop.session.jobs.KeepChoices();
  const auto raiseForce = [](Dialog&) {
    Press(Find("slPr"_code), Qt::Key_Right);
    EXPECT_THAT(TellsOfJob(), testing::StartsWith("force 11  ·"));
  };
  shop.Use(raiseForce, "not!"_code);
}

// Who reads "Draw, then cut" takes it for settled that his words are drawn.
TEST(CutDialog, TheActionSpeaksOfDrawingBeforeACutOnlyWhereALineIsSetToDraw) {
  for (const char* const brand : {"silhouette_cameo3", "brother"}) {  // the second always asks for pen and blade
    Shop shop(brand);
    shop.settings.GetTool(0).DrawThenCut();
    CZR_VyrnObject& word = shop.Add({Square(1, 1, 2)});
    for (const auto& [type, action] : {std::pair(CutDrawType::Cut, "Cut"), {CutDrawType::Draw, "Draw, then cut"}}) {
      word.SetCutDrawType(type);
      shop.Use(
          [&](Dialog&) {
            EXPECT_EQ(List("mClt"_code).currentText(), action);
            Choose("mClt"_code, "Draw");
            Choose("mClt"_code, action);
            EXPECT_EQ(List("mClt"_code).currentText(), action);
          },
          "not!"_code);
    }
  }
}

// The blade in one holder cuts a card in the same job in which the second pen, in the other one, draws on it.
TEST(CutDialog, WhoTicksAStopForEachPenReadsAtOnceHowManyThereAre) {
  Shop shop("silhouette_cameo3");
  shop.settings.SetToolKind(1, ToolKind::Draw);
  shop.Add({Square(1, 1, 8)});
  for (const int i : {0, 1}) {
    CZR_VyrnObject& word = shop.Add({Square(2 + 3 * i, 2, 2)});
    word.SetStrokeColor(CZR_Color(i * 255, 0, 0));
    word.SetCutDrawType(CutDrawType::Draw);
    word.SetTool(1);
  }
  shop.Use(
      [](Dialog&) {
        EXPECT_THAT(TellsOfJob(), testing::EndsWith("1 piece  ·  2 shapes drawn  ·  not mirrored"));
        Tick("cPpx"_code);
        EXPECT_THAT(TellsOfJob(),
                    testing::EndsWith("1 piece  ·  2 shapes drawn  ·  not mirrored  ·  2 jobs, one after the other"));
      },
      "not!"_code);
}

// There is no list of lines then, in which it is chosen otherwise.
TEST(CutDialog, TheBladeCanBeAskedForAlsoWhereNoLineIsSetToDraw) {
  Shop shop;
  shop.Add({Square(1, 1, 2)});
  const auto& tool = shop.settings.GetTool(0);
  shop.Use(
      [&](Dialog&) {
        Choose("mClt"_code, "Ask for blade, cut");
        EXPECT_EQ(List("mClt"_code).currentText(), "Ask for blade, cut");
        EXPECT_TRUE(tool.promptsForBlade);
        Choose("mClt"_code, "Cut");
        EXPECT_FALSE(tool.promptsForBlade);
      },
      "not!"_code);
}

// A card, and its fold in another color. The preview and the line show dashes, and nothing is asked.
TEST(CutDialog, FoldsAreCutThroughByAClickAndInDashesByTheNext) {
  Shop shop;
  shop.Add({Square(1, 1, 2)}).SetFillType(FillType::None);
  CZR_VyrnObject& fold = shop.Add({{{2, 1}, {2, 3}}}, PathEnd::Open);
  fold.SetFillType(FillType::None);
  fold.SetStrokeColor(CZR_Color(0xFF0000));
  const auto click = [] {
    emit qobject_cast<QLabel*>(Find("sJob"_code))->linkActivated("3");
    QApplication::processEvents();
  };
  shop.Use([&](Dialog&) {
    EXPECT_THAT(TellsOfJob(), HasSubstr("1 piece  ·  1 line cut in dashes  ·  cut the folds through"));
    click();
    EXPECT_THAT(TellsOfJob(), HasSubstr("2 pieces  ·  1 line cut through  ·  cut the folds in dashes"));
    click();
    EXPECT_THAT(TellsOfJob(), HasSubstr("1 piece  ·  1 line cut in dashes"));
  });
}

// A name on its contour, from two films, or only the contour.
TEST(CutDialog, EachColorBecomesAJobByAClickAndAllAreOneByTheNext) {
  Shop shop;
  shop.Add({Square(1, 1, 4)}).SetFillColor({255, 255, 255});
  shop.Add({Square(2, 2, 1)}).SetFillColor({200, 0, 0});
  shop.Use([&](Dialog&) {
    Turn(Colors);
    constexpr const char* kBoth = "2 colors in one job  ·  cut only around the outside  ·  a job for each color";
    EXPECT_THAT(TellsOfJob(), testing::EndsWith(kBoth));
    ClickInLine("4");
    EXPECT_THAT(TellsOfJob(), testing::EndsWith("1 piece  ·  not mirrored  ·  cut what is inside, too"));
    ClickInLine("3");
    EXPECT_THAT(TellsOfJob(), testing::EndsWith(kBoth));
    ClickInLine("5");
    EXPECT_THAT(TellsOfJob(), testing::EndsWith("2 jobs, one after the other  ·  all colors as one job"));
    EXPECT_EQ(List("mCtC"_code).currentText(), "A job for each color");
    EXPECT_EQ(shop.session.jobs.GetJobs().size(), 2u);
    ClickInLine("4");
    EXPECT_THAT(TellsOfJob(), testing::EndsWith(kBoth));
    EXPECT_EQ(List("mCtC"_code).currentText(), "All colors as one job");
  });
}

// A roll of 12 inches whose length was typed as its width.
TEST(CutDialog, ABannerGoesInLengthwaysUnlessAClickTakesThatBackAndTheProjectKeepsItsMat) {
  Shop shop("plottergeneric");
  DocumentMat mat;
  mat.SetMatSize({12, 30});
  shop.document.SetMat(mat);
  shop.document.UpdateUsableArea();
  const DocumentMat before = shop.document.GetMat();
  shop.Add({{{1, 1}, {25, 1}, {25, 4}, {1, 4}}});
  shop.Use([&](Dialog&) {
    EXPECT_THAT(TellsOfJob(),
                HasSubstr("3 in across the cutter × 24 in along  ·  turned, to fit the film  ·  do not turn"));
    ClickInLine("2");
    EXPECT_THAT(TellsOfJob(), HasSubstr("24 in across the cutter × 3 in along  ·  turn the mat"));
    ClickInLine("1");
    EXPECT_THAT(TellsOfJob(), HasSubstr("3 in across the cutter × 24 in along"));
  });
  const std::vector<Polyline> strokes = Strokes(shop.Cut({shop.document, shop.session.jobs}));
  ASSERT_EQ(strokes.size(), 1u);
  CZR_DoubleRect cut{strokes[0][0].x, strokes[0][0].y, strokes[0][0].x, strokes[0][0].y};
  for (const Point at : strokes[0]) cut.Include(at);
  EXPECT_NEAR(cut.Width() / 1016, 24, 0.1) << "along the film";
  EXPECT_NEAR(cut.Height() / 1016, 3, 0.1);
  shop.session.edit.Commit(shop.settings);
  shop.session.edit.FeedByOtherSide(false);
  EXPECT_EQ(shop.document.GetMat(), before);
}

TEST(CutDialog, APortAPresetAndAForceReachTheCutter) {
  Shop shop;
  Peer cutter(PortKind::Tcp);
  shop.Add({Square(1, 1, 1)});
  const auto dialogs =
      std::exchange(ZR_CutDialogs(), {{CutDialog::Cut, [](CutSession& its) { return Dialog(its).Run(); }}});
  InNextDialog(
      [&](QWidget*) {
        Choose("mCnT"_code, "TCP/IP");
        Enter(Find("ePrt"_code), cutter.GetPort().path.c_str());
        Choose("mMat"_code, "Pen");
        EXPECT_EQ(Find("eBof"_code), nullptr);
        Choose("mClt"_code, 0);
        EXPECT_FALSE(Find("slPr"_code)->isEnabled());
        Tick("cFSp"_code);
        Enter(Find("sPrs"_code), "119");
        EXPECT_EQ(qobject_cast<QSlider*>(Find("slPr"_code))->value(), 24);
        qobject_cast<QSlider*>(Find("slPr"_code))->setValue(23);
        Press(Find("aPrs"_code), Qt::Key_Up);
        EXPECT_EQ(TextOf("sPrs"_code), "120 g");
        EXPECT_EQ(List("mMat"_code).currentText(), kCustomPresetNames[0]);
      },
      "bCut"_code);
  std::string sent;
  std::jthread listener([&] {
    sent = cutter.Take(SIZE_MAX, 5s);
    cutter.Leave();
  });
  CZR_VyrnCutUI(shop.workspace, shop.cutter).Start(CutRoad::Cut);
  listener.join();
  ZR_CutDialogs() = dialogs;
  EXPECT_THAT(shop.messages.told, ElementsAre());
  EXPECT_THAT(sent, HasSubstr("FS120"));
  EXPECT_EQ(Strokes(sent).size(), 1u);
}

TEST(CutDialog, ACutterThatIsNotFoundLeadsBackToWhatWasChosen) {
  Shop shop;
  for (const int i : {0, 1}) shop.Add({Square(1 + i, 1, 0.5)}).SetFillColor(CZR_Color(i * 50, 0, 0));
  const auto choose = [](QWidget*) {
    ZR_AfterOnMain({}, [] {
      for (const char* const path : {"ttyNone", "/dev/ttyNone"})
        Enter(Find("eNam"_code), path), Click(Find("ok  "_code));
    });
    Choose("mPrt"_code, "Other");
    Turn(Colors), ClickAt(Find("uClv"_code), {20, 48});
    EXPECT_FALSE(Find("cCha"_code)->property("checked").toBool());
    Turn(Copies), Tick("cCop"_code), Enter(Find("eCol"_code), "3");
  };
  int openings = 0;
  const auto open = [&](CutSession& session) {
    const auto plugIn = [&](QWidget*) { session.GetDevice()->SetOpener([&] { return shop.wire.Open(); }); };
    openings++ == 0 ? InNextDialog(choose, "bCut"_code) : InNextDialog(plugIn, "bCut"_code);
    return Dialog(session).Run();
  };
  const auto dialogs = std::exchange(ZR_CutDialogs(), {{CutDialog::Cut, open}});
  CZR_VyrnCutUI(shop.workspace, shop.cutter).Start(CutRoad::Cut);
  ZR_CutDialogs() = dialogs;
  EXPECT_THAT(shop.messages.told, ElementsAre(HasSubstr("whole path"), HasSubstr("at /dev/ttyNone")));
  EXPECT_EQ(Strokes(shop.wire.bytes).size(), 5u) << "the second and the third copy begin with a turn of the blade";
}

TEST(CutDialog, WhichOfTwoCuttersIsMeantIsNeverAnsweredByReturn) {
  const std::vector<CZR_VyrnDevicePort> ports{{PortKind::Usb, "/dev/ttyUSB0", "A"},
                                              {PortKind::Usb, "/dev/ttyUSB1", "B"}};
  InNextDialog([](QWidget*) { EXPECT_FALSE(Find("ok  "_code)->isEnabled()); }, "not!"_code);
  EXPECT_EQ(ZR_AskWhichPort(ports), std::nullopt);
  InNextDialog([](QWidget*) { Choose("mPrt"_code, "USB1"); }, "ok  "_code);
  EXPECT_EQ(ZR_AskWhichPort(ports).value().name, "B");
}

TEST(CutDialog, TheCutLiesWhereThePreviewShowedIt) {
  for (int choices = 0; choices < 32; ++choices) {
    SCOPED_TRACE(choices);
    Shop shop;
    DocumentMat mat;
    mat.SetMatSize({12, 12});
    mat.SetOrientation(DocumentMat::Orientation(choices & 1));
    shop.document.SetMat(mat);
    shop.UseBlade(0, 0);
    const Polyline letter = LetterF({5, 6});
    shop.Add({letter});
    JobOnMedia shown;
    const auto act = [&](Dialog& dialog) {
      Choose("mCmd"_code, (choices & 2) != 0);
      if (choices & 4) Tick("cMrh"_code);
      if (choices & 8) Tick("cMrv"_code);
      if (choices & 16) {
        Turn(Copies), Tick("cCop"_code);
        Enter(Find("eCol"_code), "3"), Enter(Find("eRow"_code), "2"), Enter(Find("eVsp"_code), "0.5");
      }
      shown = dialog.GetPreview().GetJob();
    };
    ASSERT_EQ(shop.Use(act), "ok  "_code);
    const Point diagonal = shown.first.TransformPoint({1, 1}) - shown.first.TransformPoint({0, 0});
    EXPECT_EQ(diagonal.x < 0, bool(choices & 4)) << "each box mirrors as it says, however the mat lies";
    EXPECT_EQ(diagonal.y < 0, bool(choices & 8));
    const std::vector<Polyline> strokes = Strokes(shop.Cut({shop.document, shop.session.jobs}));
    ASSERT_EQ(strokes.size(), choices & 16 ? 6u : 1u);
    for (long copy = 0; copy < std::ssize(strokes); ++copy) {
      const long row = copy / shown.columns, place = copy % shown.columns,
                 column = row % 2 == 0 ? place : shown.columns - 1 - place;
      Polyline expected = letter;
      for (Point& at : expected) {
        at = (shown.first.TransformPoint(at * 96) + shown.columnStep * double(column) + shown.rowStep * double(row)) *
             (1. / 96);
        EXPECT_TRUE(at.x > -1e-6 && at.y > -1e-6 && at.x < 12.000001 && at.y < 12.000001);
        at = (choices & 1 ? Point{12 - at.y, 12 - at.x} : Point{12 - at.x, at.y}) * 1016;
      }
      ExpectSameOutline(strokes[std::size_t(copy)], expected, 4);
    }
  }
}

TEST(CutDialog, ThePreviewShowsAShapeThatHasNoStroke) {
  const auto look = [](StrokeType stroke, double alpha) {
    Shop shop;
    auto& shape = shop.Add({Square(1, 1, 5)});
    shape.SetStrokeType(stroke);
    shape.SetStrokeAlpha(alpha);
    QImage shown;
    shop.Use([&](Dialog&) { shown = Find("uPrv"_code)->grab().toImage(); });
    return shown;
  };
  EXPECT_EQ(look(StrokeType::None, 0), look(StrokeType::Color, 1));
}

// A pen in the second holder. Whichever tool's values are shown, the lines keep their colours.
TEST(CutDialog, ThePreviewShowsTheKnifeRedAndThePenBlue) {
  Shop shop("silhouette_cameo3");
  shop.Add({Square(1, 1, 4)});
  CZR_VyrnObject& drawn = shop.Add({Square(6, 1, 4)});
  drawn.SetTool(1);
  drawn.SetCutDrawType(CutDrawType::Draw);
  shop.cutter.GetSettings().SetToolKind(1, CZR_VyrnCutMaterialPreset::Draw);
  const auto findLines = [] {
    const QImage shown = Find("uPrv"_code)->grab().toImage();
    bool hasRed = false, hasBlue = false;
    for (int x = 0; x < shown.width(); ++x) {
      const QColor color = shown.pixelColor(x, shown.height() / 4);
      hasRed |= color.red() > color.blue() + 100;
      hasBlue |= color.blue() > color.red() + 100;
    }
    return std::pair(hasRed, hasBlue);
  };
  shop.Use([&](Dialog&) {
    for (const int tool : {0, 1}) {
      Choose("mTol"_code, tool);
      EXPECT_EQ(findLines(), std::pair(true, true)) << tool;
    }
  });
}

TEST(CutDialog, ThePreviewFollowsItsWindow) {
  Shop shop;
  shop.Add({Square(2, 2, 4)});
  shop.Use([](Dialog& dialog) {
    const CZR_VyrnControlCutPreview& preview = dialog.GetPreview();
    QWidget* const window = QApplication::activeModalWidget();
    const QSize least = window->size();
    double zoom = 1e9;
    for (const QSize& size : {least * 2, least}) {
      window->resize(size);
      QApplication::processEvents();
      EXPECT_LT(preview.GetZoom(), zoom / 1.4);
      zoom = preview.GetZoom();
      const Point topLeft = preview.MediaToView({}), bottomRight = preview.MediaToView({12, 12});
      const CZR_Rect seen = preview.GetVisibleRect();
      const std::array room{topLeft.x - 20, topLeft.y - 20, double(seen.right) - bottomRight.x,
                            double(seen.bottom) - bottomRight.y};  // 20: the rulers
      EXPECT_NEAR(std::ranges::min(room), 20, 1) << "as large as it can be";
      EXPECT_NEAR(room[0], room[2], 1.5) << "in the middle";
      EXPECT_NEAR(room[1], room[3], 1.5);
    }
  });
}

TEST(CutDialog, TabGoesThroughThePagesFromTopToBottom) {
  Shop shop;
  const auto stopsAfter = [](Code code, int count) {
    std::string codes;
    for (QWidget* at = Find(code)->nextInFocusChain(); count > 0; at = at->nextInFocusChain()) {
      if (at->isVisible() && (at->focusPolicy() & Qt::TabFocus)) codes += ZR_CodeText(ZR_CodeOf(*at)) + " ", --count;
    }
    return codes;
  };
  const auto act = [&](Dialog&) {
    EXPECT_EQ(stopsAfter("mMod"_code, 9), "mCnT bTst mPrt bRfh mCmd cSel cMrh cMrv mClt ");
    Turn(Colors);
    EXPECT_EQ(stopsAfter("mCtC"_code, 5), "mCtU uClv cCha uPrs bZmi ");
  };
  shop.Use(act, "not!"_code);
}

TEST(CutDialog, ColorsAndLayersAreTickedAndOrdered) {
  Shop shop;
  for (const int i : {0, 1, 2}) shop.Add({Square(1 + i, 1, 0.5)}).SetFillColor(CZR_Color(i * 50, 0, 0));
  const auto chooseColors = [](Dialog&) {
    Turn(Colors), Choose("mCtC"_code, 0);
    ClickAt(Find("uClv"_code), {20, 48});
    Drag(Find("uClv"_code), {21, 16}, {21, 21});  // too short a way
    Drag(Find("uClv"_code), {21, 80}, {21, 10});
  };
  ASSERT_EQ(shop.Use(chooseColors), "ok  "_code);
  const auto listColors = [&shop] {
    std::vector<unsigned> reds;
    for (const CZR_VyrnCutJob& job : shop.session.jobs.GetJobs()) reds.push_back(ZR_RGBA(job.color.GetPacked()).red);
    return reds;
  };
  EXPECT_THAT(listColors(), ElementsAre(100, 0));
  shop.session.jobs.KeepChoices();
  shop.Add({Square(4, 1, 0.5)}).SetFillColor(CZR_Color(150, 0, 0));
  ASSERT_EQ(shop.Use([](Dialog&) {}), "ok  "_code);
  EXPECT_THAT(listColors(), ElementsAre(100, 0, 150)) << "on the next day";
  shop.session.jobs.plan.colors.clear();

  const auto tickNone = [](Dialog&) {
    Turn(Colors), Choose("mCtC"_code, 1), Tick("cCha"_code);
    EXPECT_EQ(TellsOfJob(), "There is nothing to cut in the colors and layers that are ticked.");
    EXPECT_FALSE(Find("bCut"_code)->isEnabled());
  };
  EXPECT_EQ(shop.Use(tickNone), "not!"_code);
  EXPECT_FALSE(shop.session.jobs.plan.jobs.byColor);

  const auto drawLayer = [](Dialog&) {
    Turn(Layers), Tick("cLps"_code);
    EXPECT_FALSE(Find("mLps"_code)->isEnabled());
    Press(Find("uLlv"_code), Qt::Key_Down);
    Choose("mLps"_code, "Pen");
  };
  ASSERT_EQ(shop.Use(drawLayer), "ok  "_code);
  EXPECT_TRUE(shop.session.jobs.GetJobs()[0].draws);

  const auto editLayer = [](Dialog&) {
    Turn(Layers), Press(Find("uLlv"_code), Qt::Key_Down);
    const auto raiseForce = [](QWidget*) {
      EXPECT_TRUE(Find("slPr"_code)->isEnabled()) << "though this job does not send it";
      qobject_cast<QSlider*>(Find("slPr"_code))->setValue(23);
    };
    InNextDialog(raiseForce, "ok  "_code);
    Click(Find("bLps"_code));
  };
  ASSERT_EQ(shop.Use(editLayer), "ok  "_code);
  EXPECT_EQ(shop.session.jobs.GetJobs()[0].tools[0].pressure, 23);
  EXPECT_NE(shop.settings.GetTool(0).pressure, 23);
}

TEST(CutDialog, TilesAreSwitchedOffInTheListOrInThePicture) {
  Shop shop;
  shop.Add({{{1, 1}, {7, 1}, {7, 3}, {1, 3}}});
  shop.page.tiling.columns.count = 3;
  ZR_UpdateTilingArea(shop.page.tiling, shop.page);
  ZR_RebuildTilingGrid(shop.page.tiling);
  const std::vector<CZR_VyrnTilingData_Tile> tiles = shop.page.tiling.tiles;
  const auto act = [](Dialog&) {
    Turn(Copies), Tick("cTil"_code);
    QApplication::processEvents();
    Click(Find("uTlp"_code));
    EXPECT_FALSE(Find("cCha"_code)->property("checked").toBool());
    Drag(Find("uTlv"_code), {60, 40}, {60, 239});
  };
  ASSERT_EQ(shop.Use(act), "ok  "_code);
  shop.session.jobs.BuildJobsForPage(shop.page);
  std::vector<long> lefts;
  for (const CZR_VyrnCutJob& job : shop.session.jobs.GetJobs()) lefts.push_back(job.tile.value().left);
  EXPECT_THAT(lefts, ElementsAre(tiles[2].area.left, tiles[0].area.left));

  EXPECT_EQ(shop.Use([](Dialog&) { Turn(Copies), Tick("cCha"_code), Tick("cCha"_code); }), "not!"_code);
  EXPECT_THAT(shop.messages.told, ElementsAre("There is nothing to cut."));
}

TEST(CutDialog, AsksBeforeAShapeIsCutOpenAtTheEdgeOfTheMat) {
  for (const Code answer : {"No!!"_code, "ok  "_code}) {
    Shop shop;
    shop.messages.answer = answer;
    shop.Add({Square(10.5, 1, 3)});
    EXPECT_EQ(shop.Use([](Dialog&) {}), answer == "ok  "_code ? answer : "not!"_code);
    EXPECT_THAT(shop.messages.told, ElementsAre(HasSubstr("stay open")));
  }
}

// The question sends the user to the drawing; film for shirts that is then cut unmirrored is lost.
TEST(CutDialog, WhatWasChosenIsProposedAgainAfterAQuestionHeldTheJobBack) {
  Shop shop("silhouette_cameo3");
  shop.messages.answer = "No!!"_code;
  CZR_VyrnObject& square = shop.Add({Square(10.5, 1, 3)});
  CutPlan& plan = shop.document.GetCutPlan();
  plan.mirrors[{shop.cutter.GetPlanKey(), shop.page.GetNumber()}] = {};  // it was cut unmirrored
  const auto dialogs =
      std::exchange(ZR_CutDialogs(), {{CutDialog::Cut, [](CutSession& its) { return Dialog(its).Run(); }}});
  const auto open = [&shop](const std::function<void()>& act) {
    AfterJobs([&act] { act(), Click(Find("not!"_code)); });
    CZR_VyrnCutUI(shop.workspace, shop.cutter).Start(CutRoad::Cut);
  };
  const auto isMirrored = [] { return Find("cMrh"_code)->property("checked").toBool(); };
  open([] { Tick("cMrh"_code); });
  open([&] { EXPECT_FALSE(isMirrored()) << "the user has left it at that"; });
  open([] { Tick("cMrh"_code), Choose("mMat"_code, "Vinyl"), Click(Find("bCut"_code)); });
  EXPECT_THAT(shop.messages.told, ElementsAre(HasSubstr("stay open")));
  square.SetPosition(1, 1);
  open([&] {
    EXPECT_TRUE(isMirrored());
    EXPECT_EQ(List("mMat"_code).currentText(), "Vinyl");
  });
  ZR_CutDialogs() = dialogs;
}

TEST(CutDialog, AsksOfAllDoubtsAtOnceAndAgainWhenThereIsMoreOfIt) {
  Shop shop;
  shop.Add({Square(10.5, 1, 3)});
  shop.page.printed = std::make_shared<PrintedSheet>();
  const auto dialogs = std::exchange(ZR_CutDialogs(), {{CutDialog::PrintCutMarks, [](CutSession&) { return Code(); }},
                                                       {CutDialog::PrintCut, [](CutSession&) { return Code(); }}});
  const auto ask = [&shop] {
    shop.messages.told.clear();
    EXPECT_EQ(shop.Use([](Dialog&) {}), "ok  "_code);
    return shop.messages.told;
  };
  EXPECT_THAT(ask(), ElementsAre(HasSubstr("beside its print"), HasSubstr("stay open")));
  shop.Add({Square(5, 5, 1)});
  EXPECT_THAT(ask(), testing::IsEmpty());
  shop.Add({Square(10.5, 5, 3)});
  EXPECT_THAT(ask(), ElementsAre(HasSubstr("stay open")));
  ZR_CutDialogs() = dialogs;
}

TEST(CutDialog, OnlyWhatIsSeenIsCutWhileThatIsTicked) {
  Shop shop;
  shop.Add({Square(1, 1, 3)});
  shop.Add({Square(1, 1, 3)});
  const auto countShapes = [&shop] { return shop.session.jobs.GetJobs()[0].objects.size(); };
  EXPECT_EQ(shop.Use([](Dialog&) {}), "ok  "_code);
  EXPECT_EQ(countShapes(), 1u);
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(shop.Use([](Dialog&) { Tick("cSee"_code); }), "ok  "_code);
    EXPECT_EQ(countShapes(), i == 0 ? 2u : 1u);
  }
  EXPECT_THAT(shop.messages.told, testing::IsEmpty());
}

TEST(CutDialog, CopiesMustFitTheirMaterial) {
  Shop shop;
  shop.Add({{{1, 1}, {3, 1}, {3, 2.000001}, {1, 2}}});  // so exact are objects that were turned
  const auto act = [&](Dialog&) {
    Turn(Copies), Tick("cCop"_code), Tick("cFit"_code);
    Enter(Find("eHsp"_code), "0.5"), Enter(Find("eVsp"_code), "0.5"), Enter(Find("eMtw"_code), "words");
    EXPECT_EQ(TextOf("sTot"_code), "40");
    EXPECT_EQ(TextOf("sSz2"_code), "12 × 11.50 in");
    Enter(Find("eMth"_code), "0.5");
    Tick("cFit"_code), Enter(Find("eCol"_code), "6");
  };
  EXPECT_EQ(shop.Use(act), "not!"_code);
  EXPECT_THAT(shop.messages.told, ElementsAre(HasSubstr("height"), HasSubstr("14.50 in"), HasSubstr("14.50 in")));

  const auto typeNoRows = [](Dialog&) { Turn(Copies), Tick("cCop"_code), Enter(Find("eRow"_code), "0"); };
  shop.session.jobs.plan.copies.reset();
  EXPECT_EQ(shop.Use(typeNoRows), "not!"_code);  // the key that ends the typing does not cut what was there before

  const auto groupAnew = [](Dialog&) { Turn(Copies), Enter(Find("eMtw"_code), "8"), Tick("cSee"_code); };
  shop.Use(groupAnew);
  EXPECT_EQ(shop.session.jobs.GetCopies().media.x, 8) << "the typed material stays";

  shop.session.jobs.plan.copies.reset();
  shop.session.jobs.plan.inTiles = true;
  CZR_VyrnTilingData& tiling = shop.document.GetCurrentPage()->tiling;
  tiling.tiles = {{{87, 87, 192, 201}}, {{192, 87, 297, 201}}};
  tiling.columns.split = CZR_VyrnTilingData::Custom;
  shop.messages.told.clear();
  const auto copyTiles = [](Dialog&) { Turn(Copies), Tick("cCop"_code), Enter(Find("eMtw"_code), "1.1"); };
  shop.Use(copyTiles);
  EXPECT_THAT(shop.messages.told, testing::IsEmpty()) << "each tile, of an inch, is cut by itself";
}

TEST(CutDialog, EveryModelShowsWhatItsFlagsNameAndKeepsWhatIsNotTouched) {
  using enum ModelFlags;
  constexpr std::pair<Code, ModelFlags> kControls[] = {
      {"mMod"_code, ModelList},        {"mCnT"_code, PortKindList}, {"mCmd"_code, CutModeList},
      {"mHol"_code, BladeList},        {"mMul"_code, MultiCutList}, {"eBof"_code, BladeOffsetBox},
      {"eOvr"_code, OvercutBox},       {"slSp"_code, SpeedSlider},  {"slPr"_code, ForceSlider},
      {"cMrh"_code, MirrorBoxes},      {"mAft"_code, AfterCutList}, {"cSel"_code, CutSelectionBox},
      {"cFSp"_code, SoftwareSpeedBox}, {"bTct"_code, TestButton},   {"bOrg"_code, OriginButton}};
  std::set<const ModelTraits*> tried;
  for (const CZR_VyrnCutter* const offered : ZR_GetCatalogue(InstallerBundle::None)) {
    for (const CutterModel& model : offered->GetBrand().models) {
      const bool isNew = tried.insert(model.traits).second;
      if (offered->GetBrand().IsLaser() || !(std::getenv("ZR_THOROUGH") || (isNew && tried.size() % 4 == 0))) continue;
      SCOPED_TRACE(offered->GetCompanyName() + " " + model.name);
      Shop shop(offered->GetBrand(), std::size_t(&model - offered->GetBrand().models.data()));
      shop.document.displayUnit = int(tried.size() / 4 % 2);
      shop.Add({Square(1, 1, 1)});
      CZR_VyrnCutterSettings expected = shop.settings;
      if (!HasAny(model.traits->flags, SoftwareSpeedBox))
        expected.useSoftwareSpeed = model.traits->defaults.useSoftwareSpeed;
      const auto look = [&](Dialog& dialog) {
        for (const auto& [code, flag] : kControls)
          EXPECT_EQ(!!Find(code), HasAny(model.traits->flags, flag)) << ZR_CodeText(code);
        EXPECT_LE(dialog.GetWindowRect().Height(), 700);
        EXPECT_THAT(FindKeysTakenTwice(*QApplication::activeModalWidget()), ElementsAre());
        for (QLineEdit* const box : QApplication::activeModalWidget()->findChildren<QLineEdit*>()) {
          box->setModified(box->isVisible()), ZR_FinishEdit(box);
        }
        dialog.OnCommand("bCut"_code);
      };
      shop.session.jobs.PrepareFromDocument(shop.page);
      Dialog dialog(shop.session);
      AfterJobs([&] { look(dialog); });
      EXPECT_EQ(dialog.Run(), "ok  "_code);
      EXPECT_EQ(Saved(shop.settings), Saved(expected));
    }
  }
}

TEST(CutDialog, PresetsAreAddedReplacedAndRemoved) {
  GetAppFolders().CreateFolders();
  Shop shop("silhouette_cameo");
  shop.Add({Square(1, 1, 1)});
  const CZR_VyrnCutMaterialPresetManager& presets = shop.settings.GetMaterialPresets();
  const auto add = [](Code button, std::vector<const char*> names, Code untick = 0) {
    ZR_AfterOnMain({}, [=] {
      if (untick) Tick(untick);
      for (const char* const name : names) Enter(Find("eNam"_code), name), Click(Find("ok  "_code));
    });
    Click(Find(button));
  };
  CZR_VyrnCutMaterialPreset all;  // its window lists them
  for (const ToolValue& value : kToolValues) all.defined |= value.bit;
  ZR_AfterOnMain({}, [] { Enter(Find("eNam"_code), "All"), Click(Find("ok  "_code)); });
  EXPECT_EQ(ZR_AddPreset(shop.cutter, all)->defined, all.defined);
  const auto act = [&](Dialog&) {
    qobject_cast<QSlider*>(Find("slPr"_code))->setValue(17);
    add("bAdd"_code, {" ", "Vinyl", "Felt"});
    EXPECT_EQ(List("mMat"_code).currentText(), "Felt");
    qobject_cast<QSlider*>(Find("slPr"_code))->setValue(19);
    EXPECT_EQ(presets.FindByName("Felt")->pressure, 17);
    add("bAdd"_code, {"Felt"}, "cSpd"_code);
    EXPECT_EQ(presets.FindByName("Felt")->pressure, 19);
    EXPECT_FALSE(HasAny(presets.FindByName("Felt")->defined, PresetValues::Speed));
    EXPECT_TRUE(CZR_VyrnCutter(shop.cutter.GetBrand()).GetSettings().GetMaterialPresets().FindByName("Felt"));
    Click(Find("bRem"_code));
    EXPECT_FALSE(Find("bRem"_code)->isEnabled()) << "it keeps its place";
  };
  ASSERT_EQ(shop.Use(act), "ok  "_code);
  EXPECT_EQ(presets.FindByName("Felt"), nullptr);
  EXPECT_EQ(shop.session.jobs.GetJobs()[0].tools[0].pressure, 19);
  EXPECT_THAT(shop.messages.told, ElementsAre(HasSubstr("Enter a name"), HasSubstr("comes with"),
                                              HasSubstr("overwrite"), HasSubstr("want to delete")));

  Shop kov;
  kov.Add({Square(1, 1, 1)});
  const auto blades = [&](Dialog&) {
    Enter(Find("eBof"_code), "0.5");
    EXPECT_EQ(List("mHol"_code).currentText(), kCustomPresetNames[0]);
    add("bAdH"_code, {"Deep"});
    Choose("mHol"_code, 0);
    Enter(Find("eBof"_code), "0.5");
    EXPECT_THAT(List("mHol"_code).currentText().toStdString(), HasSubstr("Deep"));
    Click(Find("bRmH"_code));
  };
  ASSERT_EQ(kov.Use(blades), "ok  "_code);
  EXPECT_EQ(kov.settings.GetTool(0).bladeOffset, 20);
  EXPECT_EQ(kov.settings.GetBladePresets().FindUserByName("Deep"), nullptr);
}

TEST(CutDialog, AnotherModelBringsItsOwnValuesAndAnUnpluggedPortStays) {
  Shop shop;
  shop.Add({Square(1, 1, 1)});
  shop.settings.ApplyConnection({PortKind::Usb, "/dev/gone"});
  const std::size_t first = shop.cutter.GetModelIndex();
  const auto act = [&](Dialog&) {
    Tick("cMrh"_code), Choose("mCmd"_code, 1);
    Choose("mMod"_code, "Ostrel");
    EXPECT_EQ(qobject_cast<QSlider*>(Find("slPr"_code))->maximum(), 80);
    EXPECT_TRUE(Find("cMrh"_code)->property("checked").toBool()) << "the document is mirrored, whatever cuts it";
    Choose("mMod"_code, int(first));
    EXPECT_THAT(List("mPrt"_code).currentText().toStdString(), HasSubstr("gone"));
  };
  EXPECT_EQ(shop.Use(act, "not!"_code), "not!"_code);
  EXPECT_EQ(shop.cutter.GetKeptSettings().cutMode, std::nullopt);
}

TEST(CutDialog, SaysThatTheMirrorWasSetForAnotherMachine) {
  Shop shop;
  shop.Add({Square(1, 1, 1)});
  shop.session.jobs.plan.mirror.y = true;
  shop.Use(
      [](Dialog&) {
        EXPECT_TRUE(Find("sMir"_code));
        for (const bool isTold : {false, true}) {
          Tick("cMrv"_code);
          EXPECT_EQ(Find("sMir"_code) != nullptr, isTold);
        }
      },
      "not!"_code);
}

TEST(CutDialog, AnEclipsShowsItsLaserAndPadAndLetsGoOfThem) {
  Shop shop("eclips");
  shop.wire.medium = Medium::Spool;
  shop.Add({Square(1, 1, 1)});
  const auto act = [&](Dialog&) {
    EXPECT_EQ(Find("uDir"_code), nullptr);
    Choose("mCmd"_code, 2);
    EXPECT_NE(Find("uDir"_code), nullptr);
  };
  shop.Use(act, "not!"_code);
  EXPECT_THAT(shop.wire.bytes, testing::ContainsRegex("!LON;.*!LOF;"));
  EXPECT_FALSE(shop.session.device->IsConnected());

  shop.Use([&](Dialog&) {
    shop.session.device->SetOpener([] { return OpenedPort::Failed(PortProblem::Busy, "/dev/its"); });
    Choose("mCmd"_code, "Scrap");
    EXPECT_EQ(List("mCmd"_code).currentIndex(), 0);
  });
  EXPECT_THAT(shop.messages.told, ElementsAre(HasSubstr("/dev/its")));
}

// It has no key for that. Each colour may be cut from a fabric of its own.
TEST(CutDialog, BetweenTwoJobsAnEclipsChangesItsMat) {
  const auto dialogs = std::exchange(ZR_CutDialogs(), {});
  ZR_AddCutToolDialogs();
  for (const auto& [brand, sent] : {std::pair("eclips", "!L;"), {"knk", ""}}) {
    Shop shop(brand);
    shop.wire.medium = Medium::Spool;
    shop.session.GetDevice()->SetOpener([&shop] { return shop.wire.Open(); });
    shop.Add({Square(1, 1, 1)}).SetFillColor(CZR_Color(255, 0, 0));
    shop.Add({Square(1, 1, 1)}).SetFillColor(CZR_Color(0, 0, 255));
    shop.session.jobs.PrepareFromDocument(shop.page);
    shop.session.jobs.BuildJobs({.byColor = true}, shop.cutter);
    shop.session.job = 1;
    const auto changeMat = [](QWidget*) {
      if (QWidget* const button = Find("bLod"_code)) Click(button);
    };
    InNextDialog(changeMat, "bCut"_code);
    EXPECT_EQ(ZR_CutDialogs().at(CutDialog::NextJob)(shop.session), "bCut"_code);
    EXPECT_EQ(shop.wire.bytes, sent);
  }
  ZR_CutDialogs() = dialogs;
}

// Its own protocol is not known: the first one's device stands in.
TEST(CutDialog, AnEclips2AsksForItsMatAndGoesWhereThePreviewIsClicked) {
  OneModelBrand maker{*BrandNamed("eclips").models[0].traits};
  maker.traits.pad = PadKind::Eclips2;
  Shop shop(maker.brand);
  shop.wire.medium = Medium::Spool;
  shop.Add({Square(1, 1, 1)});
  const auto act = [&](Dialog& dialog) {
    shop.messages.answer = "not!"_code;
    Choose("mCmd"_code, 1);
    EXPECT_EQ(Find("bTgt"_code), nullptr);
    shop.messages.answer = "No!!"_code;
    Choose("mCmd"_code, 1);
    Click(Find("bTgt"_code));
    for (const Point inches : {Point{-0.1, 1}, {2, 1}}) {
      EXPECT_TRUE(dialog.GetPreview().IsPickMode());
      ClickAt(Find("uPrv"_code),
              {dialog.GetPreview().MediaToView(inches).x, dialog.GetPreview().MediaToView(inches).y});
    }
    EXPECT_FALSE(Find("bTgt"_code)->property("checked").toBool());
  };
  shop.Use(act, "not!"_code);
  EXPECT_THAT(shop.wire.bytes, testing::ContainsRegex("!L;.*!SBP"));
}

TEST(CutDialog, TestsAreSentAndTheirFailureIsTold) {
  Shop shop("silhouette_cameo");
  shop.Add({Square(1, 1, 1)});
  shop.wire.medium = Medium::Spool;
  shop.Use([&](Dialog& dialog) {
    qobject_cast<QSlider*>(Find("slPr"_code))->setValue(21);
    Confirm();
    dialog.OnCommand("bTct"_code);
    EXPECT_THAT(shop.wire.bytes, testing::ContainsRegex("FX21.*D100,100"));
  });

  Shop kov;
  kov.Add({Square(1, 1, 2)});
  kov.settings.portKind = PortKind::Serial;
  kov.settings.ApplyConnection({PortKind::Serial, "/dev/null"});
  kov.document.displayUnit = 1;
  const auto act = [&](Dialog& dialog) {
    dialog.ConfirmAreaTest();
    EXPECT_THAT(kov.wire.bytes, HasSubstr("PU"));
    Confirm();
    Click(Find("bTst"_code));
  };
  EXPECT_EQ(kov.Use(act, "bTct"_code), "bTct"_code);
  EXPECT_THAT(kov.messages.told, ElementsAre(HasSubstr("50.80 × 50.80 mm"), HasSubstr("/dev/null")));
}

TEST(CutDialog, StaysOpenWhileTheSettingsAreAndTicksAllAgain) {
  Shop shop;
  for (const int i : {0, 1}) shop.Add({Square(1 + i, 1, 0.5)}).SetFillColor(CZR_Color(i * 50, 0, 0));
  shop.session.jobs.plan.colors = {{.name = "#320000", .isCut = false}};
  const auto dialogs = std::exchange(ZR_CutDialogs(), {{CutDialog::Settings, [](CutSession& session) {
                                                          session.cutter.GetSettings().useSoftwareSpeed = true;
                                                          return "ok  "_code;
                                                        }}});
  const auto act = [](Dialog& dialog) {
    EXPECT_FALSE(Find("slPr"_code)->isEnabled());
    Click(Find("bSet"_code));
    ASSERT_TRUE(dialog.IsVisible());
    EXPECT_TRUE(Find("slPr"_code)->isEnabled());
    EXPECT_EQ(TextOf("sCls"_code), "1 of 2 colors");
    Click(Find("bCls"_code));
    EXPECT_EQ(Find("sCls"_code), nullptr);
  };
  EXPECT_EQ(shop.Use(act), "ok  "_code);
  ZR_CutDialogs() = dialogs;
  EXPECT_EQ(shop.session.jobs.GetJobs()[0].objects.size(), 2u);
}

TEST(CutDialog, MakersOwnValuesAreKept) {
  Shop ecraft("craftwell");
  ecraft.Use([](Dialog&) { Choose("mVer"_code, "1.x"), Choose("mPap"_code, 1); }, "not!"_code);
  EXPECT_EQ(ecraft.settings.ecraft.firmware, EcraftValues::First);
  EXPECT_EQ(ecraft.cutter.GetKeptSettings().ecraft.paper, EcraftValues::Tray);
  InNextDialog([](QWidget*) { Choose("mMul"_code, "3 times"); }, "bCut"_code);
  EXPECT_EQ(CZR_VyrnEcraftPaperModeDialog().Run().value().passes, 3);

  Shop graphtec("graphtec");
  graphtec.Add({Square(1, 1, 1)});
  const auto classic = [](Dialog&) {
    EXPECT_EQ(qobject_cast<QTabWidget*>(Find("tbCt"_code))->count(), 1);
    Choose("mLng"_code, "HPGL"), Choose("mStp"_code, "2540");
  };
  EXPECT_EQ(graphtec.Use(classic, "bCut"_code, Dialog::Classic), "ok  "_code);
  EXPECT_EQ(graphtec.settings.language, CommandLanguage::Hpgl);
  EXPECT_EQ(graphtec.settings.stepsPerInch.y, 2540);
}

TEST(CutDialog, ALineCanBeZoomedToAndTheViewDragged) {
  Shop shop;
  shop.Add({{{2, 3}, {6, 3}}}, PathEnd::Open);
  shop.Use([](Dialog& dialog) {
    const CZR_VyrnControlCutPreview& preview = dialog.GetPreview();
    Choose("mCmd"_code, 0);
    const double first = preview.GetZoom();
    Click(Find("bZmf"_code));
    const double whole = preview.GetZoom();
    Click(Find("bZms"_code));
    EXPECT_NEAR(preview.GetZoom(), first, 0.1 * first) << "on a roll it begins with the job";
    EXPECT_NEAR(preview.GetZoom(), 3 * whole, 1.5 * whole);
    const CZR_Rect before = preview.GetVisibleRect();
    for (const double x : {2., 6.}) EXPECT_TRUE(CZR_DoubleRect(before).Contains(preview.MediaToView({x, 3})));
    Drag(Find("uPrv"_code), {300, 300}, {305, 305});
    Drag(Find("uPrv"_code), {300, 300}, {306, 300});
    EXPECT_EQ(preview.GetVisibleRect().left, before.left - 6);
    for (int i = 0; i < 30; ++i) Click(Find("bZmo"_code));
    EXPECT_NEAR(preview.GetZoom(), 0.1, 1e-9);
  });
}
