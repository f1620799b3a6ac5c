// The generators' dialogs in the running program.
#include <gmock/gmock.h>

#include <QLabel>
#include <QTest>

#include "app/VyrnWorkspaceDialog.h"
#include "core/files/VyrnAppFolders.h"
#include "core/settings/groups/OutlineSettings.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/EditScope.h"
#include "document/undo/UndoManager.h"
#include "generators/GradientPresets.h"
#include "generators/ShadowLayer.h"
#include "generators/VyrnLineFill.h"
#include "generators/VyrnPatternFill.h"
#include "pathops/Inputs.h"
#include "tests/effects/Shapes.h"
#include "tests/every/Program.h"
#include "tests/generators/Looks.h"
#include "tests/raster/Pictures.h"
#include "tests/ui/Modal.h"

namespace {

using testing::HasSubstr;

class Generators : public testing::Test {
 protected:
  Generators() {
    program.CloseAll();
    Do("command new");
    EditScope edit(*program.GetWindow().GetDocument(), "Boxes");
    for (const double x : {20, 140, 260}) GetPage().AddObject(MakeBox({x, 20, x + 100, 120}, 0x2060C0));
    edit.Commit();
    GetPage().SelectAll();
  }
  ~Generators() override {
    ZR_Settings<OutlineSettings>() = {};
    ZR_UserCutters().Clear();
  }

  std::string Do(CZR_String lines) {
    lines.ReplaceAll("; ", "\n");
    lines.ReplaceAll("OK", "answer \"ok  \"");
    return program.Run(lines);
  }
  CZR_VyrnPage& GetPage() { return *program.GetWindow().GetCurrentPage(); }
  CZR_Image Look() { return Shot(GetPage().GetRoot(), {0, 0, 400, 140}); }

  Program& program = Program::Get();
};

void Drag(QWidget* view, QPointF from, QPointF to) {
  for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseMove, QEvent::MouseButtonRelease}) {
    const QPointF at = type == QEvent::MouseButtonPress ? from : to;
    QMouseEvent event(type, at, view->mapToGlobal(at), Qt::LeftButton,
                      type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton, Qt::NoModifier);
    QApplication::sendEvent(view, &event);
  }
}

TEST_F(Generators, EffectsAndPatternsOutlastCancelUndoAndFiles) {
  const CZR_Path source = TestFile("tile.png");
  Quarters(16, 16).SavePng(source);
  const PatternLayout layout{
      .size = {0.3, 0.2}, .rotation = 25, .offset = 0.1, .offsetKind = PatternOffset::Rows, .mirrorH = true};
  GetPage().GetSelection().SetFillType(FillType::Pattern);
  GetPage().GetSelection().SetPatternFill(
      CZR_VyrnPatternFill::FromPicture(Picture::FromFile(source), layout, {source, PatternSource::File}));
  source.DeleteFile();
  const std::pair<std::string, std::string> effects[] = {{"set eAng -45; set eSzw 0.2", "mOLt"},
                                                         {"set cFil 1; set eSiz 2", "mOrh"},
                                                         {"set eHat 1; set eSpc 0.11", "mOlf"}};
  for (const auto& [values, command] : effects) {
    SCOPED_TRACE(command);
    const CZR_Image plain = Look();
    const std::string before = program.Report();
    Do(values + "; click bPrv; click bPrv; click bPrv; answer not!; command " + command);
    EXPECT_EQ(program.Report(), before);
    EXPECT_EQ(Difference(Look(), plain), 0);
    Do(values + "; OK; command " + command);
    const CZR_Image made = Look();
    EXPECT_GT(Difference(made, plain), 50);
    Do("command undV");
    EXPECT_EQ(Difference(Look(), plain), 0);
    Do("command redV; command mLyd; command undV; save ~/effects.vyrp5");
    EXPECT_LE(Difference(Look(), made), 2);
    program.CloseAll();
    Do("open ~/effects.vyrp5; command sall");
    EXPECT_LE(Difference(Look(), made), 2);
  }
}

TEST_F(Generators, PreviewsAreAutomaticOnceThatWasConfirmed) {
  Do("click cPrv; OK; command mOlf; command undV");
  const CZR_Image plain = Look();
  for (const Code command : {"mOlf"_code, "mOrh"_code, "mOLt"_code}) {
    InNextDialog([&](QWidget*) { EXPECT_GT(Difference(Look(), plain), 50); }, "not!"_code);
    program.GetWindow().OnCommand(command);
    EXPECT_EQ(Difference(Look(), plain), 0);
  }
  InNextDialog([](QWidget* dialog) { Click(FindShown(dialog, "cPrv"_code)); }, "ok  "_code);
  program.GetWindow().OnCommand("mOrh"_code);
  EXPECT_FALSE(ZR_Settings<OutlineSettings>().fx_auto_update);
}

TEST_F(Generators, StonesAreLaidAnewWhenTheOutlineChanges) {
  const std::string arch = "tool 29; press 2 2; release 2 2; ";
  const std::pair<std::string, std::string> cases[] = {
      {"", "command mNcl"},
      {"", "command mNrv"},
      {arch + "type OB; tool 0; set cFil 1; ", "tool 29; press 2.3 1.7; release 2.3 1.7; type WW; tool 0"},
  };
  for (const auto& [make, change] : cases) {
    program.CloseAll();
    Do("command new");
    if (make.empty()) {
      ObjectPtr line = ZR_NewShape();
      line->GetPathList().AddPath(std::make_unique<CZR_VyrnPath>());
      for (const Point at : {Point{20, 20}, {150, 30}, {90, 125}}) line->GetPathList().GetPath(0)->AddPoint(at);
      program.GetWindow().AddObjectToPage(std::move(line), {.where = Placing::AsItIs});
    }
    const auto look = [this] { return Shot(GetPage().GetRoot(), {0, 0, 600, 400}); };
    Do(make + "OK; command mOrh");
    const CZR_Image before = look();
    Do(change);
    const CZR_Image changed = look();
    EXPECT_GT(Difference(changed, before), 50) << change;
    GetPage().GetRoot().RebuildEffects();
    EXPECT_LE(Difference(look(), changed), 2) << change;
  }
}

TEST_F(Generators, ALineFillShowsNoOtherFill) {
  Do("set cKep 1; OK; command mOlf");
  const CZR_Image hatched = Look();
  GetPage().GetSelection().SetFillType(FillType::Color);
  EXPECT_EQ(Difference(Look(), hatched), 0);
}

TEST_F(Generators, TheStonesThatAreCountedAreCut) {
  InNextDialog(
      [this](QWidget* dialog) {
        Click(FindShown(dialog, "bPrv"_code));
        std::vector<CutPath> holes;
        GetPage().GetRoot().Walk([&holes](const CZR_VyrnObject& object) { ZR_CollectCutPaths(object, holes); });
        EXPECT_GT(holes.size(), 50);
        EXPECT_EQ(static_cast<QLabel*>(FindShown(dialog, "sCnt"_code))->text().toULong(), holes.size());
      },
      "not!"_code);
  program.GetWindow().OnCommand("mOrh"_code);
}

TEST_F(Generators, WhatCannotBeMadeIsToldAndTheDialogStays) {
  const std::string before = program.Report();
  const std::tuple<std::string, std::string, std::string> cases[] = {
      {"set eSiz 0", "mOrh", "0"},
      {"set cFil 1; set eSiz 0.01; set eSpc 0.01", "mOrh", "too much"},
      {"set eSzw 0.001; set eGap 0.001", "mOLt", "too much"},
      {"set eSpc 0.000000001", "mOlf", "0"},
      {"set eCol 1000; set eRow 1000", "mOdu", "too much"},
      {"set eRow 0", "mOdu", "one row"},
      {"set eDup 0", "mOdr", "at least 1"},
      {"set cIns 1; set eSiz 2", "mOsh", "No shadow"},
      {"set mRpt \"Fill the Path\"; set eSpc -3", "mOOp", "no copy"},
      {"set ePzw 0.1", "mOPz", "too small"},
      {"set mDat EAN; set eVl1 abc", "mOBc", "This kind of bar code cannot hold these characters."},
  };
  for (const auto& [values, command, said] : cases) {
    const std::string printed = Do(values + "; OK; OK; command " + command);
    EXPECT_THAT(printed.substr(std::min(printed.find("message"), printed.size())), HasSubstr(said)) << printed;
    EXPECT_EQ(program.Report(), before) << values;
  }
}

TEST_F(Generators, DuplicatesBeginWithOneMoreAndOneChangesNothing) {
  for (const std::string command : {"mOdu", "mOdr"}) {
    const std::string before = program.Report();
    Do("set eCol 1; set eDup 1; OK; command " + command);
    EXPECT_EQ(program.Report(), before);
    Do("OK; command " + command);
    EXPECT_EQ(GetPage().GetRoot().GetChildren().size(), 6) << command;
    Do("command undV");
    EXPECT_EQ(program.Report(), before);
  }
}

TEST_F(Generators, AShadowLayerLiesRightBehindAndItsPrintingIsUndone) {
  const std::string before = Do("command mDsl; report");
  CZR_VyrnObject& root = GetPage().GetRoot();
  GetPage().GetSelection().Add(*root.GetChild(2));
  Do("set cPnc 1; set cFab 1; OK; command mOsh");
  EXPECT_EQ(root.GetChild(2)->GetName().value, "Shadow Layer");
  EXPECT_EQ(root.GetChild(2)->GetCutDrawType().value, CutDrawType::PrintCutCut);
  EXPECT_EQ(root.GetChild(3)->GetCutDrawType().value, CutDrawType::PrintCutPrint);
  EXPECT_EQ(GetPage().GetSelection().CountObjects(), 2) << "moved, a sticker keeps its cut line";
  EXPECT_EQ(Do("command undV; command mDsl; report"), before);
}

TEST_F(Generators, TheNextShadowLayerIsAsWideAndAsColoredAsTheLast) {
  CZR_VyrnObject& root = GetPage().GetRoot();
  const auto make = [&](const char* steps) -> const CZR_VyrnObject& {
    Do("command mDsl");
    CZR_VyrnObject& source = *root.GetChildren().back();
    GetPage().GetSelection().Add(source);
    EXPECT_FALSE(ZR_HasShadowLayer(source));
    Do(std::string(steps) + "answer ok; command mOsh");
    EXPECT_TRUE(ZR_HasShadowLayer(source));
    return *root.GetChild(root.GetChildren().size() - 2);
  };
  const double width = make("set eSiz 7; click bCo1; OK; set mMod RGB; set eHex #FF8000; ").GetWidth();
  Do("command undV");
  const CZR_VyrnObject& next = make("");
  EXPECT_NEAR(next.GetWidth(), width, 1e-6);
  EXPECT_EQ(next.GetFillColor().value.GetPacked(), CZR_Color(1.0, 0x80 / 255.0, 0.0).GetPacked());
}

// A laser's pens go by color, and the second one, which is red, cuts.
TEST_F(Generators, ALaserCutsTheOutlineAroundADrawingUnlessTheUserHasChosenAnotherPen) {
  Do("cutter kovengraver \"Varden LS\"");
  ShadowLayerSettings filled;
  filled.TakeColorsFrom(GetPage().GetSelection().GetCommonFillColor().value);
  const CZR_Color red(StandardColor::Red), green(0.0, 1.0, 0.0);
  for (const auto& [steps, color] : {std::pair("set cOut 1; ", red),
                                     {"set cOut 1; set cOut 0; ", filled.start},
                                     {"set cOut 1; click bCo1; OK; set mMod RGB; set eHex #00FF00; ", green},
                                     {"set cOut 1; ", green}}) {
    SCOPED_TRACE(steps);
    Do(std::string(steps) + "answer ok; command mOsh");
    EXPECT_EQ(GetPage().GetRoot().GetChild(0)->GetStrokeColor().value, color);
    Do("command undV; command sall");
  }
}

TEST_F(Generators, TheMirrorsAxisIsDragged) {
  InNextDialog(
      [](QWidget* dialog) {
        QWidget* const view = FindShown(dialog, "uSin"_code);
        Drag(view, {100, 100}, {102, 102});
        EXPECT_TRUE(ZR_LineOf(FindShown(dialog, "eCtx"_code))->text().startsWith("1.979"));
        Drag(view, {10, 100}, {2000, 100});
      },
      "ok  "_code);
  program.GetWindow().OnCommand("mOSy"_code);
  EXPECT_NEAR(GetPage().GetRoot().GetBounds().right, 700 - 2 * 96 / 25.4, 1e-6) << "a millimetre from the edge";
  EXPECT_EQ(GetPage().GetSelection().GetBounds().right, GetPage().GetRoot().GetBounds().right) << "it is selected";
}

TEST_F(Generators, AGradientIsEditedByKeysAlone) {
  InNextDialog(
      [](QWidget* dialog) {
        QWidget* const slider = FindShown(dialog, "uGds"_code);
        for (const int key : {Qt::Key_Space, Qt::Key_Space, Qt::Key_Left, Qt::Key_Delete, Qt::Key_Right})
          Press(slider, key);
        for (int i = 0; i < 5; ++i) QTest::keyClick(slider, Qt::Key_Left, Qt::ShiftModifier);
        slider->setFocus();
        Press(slider, Qt::Key_Tab);
        InNextDialog([](QWidget* picker) { Enter(FindShown(picker, "eHex"_code), "FF0000"); }, "ok  "_code);
        Press(dialog->focusWidget(), Qt::Key_Space);
      },
      "ok  "_code);
  program.GetWindow().OnCommand("mFgr"_code);
  const auto stops = GetPage().GetSelection().GetCommonGradient().value->GetStops();
  ASSERT_EQ(stops.size(), 3);
  EXPECT_FLOAT_EQ(stops[1].m_fOffset, 0.7f);
  EXPECT_EQ(stops[1].m_color, CZR_Color(0x0000FF));
}

TEST_F(Generators, OneRampSpansTheSelectionAndBecomesAPreset) {
  InNextDialog(
      [](QWidget* dialog) {
        QWidget* const slider = FindShown(dialog, "uGds"_code);
        const auto at = [slider](double offset, double y = 5) {
          return QPointF(4 + offset * (slider->width() - 8), y);
        };
        for (const double offset : {0.25, 0.5}) ClickAt(slider, at(offset));
        Drag(slider, at(0.25), at(0.75));
        Drag(slider, at(0.5), at(0.5, 60));
        InNextDialog([](QWidget* ask) { Enter(FindShown(ask, "eNam"_code), "Mine"); }, "ok  "_code);
        Click(FindShown(dialog, "bAdd"_code));
      },
      "ok  "_code);
  program.GetWindow().OnCommand("mFgr"_code);
  const CZR_Image look = Look();
  for (const double x : {70, 190, 275, 340}) {
    const double part = (x + 0.5 - 20) / 340;
    EXPECT_NEAR(ColorAt(look, x, 70) & 0xFF, 255 * (part < 0.75 ? part / 3 : 3 * part - 2), 5) << x;
  }
  GradientPresets presets(GetAppFolders()[AppFolder::Gradients]);
  EXPECT_EQ(presets.GetAll().back().gradient.m_strName, "Mine");
  EXPECT_EQ(presets.GetAll().back().gradient.GetStops().size(), 3);
  presets.Remove(2);
  Do("OK; command mFgr; command undV");
  EXPECT_EQ(GetPage().GetSelection().GetCommonFillType().value, FillType::Color) << "nothing new is no step";
}

}  // namespace
