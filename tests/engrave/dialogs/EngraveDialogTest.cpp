// The engrave dialog as Cut opens it, down to the bytes.
#include <QAbstractButton>
#include <QComboBox>
#include <QFileDialog>
#include <QLabel>
#include <QTabWidget>
#include <QTextDocumentFragment>
#include <QTreeView>
#include <future>
#include <numbers>

#include "core/MessageBox.h"
#include "core/files/VyrnAppFolders.h"
#include "core/platform/Platform.h"
#include "cutting/dialogs/VyrnCutUI.h"
#include "engrave/dialogs/VyrnEngraveSettingsDialog.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "raster/VyrnObjectImage.h"
#include "tests/cutting/devices/Peer.h"
#include "tests/cutting/devices/Workshop.h"
#include "tests/cutting/dialogs/Messages.h"
#include "tests/cutting/dialogs/Workspace.h"
#include "tests/engrave/Burner.h"
#include "tests/raster/Pictures.h"
#include "tests/text/Letters.h"
#include "tests/ui/Modal.h"
#include "text/Typing.h"

using namespace testing;
using Preset = CZR_VyrnEngravePreset;

namespace {

class EngraveDialog : public Test, public Workshop {
 protected:
  enum Tab { General, Pens, Advanced, Paper, Mode };

  EngraveDialog() : Workshop(BrandNamed("kovengraver")) {
    CZR_VyrnEngraveSettingsDialog::Register();
    Plan({.resolutionIndex = 0});
  }
  ~EngraveDialog() override {
    ZR_Platform().messageBox = messageBox;
    GetAppFolders()[AppFolder::Prefs].EmptyFolder(true);  // what was set in a dialog is stored when it closes
  }

  void Plan(const Preset& preset) { ZR_SetLaserPreset(document.GetCutPlan(), cutter, document.GetMat(), {{}, preset}); }
  // The window alone, with a session that can be looked into.
  Code RunAlone() {
    session.emplace(workspace, document, cutter);
    session->jobs.PrepareFromDocument(page);
    return CZR_VyrnEngraveSettingsDialog(*session).Run();
  }
  void Try(const std::function<void()>& act) {
    InNextDialog([&](QWidget* opened) { dialog = opened, act(); }, "not!"_code);
    RunAlone();
  }
  Preset GetPlanned() { return ZR_GetLaserPreset(session->jobs.plan, cutter).values; }
  void AddPhotograph() {
    auto image = std::make_unique<CZR_VyrnObjectImage>();
    image->LoadFromFile(Magick("rose:", "rose.png"));
    page.AddObject(std::move(image))->SetPosition(1, 1);
  }
  void Open(const std::function<void()>& act, Code answer = "not!"_code) {
    InNextDialog([&](QWidget* opened) { dialog = opened, act(); }, answer);
    CZR_VyrnCutUI(workspace, cutter).Start(CutRoad::Cut);
  }
  QWidget* At(Tab tab, Code code) {
    dialog->findChild<QTabWidget*>()->setCurrentIndex(tab);
    return FindShown(dialog, code);
  }
  void Choose(Tab tab, Code code, int item) { ChooseItem(At(tab, code), item); }
  void Tick(Tab tab, Code code) { qobject_cast<QAbstractButton*>(At(tab, code))->click(); }

  static void NameTheFile(QWidget* save) {
    ZR_AfterOnMain({}, [] {
      auto* const panel = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
      panel->setDirectory(TestFile("").GetPath().c_str());
      static_cast<QDialog*>(panel)->accept();
    });
    Click(FindShown(save, "bLoc"_code));
    Enter(FindShown(save, "eNam"_code), "job.engrave");
  }

  Workspace workspace{document};
  std::optional<CutSession> session;
  QWidget* dialog = nullptr;
  std::vector<std::string> told;
  Code answerToDoubts = "ok  "_code;
  DoubtsWatch doubts{told, answerToDoubts};
  decltype(Platform::messageBox) messageBox =
      std::exchange(ZR_Platform().messageBox, [this](const CZR_MessageBox& box) {
        told.push_back(box.text);
        return "ok  "_code;
      });
};

TEST_F(EngraveDialog, PortAndFileGetTheSameBytes) {
  AddPhotograph();
  page.AddObject(ZR_MakeText("Laser", {.font = InstalledFont()}, TextKind::Straight))->SetPosition(1, 3);
  CZR_VyrnObject& outline = AddCircle({2, 2}, 1.5);
  outline.SetFillType(FillType::None);
  outline.SetStrokeType(StrokeType::Color);
  Peer laser(PortKind::Tcp);
  settings.portKind = PortKind::Tcp;
  std::future<std::string> received = std::async(std::launch::async, [&] { return laser.Take(SIZE_MAX); });
  Open([&] { Enter(At(General, "ePrt"_code), laser.GetPort().path.c_str()); }, "bCut"_code);
  const std::string sent = received.get();
  EXPECT_GT(Burner(sent).dots.size(), 1000u);
  EXPECT_THAT(Burner(sent).hpgl, HasSubstr("PD"));

  Open([&] { InNextDialog(NameTheFile, "ok  "_code); }, "bSav"_code);
  EXPECT_TRUE(TestFile("job.engrave").ReadWholeFile() == ZR_AsBytes(sent));
  EXPECT_THAT(told, ElementsAre(HasSubstr("sent"), HasSubstr("saved")));
}

TEST_F(EngraveDialog, ComesBackWhenTheLaserIsNotFoundAndKnowsTheFlatField) {
  AddPhotograph();
  const double height = document.GetMat().GetOrientedMatSize().y;
  settings.portKind = PortKind::Tcp;
  settings.ApplyConnection({PortKind::Tcp, "127.0.0.1:1"});
  const NotFoundWatch notFound(told);
  std::function<void()> leave = [&] {
    dialog = QApplication::activeModalWidget();
    if (!dialog || !FindShown(dialog, "bCut"_code)) return ZR_AfterOnMain(std::chrono::milliseconds(5), leave);
    Tick(Paper, "cRot"_code);
    EXPECT_DOUBLE_EQ(ZR_GetEngraveField(document.GetMat()).y, height);
    Click(FindShown(dialog, "not!"_code));
  };
  const auto turnOn = [&] {
    Tick(Paper, "cRot"_code);
    EXPECT_NE(ZR_GetEngraveField(document.GetMat()).y, height);
    ZR_AfterOnMain(std::chrono::milliseconds(5), leave);
  };
  Open(turnOn, "bCut"_code);
  EXPECT_THAT(told, ElementsAre(HasSubstr("not found")));
}

TEST_F(EngraveDialog, StaysOpenForAJobThatCannotBeDone) {
  Open([&] { EXPECT_FALSE(At(Pens, "bCut"_code)->isEnabled()) << "there is nothing to burn"; });
  Add({Square(0, 0, 11.5)}).SetFillType(FillType::Color);
  Plan({.position = EngravePosition::Center, .useSmartCenter = true, .borderCheck = true});
  Open([&] { Click(At(General, "bCut"_code)); });
  EXPECT_THAT(told, ElementsAre(HasSubstr("larger")));
}

TEST_F(EngraveDialog, AsksBeforeAJobBeyondTheBed) {
  ASSERT_TRUE(document.SetMatSizeUnits({24000, 24000}));  // the bed has 18 x 12 inches
  CZR_VyrnObject& square = Add({Square(0, 0, 4)});
  square.SetFillType(FillType::Color);
  answerToDoubts = "not!"_code;
  const struct {
    Point at;
    Preset preset;
    bool fits;
  } cases[] = {
      {{14, 8}, {}, true},
      {{14.1, 8}, {}, false},
      {{14, 8.1}, {}, false},
      {{14, 9}, {.position = EngravePosition::WithoutHome, .rotary = true}, true},
      {{14, 8}, {.position = EngravePosition::Relative, .posX = 1, .useOriginal = true}, false},
      {{19, 19}, {.position = EngravePosition::Center}, true},
      {{0, 0}, {.position = EngravePosition::Center, .posX = 2, .posY = 10, .useOriginal = true}, true},
      {{0, 0}, {.position = EngravePosition::Center, .posX = 2, .posY = 11, .useOriginal = true}, false},
      {{0, 0}, {.position = EngravePosition::Center, .posX = 1.9, .posY = 2, .useOriginal = true}, false},
      {{0, 0}, {.position = EngravePosition::Center, .posX = 2, .posY = 1.9, .useOriginal = true}, false},
  };
  for (const auto& each : cases) {
    told.clear();
    square.SetPosition(each.at.x, each.at.y);
    Plan(each.preset);
    AfterJobs([] {
      QWidget* const opened = QApplication::activeModalWidget();
      for (const Code code : {"bCut"_code, "not!"_code}) {
        if (QWidget* const button = FindShown(opened, code)) Click(button);
      }
    });
    EXPECT_EQ(RunAlone() == "ok  "_code, each.fits) << &each - cases;
    EXPECT_THAT(told, Conditional(each.fits, IsEmpty(), ElementsAre(HasSubstr("18.03 × 12.01 in"))));
  }
}

TEST_F(EngraveDialog, HatchesWhatTheBedDoesNotReach) {
  ASSERT_TRUE(document.SetMatSizeUnits({24000, 24000}));
  enum { TopLeft = 1, TopRight = 2, BottomLeft = 4, BottomRight = 8 };
  const struct {
    DocumentMat::Orientation orientation;
    Preset preset;
    int hatched;
  } cases[] = {
      {DocumentMat::Vertical, {}, TopRight | BottomLeft | BottomRight},
      {DocumentMat::Horizontal, {}, TopLeft | TopRight | BottomRight},
      {DocumentMat::Vertical, {.rotary = true}, TopRight | BottomRight},
      {DocumentMat::Vertical, {.position = EngravePosition::Center}, 0},
  };
  for (const auto& each : cases) {
    session.reset();  // it takes back what has changed since it began
    document.SetOrientation(each.orientation, false);
    Plan(each.preset);
    Try([&] {
      const QImage shown = At(General, "uPrs"_code)->grab().toImage();
      const int side = std::min(shown.width(), shown.height()) - 64, x = (shown.width() + 20 - side) / 2,
                y = (shown.height() + 20 - side) / 2;
      int hatched = 0;
      for (int corner = 0; corner < 4; ++corner) {
        const QImage part = shown.copy(x + corner % 2 * (side - 12), y + corner / 2 * (side - 12), 12, 12);
        QImage bare = part;
        bare.fill(Qt::white);
        hatched |= (part != bare) << corner;
      }
      EXPECT_EQ(hatched, each.hatched) << &each - cases;
    });
  }
}

TEST_F(EngraveDialog, ShowsABlackCutAroundABlackFill) {
  for (const unsigned stroke : {0x000000, 0xFF0000}) {  // two pens
    CZR_VyrnObject& square = Add({Square(stroke ? 7 : 1, 1, 4)});
    square.SetFillType(FillType::Color);
    square.SetFillColor(CZR_Color(StandardColor::Black));
    square.SetStrokeColor(CZR_Color(stroke));
  }
  Try([&] {
    const QImage shown = At(General, "uPrs"_code)->grab().toImage();
    const int y = 20 + (shown.height() - 20) / 4;  // through both
    int darkParts = 0;
    for (int x = 21; x < shown.width() / 2; ++x)
      darkParts += shown.pixelColor(x, y).lightness() < 128 && shown.pixelColor(x - 1, y).lightness() >= 128;
    EXPECT_EQ(darkParts, 4) << "the housing, a line, the fill, a line";
  });
}

TEST_F(EngraveDialog, ShowsTheExtraCutAfterTheLastOutline) {
  CZR_VyrnObject& line = Add({{{3, 4}, {6, 4}}}, PathEnd::Open);
  line.SetFillType(FillType::None);
  line.SetStrokeType(StrokeType::Color);
  line.SetStrokeColor(CZR_Color(StandardColor::Red));  // a pen's
  Preset preset{.resolutionIndex = 0};
  std::vector<int> heights;
  for (const bool isOn : {false, true}) {
    for (CZR_VyrnEngravePen& pen : preset.pens) pen.optionD = isOn, pen.optionDValue = 10;
    Plan(preset);
    Try([&] {
      const QImage shown = At(General, "uPrs"_code)->grab().toImage();
      int top = shown.height(), bottom = 0;
      for (int y = 21; y < shown.height(); ++y) {
        for (int x = 21; x < shown.width(); ++x) {
          const QColor color = shown.pixelColor(x, y);
          if (color.red() > 200 && color.green() < 140 && color.blue() < 140) top = std::min(top, y), bottom = y;
        }
      }
      heights.push_back(bottom - top);
    });
  }
  EXPECT_LE(heights[0], 2);
  EXPECT_GE(heights[1], 6);
}

TEST_F(EngraveDialog, SaysThatTheMirrorWasSetForAnotherMachine) {
  Add({Square(1, 1, 1)});
  constexpr struct { bool wasBurntHere, isCutSince; } cases[] = {{false, false}, {true, false}, {true, true}};
  for (const auto& [wasBurntHere, isCutSince] : cases) {
    document.GetCutPlan() = {.mirror = {.x = true}};
    if (wasBurntHere) Plan({.resolutionIndex = 0, .mirror = true});
    if (isCutSince) document.GetCutPlan().mirrors = {{{"roland GS-24"}, {.x = true}}};
    Try([&] {
      EXPECT_TRUE(qobject_cast<QAbstractButton*>(At(General, "cMir"_code))->isChecked());
      EXPECT_EQ(At(General, "sMir"_code) == nullptr, wasBurntHere && !isCutSince);
      Tick(General, "cMir"_code);
      EXPECT_FALSE(At(General, "sMir"_code));
    });
  }
}

TEST_F(EngraveDialog, SaysThatTheHeadPlacesTheJob) {
  Add({Square(1, 1, 1)});
  for (const auto& [position, startsAtPoint] :
       {std::pair(EngravePosition::Home, false), {EngravePosition::Center, false}, {EngravePosition::Center, true}}) {
    Plan({.position = position, .useOriginal = startsAtPoint});
    const bool isTold = position == EngravePosition::Center && !startsAtPoint;
    Try([&] { EXPECT_EQ(At(General, "sPos"_code) != nullptr, isTold); });
  }
}

TEST_F(EngraveDialog, ProposesWhatWasChosenAgainAfterAQuestionHeldTheJobBack) {
  ASSERT_TRUE(document.SetMatSizeUnits({24000, 24000}));  // the bed has 18 x 12 inches
  Add({Square(17, 1, 4)}).SetFillType(FillType::Color);
  Plan({.resolutionIndex = 0});
  const CutPlan before = document.GetCutPlan();
  answerToDoubts = "No!!"_code;
  Open([&] {
    Choose(General, "mDpi"_code, 1);
    Click(FindShown(dialog, "bCut"_code));
  });
  EXPECT_EQ(told.size(), 1u);
  EXPECT_EQ(document.GetCutPlan().materials.at(cutter.GetPlanKey()), before.materials.at(cutter.GetPlanKey()))
      << "other pages go by it";
  Try([&] { EXPECT_EQ(GetPlanned().resolutionIndex, 1); });
}

// As texts and frames look when they are new: black, with a black line.
TEST_F(EngraveDialog, TellsOfStampsWhoseLettersWouldBeCutOut) {
  const auto add = [this](double at, double side, unsigned stroke) -> CZR_VyrnObject& {
    CZR_VyrnObject& square = Add({Square(at, at, side)});
    square.SetFillType(FillType::None);
    square.SetStrokeType(StrokeType::Color);
    square.SetStrokeColor(CZR_Color(stroke));
    return square;
  };
  add(1, 4, 0x0000FF);
  CZR_VyrnObject& letter = add(2, 1, 0);
  letter.SetFillType(FillType::Color);
  letter.SetFillColor(CZR_Color(0));
  CZR_VyrnObject& frame = add(1.5, 3, 0);
  const auto isTold = [&](MarkMode mode, const char* count) {
    told.clear();
    Plan({.markMode = mode, .resolutionIndex = 0});
    AfterJobs([] { Click(FindShown(QApplication::activeModalWidget(), "bCut"_code)); });
    EXPECT_EQ(RunAlone(), "ok  "_code);
    return std::ranges::any_of(told, [&](const auto& text) { return CZR_String(text).Contains(count); });
  };
  EXPECT_TRUE(isTold(MarkMode::Stamp, "not engraved: 2"));
  EXPECT_FALSE(isTold(MarkMode::OneBit, "not engraved"));
  frame.SetStrokeColor(CZR_Color(0x0000FF));
  letter.SetStrokeType(StrokeType::None);
  EXPECT_FALSE(isTold(MarkMode::Stamp, "not engraved"));
}

TEST_F(EngraveDialog, NeitherReturnNorAMissingAddressStartsTheLaser) {
  AddPhotograph();
  Try([&] {
    QLineEdit* const power = ZR_LineOf(At(Pens, "ePow"_code));
    power->selectAll();
    Type(power, "80");
    Press(power, Qt::Key_Return);
    ASSERT_TRUE(dialog->isVisible());
    EXPECT_EQ(GetPlanned().pens[0].power, 80);
    Choose(General, "mCnT"_code, 1);
    Tick(Pens, "bCut"_code);
    EXPECT_TRUE(FindShown(dialog, "ePrt"_code));
  });
  EXPECT_THAT(told, IsEmpty());
}

TEST_F(EngraveDialog, SelectionOnlyCanBeTurnedOff) {
  AddPhotograph();
  Open([&] {
    Tick(General, "cSel"_code);
    Tick(General, "bSav"_code);
    Tick(General, "cSel"_code);
    InNextDialog([](QWidget* save) { EXPECT_TRUE(FindShown(save, "bLoc"_code)); }, "not!"_code);
    Tick(General, "bSav"_code);
  });
  EXPECT_THAT(told, ElementsAre(HasSubstr("Nothing is selected")));
}

TEST_F(EngraveDialog, OneChangeToASavedPresetKeepsAllElse) {
  Preset first{.contrast = 5, .halftone = Halftone::Ordered, .ditherMatrix = 5};
  first.pens[0].power = 77;
  Plan(first);
  const struct {
    Tab tab;
    Code code;
    const char* typed;  // null: it is clicked
    void (*change)(Preset&);
  } cases[] = {
      {General, "cMir"_code, nullptr, [](Preset& p) { p.mirror = true; }},
      {Pens, "eSpd"_code, "250", [](Preset& p) { p.pens[0].speed = 100; }},
      {Pens, "eRep"_code, "0", nullptr},
      {Advanced, "eScx"_code, "-80", [](Preset& p) { p.scalingX = -50; }},
      {Advanced, "cSkW"_code, nullptr, [](Preset& p) { p.noSkipWhite = false; }},
      {Paper, "eTun"_code, "7", [](Preset& p) { p.factor = 7; }},
      {Mode, "eCon"_code, "5", nullptr},
  };
  Try([&] {
    InNextDialog([](QWidget* add) { Enter(FindShown(add, "eNam"_code), "Oak"); }, "ok  "_code);
    Tick(General, "bAdd"_code);
    const Preset saved = GetPlanned();
    for (const auto& [tab, code, typed, change] : cases) {
      Choose(General, "mPrs"_code, 2);
      typed ? Enter(At(tab, code), typed) : Tick(tab, code);
      Preset wanted = saved;
      if (change) change(wanted);
      EXPECT_TRUE(GetPlanned() == wanted) << code;
      EXPECT_EQ(qobject_cast<QComboBox*>(At(General, "mPrs"_code))->currentIndex(), change ? 1 : 2);
    }
    Choose(Mode, "mPat"_code, 3);
    EXPECT_EQ(GetPlanned().ditherMatrix, 4);
    Choose(General, "mPrs"_code, 2);
    Tick(General, "bRem"_code);
    EXPECT_EQ(qobject_cast<QComboBox*>(At(General, "mPrs"_code))->count(), 2);
  });
}

TEST_F(EngraveDialog, OffersWhatWasLastBurntOnlyIfThisJobWouldBeAnother) {
  CZR_VyrnObject& line = Add({Square(1, 1, 4)});
  line.SetFillType(FillType::None);
  line.SetStrokeColor(CZR_Color(StandardColor::Red));
  std::filesystem::create_directories(GetAppFolders()[AppFolder::Prefs].GetPath().c_str());
  for (const std::size_t pen : {1, 14}) {
    Preset last{.resolutionIndex = 0};
    last.pens[pen].power = 30;
    Plan(last);
    ASSERT_TRUE(ZR_KeepLastLaserJob(document.GetCutPlan(), cutter));
    Plan({.resolutionIndex = 0});
    Try([&] { EXPECT_EQ(bool(At(General, "bTwo"_code)), pen == 1) << pen; });
  }
}

// A tangram's pieces, a jigsaw's black lines, the mouth of a dog: what comes from a file is engraved or only marked.
TEST_F(EngraveDialog, SaysWithWhichPowerItEngravesAndCutsAndAClickHasItCutOut) {
  Preset preset{.resolutionIndex = 0};
  preset.pens[0].power = 30;
  preset.pens[1].speed = 8;
  const auto addArea = [this](double x) { Add({Square(x, 1, 1)}).SetStrokeType(StrokeType::None); };
  const auto addLine = [this](double width) {
    CZR_VyrnObject& line = Add({Square(4, 1, 1)});
    line.SetFillType(FillType::None);
    line.SetStrokeColor(CZR_Color(StandardColor::Black));
    line.SetStrokeWidth(width);
  };
  const auto makeText = [] {
    ObjectPtr text = ZR_MakeText("Laser", {.font = InstalledFont()}, TextKind::Straight);
    text->SetStrokeType(StrokeType::None);
    text->SetPosition(1, 3);
    return text;
  };
  const ObjectPtr stencil = makeText();
  double aroundText = 0;  // inches
  for (const CutPath& each : ZR_ListCutPaths(std::array<const CZR_VyrnObject*, 1>{stencil.get()}))
    aroundText += each.path->GetLength() / kUnitsPerInch;
  const struct {
    std::function<void()> draw;
    const char *first, *part, *then;
    double inches;  // that are cut then
  } cases[] = {
      {[&] { addArea(1), addArea(2); },
       "Engraved with pen 1: power 30 %, speed 50 %  ·  cut along the edges\nNothing is cut", "1",
       "Cut with pen 2: power 50 %, speed 8 %  ·  engrave areas", 7},
      {[&] {
         addArea(1);
         page.AddObject(makeText());
       },
       "Engraved with pen 1: power 30 %, speed 50 %  ·  cut along the edges\nNothing is cut", "1",
       "Engraved with pen 1: power 30 %, speed 50 %\nCut with pen 2: power 50 %, speed 8 %  ·  engrave areas", 4},
      {[&] { page.AddObject(makeText()); },
       "Engraved with pen 1: power 30 %, speed 50 %  ·  cut along the edges\nNothing is cut", "1",
       "Cut with pen 2: power 50 %, speed 8 %  ·  engrave areas", aroundText},
      {[&] { addLine(1); }, "Cut with pen 1: power 30 %, speed 50 %  ·  all with pen 2: power 50 %, speed 8 %", "1",
       "Cut with pen 2: power 50 %, speed 8 %  ·  each color with its own pen", 4},
      {[&] { addArea(1), addLine(1); },
       "Engraved with pen 1: power 30 %, speed 50 %  ·  cut along the edges\n"
       "Cut with pen 1: power 30 %, speed 50 %  ·  all with pen 2: power 50 %, speed 8 %",
       "3",
       "Engraved with pen 1: power 30 %, speed 50 %  ·  cut along the edges\n"
       "Cut with pen 2: power 50 %, speed 8 %  ·  each color with its own pen",
       4},
      {[&] { addLine(5); },
       "Cut with pen 1: power 30 %, speed 50 %  ·  all with pen 2: power 50 %, speed 8 %\n"
       "1 thick line: only its middle is cut  ·  take all of its width",
       "3",
       "Engraved with pen 1: power 30 %, speed 50 %\nNothing is cut\n"
       "1 thick line: as it looks  ·  cut only the middle",
       0},
  };
  const auto expectText = [&](const char* text) {
    const QString html = qobject_cast<QLabel*>(At(General, "sPen"_code))->text();
    EXPECT_EQ(QTextDocumentFragment::fromHtml(html).toPlainText().toStdString(), text);
  };
  const auto click = [&](const char* part) {
    emit qobject_cast<QLabel*>(At(General, "sPen"_code))->linkActivated(part);
    QApplication::processEvents();
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.first);
    session.reset();
    page.RemoveAllObjects();
    Plan(preset);
    each.draw();
    Try([&] {
      expectText(each.first);
      click(each.part);
      expectText(each.then);
      const EngraveJob job(session->jobs.GetJobs().front(), document.GetMat(), GetPlanned(), {});
      double length = 0;
      for (const CutPath& path : ZR_ListCutPaths(job.vectorObjects)) length += path.path->GetLength();
      EXPECT_NEAR(length / kUnitsPerInch, each.inches, 0.01);
    });
    EXPECT_TRUE(document.GetCutPlan().answers.empty()) << "it was cancelled";
  }
}

// An anchor's thick black lines, on a sign whose red edge is cut: the black pen only engraves.
TEST_F(EngraveDialog, TellsOfThickLinesOnlyWhereTheyAreCut) {
  CZR_VyrnObject& anchor = Add({Square(1, 1, 1)});
  anchor.SetStrokeColor(CZR_Color(StandardColor::Black));
  anchor.SetStrokeWidth(5);
  CZR_VyrnObject& edge = Add({Square(0.5, 0.5, 2)});
  edge.SetFillType(FillType::None);
  edge.SetStrokeColor(CZR_Color(StandardColor::Red));
  for (const bool cuts : {true, false}) {
    Preset preset{.resolutionIndex = 0};
    preset.pens[0].vectorEnabled = cuts;
    Plan(preset);
    Try([&] {
      const QString text = qobject_cast<QLabel*>(At(General, "sPen"_code))->text();
      EXPECT_EQ(text.contains("thick"), cuts) << text.toStdString();
    });
  }
}

TEST_F(EngraveDialog, SaysWhatMakesNoStampAndAClickMakesOne) {
  Add({Square(1, 1, 1)}).SetStrokeType(StrokeType::None);
  Try([&] {
    const auto tell = [&] {
      const QString html = qobject_cast<QLabel*>(At(General, "sPen"_code))->text();
      return QTextDocumentFragment::fromHtml(html).toPlainText().toStdString();
    };
    EXPECT_THAT(tell(), Not(HasSubstr("Mirror")));
    Choose(General, "mTyp"_code, int(MarkMode::Stamp));
    EXPECT_THAT(tell(), HasSubstr("engraved away"));
    Tick(General, "cInv"_code);
    EXPECT_THAT(tell(), HasSubstr("reversed"));
    emit qobject_cast<QLabel*>(At(General, "sPen"_code))->linkActivated("2");
    QApplication::processEvents();
    EXPECT_TRUE(GetPlanned().mirror && GetPlanned().invert);
    EXPECT_THAT(tell(), Not(HasSubstr("Mirror")));
  });
}

TEST_F(EngraveDialog, SaysThatAHorizontalMatIsBurntTurnedAndAClickBurnsItAsItLies) {
  document.SetOrientation(DocumentMat::Horizontal, false);
  ASSERT_TRUE(document.SetMatSizeUnits({16000, 8000}));
  CZR_VyrnObject& sign = Add({Square(10, 1, 2)});
  sign.SetFillType(FillType::Color);
  Try([&] {
    const auto findBurnt = [this] {
      const EngraveJob job(session->jobs.GetJobs().front(), document.GetMat(), GetPlanned(), {});
      const CZR_DoubleRect box = ZR_MapBox(job.toField, job.bounds);
      return Point{std::round(box.left), std::round(box.top)};
    };
    auto* const line = qobject_cast<QLabel*>(At(General, "sPen"_code));
    EXPECT_TRUE(line->text().contains("turned"));
    EXPECT_EQ(findBurnt(), (Point{5, 10}));
    EXPECT_TRUE(ZR_LineOf(At(Paper, "ePax"_code))->text().startsWith("8")) << "across the bed";
    emit line->linkActivated("1");
    QApplication::processEvents();
    EXPECT_FALSE(line->text().contains("turned"));
    EXPECT_EQ(findBurnt(), (Point{10, 1}));
    EXPECT_TRUE(ZR_LineOf(At(Paper, "ePax"_code))->text().startsWith("16"));
  });
}

TEST_F(EngraveDialog, TheMatFollowsThePieceInTheRotaryAttachment) {
  for (const DocumentMat::Orientation orientation : {DocumentMat::Vertical, DocumentMat::Horizontal}) {
    session.reset();
    document.SetOrientation(orientation, false);
    const MatSize flat = document.GetMat().GetMatSizeUnits();
    Try([&] {
      Tick(Paper, "cRot"_code);
      Enter(At(Paper, "eDia"_code), "66 mm");
      const MatSize round = document.GetMat().GetMatSizeUnits();
      EXPECT_NE(round, flat);
      EXPECT_FALSE(At(Paper, "ePay"_code)->isEnabled());
      EXPECT_NEAR(ZR_GetEngraveField(document.GetMat()).y, 66 / 25.4 * std::numbers::pi, 0.001) << "it goes around";

      InNextDialog([](QWidget* add) { Enter(FindShown(add, "eNam"_code), "Glass"); }, "ok  "_code);
      Tick(General, "bAdd"_code);
      Choose(General, "mPrs"_code, 0);
      EXPECT_EQ(document.GetMat().GetMatSizeUnits(), flat);
      Choose(General, "mPrs"_code, 2);
      EXPECT_EQ(document.GetMat().GetMatSizeUnits(), round);
      Tick(General, "bRem"_code);
    });
  }
}

TEST_F(EngraveDialog, PanesAndMatFollowTheModel) {
  Try([&] {
    for (int model = 37; model >= 0; --model) {
      const auto isAmong = [model](std::set<int> models) { return int(models.contains(model)); };
      Choose(General, "mMod"_code, model);
      EXPECT_EQ(qobject_cast<QTreeView*>(At(Pens, "lvPn"_code))->model()->columnCount(),
                11 + isAmong({14}) * 2 + isAmong({15, 19, 20}) * 3 + isAmong({29, 31, 32}) * 4)
          << model;
      EXPECT_EQ(qobject_cast<QComboBox*>(At(General, "mDpi"_code))->count(), 8 + isAmong({14, 15}) - 2 * isAmong({34}));
      EXPECT_EQ(At(Advanced, "mLas"_code) != nullptr, model == 2);
      EXPECT_EQ(At(Paper, "cRot"_code) == nullptr, isAmong({33, 34}));
    }
    Choose(General, "mMod"_code, 5);
    Choose(Pens, "mPlW"_code, 1);
    EXPECT_EQ(GetPlanned().pens[0].frequency, 1950);
    Choose(General, "mMod"_code, 19);
    Tick(Paper, "cRot"_code);
    Enter(At(Paper, "eDia"_code), "50 mm");
    EXPECT_EQ(document.GetMat().GetMatSizeUnits(), (MatSize{6184, 17322}));
    Tick(Paper, "cRot"_code);
    for (const auto& [mode, tabs] : {std::pair(3, 5), {1, 4}, {0, 5}}) {
      Choose(General, "mTyp"_code, mode);
      EXPECT_EQ(dialog->findChild<QTabWidget*>()->count(), tabs);
    }
  });
  session.reset();
  EXPECT_EQ(document.GetMat().GetMatSizeUnits(), (MatSize{12000, 12000})) << "nothing was engraved";
}

// Its values would be proposed there as the project's.
TEST_F(EngraveDialog, AModelThatWasOnlyLookedAtLeavesNothingInTheProject) {
  AddCircle({2, 2}, 1.5);
  for (int run = 0; run < 2; ++run) {
    Open(
        [&] {
          for (const int model : {5, 19, 7}) Choose(General, "mMod"_code, model);
          InNextDialog(NameTheFile, "ok  "_code);
        },
        "bSav"_code);
    EXPECT_THAT(told, Contains(HasSubstr("saved")));
    EXPECT_EQ(document.GetCutPlan().materials.size(), 2u) << "the one from before, and the last";
  }
}

TEST_F(EngraveDialog, ThePreviewFollowsEveryPatternAndSize) {
  AddPhotograph();
  Open([&] {
    Tick(General, "bZms"_code);
    Choose(Mode, "mHlf"_code, 0);
    std::vector<QImage> seen;
    for (int i = 0; i < 8; ++i) {
      Choose(Mode, "mPat"_code, i / 2);
      Choose(Mode, "mMat"_code, 2 + i % 2);
      const QImage shown = At(Mode, "uPrs"_code)->grab().toImage();
      EXPECT_EQ(std::ranges::count(seen, shown), 0) << i;
      seen.push_back(shown);
    }
  });
}

}  // namespace
