// What is built from objects, and what goes out to cutters, printers and the screen.
#include <cmath>
#include <cstring>

#include "document/DocumentHooks.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectMarkers.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObjectCanvas.h"
#include "document/objects/VyrnObjectPath.h"
#include "document/objects/VyrnPierceSettings.h"
#include "document/objects/VyrnPrintCommands.h"
#include "document/style/VyrnStrokePattern.h"
#include "draw/DrawContext.h"
#include "draw/Image.h"
#include "tests/document/objects/Objects.h"

namespace {

// Grows the box of an object.
ObjectPtr GrownBox(const CZR_VyrnObject& object, const ShadowShape& shape) {
  const auto [left, top, right, bottom] = object.GetBounds();
  ObjectPtr shadow = std::make_unique<CZR_VyrnObjectShape>();
  const double by = shape.distance;
  shadow->GetPathList().AddRect({left - by, top - by, right + by, bottom + by});
  return shadow;
}

class Results : public testing::Test {
 protected:
  Results() { ZR_DocumentHooks().shadow = GrownBox; }
  ~Results() override { ZR_DocumentHooks() = {}; }

  static std::vector<CutPath> CutPathsOf(const CZR_VyrnObject& object) {
    std::vector<CutPath> paths;
    ZR_CollectCutPaths(object, paths);
    return paths;
  }
};

TEST_F(Results, ShadowsStandForTheirObjectAndFollowIt) {
  CZR_VyrnObjectGroup group;
  CZR_VyrnObject* box = group.AddChild(Box(1, 1, 2, 2));
  ZR_Move(group, 1, 0);
  box->SetShadowSize(0.5);
  box->SetStyle(OutlineStyle::Shadow);
  ExpectBox(group, 1.5, 0.5, 3.5, 2.5);
  ZR_Scale(group, 2, 2);
  ExpectBox(*box, 3, 1, 7, 5);
  const ObjectPtr copy = group.Duplicate(DuplicateFlags::Geometry);
  copy->UpdateTransform();
  ExpectBox(*copy, 3, 1, 7, 5);
  box->SetStyle(OutlineStyle::Blackout);
  ExpectBox(group, 4, 2, 6, 4);
  box->SetStyle(OutlineStyle::Shadow);
  box->SetEffect(std::make_shared<CZR_VyrnPierceSettings>(0.25));
  box->ClearStyle();
  group.UpdateTransform();
  ExpectBox(*box->GetEffectObject(), 3.5, 1.5, 6.5, 4.5);
  EXPECT_EQ(box->GetStyle().value, OutlineStyle::Normal);
  ExpectBox(group, 3.5, 1.5, 6.5, 4.5);
}

TEST_F(Results, BlackoutsAreCutWithoutHoles) {
  const ObjectPtr ring = Box(0, 0, 3, 3);
  ring->GetPathList().AddRect({96, 96, 192, 192});
  EXPECT_EQ(CutPathsOf(*ring).size(), 2u);
  ring->SetStyle(OutlineStyle::Blackout);
  ring->SetStrokeColor(CZR_Color(0xFFu));
  ASSERT_EQ(CutPathsOf(*ring).size(), 1u);
  EXPECT_EQ(CutPathsOf(*ring)[0].color, CZR_Color(0xFFu));
  ring->SetEffect(std::make_shared<CZR_VyrnPierceSettings>());
  EXPECT_EQ(CutPathsOf(*ring).size(), 1u);
  ring->SetCutDrawType(CutDrawType::PrintCutPrint);
  EXPECT_TRUE(CutPathsOf(*ring).empty());
}

TEST_F(Results, PiercingIsEvenOnEveryPath) {
  const auto holes = [](double inches, double step) {
    const ObjectPtr line = Line(0, 0, inches, 0);
    line->SetEffect(std::make_shared<CZR_VyrnPierceSettings>(step));
    std::vector<double> at;
    for (const CutPath& path : CutPathsOf(*line)) {
      EXPECT_TRUE(path.path->pierce);
      for (const CZR_VyrnPathPoint* node : path.path->GetPoints()) at.push_back(std::round(node->position.x));
    }
    return at;
  };
  EXPECT_EQ(holes(1, 0.3), (std::vector<double>{0, 32, 64, 96}));
  EXPECT_EQ(holes(1, 0.51), (std::vector<double>{0, 48, 96}));
  EXPECT_EQ(holes(1, 5), (std::vector<double>{0, 96}));
  EXPECT_EQ(holes(1, 1e-300).size(), 100001u);

  const ObjectPtr box = Box(0, 0, 1, 1);
  box->SetEffect(std::make_shared<CZR_VyrnPierceSettings>(1));
  EXPECT_EQ(CutPathsOf(*box)[0].path->GetPointCount(), 4u);  // none twice
  const ObjectPtr dot = Box(0, 0, 0.1, 0.1);
  dot->SetEffect(std::make_shared<CZR_VyrnPierceSettings>(1));
  ASSERT_EQ(CutPathsOf(*dot).size(), 1u);
  EXPECT_EQ(CutPathsOf(*dot)[0].path->GetPointCount(), 1u);
  EXPECT_TRUE(ZR_HasEffects(*box));
  ZR_RemoveEffects(*box, RenderFlags::Effects);
  EXPECT_TRUE(ZR_HasEffects(*box));
  ZR_RemoveEffects(*box);
  EXPECT_FALSE(CutPathsOf(*box)[0].path->pierce);
}

TEST_F(Results, TextsFindTheirPlaceOnAPath) {
  const ObjectPtr box = Box(0, 0, 1, 1);
  const CZR_VyrnObjectPath closed(box->GetPathList(), {}),
      open(Line(0, 0, 1, 0)->GetPathList(), CZR_Matrix::Scaling(2, 1));
  EXPECT_NEAR(closed.FindDistanceOfPoint({97, 48}), 144, 1e-9);
  EXPECT_EQ(closed.GetPointAtDistance(4 * 96 + 10).at, Point({10, 0}));
  EXPECT_EQ(closed.GetPointAtDistance(96).direction, Point({0, 1}));
  EXPECT_EQ(open.GetPointAtDistance(500).at, Point({191, 0}));
  const CZR_VyrnObjectPath dot(Line(1, 1, 1, 1)->GetPathList(), {});
  EXPECT_FALSE(dot.HasLength());
  EXPECT_EQ(dot.GetPointAtDistance(10).at, Point({106, 96}));
}

TEST_F(Results, PrintersGetFilledAndOpenOutlinesApart) {
  const ObjectPtr shape = Line(0, 0, 1, 0);
  shape->GetPathList().AddEllipse({0, 0, 96, 96});
  std::vector<CZR_VyrnPrintCommands> outlines;
  ZR_BuildPrintCommands(*shape, outlines, {.rotation = 90, .width = 8, .height = 10, .resolution = {300, 300}});
  ASSERT_EQ(outlines.size(), 2u);
  EXPECT_TRUE(outlines[0].IsFilled());
  EXPECT_EQ(outlines[0].GetPoints().size(), 13u);
  EXPECT_FALSE(outlines[1].IsFilled());
  EXPECT_EQ(outlines[1].GetPoints()[1], Point({0, 2700}));
  using Kind = CZR_VyrnPrintCommands::Kind;
  EXPECT_EQ(outlines[1].GetKinds(), (std::vector{Kind::Move, Kind::Line}));
}

TEST_F(Results, ACanvasForgetsTheRotationBefore) {
  CZR_VyrnObjectCanvas canvas;
  CZR_VyrnObject* box = canvas.AddChild(Box(3, 3, 4, 5));
  canvas.ApplyCanvasSettings({.width = 2, .height = 1, .angle = 30});
  canvas.ApplyCanvasSettings({.x = 1, .y = 1, .width = 2, .height = 1, .angle = 90, .useFillColor = false});
  ExpectBox(canvas, 1.5, 0.5, 2.5, 2.5);
  EXPECT_EQ(box->GetFillType().value, FillType::None);
}

class Drawing : public testing::Test {
 protected:
  Drawing() { m_context.CreateSurface(100, 100, SurfaceKind::Argb); }
  unsigned ColorAt(long x, long y) {  // 0xAARRGGBB
    m_context.Flush();
    unsigned pixel = 0;
    std::memcpy(&pixel, m_context.GetPixelData() + y * m_context.GetStride() + x * 4, 4);
    return pixel;
  }
  unsigned DrawnAt(const CZR_VyrnObject& object, DrawFlags flags, long x, long y) {
    m_context.Clear();
    object.Draw(m_context, flags, {});
    return ColorAt(x, y);
  }
  CZR_DrawContext m_context;
};

TEST_F(Drawing, FillsStrokesAndLeavesOut) {
  const ObjectPtr box = Box(0.1, 0.1, 0.9, 0.9);
  box->GetPathList().AddRect({30, 30, 60, 60});
  box->SetFillColor(CZR_Color(0x0000FFu));
  box->SetStrokeColor(CZR_Color(0xFF0000u));
  box->SetStrokeWidth(4);
  const DrawFlags both = DrawFlags::Fill | DrawFlags::Stroke;
  EXPECT_EQ(DrawnAt(*box, both, 20, 20), 0xFFFF0000);
  EXPECT_EQ(DrawnAt(*box, both, 45, 45), 0u);  // a hole
  EXPECT_EQ(DrawnAt(*box, both, 50, 10), 0xFF0000FF);
  EXPECT_EQ(DrawnAt(*box, both | DrawFlags::OnlySelected, 20, 20), 0u);
  EXPECT_EQ(DrawnAt(*box, DrawFlags::Stroke | DrawFlags::CutPreview, 50, 10), 0xFFFF0000);
  box->SetStyle(OutlineStyle::Blackout);
  EXPECT_EQ(DrawnAt(*box, both, 45, 45), 0xFFFF0000);
  box->SetVisible(false);
  EXPECT_EQ(DrawnAt(*box, both, 20, 20), 0u);
  EXPECT_EQ(DrawnAt(*box, both | DrawFlags::Hidden, 20, 20), 0xFFFF0000);
  box->SetVisible(true);
  box->SetDashPattern(std::make_shared<CZR_VyrnStrokePattern>(CZR_VyrnStrokePattern::Lengths{6, 6}));
  EXPECT_EQ(DrawnAt(*box, both, 20, 20), 0u);
}

TEST_F(Drawing, FitsAnObjectIntoTheMiddle) {
  const ObjectPtr box = Box(7, 7, 9, 8);
  ZR_DrawFitted(*box, m_context, {0, 0, 100, 100}, DrawFlags::Fill, {});
  EXPECT_NE(ColorAt(1, 50), 0u);
  EXPECT_NE(ColorAt(98, 27), 0u);
  EXPECT_EQ(ColorAt(50, 23), 0u);
  EXPECT_EQ(ColorAt(50, 77), 0u);
}

TEST_F(Drawing, MarksNodes) {
  const ObjectPtr box = Box(0.2, 0.2, 0.8, 0.8);
  box->GetPathList().GetPath(0)->GetPoints()[2]->selected = true;
  const Point at = box->GetPathList().GetPath(0)->GetPoints()[2]->position;
  EXPECT_EQ(DrawnAt(*box, DrawFlags::Nodes, std::lround(at.x), std::lround(at.y)), 0xFF5555FF);
}

// Most are left out, as nobody would see them.
TEST(Markers, OfThousandsOfObjectsLeaveNoGap) {
  constexpr int kPerRow = 101;  // in 80 pixels
  std::vector<ObjectPtr> boxes;
  std::vector<const CZR_VyrnObject*> all;
  for (int i = 0; i < kPerRow * kPerRow; ++i) {
    const double x = 0.1 + i % kPerRow * 0.8 / kPerRow, y = 0.1 + double(i / kPerRow) * 0.8 / kPerRow;
    all.push_back(boxes.emplace_back(Box(x, y, x + 0.001, y + 0.001)).get());
  }
  CZR_DrawContext context;
  context.CreateSurface(100, 100, SurfaceKind::Argb);
  ZR_DrawNodes(context, all, DrawFlags::None);
  const CZR_Image marks = context.CreateImage();
  for (long y = 10; y < 82; ++y)
    for (long x = 10; x < 82; ++x) ASSERT_EQ(marks.GetAlphaAt(x, y), 255) << x << " " << y;
}

TEST(Job, TakesOnlyWhatBelongsToIt) {
  CZR_VyrnObjectGroup group;
  using List = std::vector<CZR_VyrnObject*>;
  const auto collect = [&group](void (*how)(CZR_VyrnObject&, List&)) {
    List list;
    how(group, list);
    return list;
  };
  CZR_VyrnObject* const plain = group.AddChild(Box(0, 0, 1, 1));
  CZR_VyrnObject* const onlyCut = group.AddChild(Box(1, 0, 2, 1));
  CZR_VyrnObject* const onlyPrinted = group.AddChild(Box(2, 0, 3, 1));
  group.AddChild(Box(3, 0, 4, 1))->SetVisible(false);
  onlyCut->SetCutDrawType(CutDrawType::PrintCutCut);
  onlyPrinted->SetCutDrawType(CutDrawType::PrintCutPrint);
  onlyPrinted->SetStrokeType(StrokeType::None);
  plain->SetFillType(FillType::None);
  EXPECT_EQ(collect(&ZR_CollectCuttable), (List{plain, onlyCut}));
  EXPECT_EQ(collect(&ZR_CollectPrintable), (List{plain, onlyPrinted}));
  EXPECT_EQ(collect(&ZR_CollectStroked), (List{plain, onlyCut}));
  EXPECT_EQ(collect(&ZR_CollectFilled), (List{onlyCut, onlyPrinted}));
  group.SetClipMode(ClipMode::Path);
  EXPECT_EQ(collect(&ZR_CollectPrintable), List{&group});
  group.SetOwn(Attributes::Visible, false);  // as when a member is dragged into a hidden group: it keeps its own value
  EXPECT_EQ(collect(&ZR_CollectPrintable), List{});
  group.SetClipMode(ClipMode::None);
  for (const auto how : {&ZR_CollectCuttable, &ZR_CollectPrintable, &ZR_CollectStroked, &ZR_CollectFilled})
    EXPECT_EQ(collect(how), List{});
}

}  // namespace
