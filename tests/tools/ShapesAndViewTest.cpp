// Shapes that are dragged out, looks that are picked up, and the view.
#include <gmock/gmock.h>

#include "core/settings/groups/ToolSettings.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/selection/SelectByLook.h"
#include "draw/VyrnGradient.h"
#include "geometry/Lines.h"
#include "tests/document/objects/Objects.h"
#include "tests/tools/ToolWindow.h"
#include "tools/LineTool.h"

namespace {

constexpr int kZoom = 6, kZoomOut = 7, kHand = 8, kDropper = 13, kGradient = 18;
constexpr int kStar = 23, kArrow = 24, kTriangle = 25, kPolygon = 27, kSpiral = 30;
const CZR_Color kRed(0x0000FFu), kBlue(0xFF0000u);

class Mat : public testing::Test, public ToolWindow {};

TEST_F(Mat, ShapesTakeTheirPlaces) {
  const struct {
    int tool;
    Point to;
    CZR_DoubleRect box;
    std::size_t nodes;
  } cases[] = {
      {kTriangle, {2, 2}, {2, 2, 4, 3}, 3},      {kTriangle, {4, 3}, {}, 0},
      {kStar, {5, 3}, {3, 2, 4.809, 3.902}, 10}, {kStar, {4, 4}, {3, 2, 4.902, 3.809}, 10},
      {kPolygon, {5, 3}, {3, 2, 4.5, 3.732}, 3}, {kSpiral, {4, 3}, {}, 0},
      {kArrow, {6, 6}, {3, 3, 5, 6}, 7},         {kArrow, {4, 3}, {3.5, 3, 4.5, 4}, 7},
  };
  ZR_Settings<ToolSettings>().shape_poly_corners = 3;
  ZR_Settings<ToolSettings>().draw_shape_constain = true;  // not for these
  for (const auto& each : cases) {
    SCOPED_TRACE(each.tool);
    SelectTool(each.tool);
    Drag({4, 3}, each.to);
    ASSERT_EQ(CountObjects(), each.nodes > 0);
    if (each.nodes == 0) continue;
    const auto [left, top, right, bottom] = GetSelection().GetBoundsInches();
    EXPECT_THAT(
        (std::array{left, top, right, bottom}),
        testing::Pointwise(testing::DoubleNear(0.001), {each.box.left, each.box.top, each.box.right, each.box.bottom}));
    EXPECT_EQ(GetObject(0).GetPathList().GetNodeCount(), each.nodes);
    document.GetUndoManager().Undo();
  }
}

TEST_F(Mat, TheSpiralEndsAtThePointerAndFollowsItsOptionsInSteps) {
  SelectTool(kSpiral);
  Drag({3, 3}, {4, 3});
  const auto path = [&]() -> const CZR_VyrnPath& { return *GetObject(0).GetPathList().GetPath(0); };
  const auto radiusOf = [](const CZR_VyrnPathPoint* node) { return ZR_Distance(node->position, {288, 288}) / 96; };
  EXPECT_NEAR(radiusOf(path().GetLastPoint()), 1079. / 1080, 1e-9);
  EXPECT_NEAR(path().GetLastPoint()->position.y, 288, 2);
  EXPECT_LT(path().GetNodeCount(), 30u);

  for (const double inner : {0.5, 7.}) {  // the second would leave nothing
    ZR_Settings<ToolSettings>().spiral_inner_radius = inner;
    mat.GetCurrentTool()->ApplyOptions();
    EXPECT_NEAR(radiusOf(path().GetFirstPoint()), 0.5, 0.002);
  }
  document.GetUndoManager().Undo();
  EXPECT_NEAR(radiusOf(path().GetFirstPoint()), 0, 1e-9);

  ZR_Settings<ToolSettings>().spiral_inner_radius = 0;
  ZR_Settings<ToolSettings>().spiral_divergence = 3;
  mat.GetCurrentTool()->ApplyOptions();
  EXPECT_NEAR(radiusOf(path().GetLastPoint()), 1, 0.01);
}

TEST_F(Mat, TheDropperGivesPaintsAndTheGradientToolTheirLine) {
  CZR_VyrnObject& target = AddRectangle({1, 1, 5, 5}, 0xFF0000);
  CZR_VyrnObject& source = AddRectangle({2, 2, 3, 3}, 0x0000FF);
  source.SetStrokeColor(kRed);
  source.SetFillAlpha(0.5);
  GetSelection().Add(target);
  ZR_Settings<ToolSettings>().dropper_sample = DropperSample::Fill;
  SelectTool(kDropper);
  Drag({2.5, 2.5}, {6, 6});
  EXPECT_EQ(target.GetFillColor().value, kBlue);
  Drag({6, 6}, {2.5, 2.5});
  EXPECT_EQ(target.GetFillColor().value, kRed);
  EXPECT_EQ(document.newLooks.shapes.Get().GetFillColor().value, kRed);
  EXPECT_EQ(target.GetFillAlpha().value, 1);
  EXPECT_NE(target.GetStrokeColor().value, kRed);
  Click({2.5, 2.5});
  document.GetUndoManager().Undo();
  EXPECT_EQ(target.GetFillColor().value, kBlue);

  source.SetFillType(FillType::Gradient);
  ZR_FitGradient(source, std::make_shared<CZR_VyrnGradient>(), nullptr);
  Click({2.5, 2.5});
  const auto getEnd = [&] { return target.GetGradient().value->m_displayed.end; };
  const Point fitted = getEnd();
  SelectTool(kGradient);
  Drag({1, 1}, {2, 4});
  EXPECT_LT(ZR_Distance(getEnd(), {192, 384}), 1e-6);
  document.GetUndoManager().Undo();
  EXPECT_EQ(getEnd(), fitted);
}

TEST_F(Mat, TheSameFillIsSelectedInWholeGroupsOrInsideThem) {
  const auto addGroup = [&](const CZR_Color& second) -> CZR_VyrnObject& {
    CZR_VyrnObject& group = *GetPage().AddObject(std::make_unique<CZR_VyrnObjectGroup>());
    for (const CZR_Color& color : {kRed, second}) group.AddChild(Box(1, 1, 2, 2))->SetFillColor(color);
    return group;
  };
  CZR_VyrnObject &red = addGroup(kRed), &mixed = addGroup(kBlue), &single = AddRectangle({1, 1, 2, 2});
  AddRectangle({1, 1, 2, 2}).SetLocked(true);
  GetSelection().Add(single);
  GetSelection().Add(*mixed.GetChild(1));
  ZR_SelectByLook(GetPage(), Look::Fill, nullptr, true);
  EXPECT_THAT(GetSelection().GetSerials(), testing::ElementsAre(single.GetId()));
  ZR_SelectByLook(GetPage(), Look::Fill);
  EXPECT_THAT(GetSelection().GetSerials(),
              testing::ElementsAre(red.GetId(), mixed.GetChild(0)->GetId(), single.GetId()));

  // Of a group of two colours the one is meant that was clicked.
  GetSelection().Clear();
  GetSelection().Add(mixed);
  ZR_SelectByLook(GetPage(), Look::Fill, &single);
  EXPECT_THAT(GetSelection().GetSerials(), testing::ElementsAre(mixed.GetId()));
  ZR_SelectByLook(GetPage(), Look::Fill, mixed.GetChild(1));
  EXPECT_THAT(GetSelection().GetSerials(), testing::ElementsAre(mixed.GetChild(1)->GetId()));
}

// As a PDF's page does with the lines of a pattern.
TEST_F(Mat, WhatClipsALineLendsItNoLook) {
  CZR_VyrnObject& group = *GetPage().AddObject(std::make_unique<CZR_VyrnObjectGroup>());
  group.AddChild(Box(1, 1, 4, 2));
  CZR_VyrnObject& window = *group.AddChild(Box(1, 1, 2, 2));
  CZR_VyrnObject &alike = AddRectangle({5, 1, 6, 2}), &dot = AddRectangle({7, 1, 8, 2});
  group.SetOwn(Attributes::ClipMode, ClipMode::Path);
  for (CZR_VyrnObject* bare : {&window, &dot}) bare->SetStrokeType(StrokeType::None);
  GetSelection().Add(group);
  ZR_SelectByLook(GetPage(), Look::Stroke, ZR_FindLookAt(GetPage(), {1.5, 1}, 1));
  EXPECT_THAT(GetSelection().GetSerials(), testing::ElementsAre(group.GetId(), alike.GetId()));
  GetSelection().Clear();
  GetSelection().Add(dot);
  ZR_SelectByLook(GetPage(), Look::Stroke);
  EXPECT_THAT(GetSelection().GetSerials(), testing::ElementsAre(dot.GetId()));
}

TEST_F(Mat, WhatIsDrawnAndMeasuredSnapsFromTenPointsAtAnyZoom) {
  constexpr int kPen = 9, kRuler = 19, kRectangle = 21;
  ZR_SnapSettings().grid = true;
  const auto draw = [this](int tool, Point from, Point to) -> CZR_DoubleRect {
    SelectTool(tool);
    tool == kPen ? (Click(from), Click(to)) : Drag(from, to);
    if (tool != kRuler) return GetObject(0).GetBounds();
    const auto line = *static_cast<const CZR_VyrnToolUI_Ruler*>(mat.GetCurrentTool())->GetMeasured();
    return {line.from.x * 96, line.from.y * 96, line.to.x * 96, line.to.y * 96};
  };
  for (const double zoom : {0.5, 1., 4.}) {
    document.SetZoom(zoom);
    mat.ZoomAtPoint(zoom, {2.5, 2.5});
    const double point = 1 / mat.GetGeometry().GetPointsPerInch();
    for (const int tool : {kPen, kRuler, kRectangle}) {
      SCOPED_TRACE(testing::Message() << tool << " at " << zoom);
      const auto [left, top, right, bottom] =
          draw(tool, {2 + 8 * point, 2 - 8 * point}, {3 - 12 * point, 3 + 8 * point});
      EXPECT_EQ(left, 192);
      EXPECT_EQ(top, 192);
      EXPECT_NEAR(right, 288 - 12 * point * 96, 0.51 * point * 96);
      EXPECT_EQ(bottom, 288);
      SelectTool(0);
      if (tool != kRuler) document.GetUndoManager().Undo();
    }
  }
}

TEST_F(Mat, IsZoomedAboutThePointerAndScrolledByHand) {
  const MatGeometry& geometry = mat.GetGeometry();
  SelectTool(kZoom);
  const Point clicked = geometry.DocToView({5, 4});
  Drag({5, 4}, {5.1, 4.1});  // too little for a frame
  EXPECT_DOUBLE_EQ(document.GetZoom(), 1.2);
  EXPECT_LT(ZR_Distance(mat.GetGeometry().DocToView({5, 4}), clicked), 2);
  Drag({4, 3}, {6, 5});
  EXPECT_TRUE(mat.GetGeometry().GetVisibleInches().Contains(CZR_DoubleRect{4.1, 3.1, 5.9, 4.9}));
  EXPECT_GT(document.GetZoom(), 3);

  Type(Qt::Key_H, "h");
  ASSERT_EQ(mat.GetTools().GetInfo()->id, kHand);
  const Point to = mat.GetGeometry().DocToView({5.5, 4.5});
  Press({5, 4});
  Move({5.5, 4.5});
  EXPECT_LT(ZR_Distance(mat.GetGeometry().DocToView({5, 4}), to), 1);

  SelectTool(kZoomOut);
  for (const auto& [from, after] : {std::pair{1., 0.8}, {0.22, 0.2}, {0.1, 0.1}}) {
    document.SetZoom(from);
    mat.Refresh();
    Click({5, 4});
    EXPECT_DOUBLE_EQ(document.GetZoom(), after);
  }
}

}  // namespace
