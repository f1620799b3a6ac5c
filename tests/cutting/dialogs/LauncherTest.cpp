// The launcher, between stand-ins for its dialogs and for the port.
#include <gmock/gmock.h>

#include <deque>

#include "core/MessageBox.h"
#include "core/platform/Platform.h"
#include "cutting/dialogs/CutEdit.h"
#include "cutting/dialogs/CutTools.h"
#include "cutting/dialogs/VyrnCutUI.h"
#include "cutting/jobs/TilingEdits.h"
#include "raster/VyrnObjectImage.h"
#include "tests/cutting/devices/Workshop.h"
#include "tests/cutting/dialogs/Messages.h"
#include "tests/cutting/dialogs/Workspace.h"
#include "tests/ui/Modal.h"

namespace {

using Preset = CZR_VyrnCutMaterialPreset;
using testing::ElementsAre;
using testing::Field;
using testing::HasSubstr;

void ClickOnceItIsOffered(Code code) {
  QWidget* const window = QApplication::activeModalWidget();
  QWidget* const button = window ? FindShown(window, code) : nullptr;
  if (button && button->isEnabled()) return Click(button);
  ZR_AfterOnMain(std::chrono::milliseconds(5), [code] { ClickOnceItIsOffered(code); });
}

constexpr const char* kSent = "The job has been sent to the cutter.";

class Launcher : public testing::Test, public Workshop {
 protected:
  Launcher() : Workshop(BrandNamed("kov"), SIZE_MAX, false) {
    Add({Square(1, 1, 1)}).SetFillColor(CZR_Color(255, 0, 0));
    Add({Square(3, 1, 1)}).SetFillColor(CZR_Color(0, 0, 255));
    for (const auto& [dialog, name] : {std::pair(CutDialog::Cut, "cut"),
                                       {CutDialog::NextJob, "next"},
                                       {CutDialog::Settings, "settings"},
                                       {CutDialog::PrintCutMarks, "marks"},
                                       {CutDialog::CalibrateEdit, "calibrate"}}) {
      ZR_CutDialogs()[dialog] = [this, name](CutSession& session) { return Answer(name, session); };
    }
  }
  ~Launcher() override {
    ZR_CutDialogs() = dialogs;
    ZR_Platform().messageBox = messageBox;
  }

  Code Answer(const std::string& dialog, CutSession& session) {
    seen.push_back(dialog);
    if (dialog == "next") {
      session.cutter.GetSettings().advance = 9;
      auto& tool = session.jobs.GetJobs()[session.job].tools[0];
      forces.push_back(tool.pressure);
      if (session.jobs.GetJobs()[session.job].color == CZR_Color(0, 0, 255)) tool.pressure = blueForce;
    }
    if (asksForBlade) session.cutter.GetSettings().GetTool(0).promptsForBlade = true;
    if (dialog == "cut" || dialog == "marks")
      session.jobs.BuildJobs({.byColor = dialog == "cut" || isByColor}, session.cutter);
    session.jobs.savePath = file;
    session.GetDevice()->SetOpener([this] { return wire.Open(); });
    if (answers.empty()) return "not!"_code;
    const Code answer = answers.front();
    return answers.pop_front(), answer;
  }
  std::vector<std::string> Run(CutRoad road, std::deque<Code> its = {}) {
    answers = its;
    wire.finished = 0;
    CZR_VyrnCutUI(workspace, cutter).Start(road);
    return std::exchange(seen, {});
  }

  Workspace workspace{document};
  std::deque<Code> answers;
  std::vector<std::string> seen;
  std::vector<std::int64_t> forces;  // that the colours' jobs came with
  std::int64_t blueForce = 10;
  bool isByColor = false;  // also what was printed
  bool asksForBlade = false;
  NotFoundWatch notFound{seen};
  CZR_Path file;
  std::remove_reference_t<decltype(ZR_CutDialogs())> dialogs = std::exchange(ZR_CutDialogs(), {});
  decltype(Platform::messageBox) messageBox =
      std::exchange(ZR_Platform().messageBox, [this](const CZR_MessageBox& box) {
        seen.push_back(box.text);
        return "ok  "_code;
      });
};

}  // namespace

TEST_F(Launcher, EachColourIsAskedForAndMayBePassedOver) {
  const struct {
    std::deque<Code> answers;
    std::vector<std::string> seen;
    int jobs;
  } cases[] = {
      {{"ok  "_code, "bCut"_code, "bCut"_code}, {"cut", "next", "next", kSent}, 2},
      {{"ok  "_code, "bSkp"_code, "bCut"_code}, {"cut", "next", "next", kSent}, 1},
      {{"ok  "_code, "bStp"_code}, {"cut", "next", "cut"}, 0},
      {{"ok  "_code, "bCut"_code, "bStp"_code}, {"cut", "next", "next"}, 1},
      {{"bTct"_code}, {"cut", "cut"}, 0},
      {{"bCal"_code, "ok  "_code}, {"cut", "calibrate", "cut"}, 0},
      {{"bPct"_code, "bCal"_code, "ok  "_code, "ok  "_code}, {"cut", "marks", "calibrate", "marks", kSent}, 1},
  };
  for (const auto& one : cases) {
    EXPECT_EQ(Run(CutRoad::Cut, one.answers), one.seen);
    EXPECT_EQ(wire.finished, one.jobs);
    EXPECT_EQ(settings.advance, 1);
  }
  EXPECT_THAT(Run(CutRoad::Settings, {"ok  "_code}), ElementsAre("settings"));
  ZR_CutDialogs().erase(CutDialog::PrintCutMarks);
  EXPECT_THAT(Run(CutRoad::Cut, {"bPct"_code}), ElementsAre("cut", HasSubstr("not available"), "cut"));
}

// A film for a window was cut the wrong way round: after Stop it was no longer mirrored.
TEST_F(Launcher, WhatWasChosenStaysAlsoIfNoJobIsSent) {
  for (const ObjectPtr& each : page.GetRoot().GetChildren()) each->SetSelected(true);
  for (const std::deque<Code>& way :
       {std::deque<Code>{"ok  "_code, "bStp"_code}, std::deque<Code>{"ok  "_code, "bSkp"_code, "bSkp"_code},
        std::deque<Code>{"ok  "_code, "bCut"_code, "bStp"_code}}) {
    document.GetCutPlan() = {};
    settings.afterCut = AfterCut::Rewind;
    bool wasOpen = false, isBack = way.size() == 2;  // else the next cut is another one
    ZR_CutDialogs()[CutDialog::Cut] = [&](CutSession& session) {
      CutPlan& plan = session.jobs.plan;
      CZR_VyrnCutterSettings& its = session.cutter.GetSettings();
      if (!std::exchange(wasOpen, true)) {
        plan.mirror.x = plan.jobs.byColor = session.jobs.onlySelected = true;
        its.GetTool(0).pressure = 17;
        its.afterCut = AfterCut::Advance;
      } else {
        EXPECT_TRUE(plan.mirror.x && plan.jobs.byColor);
        EXPECT_EQ(session.jobs.onlySelected, isBack);
        EXPECT_EQ(its.GetTool(0).pressure, 17);
        EXPECT_EQ(its.afterCut, AfterCut::Advance);
      }
      return Answer("cut", session);
    };
    Run(CutRoad::Cut, way);
    isBack = false;
    Run(CutRoad::Cut);
  }
}

// The next sheet needs it again, also on another day; another material does not.
TEST_F(Launcher, AForceGivenToOneColourStaysWithIt) {
  const std::deque<Code> all{"ok  "_code, "bCut"_code, "bCut"_code};
  blueForce = 30;
  Run(CutRoad::Cut, all);
  const CutPlan kept = document.GetCutPlan();
  CZR_VyrnCutUI(workspace, cutter).Start(CutRoad::Cut);  // cancelled
  EXPECT_TRUE(document.GetCutPlan() == kept);
  Run(CutRoad::Cut, all);
  EXPECT_THAT(forces, ElementsAre(10, 10, 10, 30));
  forces.clear();
  const Preset felt = ZR_MakeMaterialPreset("Felt", 3, 20, ToolKind::Cut);
  settings.SetMaterialPreset(settings.GetTool(0), *settings.GetMaterialPresets().InsertUserPreset(felt));
  document.GetCutPlan().materials.clear();
  Run(CutRoad::Cut, all);
  EXPECT_THAT(forces, ElementsAre(20, 20));
}

// Or the folds of the next box are cut through.
TEST_F(Launcher, AForceGivenToOneColourOfAPrintedSheetStaysWithIt) {
  ZR_KeepPrint(page, cutter, *cutter.BuildMarks(page));
  isByColor = true;
  blueForce = 30;
  for (int sheet = 0; sheet < 2; ++sheet) Run(CutRoad::PrintAndCut, {"ok  "_code, "bCut"_code, "bCut"_code});
  EXPECT_THAT(forces, ElementsAre(10, 10, 10, 30));
}

// A colour's pen and its blade work on one sheet, which is fed past both; the next colour has its own.
// Film for textiles on one page, mirrored; card on the other.
TEST_F(Launcher, EachPageIsCutAsItWasLastCut) {
  CZR_VyrnPage& film = *document.GetCurrentPage();
  auto& card = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  card.AddObject(film.GetRoot().GetChild(0)->Duplicate(DuplicateFlags::Geometry));
  const auto cutWith = [this](CZR_VyrnPage& sheet, std::function<void(CutSession&)> change) {
    document.SetCurrentPage(&sheet);
    ZR_CutDialogs()[CutDialog::Cut] = [this, change = std::move(change)](CutSession& session) {
      change(session);
      return Answer("cut", session);
    };
    EXPECT_THAT(Run(CutRoad::Cut, {"ok  "_code, "bCut"_code, "bCut"_code}), testing::Contains(kSent));
  };
  const auto take = [](bool isMirrored, long force) {
    return [=](CutSession& session) {
      session.jobs.plan.mirror.x = isMirrored;
      session.cutter.GetSettings().GetTool(0).pressure = force;
    };
  };
  const auto expect = [](bool isMirrored, long force) {
    return [=](CutSession& session) {
      EXPECT_EQ(session.jobs.plan.mirror.x, isMirrored);
      EXPECT_EQ(session.cutter.GetSettings().GetTool(0).pressure, force);
    };
  };
  cutWith(film, take(true, 12));
  cutWith(card, take(false, 30));
  for (int day = 0; day < 2; ++day) {
    cutWith(film, expect(true, 12));
    cutWith(card, expect(false, 30));
  }
}

TEST_F(Launcher, TheMaterialIsFedOnceASheetIsDone) {
  CZR_VyrnObject& drawn = Add({Square(1.2, 0.5, 0.75)});
  drawn.SetFillColor(CZR_Color(255, 0, 0));
  drawn.SetCutDrawType(CutDrawType::Draw);
  settings.GetTool(0).takesAllLines = settings.separatePens = true;
  settings.afterCut = AfterCut::Advance;
  settings.cutMode = CutMode::Wysiwyg;
  EXPECT_THAT(Run(CutRoad::Cut, {"ok  "_code, "bCut"_code, "bCut"_code, "bCut"_code}),
              ElementsAre("cut", "next", "next", "next", kSent));
  std::vector<std::string> ends;  // of the three jobs
  for (std::size_t at = 0; (at = wire.bytes.find(";PG;", at)) != std::string::npos; ++at)
    ends.push_back(wire.bytes.substr(wire.bytes.rfind(';', at - 1) + 1, at - wire.bytes.rfind(';', at - 1) - 1));
  EXPECT_THAT(ends, ElementsAre("PD10922,10211", "PU20828,0", "PU20332,0")) << wire.bytes;
}

// The cutter may still have the blade of the last job.
TEST_F(Launcher, ThePenIsAskedForAlsoWhereNothingIsCut) {
  for (const ObjectPtr& each : page.GetRoot().GetChildren()) each->SetCutDrawType(CutDrawType::Draw);
  settings.SetToolKind(0, ToolKind::Draw);  // in another project
  EXPECT_THAT(Run(CutRoad::PrintAndCut, {"ok  "_code, "bCut"_code}), ElementsAre("marks", "next", kSent));
}

TEST_F(Launcher, TheBladeIsAskedForWhereThatIsChosen) {
  ZR_AddCutToolDialogs();
  EXPECT_THAT(Run(CutRoad::PrintAndCut, {"ok  "_code}), ElementsAre("marks", kSent));
  document.GetCutPlan() = {};  // else its own material counts
  asksForBlade = true;
  const auto isBladeShown = [](QWidget* window) { EXPECT_NE(FindShown(window, "uImg"_code), nullptr); };
  InNextDialog(isBladeShown, "ok  "_code);
  EXPECT_THAT(Run(CutRoad::PrintAndCut, {"ok  "_code}), ElementsAre("marks", kSent));
  InNextDialog(isBladeShown, "not!"_code);
  EXPECT_THAT(Run(CutRoad::PrintAndCut, {"ok  "_code}), ElementsAre("marks"));
}

TEST_F(Launcher, TwoColoursSavedAreTwoFiles) {
  const CZR_Path folder = CZR_Path().SetInTemporaryFolder("colours");
  folder.CreateFolder();
  file.SetInFolder("cut.plt", folder);
  EXPECT_THAT(Run(CutRoad::Cut, {"bSav"_code}), ElementsAre("cut", HasSubstr("cut_J2")));
  std::vector<std::string> names;
  for (const CZR_Path& each : folder.GetChildPaths()) names.push_back(each.GetFilename());
  EXPECT_THAT(names, testing::UnorderedElementsAre("cut_J1 Color #FF0000.plt", "cut_J2 Color #0000FF.plt"));
  file = CZR_Path("/nowhere/cut.plt");
  ZR_CutDialogs()[CutDialog::Cut] = [this](CutSession& session) {
    session.jobs.plan.mirror.x = true;
    return Answer("cut", session);
  };
  EXPECT_THAT(Run(CutRoad::Cut, {"bSav"_code}), ElementsAre("cut", HasSubstr("/nowhere/cut_J1"), "cut"));
  EXPECT_FALSE(document.GetCutPlan().mirror.x) << "nothing was saved with it";
}

TEST_F(Launcher, ALostJobIsToldAndEndsTheCut) {
  wire.breaksAfter = 1;
  EXPECT_THAT(Run(CutRoad::Cut, {"ok  "_code, "bCut"_code, "bCut"_code}),
              ElementsAre("cut", "next", HasSubstr("at the wire was lost")));
}

TEST_F(Launcher, AColourThatIsLostAfterAnotherIsAskedForAgain) {
  ZR_CutDialogs()[CutDialog::NextJob] = [this, count = 0](CutSession& session) mutable {
    wire.breaksAfter = ++count == 2 ? wire.bytes.size() : SIZE_MAX;
    return Answer("next", session);
  };
  EXPECT_THAT(Run(CutRoad::Cut, {"ok  "_code, "bCut"_code, "bCut"_code, "bCut"_code}),
              ElementsAre("cut", "next", "next", HasSubstr("was lost"), "next", kSent));
}

TEST_F(Launcher, AJobThatStallsIsCancelledInItsWindow) {
  wire.takesAtOnce = 0;
  ClickOnceItIsOffered("not!"_code);
  EXPECT_THAT(Run(CutRoad::Cut, {"ok  "_code, "bCut"_code, "bCut"_code}),
              ElementsAre("cut", "next", HasSubstr("may still cut")));
}

TEST_F(Launcher, WhoHasSeenTheCutterStopIsNotToldToWaitForThat) {
  std::vector<bool> waits;
  ZR_CutDialogs()[CutDialog::NextJob] = [&](CutSession& session) {
    waits.push_back(session.isFollowing);
    return Answer("next", session);
  };
  const std::deque<Code> way{"ok  "_code, "bCut"_code, "bStp"_code};
  Run(CutRoad::Cut, way);
  wire.medium = Medium::Serial;
  ClickOnceItIsOffered("bDon"_code);
  Run(CutRoad::Cut, way);
  EXPECT_THAT(waits, ElementsAre(false, true, false, false));
}

TEST_F(Launcher, WithoutADialogThePageIsCutAsItIs) {
  ZR_CutDialogs().clear();
  settings.portKind = PortKind::Serial;
  settings.ApplyConnection({PortKind::Serial, "/dev/ttyNone"});
  EXPECT_THAT(Run(CutRoad::Cut), ElementsAre(HasSubstr("looked for at /dev/ttyNone")));
  page.RemoveAllObjects();
  EXPECT_THAT(Run(CutRoad::Cut), ElementsAre("There is nothing to cut."));
  page.AddObject(std::make_unique<CZR_VyrnObjectImage>());
  EXPECT_THAT(Run(CutRoad::Cut), ElementsAre(HasSubstr("Trace Image")));
}

TEST_F(Launcher, TheSeamsOfTilesStayOnceOneWasCut) {
  ZR_UpdateTilingArea(page.tiling, page);
  page.tiling.columns.count = 2;
  ZR_RebuildTilingGrid(page.tiling);
  const long seam = page.tiling.tiles[0].area.right;
  {
    CutPlan plan;
    CutEdit edit(document, cutter, plan);
    plan.inTiles = true;
    edit.Commit(cutter.GetSettings());
  }
  Add({Square(3.1, 1, 1)});  // a correction before the next one
  ZR_UpdateTilingArea(page.tiling, page);
  EXPECT_THAT(page.tiling.tiles, ElementsAre(Field(&CZR_VyrnTilingData_Tile::area, Field(&CZR_Rect::right, seam)),
                                             Field(&CZR_VyrnTilingData_Tile::area, Field(&CZR_Rect::left, seam))));

  std::vector<CZR_VyrnObject*> all;
  for (const ObjectPtr& each : page.GetRoot().GetChildren()) all.push_back(each.get());
  page.DeleteObjects(all);
  Add({Square(double(seam) / kUnitsPerInch - 0.5, 1, 1)});  // another design, where the seam was
  ZR_UpdateTilingArea(page.tiling, page);
  ZR_RebuildTilingGrid(page.tiling);
  EXPECT_EQ(page.tiling.tiles.size(), 1u);
}

TEST_F(Launcher, TicksOfTilesHoldForOneJobAndTheirOrderOnceItWasSent) {
  const CZR_VyrnTilingData_Tile left{.area = {0, 0, 96, 96}}, right{.area = {96, 0, 192, 96}};
  for (const bool isSent : {false, true}) {
    page.tiling.tiles = {left, right};
    CutPlan plan;
    {
      CutEdit edit(document, cutter, plan);
      page.tiling.tiles = {right, left};
      page.tiling.tiles[0].active = false;
      if (isSent) edit.Commit(cutter.GetSettings());
    }
    EXPECT_THAT(page.tiling.tiles, isSent ? ElementsAre(right, left) : ElementsAre(left, right));
  }
}
