// The settings of every model, and the small windows around a cut.
#include "core/files/VyrnAppFolders.h"
#include "core/xml/XmlWriter.h"
#include "cutting/dialogs/layout/VyrnCutPathSorterDialog.h"
#include "cutting/dialogs/setup/VyrnCutterSettingsDialog.h"
#include "tests/cutting/devices/Workshop.h"
#include "tests/cutting/dialogs/Messages.h"
#include "tests/cutting/dialogs/Mnemonics.h"
#include "tests/ui/Modal.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QSlider>

#include "tests/core/Outside.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

std::string Saved(const CZR_VyrnCutterSettings& settings) {
  CZR_XmlWriter writer;
  const CZR_Path file = CZR_Path().SetInTemporaryFolder("model.xml");
  writer.Open(file);
  settings.WriteModelXml(writer);
  writer.Close();
  return ContentOf(file);
}

Code Edit(CZR_VyrnCutter& cutter, Unit unit, std::function<void(QWidget*)> act, Code answer = "ok  "_code,
          const CZR_VyrnDocument* document = nullptr) {
  InNextDialog(std::move(act), answer);
  return CZR_VyrnCutterSettingsDialog(cutter, document, unit).Run();
}

struct CutterSettings : testing::Test {
  CutterSettings() { GetAppFolders().CreateFolders(); }
  ~CutterSettings() override {
    GetAppFolders()[AppFolder::Prefs].DeleteFile();
  }  // other tests' cutters would read them

  Messages messages;
};

TEST_F(CutterSettings, ShowWhatTheModelHasAndChangeNothingUnasked) {
  constexpr std::pair<DialogGroups, Code> kRows[] = {
      {DialogGroups::Resolution, "eRsx"_code},   {DialogGroups::Baud, "mBrt"_code},
      {DialogGroups::Language, "mLng"_code},     {DialogGroups::OriginOffset, "eBlY"_code},
      {DialogGroups::Jog, "eJg2"_code},          {DialogGroups::StepSize, "mStp"_code},
      {DialogGroups::SecondTool, "eTox"_code},   {DialogGroups::Firmware, "bFrw"_code},
      {DialogGroups::ScorePressure, "sScr"_code}};
  std::set<const ModelTraits*> tried;
  for (const CZR_VyrnCutter* const offered : ZR_GetCatalogue(InstallerBundle::None)) {
    CZR_VyrnCutter cutter(offered->GetBrand());
    for (std::size_t model = 0; cutter.SetModelIndex(model); ++model) {
      if (!tried.emplace(&cutter.GetTraits()).second) continue;  // the window goes by nothing else
      SCOPED_TRACE(cutter.GetCompanyName() + " " + cutter.GetModelName());
      cutter.GetSettings().line.baud = 2400;
      cutter.GetSettings().stepsPerInch.x += 3;
      const std::string before = Saved(cutter.GetSettings());
      const auto look = [&](QWidget* dialog) {
        for (const auto& [group, code] : kRows)
          EXPECT_EQ(FindShown(dialog, code) != nullptr, HasAny(cutter.GetTraits().dialogGroups, group))
              << ZR_CodeText(code);
        for (const QComboBox* const list : dialog->findChildren<QComboBox*>())
          EXPECT_TRUE(!list->isVisible() || list->currentIndex() >= 0) << list->objectName().toStdString();
        EXPECT_LT(dialog->height(), 700);
        EXPECT_THAT(FindKeysTakenTwice(*dialog), ElementsAre());
      };
      EXPECT_EQ(Edit(cutter, tried.size() % 2 ? Unit::Inch : Unit::Millimetre, look), "ok  "_code);
      EXPECT_EQ(Saved(cutter.GetSettings()), before);
      ASSERT_THAT(messages.told, testing::IsEmpty());
    }
  }
}

TEST_F(CutterSettings, KeepWhatIsTypedOnlyWhenAllOfItIsSound) {
  Workshop it(BrandNamed("eclips"));
  it.settings.stepsPerInch = {1000, 1001};
  const std::string before = Saved(it.settings);
  const auto spoil = [](QWidget* dialog) {
    Click(FindShown(dialog, "bDef"_code)), Enter(FindShown(dialog, "eOvr"_code), "1");
  };
  Edit(it.cutter, Unit::Inch, spoil, "not!"_code);
  EXPECT_EQ(Saved(it.settings), before);

  Edit(it.cutter, Unit::Millimetre, [&](QWidget* dialog) {
    const auto refused = [&](Code box, const char* wrong, const char* right) {
      Enter(FindShown(dialog, box), wrong);
      if (messages.told.empty()) Click(FindShown(dialog, "ok  "_code));
      Enter(FindShown(dialog, box), right);
      return std::exchange(messages.told, {});
    };
    EXPECT_THAT(refused("eRsy"_code, "1", "98.4"), ElementsAre(HasSubstr("line along Y once more")));
    EXPECT_THAT(refused("eBlX"_code, "40.001", "-40"), ElementsAre(HasSubstr("between -40 and 40")));
    EXPECT_THAT(refused("eMko"_code, "9000", "12.7"), ElementsAre(HasSubstr("offset of the marks")));
    Enter(FindShown(dialog, "eMko"_code), "9000");
    Click(FindShown(dialog, "ok  "_code));
    EXPECT_TRUE(dialog->isVisible()) << "what was refused a moment ago";
    messages.told.clear();
    Enter(FindShown(dialog, "eOvr"_code), "0.25");
    Enter(FindShown(dialog, "eBlW"_code), "0.5");
  });
  EXPECT_EQ(it.settings.stepsPerInch, (Steps{1000, 1017})) << "what came out too short gets more steps";
  EXPECT_EQ(it.settings.originOffset.x, -1575);
  EXPECT_EQ(it.settings.GetTool(0).overcut, 10);
  EXPECT_EQ(it.settings.GetTool(0).bladeOffset, 20);
  EXPECT_DOUBLE_EQ(it.settings.GetRegMarks()->GetValues().offset, 0.5);
  EXPECT_EQ(Saved(CZR_VyrnCutter(it.cutter.GetBrand()).GetSettings()), Saved(it.settings)) << "it is saved";
  Edit(it.cutter, Unit::Inch, [](QWidget* dialog) { Click(FindShown(dialog, "bDef"_code)); });
  EXPECT_EQ(it.settings.stepsPerInch, (Steps{1016, 1016}));
}

// Each line is measured as it was cut last, also after the first correction.
TEST_F(CutterSettings, WhatWasMeasuredIsSetRight) {
  struct Typed {
    Code box;
    const char* text;
  };
  const struct {
    Unit unit;
    std::vector<Typed> typed;
    Steps steps;
  } cases[] = {{Unit::Inch, {{"eRsx"_code, "9.9"}}, {1026, 1016}},
               {Unit::Millimetre, {{"eLin"_code, "1000"}, {"eRsy"_code, "1003"}}, {1026, 1013}},
               {Unit::Millimetre, {{"eRsy"_code, "1003"}, {"eLin"_code, "1000"}}, {1026, 1010}},
               {Unit::Millimetre, {}, {1026, 1010}}};
  CZR_VyrnCutter cutter(BrandNamed("plottergeneric"));
  for (const auto& one : cases) {
    Edit(cutter, one.unit, [&](QWidget* dialog) {
      for (const auto& [box, text] : one.typed) Enter(FindShown(dialog, box), text);
    });
    EXPECT_EQ(cutter.GetSettings().stepsPerInch, one.steps);
  }
  Edit(cutter, Unit::Inch, [&](QWidget* dialog) {
    Enter(FindShown(dialog, "eRsx"_code), "5");
    ChooseItem(FindShown(dialog, "mUni"_code), 2);
    EXPECT_EQ(FindShown(dialog, "eSpx"_code)->property("text").toString(), "2052");
    Enter(FindShown(dialog, "eSpx"_code), "1016");
  });
  EXPECT_EQ(cutter.GetSettings().stepsPerInch, (Steps{1016, 1010}));
}

TEST_F(CutterSettings, WhatWasMeasuredIsAsLongOnATurnedMat) {
  CZR_VyrnDocument document;
  CZR_VyrnCutter cutter(BrandNamed("plottergeneric"));
  const auto inch = [&] {  // along the machine's own axes
    const CutFrame frame = cutter.MakeFrame(document.GetMat());
    const Point way = frame.ToDevice({96, 96}) - frame.ToDevice({});
    return ZR_RoundSteps({std::abs(way.x), std::abs(way.y)});
  };
  const auto measure = [&](const char* text) {
    const auto type = [text](QWidget* dialog) { Enter(FindShown(dialog, "eRsx"_code), text); };
    Edit(cutter, Unit::Inch, type, "ok  "_code, &document);
  };
  document.SetOrientation(DocumentMat::Vertical, false);
  measure("9.9");
  const Steps once = inch();
  EXPECT_THAT((std::array{once.x, once.y}), testing::UnorderedElementsAre(1016, 1026));
  document.SetOrientation(DocumentMat::Horizontal, false);
  EXPECT_EQ(inch(), once);
  measure("10");  // as it should be: nothing changes
  EXPECT_EQ(inch(), once);
  measure("9.9");  // the other axis
  EXPECT_EQ(inch(), (Steps{1026, 1026}));
}

TEST_F(CutterSettings, HpglHasStepsOfItsOwn) {
  CZR_VyrnCutter cutter(BrandNamed("graphtec"));
  for (const auto& [item, steps] : {std::pair(1, 1016L), {0, 254L}}) {
    Edit(cutter, Unit::Inch, [&](QWidget* dialog) {
      ChooseItem(FindShown(dialog, "mLng"_code), item);
      if (item == 1) Click(FindShown(dialog, "bDef"_code));
      EXPECT_EQ(FindShown(dialog, "mStp"_code)->isEnabled(), item == 0);
    });
    EXPECT_EQ(cutter.GetSettings().stepsPerInch, (Steps{steps, steps}));
  }
}

TEST_F(CutterSettings, KeepTheNumberOfTheBarCode) {
  CZR_VyrnCutter cutter(BrandNamed("kov"));
  ASSERT_TRUE(cutter.SelectModelByName("Mendra V"));
  Edit(cutter, Unit::Inch, [&](QWidget* dialog) {
    Click(FindShown(dialog, "cMbc"_code));
    Enter(FindShown(dialog, "eMbc"_code), "12");
    if (messages.told.empty()) Click(FindShown(dialog, "ok  "_code));
    Enter(FindShown(dialog, "eMbc"_code), "0042");
  });
  EXPECT_THAT(messages.told, ElementsAre(HasSubstr("digits")));
  CZR_VyrnCutter again(cutter.GetBrand());
  again.SelectModelByName("Mendra V");
  EXPECT_EQ(again.GetSettings().GetRegMarks()->GetName(), "0042");
  EXPECT_TRUE(again.GetSettings().GetRegMarks()->GetValues().showsBarcode);
}

TEST(CutOrder, ListsThePathsAsTheyAreCutAndKeepsTheOrderOnOk) {
  Workshop it;
  it.Add({Square(1, 1, 1)}).SetName("back");
  it.Add({Square(3, 1, 1)}).SetName("front");
  it.Request();
  const CZR_VyrnCutOrderOptions usual = it.jobs.plan.order;
  for (const Code answer : {"not!"_code, "ok  "_code}) {
    EXPECT_EQ(it.jobs.plan.order.sort, usual.sort);
    InNextDialog(
        [](QWidget* dialog) {
          const auto* const list = dialog->findChild<QAbstractItemView*>("lvFl");
          Press(FindShown(dialog, "mSrt"_code), Qt::Key_End);
          EXPECT_EQ(list->model()->index(0, 0).data(), "1 front");
          Click(FindShown(dialog, "bPly"_code));
          for (int step = 0; step < 5; ++step) Press(FindShown(dialog, "slPl"_code), Qt::Key_Right);
          EXPECT_EQ(list->currentIndex().row(), 1);
          EXPECT_EQ(dialog->findChild<QSlider*>()->maximum(), 8);
          dialog->grab();
        },
        answer);
    ZR_ChooseCutOrder(it.document, it.cutter, it.jobs);
  }
  EXPECT_EQ(it.jobs.plan.order.sort, CZR_VyrnCutOrderOptions::FrontToBack);
}

}  // namespace
