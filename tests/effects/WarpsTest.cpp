/*
 * Checks warps as bare maps from point to point and as effects on real objects. Settings and a box
 * go into ZR_MakeWarp, whose map the first tests ask directly. The Fx tests select objects on an
 * EffectPage, make the warp for the bounds that CZR_VyrnFx reports, and look at what then lies on
 * the page. There the order counts: Compute, CreateResultGroup where the preview is wanted,
 * RefitResults, Apply. 96 units make an inch, and y runs down.
 */
#include <gtest/gtest.h>

#include "document/objects/ObjectShaping.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/TreeDrawing.h"
#include "document/verbs/Grouping.h"
#include "draw/VyrnGradient.h"
#include "effects/Arch.h"
#include "effects/BridgeWarp.h"
#include "effects/Bulge.h"
#include "effects/Extrude.h"
#include "effects/VyrnFx.h"
#include "effects/Warps.h"
#include "effects/Wrapper.h"
#include "geometry/bezier/CubicBezier.h"
#include "raster/VyrnObjectImage.h"
#include "tests/document/undo/ExactCodec.h"
#include "tests/effects/Shapes.h"
#include "tests/text/Letters.h"

namespace {

using Arch = CZR_VyrnFxArchSettings;
using Barrel = CZR_VyrnFxBarrelDistortionSettings;
using Bridge = CZR_VyrnFxBridgeWarpSettings;
using Bulge = CZR_VyrnFxBulgeSettings;
using Can = CZR_VyrnFxTunaCanSettings;
using Crawl = CZR_VyrnFxTitleCrawlSettings;
using Cup = CZR_VyrnFxWrapperSettings;
using Edge = CZR_VyrnFxRandomEdgeSettings;
using Sphere = CZR_VyrnFxSphericalMapSettings;
using Turn = CZR_VyrnFx3dRotateSettings;
using Wave = CZR_VyrnFxWaveSettings;
using std::numbers::pi;

constexpr CZR_DoubleRect kWide{0, 0, 192, 96}, kSquare{0, 0, 192, 192};

PointMap MapOf(const auto& settings, const CZR_DoubleRect& box = kWide) { return ZR_MakeWarp(settings, box).map; }

using MakeWarp = std::function<Warp(const CZR_DoubleRect&)>;
// The source's bounds are only known once CZR_VyrnFx has the selection, so the box comes later
// than the settings. These are captured by value, since callers pass temporaries that are gone
// when the maker runs.
MakeWarp With(const auto& settings) {
  return [settings](const CZR_DoubleRect& box) { return ZR_MakeWarp(settings, box); };
}

// The warp is made for the bounds that the same CZR_VyrnFx reports. After a fault neither the
// refit nor Apply runs, and the page keeps its objects, which RefusesWhatHasNoImage checks.
Fx::Fault Apply(EffectPage& page, const MakeWarp& make) {
  CZR_VyrnFx fx(page.GetSelected());
  const Fx::Fault fault = fx.Compute(make(fx.GetSourceBounds()));
  if (fault == Fx::Fault::None && fx.RefitResults()) fx.Apply();
  return fault;
}

}  // namespace

TEST(Warps, PutPointsWhereTheyBelong) {
  // The default arch is an ellipse with half axes of 144 and 96 around (96, 96): the baseline's
  // middle goes to 96 - 96 = 0, and 10 above it to -10. With Arch{3, 3} the circle is 288 pi
  // round, so 72 pi is a quarter of it and 432 pi one and a half turns, which end at the bottom,
  // 96 + 144 + 10 = 250.
  const struct {
    const char* what;
    // A bulge shifts the edge's middle by the full 48, a point half way to the centre line by 24,
    // and the corners not at all. The wave whose box starts at x = 7 still reaches its full 48 at
    // x = 24: it is counted from the page's origin, not from the box. A bridge is resized around
    // the box's centre, so 4 by 1.5 inches start at 96 - 192 = -96 and 48 - 72 = -24.
    PointMap map;
    // Turn{60} shrinks the 48 above the centre to 24. With perspective 100 that edge comes 41.57
    // nearer to an eye 96 away: 24 * 96 / (96 - 41.57) = 42.33. Turning by x first takes a point
    // below the centre into depth and then to the side; y first would end at the centre. The crawl
    // scales both distances from the centre by 1 / (1 - dy / 288): 96 above gives 0.75, 96 below
    // 1.5.
    Point from, to;
    double within = 0.01;
  } cases[] = {
      {"arch, top", MapOf(Arch{}), {96, 96}, {96, 0}},
      {"arch, above", MapOf(Arch{}), {96, 86}, {96, -10}},
      {"arch, a quarter right", MapOf(Arch{3, 3}), {96 + 72 * pi, 96}, {240, 96}, 0.1},
      {"arch, a quarter left, above", MapOf(Arch{3, 3}), {96 - 72 * pi, 86}, {-58, 96}, 0.1},
      {"arch, once around and a half", MapOf(Arch{3, 3}), {96 + 432 * pi, 86}, {96, 250}, 0.3},
      {"arch, offset", MapOf(Arch{.offset = 0.5}), {96, 96}, {96, -48}},
      {"arch, inside", MapOf(Arch{.alignment = Arch::Inside}), {96, 0}, {96, 0}},
      {"arch, right", MapOf(Arch{.position = Arch::Right}), {96, 86}, {250, 96}},
      {"arch, bottom reads on", MapOf(Arch{3, 3, 0, Arch::Bottom}), {96 + 72 * pi, 10}, {250, 96}, 0.1},
      {"bulge, edge", MapOf(Bulge{{{0.5}}}), {96, 0}, {96, -48}},
      {"bulge, half way", MapOf(Bulge{{{0.5}}}), {96, 24}, {96, 0}},
      {"bulge, corner", MapOf(Bulge{{{0.5}}}), {0, 0}, {0, 0}},
      {"bulge, pointed", MapOf(Bulge{{{0.5, 100. / 3}}}), {48, 0}, {48, -36}},
      {"bulge, right", MapOf(Bulge{{}, {{}, {-0.25}}}), {192, 48}, {168, 48}},
      {"wave, down", MapOf(Wave{1, 0.5}, {7, 0, 99, 9}), {24, 0}, {24, 48}},
      {"wave, up", MapOf(Wave{1, 0.5}), {72, 0}, {72, -48}},
      {"can, front", MapOf(Can{}), {96, 0}, {96, 25.005}},
      {"can, side", MapOf(Can{}), {96 + 72 * pi, 0}, {240, 0}},
      {"sphere, side", MapOf(Sphere{100}, kSquare), {96, 0}, {96, 95}},
      {"sphere, quarter", MapOf(Sphere{-100}, kSquare), {48, 0}, {95, 27}},
      {"sphere, corner", MapOf(Sphere{-100}, kSquare), {0, 0}, {95, 95}},
      {"barrel, side", MapOf(Barrel{50}), {0, 48}, {23.5, 48}},
      {"barrel, corner", MapOf(Barrel{-100}), {0, 0}, {47, 47}},
      {"barrel, thin", MapOf(Barrel{100}, {0, 0, 192, 0.5}), {0, 0.25}, {-2, 0.25}},
      {"turn, x", MapOf(Turn{60}), {0, 0}, {0, 24}},
      {"turn, y", MapOf(Turn{0, 180}), {0, 0}, {192, 0}},
      {"turn, z", MapOf(Turn{0, 0, 90}), {106, 48}, {96, 58}},
      {"turn, x before y", MapOf(Turn{90, 90}), {96, 58}, {106, 48}},
      {"turn, near", MapOf(Turn{60, 0, 0, 100}), {96, 0}, {96, 48 - 42.33}},
      {"turn, far", MapOf(Turn{60, 0, 0, 50}), {96, 96}, {96, 48 + 19.73}},
      {"crawl, above", MapOf(Crawl{}), {144, -48}, {132, -24}},
      {"crawl, below", MapOf(Crawl{}), {144, 144}, {168, 192}},
      {"edge of one", MapOf(Edge{1.9}), {10, 10}, {7, 7}},
      {"edge of none", MapOf(Edge{0.5}), {10, 10}, {10, 10}},
      {"bridge", MapOf(Bridge{0, 0.1, 2, 1}), {48, 48}, {48, 44.39}},
      {"bridge, resized", MapOf(Bridge{0, 0, 4, 1.5}), {0, 0}, {-96, -24}},
      {"bridge, down", MapOf(Bridge{-0.25, 0, 2, 1}), {96, 0}, {96, 24}},
      {"bridge, long roof", MapOf(Bridge{0.5, 0, 40, 1, true}, {0, 0, 3840, 96}), {480, 0}, {480, -12}},
      {"cylinder", MapOf(Cup{3, 3, 2, true, 1, 0, 2, 1}), {106, 58}, {116, 10}},
      {"cup, top of the side", MapOf(Cup{}), {96 + 90 * pi, 48 - 108}, {324, 540 - 648 * std::cos(pi / 6)}},
      {"cup, upside down", MapOf(Cup{1.5, 2.25}), {96 + 90 * pi, 48 + 108}, {324, 648 * std::cos(pi / 6) - 540}},
      {"cast, top", ZR_MakeProjection(CZR_VyrnFxCastShadowSettings{}, kWide), {96, 0}, {32, 64}},
      {"cast, base", ZR_MakeProjection(CZR_VyrnFxCastShadowSettings{}, kWide), {7, 96}, {7, 96}},
      {"cast, folded", ZR_MakeProjection(CZR_VyrnFxCastShadowSettings{.lightZ = -2}, kWide), {96, 0}, {32, 128}},
      {"extrude", ZR_MakeProjection(CZR_VyrnFxExtrudeParams{}, kWide), {1, 0}, {49, 48}},
      {"extrude, vanishing", ZR_MakeProjection(CZR_VyrnFxExtrudeParams{9, -0.5, 5, 1, true}, kWide), {}, {480, 0}},
  };
  // The cup's length is measured half way up, at radius 540 from the cone's tip, so 90 pi is an
  // angle of pi / 6, and the top edge lies 108 further out at 648. Edge{1.9} counts as one whole
  // step, which leaves the single offset -3; 0.5 counts as none, and the point stays.
  for (const auto& [what, map, from, to, within] : cases) {
    const Point found = map(from);
    EXPECT_TRUE(ZR_IsNear(found, to, within)) << what << ": " << found.x << ", " << found.y;
  }
}

// Both coordinates go into one set, so 2000 draws have to show the ten offsets from -3 to 6 and
// nothing else. Two maps of equal settings must differ: if offsets are drawn evenly, both
// coordinates agree once in 100, about 10 times in 1000, far below the limit.
TEST(Warps, RandomEdgeLeansRightAndDownAndDiffersEachTime) {
  const PointMap first = MapOf(Edge{}), second = MapOf(Edge{});
  std::set<double> offsets;
  int same = 0;
  for (int i = 0; i < 1000; ++i) {
    const Point moved = first({});
    offsets.insert({moved.x, moved.y});
    same += moved == second({});
  }
  EXPECT_EQ(offsets, (std::set<double>{-3, -2, -1, 0, 1, 2, 3, 4, 5, 6}));
  EXPECT_LT(same, 100);
}

TEST(Warps, SyncedBridgeArcsHaveOneCentre) {
  for (const double top : {0.25, -0.25}) {
    Bridge bridge{top, 0, 2, 1};
    // The bottom offset is derived from the top one and the box, so this comes before the warp is
    // made.
    bridge.SyncBottomOffset(kWide);
    const Warp warp = ZR_MakeWarp(bridge, kWide);
    warp.guide->RecomputeBounds();
    const auto circles = warp.guide->GetPaths();
    EXPECT_TRUE(ZR_IsNear(circles[0]->GetCurveBounds().Center(), circles[1]->GetCurveBounds().Center(), 1e-6)) << top;
  }
}

TEST(Warps, TheWrappersTemplateFitsTheCup) {
  // A cone needs a slant longer than half the difference of the diameters: 0.6 against (3.5 - 2.5)
  // / 2 = 0.5 just passes. At 3.000001 against 3 the tip is some 12 million inches away, so the
  // arcs are almost straight.
  for (const Cup& cup : {Cup{3.5, 2.5, 4}, Cup{2.5, 3.5, 4}, Cup{3, 3, 4}, Cup{3.5, 2.5, 0.6}, Cup{3.000001, 3, 4}}) {
    SCOPED_TRACE(testing::Message() << cup.topDiameter << " " << cup.bottomDiameter << " " << cup.slantHeight);
    const Warp warp = ZR_MakeWarp(cup, kWide);
    std::vector<double> sides{0};  // top, right, bottom, left
    bool wasCurve = true;
    for (const auto& [start, control1, control2, end] : warp.guide->GetPath(0)->GetSegments()) {
      // A new side starts unless this curve continues the one before, so an arc of several curves
      // adds up to one side, while a straight line is a side of its own. The first segment fills
      // the side that is already there, as its length is still 0.
      if (sides.back() > 0 && !(wasCurve && control1)) sides.push_back(0);
      wasCurve = control1;
      const Point a = start->position, b = end->position;
      sides.back() +=
          control1 ? CZR_CubicBezier{a, control1->position, control2->position, b}.GetLength() : ZR_Distance(a, b);
    }
    const double expected[] = {cup.topDiameter * pi, cup.slantHeight, cup.bottomDiameter * pi, cup.slantHeight};
    ASSERT_EQ(sides.size(), 4u);
    for (int i = 0; i < 4; ++i) EXPECT_NEAR(sides[i] / 96, expected[i], expected[i] / 1000) << i;
  }
}

TEST(Translating, CutsLinesByTheirLengthAndLoopsToo) {
  const auto count = [](const std::function<void(CZR_VyrnPathList&)>& draw) {
    CZR_VyrnPathList source, target;
    source.MoveTo(PathEnd::Open, 0, 0);
    draw(source);
    source.EndPath(PathEnd::Open);
    EXPECT_TRUE(ZR_TranslatePaths(
        source, [](Point at) { return at; }, target));
    return target.GetNodeCount() - 1;
  };
  EXPECT_EQ(count([](auto& paths) { paths.LineTo(10, 0); }), 8u);
  EXPECT_EQ(count([](auto& paths) { paths.LineTo(2, 0); }), 2u);
  EXPECT_EQ(count([](auto& paths) { paths.CurveTo(1, 0, 2, 0, 3, 0); }), 2u);
  // The loop ends where it starts, so the distance between its ends is 0; only the length along it
  // leads to these cuts.
  EXPECT_GT(count([](auto& paths) { paths.CurveTo(100, 0, 0, 100, 0, 0); }), 50u);
}

TEST(Fx, NeutralValuesGiveBackTheSource) {
  const MakeWarp warps[] = {
      With(Bulge{}), With(Wave{0}), With(Turn{}), With(Barrel{0}), With(Bridge{0, 0, 2, 1}), With(Cup{3, 3, 2, false})};
  for (const MakeWarp& make : warps) {
    SCOPED_TRACE(&make - warps);
    EffectPage page;
    ObjectPtr shape = MakeRing({148, 148}, 48);
    shape->GetPathList().AddRect({220, 110, 292, 180});
    // Copied before the effect runs, since applying it puts the result in the object's place.
    const ObjectPtr source = ZR_CopyAsSeen(page.Select(std::move(shape)));
    ASSERT_EQ(Apply(page, make), Fx::Fault::None);
    const PieceList pieces = ZR_GetPieces(page.Get().GetRoot());
    ASSERT_EQ(pieces.size(), 1u);
    // Measured both ways: from the result to the source alone, a lost hole or rectangle would go
    // unnoticed, and from the source to the result alone, an added path would.
    for (const auto& [from, to] : {std::pair{pieces[0], &std::as_const(*source)}, {source.get(), pieces[0]}}) {
      for (const auto& path : from->GetPathList().GetPaths())
        for (const Point at : path->Flatten({.step = 1, .splitLines = true}))
          ASSERT_LT(to->GetPathList().FindNearestHit(at)->distance, 0.3);
    }
  }
}

TEST(Fx, GradientsAreBentAsTheirShapesAre) {
  const CZR_Matrix turned = CZR_Matrix::Multiply(CZR_Matrix::Rotation(90), CZR_Matrix::Translation(0, 300));
  EffectPage page;
  ObjectPtr group = ZR_NewContainer(ObjectKind::Group);
  CZR_VyrnObject& box = *group->AddChild(MakeBox({100, 100, 196, 148}));
  box.SetFillType(FillType::Gradient);
  ZR_Move(box, 0.5, 0);
  ZR_FitGradient(box, std::make_shared<CZR_VyrnGradient>(), nullptr);
  // Moves the group back by what the box was moved inside it, so the box lies at 100 to 196 again,
  // though its gradient was fitted under another transform.
  ZR_Move(page.Select(std::move(group)), -0.5, 0);
  // The identity comes first and changes no position, so the second round, which bends the result
  // of the first, still starts from the same two points.
  for (const CZR_Matrix& matrix : {CZR_Matrix(), turned}) {
    ASSERT_EQ(
        Apply(page, [&](const auto&) { return Warp{.map = [&](Point at) { return matrix.TransformPoint(at); }}; }),
        Fx::Fault::None);
    const PieceList pieces = ZR_GetPieces(page.Get().GetRoot());
    const auto gradient = pieces.at(0)->GetGradient().value;
    for (const GradientPoints& points : {gradient->m_base, gradient->m_displayed}) {
      EXPECT_LT(ZR_Distance(points.start, matrix.TransformPoint({100, 124})), 0.5);
      EXPECT_LT(ZR_Distance(points.end, matrix.TransformPoint({196, 124})), 0.5);
    }
  }
}

// What is one colour stays one, also where the shape is squeezed and skewed.
TEST(Fx, GradientsAskewAreSkewedWithTheirShapes) {
  const CZR_Matrix skewed = CZR_Matrix::Affine(2, 0.5, 0, 0.5, 10, 20);
  EffectPage page;
  CZR_VyrnObject& box = page.Select(MakeBox({100, 100, 196, 148}));
  box.SetFillType(FillType::Gradient);
  ZR_FitGradient(box, std::make_shared<CZR_VyrnGradient>(), nullptr);
  ZR_SetGradientLine(box, {1, 1}, {2, 1.5});
  // Projects the point on the line from start to end: 0 at the start, 1 at the end, and equal for
  // points straight across the line, which share a colour.
  const auto shareAt = [](const CZR_VyrnGradient& gradient, Point at) {
    const Point from = gradient.m_displayed.start, run = gradient.m_displayed.end - from;
    return ZR_Dot(at - from, run) / ZR_Dot(run, run);
  };
  const GradientPtr before = box.GetGradient().value;
  const auto squeeze = [&](const auto&) { return Warp{.map = [&](Point at) { return skewed.TransformPoint(at); }}; };
  ASSERT_EQ(Apply(page, squeeze), Fx::Fault::None);
  const GradientPtr after = ZR_GetPieces(page.Get().GetRoot()).at(0)->GetGradient().value;
  // The share is linear in the position, so three corners that are not on one line already fix it
  // everywhere; the fourth point lies inside the box.
  for (const Point at : {Point{100, 100}, {196, 100}, {100, 148}, {150, 120}})
    EXPECT_NEAR(shareAt(*after, skewed.TransformPoint(at)), shareAt(*before, at), 1e-3) << at.x;
}

TEST(Fx, ResultsKeepLookStackingAndHolesAndLieWhereThePreviewShowedThem) {
  const MakeWarp warps[] = {With(Wave{0.5, 0.2}), With(Arch{6, 6}), With(Cup{4, 3, 4, false}), With(Barrel{30})};
  for (const MakeWarp& make : warps) {
    SCOPED_TRACE(&make - warps);
    EffectPage page;
    ObjectPtr made = ZR_NewContainer(ObjectKind::Group);
    // The centres are 50 apart and the radius is 40, so the rings overlap and their stacking
    // matters. The shift gives each its own colour byte: 0xFF, 0xFF00, 0xFF0000.
    for (const unsigned i : {0, 1, 2}) made->AddChild(MakeRing({100. + 50 * i, 100}, 40, 0xFF << 8 * i));
    CZR_VyrnObject& group = *page.Get().AddObject(std::move(made));
    ZR_Rotate(group, 25);
    ZR_SetSize(group, 3, 2);
    // Selected out of order; the results still have to come in stacking order.
    for (const std::size_t i : {2, 0, 1}) page.Get().GetSelection().Add(*group.GetChild(i));

    CZR_VyrnFx fx(page.GetSelected());
    ASSERT_EQ(fx.Compute(make(fx.GetSourceBounds())), Fx::Fault::None);
    // Taken before the refit, so that the final curves are held against what was computed.
    const ObjectPtr preview = fx.CreateResultGroup();
    fx.RefitResults();
    fx.Apply();
    page.Get().GetRoot().UpdateTransform();

    ASSERT_EQ(page.Get().GetRoot().GetChildren().size(), 1u) << "an emptied group is left";
    const PieceList pieces = ZR_GetPieces(page.Get().GetRoot());
    ASSERT_EQ(pieces.size(), 3u);
    for (const unsigned i : {0, 1, 2}) {
      EXPECT_EQ(pieces[i]->GetFillColor().value.GetPacked() & 0xFFFFFF, 0xFFu << 8 * i);
      EXPECT_TRUE(ZR_IsNear(pieces[i]->GetBounds().Center(), preview->GetChild(i)->GetBounds().Center(), 0.3));
      EXPECT_NEAR(AreaOf(pieces[i]) / AreaOf(preview->GetChild(i)), 1, 0.01);
      ASSERT_EQ(pieces[i]->GetPathList().GetPaths().size(), 2u);
      EXPECT_TRUE(pieces[i]->GetPathList().GetPath(1)->IsClosed());
      EXPECT_LT(pieces[i]->GetPathList().GetNodeCount(), 60u);
    }
  }
}

TEST(Fx, WordsBecomeAFewCurvesALetterWithTheirHoles) {
  ExactCodec::Install();
  const MakeWarp warps[] = {With(Wave{0.5, 0.2}), With(Arch{6, 6}), With(Bulge{{{0.5}}}), With(Barrel{30})};
  for (const MakeWarp& make : warps) {
    for (const TextKind kind : {TextKind::Straight, TextKind::OnPath}) {
      SCOPED_TRACE(testing::Message() << &make - warps << " " << int(kind));
      EffectPage page;
      if (kind == TextKind::OnPath)
        ZR_AttachTextToPath(page.Get(), *page.Get().AddObject(MakeBox({96, 96, 960, 960})), {});
      ZR_TextStyle().font = InstalledFont();
      ZR_TypeText(page.Get(), "Bo x", kind);
      ASSERT_EQ(Apply(page, make), Fx::Fault::None);

      std::vector<std::size_t> paths;
      page.Get().GetRoot().Walk([&](const CZR_VyrnObject& each) {
        if (each.IsRoot() || each.GetKind() == ObjectKind::Group) return;
        EXPECT_EQ(each.GetKind(), ObjectKind::Shape);
        EXPECT_LT(each.GetPathList().GetNodeCount(), 70u);
        paths.push_back(each.GetPathList().GetPaths().size());
      });
      // The B has two holes and the o has one; the space leaves nothing, and neither does the box
      // that the text ran along.
      EXPECT_THAT(paths, testing::ElementsAre(3, 2, 1));
    }
  }
}

TEST(Fx, WhatClipsGoesOnClippingAndPicturesStay) {
  const auto describe = [](const CZR_VyrnObject& top) {
    std::string kinds;
    top.Walk([&](const CZR_VyrnObject& each) {
      if (!each.IsGroup()) kinds += each.GetKind() == ObjectKind::Image ? "p" : "s";
      if (ZR_IsClipping(each)) kinds += " clip of " + std::to_string(each.GetChildren().size()) + ":";
    });
    return kinds;
  };
  for (const MakeWarp& make : {With(Wave{0.5, 0.2}), With(Barrel{30})}) {
    EffectPage page;
    for (const bool hasPicture : {true, false}) {
      auto picture = std::make_unique<CZR_VyrnObjectImage>();
      picture->SetImage(CZR_Image(96, 96, 24));
      ObjectPtr group = ZR_NewContainer(ObjectKind::Group), window = ZR_NewContainer(ObjectKind::Group);
      group->AddChild(hasPicture ? ObjectPtr(std::move(picture)) : MakeBox({0, 0, 96, 96}));
      for (const double x : {30, 60}) window->AddChild(MakeRing({x, 48}, 20));
      group->AddChild(std::move(window));
      group->SetOwn(Attributes::ClipMode, ClipMode::Path);
      page.Select(std::move(group));
    }
    const CZR_VyrnObject& window = *page.Get().GetRoot().GetChild(0)->GetChild(1);
    // Kept by value, as applying the effect may replace objects; the window over the picture must
    // not move at all.
    const CZR_DoubleRect before = window.GetBounds();

    CZR_VyrnFx fx(page.GetSelected());
    ASSERT_EQ(fx.Compute(make(fx.GetSourceBounds())), Fx::Fault::None);
    EXPECT_EQ(describe(*fx.CreateResultGroup()), " clip of 2:pss clip of 2:sss");
    fx.RefitResults();
    fx.Apply();
    ASSERT_EQ(describe(page.Get().GetRoot()), " clip of 2:pss clip of 2:sss");
    EXPECT_EQ(page.Get().GetRoot().GetChild(0)->GetChild(1)->GetBounds(), before);
  }
}

TEST(Fx, ARandomEdgeDoesNotCrossItself) {
  EffectPage page;
  ObjectPtr shape = MakeBox({96, 96, 192, 192});
  shape->GetPathList().MoveTo(PathEnd::Open, 96, 300);
  shape->GetPathList().LineTo(192, 300);
  shape->GetPathList().EndPath(PathEnd::Open);
  page.Select(std::move(shape));
  ASSERT_EQ(Apply(page, With(Edge{})), Fx::Fault::None);

  std::vector<std::pair<Point, Point>> edges;
  int open = 0;
  for (const auto& path : page.Get().GetRoot().GetChild(0)->GetPathList().GetPaths()) {
    open += !path->IsClosed();
    const std::vector<Point> line = path->IsClosed() ? path->Flatten({.step = 0.5, .apart = 0}) : std::vector<Point>{};
    for (std::size_t i = 1; i < line.size(); ++i) edges.emplace_back(line[i - 1], line[i]);
  }
  // Its ends lie clearly on both sides of the other's line: curves that are fitted side by side may touch.
  constexpr double kClearly = 0.5;
  const auto straddles = [](const auto& edge, const auto& other) {
    // A unit vector, which makes each cross product the signed distance from the other's line.
    // Neighbours share a point, whose distance is 0, so they do not count as crossing.
    const Point along = (other.second - other.first) * (1 / ZR_Distance(other.first, other.second));
    const double from = ZR_Cross(along, edge.first - other.first), to = ZR_Cross(along, edge.second - other.first);
    return std::min(from, to) < -kClearly && std::max(from, to) > kClearly;
  };
  for (const auto& a : edges)
    ASSERT_TRUE(std::ranges::none_of(edges, [&](const auto& b) { return straddles(a, b) && straddles(b, a); }));
  EXPECT_EQ(open, 1);
  // Offsets from -3 to 6 put the box between 93 and 198, and the line at 306 at most; 5 more on
  // each side are left for the fitted curves.
  EXPECT_TRUE((CZR_DoubleRect{88, 88, 203, 311}.Contains(page.Get().GetRoot().GetChild(0)->GetBounds())));
}

TEST(Fx, RefusesWhatHasNoImage) {
  using enum Fx::Fault;
  // kTall reaches 350 below its centre, beyond the 288 where the crawl's factor 1 / (1 - dy / 288)
  // has no value.
  constexpr CZR_DoubleRect kLine{0, 0, 192, 0}, kTall{0, 0, 96, 700}, kFarOut{1e9, 0, 2e9, 96};
  // Cup{5, 1, 1.9} has a slant shorter than (5 - 1) / 2 = 2, so no such cone exists. A bulge still
  // works on a line without height, where sphere, barrel and bridge refuse.
  const struct {
    MakeWarp make;
    CZR_DoubleRect box;
    Fx::Fault fault;
  } cases[] = {
      {With(Sphere{}), kLine, Flat},
      {With(Barrel{}), kLine, Flat},
      {With(Bridge{}), kLine, Flat},
      {With(Bulge{{{1}}, {{1}}}), kLine, None},
      {With(Crawl{}), kTall, NoImage},
      {With(Crawl{0}), kWide, NoImage},
      {With(Turn{45, 90, 0, 100}), kSquare, NoImage},
      {With(Cup{5, 1, 1.9}), kWide, NoCone},
      {With(Cup{1e30, 1e30}), kWide, NoImage},
      {With(Cup{.yOffset = 7}), kWide, NoImage},
      {With(Wave{1, 1e30}), kWide, NoImage},
      {With(Wave{33, 1000}), kWide, NoImage},
      {With(Wave{}), kFarOut, NoImage},
      {With(Arch{1e30, 1e300}), kWide, NoImage},
      {With(Can{0, 1e30}), kWide, None},
      {With(Edge{1e30}), kWide, NoImage},
      {With(Bridge{1e30, 0, 2, 1}), kWide, NoImage},
  };
  for (const auto& each : cases) {
    EffectPage page;
    const CZR_VyrnObject& source = page.Select(MakeBox(each.box));
    EXPECT_EQ(Apply(page, each.make), each.fault) << &each - cases;
    // Refused, the source itself is still on the page; otherwise a result has taken its place.
    EXPECT_EQ(page.Get().GetRoot().GetChild(0) == &source, each.fault != None) << &each - cases;
  }
  EffectPage page;
  page.Select(ZR_NewContainer(ObjectKind::Group));
  EXPECT_EQ(Apply(page, With(Barrel{})), NoOutline);
}
