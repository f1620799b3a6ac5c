// Pens, their sets, and the cutting values of objects, in the running program.
#include <gmock/gmock.h>

#include "app/VyrnWorkspaceDialog.h"
#include "cutting/jobs/VyrnCutJobList.h"
#include "cutting/models/VyrnCutterList.h"
#include "cutting/models/VyrnPenManager.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "tests/every/Program.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

class Pens : public testing::Test {
 protected:
  Pens() {
    program.Run("command new");
    manager.folder.SetInTemporaryFolder("pens");
  }
  ~Pens() override {
    while (manager.GetSets().size() > setCount) manager.DeleteSet(manager.GetSets().back().GetId());
    std::exchange(manager.folder, folder).DeleteFile();
    ZR_UserCutters().Clear();
  }

  std::string Do(const std::string& script) {
    const std::string said = program.Run(script);
    EXPECT_THAT(said, Not(testing::ContainsRegex("failed|fault:")));
    return said;
  }
  CZR_VyrnPage& Page() { return *program.GetWindow().GetCurrentPage(); }
  CZR_VyrnObject& DrawBox(int left) {
    Do(ZR_FormatText("tool 21\npress %d 1\ndrag %d 2\nrelease %d 2", left, left + 1, left + 1));
    return *Page().GetRoot().GetChildren().back();
  }
  // The steps choose the set; the answers are those of the menu and of what it opens. The dialog is then cancelled.
  std::string InMenu(const std::string& steps, const std::string& answers) {
    return Do(steps + "\nclick bSet\nanswer not!\n" + answers + "\ncommand mSpn");
  }
  static std::string Named(const std::string& name) { return "\nset eNam \"" + name + "\"\nanswer ok"; }
  // As the next start would find them.
  std::vector<std::string> Saved() {
    CZR_VyrnPenManager next;
    next.LoadFolder(manager.folder);
    std::vector<std::string> sets;
    for (const CZR_VyrnPenSet& set : next.GetSets()) {
      sets.push_back(set.GetPath().GetFilename() + "=" + set.name + ":");
      for (const PenPtr& each : set.GetPens()) sets.back() += each->name;
    }
    return sets;
  }

  Program& program = Program::Get();
  CZR_VyrnPenManager& manager = ZR_PenManager();
  const std::size_t setCount = manager.GetSets().size();
  const CZR_Path folder = manager.folder;
};

}  // namespace

TEST_F(Pens, OneIsAppliedInOneStep) {
  DrawBox(1).SetStrokeType(StrokeType::Pen);
  const std::string before = program.Report();
  Do("click uPtv\nanswer not!\ncommand mSpn");
  EXPECT_EQ(program.Report(), before);
  Do("click uPtv\nanswer ok\ncommand mSpn");
  const PenPtr chosen = Page().GetSelection().GetCommonStrokePen().value;
  ASSERT_TRUE(chosen);
  EXPECT_NE(chosen->name, "Black");
  EXPECT_EQ(Page().GetSelection().GetCommonStrokeColor().value, chosen->color);
  Do("answer ok\ncommand mSpn");  // it opens on that pen: no step
  Do("command undV");
  EXPECT_EQ(program.Report(), before);
}

TEST_F(Pens, OneOfAnOwnSetIsStillThatPenAfterReopening) {
  InMenu("", "answer cPsN" + Named("Mine"));
  const PenPtr ink = manager.GetSets().back().AddPen({CZR_Color(0.12345, 0.5, 0.0), "Ink"});
  CZR_VyrnObject& box = DrawBox(1);
  box.SetStrokeType(StrokeType::Pen);
  box.SetStrokePen(ink);
  Do("save ~/ink.vyrp5\ncommand clos\nopen ~/ink.vyrp5");
  EXPECT_EQ(Page().GetRoot().GetChildren().back()->GetStrokePen().value, ink);
}

TEST_F(Pens, SetsKeepToFilesOfTheirOwn) {
  InMenu("", "answer cPsN" + Named("../Gel"));
  InMenu("set mShw ../Gel", "answer cPnN\nanswer ok" + Named("Ink"));
  EXPECT_THAT(InMenu("set mShw ../Gel", "answer cPnN\nanswer ok" + Named("INK") + "\nanswer ok"),
              HasSubstr("already has a pen"));
  InMenu("set mShw ../Gel", "answer cPsR" + Named("Felt"));
  InMenu("", "answer cPsN" + Named("../Gel"));
  EXPECT_THAT(Saved(), ElementsAre(".._Gel 2.pens=../Gel:", ".._Gel.pens=Felt:Ink"));

  for (int i = 0; i < 9; ++i) manager.GetSets().back().AddPen({{}, std::to_string(i)});  // the click is in the middle
  InMenu("set mShw ../Gel\nclick uPtv", "answer cPnR" + Named("x"));
  EXPECT_THAT(Saved()[0], HasSubstr("x"));
  InMenu("set mShw ../Gel\nclick uPtv", "answer cPnD\nanswer ok");
  EXPECT_THAT(Saved()[0], Not(HasSubstr("x")));
  InMenu("set mShw Felt", "answer cPsD\nanswer No!!");
  InMenu("set mShw ../Gel", "answer cPsD\nanswer ok");
  EXPECT_THAT(Saved(), ElementsAre(".._Gel.pens=Felt:Ink"));

  manager.folder.DeleteFile();
  EXPECT_THAT(InMenu("set mShw Felt", "answer cPsR" + Named("Wax")),
              AllOf(HasSubstr("cannot be saved"), HasSubstr("Its folder is not there")));
}

TEST_F(Pens, ObjectsAreCutWithTheValuesThatTheyWereGiven) {
  Do("cutter \"Silhouette CAMEO 3\" \"CAMEO 3\"");
  const CZR_VyrnCutter& cutter = *ZR_UserCutters().GetCurrent();
  const std::int64_t usual = cutter.GetSettings().GetTool(0).pressure;
  const auto forces = [&] {
    CZR_VyrnCutJobList list;
    list.PrepareFromDocument(Page());
    list.BuildJobs({.byMaterial = true}, cutter);
    std::vector<std::int64_t> all;
    for (const CZR_VyrnCutJob& job : list.GetJobs()) all.push_back(job.tools[0].pressure);
    return all;
  };
  DrawBox(1);
  Do("answer ok\ncommand bPrs");
  EXPECT_FALSE(Page().GetSelection().GetCommonCutPreset().value->HasOwnValues()) << "it still follows the tool";
  DrawBox(3);
  Do("set slPr 21\nanswer ok\ncommand bPrs");
  DrawBox(5);
  Do("set slPr 22\nanswer ok\ncommand bPrs\nset slPr 23\nanswer ok\ncommand bPrs\nanswer ok\ncommand bPrs");
  EXPECT_THAT(forces(), ElementsAre(usual, 21, 23));
  Do("command undV\nset slPr 9\nanswer not!\ncommand bPrs");
  EXPECT_THAT(forces(), ElementsAre(usual, 21, 22));
}
