// How a project is cut, on its way through files, recovery, and the hands of strangers.
#include <gtest/gtest.h>

#include "document/Neighbours.h"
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

// Nothing of it is as in a new one.
CutPlan MakeFullPlan() {
  const Preset own{.name = "Own \"<&>\"", .type = Preset::Draw, .pressure = 7, .locked = false, .custom = true};
  return {.mirror = {true, true},
          .inTiles = true,
          .byStroke = true,
          .asSeen = false,
          .jobs = {true, true, false, false},
          .order = {CZR_VyrnCutOrderOptions::FrontToBack, 2.5, true, false, false, true, true},
          .colors = {{"#FF0000", false, true, {{"knk/Force/0/Cut", "<tool prs=\"9\"/>"}}}, {"#00FF00", false}},
          .layers = {{own, 1, false, true, Preset{.name = "Candle Wax"}}, {{.name = "Fabric"}, 0, true, false, own}},
          .laser = {.position = 3, .smartCenter = true, .start = Point{1.5, 2}, .rotary = RotaryPiece{3, 0.5}},
          .paper = PrintPaper{"iso_a4", {11.5, 8.25}, {0.25, 0.5, 11.25, 8}, true},
          .showsMarks = true,
          .showsPrintMargins = true,
          .places = {{3, "knk/Force", {true, false}, {-12.5, 3}, true}, {1, "kov/Laser", {}, {}, false, true}},
          .materials = {{"knk/Force", "<material tool=\"1\">\n</material>"}, {"kov/Laser", "[PEN]\nPEN1POWER=12\n"}},
          .answers = {{"beyond", "77"}}};
}

class CutPlanFiles : public testing::Test {
 protected:
  CutPlanFiles() {
    ZR_InitTemporaryFolder();
    ZR_Neighbours().codec = ZR_MakePageCodec;
    document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  }
  ~CutPlanFiles() override { ZR_Neighbours() = {}; }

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
  const std::string project = Save();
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

// A file rounds their places.
TEST_F(CutPlanFiles, AnswersHoldForTheSameObjects) {
  const auto name = [](const CZR_VyrnDocument& its) {
    std::vector<const CZR_VyrnObject*> objects;
    for (const ObjectPtr& child : its.GetCurrentPage()->GetRoot().GetChildren()) objects.push_back(child.get());
    return Doubt{.name = "overlaps", .about = ZR_NameObjects(objects)};
  };
  for (int i = 0; i < 200; ++i) {
    CZR_VyrnObject& shape = *document.GetCurrentPage()->AddObject(MakeShape(10 + i / 7.0, 10 + i / 3.0));
    shape.Transform(CZR_Matrix::Affine(5.63337, 0, 0, 5.63337, i / 9.0, 0), TransformFlags::Store);
  }
  ZR_Answer(document.GetCutPlan().answers, name(document), true);
  Save();
  CZR_VyrnDocument opened;
  ASSERT_TRUE(CZR_VyrnVyrpReader().Read(TestFile("plan.vyrp5"), opened));
  const DoubtAnswers& answers = opened.GetCutPlan().answers;
  EXPECT_TRUE(ZR_IsAnswered(answers, name(opened)));
  CZR_VyrnObject& one = *opened.GetCurrentPage()->GetRoot().GetChild(70);
  one.SetTool(1);
  EXPECT_FALSE(ZR_IsAnswered(answers, name(opened)));
  one.SetTool(0);
  one.Transform(CZR_Matrix::Affine(1, 0, 0, 1, 20, 0), TransformFlags::Store);
  EXPECT_FALSE(ZR_IsAnswered(answers, name(opened)));
}

TEST(Answers, HoldForEachPageThatIsCutInTurn) {
  const Doubt front{.name = "letters", .about = "2 ~10.500"}, back{.name = "letters", .about = "3 ~20.250"};
  DoubtAnswers answers;
  ZR_Answer(answers, front, true);
  ZR_Answer(answers, back, false);
  const DoubtAnswers before = answers;
  for (int again = 0; again < 2; ++again) {
    EXPECT_TRUE(ZR_IsAnswered(answers, front) && ZR_TakesRemedy(answers, front));
    EXPECT_TRUE(ZR_IsAnswered(answers, back) && !ZR_TakesRemedy(answers, back));
    ZR_Answer(answers, front, true);
    EXPECT_EQ(answers, before);
  }
  ZR_Answer(answers, back, true);
  EXPECT_TRUE(ZR_TakesRemedy(answers, back)) << "the user has changed his mind";
  for (int i = 0; i < 100; ++i) ZR_Answer(answers, {.name = "letters", .about = std::to_string(i)}, true);
  EXPECT_LT(answers.size(), 20u);
}

// It would be mirrored like that one without a word.
TEST_F(CutPlanFiles, OfADeletedPageAreNotThoseOfANewOne) {
  const std::int64_t deleted = document.NextPageNumber(true);
  document.GetCutPlan().KeepPlace({.page = deleted, .cutter = "knk/Force", .mirror = {.x = true}});
  Save();
  CZR_VyrnDocument opened;
  ASSERT_TRUE(CZR_VyrnVyrpReader().Read(TestFile("plan.vyrp5"), opened));
  EXPECT_EQ(opened.GetCutPlan().places.size(), 1u);
  EXPECT_FALSE(opened.GetCutPlan().FindPlace(CZR_VyrnPage(opened).GetNumber(), "knk/Force"));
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
