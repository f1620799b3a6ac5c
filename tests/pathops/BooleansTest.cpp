#include "document/objects/Copies.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectShaping.h"
#include "pathops/Booleans.h"

#include <numbers>

#include "core/threads/Stopping.h"
#include "document/DocumentHooks.h"
#include "document/style/VyrnStrokePattern.h"
#include "geometry/Segments.h"
#include "pathops/Crop.h"
#include "pathops/Offset.h"
#include "pathops/PlainShapes.h"
#include "pathops/Simplify.h"
#include "pathops/SweepPolygons.h"
#include "raster/VyrnObjectImage.h"
#include "tests/pathops/Figures.h"
#include "tests/pathops/Verbs.h"
#include "tests/text/Letters.h"

namespace {

TEST(Booleans, RandomPairsFillWhatCairoComposes) {
  std::mt19937 random(1);
  for (int round = 0; round < Rounds(100, 5000); ++round) {
    SCOPED_TRACE(round);
    const ObjectPtr a = RandomShape(random), b = RandomShape(random);
    const ObjectList both{a.get(), b.get()};
    const struct {
      ObjectPtr result;
      std::function<bool(bool, bool)> fills;
    } cases[] = {{ZR_Unite(both, false), std::logical_or()},
                 {ZR_Combine(*a, *b, BoolOp::Intersection, false), std::logical_and()},
                 {ZR_Combine(*a, *b, BoolOp::Union, false), std::logical_or()},
                 {ZR_Combine(*a, *b, BoolOp::Xor, false), std::not_equal_to()},
                 {ZR_Combine(*a, *b, BoolOp::Difference, false), std::greater()},
                 {ZR_Combine(*b, *a, BoolOp::Difference, true), std::less()}};
    const double apart = AreaOf(ZR_Unite({&both[0], 1}, false).get()) + AreaOf(ZR_Unite({&both[1], 1}, false).get());
    ASSERT_NEAR(AreaOf(cases[0].result.get()) + AreaOf(cases[1].result.get()), apart, 3);
    const std::vector<int> inA = Coverage(a.get(), 64), inB = Coverage(b.get(), 64);
    for (const auto& [result, fills] : cases) {
      const std::vector<int> pixels = Coverage(result.get(), 64);
      int wrong = 0;
      for (std::size_t i = 0; i < pixels.size(); ++i) {
        const bool isRim = inA[i] % 255 != 0 || inB[i] % 255 != 0;
        wrong += !isRim && (pixels[i] > 127) != fills(inA[i], inB[i]);
      }
      ASSERT_LE(wrong, 2);  // cairo is off by a pixel now and then where edges cross
    }
  }
}

TEST(Booleans, ManyLinesMakeTheSameAreasAsFew) {
  std::mt19937 random(5);
  for (int i = 0; i < 40; ++i) {
    IntPolygons pair[2];
    for (IntPolygons& polygons : pair) {
      for (int n = 1 + i % 3; n > 0; --n) {
        IntPolygon& polygon = polygons.emplace_back();
        for (int k = 3 + i % 9; k > 0; --k) polygon.emplace_back(random() % 9'000, random() % 9'000);
      }
    }
    for (const BoolOp op : {BoolOp::Intersection, BoolOp::Difference, BoolOp::Xor}) {
      using enum ClipperBridge::Filled;
      const auto few = ClipperBridge::Clip(pair[0], pair[1], op, EvenOdd),
                 many = ZR_CombineBySweep(pair[0], pair[1], op);
      ASSERT_TRUE(few && many);
      const auto others = ClipperBridge::Clip(*few, *many, BoolOp::Xor, EvenOdd);
      EXPECT_LT(ClipperBridge::AreaOf(*others), 1e5) << i << " " << int(op);  // rounded edges, of 8e7
      EXPECT_NEAR(ClipperBridge::AreaOf(*few), ClipperBridge::AreaOf(*many), 1e5) << "holes run the other way round";
    }
  }
}

// Each piece meets only the part of a long outline that runs past it.
TEST(Booleans, PiecesAreCutAsOneByOne) {
  std::mt19937 random(7);
  const ObjectPtr cutter = Circle(300, 300, 250, 120), folder = ZR_NewContainer(ObjectKind::Folder);
  Corners star;
  for (int i = 0; i < 800; ++i) {
    const double angle = i * std::numbers::pi / 400, radius = 60 + double(random() % 4000) / 100;
    star.push_back({300 + radius * std::cos(angle), 300 + radius * std::sin(angle)});
  }
  AddPolygon(*cutter, star);
  for (int i = 0; i < 100; ++i) {
    ZR_Move(*folder->AddChild(RandomShape(random)), i % 10 * 0.625, i / 10 * 0.625);
  }
  for (const BoolOp op : {BoolOp::Difference, BoolOp::Intersection}) {
    const ObjectPtr all = ZR_CombinePieces(*folder, *cutter, op, false, ObjectKind::Folder);
    ASSERT_TRUE(all);
    std::size_t next = 0;
    for (const ObjectPtr& piece : folder->GetChildren()) {
      const ObjectPtr alone = ZR_Combine(*piece, *cutter, op, false);
      if (!alone) continue;
      ASSERT_LT(next, all->GetChildren().size());
      ASSERT_NEAR(AreaOf(all->GetChild(next++)), AreaOf(alone.get()), 0.5) << next;
    }
    EXPECT_EQ(next, all->GetChildren().size());
  }
}

TEST(Booleans, WhatFillsByWindingStaysSolid) {
  const ObjectPtr solid = Rect(0, 0, 100, 100), spot = Rect(10, 10, 20, 20), half = Rect(-10, -10, 50, 110);
  AddPolygon(*solid, {{25, 25}, {75, 25}, {75, 75}, {25, 75}});
  const auto areaOf = [](const ObjectPtr& shape) {
    return shape ? AreaOf(ZR_Unite(std::array{shape.get()}, false).get()) : 0;
  };
  EXPECT_NEAR(areaOf(solid), 7500, 1);
  solid->SetOwn(Attributes::FillRule, FillRule::Winding);
  const std::pair<ObjectPtr, double> cases[] = {
      {solid->Duplicate(DuplicateFlags::Geometry), 10000},
      {ZR_PlainShape(*solid), 10000},
      {ZR_CreateOutlineObject(*solid, RenderFlags::All), 10000},
      {ZR_Combine(*solid, *half, BoolOp::Difference, false), 5000},
      {ZR_Crop(*solid, {0, 0, 50, 100}, true), 5000},
      {ZR_Offset(std::array{solid.get()}, {.distance = 10}), 14400},
      {ZR_Merge(std::array{solid.get(), spot.get()}), 9900},
      {ZR_Merge(std::array{spot.get(), solid.get()}), 9900},
  };
  for (int i = 0; const auto& [result, area] : cases) EXPECT_NEAR(areaOf(result), area, 1) << i++;

  const ObjectPtr corner = OpenLine({{0, 0}, {20, 0}, {20, 10}});
  EXPECT_EQ(areaOf(corner), 0);
  corner->SetOwn(Attributes::FillsOpen, true);
  EXPECT_NEAR(areaOf(corner), 100, 1);
}

// As an imported drawing comes in: a folder of unlike members, and a dashed outline over the same one that is filled.
TEST(Booleans, UnlikeMembersGiveTheLookOfTheFirstAndTwinsCountOnce) {
  for (const ObjectKind kind : {ObjectKind::Folder, ObjectKind::Group}) {
    const ObjectPtr drawing = ZR_NewContainer(kind), strip = Rect(0, 40, 200, 50);
    for (const double left : {0, 0, 100}) {
      CZR_VyrnObject& member = *drawing->AddChild(Rect(left, 0, left + 60, 60));
      const bool isFirst = drawing->GetChildren().size() == 1;
      member.SetFillType(isFirst ? FillType::Color : FillType::None);
      member.SetFillColor(CZR_Color(isFirst ? 0xAA2200u : 0xFFFFFFu));
      member.SetStrokeColor(CZR_Color(isFirst ? 0x0000AAu : 0x00AA00u));
    }
    const ObjectPtr merged = ZR_Merge(std::array{drawing.get()});
    EXPECT_NEAR(AreaOf(merged.get()), 2 * 3600, 1);
    const ObjectPtr excluded = ZR_Combine(*drawing, *strip, BoolOp::Xor, false);
    for (const CZR_VyrnObject* const result : {merged.get(), excluded.get()}) {
      EXPECT_EQ(result->GetOwn(Attributes::FillType), FillType::Color);
      EXPECT_EQ(result->GetOwn(Attributes::FillColor), CZR_Color(0xAA2200u));
      EXPECT_EQ(result->GetOwn(Attributes::StrokeColor), CZR_Color(0x0000AAu));
    }
  }
}

// Two parts side by side, turned, and as far apart as numbers typed by hand leave them.
TEST(Booleans, PartsThatAllButTouchBecomeOne) {
  std::mt19937 random(5);
  for (int round = 0; round < Rounds(300, 5000); ++round) {
    SCOPED_TRACE(round);
    const auto any = [&random](double from, double to) {
      return from + (to - from) * double(random() % 10001) / 10000;
    };
    const double width = any(5, 200), height = any(5, 200), from = any(-100, height - 3),
                 to = any(std::max(from, 0.) + 3, 300);
    const double gap = any(0, kJoinedGap), shared = std::min(height, to) - std::max(0., from);
    const ObjectPtr a = Rect(0, 0, width, height), b = Rect(width + gap, from, width + 50, to);
    const CZR_Matrix turned = CZR_Matrix::Rotation(any(0, 360));
    for (const ObjectPtr& part : {std::ref(a), std::ref(b)}) part->Transform(turned, TransformFlags::Store);
    const ObjectPtr united = ZR_Unite(ObjectList{a.get(), b.get()}, false);
    ASSERT_EQ(united->GetPathCount(), 1);
    ASSERT_NEAR(LengthOf(united.get()), LengthOf(a.get()) + LengthOf(b.get()) - 2 * shared, 0.3);
    ASSERT_NEAR(AreaOf(united.get()), AreaOf(a.get()) + AreaOf(b.get()) + gap * shared, 4);
  }
}

TEST(Booleans, SlitsWithinOneOutlineAndRealGapsStay) {
  const auto plate = [] {
    ObjectPtr hinge = Rect(0, 0, 100, 100);
    for (double x = 10; x < 100; x += 10) hinge->GetPathList().AddRect({x, 10, x + 0.05, 90});
    return hinge;
  };
  const ObjectPtr hinge = plate(), copy = plate(), beside = Rect(100.01, 0, 150, 100), apart = Rect(0, 100.2, 100, 150);
  EXPECT_EQ(ZR_Unite(ObjectList{hinge.get(), beside.get()}, false)->GetPathCount(), 1 + 9);
  EXPECT_EQ(ZR_Unite(ObjectList{hinge.get(), copy.get()}, false)->GetPathCount(), 1 + 9);
  EXPECT_EQ(ZR_Unite(ObjectList{hinge.get(), apart.get()}, false)->GetPathCount(), 2 + 9);
}

TEST(Booleans, WeldLeavesNoHoleThatIsABareStab) {
  const auto weldAround = [](double width, double height) {  // a hole
    Bench bars;
    for (const CZR_DoubleRect& bar : {CZR_DoubleRect{0, 0, 40, 10}, {0, 10 + height, 40, 20}, {0, 5, 10, 15}})
      bars.Add(Rect(bar.left, bar.top, bar.right, bar.bottom));
    bars.Add(Rect(10 + width, 5, 40, 15));
    return WeldObjects(bars.All(), false)->GetPathCount();
  };
  EXPECT_EQ(weldAround(0.3, 0.3), 1);
  EXPECT_EQ(weldAround(2.5, 0.2), 1);
  EXPECT_EQ(weldAround(1, 1), 2);
  EXPECT_EQ(weldAround(20, 0.2), 2) << "a slit";
}

// A ticket that is torn off along short cuts, and its tab. Where an outline crosses itself, a point is left.
TEST(Booleans, WeldKeepsTheNarrowHolesOfAPiece) {
  Bench bench;
  ObjectPtr ticket = Rect(0, 0, 200, 100);
  for (double y = 5; y < 95; y += 10) ticket->GetPathList().AddRect({50, y, 50.3, y + 6});
  ticket->GetPathList().AddRect({20, 20, 20.2, 20.2});
  bench.Add(std::move(ticket));
  bench.Add(Rect(100, 60, 150, 200));
  for (CZR_VyrnObject* const part : bench.All()) part->Transform(CZR_Matrix::Rotation(30), TransformFlags::Store);
  EXPECT_EQ(WeldObjects(bench.All(), false)->GetPathCount(), 1 + 9);
}

TEST(Booleans, LinesAreCutByAreas) {
  constexpr double kPi = std::numbers::pi;
  const ObjectPtr half = Rect(0, -20, 20, 20), circle = Circle(0, 0, 10), level = OpenLine({{-5, 0}, {30, 0}});
  const ObjectPtr loop = OpenLine({{-9, 0}, {-1, 0}, {-1, 6}, {-9, 0}});
  const struct {
    const ObjectPtr& a;
    BoolOp op;
    double length;
  } cases[] = {{circle, BoolOp::LinesDifference, 10 * kPi},
               {level, BoolOp::Difference, 15},
               {level, BoolOp::Intersection, 20},
               {level, BoolOp::Union, 120 + 15},
               {loop, BoolOp::Difference, 24}};
  for (const auto& [a, op, length] : cases) {
    EXPECT_NEAR(LengthOf(ZR_Combine(*a, *half, op, false).get()), length, 0.05) << length;
  }
}

TEST(Offset, CornersAndInsides) {
  const ObjectPtr square = Rect(0, 0, 100, 100), ring = Circle(0, 0, 50, 30), line = OpenLine({{0, 0}, {100, 0}});
  const ObjectPtr patch = Polygon({{0, 0}, {100, 0}, {50, 86.603}});
  constexpr double kPi = std::numbers::pi;
  const struct {
    const ObjectPtr& object;
    CZR_VyrnOffsetParams params;
    double area;
  } cases[] = {{square, {.distance = 10}, 120 * 120},
               {square, {.join = OffsetJoin(5), .distance = 10}, 120 * 120},
               {square, {.join = OffsetJoin::Round, .distance = 10}, 14000 + 100 * kPi},
               {square, {.join = OffsetJoin::Square, .distance = 10}, 14400 - 4 * std::pow(10 * std::sqrt(2) - 10, 2)},
               {square, {.distance = -10}, 80 * 80},
               {square, {.distance = -51}, 0},
               {ring, {.distance = 5}, kPi * (55 * 55 - 25 * 25)},
               {ring, {.distance = 0, .dropInner = true}, kPi * 50 * 50},
               {patch, {.distance = 10, .miterLimit = 1}, std::sqrt(3) / 4 * std::pow(100 + 20 * std::sqrt(3), 2)},
               {line, {.distance = 5}, 1000}};
  for (const auto& [object, params, area] : cases) {
    EXPECT_NEAR(AreaOf(ZR_Offset(ObjectList{object.get()}, params).get()), area, area / 1000) << area;
  }
}

TEST(Offset, ManySmallOnesGrowTogetherWithinAFrame) {
  const ObjectPtr shape = ZR_NewShape();
  const auto addBox = [&shape](double x, double y, double size) {
    AddPolygon(*shape, {{x, y}, {x + size, y}, {x + size, y + size}, {x, y + size}});
  };
  addBox(0, 0, 200);
  addBox(40, 40, 120);
  for (int i = 0; i < 144; ++i) {
    const double x = 60 + i % 12 * 6, y = 60 + i / 12 * 6;
    addBox(x, y, 4);
    addBox(x + 1, y + 1, 2);
  }
  for (const auto& [distance, area] : {std::pair{3., 206 * 206 - 114 * 114 + 76 * 76}, {-3., 194 * 194 - 126 * 126}}) {
    EXPECT_NEAR(AreaOf(ZR_Offset(ObjectList{shape.get()}, {.distance = distance}).get()), area, 1) << distance;
  }
}

TEST(Offset, ARoundOneCoversWhatCairoStrokes) {
  std::mt19937 random(2);
  for (int round = 0; round < Rounds(20, 500); ++round) {
    const auto any = [&random] { return double(random() % 6400) / 100; };
    const ObjectPtr shape = Circle(any(), any(), 12, 6);
    AddPolygon(*shape, {{any(), any() / 3}, {any() / 3, 40 + any() / 3}, {40 + any() / 3, 40 + any() / 3}});
    Corners rough;  // its edges are far shorter than the distance
    for (int i = 0; i < 500; ++i) {
      const double angle = i * std::numbers::pi / 250, radius = 15 + 5 * std::sin(5 * angle) + any() / 200;
      rough.push_back({35 + radius * std::cos(angle), 35 + radius * std::sin(angle)});
    }
    AddPolygon(*shape, rough);
    const ObjectPtr grown = ZR_Offset(ObjectList{shape.get()}, {.join = OffsetJoin::Round, .distance = 3});
    const std::vector<int> expected = Coverage(shape.get(), 70, 6), pixels = Coverage(grown.get(), 70);
    for (std::size_t i = 0; i < pixels.size(); ++i) ASSERT_NEAR(pixels[i], expected[i], 127) << round;
  }
}

TEST(Offset, AShadowGrowsAroundItsObjectAndFollowsIt) {
  ZR_DocumentHooks().shadow = ZR_BuildShadow;
  const ObjectPtr group = ZR_NewContainer(ObjectKind::Group);
  CZR_VyrnObject& ring = *group->AddChild(Circle(0, 0, 50, 30));
  ZR_Move(*group, 1, 0);
  ring.SetShadowSize(0.125);
  ring.SetStyle(OutlineStyle::Shadow);
  ExpectBounds(&ring, {34, -62, 158, 62});
  EXPECT_EQ(ring.GetPathCount(), 2);
  ring.SetStyle(OutlineStyle::ShadowBlackout);
  EXPECT_EQ(ring.GetPathCount(), 1);
  ZR_Scale(*group, 2, 1);
  ExpectBounds(&ring, {68, -62, 316, 62}, 0.2);
  ring.BuildResults();  // as after loading
  ExpectBounds(&ring, {68, -62, 316, 62}, 0.2);

  CZR_VyrnObjectUtilsOffset offset(ObjectList{group.get()});
  offset.OffsetEach({.distance = 8});
  offset.ApplyEach();
  EXPECT_EQ(ring.GetStyle().value, OutlineStyle::Normal);
  ExpectBounds(&ring, {60, -70, 324, 70}, 0.3);
}

// Wherever the user has stopped a preview, the next one is whole.
TEST(Offset, IsMadeAfterAStoppedOne) {
  const ObjectPtr box = ZR_NewShape();
  box->GetPathList().AddRect({0, 0, 96, 96});
  CZR_VyrnObjectUtilsOffset offset(ObjectList{box.get()});
  int asked = 0;
  for (bool isStopped = true; isStopped; ++asked) {
    isStopped = false;
    try {
      const StopScope scope([patience = asked]() mutable { return patience-- <= 0; });
      offset.Run({.distance = 10});
    } catch (const WorkStopped&) {
      isStopped = true;
    }
    EXPECT_TRUE(offset.Run({.distance = 10})) << asked;
    offset.Run({.distance = 10, .dropInner = true});  // so that the next one is read anew
  }
  EXPECT_GT(asked, 1);
}

TEST(Offset, TheShadowOfALetterKeepsItsWidth) {
  ZR_DocumentHooks().shadow = ZR_BuildShadow;
  const ObjectPtr text = ZR_MakeText("H", {.font = InstalledFont(), .size = 3}, TextKind::Straight);
  text->SetShadowSize(0.125);
  text->SetStyle(OutlineStyle::Shadow);
  for (const double factor : {1, 2}) {
    ZR_Scale(*text, factor, 1);
    text->RebuildEffects();
    const auto [left, top, right, bottom] = text->GetChild(0)->GetPathList().GetCurveBounds();
    ExpectBounds(text.get(), {left - 12, top - 12, right + 12, bottom + 12});
  }
}

TEST(Offset, PicturesCountByWhatIsDarkInThem) {
  CZR_Image image(40, 40, 32);  // black, and clear but for a square
  image.SetHasAlpha(true);
  for (int i = 0; i < 400; ++i) image.GetPixelAddress(10 + i % 20, 10 + i / 20)[3] = 255;
  CZR_VyrnObjectImage picture;
  picture.SetImage(image);
  ZR_Scale(picture, 2, 2);
  EXPECT_FALSE(ZR_Offset(ObjectList{&picture}, {}));
  ExpectBounds(ZR_Offset(ObjectList{&picture}, {.distance = 5, .traceImages = ImageTracing{}}).get(), {15, 15, 65, 65});
}

TEST(Offset, EachDashOfAStrokeBecomesABand) {
  Bench bench;
  CZR_VyrnObject& line = *bench.Add(OpenLine({{0, 0}, {100, 0}}));
  line.SetStrokeWidth(2);
  line.SetStrokeColor(CZR_Color(StandardColor::Red));
  line.SetDashPattern(std::make_shared<CZR_VyrnStrokePattern>(CZR_VyrnStrokePattern::Lengths{5, 5}));
  const std::size_t dashes = ZR_BuildDashes(line)->GetPathCount();
  ZR_StrokesToPaths(bench.All());
  const CZR_VyrnObject& band = *bench.All()[0];
  EXPECT_GT(dashes, 1);
  EXPECT_EQ(band.GetPathCount(), dashes);
  EXPECT_EQ(band.GetFillColor().value, CZR_Color(StandardColor::Red));
  EXPECT_FALSE(band.GetDashPattern().value || ZR_HasVisibleStroke(band));
}

TEST(Offset, WhatAShapeFillsStaysBesideItsStroke) {
  Bench bench;
  bench.Add(Rect(0, 0, 10, 10), "filled")->SetStrokeType(StrokeType::None);
  bench.Add(Rect(0, 0, 10, 10), "lined");
  ZR_StrokesToPaths(bench.All());
  EXPECT_EQ(Tree(*bench.folder), "{filled,lined,lined (stroke)}");
}

TEST(Simplify, AWeldedWordKeepsItsHolesAndCorners) {
  Bench word;
  const CZR_DoubleRect box =
      word.Add(ZR_MakeText("Badge", {.font = InstalledFont(), .size = 2}, TextKind::Straight))->GetBounds();
  word.Add(Rect(box.left - 9, box.bottom - 45, box.right + 9, box.bottom + 9));
  const ObjectPtr exact = ZR_Unite(word.All(), false), simple = ZR_Unite(word.All(), true);
  ASSERT_EQ(simple->GetPathCount(), exact->GetPathCount());
  EXPECT_GE(simple->GetPathCount(), 7);
  EXPECT_LT(simple->GetPathList().GetNodeCount() * 5, exact->GetPathList().GetNodeCount());
  for (const auto& [from, to] : {std::pair(&exact, &simple), std::pair(&simple, &exact)}) {
    for (const CZR_VyrnPath* path : PathsOf(from->get())) {
      EXPECT_TRUE(path->IsClosed());
      for (const Point at : path->Flatten({.step = 2, .apart = 0})) {
        ASSERT_TRUE((*to)->GetPathList().FindNearestHit(at, 0.2)) << at.x << ", " << at.y;
      }
    }
  }
  EXPECT_LT(ZR_Unite(word.All(), Smoothing(2.0))->GetPathList().GetNodeCount(), simple->GetPathList().GetNodeCount());

  for (const auto& [side, tolerance] : {std::pair(100., 0.), std::pair(100., 0.1), std::pair(2., 0.1)}) {
    const ObjectPtr rect = Rect(0, 0, side, side / 3);
    EXPECT_EQ(ZR_PlanSimplifying(ObjectList{rect.get()}, tolerance).GetCount(), 0) << "there would be an empty undo";
    ZR_Simplify(ObjectList{rect.get()}, tolerance);
    EXPECT_EQ(rect->GetPathList().GetPointCount(), 5) << side;
    EXPECT_NEAR(AreaOf(rect.get()), side * side / 3, 0.001);
  }
}

// The curve has one node less than the lines, but two handles.
TEST(Simplify, AFewLinesBecomeACurve) {
  std::vector<Point> bow;
  for (const double angle : {0.0, 0.3, 0.6, 0.9}) bow.push_back({50 * std::cos(angle), 50 * std::sin(angle)});
  const ObjectPtr line = OpenLine(bow);
  ZR_Simplify(ObjectList{line.get()}, 1);
  EXPECT_EQ(line->GetPathList().GetNodeCount(), 2u);
}

TEST(Simplify, NoCurveGetsMoreNodesThanItNeeds) {
  for (const int pieces : {1, 2, 5}) {  // of each quarter
    const ObjectPtr circle = ZR_NewShape();
    CZR_VyrnPathList& paths = circle->GetPathList();
    OutlineSegments outline;
    for (const auto& [curve, isCurve] : ZR_GetSegments(paths.AddCircle({-50, -50, 50, 50}))) {
      for (double k = 0; k < pieces; ++k) outline.push_back({curve.Piece(k / pieces, (k + 1) / pieces), true});
    }
    paths.Clear();
    paths.AddPath(ZR_MakePath(outline)).Close();
    ZR_Simplify(ObjectList{circle.get()}, 0.1);
    EXPECT_TRUE(paths.GetPath(0)->IsClosed());
    EXPECT_LE(paths.GetNodeCount(), 4u) << pieces;
    for (const Point at : paths.GetPath(0)->Flatten({.step = 1, .apart = 0})) EXPECT_NEAR(ZR_Length(at), 50, 0.1);
  }
}

}  // namespace
