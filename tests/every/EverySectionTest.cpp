// The controls of the side bar on the sample page: each is one step that undo, redo and a project file keep, and does
// what it says; what is no value changes nothing.
#include <gmock/gmock.h>

#include <QComboBox>
#include <QLineEdit>
#include <QTest>
#include <regex>

#include "core/files/VyrnAppFolders.h"
#include "core/settings/SetupFiles.h"
#include "core/settings/VyrnAppSettings.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "document/style/VyrnStrokeManager.h"
#include "document/undo/EditScope.h"
#include "draw/VyrnGradient.h"
#include "generators/VyrnPatternFill.h"
#include "geometry/Lines.h"
#include "panels/layers/LayerRows.h"
#include "tests/driver/Widgets.h"
#include "tests/every/Expectations.h"
#include "tests/every/Program.h"
#include "text/LayerName.h"
#include "text/SelectionText.h"
#include "text/VyrnObjectGroupText.h"

namespace {

using Selected = const CZR_VyrnSelection&;

bool IsAt(Selected selection, const CZR_DoubleRect& inches) {
  const CZR_DoubleRect box = selection.GetBoundsInches();
  return std::hypot(box.left - inches.left, box.top - inches.top) +
             std::hypot(box.right - inches.right, box.bottom - inches.bottom) <
         1e-6;
}

template <class T>
bool AllHave(Selected selection, const Attribute<T>& attribute, const std::type_identity_t<T>& value) {
  return selection.Get(attribute).agreement == Agreement::Same && ZR_SameValue(selection.Get(attribute).value, value);
}

// Box and ring lie from 1, 1 to 3.5, 3.
const struct {
  Panel panel;
  const char* script;
  bool (*holds)(Selected);
} kEdits[] = {
    {Panel::Position, "set ePsx 2",
     [](Selected s) {
       return IsAt(s, {2, 1, 4.5, 3});
     }},
    {Panel::Position, "set ePsy \"50.8 mm\"",
     [](Selected s) {
       return IsAt(s, {1, 2, 3.5, 4});
     }},
    {Panel::Position, "click uPsa\nset ePsx 3",
     [](Selected s) {
       return IsAt(s, {1.75, 1, 4.25, 3});
     }},
    {Panel::Position, "set cSst 1\nset ePsw 5\nset cSst 0",
     [](Selected s) {
       return IsAt(s, {1, 1, 6, 5}) && AllHave(s, Attributes::StrokeWidth, 2);
     }},
    {Panel::Position, "set ePsh -3",
     [](Selected s) {
       return IsAt(s, {1, 1, 1.0125, 1.01});
     }},
    {Panel::Position, "click bNdu",
     [](Selected s) {
       return IsAt(s, {1, 0.99, 3.5, 2.99});
     }},
    {Panel::Position, "click bRcw",
     [](Selected s) { return s.GetAt(0)->GetCenter().y < 1.5 && s.GetAt(0)->GetCenter().x > 2; }},
    {Panel::Position, "click sHRt\nclick sHRt",
     [](Selected s) {
       return IsAt(s, {2, 1, 3.5, 3});
     }},
    {Panel::Position, "set mAlp Page\nclick sVTp\nset mAlp Selection",
     [](Selected s) {
       return IsAt(s, {1, 0, 3.5, 1.5});
     }},
    {Panel::Position, "click bFlh",
     [](Selected s) {
       return IsAt(s, {1, 1, 3.5, 3}) && s.GetAt(0)->GetPosition().x > 1.9;
     }},
    {Panel::Position, "click cRat", [](Selected s) { return AllHave(s, Attributes::KeepAspectRatio, false); }},
    {Panel::Appearance, "set mFil None", [](Selected s) { return AllHave(s, Attributes::FillType, FillType::None); }},
    {Panel::Appearance, "set mFil Gradient", [](Selected s) { return s.GetAt(1)->GetGradient().value != nullptr; }},
    {Panel::Appearance, "set eFla 29", [](Selected s) { return AllHave(s, Attributes::FillAlpha, 0.29); }},
    {Panel::Appearance, "set slSa 40", [](Selected s) { return AllHave(s, Attributes::StrokeAlpha, 0.4); }},
    {Panel::Appearance, "set mSil None",
     [](Selected s) { return AllHave(s, Attributes::StrokeType, StrokeType::None); }},
    {Panel::Appearance, "set eStw 0.5", [](Selected s) { return AllHave(s, Attributes::StrokeWidth, 48); }},
    {Panel::Appearance, "set eJmt 4", [](Selected s) { return AllHave(s, Attributes::StrokeMiter, 4); }},
    {Panel::Appearance, "click bEns", [](Selected s) { return AllHave(s, Attributes::StrokeCap, StrokeCap::Square); }},
    {Panel::Appearance, "click bJnr", [](Selected s) { return AllHave(s, Attributes::StrokeJoin, StrokeJoin::Round); }},
    {Panel::Appearance, "set mLns 2",
     [](Selected s) { return AllHave(s, Attributes::DashPattern, ZR_GetStrokeManager().GetAt(2)); }},
    {Panel::Style, "set mSty 6",
     [](Selected s) {
       return AllHave(s, Attributes::Style, OutlineStyle::ShadowBlackout) && s.GetAt(0)->GetStyleObject();
     }},
    {Panel::Style, "click cWld", [](Selected s) { return AllHave(s, Attributes::Weld, true); }},
    {Panel::Style, "set mEcd 2",
     [](Selected s) { return AllHave(s, Attributes::CutDrawType, CutDrawType::PrintCutCut); }},
    {Panel::Style, "set mEcd Draw", [](Selected s) { return AllHave(s, Attributes::StrokeType, StrokeType::Pen); }},
    {Panel::Style, "set mClp Mask", [](Selected s) { return AllHave(s, Attributes::ClipMode, ClipMode::Mask); }},
};

Program& Open(const Program::Selection& selection, Panel panel) {
  Program& program = Program::Get();
  program.OpenSample(selection);
  program.Run("section " + std::to_string(panel));
  return program;
}

// The driver keeps sets and clicks until it knows that they are not for a dialog.
std::string Do(const std::string& script) { return Program::Get().Run(script + "\ntool 0"); }

CZR_VyrnSelection& GetSelection() { return Program::Get().GetWindow().GetCurrentPage()->GetSelection(); }
QString TextOf(Code code) { return static_cast<QLineEdit*>(ZR_FindControl(nullptr, code))->text(); }

// All are tried with ZR_THOROUGH=1.
bool IsPassedOver(std::size_t turn) { return turn % 17 != 0 && !std::getenv("ZR_THOROUGH"); }

void ExpectOneStepSince(const std::string& before) {
  Program& program = Program::Get();
  const std::string after = program.Report();
  program.Run("command undV");
  EXPECT_TRUE(AreAlike(before, program.Report(), kUndoRounds)) << "after undo";
  EXPECT_FALSE(program.GetWindow().CountState().canUndo) << "more than one step";
  program.Run("command redV\nsave ~/edited.vyrp5\ncommand clos\nopen ~/edited.vyrp5");
  const std::string saved = std::regex_replace(after, std::regex(" RotationCenter=[^ ]+"), "");  // no file has it
  EXPECT_TRUE(AreAlike(saved, program.Report(), kFilesRound)) << "redone, saved and opened again";
}

class EverySection : public testing::Test {
  // Other tests have tried every switch.
  void SetUp() override {
    Program::Get().Run("command mWka");
    m_settings = std::exchange<AppSettingsValues>(ZR_AppSettings(), {});
  }
  void TearDown() override {
    static_cast<AppSettingsValues&>(ZR_AppSettings()) = m_settings;
    Program::Get().Run("section 0");
  }

  AppSettingsValues m_settings;
};

TEST_F(EverySection, ControlIsOneStep) {
  for (const auto& [panel, script, holds] : kEdits) {
    SCOPED_TRACE(script);
    Program& program = Open({"box", "ring"}, panel);
    const std::string before = program.Report();
    EXPECT_EQ(Do(script), "");
    EXPECT_TRUE(holds(GetSelection()));
    ExpectOneStepSince(before);
  }
}

TEST_F(EverySection, ControlIsOneStepForEachKindOfObject) {
  std::size_t turn = 0;
  for (const auto& [panel, script, holds] : kEdits) {
    for (const Program::Selection& selection : Program::GetSelections()) {
      if (IsPassedOver(turn++)) continue;
      SCOPED_TRACE(script + (" on " + testing::PrintToString(selection)));
      const std::string before = Open(selection, panel).Report();
      Do(script);
      ExpectOneStepSince(before);
    }
  }
}

TEST_F(EverySection, EachKindOfObjectIsDroppedIntoFoldersAndGroups) {
  std::size_t turn = 0;
  for (const Program::Selection& selection : Program::GetSelections()) {
    for (const char* const target : {"other member", "in the layer", "box"}) {
      if (IsPassedOver(turn++)) continue;
      SCOPED_TRACE(testing::PrintToString(selection) + " above " + target);
      Program& program = Open(selection, Panel::Layers);
      CZR_VyrnPage& page = *program.GetWindow().GetCurrentPage();
      ZR_ExpandAll(page.GetRoot(), true);
      const std::vector<LayerRow> rows = ZR_ListLayers(page);
      const auto row = std::ranges::find(
          rows, target, [&](const LayerRow& each) { return page.FindObjectBySerial(each.id)->GetName().value; });
      const std::string before = program.Report();
      ZR_DropLayers(page, rows, {std::size_t(row - rows.begin()), row->depth});
      ExpectOneStepSince(before);
    }
  }
}

TEST_F(EverySection, LayersGoByNamesThatPeopleUse) {
  Program& program = Program::Get();
  program.OpenSample({});
  const auto name = [&] {
    return ZR_GetLayerName(*program.GetWindow().GetCurrentPage()->GetRoot().GetChildren().back());
  };
  const auto drawn = [&](int tool) {
    Do(ZR_FormatText("tool %d\npress 1 1\ndrag 3 2\nrelease 3 2", tool));
    return name();
  };
  EXPECT_EQ(drawn(21), "Rectangle");
  GetSelection().Rotate(30);
  EXPECT_EQ(name(), "Rectangle");
  EXPECT_EQ(drawn(22), "Ellipse");
  const std::pair<const char*, const char*> cases[] = {{"<Union>", "Welded shape"},
                                                       {"<Folder> (2)", "Folder (2)"},
                                                       {"<Folder> (2) (1)", "Folder (2) (1)"},
                                                       {"Logo <dup> <dup>", "Logo"},
                                                       {" <dup>", "Ellipse"},
                                                       {"Logo (red)", "Logo (red)"},
                                                       {"<3", "<3"}};
  for (const auto& [stored, shown] : cases) {
    GetSelection().GetAt(0)->SetName(stored);
    EXPECT_EQ(name(), shown);
  }
  Do("tool 2\npress 5 5\nrelease 5 5\ntype \"Jörg & Weiß\"");
  EXPECT_EQ(name(), "Jörg & Weiß");
}

TEST_F(EverySection, BoxTakesOnlyWhatIsTypedAndIsAValue) {
  Program& program = Open({"group", "ring"}, Panel::Style);
  GetSelection().GetAt(0)->SetStrokeWidth(3);
  Do("set mSty 1");
  const std::string before = program.Report();
  for (const char* const unit : {"mRu1", "mRu2", "mRu3"}) {
    for (const Panel panel : {Panel::Document, Panel::Position, Panel::Appearance, Panel::Style}) {
      program.Run(ZR_FormatText("command %s\nsection %d", unit, int(panel)));
      for (QLineEdit* const box : ZR_FindControl(nullptr, "vhPr"_code)->findChildren<QLineEdit*>()) {
        if (!box->isVisible()) continue;
        const QString shown = box->text();
        box->setFocus();
        QTest::keyClick(box, Qt::Key_Tab);
        for (const char* const typed : {"abc", "nan", "1e300", "", "99999999999999999999"}) {
          ZR_SetControl(box, typed);
          EXPECT_EQ(box->text(), shown) << box->objectName().toStdString() << ": " << typed;
        }
      }
    }
  }
  Do("command mRu1\nsection 0\nset eGrd 0");
  EXPECT_EQ(TextOf("eGrd"_code), "6.00 in");
  EXPECT_EQ(program.Report(), before);
}

TEST_F(EverySection, ShowsWhatDiffersAsMixed) {
  Open({"box"}, Panel::Appearance);
  Do("set eStw 0.03\nset mFil None\nset eSta 40\ncommand sall");
  EXPECT_EQ(TextOf("eStw"_code), "Mixed");
  EXPECT_EQ(TextOf("eFla"_code), "100 %");
  EXPECT_EQ(static_cast<QComboBox*>(ZR_FindControl(nullptr, "mFil"_code))->currentIndex(), -1);
}

// Not as what was merely selected, nor as in another project.
TEST_F(EverySection, NewShapesAndTextsLookAsTheUserLastMadeOne) {
  const auto draw = [](const char* script) {
    Do(script);
    const CZR_VyrnObject& made = *GetSelection().GetSingle();
    const auto say = [](bool isShown, const CZR_Color& color) {
      return isShown ? ZR_ColorToHexText(color.GetPacked()) : CZR_String("none");
    };
    return say(made.GetFillType().value == FillType::Color, made.GetFillColor().value) + " " +
           say(made.GetStrokeType().value == StrokeType::Color, made.GetStrokeColor().value);
  };
  const auto drawBox = [&] { return draw("tool 21\npress 5 1\ndrag 6 2\nrelease 6 2"); };
  const auto type = [&] { return draw("command sall\ncommand mLyd\ntool 2\npress 5 5\nrelease 5 5\ntype Ann"); };
  Open({"ring"}, Panel::Appearance);
  EXPECT_EQ(type(), "#000000 none") << "the project's own";
  EXPECT_EQ(drawBox(), "#000000 #000000");
  Do("set mMod RGB\nset eHex #FF8000\nanswer ok\nclick bFco");
  EXPECT_EQ(drawBox(), "#ff8000 #ff8000") << "or a black edge is cut around each";
  Do("set mSil None");
  Do("set mMod RGB\nset eHex #00FF00\nanswer not!\nclick bFco");
  EXPECT_EQ(type(), "#000000 none");
  EXPECT_EQ(drawBox(), "#ff8000 none");
  Do("command sall\ncommand mLyd");
  EXPECT_EQ(drawBox(), "#ff8000 none");
  type();
  Do("set mFil None\nset mSil Color");
  EXPECT_EQ(drawBox(), "#ff8000 none");
  EXPECT_EQ(type(), "none #000000");
  Do("command new");
  EXPECT_EQ(drawBox(), "#000000 #000000");
}

TEST_F(EverySection, TheNextTextTakesFontAndTypedSizeAlone) {
  const auto type = [](const std::string& settings) -> LetterStyle {
    Do("tool 2\npress 5 5\nrelease 5 5" + settings);
    Do("command sall\ncommand mLyd\ntool 2\npress 2 5\nrelease 2 5\ntype Ann");
    return ZR_GetSingleText(GetSelection())->GetLetter(0).GetLetterStyle();
  };
  Open({}, Panel::Text);
  const LetterStyle plain = type("");
  LetterStyle wanted = plain;
  wanted.size = 0.75;
  EXPECT_EQ(type("\ntype Bo\nset eTsz 0.75\nset eTtk 300\nset eLed -1\nset mTfz 1\nsection 1\nset ePsw 9\nsection 4"),
            wanted);
  EXPECT_EQ(ZR_GetSingleText(GetSelection())->GetSettings().lineSpacing, 0);
  EXPECT_EQ(type("\nset eTsz 0.5"), plain);
}

// An icon that is made larger is no scratch, and a logo that is made smaller no blot.
TEST_F(EverySection, DrawingsFromFilesKeepTheirLookWhenTheirSizeChanges) {
  Program& program = Open({}, Panel::Position);
  const CZR_Path icon = CZR_Path().SetInTemporaryFolder("icon.svg");
  icon.WriteWholeFile(
      "<svg width='1in' height='1in' viewBox='0 0 96 96'><g fill='none' stroke='#000' stroke-width='8'>"
      "<path d='M8 8H88'/><circle cx='48' cy='48' r='40'/></g></svg>");
  program.GetWindow().OpenFile(icon);
  const auto width = [] { return GetSelection().GetCommonStrokeWidth().value; };
  Do("set ePsw 5");
  const double wide = width();
  EXPECT_NEAR(wide, 8 * 5 / (80. / 96), 0.01);
  Do("click cSst\nset ePsw 1");
  EXPECT_EQ(width(), wide);
  Do("command undV\ncommand undV\nset ePsw 1");
  EXPECT_NEAR(width(), wide / 5, 0.01);
  Do("tool 21\npress 5 5\ndrag 7 6\nrelease 7 6\ntool 0\nset ePsw 8");
  EXPECT_EQ(width(), 1);
}

TEST_F(EverySection, AShapeTakesAnyWidthAndHeightAndTheNextOneIsAsTheLastWasLeft) {
  const auto keeps = [](const char* tool) {
    Do(ZR_FormatText("tool %s\npress 5 5\ndrag 7 6\nrelease 7 6", tool));
    return GetSelection().GetCommonKeepAspectRatio().value;
  };
  Open({}, Panel::Position);
  EXPECT_TRUE(keeps("23")) << "a star is squashed by nobody's wish";
  EXPECT_FALSE(keeps("21"));
  Do("set ePsw 5\nset ePsh 1");
  EXPECT_TRUE(ZR_IsNear(GetSelection().GetSize(), {5, 1}, 1e-6));
  Do("click cRat");
  EXPECT_TRUE(keeps("22"));
  Do("click cRat");
  EXPECT_FALSE(keeps("23"));
  EXPECT_FALSE(keeps("14"));
  Do("tool 2\npress 2 5\nrelease 2 5\ntype Ann");
  EXPECT_TRUE(GetSelection().GetCommonKeepAspectRatio().value);
  Do("command new");
  EXPECT_TRUE(keeps("23"));
}

TEST_F(EverySection, LineStylesAreAddedReplacedAndSaved) {
  Open({"box"}, Panel::Appearance);
  const auto dashes = [] {
    const auto lengths = GetSelection().GetCommonDashPattern().value->GetLengths();
    return std::vector(lengths.begin(), lengths.end());
  };
  Do("set eDs1 10\nset eDs2 8\nanswer bAdd\nclick bLns");
  EXPECT_EQ(dashes(), (std::vector{960.0, 960.0})) << "a 0 ends it";
  Do("set eGp1 3\nset eDs2 8\nanswer bRep\nclick bLns");
  EXPECT_EQ(dashes(), (std::vector{960.0, 288.0, 768.0, 768.0}));
  CZR_VyrnStrokeManager next(GetAppFolders()[AppFolder::LineStyles]);
  const std::size_t builtIn = next.GetPatterns().size();
  next.LoadCustom();
  ASSERT_EQ(next.GetPatterns().size(), builtIn + 1);
  EXPECT_EQ(*next.GetAt(builtIn), *GetSelection().GetCommonDashPattern().value);
}

TEST_F(EverySection, AReplacedLineStyleIsReplacedWhereverItIsUsed) {
  Program& program = Open({"box", "ring"}, Panel::Appearance);
  Do("set eDs1 7\nset eGp1 5\nanswer bAdd\nclick bLns");
  const std::vector<CZR_VyrnObject*> both(GetSelection().GetObjects().begin(), GetSelection().GetObjects().end());
  const auto dashOf = [](const CZR_VyrnObject* object) {
    const DashPtr& dashes = object->GetOwn(Attributes::DashPattern);
    return dashes ? dashes->GetLengths()[0] : 0;
  };
  program.GetWindow().GetCurrentPage()->GetSelection().Remove(*both[1]);
  Do("set eDs1 9\nanswer bRep\nclick bLns");
  EXPECT_EQ(dashOf(both[0]), 9 * 96);
  EXPECT_EQ(dashOf(both[1]), 9 * 96);
  Do("command undV");
  EXPECT_EQ(dashOf(both[0]), 7 * 96);
  EXPECT_EQ(dashOf(both[1]), 7 * 96);
  const auto* const list = static_cast<QComboBox*>(ZR_FindControl(nullptr, "mLns"_code));
  EXPECT_GE(list->currentIndex(), 0) << "undo brings the old one back into the list";
}

TEST_F(EverySection, ObjectsAreSentToAnotherPageAsOneStep) {
  Program& program = Open({"member", "ring"}, Panel::Layers);
  const CZR_DoubleRect place = GetSelection().GetBoundsInches();
  program.Run("answer ok\ncommand mPgn\ncommand 6500");
  const std::string before = program.Report();
  program.Run("answer ok\ncommand mLyv");
  EXPECT_TRUE(GetSelection().IsEmpty());
  EXPECT_TRUE(IsAt(program.GetWindow().GetDocument()->GetPage(1)->GetSelection(), place));
  program.Run("command undV");
  EXPECT_TRUE(AreAlike(before, program.Report(), kUndoRounds));
}

TEST_F(EverySection, StyleHasTheToolsAndMaterialsOfTheCutter) {
  const CZR_Path installer = CZR_Path().SetInDocuments("Installer.xml");
  installer.WriteWholeFile(R"(<xml><vyrn_install bundle="kov"/></xml>)");
  ZR_ReadInstallerXml(installer);
  AddInstallerBundleCutters(ZR_CutterCatalogue());
  const auto cutters = ZR_CutterCatalogue().GetCutters();
  const auto cutter = std::ranges::find(cutters, "Drey II-CR", &CZR_VyrnCutter::GetModelName);
  ASSERT_NE(cutter, cutters.end());
  ZR_UserCutters().AddUnique(**cutter);
  ZR_UserCutters().SetCurrent(*cutter);
  Open({"group"}, Panel::Style);

  EXPECT_EQ(Do("set mTol 2\nset mEcd Draw"), "");
  EXPECT_TRUE(AllHave(GetSelection(), Attributes::Tool, 1));
  EXPECT_EQ(GetSelection().GetCommonCutPreset().value->type, CZR_VyrnCutMaterialPreset::Draw);
  EXPECT_EQ(Do("set mPrs 0"), "");
  EXPECT_TRUE(AllHave(GetSelection(), Attributes::CutDrawType, CutDrawType::Cut));
  Do("set mEcd Draw\nset mEcd Cut");
  EXPECT_TRUE(AllHave(GetSelection(), Attributes::CutPreset, nullptr));

  ZR_UserCutters().Clear();
  ZR_ReadInstallerXml({});
  AddInstallerBundleCutters(ZR_CutterCatalogue());
}

// The shine on a beer mug has no line, and gets none.
TEST_F(EverySection, WhatALaserEngravesKeepsItsLook) {
  const auto cutters = ZR_CutterCatalogue().GetCutters();
  const auto laser = std::ranges::find_if(cutters, [](const auto& each) { return each->GetBrand().IsLaser(); });
  ASSERT_NE(laser, cutters.end());
  ZR_UserCutters().AddUnique(**laser);
  ZR_UserCutters().SetCurrent(*laser);
  Open({"group"}, Panel::Appearance);
  Do("set mSil None");
  Program::Get().Run("section " + std::to_string(Panel::Style));
  EXPECT_EQ(Do("set mEcd Raster"), "");
  EXPECT_TRUE(AllHave(GetSelection(), Attributes::CutDrawType, CutDrawType::Draw));
  EXPECT_TRUE(AllHave(GetSelection(), Attributes::StrokeType, StrokeType::None));
  ZR_UserCutters().Clear();
}

TEST_F(EverySection, APatternIsShownAndTakenForNewObjects) {
  Program& program = Open({"box"}, Panel::Appearance);
  const auto hue = [] { return ZR_FindControl(nullptr, "bFco"_code)->grab().toImage().pixelColor(4, 4).hue(); };
  CZR_Image blue(8, 8, 24);
  blue.FillPacked(0xFF0000);
  EditScope edit(*program.GetWindow().GetDocument(), "Pattern");
  GetSelection().GetAt(0)->SetPatternFill(CZR_VyrnPatternFill::FromPicture(Picture::FromImage(blue), {}));
  edit.Commit();
  Do("set mFil Pattern");
  EXPECT_EQ(hue(), 240);
  Do("press 7 7\nrelease 7 7");
  EXPECT_EQ(hue(), 240) << "with nothing selected";
  Do("tool 21\npress 6 6\ndrag 7 7\nrelease 8 8");
  EXPECT_TRUE(GetSelection().GetSingle()->GetPatternObject());
}

TEST_F(EverySection, APickedColorIsThatPixelOnTheMat) {
  Program& program = Open({"box"}, Panel::Appearance);
  const auto place = [&program] {
    const MatGeometry& geometry = program.GetWindow().GetMatView().GetGeometry();
    const Point at = geometry.DocToView({1.3, 1.3}) + geometry.GetScrollPosition();
    return QPoint(int(at.x), int(at.y));
  };
  const auto pixel = [&place] {
    return ZR_FindControl(nullptr, "uPgv"_code)->grab({place(), QSize(1, 1)}).toImage().pixel(0, 0) & 0xFFFFFF;
  };
  const unsigned before = pixel();
  Do("set mMod RGB\nset eHex #00FF00\nset eHex #0080FF\nbehind ~/tried.png\nanswer not!\nclick bFco");
  const QWidget* const mat = ZR_FindControl(nullptr, "uPgv"_code);
  const QImage tried(QDir::home().filePath("tried.png"));
  EXPECT_EQ(tried.pixel(mat->mapTo(mat->window(), place())) & 0xFFFFFF, 0x0080FFu) << "before OK";
  EXPECT_EQ(pixel(), before) << "cancelled";
  Do("set mMod RGB\nset eHex #00FF00\nset eHex #FF8000\nanswer ok\nclick bFco");
  EXPECT_EQ(pixel(), 0xFF8000u);
  Do("command undV");
  EXPECT_EQ(pixel(), before) << "one step";
  Do("command redV");
  Do("section 0\nset slWa 0");
  EXPECT_EQ(pixel(), 0xFFFFFFu);
  Do("set slWa 100");
}

}  // namespace
