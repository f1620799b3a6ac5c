// Paths drawn and reshaped with the mouse and keys.
#include <gmock/gmock.h>

#include "canvas/SelectionEdits.h"
#include "core/settings/groups/ArrangeSettings.h"
#include "document/Report.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectGroup.h"
#include "geometry/bezier/CubicBezier.h"
#include "tests/tools/ToolWindow.h"

namespace {

using testing::HasSubstr, testing::Not;

constexpr int kNodeTool = 1, kPen = 9;

class Nodes : public testing::Test, public ToolWindow {
 protected:
  // Anchors in brackets, in inches.
  std::string Describe(std::size_t object = 0, std::size_t index = 0) {
    if (CountObjects() <= object) return "none";
    const CZR_VyrnPath& path = *GetObject(object).GetPathList().GetPath(index);
    std::string text;
    for (const CZR_VyrnPathPoint* node : path.GetPoints()) {
      const auto round = [](double units) { return std::round(units / 0.96) / 100; };
      text += ZR_FormatText("%c%g %g%c", node->IsAnchor() ? '[' : '(', round(node->position.x), round(node->position.y),
                            node->IsAnchor() ? ']' : ')');
    }
    return path.IsClosed() ? text + " closed" : text;
  }
  // As the main window does it.
  void Undo() {
    if (mat.GetCurrentTool()->OnCommand("undV"_code)) return;
    mat.FinishToolActions("undV"_code);
    EXPECT_TRUE(document.GetUndoManager().Undo());
  }
  void DoubleClick(Point at) {
    Click(at);
    Mouse(QEvent::MouseButtonDblClick, at);
    Release(at);
  }
};

TEST_F(Nodes, ThePenDrawsAClosedCurveAroundANodeEditAndGoesOnAfterUndo) {
  SelectTool(kPen);
  Click({1, 1});
  Move({2, 2});
  EXPECT_FALSE(document.GetUndoManager().CanUndo());
  Drag({3, 1}, {4, 1.5});
  Click({5, 3});
  const std::string three = "[1 1](1 1)(2 0.5)[3 1](4 1.5)(5 3)[5 3]";
  ASSERT_EQ(Describe(), three);

  HoldKey(Qt::Key_Control, true);
  Drag({3, 1}, {3, 2}, Qt::ControlModifier);
  Drag({5, 3}, {5, 4}, Qt::ControlModifier);  // it is still the node tool
  HoldKey(Qt::Key_Control, false);
  const std::string edited = "[1 1](1 1)(2 1.5)[3 2](4 2.5)(5 4)[5 4]";
  EXPECT_EQ(Describe(), edited);
  Click({1, 4});
  Click({1.02, 1});
  EXPECT_EQ(Describe(), edited + "[1 4][1 1] closed");
  EXPECT_EQ(GetObject(0).GetName().value, "<path>");

  Undo();
  EXPECT_EQ(Describe(), edited + "[1 4]");
  Undo();
  Click({3, 5});
  EXPECT_EQ(Describe(), edited + "[3 5]");
  for (int i = 0; i < 3; ++i) Undo();
  EXPECT_EQ(Describe(), three);
  Undo();
  Undo();
  EXPECT_EQ(Describe(), "none");
  Click({2, 4});
  EXPECT_EQ(Describe(), "[1 1][2 4]");
  Undo();
  Undo();  // the first anchor
  Click({6, 6});
  Type(Qt::Key_Escape);
  EXPECT_EQ(Describe(), "none");
}

TEST_F(Nodes, ThePenEditsItsPathAndTakesItUpAgainAsItLooks) {
  SelectTool(kPen);
  for (const Point at : {Point{1, 1}, {3, 1}, {3, 3}}) Click(at);
  Click({5, 3.7}, Qt::ShiftModifier);
  Type(Qt::Key_Down, {}, Qt::ShiftModifier);
  Click({2, 1});  // on a segment
  Click({3, 3});  // on a node
  Type(Qt::Key_Return);
  EXPECT_EQ(Describe(), "[1 1][2 1][3 1][5.12 3.1]");

  GetObject(0).SetStrokeColor(CZR_Color(0x123456u));
  Drag({1, 1}, {0.5, 2});
  Click({1, 3});
  Type(Qt::Key_Return, {}, Qt::ShiftModifier);
  EXPECT_EQ(Describe(), "[5.12 3.1][1 3](1 3)(0.5 2)[1 1][2 1][3 1][5.12 3.1] closed");
  EXPECT_EQ(GetObject(0).GetStrokeColor().value, CZR_Color(0x123456u));

  Click({2, 1}, Qt::AltModifier);
  Click({2.5, 1}, Qt::AltModifier);
  EXPECT_EQ(Describe(), "[5.12 3.1][1 3](1 3)(0.5 2)[1 1][2.5 1][3 1][5.12 3.1] closed");
  Type(Qt::Key_Delete);
  EXPECT_EQ(Describe(), "none") << "no path is being drawn";
}

TEST_F(Nodes, AreSelectedMovedConvertedAndDeleted) {
  AddRectangle({1, 1, 3, 3});
  AddRectangle({4, 1, 5, 2}).SetLocked(true);
  SelectTool(kNodeTool);
  Drag({2.5, 0.5}, {6, 3.5});
  EXPECT_EQ(GetSelection().GetNodes().GetCount(), 2u);
  Click({3, 1});
  EXPECT_EQ(GetSelection().GetNodes().GetCount(), 1u);
  Click({1, 1}, Qt::ShiftModifier);
  ZR_Settings<ArrangeSettings>().arrow_key_increment = 0.25;
  Type(Qt::Key_Up, {}, Qt::ShiftModifier);
  for (int i = 0; i < 6; ++i) Type(Qt::Key_Down);
  EXPECT_EQ(Describe(), "[1 0.9][3 0.9][3 3][1 3][1 0.9] closed");

  Press({2, 0.9});  // the first segment; Escape applies
  Move({2, 1});
  Type(Qt::Key_Escape);
  EXPECT_EQ(Describe(), "[1 1][3 1][3 3][1 3][1 1] closed");

  Click({3, 3});
  EXPECT_TRUE(ZR_ConvertSelectedNodes(document, NodeType::Symmetric));
  EXPECT_FALSE(ZR_ConvertSelectedNodes(document, NodeType::Symmetric));
  Drag({3.47, 2.53}, {4.03, 3});
  EXPECT_EQ(Describe(), "[1 1][3 1](3 1)(4.03 3)[3 3](1.97 3)(1 3)[1 3][1 1] closed");
  Drag({4.03, 3}, {4.03, 4}, Qt::AltModifier);
  EXPECT_EQ(Describe(), "[1 1][3 1](3 1)(4.03 4)[3 3](1.97 3)(1 3)[1 3][1 1] closed");

  Click({1, 1});
  Type(Qt::Key_Delete);
  EXPECT_EQ(Describe(), "[1 3][3 1](3 1)(4.03 4)[3 3](1.97 3)(1 3)[1 3] closed");
  EXPECT_EQ(Describe(1), "[4 1][5 1][5 2][4 2][4 1] closed");

  // Whoever gives it another outline need not think of them.
  ASSERT_EQ(GetSelection().GetNodes().GetCount(), 3u);
  ZR_SetPathList(GetObject(0), GetObject(1).GetPathList(), PathCopy::All);
  EXPECT_EQ(GetSelection().GetNodes().GetCount(), 0u);
}

TEST_F(Nodes, AllCornersThatWereDrawnGetHandles) {
  AddRectangle({1, 1, 3, 3});  // its corners are cusps, and those of the pen are symmetric
  SelectTool(kPen);
  for (const Point at : {Point{1, 5}, {3, 5}, {3, 7}, {1, 7}, {1, 5}}) Click(at);
  SelectTool(kNodeTool);
  for (const std::size_t object : {0, 1}) {
    for (const NodeType type : {NodeType::Cusp, NodeType::Smooth, NodeType::Symmetric}) {
      Drag({0.5, 0.5 + 4.0 * double(object)}, {3.5, 3.5 + 4.0 * double(object)});
      EXPECT_TRUE(ZR_ConvertSelectedNodes(document, type));
      EXPECT_THAT(Describe(object), Not(HasSubstr("]["))) << int(type);
      EXPECT_FALSE(ZR_ConvertSelectedNodes(document, type));
      Undo();
    }
  }
}

TEST_F(Nodes, AreTakenWithinTheirMarkersAndSegmentsBesideThem) {
  AddRectangle({1, 1, 3, 3});
  SelectTool(kNodeTool);
  for (const double zoom : {0.4, 1.0, 5.0}) {
    document.SetZoom(zoom);
    mat.ZoomAtPoint(zoom, {1, 1});
    const double pixel = 1 / (96 * zoom);
    const Point corner{1 + 4 * pixel, 1 + 4 * pixel};
    Drag(corner, corner + (Point{-0.5, 0}));
    EXPECT_EQ(Describe(), "[0.5 1][3 1][3 3][1 3][0.5 1] closed") << zoom;
    Undo();
    Drag({1 + 8 * pixel, 1}, {1 + 8 * pixel, 0.5});
    EXPECT_EQ(Describe(), "[1 0.5][3 0.5][3 3][1 3][1 0.5] closed") << zoom;
    Undo();
  }
}

TEST_F(Nodes, LandOnTheGridWhereverTheyWereGrabbed) {
  AddRectangle({1.3, 1.3, 3, 3});
  ZR_SnapSettings().grid = true;
  SelectTool(kNodeTool);
  Drag({1.32, 1.32}, {1.05, 0.97});
  EXPECT_THAT(Describe(), testing::StartsWith("[1 1]"));
}

TEST_F(Nodes, AHoleInATurnedGroupIsBentThroughThePointerAndDividedInPlace) {
  auto ring = std::make_unique<CZR_VyrnObjectShape>();
  ring->GetPathList().AddEllipse({48, 48, 624, 528});
  ring->GetPathList().AddEllipse({144, 144, 528, 432});
  CZR_VyrnObject& group = *GetPage().AddObject(std::make_unique<CZR_VyrnObjectGroup>());
  const std::int64_t id = group.AddChild(std::move(ring))->GetId();
  ZR_Rotate(group, 25);
  const std::string before = ZR_ReportDocument(document);
  const auto hole = [&]() -> const CZR_VyrnPath& {
    return *GetPage().FindObjectBySerial(id)->GetPathList().GetPath(1);
  };
  const auto [start, control1, control2, end] = *hole().GetSegments().begin();
  const CZR_CubicBezier curve{start->position, control1->position, control2->position, end->position};
  const auto inchesFrom = [&](Point at) { return hole().FindNearestHit(at)->distance / 96; };
  SelectTool(kNodeTool);

  for (const double t : {0.05, 0.3, 0.5, 0.7, 0.95}) {
    SCOPED_TRACE(t);
    const Point on = curve.PointAt(t) * (1. / 96), to = on + Point{0.2, 0.15};
    Drag(on, to);
    EXPECT_LT(inchesFrom(to * 96), 1e-6);
    Undo();
    DoubleClick(on + Point{0.005, 0.005});
    EXPECT_EQ(hole().GetNodeCount(), 5u);
    for (double along = 0; along <= 1; along += 1. / 32) EXPECT_LT(inchesFrom(curve.PointAt(along)), 1e-6);
    Undo();
    EXPECT_EQ(ZR_ReportDocument(document), before);
  }
}

}  // namespace
