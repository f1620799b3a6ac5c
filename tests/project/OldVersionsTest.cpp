// Files of all versions, written by hand, and what they mean.
#include <gmock/gmock.h>

#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectCanvas.h"
#include "document/style/VyrnPen.h"
#include "document/style/VyrnStrokePattern.h"
#include "project/ProjectFile.h"
#include "tests/project/Samples.h"

namespace {

using testing::ElementsAre;

class OldVersions : public testing::Test {
 protected:
  const CZR_VyrnPage& Open(std::string_view name, ReadFlags flags = ReadFlags::None) {
    const CZR_Path path(std::string(ZR_FIXTURES) + "/old/" + std::string(name));
    EXPECT_TRUE(m_reader.Read(path, m_document, flags));
    return *m_document.GetPage(0);
  }
  static std::vector<std::string> NamesIn(const CZR_VyrnObject& parent) {
    std::vector<std::string> names;
    for (const ObjectPtr& child : parent.GetChildren()) names.push_back(child->GetOwn(Attributes::Name));
    return names;
  }
  static std::vector<Point> NodesOf(const CZR_VyrnObject& object, std::size_t path = 0) {
    std::vector<Point> nodes;
    for (const CZR_VyrnPathPoint* node : object.GetPathList().GetPath(path)->GetPoints())
      nodes.push_back(node->original);
    return nodes;
  }

  CZR_VyrnDocument m_document;
  CZR_VyrnVyrpReader m_reader;
};

TEST_F(OldVersions, LayersBecomeWhatTheyHold) {
  const CZR_VyrnPage& page = Open("sizes.vyrp2");
  EXPECT_EQ(m_document.projectHelp.title, "Old card");
  EXPECT_EQ(m_document.GetMat().GetMatSizeUnits(), (MatSize{24000, 12000}));
  EXPECT_EQ(m_document.GetMat().GetOrientation(), DocumentMat::Horizontal);
  EXPECT_EQ(m_document.displayUnit, 2);
  EXPECT_EQ(m_document.toolData.tool, 5);
  EXPECT_EQ(page.GetNumber(), 4);
  EXPECT_EQ(page.GetColor(), CZR_Color(255u));
  ASSERT_THAT(NamesIn(page.GetRoot()), ElementsAre("Red one", "Red one"));

  const CZR_VyrnObject &shape = *page.GetRoot().GetChild(0), &score = *page.GetRoot().GetChild(1);
  EXPECT_FALSE(shape.IsVisible());
  EXPECT_TRUE(shape.IsLocked());
  EXPECT_FALSE(shape.IsSelected());
  EXPECT_EQ(shape.GetOwn(Attributes::LayerColor), CZR_Color(255u));
  EXPECT_DOUBLE_EQ(shape.GetOwn(Attributes::ShadowSize), 0.1);
  EXPECT_EQ(shape.GetTransform(), CZR_Matrix::Translation(10, 20));
  EXPECT_TRUE(shape.GetPathList().GetPath(0)->IsClosed());
  EXPECT_EQ(shape.GetPathList().GetPath(0)->GetPointCount(), 5u);
  EXPECT_THAT(NodesOf(shape, 1), ElementsAre(Point{10, 10}, Point{30, 30}));  // half a curve is none
  EXPECT_EQ(score.GetOwn(Attributes::CutDrawType), CutDrawType::Cut);
  EXPECT_FALSE(score.GetOwn(Attributes::DashPattern)->IsSolid());
}

TEST_F(OldVersions, GroupsFindTheirMembers) {
  const CZR_VyrnObject& root = Open("members.vyrp2").GetRoot();
  ASSERT_EQ(root.GetChildren().size(), 2u);
  const CZR_VyrnObject& folder = *root.GetChild(0);
  EXPECT_EQ(folder.GetKind(), ObjectKind::Folder);
  EXPECT_EQ(folder.GetOwn(Attributes::Name), "Pair");
  EXPECT_TRUE(folder.GetOwn(Attributes::Expanded));
  ASSERT_EQ(folder.GetChildren().size(), 2u);
  EXPECT_THAT(NamesIn(*folder.GetChild(0)), ElementsAre("one", "two"));
  EXPECT_EQ(folder.GetChild(0)->GetTransform(), CZR_Matrix::Scaling(2, 2));
  EXPECT_EQ(folder.GetChild(1)->GetOwn(Attributes::Name), "other");
  EXPECT_EQ(root.GetChild(1)->GetId(), 30);
  EXPECT_THAT(NamesIn(*root.GetChild(1)), ElementsAre("loose"));

  Open("members.vyrp2", ReadFlags::IntoOpenDocument);  // all its ids are taken
  const CZR_VyrnObject& again = m_document.GetPage(1)->GetRoot();
  ASSERT_EQ(again.GetChildren().size(), 2u);
  EXPECT_THAT(NamesIn(*again.GetChild(0)->GetChild(0)), ElementsAre("one", "two"));
  EXPECT_THAT(NamesIn(*again.GetChild(1)), ElementsAre("loose"));
}

TEST_F(OldVersions, AFolderOfLayersIsTheGroupInIt) {
  const CZR_VyrnObject& root = Open("members.vyrp3").GetRoot();
  ASSERT_THAT(NamesIn(root), ElementsAre("Pair", "loose"));
  EXPECT_EQ(root.GetChild(0)->GetKind(), ObjectKind::Group);
  EXPECT_THAT(NamesIn(*root.GetChild(0)), ElementsAre("one", "two", "other"));
  EXPECT_EQ(root.GetChild(0)->GetBounds().right, 18);
}

TEST_F(OldVersions, Version3) {
  const CZR_VyrnPage& page = Open("plain.vyrp3");
  EXPECT_EQ(m_document.GetMat().GetMaterialSizeUnits(), (MatSize{24000, 12000}));
  EXPECT_EQ(m_document.GetMat().GetOrientation(), DocumentMat::Vertical);
  EXPECT_EQ(m_document.projectHelp.helpText, "Fold & cut");
  EXPECT_EQ(m_document.projectHelp.cutKind, CZR_VyrnProjectHelp::Draw);
  ASSERT_EQ(m_document.GetPageCount(), 2u);
  EXPECT_EQ(m_document.GetCurrentPage(), m_document.GetPage(1));
  EXPECT_NE(m_document.GetPage(1)->GetNumber(), 2);  // the first one's
  EXPECT_THAT(page.GetSelection().GetSerials(), ElementsAre(9));

  const CZR_VyrnObject& shape = *page.GetRoot().GetChild(0);
  EXPECT_TRUE(shape.IsVisible());
  EXPECT_FALSE(shape.IsLocked());
  EXPECT_THAT(shape.GetDataIds(DataIds::First), ElementsAre(70u, 71u));
  EXPECT_THAT(shape.GetOwn(Attributes::DashPattern)->GetLengths(), ElementsAre(2, 2));
  ASSERT_EQ(shape.GetPathList().GetPaths().size(), 1u);
  EXPECT_THAT(NodesOf(shape), ElementsAre(Point{8, 8}, Point{99, 9}, Point{50, 60}, Point{8, 8}));
  EXPECT_EQ(shape.GetPathList().GetPath(0)->GetPoints()[1]->GetNodeType(), NodeType::Corner);
}

TEST_F(OldVersions, Version4) {
  const CZR_VyrnPage& page = Open("marks.vyrp4");
  EXPECT_EQ(m_document.GetMat().GetMaterialSizeUnits(), (MatSize{20000, 10000}));
  EXPECT_EQ(m_document.toolData.tool, 30);
  EXPECT_EQ(page.GetRegMarks().GetCornerBounds(), (CZR_DoubleRect{0.5, 1, 9.5, 8.5}));
  EXPECT_EQ(page.tiling.columns.count, 16);
  EXPECT_EQ(page.tiling.rows.count, 8);
  EXPECT_EQ(page.tiling.rows.split, CZR_VyrnTilingData::Even);
  EXPECT_THAT(page.tiling.tiles, ElementsAre(CZR_VyrnTilingData_Tile{}, CZR_VyrnTilingData_Tile{{1, 2, 3, 4}, false}));

  EXPECT_EQ(m_reader.GetLeftOut(), 3);  // two of unknown kinds, and a damaged path
  ASSERT_THAT(NamesIn(page.GetRoot()), ElementsAre("g", "canvas", "f"));
  const CZR_VyrnObject &group = *page.GetRoot().GetChild(0), &canvas = *page.GetRoot().GetChild(1);
  EXPECT_TRUE(group.GetTransform().IsIdentity());
  ASSERT_EQ(group.GetChildren().size(), 2u);  // an unknown element counts when it shows something
  EXPECT_EQ(group.GetChild(0)->GetOwn(Attributes::CutDrawType), CutDrawType::FlexCut);
  EXPECT_EQ(group.GetChild(0)->GetOwn(Attributes::FillColor), CZR_Color(255u));
  EXPECT_EQ(group.GetChild(0)->GetOwn(Attributes::LayerColor), CZR_Color(255u));
  EXPECT_EQ(canvas.GetChildren().size(), 1u);
  EXPECT_EQ(page.GetRoot().GetChild(2)->GetChildren().size(), 1u);
}

TEST_F(OldVersions, Version6) {
  const CZR_VyrnPage& page = Open("everything.vyrp6");
  EXPECT_EQ(m_document.projectHelp.id, 12);
  EXPECT_EQ(m_document.toolData.tool, 24);
  EXPECT_EQ(m_document.GetMat().materialOffset, (MatSize{500, 0}));
  EXPECT_EQ(m_document.GetCurrentPage()->GetName(), "Two");
  EXPECT_EQ(page.GetRegMarks().segmentX, 2.5);
  EXPECT_FALSE(page.showGuides);
  EXPECT_EQ(page.GetSnapGuides().GetGuides(CZR_VyrnGuideline::Horizontal).size(), 1u);
  EXPECT_EQ(page.GetSnapGuides().GetGuides(CZR_VyrnGuideline::Vertical).size(), 1u);

  const auto& canvas = static_cast<const CZR_VyrnObjectCanvas&>(*page.GetCanvasBackground());
  EXPECT_EQ(canvas.GetCanvasPath(), CZR_Path("/a/b.vyrp5"));
  EXPECT_EQ(canvas.GetCanvasSource().width, 1);
  EXPECT_EQ(canvas.GetCanvasSource().height, 2);
  EXPECT_EQ(canvas.GetCanvasSource().angle, 270);
  EXPECT_EQ(canvas.GetCanvasSource().fillColor, CZR_Color(0u));

  EXPECT_EQ(m_reader.GetLeftOut(), 0);  // hints and other lists hold nothing of the document
  ASSERT_THAT(NamesIn(page.GetRoot()), ElementsAre("", "same id"));
  const CZR_VyrnObject& shape = *page.GetRoot().GetChild(0);
  EXPECT_NE(page.GetRoot().GetChild(1)->GetId(), 42);
  EXPECT_THAT(page.GetSelection().GetSerials(), ElementsAre(42));
  EXPECT_EQ(shape.GetOwn(Attributes::CutDrawType), CutDrawType::None);
  EXPECT_EQ(shape.GetOwn(Attributes::FillColor), CZR_Color(255u));
  EXPECT_EQ(shape.GetOwn(Attributes::StrokeColor), CZR_Color(65280u));  // not the pen's
  EXPECT_EQ(shape.GetOwn(Attributes::StrokePen)->name, "Red");
  EXPECT_EQ(shape.GetOwn(Attributes::Tool), -3);
  EXPECT_EQ(shape.GetOwn(Attributes::ClipMode), ClipMode::Mask);
  EXPECT_FALSE(shape.GetOwn(Attributes::PrintCutGroup));
  EXPECT_EQ(shape.GetPathList().GetPaths().size(), 1u);
  EXPECT_EQ(NodesOf(shape)[1], (Point{100, 8.5}));
}

TEST_F(OldVersions, ScoresOfTheNewestStayAndOthersAreDashes) {
  CZR_VyrnPage& page = m_document.AddPage(std::make_unique<CZR_VyrnPage>(m_document));
  page.AddObject(MakeShape(0, 0))->SetCutDrawType(CutDrawType::Score);
  for (const bool isNewest : {true, false}) {
    const CZR_Path path = CZR_Path().SetInTemporaryFolder(isNewest ? "score.vyrp5" : "score.vyrp4");
    ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(path, m_document));
    CZR_VyrnDocument document;
    ASSERT_TRUE(CZR_VyrnVyrpReader().Read(path, document));
    const CZR_VyrnObject& shape = *document.GetPage(0)->GetRoot().GetChild(0);
    EXPECT_EQ(shape.GetOwn(Attributes::CutDrawType), isNewest ? CutDrawType::Score : CutDrawType::Cut);
    EXPECT_EQ(shape.GetOwn(Attributes::DashPattern) == nullptr, isNewest);
  }
}

}  // namespace
