// How a project is cut, on its way through files, recovery, and the hands of strangers.
#include <gmock/gmock.h>

#include "document/DocumentHooks.h"
#include "document/cut/CutPlan.h"
#include "document/cut/Doubts.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/EditScope.h"
#include "document/undo/UndoManager.h"
#include "project/ProjectFile.h"
#include "project/ProjectPageCodec.h"
#include "tests/project/Samples.h"
#include "tests/raster/Pictures.h"

namespace {

using Preset = CZR_VyrnCutMaterialPreset;

// Nothing of it is as in a new one, or KeepAllOfIt fails.
CutPlan MakeFullPlan() {
  const Preset own{.name = "Own \"<&>\"", .type = Preset::Draw, .pressure = 7, .locked = false, .custom = true};
  return {
      .mirror = {true, true},
      .inTiles = true,
      .byStroke = true,
      .asSeen = false,
      .isPrinted = true,
      .outerIsSheet = true,
      .jobs = {true, true, false, false},
      .order = {CZR_VyrnCutOrderOptions::FrontToBack, 2.5, true, false, false, true, true},
      .colors = {{"#FF0000", false, true, {{{"knk/Force", 0, "Cut"}, "<tool prs=\"9\"/>"}}}, {"#00FF00", false}},
      .layers = {{own, 1, false, true, Preset{.name = "Candle Wax"}}, {{.name = "Fabric"}, 0, true, false, own}},
      .copies = PlannedCopies{true, true, true, 3, 2, {0.25, 0.5}, {11, 8}},
      .laser = {.position = 3, .smartCenter = true, .start = Point{1.5, 2}, .rotary = RotaryPiece{3, 0.5}},
      .paper = PrintPaper{"iso_a4", {11.5, 8.25}, {0.25, 0.5, 11.25, 8}, true},
      .showsMarks = true,
      .showsPrintMargins = true,
      .mirrors = {{{"knk/Force", 3}, {true, false}}, {{"kov/Laser", 1}, {}}},
      .materials = {{{"knk/Force"}, "<material tool=\"1\">\n</material>"}, {{"kov/Laser", 2}, "[PEN]\nPEN1POWER=12\n"}},
      .answers = {{"beyond", "77"}}};
}

// All that files keep. A new field has to be named here, or this does not compile, and then has to be in MakeFullPlan.
auto FieldsOf(const CutPlan& plan) {
  const auto& [mirror, inTiles, byStroke, asSeen, isPrinted, outerIsSheet, jobs, order, colors, layers, copies, laser,
               paper, showsMarks, showsPrintMargins, mirrors, materials, answers, heldBack, isNoted] = plan;
  return std::tie(mirror, inTiles, byStroke, asSeen, isPrinted, outerIsSheet, jobs, order, colors, layers, copies,
                  laser, paper, showsMarks, showsPrintMargins, mirrors, materials, answers);
}

// By their places in FieldsOf.
template <std::size_t... I>
std::vector<std::size_t> FindUnchanged(const CutPlan& plan, std::index_sequence<I...>) {
  const CutPlan fresh;
  std::vector<std::size_t> unchanged;
  ((std::get<I>(FieldsOf(plan)) == std::get<I>(FieldsOf(fresh)) ? unchanged.push_back(I) : void()), ...);
  return unchanged;
}

class CutPlanFiles : public testing::Test {
 protected:
  CutPlanFiles() {
    ZR_InitTemporaryFolder();
    ZR_DocumentHooks().codec = ZR_MakePageCodec;
    document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  }
  ~CutPlanFiles() override { ZR_DocumentHooks() = {}; }

  std::string Save() {
    const CZR_Path path = TestFile("plan.vyrp5");
    EXPECT_TRUE(CZR_VyrnVyrpWriter().Write(path, document, WriteFlags::NoPreview));
    return std::string(ZR_AsText(*path.ReadWholeFile()));
  }

  CZR_VyrnDocument document;
};

}  // namespace

TEST_F(CutPlanFiles, KeepAllOfIt) {
  const CutPlan plan = document.GetCutPlan() = MakeFullPlan();
  constexpr std::size_t kFields = std::tuple_size_v<decltype(FieldsOf(plan))>;
  EXPECT_THAT(FindUnchanged(plan, std::make_index_sequence<kFields>()), testing::IsEmpty());
  Save();
  CZR_VyrnDocument opened, recovered;
  CZR_VyrnVyrpReader reader;
  ASSERT_TRUE(reader.Read(TestFile("plan.vyrp5"), opened));
  EXPECT_EQ(reader.GetLeftOut(), 0);
  EXPECT_TRUE(opened.GetCutPlan() == plan);

  EditScope edit(document, "Draw");  // from here on there is something to recover
  document.GetCurrentPage()->AddObject(MakeShape(10, 10));
  edit.Commit();
  document.GetCutPlan().mirror.x = false;
  ZR_MarkChanged(document);
  ASSERT_TRUE(CZR_VyrnAutosave::RebuildDocument(recovered, document.GetUndoManager().GetFolder()));
  EXPECT_TRUE(recovered.GetCutPlan() == document.GetCutPlan());
  document.GetUndoManager().Undo();
  EXPECT_FALSE(document.GetCutPlan().mirror.x) << "it is no step of undo";
}

TEST(Answers, TheLastOneToEachQuestionHolds) {
  const Doubt two{.name = "weeding", .about = "2"}, three{.name = "weeding", .about = "3"};
  CutPlan plan;
  ZR_Answer(plan.answers, two);
  EXPECT_TRUE(ZR_IsAnswered(plan.answers, two) && !ZR_IsAnswered(plan.answers, three));
  ZR_TakeAsFinished(plan);
  EXPECT_TRUE(ZR_IsAnswered(plan.answers, three) && ZR_PerforatesFolds(plan) == false);
}

// Older projects have the answer to a question.
TEST(Answers, FoldsArePerforatedUnlessTheUserHasSaidNo) {
  CutPlan plan;
  for (const auto& [saved, perforates] : {std::pair("3", true), {"3 as it is", false}}) {
    plan.answers["folds"] = saved;
    EXPECT_EQ(ZR_PerforatesFolds(plan), perforates);
    ZR_SetPerforatesFolds(plan, !perforates);
    EXPECT_EQ(ZR_PerforatesFolds(plan), !perforates);
  }
}

// It would be mirrored like that one without a word.
TEST_F(CutPlanFiles, OfADeletedPageAreNotThoseOfANewOne) {
  const std::int64_t deleted = document.NextPageNumber(true);
  document.GetCutPlan().mirrors[{"knk/Force", deleted}] = {.x = true};
  Save();
  CZR_VyrnDocument opened;
  ASSERT_TRUE(CZR_VyrnVyrpReader().Read(TestFile("plan.vyrp5"), opened));
  EXPECT_EQ(opened.GetCutPlan().mirrors.size(), 1u);
  EXPECT_FALSE(opened.GetCutPlan().mirrors.contains({"knk/Force", CZR_VyrnPage(opened).GetNumber()}));
}

TEST_F(CutPlanFiles, AreAsBeforeWhereNothingWasChosen) {
  EXPECT_EQ(Save().find("cut_plan"), std::string::npos);
  document.GetCutPlan().laser.rotary = RotaryPiece{3, 0.5};
  const std::string round = Save();
  EXPECT_EQ(round.find("cut_plan"), std::string::npos);
  EXPECT_NE(round.find("rotary_d=\"3\""), std::string::npos);
}

TEST_F(CutPlanFiles, OfAProjectThatIsAddedToAnotherGiveWay) {
  document.GetCutPlan().mirror.x = true;
  Save();
  CZR_VyrnDocument open;
  open.AddPage(std::make_unique<CZR_VyrnPage>(open));
  CZR_VyrnVyrpReader reader;
  ASSERT_TRUE(reader.Read(TestFile("plan.vyrp5"), open, ReadFlags::IntoOpenDocument));
  EXPECT_TRUE(reader.WasMirrored());
  EXPECT_TRUE(open.GetCutPlan() == CutPlan());
}

TEST_F(CutPlanFiles, PassOverWhatIsDamaged) {
  document.GetCutPlan() = MakeFullPlan();
  std::string project = Save();
  const std::size_t from = project.find("cut_plan=\"") + 10, to = project.find('"', from);
  const CZR_Path path = TestFile("damaged.vyrp5");
  for (const std::string_view text :
       {"", "x", "&lt;plan", "&lt;other/&gt;", "&lt;plan sort=&quot;9&quot; band=&quot;nan&quot;/&gt;"}) {
    path.WriteWholeFile(std::string(project).replace(from, to - from, text));
    CZR_VyrnDocument opened;
    ASSERT_TRUE(CZR_VyrnVyrpReader().Read(path, opened)) << text;
    EXPECT_EQ(opened.GetCutPlan().order.sort, CZR_VyrnCutOrderOptions::ClosestToOrigin) << text;
    EXPECT_GT(opened.GetCutPlan().order.bandHeight, 0) << text;
  }
}
