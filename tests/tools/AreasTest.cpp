// What tools paint, take away and bend, measured in pixels of a bare cairo fill.
#include <cairo.h>
#include <gmock/gmock.h>

#include <numbers>

#include "core/settings/groups/ToolSettings.h"
#include "document/Report.h"
#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "document/objects/VyrnPierceSettings.h"
#include "document/verbs/Grouping.h"
#include "geometry/Lines.h"
#include "pathops/Inputs.h"
#include "tests/document/objects/Objects.h"
#include "tests/tools/ToolWindow.h"
#include "tools/Trail.h"

namespace {

constexpr int kDistort = 10, kKnife = 11, kFreehand = 14, kLasso = 15, kBrush = 16, kEraser = 17, kCrop = 20,
              kBridge = 28;
constexpr double kPi = std::numbers::pi;

// Square inches, of each shape by itself.
double AreaOf(const CZR_VyrnObject& object) {
  constexpr int kPerInch = 192, kSide = 8 * kPerInch;
  cairo_surface_t* const surface = cairo_image_surface_create(CAIRO_FORMAT_A8, kSide, kSide);
  cairo_t* const cairo = cairo_create(surface);
  cairo_scale(cairo, kPerInch / 96., kPerInch / 96.);
  cairo_set_fill_rule(cairo, CAIRO_FILL_RULE_EVEN_ODD);
  for (const auto& path : object.GetPathList().GetPaths()) {
    cairo_new_sub_path(cairo);
    for (const Point at : path->Flatten({.step = 0.5, .apart = 0.01})) cairo_line_to(cairo, at.x, at.y);
  }
  cairo_fill(cairo);
  cairo_surface_flush(surface);
  const unsigned char* const pixels = cairo_image_surface_get_data(surface);
  double area = std::accumulate(pixels, pixels + kSide * kSide, 0.0) / 255 / kPerInch / kPerInch;
  cairo_destroy(cairo);
  cairo_surface_destroy(surface);
  for (const ObjectPtr& member : object.GetChildren()) area += AreaOf(*member);
  return area;
}

class Areas : public testing::Test, public ToolWindow {
 protected:
  void ExpectArea(double expected) { EXPECT_NEAR(AreaOf(GetPage().GetRoot()), expected, expected / 100); }
  void Undo() { EXPECT_TRUE(document.GetUndoManager().Undo()); }
  void AddDisc(Point center, double radius) {
    auto disc = std::make_unique<CZR_VyrnObjectShape>();
    disc->GetPathList().AddCircle(
        {(center.x - radius) * 96, (center.y - radius) * 96, (center.x + radius) * 96, (center.y + radius) * 96});
    GetPage().AddObject(std::move(disc));
  }
};

TEST_F(Areas, WhatTheBrushPaintsIsFilledWhereNewShapesAreLines) {
  document.newLooks.shapes.Get().SetFillType(FillType::None);
  SelectTool(kBrush);
  Drag({2, 2}, {5, 2});
  const CZR_VyrnObject& painted = *GetPage().GetRoot().GetChild(0);
  EXPECT_EQ(painted.GetFillType().value, FillType::Color);
  EXPECT_EQ(painted.GetStrokeType().value, StrokeType::None);
}

TEST_F(Areas, AStraightStrokeIsWidthTimesLengthAndOneTip) {
  constexpr TipShape kRound = TipShape::Round, kSquare = TipShape::Square;
  const struct {
    double width;
    TipShape shape;
    Point to;
    double area;
  } cases[] = {
      {0.25, kRound, {5, 2}, 0.25 * 3 + kPi / 64},
      {0.25, kRound, {5, 6}, 0.25 * 5 + kPi / 64},
      {0.03, kRound, {5, 6}, 0.03 * 5 + 0.0007},
      {0.5, kSquare, {2, 5}, 0.5 * 3 + 0.25},
      {2, kRound, {5, 2}, 2 * 3 + kPi},
      {1, kRound, {2, 2}, kPi / 4},
      {1, kSquare, {2, 2}, 1},
  };
  SelectTool(kBrush);
  for (const auto& each : cases) {
    SCOPED_TRACE(each.area);
    ZR_Settings<ToolSettings>().brush_thick = each.width;
    ZR_Settings<ToolSettings>().brush_shape = each.shape;
    Drag({2, 2}, each.to);
    ExpectArea(each.area);
    EXPECT_LT(GetObject(0).GetPathList().GetNodeCount(), 16u);
    Undo();
  }
  EXPECT_FALSE(ZR_TrailToArea(std::array{Point{}, Point{1e5, 1e5}}, {.size = 1}));
}

TEST_F(Areas, WhatIsErasedAndWhatIsLeftMakeTheWhole) {
  AddRectangle({1, 1, 5, 3});
  AddRectangle({5.5, 1.9, 5.7, 2.1});  // wholly under the first stroke
  AddRectangle({1, 4, 3, 5}).SetLocked(true);
  ZR_Settings<ToolSettings>().erase_thick = 0.5;
  SelectTool(kEraser);
  Drag({0.3, 2}, {6, 2});
  ExpectArea(8 - 2 + 2);
  Undo();
  Drag({2, 2}, {4, 2});  // only inside
  ExpectArea(8 - (1 + kPi / 16) + 0.04 + 2);
  Undo();
  Drag({0.5, 4.5}, {4, 4.5});
  EXPECT_FALSE(document.GetUndoManager().CanUndo());

  ZR_Settings<ToolSettings>().erase_inverse = true;
  Drag({4, 2}, {4, 5});
  ExpectArea(8 + (1 + kPi / 32) + 0.04 + 2);
  EXPECT_EQ(CountObjects(), 3u);
}

TEST_F(Areas, TheKnifeIsEndlessAndItsPiecesAddUp) {
  AddDisc({3, 3}, 2);
  AddRectangle({6, 2, 7, 4});  // on the line, beyond the drag
  SelectTool(kKnife);
  Drag({0.5, 2.5}, {2.5, 2.7}, Qt::ShiftModifier);
  ASSERT_EQ(GetObject(0).GetChildren().size(), 2u);
  EXPECT_NEAR(GetObject(0).GetChild(0)->GetHeight(), 1.5, 1e-6);
  EXPECT_TRUE(GetObject(1).GetChildren().empty());
  ExpectArea(4 * kPi + 2);
}

TEST_F(Areas, ABridgeTakesItsWidthOut) {
  AddRectangle({1, 1, 5, 3});
  ZR_Settings<ToolSettings>().stencil_width = 0.5;
  SelectTool(kBridge);
  Drag({2, 0.5}, {2, 4});
  ExpectArea(7);
}

TEST_F(Areas, EscapeAppliesSomeDragsAndACommandNone) {
  AddRectangle({1, 1, 5, 3});
  const std::string before = ZR_ReportDocument(document);
  for (const auto& [tool, applies] :
       {std::pair{kKnife, true}, {kBridge, false}, {kBrush, false}, {kEraser, false}, {kFreehand, false}}) {
    for (const bool escapes : {false, true}) {
      SelectTool(tool);
      Press({2, 0.5});
      Move({2, 4});
      escapes ? Type(Qt::Key_Escape) : mat.FinishToolActions();
      Move({3, 4});
      Release({3, 4});
      EXPECT_EQ(ZR_ReportDocument(document) != before, escapes && applies) << tool;
      document.GetUndoManager().Undo();
    }
  }
}

TEST_F(Areas, ACropIsThePartInside) {
  AddDisc({3, 3}, 2);
  AddRectangle({6, 1, 7, 2});
  AddRectangle({6, 3, 7, 4}).SetLocked(true);
  SelectTool(kCrop);
  Drag({0.5, 1}, {2.5, 6});
  Drag({1.5, 3}, {2, 2.5});      // moved
  Drag({1, 3}, {5.5, 3});        // its left side beyond the right one
  Drag({4.25, 5.5}, {4.25, 3});  // its bottom
  Type(Qt::Key_Return);
  ExpectArea(kPi + 1);
  Undo();

  ZR_Settings<ToolSettings>().crop_selection = true;
  Drag({0.5, 0.5}, {3, 6});
  GetSelection().Add(GetObject(0));
  Type(Qt::Key_Return);
  ExpectArea(2 * kPi + 2);
}

TEST_F(Areas, DistortedCornersLandOnTheHandlesInOneStep) {
  CZR_VyrnObject& group = *GetPage().AddObject(std::make_unique<CZR_VyrnObjectGroup>());
  group.AddChild(Box(1, 1, 3, 2));
  ZR_Rotate(group, 180);
  const std::string before = ZR_ReportDocument(document);
  const auto isNodeAt = [&](Point at, double within = 1e-9) {
    return std::ranges::any_of(GetObject(0).GetChild(0)->GetPathList().GetPath(0)->GetPoints(),
                               [&](const auto* node) { return ZR_Distance(node->position, at * 96) < within * 96; });
  };
  SelectTool(kDistort);
  Click({2, 1.5});
  Click({2, 1.5});
  EXPECT_FALSE(document.GetUndoManager().CanUndo());
  Drag({3, 1}, {4, 0.5});
  Drag({1, 2}, {1.5, 3});
  Drag({2, 1.5}, {3, 2.5});
  Type(Qt::Key_Right);
  Drag({4.1, 3}, {5.1, 4});
  for (const Point corner : {Point{2.1, 2}, {5.1, 1.5}, {5.1, 4}, {2.6, 4}}) EXPECT_TRUE(isNodeAt(corner));

  Press({5.1, 4});
  Move({2.6, 1.5});  // across the diagonal
  Release({2.6, 1.5});
  EXPECT_TRUE(isNodeAt({3.85, 2.75}, 0.01));
  Undo();
  EXPECT_EQ(ZR_ReportDocument(document), before);

  GetSelection().Clear();
  GetSelection().Add(*GetPage().AddObject(Line(1, 5, 4, 5)));
  Drag({4, 5}, {5, 6});
  EXPECT_FALSE(document.GetUndoManager().CanUndo());
}

TEST_F(Areas, WhatIsLeftOfAShapeIsCutOrPiercedAsThatWas) {
  CZR_VyrnObject& shape = AddRectangle({1, 1, 5, 3});
  shape.SetCutPreset(std::make_shared<CZR_VyrnCutMaterialPreset>());
  shape.SetEffect(std::make_shared<CZR_VyrnPierceSettings>(0.1));
  GetPage().AddObject(std::make_unique<CZR_VyrnObjectGroupFolder>());  // a layer that is yet to be filled
  const std::string before = ZR_ReportDocument(document);
  for (const int tool : {kEraser, kKnife, kBridge, kCrop, kDistort}) {
    SCOPED_TRACE(tool);
    SelectTool(tool);
    GetSelection().Add(GetObject(0));
    tool == kDistort ? Drag({5, 3}, {6, 4}) : Drag({2, 0.5}, {3, 4});
    Type(Qt::Key_Return);
    for (const CZR_VyrnObject* left : ZR_GetPieces(GetObject(0))) {
      EXPECT_TRUE(left->GetOwn(Attributes::CutPreset));
      const CZR_VyrnPathList& holes = left->GetRenderPathList(RenderFlags::All);
      EXPECT_TRUE(holes.GetPath(0)->pierce);
      EXPECT_NEAR(holes.GetNodeBounds().Width(), left->GetPathList().GetNodeBounds().Width(), 10);
    }
    EXPECT_EQ(CountObjects(), 2u);
    Undo();
    EXPECT_EQ(ZR_ReportDocument(document), before);
  }
}

TEST_F(Areas, WhatAClipHidGoesWithIt) {
  CZR_VyrnObject& group = *GetPage().AddObject(std::make_unique<CZR_VyrnObjectGroup>());
  group.AddChild(Box(1, 1, 6, 6));
  group.AddChild(Box(2, 2, 2.2, 2.2));
  group.SetClipMode(ClipMode::Path);
  ZR_Settings<ToolSettings>().erase_thick = 1;
  for (const int tool : {kEraser, kCrop}) {
    SelectTool(tool);
    tool == kEraser ? Click({2.1, 2.1}) : Drag({3, 3}, {5, 5});
    Type(Qt::Key_Return);
    EXPECT_EQ(CountObjects(), 0u) << tool;
    Undo();
  }
}

TEST_F(Areas, TheLassoEnclosesAndWithShiftTouches) {
  AddRectangle({2, 2, 3, 3});
  AddRectangle({3.5, 2, 6, 3});
  AddRectangle({2, 3.2, 2.3, 3.5}).SetVisible(false);
  SelectTool(kLasso);
  for (const auto& [held, count] : {std::pair{Qt::NoModifier, 1u}, {Qt::ShiftModifier, 2u}}) {
    Press({1, 1});
    for (const Point at : {Point{4, 1}, {4.5, 4}, {1, 4}}) Move(at);
    Release({1, 3}, held);
    EXPECT_EQ(GetSelection().GetCount(), count);
  }
}

TEST_F(Areas, ThePencilSmoothsWhatItDraws) {
  SelectTool(kFreehand);
  Click({1, 1});
  for (const double smoothing : {0, 100}) {
    ZR_Settings<ToolSettings>().freehand_smooth = smoothing;
    Press({1, 3});
    for (double x = 1; x < 7; x += 0.02) Move({x, 3 + std::sin(2 * (x - 1))});
    Release({7, 3 + std::sin(12)});
  }
  ASSERT_EQ(CountObjects(), 2u);
  EXPECT_LT(GetObject(1).GetPathList().GetNodeCount() * 2, GetObject(0).GetPathList().GetNodeCount());
  EXPECT_NEAR(GetObject(1).GetHeight(), 2, 0.2);
  EXPECT_EQ(GetObject(1).GetFillType().value, FillType::None);
}

}  // namespace
