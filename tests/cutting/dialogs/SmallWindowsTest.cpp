// The windows around a cut that ask one thing each.
#include <QFileDialog>

#include "cutting/dialogs/CutQuestions.h"
#include "cutting/dialogs/JobPrompts.h"
#include "cutting/dialogs/VyrnCutterSaveCutDialog.h"
#include "cutting/dialogs/setup/Firmware.h"
#include "cutting/dialogs/setup/TrialDialogs.h"
#include "document/style/VyrnPen.h"
#include "tests/cutting/devices/Workshop.h"
#include "tests/cutting/dialogs/Messages.h"
#include "tests/cutting/dialogs/Workspace.h"
#include "tests/ui/Modal.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

std::string TextOf(QWidget* window, Code code) {
  return FindShown(window, code)->property("text").toString().toStdString();
}

void ChooseWith(QWidget* button, const CZR_Path& path) {
  ZR_AfterOnMain({}, [&] {
    auto* const panel = static_cast<QFileDialog*>(QApplication::activeModalWidget());
    panel->findChild<QLineEdit*>("fileNameEdit")->setText(QString::fromStdString(path.GetPath()));
    static_cast<QDialog*>(panel)->accept();
  });
  Click(button);
}

TEST(JobPrompts, GiveTheJobItsNewValuesOnlyWhenItIsCut) {
  Workshop it(BrandNamed("silhouette_cameo"));
  it.Add({Square(1, 1, 1)}).SetFillColor(CZR_Color(255, 0, 0));
  it.Add({Star({4, 4}, 2)}).SetFillColor(CZR_Color(0, 0, 255));
  it.Request({.byColor = true});
  CZR_VyrnCutJob& job = it.jobs.GetJobs()[1];
  const long usual = job.tools[0].pressure;
  const auto raiseForce = [](QWidget* window) {
    EXPECT_EQ(TextOf(window, "sJob"_code), "Job 2 of 2");
    Press(FindShown(window, "slPr"_code), Qt::Key_Right);
  };
  for (const Code answer : {"bSkp"_code, "bStp"_code, "bCut"_code}) {
    EXPECT_EQ(job.tools[0].pressure, usual);
    const auto act = [&](QWidget* window) {
      EXPECT_EQ(TextOf(window, "sJbt"_code), "Load the blue material");
      raiseForce(window);
    };
    InNextDialog(act, answer);
    EXPECT_EQ(CZR_VyrnCutColorJobDialog4(it.document, it.cutter, it.jobs, 1).Run(), answer);
  }
  EXPECT_EQ(job.tools[0].pressure, usual + 1);
  EXPECT_EQ(it.settings.GetTool(0).pressure, usual);

  InNextDialog(raiseForce, "ok  "_code);
  InsertToolDialog(it.cutter, it.jobs, 1).Run();
  EXPECT_EQ(it.settings.GetTool(0).pressure, usual + 2);
  job.pen = std::make_shared<CZR_VyrnPen>(CZR_VyrnPen{CZR_Color(0, 0, 255), "Sky", "Pastels"});
  InNextDialog([](QWidget* window) { EXPECT_EQ(TextOf(window, "sPCn"_code), "Sky / Pastels"); }, "bSkp"_code);
  EXPECT_EQ(InsertToolDialog(it.cutter, it.jobs, 1).Run(), "bSkp"_code);
}

TEST(TestCut, IsCutWithTheNewValuesWhichCancelTakesBack) {
  Workshop it(BrandNamed("silhouette_curio"));
  Messages messages;
  const long usual = it.settings.GetTool(0).pressure;
  InNextDialog(
      [&](QWidget* window) {
        Press(FindShown(window, "slPr"_code), Qt::Key_Right);
        Click(FindShown(window, "bCut"_code));
        EXPECT_THAT(it.wire.bytes, HasSubstr("FX" + std::to_string(usual + 1)));
        it.wire.breaksAfter = 0;
        Click(FindShown(window, "bCut"_code));
      },
      "not!"_code);
  CZR_VyrnCutterTestCutDialog(*it.device).Run();
  EXPECT_EQ(messages.told.size(), 1u) << "the broken line is told of";
  EXPECT_EQ(it.settings.GetTool(0).pressure, usual);

  it.cutter.BeginEdit();
  InNextDialog([](QWidget* window) { Press(FindShown(window, "slPr"_code), Qt::Key_Right); }, "ok  "_code);
  CZR_VyrnCutterTestCutDialog(*it.device).Run();
  it.cutter.EndEdit();
  EXPECT_EQ(it.settings.GetTool(0).pressure, usual + 1) << "the cut was cancelled, the test was not";

  const PortKind kind = it.settings.portKind;
  InNextDialog([&](QWidget*) { it.settings.portKind = PortKind::File; }, "not!"_code);
  CZR_VyrnCutterPortDialog(it.cutter).Run();
  EXPECT_EQ(it.settings.portKind, kind);
}

TEST(SaveCut, ProposesTheProjectsNameAndAsksBeforeItReplaces) {
  Workshop it;
  it.document.SetName("old");
  it.Add({Square(1, 1, 1)});
  Messages messages;
  Workspace workspace(it.document);
  CutSession session{workspace, it.document, it.cutter};
  session.jobs.PrepareFromDocument(it.page);
  session.jobs.BuildJobs({}, it.cutter);
  const CZR_Path folder = CZR_Path().SetInTemporaryFolder("cuts");
  folder.CreateFolder();
  CZR_Path().SetInFolder("old.plt", folder).WriteWholeFile("PU;");
  InNextDialog(
      [&](QWidget* window) {
        QWidget* const save = FindShown(window, "ok  "_code);
        messages.answer = "No!!"_code;
        ChooseWith(FindShown(window, "bLoc"_code), folder);
        Click(save);
        Enter(FindShown(window, "eNam"_code), "");
        Click(save);
        Enter(FindShown(window, "eNam"_code), "up/new 2.5 in");
      },
      "ok  "_code);
  EXPECT_TRUE(ZR_AskWhereToSave(session));
  EXPECT_EQ(session.jobs.savePath.GetPath(), folder.GetPath() + "/up-new 2.5 in.plt");
  EXPECT_THAT(messages.told, ElementsAre(HasSubstr("old.plt"), HasSubstr("name")));

  const CZR_Path other = CZR_Path().SetInTemporaryFolder("other");
  other.CreateFolder();
  for (const std::string& typed : {other.GetPath() + "/a.plt", std::string("b")}) {  // the folder is known from then on
    InNextDialog([&](QWidget* window) { Enter(FindShown(window, "eNam"_code), typed.c_str()); }, "ok  "_code);
    EXPECT_TRUE(ZR_AskWhereToSave(session));
    EXPECT_EQ(session.jobs.savePath.GetFolder().GetPath(), other.GetPath());
  }
}

TEST(Firmware, IsSentOnlyWhenTheDeviceTakesTheFileAndMayBeTriedAgain) {
  struct Device : CZR_VyrnDevice {
    using CZR_VyrnDevice::CZR_VyrnDevice;
    bool CutJob(const CutRequest&, CZR_VyrnProgress&) override { return false; }
    bool ReadFirmwareFile(const CZR_Path& file) override { return file.GetStem() == "good"; }
    bool SendFirmware() override { return ++tries > 1; }
    int tries = 0;
  };
  Workshop it;
  Messages messages;
  Device device(it.cutter);
  device.SetOpener([&] { return it.wire.Open(); });
  InNextDialog(
      [](QWidget* window) {
        for (const std::string name : {"good", "bad", "good"}) {
          const CZR_Path file = CZR_Path().SetInTemporaryFolder(name + ".bin");
          file.WriteWholeFile("1");
          ChooseWith(FindShown(window, "bBin"_code), file);
          EXPECT_EQ(FindShown(window, "bUpd"_code)->isEnabled(), name == "good");
        }
        Click(FindShown(window, "bUpd"_code));
      },
      "bUpd"_code);
  EXPECT_EQ(CZR_VyrnHpglFirmwareUpdateDialog(device, nullptr).Run(), "ok  "_code);
  EXPECT_THAT(messages.told,
              ElementsAre(HasSubstr("cannot send"), HasSubstr("could not"), HasSubstr("has been updated")));
  EXPECT_FALSE(device.IsConnected());
}

TEST(CutQuestions, EndWithTheirButtonsAndTheMachinesWindowAsksItsOwner) {
  InNextDialog([](QWidget*) {}, "bCon"_code);
  EXPECT_EQ(ZR_WarnMatOriginNotSet(), "bCon"_code);
  InNextDialog([](QWidget*) {}, "bRep"_code);
  EXPECT_EQ(ZR_AskToRepeatCut(), "bRep"_code);

  CZR_VyrnProgressCricutDialog window("Cutter");
  std::string asked;
  window.m_OnRefresh.Add([&](auto& its) { asked += "refresh ", its.ShowMachine({.mat = "12 x 12", .canCut = true}); });
  window.m_OnCut.Add([&](auto&) { asked += "cut"; });
  window.CreateWindow("CZRNS_VyrnProgressCricutWindowController");
  window.Show(true);
  QWidget* const widget = window.GetNative().GetWidget();
  EXPECT_EQ(TextOf(widget, "sMat"_code), "12 x 12");
  EXPECT_FALSE(FindShown(widget, "sFrk"_code));
  for (int again = 0; again < 2; ++again) Click(FindShown(widget, "bCut"_code));
  EXPECT_EQ(asked, "refresh cut");
}

}  // namespace
