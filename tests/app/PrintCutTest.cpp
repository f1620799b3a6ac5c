// Print and cut in the main window: the wizards against a recording cutter, and photographs.
#include <QCheckBox>
#include <QDialog>
#include <QLabel>
#include <QTimer>
#include <regex>

#include "app/documents/Export.h"
#include "app/documents/Save.h"
#include "core/MessageBox.h"
#include "core/platform/Platform.h"
#include "core/settings/groups/FileSettings.h"
#include "core/settings/groups/GeneralSettings.h"
#include "core/settings/groups/PageSettings.h"
#include "cutting/dialogs/VyrnCutUI.h"
#include "cutting/dialogs/VyrnCutterSaveCutDialog.h"
#include "cutting/models/Dialects.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/cut/CutPlan.h"
#include "document/objects/ObjectShaping.h"
#include "document/undo/VyrnAutosave.h"
#include "formats/base/Formats.h"
#include "geometry/Boxes.h"
#include "output/VyrnOutputPrep.h"
#include "print/PrintPage.h"
#include "print/PrintedMarks.h"
#include "printcut/Camera.h"
#include "printcut/dialogs/Photographs.h"
#include "printcut/dialogs/PrintCutCommands.h"
#include "project/FileFormats.h"
#include "project/ProjectFile.h"
#include "raster/VyrnObjectImage.h"
#include "raster/dialogs/ExportOptionsDialogs.h"
#include "tests/app/MainWindow.h"
#include "tests/core/Outside.h"
#include "tests/core/WebServer.h"
#include "tests/cutting/devices/Machine.h"
#include "tests/document/objects/Objects.h"
#include "tests/printcut/ScanningSheet.h"
#include "tests/raster/Pictures.h"

namespace {

using testing::HasSubstr;

void Hit(QWidget* widget, int key, Qt::KeyboardModifiers held = {}) {
  for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
    QKeyEvent event(type, key, held);
    QApplication::sendEvent(widget, &event);
  }
}

void InDialog(std::function<void(QWidget* dialog)> act) {
  AfterJobs([act = std::move(act)] { act(QApplication::activeModalWidget()); });
}

void Load(QWidget* button, const CZR_Path& file) {
  InDialog([&](QWidget* panel) {
    panel->findChild<QLineEdit*>("fileNameEdit")->setText(QString::fromStdString(file.GetPath()));
    static_cast<QDialog*>(panel)->accept();
  });
  Click(button);
}

class PrintCut : public MainWindow {
 protected:
  PrintCut() {
    ZR_Settings<GeneralSettings>().show_cut_data_sent_window = false;
    window->GetDocument()->SetMatSizeUnits({12000, 12000});
    PageSettings& paper = ZR_Settings<PageSettings>();
    paper.page_paper = "sheet", paper.page_width = paper.page_height = 12;
    ZR_AddPrintCutDialogs();
    for (auto& [dialog, run] : ZR_CutDialogs()) {
      run = [this, real = run](CutSession& session) {
        device = session.GetDevice();
        if (!machine) device->SetOpener([this] { return wire.Open(); });
        return real(session);
      };
    }
    ZR_CutDialogs()[CutDialog::Cut] = [this](CutSession& session) {
      session.GetDevice()->SetOpener([this] { return wire.Open(); });
      session.BuildJobs();
      return std::exchange(cutAnswer, "not!"_code);
    };
    auto shape = std::make_unique<CZR_VyrnObjectShape>();
    for (const Point at : kDesign) shape->GetPathList().LineTo(at.x * 96, at.y * 96);
    shape->GetPathList().EndPath(PathEnd::Open);
    shape->GetPathList().RecomputeBounds();
    Page().AddObject(std::move(shape));
  }
  ~PrintCut() override {
    ZR_CutDialogs() = m_dialogs;
    ZR_Platform().messageBox = m_messageBox;
    ZR_DeviceSleeper() = m_sleeper;
    ZR_Cameras() = m_cameras;
  }

  CZR_VyrnCutterSettings& Choose(const char* brand, std::size_t model = 0) {
    cutter.emplace(BrandNamed(brand)).SetModelIndex(model);
    CZR_VyrnCutterSettings& settings = cutter->GetSettings();
    settings.GetTool(0).bladeOffset = settings.GetTool(0).overcut = 0;
    settings.cutMode = CutMode::Wysiwyg;  // on a roll, a job without marks would begin at the origin
    return settings;
  }
  void Run(CutRoad road, std::function<void(QWidget* dialog)> act) {
    wire = {.answers = wire.answers};
    if (act) InDialog(std::move(act));
    CZR_VyrnCutUI(*window, *cutter).Start(road);
  }

  void JogTo(QWidget* pad, Point head) const {
    for (const auto& [held, step] : {std::pair(Qt::KeyboardModifiers(Qt::ShiftModifier), 300),
                                     {Qt::NoModifier, 50},
                                     {Qt::ControlModifier, 10},
                                     {Qt::ShiftModifier | Qt::ControlModifier, 2}}) {
      for (long n = std::lround((head.x - double(device->GetHead().x)) / step); n != 0; n += n > 0 ? -1 : 1)
        Hit(pad, n > 0 ? Qt::Key_Up : Qt::Key_Down, held);
      for (long n = std::lround((head.y - double(device->GetHead().y)) / step); n != 0; n += n > 0 ? -1 : 1)
        Hit(pad, n > 0 ? Qt::Key_Left : Qt::Key_Right, held);
    }
  }

  // Where the blade has been down.
  Polyline GetCut() const {
    Polyline points;
    const std::regex down(R"(D(-?\d[-\d,]*))");
    for (auto each = std::sregex_iterator(wire.bytes.begin(), wire.bytes.end(), down); each != std::sregex_iterator();
         ++each) {
      const std::vector<CZR_String> numbers = CZR_String((*each)[1].str()).Split(",");
      for (std::size_t i = 1; i < numbers.size(); i += 2)
        points.push_back({std::stod(numbers[i - 1]), std::stod(numbers[i])});
    }
    return points;
  }

  static inline const Polyline kDesign{{3, 2}, {8, 2.5}, {7.5, 8}, {3, 7}, {3, 2}};
  std::optional<CZR_VyrnCutter> cutter;
  CZR_VyrnDevice* device = nullptr;
  Wire wire;
  std::optional<Machine> machine;  // in its place
  Code cutAnswer = "ok  "_code;
  std::string told;

 private:
  std::remove_reference_t<decltype(ZR_CutDialogs())> m_dialogs = std::exchange(ZR_CutDialogs(), {});
  Sleeper m_sleeper = std::exchange(ZR_DeviceSleeper(), [](auto) {});
  Cameras m_cameras = std::exchange(ZR_Cameras(), {[] { return std::vector<CZR_String>(); }, {}});
  decltype(Platform::messageBox) m_messageBox = std::exchange(
      ZR_Platform().messageBox, [this](const CZR_MessageBox& box) { return told += box.text, "ok  "_code; });
};

}  // namespace

TEST_F(PrintCut, TheCutFollowsASheetThatLiesAskew) {
  using enum MarkPlacement;
  constexpr auto kTall = DocumentMat::Vertical, kWide = DocumentMat::Horizontal;
  const struct {
    const char* brand;
    Point laserSign;
    MarkPlacement placement;
    DocumentMat::Orientation orientation;
    double degrees;
    std::vector<Corner> walk;  // on the page
  } cases[] = {
      {"plottergeneric", {1, -1}, ThreeTop, kTall, 2, {TopLeft, TopRight, BottomRight}},
      {"madrel", {1, -1}, ThreeTop, kWide, -2, {BottomLeft, TopLeft, TopRight}},
      {"madrel", {1, -1}, ThreeBottom, kTall, -2, {TopLeft, BottomLeft, BottomRight}},
      {"ramtin", {1, 1}, ThreeBottom, kWide, 2, {BottomLeft, BottomRight, TopRight}},
      {"saga", {1, -1}, ThreeTopBackwards, kTall, 2, {BottomRight, TopRight, TopLeft}},
      {"madrel", {1, -1}, ThreeTopBackwards, kWide, -2, {TopRight, TopLeft, BottomLeft}},
      {"plottergeneric", {1, -1}, Four, kTall, -2, {TopLeft, TopRight, BottomRight}},
      {"madrel", {1, -1}, ThreeTop, kTall, -2, {TopLeft, TopRight, BottomRight, BottomLeft}},
      {"ramtin", {1, 1}, ThreeTop, kWide, 2, {BottomLeft, TopLeft, TopRight, BottomRight}},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(&one - cases);
    CZR_VyrnCutterSettings& settings = Choose(one.brand);
    settings.laserOffset = {200, 300};
    window->GetDocument()->GetCutPlan() = {.mirror = {.x = true}};  // since an iron-on
    settings.GetRegMarks()->SetPlacement(one.placement);
    window->GetDocument()->SetOrientation(one.orientation, false);
    Page().SetRegMarks(one.walk.size() == 4 ? PageRegMarks{PageRegMarks::Corners, {}, {2, 1}, {9, 1}, {9, 9}, {2, 9}}
                                            : PageRegMarks{});
    const CutFrame frame = cutter->MakeFrame(window->GetDocument()->GetMat());
    const RegMarkCorrection lies{
        .offset = {-0.3, 0.4}, .scale = {1.01, 1.01}, .origin = {5, 5}, .degrees = one.degrees};
    const auto printed = [&](Point inches) { return frame.ToDevice(lies.Apply(inches) * 96); };
    const auto expectCut = [&](auto place, double within) {
      ASSERT_EQ(GetCut().size(), 4u) << wire.bytes;
      for (const Point at : GetCut()) {
        const auto off = [&](Point inches) { return ZR_Distance(at, place(inches)); };
        EXPECT_LE(off(std::ranges::min(kDesign, {}, off)), within);
      }
    };

    const Corners marks = cutter->BuildMarks(Page())->expected;
    Run(CutRoad::PrintAndCut, [&](QWidget* dialog) {
      Click(FindShown(dialog, "bNxt"_code));
      QWidget* const pad = FindShown(dialog, "uDir"_code);
      for (const Corner corner : one.walk) {
        const Point head = printed(marks[corner] * (1. / 1016)) + Point{200 * one.laserSign.x, 300 * one.laserSign.y};
        const Point guess{double(device->GetHead().x), double(device->GetHead().y)};
        EXPECT_TRUE(corner == one.walk[0] || ZR_Distance(guess, head) < 450);
        JogTo(pad, head);
        Hit(pad, Qt::Key_Return);
      }
    });
    expectCut(printed, 2);
    EXPECT_FALSE(settings.GetRegMarks()->GetValues().enabled) << "the next print has marks, whatever it is for";

    EXPECT_TRUE(std::exchange(window->GetDocument()->GetCutPlan().mirror.x, false));
    cutAnswer = "ok  "_code;
    Run(CutRoad::Cut, {});
    expectCut([&](Point inches) { return frame.ToDevice(inches * 96); }, 1);
  }
  EXPECT_EQ(told, "");
}

// It tells where its head is, counted from another origin than the program's.
TEST_F(PrintCut, AnEclipsCutsWhereItsLaserHasPointed) {
  CZR_VyrnCutterSettings& settings = Choose("eclips");
  settings.laserOffset = {-20, 892};
  const CutFrame frame = cutter->MakeFrame(window->GetDocument()->GetMat());
  const RegMarkCorrection lies{.offset = {-0.3, 0.4}, .scale = {1, 1}, .origin = {5, 5}, .degrees = 2};
  const auto printed = [&](Point inches) {
    return frame.ToDevice(lies.Apply(inches) * 96) +
           Point{double(settings.originOffset.x), double(settings.originOffset.y)};
  };
  std::atomic<long> x = 0, y = 0;
  machine.emplace(settings, [&](const std::string& heard) -> std::string {
    if (heard.ends_with("!MS;")) return "!1;";
    if (heard.ends_with("PG;")) return "!OK;";
    if (heard.ends_with("!GBX;")) return ZR_FormatText("!%d;", x.load());
    return heard.ends_with("!GBY;") ? ZR_FormatText("!%d;", y.load()) : "";
  });
  const Corners marks = cutter->BuildMarks(Page())->expected;
  Run(CutRoad::PrintAndCut, [&](QWidget* dialog) {
    Click(FindShown(dialog, "bNxt"_code));
    for (const Corner corner : {TopLeft, BottomRight}) {
      const Steps head = ZR_RoundSteps(printed(marks[corner] * (1. / 1016))) + settings.laserOffset;
      x = head.x, y = head.y;
      Hit(FindShown(dialog, "uDir"_code), Qt::Key_Return);
    }
  });
  wire.bytes = machine->End();
  ASSERT_EQ(GetCut().size(), 4u) << wire.bytes << told;
  for (std::size_t i = 0; i < 4; ++i) EXPECT_LE(ZR_Distance(GetCut()[i], printed(kDesign[i + 1])), 3) << wire.bytes;
}

// Whatever has changed since, also on the way through a project.
TEST_F(PrintCut, ASheetIsCutByTheMarksThatWerePrinted) {
  CZR_VyrnCutterSettings& settings = Choose("plottergeneric");
  settings.laserOffset = {200, 300};
  window->GetDocument()->GetCutPlan().jobs.byColor = true;  // with one correction
  ObjectPtr inner = Page().GetRoot().GetChild(0)->Duplicate(DuplicateFlags::Geometry);
  inner->SetStrokeColor(CZR_Color(StandardColor::Red));
  inner->SetFillColor(CZR_Color(StandardColor::Red));
  ZR_Scale(*Page().AddObject(std::move(inner)), 0.5, 0.5);
  const Corners marks = cutter->BuildMarks(Page())->expected;
  ZR_KeepPrint(Page(), *cutter, *cutter->BuildMarks(Page()));
  const CZR_Path file = TestFile("sheet.vyrp5");
  ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(file, *window->GetDocument()));
  ASSERT_TRUE(window->OpenFile(file));

  settings.GetRegMarks()->SetSize(40);
  Page().GetRoot().GetChild(0)->SetPosition(2, 2);  // an inch to the left
  Page().AddObject(Page().GetRoot().GetChild(1)->Duplicate(DuplicateFlags::Geometry))->SetPosition(9, 8);
  const CutFrame frame = cutter->MakeFrame(window->GetDocument()->GetMat());
  for (const double stretch : {1., 1.05}) {
    told.clear();
    Run(CutRoad::PrintAndCut, [&](QWidget* dialog) {
      Click(FindShown(dialog, "bNxt"_code));
      QWidget* const pad = FindShown(dialog, "uDir"_code);
      for (const Corner corner : {TopLeft, TopRight, BottomRight}) {
        JogTo(pad, frame.ToDevice(marks[corner] * (stretch * 96 / 1016)) + Point{200, -300});
        Hit(pad, Qt::Key_Return);
      }
    });
    EXPECT_THAT(told, HasSubstr("This page has changed since it was printed"));
    EXPECT_EQ(CZR_String(told).Contains("5.0 % farther apart"), stretch > 1) << told;
    const Polyline cut = GetCut();
    EXPECT_EQ(cut.size(), 8u) << "what was added is not on the sheet: " << wire.bytes;
    for (const Point at : kDesign) {
      const Point wanted = frame.ToDevice(at * (stretch * 96));
      EXPECT_TRUE(std::ranges::any_of(cut, [&](Point each) { return ZR_Distance(each, wanted) < 4; })) << at.x;
    }
  }
}

// Of labels, only the frames are cut. Ticks may be older than the print, though.
TEST_F(PrintCut, WhatIsNotTickedStaysOnThePrintedSheet) {
  Choose("kov");
  ObjectPtr name = Page().GetRoot().GetChild(0)->Duplicate(DuplicateFlags::Geometry);
  name->SetStrokeColor(CZR_Color(StandardColor::Red));
  name->SetFillColor(CZR_Color(StandardColor::Red));
  ZR_Scale(*Page().AddObject(std::move(name)), 0.5, 0.5);
  ZR_KeepPrint(Page(), *cutter, *cutter->BuildMarks(Page()));
  CutPlan& plan = window->GetDocument()->GetCutPlan();
  plan.colors = {{.name = "#FF0000", .isCut = false}};
  Run(CutRoad::PrintAndCut, [](QWidget* wizard) {
    Click(FindShown(wizard, "bNxt"_code));
    Click(FindShown(wizard, "bNxt"_code));
  });
  EXPECT_EQ(GetCut().size(), 4u) << wire.bytes;
  ASSERT_EQ(plan.colors.size(), 1u);
  EXPECT_FALSE(plan.colors[0].isCut) << "it was chosen for the page";
}

TEST_F(PrintCut, StickersThatWereGroupedOrUngroupedSinceTheirPrintAreCut) {
  Choose("kov");
  ZR_Scale(*Page().AddObject(Page().GetRoot().GetChild(0)->Duplicate(DuplicateFlags::Geometry)), 0.5, 0.5);
  for (const bool wasGrouped : {true, false}) {
    window->OnCommand("sall"_code);
    if (wasGrouped) window->OnCommand("mObg"_code);
    ZR_KeepPrint(Page(), *cutter, *cutter->BuildMarks(Page()));
    window->OnCommand(wasGrouped ? "mObu"_code : "mObg"_code);
    ASSERT_EQ(Page().GetRoot().GetChildren().size(), wasGrouped ? 2u : 1u);
    EXPECT_EQ(ZR_CompareWithPrint(*Page().printed, Page(), *cutter), SincePrint::Same);
    Run(CutRoad::PrintAndCut, [](QWidget* dialog) {
      Click(FindShown(dialog, "bNxt"_code));
      Click(FindShown(dialog, "bNxt"_code));
    });
    EXPECT_EQ(GetCut().size(), 8u) << wasGrouped;
  }
}

// One name on a sheet of place cards has changed.
TEST_F(PrintCut, WhatWasExportedAloneWithItsMarksIsCutAlone) {
  ZR_AddFileFormats();
  ZR_OfferMarksToFiles();
  ZR_Settings<FileSettings>().export_reg_marks = true;
  Choose("kov");
  ZR_UserCutters().AddUnique(*cutter);
  ZR_UserCutters().SetCurrent(&*cutter);
  ObjectPtr other = Page().GetRoot().GetChild(0)->Duplicate(DuplicateFlags::Geometry);
  window->OnCommand("sall"_code);
  window->OnCommand("mObg"_code);
  ZR_Scale(*Page().AddObject(std::move(other)), 0.5, 0.5);
  for (const auto& [parts, isPrinted, count] : {std::tuple(ExportParts::All, false, 8u),
                                                {ExportParts::Selected, false, 4u},
                                                {ExportParts::Selected, true, 4u}}) {
    if (isPrinted) ZR_KeepPrint(Page(), *cutter, *cutter->BuildMarks(Page()));
    ASSERT_TRUE(ZR_SaveTo(*window, TestFile("cards.vyrp5")));
    ASSERT_TRUE(ZR_ExportTo(*window, TestFile("cards.pdf"), parts)) << told;
    EXPECT_TRUE(window->GetDocument()->GetCutPlan().isNoted) << "or the print is forgotten";
    Run(CutRoad::PrintAndCut, [](QWidget* dialog) {
      Click(FindShown(dialog, "bNxt"_code));
      Click(FindShown(dialog, "bNxt"_code));
    });
    EXPECT_EQ(GetCut().size(), count);
  }
  ZR_UserCutters().RemoveCutter(*cutter);
}

TEST_F(PrintCut, AStickerThatWasCutAndPastedIsStillCutWhereItWasPrinted) {
  Choose("kov");
  ZR_KeepPrint(Page(), *cutter, *cutter->BuildMarks(Page()));
  const auto cutSheet = [this] {
    Run(CutRoad::PrintAndCut, [](QWidget* dialog) {
      Click(FindShown(dialog, "bNxt"_code));
      Click(FindShown(dialog, "bNxt"_code));
    });
    return GetCut();
  };
  const Polyline before = cutSheet();
  for (const auto& [paste, isMoved] : {std::pair("mPst"_code, false), {"past"_code, true}}) {
    for (const Code code : {"sall"_code, "cut "_code, paste}) window->OnCommand(code);
    EXPECT_EQ(ZR_CompareWithPrint(*Page().printed, Page(), *cutter) == SincePrint::Changed, isMoved);
    const Polyline after = cutSheet();
    ASSERT_EQ(after.size(), 4u) << told;
    EXPECT_TRUE(std::ranges::equal(after, before, [](Point a, Point b) { return ZR_IsNear(a, b, 1.5); }));
  }
}

TEST_F(PrintCut, ACircleDoesNotTakeThePlaceOfASquareThatIsGone) {
  Choose("kov");
  const auto add = [this](auto outline) {
    auto shape = std::make_unique<CZR_VyrnObjectShape>();
    outline(shape->GetPathList());
    shape->GetPathList().RecomputeBounds();
    return Page().AddObject(std::move(shape));
  };
  CZR_VyrnObject* const square = add([](CZR_VyrnPathList& paths) {
    for (const Point at : {Point{0, 0}, {96, 0}, {96, 96}, {0, 96}}) paths.LineTo(at.x, at.y);
    paths.EndPath(PathEnd::Close);
  });
  ZR_KeepPrint(Page(), *cutter, *cutter->BuildMarks(Page()));
  Page().GetRoot().RemoveChild(*square);
  add([](CZR_VyrnPathList& paths) { paths.AddCircle({0, 0, 96, 96}); });
  EXPECT_EQ(ZR_CompareWithPrint(*Page().printed, Page(), *cutter), SincePrint::Changed);
}

TEST_F(PrintCut, HalfOfAPrintedSheetIsCutWhereOnlyTheSelectionIsWanted) {
  Choose("kov");
  CZR_VyrnObject* const other = Page().AddObject(Page().GetRoot().GetChild(0)->Duplicate(DuplicateFlags::Geometry));
  ZR_Scale(*other, 0.5, 0.5);
  ZR_KeepPrint(Page(), *cutter, *cutter->BuildMarks(Page()));
  Polyline before;
  for (const Code since : {Code(0), "move"_code, "mPgc"_code}) {  // it may also be selected on a copy of the page
    if (since == "move"_code) Page().GetRoot().GetChild(0)->SetPosition(2, 2);
    if (since == "mPgc"_code) window->OnCommand(since);
    Page().GetSelection().Clear();
    Page().GetSelection().Add(*Page().GetRoot().GetChild(0));
    ZR_CutDialogs()[CutDialog::Cut] = [](CutSession& session) {
      session.jobs.onlySelected = true;
      return CutAnswer::kPrintAndCut;
    };
    Run(CutRoad::Cut, [](QWidget* dialog) {
      Click(FindShown(dialog, "bNxt"_code));
      Click(FindShown(dialog, "bNxt"_code));
    });
    const Polyline cut = GetCut();
    EXPECT_EQ(cut.size(), 4u) << ZR_CodeText(since);
    const auto isNear = [](Point a, Point b) { return ZR_IsNear(a, b, 1.5); };
    EXPECT_TRUE(before.empty() || std::ranges::equal(cut, before, isNear));
    before = cut;
  }
}

// Prices and dates change on labels whose frames stay. One label may be printed alone, and the others lie on a sheet
// that was printed before.
TEST_F(PrintCut, OnlyChangesOfWhatIsCutAreToldOfAndWhatWasNotPrintedWithTheLast) {
  Choose("kov");
  CZR_VyrnObject* const price = Page().AddObject(Page().GetRoot().GetChild(0)->Duplicate(DuplicateFlags::Geometry));
  price->SetCutDrawType(CutDrawType::PrintCutPrint);
  CZR_VyrnObject* const label = Page().AddObject(Page().GetRoot().GetChild(0)->Duplicate(DuplicateFlags::Geometry));
  ZR_KeepPrint(Page(), *cutter, *cutter->BuildMarks(Page()));
  ZR_Scale(*price, 0.5, 0.5);
  EXPECT_EQ(ZR_CompareWithPrint(*Page().printed, Page(), *cutter), SincePrint::Same);
  for (CZR_VyrnObject* const each : {Page().GetRoot().GetChild(0), label}) {
    Page().GetSelection().Clear();
    Page().GetSelection().Add(*each);
    ZR_KeepPrint(Page(), *cutter, *cutter->BuildMarks(Page()), true);
    EXPECT_EQ(ZR_CompareWithPrint(*Page().printed, Page(), *cutter), SincePrint::Changed);
  }
}

// Or a careful user stops there: the preview has the old name.
TEST_F(PrintCut, TheWindowSaysThatItShowsAnOlderPrint) {
  Choose("kov");
  CZR_VyrnObject* const price = Page().AddObject(Page().GetRoot().GetChild(0)->Duplicate(DuplicateFlags::Geometry));
  price->SetCutDrawType(CutDrawType::PrintCutPrint);
  price->SetFillColor(CZR_Color(StandardColor::Red));
  const auto readLine = [this] {
    std::string line;
    Run(CutRoad::PrintAndCut, [&](QWidget* dialog) {
      line = qobject_cast<QLabel*>(FindShown(dialog, "sJob"_code))->text().toStdString();
      Hit(dialog, Qt::Key_Escape);
    });
    return line;
  };
  const std::function<void()> changes[] = {[&] { ZR_Scale(*price, 0.5, 0.5); },
                                           [&] { price->SetFillColor(CZR_Color(StandardColor::Blue)); },
                                           [&] { Page().GetRoot().RemoveChild(*price); }};
  for (const auto& change : changes) {
    ZR_KeepPrint(Page(), *cutter, *cutter->BuildMarks(Page()));
    EXPECT_THAT(readLine(), testing::Not(HasSubstr("changed since")));
    change();
    EXPECT_THAT(readLine(), HasSubstr("changed since"));
  }
}

// Such a text is left uncut, as nobody has said otherwise.
TEST_F(PrintCut, ANewDateOnALabelIsNoChangeOfWhatIsCut) {
  Choose("kov");
  const auto add = [this](double left, double size, CutDrawType type) {
    auto shape = std::make_unique<CZR_VyrnObjectShape>();
    for (const Point at : {Point{0, 0}, {1, 0}, {1, 1}, {0, 1}})
      shape->GetPathList().LineTo(left + at.x * size, left + at.y * size);
    shape->GetPathList().EndPath(PathEnd::Close);
    shape->GetPathList().RecomputeBounds();
    shape->SetCutDrawType(type);
    return Page().AddObject(std::move(shape));
  };
  Page().GetRoot().RemoveChild(*Page().GetRoot().GetChild(0));
  add(200, 300, CutDrawType::PrintCutCut);
  add(210, 280, CutDrawType::PrintCutPrint);
  CZR_VyrnObject* const date = add(250, 50, CutDrawType::Cut);
  date->SetFillType(FillType::Color);
  date->SetFillColor({0, 0, 200});
  Page().NumberObjects();
  ZR_KeepPrint(Page(), *cutter, *cutter->BuildMarks(Page()));
  ZR_Scale(*date, 0.9, 0.9);
  EXPECT_EQ(ZR_CompareWithPrint(*Page().printed, Page(), *cutter), SincePrint::Same);
}

class PrintedPage : public PrintCut {
 protected:
  PrintedPage() {
    Choose("kov");
    Page().SetRegMarks({.kind = PageRegMarks::Corners,  // that go with no sticker
                        .topLeft = {0.5, 0.5},
                        .topRight = {11.5, 0.5},
                        .bottomRight = {11.5, 11.5},
                        .bottomLeft = {0.5, 11.5}});
    ZR_Platform().messageBox = [this](const CZR_MessageBox&) { return ++asked, answer; };
  }

  void MoveTo(double x, double y) { Page().GetRoot().GetChild(0)->SetPosition(x, y); }
  void Print() { ZR_KeepPrint(Page(), *cutter, *cutter->BuildMarks(Page())); }

  // Rounded, as only the sheet matters.
  Point CutSheet(Code its = "ok  "_code) {
    answer = its;
    asked = 0;
    Run(CutRoad::PrintAndCut, [this](QWidget* dialog) {
      isTold = FindShown(dialog, "sNow"_code);
      Click(FindShown(dialog, "bNxt"_code));
      Click(FindShown(dialog, "bNxt"_code));
    });
    const Polyline cut = GetCut();
    EXPECT_EQ(cut.size(), 4u);
    return cut.empty() ? Point() : cut[0] * (1 / 100.);
  }

  // What another version has written, if asked for.
  void Reopen(bool keepsCopy = true) {
    const CZR_Path file = TestFile("sheet.vyrp5");
    ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(file, *window->GetDocument()));
    const std::string text(ZR_AsText(*file.ReadWholeFile()));
    const std::size_t copy = text.find("<printed>"), end = text.find("</printed>");
    ASSERT_NE(end, text.npos);
    if (!keepsCopy) file.WriteWholeFile(text.substr(0, copy) + text.substr(end + 10));
    ASSERT_TRUE(window->OpenFile(file));
  }

  Code answer{};
  int asked = 0;
  bool isTold = false;  // that the page is cut as it is now
};

TEST_F(PrintedPage, IsCutAsItWasPrintedOrAsItIsNow) {
  MoveTo(3, 4);
  const Point now = CutSheet();
  MoveTo(1, 1);
  Print();
  const Point printed = CutSheet();
  EXPECT_EQ(asked, 0);
  MoveTo(3, 4);
  Reopen();
  EXPECT_TRUE(ZR_IsNear(CutSheet("ok  "_code), printed, 0.02));
  EXPECT_EQ(asked, 1);
  EXPECT_FALSE(isTold);
  EXPECT_TRUE(ZR_IsNear(CutSheet("No!!"_code), now, 0.02));
  EXPECT_TRUE(isTold);
  Reopen(false);
  EXPECT_TRUE(ZR_IsNear(CutSheet(), now, 0.02)) << "the page is all that is known";
  EXPECT_EQ(asked, 0);
  EXPECT_TRUE(isTold);
  Print();
  MoveTo(1, 1);
  EXPECT_TRUE(ZR_IsNear(CutSheet(), now, 0.02)) << "the last print counts";
}

TEST_F(PrintedPage, IsKnownTomorrowIfItsProjectWasOnlyOpenedAndPrinted) {
  Print();
  Reopen(false);
  Print();
  window->OnCommand("clos"_code);
  ASSERT_TRUE(window->OpenFile(TestFile("sheet.vyrp5")));
  EXPECT_TRUE(Page().printed && Page().printed->page);
  EXPECT_EQ(asked, 0);
}

TEST_F(PrintedPage, IsAlsoCutFromACopyOfIt) {
  MoveTo(1, 1);
  Print();
  const Point printed = CutSheet();
  window->OnCommand("mPgc"_code);
  MoveTo(3, 4);
  EXPECT_TRUE(ZR_IsNear(CutSheet(), printed, 0.02));
}

TEST_F(PrintedPage, IsKnownAfterItWasUndoneAndRedone) {
  window->OnCommand("mPgc"_code);
  MoveTo(1, 1);
  Print();
  const Point printed = CutSheet();
  window->OnCommand("undV"_code);
  window->OnCommand("redV"_code);
  ASSERT_EQ(window->GetDocument()->GetPageCount(), 2u);
  MoveTo(3, 4);
  EXPECT_TRUE(ZR_IsNear(CutSheet(), printed, 0.02));
}

TEST_F(PrintCut, AFileThatCannotBeWrittenTakesNoSheetsPlace) {
  ZR_AddFileFormats();
  ZR_OfferMarksToFiles();
  Choose("kov");
  Page().GetRoot().GetChild(0)->SetPosition(1.5, 1.5);
  ZR_UserCutters().AddUnique(*cutter);
  ZR_UserCutters().SetCurrent(&*cutter);
  ZR_KeepExportOptions({.wantsRegMarks = true});
  const CZR_Path file = TestFile("sheet.svg");
  ASSERT_TRUE(ZR_ExportTo(*window, file));
  const auto sheet = Page().printed;
  ASSERT_TRUE(sheet);
  Page().GetRoot().GetChild(0)->SetPosition(1.6, 1.8);
  EXPECT_FALSE(ZR_ExportTo(*window, CZR_Path().SetInFolder("sheet.svg", file)));
  EXPECT_EQ(Page().printed, sheet);
  ZR_KeepExportOptions({});
  ZR_UserCutters().RemoveCutter(*cutter);
}

// At home there is no printer: a page as large as the mat would be shrunk elsewhere, or lose its marks.
TEST_F(PrintCut, ASheetInAPdfIsAsLargeAsItsPaperIfAllLiesOnIt) {
  ZR_AddFileFormats();
  ZR_OfferMarksToFiles();
  Choose("silhouette_cameo3");
  ZR_UserCutters().AddUnique(*cutter);
  ZR_UserCutters().SetCurrent(&*cutter);
  ZR_KeepExportOptions({.wantsRegMarks = true});
  const CZR_DoubleRect printable{0.25, 0.25, 8, 11.4};
  window->GetDocument()->GetCutPlan().paper = {"iso_a4_210x297mm", {210 / 25.4, 297 / 25.4}, printable, false};
  for (const auto& [right, page] : {std::pair(6., "/MediaBox [0 0 595.2"), {10., "/MediaBox [0 0 864 864 "}}) {
    Page().GetRoot().RemoveAllChildren(Leaving::InPlace);
    Page().AddObject(Box(2, 3, right, 5));
    InDialog([](QWidget* warning) {  // of marks beyond the paper
      QWidget* const goOn = warning ? FindShown(warning, "ok  "_code) : nullptr;
      if (goOn) Click(goOn);
    });
    const CZR_Path file = TestFile("sheet.pdf");
    ASSERT_TRUE(ZR_ExportTo(*window, file));
    EXPECT_THAT(std::string(ZR_AsText(file.ReadWholeFile().value())), HasSubstr(page)) << right;
  }
  ZR_KeepExportOptions({});
  ZR_UserCutters().RemoveCutter(*cutter);
}

// Labels on A4, as people lay them out: beside the corner, or nearly as wide as the paper.
TEST_F(PrintCut, MarksLieInsideThePaperWhereItHasNoRoomForThemAroundTheDesign) {
  constexpr double kMm = 1 / 25.4;
  window->GetDocument()->SetMatSizeUnits({11693, 8268});
  Choose("silhouette_cameo3");
  for (const auto& [name, box, areAround] : {std::tuple("in the middle", CZR_DoubleRect{70, 100, 140, 150}, true),
                                             {"near the corner", {16, 16, 106, 66}, false},
                                             {"150 mm wide", {30, 60, 180, 140}, false},
                                             {"on a mark, wherever they lie", {7, 7, 97, 57}, true},
                                             {"larger than the paper", {-5, 30, 215, 140}, true}}) {
    for (const double margin : {6.35, 12.7}) {  // printers differ
      SCOPED_TRACE(ZR_FormatText("%s, %f", name, margin));
      const CZR_DoubleRect printable = ZR_ScaledBox({margin, margin, 210 - margin, 297 - margin}, kMm);
      window->GetDocument()->GetCutPlan().paper = {"iso_a4_210x297mm", {210 * kMm, 297 * kMm}, printable, false};
      Page().GetRoot().RemoveAllChildren(Leaving::InPlace);
      Page().AddObject(Box(box.left * kMm, box.top * kMm, box.right * kMm, box.bottom * kMm));
      const BuiltMarks marks = ZR_BuildPageMarks(*cutter, Page()).value();
      const bool isTooNear = margin > 10 && box.left < 20;
      EXPECT_EQ(marks.rectangle == cutter->BuildMarks(Page())->rectangle, areAround || isTooNear);
      EXPECT_TRUE(areAround || isTooNear || marks.GetOverhang(printable) == (CZR_DoubleRect{0, 0, 0, 0}));
      ZR_KeepPrint(Page(), *cutter, marks);
      Page().GetRoot().GetChild(0)->SetPosition(3, 5);
      EXPECT_EQ(PrintedMarks(*cutter, Page(), Page().printed, false).Build()->rectangle, marks.rectangle)
          << "they lead the cut to where they were printed";
    }
  }
}

TEST_F(PrintCut, MarksGoAroundAPhotographOfWhichOnlyAPartIsCut) {
  Choose("silhouette_cameo3");
  const CZR_DoubleRect printable{0.25, 0.25, 8.25, 10.75};
  window->GetDocument()->GetCutPlan().paper = {"na_letter_8.5x11in", {8.5, 11}, printable, false};
  for (const auto& [name, box, areFree] : {std::tuple("with room around it", CZR_DoubleRect{3, 3, 6, 7}, true),
                                           {"with room only at the paper's edge", {1.2, 1.6, 7.1, 9.5}, true},
                                           {"as large as the paper", {0, 0, 8.5, 11}, false}}) {
    SCOPED_TRACE(name);
    Page().GetRoot().RemoveAllChildren(Leaving::InPlace);
    CZR_VyrnObject& photograph = *Page().AddObject(Box(box.left, box.top, box.right, box.bottom));
    photograph.SetCutDrawType(CutDrawType::PrintCutPrint);
    photograph.SetFillType(FillType::Color);
    Page().AddObject(Box(4, 4, 5, 5));
    const BuiltMarks marks = ZR_BuildPageMarks(*cutter, Page()).value();
    EXPECT_EQ(marks.rectangle.Contains(box), areFree);
    EXPECT_EQ(ZR_HasPrintOnMarks(Page(), marks, MarkKind::ByCutter), !areFree);
    EXPECT_EQ(marks.GetOverhang(printable), (CZR_DoubleRect{0, 0, 0, 0}));
    ZR_KeepPrint(Page(), *cutter, marks);
    EXPECT_EQ(PrintedMarks(*cutter, Page(), Page().printed, false).Build()->rectangle, marks.rectangle);
  }
}

TEST_F(PrintCut, ADesignTooNearTheCornerIsMovedByOneClickAndCutWhereItIsPrinted) {
  window->GetDocument()->SetMatSizeUnits({11693, 8268});
  Choose("silhouette_cameo3");
  ZR_UserCutters().AddUnique(*cutter);
  ZR_UserCutters().SetCurrent(&*cutter);
  Page().GetRoot().RemoveAllChildren(Leaving::InPlace);
  CZR_VyrnObject& label = *Page().AddObject(Box(0.3, 0.3, 3, 2));
  std::optional<CZR_DoubleRect> cut;
  ZR_CutDialogs()[CutDialog::PrintCutMarks] = [&cut](CutSession& session) {
    cut = session.jobs.GetBounds();
    return "not!"_code;
  };
  Run(CutRoad::PrintAndCut, [](QWidget* warning) { Click(FindShown(warning, "bMov"_code)); });
  ASSERT_TRUE(cut);
  EXPECT_LT(ZR_Distance(label.GetPosition(), {0.3, 0.3}), 0.5);
  EXPECT_TRUE(ZR_IsNear({cut->left, cut->top}, label.GetPosition() * 96, 0.1));
  EXPECT_GT(ZR_BuildPageMarks(*cutter, Page())->rectangle.Height(), 11) << "they are inside the paper";
  window->OnCommand("undV"_code);
  EXPECT_TRUE(ZR_IsNear(Page().GetRoot().GetChild(0)->GetPosition(), {0.3, 0.3}, 1e-6));
  ZR_UserCutters().RemoveCutter(*cutter);
}

TEST_F(PrintCut, MarksThatDoNotFitAreMadeSmallerByOneClickAndGoWithCancel) {
  window->GetDocument()->SetMatSizeUnits({11693, 8268});
  Choose("graphtec");
  ZR_UserCutters().AddUnique(*cutter);
  ZR_UserCutters().SetCurrent(&*cutter);
  Page().GetRoot().RemoveAllChildren(Leaving::InPlace);
  Page().AddObject(Box(0.9, 1, 7.6, 9));
  std::optional<double> size;
  ZR_CutDialogs()[CutDialog::PrintCutMarks] = [&size](CutSession& session) {
    size = session.cutter.GetSettings().GetRegMarks()->GetValues().size;
    return "not!"_code;
  };
  Run(CutRoad::PrintAndCut, [](QWidget* warning) { Click(FindShown(warning, "bMks"_code)); });
  EXPECT_EQ(size, 13);
  EXPECT_FALSE(window->GetDocument()->GetCutPlan().showsMarks) << "nothing was printed";
  ZR_UserCutters().RemoveCutter(*cutter);
}

// Photographs beside each other, each with a disc to cut: the marks lie under them wherever they are.
TEST_F(PrintCut, AMoveThatWouldNotHelpIsNotOffered) {
  window->GetDocument()->SetMatSizeUnits({11693, 8268});
  Choose("silhouette_cameo3");
  ZR_UserCutters().AddUnique(*cutter);
  ZR_UserCutters().SetCurrent(&*cutter);
  Page().GetRoot().RemoveAllChildren(Leaving::InPlace);
  Page().AddObject(Box(0, 0, 8.2, 11))->SetCutDrawType(CutDrawType::PrintCutPrint);
  Page().GetRoot().GetChild(0)->SetFillType(FillType::Color);
  Page().AddObject(Box(0.3, 0.3, 3, 2));
  bool isOffered = true;
  Run(CutRoad::PrintAndCut, [&isOffered](QWidget* warning) {
    isOffered = FindShown(warning, "bMov"_code);
    Click(FindShown(warning, "not!"_code));
  });
  EXPECT_FALSE(isOffered);
  EXPECT_TRUE(ZR_IsNear(Page().GetRoot().GetChild(1)->GetPosition(), {0.3, 0.3}, 1e-6)) << "what was tried is undone";
  ZR_UserCutters().RemoveCutter(*cutter);
}

TEST_F(PrintCut, WhoeverGoesBackToTheDesignForItsMarksMeetsNoOtherWindow) {
  window->GetDocument()->SetMatSizeUnits({11693, 8268});
  Choose("silhouette_cameo3");
  ZR_UserCutters().AddUnique(*cutter);
  ZR_UserCutters().SetCurrent(&*cutter);
  Page().GetRoot().RemoveAllChildren(Leaving::InPlace);
  Page().AddObject(Box(0.3, 0.3, 3, 2));
  int windows = 0;
  ZR_CutDialogs()[CutDialog::Cut] = [&windows](CutSession&) {
    ++windows;
    InDialog([](QWidget* warning) { Click(FindShown(warning, "not!"_code)); });
    return "bPct"_code;
  };
  CZR_VyrnCutUI(*window, *cutter).Start(CutRoad::Cut);
  EXPECT_EQ(windows, 1);
  EXPECT_TRUE(window->GetDocument()->GetCutPlan().showsMarks) << "for which there must be room";
  ZR_UserCutters().RemoveCutter(*cutter);
}

TEST_F(PrintCut, APhotographIsCutAlongItsEdgeByOneClick) {
  Choose("silhouette_cameo3");
  Page().GetRoot().RemoveAllChildren(Leaving::InPlace);
  auto photograph = std::make_unique<CZR_VyrnObjectImage>();
  ASSERT_TRUE(photograph->SetImage(CZR_Image(288, 192, 32)));
  photograph->SetPosition(3, 4);
  Page().AddObject(std::move(photograph));
  const CZR_DoubleRect picture = Page().GetRoot().GetChild(0)->GetBounds();
  std::optional<CZR_DoubleRect> cut;
  ZR_CutDialogs()[CutDialog::PrintCutMarks] = [&cut](CutSession& session) {
    cut = session.jobs.GetBounds();
    return "not!"_code;
  };
  Run(CutRoad::PrintAndCut, nullptr);
  ASSERT_TRUE(cut);
  EXPECT_TRUE(ZR_IsNear({cut->left, cut->top}, {picture.left, picture.top}, 0.01));
  EXPECT_TRUE(ZR_IsNear({cut->right, cut->bottom}, {picture.right, picture.bottom}, 0.01));
  window->OnCommand("undV"_code);
  EXPECT_EQ(Page().GetRoot().GetChild(0)->GetKind(), ObjectKind::Image);
}

TEST_F(PrintCut, ASheetIsKnownToAllCuttersOfItsMarks) {
  Choose("silhouette_portrait2").GetRegMarks()->SetSize(15);
  const std::optional<BuiltMarks> marks = cutter->BuildMarks(Page());
  ZR_KeepPrint(Page(), *cutter, *marks);
  for (const auto& [brand, isSame] : {std::pair("silhouette_cameo", true), {"graphtec", false}}) {
    Choose(brand);
    EXPECT_EQ(ZR_CompareWithPrint(*Page().printed, Page(), *cutter) == SincePrint::Same, isSame) << brand;
    const std::optional<BuiltMarks> expected = PrintedMarks(*cutter, Page(), Page().printed, false).Build();
    ASSERT_TRUE(expected);
    EXPECT_EQ(expected->rectangle == marks->rectangle, isSame) << brand;
  }
}

TEST_F(PrintCut, CancelAtAnyStepCutsNothingAndClosesTheLine) {
  for (const auto& [brand, steps] : {std::pair("plottergeneric", 4), {"kov", 2}}) {
    for (int taken = 0; taken < steps; ++taken) {
      const CZR_VyrnCutterSettings& settings = Choose(brand);
      const bool hadMarks = settings.GetRegMarks()->GetValues().enabled;
      Run(CutRoad::PrintAndCut, [&](QWidget* dialog) {
        for (int step = 0; step < taken; ++step) Click(FindShown(dialog, "bNxt"_code));
        Click(FindShown(dialog, "not!"_code));
        EXPECT_FALSE(device->IsConnected());
      });
      EXPECT_THAT(GetCut(), testing::IsEmpty());
      EXPECT_EQ(wire.finished, taken > 0);
      EXPECT_EQ(settings.GetRegMarks()->GetValues().enabled, hadMarks);
    }
  }
}

TEST_F(PrintCut, ThePointerNeedsALineAndIsSwitchedOffAgain) {
  const auto begin = [](QWidget* dialog) {
    for (const Code button : {"bNxt"_code, "not!"_code}) Click(FindShown(dialog, button));
  };
  Choose("plottergeneric").portKind = PortKind::Printer;
  Run(CutRoad::PrintAndCut, begin);
  EXPECT_THAT(told, HasSubstr("printer queue"));
  EXPECT_EQ(wire.bytes, "");

  Choose("knk");
  ASSERT_TRUE(cutter->SelectModelByName("Zing"));
  Run(CutRoad::PrintAndCut, begin);
  EXPECT_GT(wire.bytes.rfind("SLF;") + 1, wire.bytes.rfind("SLN;") + 1) << wire.bytes;
}

// A KNK Force feeds along its y, and others along their x. The second time the head is at home again.
TEST_F(PrintCut, TheHeadsPlaceIsToldAlongTheFeedAndAcrossIt) {
  for (const char* const brand : {"knk_orbit", "knk_force"}) {
    Choose(brand);
    ZR_CutDialogs()[CutDialog::Cut] = [this, times = 2](CutSession& session) mutable {
      session.GetDevice()->SetOpener([this] { return wire.Open(); });
      return times-- > 0 ? CutAnswer::kSetOrigin : Answer::kCancel;
    };
    const auto jog = [brand](Code button, const std::function<void()>& then) {
      QWidget* const dialog = QApplication::activeModalWidget();
      const auto tell = [dialog](Code code) { return qobject_cast<QLabel*>(FindShown(dialog, code))->text(); };
      EXPECT_EQ(tell("sMvy"_code), "0 in") << brand;
      Hit(FindShown(dialog, "uDir"_code), Qt::Key_Up, Qt::ShiftModifier);
      EXPECT_EQ(tell("sMvy"_code), "0.30 in") << brand;
      EXPECT_EQ(tell("sMvx"_code), "0 in") << brand;
      then();
      Click(FindShown(dialog, button));
    };
    constexpr std::chrono::milliseconds kToConnect{100};
    AfterJobs([&] { jog("ok  "_code, [&] { AfterJobs([&] { jog("not!"_code, [] {}); }, kToConnect); }); }, kToConnect);
    Run(CutRoad::Cut, nullptr);
  }
}

TEST_F(PrintCut, IsOfferedWhereMarksCanLeadACut) {
  for (const auto& [brand, isOffered] :
       {std::pair("kov", true), {"plottergeneric", true}, {"Roland", false}, {"brother", false}}) {
    Choose(brand);
    ZR_UserCutters().AddUnique(*cutter);
    ZR_UserCutters().SetCurrent(&*cutter);
    for (const Code code : {"mP2c"_code, "mClb"_code}) {
      const Command& row = *std::ranges::find(ZR_PrintCutCommands(), code, &Command::code);
      EXPECT_EQ(row.enabled({.documents = 1, .pages = 1}), isOffered) << brand;
    }
    ZR_UserCutters().RemoveCutter(*cutter);
  }
}

TEST_F(PrintCut, MarksAreShownOnTheMat) {
  const auto look = [this](bool showsMarks) {
    window->GetDocument()->GetCutPlan().showsMarks = showsMarks;
    return window->GetNative().GetWidget()->grab().toImage();
  };
  for (const char* const brand : {"kov", "Roland"}) {
    Choose(brand);
    cutter->GetSettings().GetRegMarks()->SetOffset(1.5);  // clear of the handles
    ZR_UserCutters().AddUnique(*cutter);
    ZR_UserCutters().SetCurrent(&*cutter);
    EXPECT_NE(look(true), look(false)) << brand;
    window->OnCurrentCutterChanged();
    Settle();
    EXPECT_TRUE(Find("cSrm"_code)->isEnabled()) << brand;
    ZR_UserCutters().RemoveCutter(*cutter);
  }
}

TEST_F(PrintCut, CuttersThatFindTheMarksCutOnlyWhenTheyHave) {
  const struct {
    const char *brand, *answers, *sent, *told;
  } cases[] = {
      {"kov", "", ".D1;7696;6680:IN;", ""},
      {"summa", "", "LOAD_MARKERS", ""},
      {"madrel_tamber", "!1:100,200;!2:7796,200;!3:7796,6880;!4:100,6880;!OK;", "D900,1508", ""},
      {"madrel_tamber", "!1:100,200;FA", nullptr, "has not found the registration marks"},
      {"Roland", "", nullptr, "not available"},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(&one - cases);
    const CZR_VyrnCutterSettings& settings = Choose(one.brand);
    told.clear();
    wire.answers = one.answers;
    const auto scan = [&](QWidget* dialog) {
      if (!settings.GetRegMarks()->GetLayout().isStartedAtCutter) Click(FindShown(dialog, "bNxt"_code));
      Hit(FindShown(dialog, "uDir"_code), Qt::Key_Up);
      EXPECT_TRUE(dialog->isVisible());
      Click(FindShown(dialog, "bNxt"_code));
      if (one.sent) return;
      EXPECT_FALSE(device->IsConnected());
      Click(FindShown(dialog, "not!"_code));
    };
    Run(CutRoad::PrintAndCut,
        ZR_HasCutDialog(*cutter, CutDialog::PrintCutMarks) ? scan : std::function<void(QWidget*)>());
    EXPECT_THAT(wire.bytes, HasSubstr(one.sent ? one.sent : ""));
    EXPECT_EQ(GetCut().empty(), !one.sent) << wire.bytes;
    EXPECT_TRUE(*one.told ? told.find(one.told) != told.npos : told.empty()) << told;
  }
}

// The pad is used before each scan: what its keys are answered with says nothing of the marks.
TEST_F(PrintCut, AScanOverASerialLineIsFollowedByACutOnThePrint) {
  const auto tell = [](const std::string& question) {
    return [question](const Corners& marks, bool finds) {
      std::string answer;
      for (std::size_t i = 0; i < 4; ++i) answer += ZR_FormatText("!%d:%.0f,%.0f;", i + 1, marks[i].x, marks[i].y);
      return Script({{question, {finds ? answer + "!OK;" : "FA"}}, {"!PG;", {"SD"}}});
    };
  };
  const auto graphtec = [](const Corners&, bool finds) {
    return Script({{"FG" ZR_ETX, {"CE6000 V2.08" ZR_ETX}},
                   {".C1:", {" 8" ZR_ETX, " 8" ZR_ETX, " 0" ZR_ETX}},
                   {".C11:", {finds ? " 2" ZR_ETX : " 1" ZR_ETX}}});
  };
  const auto silhouette = [](const Corners&, bool finds) -> Machine::Mind {
    return [finds, keys = Script({{"FG" ZR_ETX, {"CAMEO V1.10    " ZR_ETX}}, {"\x1B\x05", {"0" ZR_ETX}}})](
               const std::string& heard) -> std::string {
      const bool hasSearched = heard.ends_with("\x1B\x05") && heard.find("TB23,") != heard.npos;
      return !hasSearched ? keys(heard) : finds ? "    0" ZR_ETX : "    1" ZR_ETX;
    };
  };
  const auto saga = [](const Corners& marks, bool finds) {
    return finds ? SagaSensor(marks) : Script({{"MS;", {"MRNG;"}}});
  };
  const struct {
    const char* brand;
    std::size_t model;
    std::function<Machine::Mind(const Corners& marks, bool finds)> mind;  // in its steps, from the first one
    const char* heard;
    std::optional<Point> first{};  // where that lies, on a turned sheet; none: it counts along the marks
    bool beginsAtTopLeft = false;
  } cases[] = {
      {"graphtec", 0, graphtec, "TB124,"},
      {"silhouette_cameo", 0, silhouette, "TB55,1" ZR_ETX "TB23,", {}, true},
      {"saga", 1, saga, "MK400,160,", Point{}},
      {"madrel_tamber", 0, tell(":OZ;"), ":TB;", Point{600, 900}},
      {"madrel_test", 0, tell(";!4:"), ":NB4;", Point{600, 900}},
  };
  QTimer done;  // on a serial line the user says when the cutter has stopped
  QObject::connect(&done, &QTimer::timeout, [] {
    QWidget* const progress = QApplication::activeModalWidget();
    if (QWidget* const button = progress ? FindShown(progress, "bDon"_code) : nullptr) Hit(button, Qt::Key_Return);
  });
  done.start(10);
  for (const auto& one : cases) {
    for (const auto& [orientation, finds] :
         {std::pair(DocumentMat::Vertical, true), {DocumentMat::Horizontal, true}, {DocumentMat::Vertical, false}}) {
      SCOPED_TRACE(testing::Message() << one.brand << " " << int(orientation) << " " << finds);
      CZR_VyrnCutterSettings& settings = Choose(one.brand, one.model);
      settings.laserOffset = {};
      window->GetDocument()->SetOrientation(orientation, false);
      const CZR_DoubleRect frame = cutter->BuildMarks(Page())->rectangle;
      const auto upright = [isVertical = orientation == DocumentMat::Vertical](Point inches) {
        return isVertical ? inches : Point{-inches.y, inches.x};
      };
      const CZR_DoubleRect sheet = BoxOf({upright({frame.left, frame.top}), upright({frame.right, frame.bottom})});
      const auto onDevice = [&](Point at) {
        const Point fromFirst = (one.beginsAtTopLeft ? Point{at.y - sheet.top, at.x - sheet.left}
                                                     : Point{sheet.bottom - at.y, sheet.right - at.x}) *
                                double(settings.stepsPerInch.x);
        return one.first ? RegMarkCorrection{.offset = *one.first, .degrees = 0.8}.Apply(fromFirst) : fromFirst;
      };
      machine.emplace(settings, one.mind({onDevice({sheet.right, sheet.bottom}), onDevice({sheet.right, sheet.top}),
                                          onDevice({sheet.left, sheet.top}), onDevice({sheet.left, sheet.bottom})},
                                         finds));
      told.clear();
      Run(CutRoad::PrintAndCut, [&](QWidget* dialog) {
        if (!settings.GetRegMarks()->GetLayout().isStartedAtCutter) Click(FindShown(dialog, "bNxt"_code));
        Hit(FindShown(dialog, "uDir"_code), Qt::Key_Left);
        Click(FindShown(dialog, "bNxt"_code));
        if (dialog->isVisible()) Click(FindShown(dialog, "not!"_code));
      });
      wire.bytes = machine->End();
      EXPECT_THAT(wire.bytes, HasSubstr(one.heard));
      EXPECT_EQ(told.empty(), finds) << told;
      Polyline print;
      for (const Point at : kDesign) print.push_back(onDevice(upright(at)));
      if (!finds) {
        EXPECT_THAT(GetCut(), testing::IsEmpty());
      } else {
        ASSERT_FALSE(GetCut().empty());
        ExpectSameOutline(GetCut(), print, 4);
      }
    }
  }
}

TEST_F(PrintCut, ASavedCutHasTheCutterLookForMarksOnlyWhenAsked) {
  const CZR_Path folder = TestFile("cuts");
  folder.CreateFolder();
  ZR_CutDialogs()[CutDialog::Cut] = [](CutSession& session) {
    session.BuildJobs();
    return ZR_AskWhereToSave(session) ? "bSav"_code : "not!"_code;
  };
  const struct {
    const char* brand;
    std::size_t model;
    bool clicksBox, hasMarks;
    const char* search;
  } cases[] = {{"madrel_test", 1, false, true, "TB28;"},
               {"madrel_test", 1, true, false, "TB28;"},
               {"graphtec", 0, true, true, "TB124,"},
               {"graphtec", 0, false, false, "TB124,"}};
  for (const auto& one : cases) {
    const CZR_Path file = CZR_Path().SetInFolder(ZR_FormatText("%d.plt", &one - cases), folder);
    Choose(one.brand, one.model);
    Run(CutRoad::Cut, [&](QWidget* dialog) {
      Load(FindShown(dialog, "bLoc"_code), folder);
      Enter(FindShown(dialog, "eNam"_code), QString::fromStdString(file.GetStem()));
      if (one.clicksBox) Hit(FindShown(dialog, "cReg"_code), Qt::Key_Space);
      Click(FindShown(dialog, "ok  "_code));
    });
    wire.bytes = ZR_AsText(file.ReadWholeFile().value());
    EXPECT_EQ(wire.bytes.find(one.search) < wire.bytes.rfind('D'), one.hasMarks) << wire.bytes;
    EXPECT_EQ(GetCut().size(), 4u) << wire.bytes;
  }
}

TEST_F(PrintCut, ACamerasFramesAreShownUnderTheCrosshair) {
  Camera::Receiver receiver;
  ZR_Cameras() = {[] {
                    return std::vector<CZR_String>{"eye", "Eye"};
                  },
                  [&](std::string_view name, Camera::Receiver its) {
                    if (name == "Eye") receiver = std::move(its);
                    return std::make_unique<Camera>();
                  }};
  Choose("plottergeneric").camera = "Eye";
  Run(CutRoad::PrintAndCut, [&](QWidget* dialog) {
    std::jthread([&] { receiver(CZR_Image(64, 48, 24)), receiver(Quarters(64, 48)); }).join();
    Settle();
    const QImage shown = FindShown(dialog, "uCam"_code)->grab().toImage();
    EXPECT_EQ(shown.pixel(shown.rect().center()), qRgb(255, 67, 67));
    EXPECT_EQ(shown.pixel(shown.width() - 20, 20), qRgb(0, 255, 0));
    Click(FindShown(dialog, "not!"_code));
    receiver(Quarters(64, 48));  // arrives when the window has gone
  });
  Settle();
}

TEST_F(PrintCut, ACutterWithAnEyeCutsWhereItsPicturesShowTheMarks) {
  const Bytes picture = *Magick("-size 120x90 xc:white -draw 'rectangle 60,45 120,90'", "eye.jpg").ReadWholeFile();
  const WebServer eye([&](const std::string&) { return WebServer::Answer(std::string(ZR_AsText(picture))); });
  setenv("http_proxy", eye.GetAddress().c_str(), 1);
  Choose("knk_force").ApplyConnection({PortKind::Tcp, "force.invalid"});
  const auto cut = [&](int pixelsToTheRight) {
    wire.answers.clear();
    for (int mark = 0; mark < 3; ++mark) wire.answers += "eye_progress=0100;cx=00;cy=00;";
    Run(CutRoad::PrintAndCut, [&](QWidget* dialog) {
      Click(FindShown(dialog, "bNxt"_code));
      for (int i = 0; i < pixelsToTheRight; ++i) Hit(FindShown(dialog, "uDir"_code), Qt::Key_Right);
      for (int mark = 0; mark < 3; ++mark) Click(FindShown(dialog, "bNxt"_code));
      if (dialog->isVisible()) Click(FindShown(dialog, "not!"_code));
    });
    return GetCut();
  };
  const Polyline found = cut(0), moved = cut(7);
  unsetenv("http_proxy");
  ASSERT_EQ(found.size(), 4u) << told;
  ASSERT_EQ(moved.size(), 4u);
  for (std::size_t i = 0; i < 4; ++i) EXPECT_LE(ZR_Distance(found[i] - moved[i], {20, 0}), 1.5);
}

TEST_F(PrintCut, TheOriginIsWhereTheHeadWasConfirmed) {
  for (const auto& [answer, origin] : {std::pair("ok  "_code, Steps{1016, 50}), {"not!"_code, {}}}) {
    const CZR_VyrnCutterSettings& settings = Choose("plottergeneric");
    cutAnswer = "bOrg"_code;
    std::function<void(QWidget*)> jog = [&, answer = answer](QWidget* dialog) {
      if (!dialog || !FindShown(dialog, "uDir"_code) || wire.bytes.empty()) return InDialog(jog);  // it connects
      JogTo(FindShown(dialog, "uDir"_code), {1016, 50});
      EXPECT_EQ(FindShown(dialog, "sMvy"_code)->property("text"), "1 in");
      Click(FindShown(dialog, answer));
    };
    Run(CutRoad::Cut, jog);
    EXPECT_EQ(settings.headOrigin, origin);
    EXPECT_EQ(wire.finished, 1);
  }
}

TEST_F(PrintCut, CalibrationTakesOffsetsWithinItsRange) {
  for (const auto& [brand, field] :
       {std::pair("silhouette_cameo", &CutterValues::originOffset), {"plottergeneric", &CutterValues::laserOffset}}) {
    const CZR_VyrnCutterSettings& settings = Choose(brand);
    told.clear();
    Run(CutRoad::Calibrate, [&](QWidget* dialog) {
      Enter(FindShown(dialog, "eOfx"_code), "-0.5");
      for (int i = 0; i < 2; ++i) Hit(FindShown(dialog, "mUni"_code), Qt::Key_Down);
      for (const char* const typed : {"4001", "4000"}) {
        Enter(FindShown(dialog, "eOfy"_code), typed);
        Click(FindShown(dialog, "ok  "_code));
      }
    });
    EXPECT_EQ(settings.*field, (Steps{-settings.stepsPerInch.x / 2, 4000}));
    EXPECT_EQ(told, "The offset along Y must lie between -4000 and 4000.");
  }
}

TEST_F(PrintCut, FilesHaveTheMarksOfTheCurrentCutter) {
  ZR_AddFileFormats();
  ZR_OfferMarksToFiles();
  Choose("summa");
  ZR_UserCutters().AddUnique(*cutter);
  ZR_UserCutters().SetCurrent(&*cutter);
  ExportAnswers answers;
  const auto write = [&](const char* name) {
    EXPECT_TRUE(ZR_FindExporter(TestFile(name))->write(Page(), TestFile(name), answers));
    return ContentOf(TestFile(name));
  };
  EXPECT_THAT(write("marks.svg"), testing::Not(HasSubstr("Reg Marks")));
  answers.stored.wantsRegMarks = true;
  answers.stored.dpi = 150;
  EXPECT_THAT(write("marks.svg"), HasSubstr("Reg Marks"));

  // Its squares end at the corners that it is told of.
  write("marks.pdf"), write("marks.png");
  const BuiltMarks marks = ZR_BuildPageMarks(*cutter, Page()).value();
  ZR_WritePrintFile(Page(), {.paper = {11, 17}, .printable = {0, 0, 11, 17}},
                    {.drawMarks = [&](CZR_DrawContext& context) { marks.Draw(context, true); }}, TestFile("print.pdf"));
  for (const std::string name : {"marks", "print"}) {
    ZR_RunProgram(
        {"pdftoppm", "-r", "300", "-gray", "-singlefile", TestFile(name + ".pdf").GetPath(), TestFile(name).GetPath()},
        std::chrono::seconds(60));
  }
  for (const auto& [name, dpi, millimetres] :
       {std::tuple("print.pgm", 300., 0.1), {"marks.pgm", 300., 0.1}, {"marks.png", 150., 0.2}}) {
    double width = 0, height = 0, left = 0, top = 0;
    const Bytes box = *Magick(name + std::string(" -flatten -format %@"), "box.txt", "info:").ReadWholeFile();
    std::sscanf(std::string(ZR_AsText(box)).c_str(), "%lfx%lf+%lf+%lf", &width, &height, &left, &top);
    for (const auto& [corner, seen] :
         {std::pair(TopLeft, Point{left, top}), {BottomRight, {left + width, top + height}}}) {
      const Point off = (seen * (1 / dpi) - marks.expected[corner] * 0.001) * 25.4;
      EXPECT_LE(std::max(std::abs(off.x), std::abs(off.y)), millimetres) << name;
    }
  }

  CZR_VyrnVyrpWriter().Write(TestFile("marks.vyrp5"), *window->GetDocument());
  EXPECT_THAT(std::string(ZR_AsText(*TestFile("marks.vyrp5").ReadWholeFile())),
              testing::ContainsRegex(R"(<regmark ty="o" mg="0.39[0-9]*" sz="3" .* sen="19" ></regmark><pages )"));
  ZR_UserCutters().RemoveCutter(*cutter);
}

TEST_F(PrintCut, APhotographedMatLiesOnThePageTrueToSize) {
  // Squares of an inch.
  const CZR_Path file = Magick(
      "-size 12x12 pattern:gray50 -scale 1200x1200 -virtual-pixel gray -define distort:viewport=1600x1200 -distort "
      "Perspective '0,0 300,100  1200,0 1350,160  1200,1200 1500,1100  0,1200 120,1050' -type TrueColor",
      "mat.bmp", "bmp3:");
  const auto scan = [&](const Corners& corners) {
    InDialog([&](QWidget* dialog) {
      Load(FindShown(dialog, "bLod"_code), file);
      Settle();
      QWidget* const view = FindShown(dialog, "uStv"_code);
      const double zoom = std::min(view->width() / 1620., view->height() / 1220.) - 0.02;
      const QPointF origin = QRectF(view->rect()).center() - QPointF(800, 600) * zoom;
      const Corners handles{{{300, 300}, {1300, 300}, {1300, 900}, {300, 900}}};
      for (std::size_t i = 0; i < 4; ++i) {
        Drag(view, origin + QPointF(handles[i].x, handles[i].y) * zoom,
             origin + QPointF(corners[i].x, corners[i].y) * zoom);
      }
      for (const Code button : {"ok  "_code, "bPrv"_code, "ok  "_code, "ok  "_code}) Click(FindShown(dialog, button));
      if (dialog->isVisible()) Click(FindShown(dialog, "not!"_code));
    });
    window->OnCommand("mS2C"_code);
  };
  const auto expectSquares = [](const CZR_VyrnPage& page) {
    const CZR_VyrnObjectImage& picture = *ZR_AsImage(*page.GetRoot().GetChild(0));  // behind what is laid out on it
    EXPECT_NEAR(picture.GetBounds().right, 1152, 0.01);
    EXPECT_NEAR(picture.GetBounds().bottom, 1152, 0.01);
    CZR_VyrnOutputPrep burnt;
    burnt.AddCuttableObjectsAndImages(&page);
    burnt.Process({});
    std::vector<CZR_VyrnObject*> objects;
    burnt.CollectPathsAndImages(objects, OutputFilter::None);
    EXPECT_EQ(std::ranges::count(objects, ObjectKind::Image, &CZR_VyrnObject::GetKind), 0);
    const CZR_Image pixels = picture.LoadImageFile().value();
    const auto isDark = [&](long x, long y) { return *pixels.GetPixelAddress(x, y) < 128; };
    for (long edge = 72; edge < 864; edge += 72) {  // these pixels' middles are 0.18 mm from it
      for (long along = 36; along < 864; along += 72) {
        EXPECT_NE(isDark(edge - 1, along), isDark(edge, along));
        EXPECT_NE(isDark(along, edge - 1), isDark(along, edge));
      }
    }
  };

  const std::string before = Report();
  scan({{{300, 100}, {900, 100}, {1500, 100}, {120, 1050}}});
  EXPECT_THAT(told, HasSubstr("must span an area"));
  EXPECT_EQ(Report(), before);

  const Corners mat{{{300, 100}, {1350, 160}, {1500, 1100}, {120, 1050}}};
  scan(mat);
  expectSquares(Page());
  EXPECT_EQ(Page().GetRegMarks().GetCornerBounds(), (CZR_DoubleRect{3, 3, 9, 9}));
  window->OnCommand("undV"_code);
  EXPECT_EQ(Report(), before);
  EXPECT_EQ(Page().GetRegMarks(), PageRegMarks{});

  window->OnCommand("redV"_code);
  scan({mat[1], mat[0], {1000, 700}, {1400, 800}});
  const CZR_Path project = TestFile("scanned.vyrp5");
  ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(project, *window->GetDocument()));
  ASSERT_TRUE(window->OpenFile(project));
  ASSERT_EQ(Page().GetRoot().GetChildren().size(), 3u);
  expectSquares(Page());
}

TEST_F(PrintCut, AScannedSheetLiesBehindThePageWithinItsFixedMarks) {
  Choose("kovlisk");
  TestFile("text.png").WriteWholeFile("no picture");
  Quarters(64, 48).SavePng(TestFile("other.png"));
  ScanningSheet{}.Photograph().SavePng(TestFile("sheet.png"));
  const struct {
    const char *file, *told;  // no file: Remove
    Code answer;
    bool hasSheet;
  } steps[] = {{"text.png", "cannot be read as an image", "ok  "_code, false},
               {"sheet.png", "", "not!"_code, false},
               {"sheet.png", "", "ok  "_code, true},
               {"other.png", "No scanning sheet", "ok  "_code, true},
               {nullptr, "", "not!"_code, false}};
  for (const auto& one : steps) {
    SCOPED_TRACE(&one - steps);
    told.clear();
    InNextDialog(
        [&](QWidget* dialog) {
          one.file ? Load(FindShown(dialog, "bInp"_code), TestFile(one.file)) : Click(FindShown(dialog, "bRem"_code));
        },
        one.answer);
    ZR_RunKovIScanDialog(*window);
    EXPECT_TRUE(*one.told ? told.find(one.told) != told.npos : told.empty()) << told;
    const BuiltMarks marks = cutter->BuildMarks(Page()).value();
    ASSERT_EQ(marks.isFixedSheet, one.hasSheet);
    if (!one.hasSheet) continue;
    EXPECT_TRUE(window->GetDocument()->GetCutPlan().showsMarks);
    EXPECT_NEAR(marks.rectangle.right * 25.4, 295, 1e-6);
    EXPECT_NEAR(Page().GetScanBackground()->GetBounds().right / 96 * 25.4, 283, 1e-3);
  }
}

TEST_F(PrintCut, WhenThePowerFailsDuringAJobItsPlanIsRecovered) {
  Choose("plottergeneric");
  CZR_VyrnDocument recovered;
  ZR_CutDialogs()[CutDialog::Cut] = [&](CutSession& session) {
    session.jobs.plan.mirror.x = true;
    session.BuildJobs();
    session.GetDevice()->SetOpener([&] {
      const CZR_Path& folder = window->GetDocument()->GetUndoManager().GetFolder();
      EXPECT_TRUE(CZR_VyrnAutosave::RebuildDocument(recovered, folder));
      return wire.Open();
    });
    return std::exchange(cutAnswer, "not!"_code);
  };
  Run(CutRoad::Cut, {});
  EXPECT_GT(wire.bytes.size(), 0u);
  EXPECT_TRUE(recovered.GetCutPlan().mirror.x) << "the next film would be cut the wrong way round";
}
