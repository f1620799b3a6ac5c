// Drawing and editing with the mouse and keys.
#include <gmock/gmock.h>

#include <limits>

#include "canvas/SelectionEdits.h"
#include "core/settings/groups/ArrangeSettings.h"
#include "core/settings/groups/ToolSettings.h"
#include "core/settings/groups/ViewSettings.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "tests/tools/ToolWindow.h"

namespace {

void ExpectBox(const CZR_DoubleRect& units, const CZR_DoubleRect& inches) {
  constexpr double kPixel = 0.5;
  EXPECT_NEAR(units.left, inches.left * 96, kPixel);
  EXPECT_NEAR(units.top, inches.top * 96, kPixel);
  EXPECT_NEAR(units.right, inches.right * 96, kPixel);
  EXPECT_NEAR(units.bottom, inches.bottom * 96, kPixel);
}

enum : int { kRectangle = 21, kEllipse = 22, kRounded = 26 };

}  // namespace

TEST(Tools, ShiftAddsToTheSelectionAndTakesOut) {
  ToolWindow window;
  window.SelectTool(kRectangle);
  for (const double left : {1, 3, 5}) window.Drag({left, 1}, {left + 1, 2});
  window.Type(Qt::Key_V, "v");
  const auto selected = [&window] {
    std::string found;
    for (std::size_t i = 0; i < 3; ++i) found += window.GetObject(i).IsSelected() ? 'x' : '-';
    return found;
  };
  const auto frame = [&window](double left, double right, Qt::KeyboardModifiers held = {}) {
    window.Drag({left, 0.5}, {right, 2.5}, held);
  };
  frame(0.5, 4.5);
  EXPECT_EQ(selected(), "xx-");
  frame(3.5, 5.5, Qt::ShiftModifier);  // what it touches, and nothing else
  EXPECT_EQ(selected(), "-xx");
  window.Click({1.3, 1.3}, Qt::ShiftModifier);
  EXPECT_EQ(selected(), "xxx");
  window.Click({3.3, 1.3}, Qt::ShiftModifier);
  EXPECT_EQ(selected(), "x-x");
  window.Click({3.5, 1.5}, Qt::ShiftModifier);  // below the grip in the middle of both
  EXPECT_EQ(selected(), "xxx");
  window.Click({3.5, 1.5}, Qt::ShiftModifier);
  window.Click({3.5, 4}, Qt::ShiftModifier);
  EXPECT_EQ(selected(), "x-x");
  window.Drag({1.2, 1.2}, {1.2, 2.2}, Qt::ShiftModifier);  // a drag takes nothing out
  EXPECT_EQ(selected(), "x-x");
  window.Click({1.7, 2.7});  // without Shift, only this one is meant
  EXPECT_EQ(selected(), "x--");
  frame(2.5, 4.5);
  EXPECT_EQ(selected(), "-x-");
  window.Click({3.5, 4});
  for (const char* const next : {"--x", "-x-", "x--"}) {
    window.Type(Qt::Key_Tab, "");
    EXPECT_EQ(selected(), next);
  }
}

TEST(Tools, AnImportedDesignIsOneUntilAPartIsDoubleClicked) {
  ToolWindow window;
  window.SelectTool(kRectangle);
  for (const double left : {1, 3}) window.Drag({left, 1}, {left + 1, 2});
  auto folder = std::make_unique<CZR_VyrnObjectGroupFolder>();
  folder->SetLibrary("plates.svg");
  while (window.CountObjects() > 0) folder->AddChild(ZR_RemoveFromParent(window.GetObject(0)));
  CZR_VyrnObject& design = *window.GetPage().AddObject(std::move(folder));
  window.Type(Qt::Key_V, "v");
  const auto getMoved = [&window](Point at, bool isDouble = false) {
    window.Click({6, 6});
    window.Click(at);
    if (isDouble) window.Mouse(QEvent::MouseButtonDblClick, at);
    window.Drag(at, at + (Point{0, 1}));
    CZR_VyrnObject* const moved = window.GetSelection().GetSingle();
    EXPECT_TRUE(window.document.GetUndoManager().Undo());
    return moved;
  };
  EXPECT_EQ(getMoved({1.5, 1.5}), &design);
  EXPECT_EQ(getMoved({1.5, 1.5}, true), design.GetChild(0));
  EXPECT_EQ(getMoved({3.5, 1.5}), &design);
  design.SetLibrary({});  // a layer
  EXPECT_EQ(getMoved({3.5, 1.5}), design.GetChild(1));

  auto logo = std::make_unique<CZR_VyrnObjectGroup>();
  logo->SetLibrary("logo.ai");
  while (!design.GetChildren().empty()) logo->AddChild(ZR_RemoveFromParent(*design.GetChild(0)));
  CZR_VyrnObject& group = *window.GetPage().AddObject(std::move(logo));
  EXPECT_EQ(getMoved({1.5, 1.5}), &group);
  EXPECT_EQ(getMoved({1.5, 1.5}, true), group.GetChild(0));
  group.SetLibrary({});  // the user's own
  EXPECT_EQ(getMoved({1.5, 1.5}, true), &group);
}

TEST(Tools, DrawSelectTransformAndUndo) {
  ToolWindow window;
  window.SelectTool(kRectangle);
  window.Drag({1, 1}, {3, 2});
  window.SelectTool(kEllipse);
  window.Drag({6, 3}, {5, 1}, Qt::ShiftModifier);
  ASSERT_EQ(window.CountObjects(), 2u);
  CZR_VyrnObject &rectangle = window.GetObject(0), &ellipse = window.GetObject(1);
  ExpectBox(rectangle.GetBounds(), {1, 1, 3, 2});
  ExpectBox(ellipse.GetBounds(), {5, 1, 7, 3});
  EXPECT_EQ(window.GetSelection().GetSingle(), &ellipse);

  window.Type(Qt::Key_V, "v");
  window.Click({2, 1.5});
  EXPECT_EQ(window.GetSelection().GetSingle(), &rectangle);
  window.Click({6, 2}, Qt::ShiftModifier);
  EXPECT_EQ(window.GetSelection().GetCount(), 2u);
  window.Click({4, 4});
  EXPECT_TRUE(window.GetSelection().IsEmpty());

  window.Press({2, 1.5});
  window.Move({3, 3.5});
  EXPECT_EQ(window.status, "X 2.00  Y 3.00  W 2.00  H 1.00 in");
  window.Release({3, 3.5});
  ExpectBox(rectangle.GetBounds(), {2, 3, 4, 4});
  EXPECT_EQ(window.status, "X 2.00  Y 3.00  W 2.00  H 1.00 in");
  window.GetSelection().Add(ellipse);
  window.document.displayUnit = int(Unit::Millimetre);
  window.mat.Refresh();
  EXPECT_EQ(window.status, "2 objects   X 50.80  Y 25.40  W 127.00  H 76.20 mm");
  window.document.displayUnit = int(Unit::Inch);
  window.GetSelection().Clear();
  window.mat.Refresh();
  EXPECT_EQ(window.status, "");
  window.GetSelection().Add(rectangle);
  const Point corner = window.GetGrip(4);
  window.Drag(corner, corner + (Point{1, 0.5}));
  ExpectBox(rectangle.GetBounds(), {2, 3, 5, 4.5});
  const Point side = window.GetGrip(3);
  window.Drag(side, side + (Point{-1, 0.5}), Qt::AltModifier);  // about the centre
  ExpectBox(rectangle.GetBounds(), {3, 3, 4, 4.5});

  // A quarter turn to the left, from the grip at the top right.
  const Point center{3.5, 3.75}, grip = window.GetGrip(2), arm = grip - center;
  window.Press(grip);
  window.Move(center + (Point{arm.y, -arm.x - 0.05}), Qt::ShiftModifier);
  EXPECT_THAT(window.status, testing::EndsWith("   285.0°"));
  window.Release(center + (Point{arm.y, -arm.x}));
  ExpectBox(rectangle.GetBounds(), {2.75, 3.25, 4.25, 4.25});
  window.Type(Qt::Key_Right);
  ExpectBox(rectangle.GetBounds(), {2.85, 3.25, 4.35, 4.25});
  window.Type(Qt::Key_Delete);
  EXPECT_EQ(window.CountObjects(), 1u);

  CZR_UndoManager_Vyrn& history = window.document.GetUndoManager();
  for (int i = 0; i < 4; ++i) EXPECT_TRUE(history.Undo());  // deleted, nudged, turned, made narrower
  ASSERT_EQ(window.CountObjects(), 2u);
  ExpectBox(window.GetObject(0).GetBounds(), {2, 3, 5, 4.5});
  for (int i = 0; i < 4; ++i) EXPECT_TRUE(history.Undo());
  EXPECT_FALSE(history.Undo());
  EXPECT_EQ(window.CountObjects(), 0u);
  while (history.Redo()) {
  }
  ASSERT_EQ(window.CountObjects(), 1u);
  ExpectBox(window.GetObject(0).GetBounds(), {5, 1, 7, 3});
}

TEST(Tools, WhatIsDraggedIsSeenAsItWillBe) {
  ToolWindow window;
  ZR_Settings<ArrangeSettings>().scale_stroke = true;
  CZR_VyrnObject &rectangle = window.AddRectangle({2, 2, 4, 3}), &other = window.AddRectangle({3, 4, 5, 6});
  window.AddRectangle({2.5, 2.5, 3, 6});  // in front
  rectangle.SetStrokeWidth(5);
  other.Transform(CZR_Matrix::Rotation(3), TransformFlags::Store);
  const auto look = [&] {
    std::vector<Point> points{{rectangle.GetStrokeWidth().value, 0}};
    for (const CZR_VyrnObject* object : {&rectangle, &other})
      for (const auto& path : object->GetPathList().GetPaths())
        for (const CZR_VyrnPathPoint* node : path->GetPoints()) points.push_back(node->position);
    return points;
  };
  window.Click({2.1, 2.1});
  window.Click({4, 5}, Qt::ShiftModifier);
  ASSERT_EQ(window.GetSelection().GetCount(), 2u);
  for (const GripMode mode : {GripMode::Scale, GripMode::Rotate}) {
    for (const std::optional<std::size_t> grip : {std::optional<std::size_t>(), {2}, {3}, {4}}) {
      window.mat.SetGripMode(mode);
      const auto drag = [&] {
        const Point from = grip ? window.GetGrip(*grip) : Point{2.1, 2.1};
        window.Press(from);
        window.Move(from + (Point{3, 2}));
        window.Move(from + (Point{0.5, 0.75}));
        return from + (Point{0.5, 0.75});
      };
      const std::vector<Point> before = look();
      drag();
      EXPECT_NE(look(), before);
      window.Type(Qt::Key_Escape);
      EXPECT_EQ(look(), before);
      window.mat.SetGripMode(mode);
      const Point to = drag();
      const std::vector<Point> seen = look();
      window.Release(to);
      EXPECT_EQ(look(), seen) << int(mode) << " " << int(grip.value_or(9));
      EXPECT_TRUE(window.document.GetUndoManager().Undo());
      EXPECT_EQ(look(), before);
    }
  }
  window.Press({2.1, 2.1}, Qt::AltModifier);
  const std::vector<Point> before = look();
  window.Move({5, 5});
  EXPECT_NE(look(), before);
  window.Move({5, 6}, Qt::AltModifier);
  EXPECT_EQ(look(), before) << "copies leave it where it is";
  window.Type(Qt::Key_Escape);

  CZR_VyrnPath& path = *other.GetPathList().GetPaths().front();
  for (int i = 0; i < 15'000; ++i) path.AddPoint({300.0 + i % 100, 400});
  window.Press({2.1, 2.1});
  window.Move({5, 5});
  EXPECT_EQ(rectangle.GetBounds(), (CZR_DoubleRect{192, 192, 384, 288})) << "of what takes long, the outlines move";
}

TEST(Tools, ADragThatIsGivenUpChangesNothing) {
  ToolWindow window;
  CZR_VyrnObject& object = window.AddRectangle({1, 1, 2, 2});
  window.Press({1.5, 1.5});
  window.Move({4, 4});
  window.Type(Qt::Key_Escape);
  window.Release({4, 4}, Qt::ControlModifier);
  window.Press({1.5, 1.5});
  window.Move({4, 4});
  window.Press({9, 9});  // the release was lost
  window.Release({9, 9});
  window.Drag({1.5, 1.5}, {1.5, 1.5});
  ExpectBox(object.GetBounds(), {1, 1, 2, 2});
  EXPECT_EQ(window.CountObjects(), 1u);
  EXPECT_FALSE(window.document.GetUndoManager().CanUndo());
}

TEST(Tools, TheRulersMarkWhatAnyGripDrags) {
  ToolWindow window;
  window.GetSelection().Add(window.AddRectangle({3, 3, 5, 5}));
  window.mat.SetGripMode(GripMode::Scale);
  const auto colorOfRuler = [&window] {  // above the rectangle, between two ticks
    const Point at = window.mat.GetGeometry().DocToView({4.28, 0});
    return window.Grab().pixelColor(int(at.x), 2);
  };
  const QColor plain = colorOfRuler();
  for (std::size_t grip = 0; grip < kGripCount; ++grip) {
    const Point from = window.GetGrip(grip);
    window.Press(from);
    window.Move(from + Point{0.1, 0.1});
    EXPECT_NE(colorOfRuler(), plain) << grip;
    window.Type(Qt::Key_Escape);
    EXPECT_EQ(colorOfRuler(), plain) << grip;
  }
}

TEST(Tools, DragsCopies) {
  ToolWindow window;
  window.AddRectangle({1, 1, 2, 2});
  const auto looksLike = [&](Point a, Point b) {
    const QImage picture = window.Grab();
    const auto colorAt = [&](Point inches) {
      const Point at = window.mat.GetGeometry().DocToView(inches);
      return picture.pixelColor(int(at.x), int(at.y));
    };
    return colorAt(a) == colorAt(b);
  };
  const Point inOriginal{1.25, 1.25}, inCopy{4.25, 1.25}, beside{3.25, 1.25};
  window.Press({1.5, 1.5}, Qt::ControlModifier);
  window.Move({3.5, 1.5});
  window.Move({4.5, 1.5}, Qt::ControlModifier);
  EXPECT_FALSE(looksLike(inOriginal, beside));
  EXPECT_TRUE(looksLike(inOriginal, inCopy));
  window.Release({4.5, 1.5}, Qt::ControlModifier);
  ASSERT_EQ(window.CountObjects(), 2u);
  ExpectBox(window.GetObject(0).GetBounds(), {1, 1, 2, 2});
  ExpectBox(window.GetObject(1).GetBounds(), {4, 1, 5, 2});
  EXPECT_EQ(window.GetSelection().GetSingle(), &window.GetObject(1));
  EXPECT_TRUE(window.document.GetUndoManager().Undo());
  EXPECT_EQ(window.CountObjects(), 1u);
  EXPECT_TRUE(looksLike(inCopy, beside));
}

TEST(Tools, SnapsToOtherObjects) {
  ToolWindow window;
  ZR_Settings<ViewSettings>().snap_obj = true;
  window.AddRectangle({1, 1, 2, 2});
  CZR_VyrnObject& object = window.AddRectangle({4, 4, 5, 5});
  window.Drag({4.5, 4.5}, {2.55, 4.5});
  EXPECT_DOUBLE_EQ(object.GetBounds().left, 2 * 96);
  const Point grip = window.GetGrip(3);
  window.Drag(grip, grip + (Point{-0.95, 0}));
  EXPECT_GT(object.GetBounds().right, 2 * 96);  // a side never meets the other one
  window.document.GetUndoManager().Undo();
  ZR_Settings<ViewSettings>().snap_obj = false;
  window.Drag({2.5, 4.5}, {2.55, 4.5});
  EXPECT_GT(object.GetBounds().left, 2 * 96 + 1);
}

TEST(Tools, SquareGripsScaleAndTurnFromTheRingAroundThem) {
  ToolWindow window;
  CZR_VyrnObject& object = window.AddRectangle({2, 2, 4, 4});
  window.GetSelection().Add(object);
  window.mat.SetGripMode(GripMode::Scale);
  const Point corner = window.GetGrip(0), outside{-6.0 / 96, -6.0 / 96};
  window.Drag(corner, corner + (Point{-1, 0}));
  ExpectBox(object.GetBounds(), {1, 2, 4, 4});

  const Point ring = window.GetGrip(0) + outside, center{2.5, 3}, arm = ring - center;
  window.Drag(ring, center + (Point{arm.y, -arm.x}));  // a quarter turn to the left
  ExpectBox(object.GetBounds(), {1.5, 1.5, 3.5, 4.5});
  EXPECT_EQ(window.mat.GetGripMode(), GripMode::Scale);
  const Point top = window.GetGrip(1) + (Point{0, outside.y});
  window.Drag(top, top + (Point{0.5, 0}));  // the top edge follows the pointer
  EXPECT_GT(object.GetBounds().right, 3.6 * 96);
  EXPECT_NEAR(object.GetHeight(), 3, 0.01);
}

TEST(Tools, RubberBandsEncloseOrTouch) {
  ToolWindow window;
  window.AddRectangle({1, 1, 2, 2});
  window.AddRectangle({3, 1, 5, 2});
  window.Drag({0.5, 0.5}, {4, 3});
  EXPECT_EQ(window.GetSelection().GetSingle(), &window.GetObject(0));
  window.Drag({0.5, 0.5}, {4, 3}, Qt::ShiftModifier);
  EXPECT_EQ(window.GetSelection().GetCount(), 2u);
  window.Press({0.5, 0.5});
  window.Move({2.5, 2.5});
  window.Type(Qt::Key_Escape);
  EXPECT_EQ(window.GetSelection().GetSingle(), &window.GetObject(0));
}

TEST(Tools, WhatIsSelectedIsFoundBeforeWhatCoversIt) {
  ToolWindow window;
  CZR_VyrnObject& below = window.AddRectangle({1, 1, 3, 3});
  CZR_VyrnObject& above = window.AddRectangle({2, 2, 4, 4});
  above.SetFillType(FillType::None);
  window.Click({1.5, 1.5});
  window.Drag({2.02, 2.5}, {3.02, 2.5});  // on the outline of the one above
  ExpectBox(below.GetBounds(), {2, 1, 4, 3});
  window.Click({3, 4});
  window.Drag({3, 3.5}, {4, 3.5});  // where it is empty
  ExpectBox(above.GetBounds(), {3, 2, 5, 4});
  window.Click({9, 5});
  window.Click({4, 3.5});
  EXPECT_TRUE(window.GetSelection().IsEmpty());
}

TEST(Tools, FilledShapesAreHitWithinFivePointsAndAfterWhatLiesBelowThePointer) {
  ToolWindow window;
  CZR_VyrnObject& below = window.AddRectangle({1, 1, 3, 3});
  CZR_VyrnObject& above = window.AddRectangle({3.02, 1, 4, 3});
  for (const double zoom : {0.5, 4.}) {
    SCOPED_TRACE(zoom);
    window.document.SetZoom(zoom);
    window.mat.ZoomAtPoint(zoom, {3, 2});
    const double point = 1 / window.mat.GetGeometry().GetPointsPerInch();
    const auto hit = [&window](Point at) {
      window.GetSelection().Clear();
      window.Click(at);
      return window.GetSelection().GetSingle();
    };
    EXPECT_EQ(hit({4 + 4 * point, 2}), &above);
    EXPECT_EQ(hit({4 + 7 * point, 2}), nullptr);
    EXPECT_EQ(hit({3 - point, 2}), &below);
  }
}

TEST(Tools, SmallShapesAreDrawnAtHighZoomOneSoonAfterTheOther) {
  ToolWindow window;
  window.mat.ZoomAtPoint(20, {1, 1});
  window.SelectTool(kRectangle);
  window.Drag({1, 1}, {1.02, 1.02});
  ASSERT_EQ(window.CountObjects(), 1u);
  EXPECT_NEAR(window.GetObject(0).GetWidth(), 0.02, 0.001);
  window.Mouse(QEvent::MouseButtonDblClick, {1, 1});
  window.Move({1.1, 1.1});
  window.Type(Qt::Key_Escape);  // the shape stays
  EXPECT_EQ(window.CountObjects(), 2u);
}

TEST(Tools, RoundedRectanglesFollowTheirRadiusUntilTheyGo) {
  ToolWindow window;
  window.SelectTool(kRounded);
  window.Click({1, 1});
  EXPECT_EQ(window.CountObjects(), 0u);
  window.Drag({1, 1}, {3, 2});
  const auto secondNode = [&] { return window.GetObject(0).GetPathList().GetPath(0)->GetAnchor(1)->position; };
  EXPECT_NEAR(secondNode().x, 1.25 * 96, 0.5);
  for (int i = 0; i < 2; ++i) ZR_NudgeSelection(window.document, {0.5, 0});
  ZR_Settings<ToolSettings>().shape_rrect_radius = 0.5;
  window.mat.GetCurrentTool()->ApplyOptions();
  EXPECT_NEAR(secondNode().x, 2.5 * 96, 0.5);
  EXPECT_TRUE(window.document.GetUndoManager().Undo());
  EXPECT_NEAR(secondNode().x, 2.25 * 96, 0.5);
  for (int i = 0; i < 2; ++i) EXPECT_TRUE(window.document.GetUndoManager().Undo());
  EXPECT_TRUE(window.document.GetUndoManager().Undo());
  window.mat.GetCurrentTool()->ApplyOptions();
  EXPECT_EQ(window.CountObjects(), 0u);
}

TEST(Tools, ObjectsWithoutAPlaceAreSelectedAndDeletedAndHarmNoOthers) {
  ToolWindow window;
  const double nan = std::numeric_limits<double>::quiet_NaN();
  window.AddRectangle({nan, nan, nan, nan});
  CZR_VyrnObject& object = window.AddRectangle({1, 1, 2, 2});
  window.AddRectangle({1e12, 1e12, 1e12 + 1, 1e12});
  window.GetPage().SelectAll();
  EXPECT_EQ(window.GetSelection().GetCount(), 3u);
  EXPECT_EQ(window.GetSelection().GetBounds().left, 96);
  window.Drag({1.5, 1.5}, {2.5, 1.5});
  window.Type(Qt::Key_Right);
  ExpectBox(object.GetBounds(), {2.1, 1, 3.1, 2});
  window.Type(Qt::Key_Delete);
  EXPECT_EQ(window.CountObjects(), 0u);
}

TEST(Tools, DeletedNodesTakeTheirObjectAlong) {
  ToolWindow window;
  CZR_VyrnObject& object = window.AddRectangle({1, 1, 2, 2});
  window.GetSelection().Add(object);
  CZR_VyrnPath& path = *object.GetPathList().GetPath(0);
  window.GetSelection().GetNodes().AddNode(object, *path.GetAnchor(1), NodePick::None);
  EXPECT_TRUE(ZR_DeleteSelectedNodes(window.document));
  EXPECT_EQ(path.GetNodeCount(), 3u);
  EXPECT_EQ(window.GetSelection().GetNodes().GetCount(), 3u);  // what is left of the sub-path
  EXPECT_TRUE(ZR_DeleteSelectedNodes(window.document));
  EXPECT_EQ(window.CountObjects(), 0u);
  EXPECT_TRUE(window.document.GetUndoManager().Undo());
  EXPECT_TRUE(window.document.GetUndoManager().Undo());
  EXPECT_EQ(window.GetObject(0).GetPathList().GetPath(0)->GetNodeCount(), 4u);
}
