// What is made once: puzzles, mirrors, objects on a path, duplicates, shadow layers; and the gradients' presets.
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/ObjectStyle.h"
#include "document/style/VyrnObjectStyle.h"
#include "draw/VyrnGradient.h"
#include "generators/Duplicates.h"
#include "generators/GradientPresets.h"
#include "generators/Mirror.h"
#include "generators/ObjectOnPath.h"
#include "generators/Puzzle.h"
#include "generators/ShadowLayer.h"
#include "generators/stones/Settings.h"
#include "raster/VyrnObjectImage.h"
#include "tests/core/FullDisk.h"
#include "tests/generators/Looks.h"
#include "tests/pathops/Figures.h"
#include "tests/raster/Pictures.h"
#include "text/Typing.h"
#include "text/VyrnObjectGroupText.h"

namespace {

ObjectPtr Word(std::string_view letters) { return ZR_MakeText(letters, {.size = 0.5}, TextKind::Straight); }

TEST(Puzzle, FallsIntoItsPieces) {
  const ObjectPtr puzzle = ZR_BuildPuzzle({5.01, 7.014, 0.2, 7, 5}, 1).object;
  EXPECT_EQ(puzzle->GetPathCount(), 1 + 4 + 6);
  const CZR_VyrnOffsetParams hair{.join = OffsetJoin::Round, .distance = 0.3, .simplify = false};
  const ObjectPtr cuts = ZR_NewShape();
  cuts->GetPathList().AddPathCopies(puzzle->GetPathList());
  cuts->GetPathList().GetPath(0)->SetClosed(false);
  EXPECT_EQ(ZR_Offset(std::array{cuts.get()}, hair)->GetPathCount(), 1 + 35) << "the cuts as one area, with its holes";
  EXPECT_FALSE(ZR_BuildPuzzle({1, 1, 0, 200, 200}, 1).object);
}

TEST(Puzzle, VarianceMakesItsPiecesDifferAndNeverLetsThemCross) {
  const auto spread = [](double variance, unsigned seed) {  // of the pieces' areas
    const ObjectPtr puzzle = ZR_BuildPuzzle({8, 6, 0, 6, 8, variance}, seed).object;
    const ObjectPtr cuts = ZR_NewShape();
    cuts->GetPathList().AddPathCopies(puzzle->GetPathList());
    cuts->GetPathList().GetPath(0)->SetClosed(false);
    const ObjectPtr pieces =
        ZR_Offset(std::array{cuts.get()}, {.join = OffsetJoin::Round, .distance = 0.3, .simplify = false});
    EXPECT_EQ(pieces->GetPathCount(), 1 + 48) << variance;
    double least = 1e9, most = 0;
    for (const CZR_VyrnPath* piece : PathsOf(pieces.get())) {
      const std::vector<Point> ring = piece->Flatten({.step = 1, .apart = 0});
      double twice = 0;
      for (std::size_t i = 1; i < ring.size(); ++i) twice += ring[i - 1].x * ring[i].y - ring[i].x * ring[i - 1].y;
      const double area = std::abs(twice) / 2;
      if (area > 96 * 96 * 10) continue;  // the border
      least = std::min(least, area);
      most = std::max(most, area);
    }
    return most - least;
  };
  for (const unsigned seed : {1u, 2u, 3u, 4u}) {
    const double even = spread(0, seed), usual = spread(10, seed), lively = spread(100, seed);
    EXPECT_LT(even, usual);
    EXPECT_LT(usual, lively);
  }
}

TEST(Mirror, JoinsWhatMeetsTheAxis) {
  using enum MirrorMode;
  const double disc = AreaOf(Circle(0, 0, 96).get());
  const struct {
    ObjectPtr shape;
    MirrorMode mode;
    std::size_t closed, open;
    double area;
  } cases[] = {
      {Circle(192, 96, 96), LeftToRight, 1, 0, disc},  // through its own nodes
      {Circle(192, 96, 96, 48), BottomToTop, 2, 0, 0.75 * disc},
      {Rect(100, 0, 200, 10), LeftToRight, 1, 0, 1840},
      {Rect(100, 0, 200, 10), RightToLeft, 1, 0, 160},
      {Rect(100, 0, 192, 10), LeftToRight, 1, 0, 1840},  // an edge on it
      {Rect(0, 0, 10, 10), TopToBottom, 2, 0, 200},
      {Rect(0, 0, 10, 10), RightToLeft, 0, 0, 0},
      {OpenLine({{0, 0}, {300, 30}}), LeftToRight, 0, 1, 0},
      {OpenLine({{192, 0}, {92, 50}, {192, 100}}), LeftToRight, 1, 0, 10000},  // drawn as a half
      {Polygon({{0, 0}, {250, 0}, {250, 50}, {0, 50}, {0, 40}, {200, 40}, {200, 10}, {0, 10}}), RightToLeft, 2, 0,
       5320},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(&each - cases);
    const ObjectPtr mirrored = ZR_Mirrored(*each.shape, {each.mode, {2, 1}});
    const auto paths = PathsOf(mirrored.get());
    EXPECT_EQ(std::ranges::count_if(paths, &CZR_VyrnPath::IsClosed), each.closed);
    EXPECT_EQ(paths.size(), each.closed + each.open);
    EXPECT_NEAR(AreaOf(mirrored.get()), each.area, 1);
  }
}

TEST(Mirror, KeepsTreesEffectsAndTexts) {
  Bench bench;
  CZR_VyrnObject& group = *bench.Add(ZR_NewContainer(ObjectKind::Group), "group");
  for (const auto& [name, x] : {std::pair("kept", 0), {"crossed", 80}, {"gone", 300}, {"locked", 300}})
    group.AddChild(Circle(x, 0, 40))->SetName(name);
  group.GetChild(1)->SetEffect(std::make_shared<CZR_VyrnRhinestoneSettings>());
  group.GetChild(3)->SetLocked(true);
  ZR_Move(group, 1, 0);
  const ObjectPtr mirrored = ZR_Mirrored(group, {.center = {2, 0}, .addCenterLine = true});
  EXPECT_EQ(Tree(*mirrored), "group{kept,crossed[crossed,center],locked}");
  CZR_VyrnObject& crossed = *mirrored->GetChild(1)->GetChild(0);
  crossed.RebuildEffects();
  ExpectBounds(&crossed, {136, -40, 248, 40});
  EXPECT_GT(crossed.GetEffectObject()->GetBounds().right, 248);
  EXPECT_NEAR(LengthOf(mirrored->GetChild(1)->GetChild(1)), 2 * std::sqrt(40 * 40 - 16 * 16), 0.1);

  const ObjectPtr text = Word("HH");
  EXPECT_TRUE(ZR_Mirrored(*text, {.center = {5, 0}})->IsText());
  EXPECT_FALSE(ZR_Mirrored(*text, {.center = {-5, 0}}));
  text->SetEffect(std::make_shared<CZR_VyrnRhinestoneSettings>());
  const ObjectPtr letters = ZR_Mirrored(*text, {MirrorMode::TopToBottom, text->GetCenter()});
  EXPECT_EQ(letters->GetKind(), ObjectKind::Folder);
  EXPECT_EQ(ZR_GetEffectLook(*letters->GetChild(1)), EffectLook::Stones);
}

void GiveGradient(CZR_VyrnObject& object, Point from, Point to) {
  CZR_VyrnObjectStyle style;
  style.Get().SetFillType(FillType::Gradient);
  style.Get().SetStrokeType(StrokeType::None);
  style.ApplyTo(object);
  ZR_SetGradientLine(object, from * (1 / 96.), to * (1 / 96.));
}

TEST(Mirror, TheImageOfAGradientIsItsImage) {
  const struct {
    ObjectPtr shape;
    Point from, to;
  } cases[] = {
      {Circle(50, 96, 40), {10, 56}, {90, 136}},   // beside the axis
      {Circle(90, 96, 60), {30, 96}, {150, 96}},   // across it
      {Circle(90, 96, 60), {90, 36}, {90, 156}},   // along it
      {Rect(20, 20, 96, 60), {120, 0}, {200, 0}},  // the ramp begins beyond it
  };
  for (const auto& [shape, from, to] : cases) {
    SCOPED_TRACE(&shape - &cases[0].shape);
    GiveGradient(*shape, from, to);
    const CZR_Image before = Shot(*shape, {0, 0, 192, 192});
    const CZR_Image after = Shot(*ZR_Mirrored(*shape, {MirrorMode::LeftToRight, {1, 1}}), {0, 0, 192, 192});
    int most = 0;
    for (long x = 0; x < 94; ++x) {
      for (long y = 0; y < 192; ++y) {
        const int was = int(ColorAt(before, double(x), double(y)) & 0xFF);
        most = std::max({most, std::abs(was - int(ColorAt(after, double(x), double(y)) & 0xFF)),
                         std::abs(was - int(ColorAt(after, double(191 - x), double(y)) & 0xFF))});
      }
    }
    EXPECT_LE(most, 24);  // edges are flattened
  }
}

TEST(Mirror, AGradientThatRunsAskewKeepsItsColors) {
  for (const auto& [from, to] : {std::pair(Point{30, 56}, Point{150, 136}), {{130, 36}, {50, 156}}}) {
    const ObjectPtr shape = Circle(90, 96, 60);
    GiveGradient(*shape, from, to);
    const auto extremes = [](const CZR_Image& picture) {
      std::vector<unsigned> greys;
      for (int x = 34; x < 94; ++x) {
        for (int y = 40; y < 152; ++y)
          if (std::hypot(x - 90, y - 96) < 56) greys.push_back(ColorAt(picture, x, y) & 0xFF);
      }
      return std::ranges::minmax(greys);
    };
    const auto [dark, bright] = extremes(Shot(*shape, {0, 0, 192, 192}));
    const ObjectPtr mirrored = ZR_Mirrored(*shape, {MirrorMode::LeftToRight, {1, 1}});
    const auto [darkest, brightest] = extremes(Shot(*mirrored, {0, 0, 192, 192}));
    EXPECT_NEAR(darkest, dark, 16);
    EXPECT_NEAR(brightest, bright, 16);
  }
}

TEST(ObjectOnPath, WeldedCopiesKeepTheirGradients) {
  const ObjectPtr guide = OpenLine({{0, 0}, {960, 0}}), square = Rect(0, 0, 96, 96);
  GiveGradient(*square, {0, 0}, {96, 0});
  const Generated made =
      ZR_BuildObjectOnPath(*guide, std::array{square.get()}, {.count = 2, .spacing = 1, .weld = true});
  const CZR_Image picture = Shot(*made.object, {0, -48, 600, 48});
  for (const double left : {0, 192, 384}) {
    EXPECT_LT(ColorAt(picture, left + 10, 48) & 0xFF, 60) << left;
    EXPECT_GT(ColorAt(picture, left + 86, 48) & 0xFF, 200) << left;
  }
}

TEST(ObjectOnPath, LaysSquaresAlongTenInches) {
  using P = CZR_VyrnObjectOnPathParams;
  const ObjectPtr guide = OpenLine({{0, 0}, {960, 0}}), square = Rect(500, 500, 596, 596);
  const struct {
    P params;
    std::size_t copies;
    CZR_DoubleRect box{};
  } cases[] = {
      {{}, 1, {0, -48, 96, 48}},
      {{.repeat = P::AsManyAsFit}, 10, {0, -48, 960, 48}},
      {{.repeat = P::AsManyAsFit, .spacing = 0.5, .warp = true}, 6, {0, -48, 896, 48}},
      {{.alignment = P::Below, .count = 2, .stretch = true}, 3, {0, 0, 960, 96}},
      {{.alignment = P::Above, .startOffset = 1, .offset = 0.25, .follow = false}, 1, {96, -120, 192, -24}},
      {{.alignment = P::Above, .reverse = true}, 1, {864, 0, 960, 96}},
      {{.count = 50}, 10, {0, -48, 960, 48}},
      {{.count = 2, .spacing = -0.5, .weld = true}, 1, {0, -48, 192, 48}},
      {{.repeat = P::AsManyAsFit, .spacing = -1}, 0},
      {{.count = 1000000, .spacing = -1}, 0},
      {{.startOffset = 11}, 0},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(&each - cases);
    const Generated made = ZR_BuildObjectOnPath(*guide, std::array{square.get()}, each.params);
    EXPECT_EQ(PathsOf(made.object.get()).size(), each.copies);
    if (each.copies > 0) ExpectBounds(made.object.get(), each.box, 0.3);
  }
  for (const ObjectPtr& bad : {Polygon({{1, 1}, {1, 1}, {1, 1}}), Circle(0, 0, 20, 10)})
    EXPECT_FALSE(ZR_BuildObjectOnPath(*bad, std::array{square.get()}, {}).object);
}

// An imported picture is a group with the line that is cut around it.
TEST(Stickers, StayWholeInAMirrorAndAlongAPath) {
  const ObjectPtr sticker = ZR_NewContainer(ObjectKind::Group);
  auto picture = std::make_unique<CZR_VyrnObjectImage>();
  picture->SetImage(CZR_Image(96, 96, 24));
  picture->SetPosition(1, 1);
  sticker->AddChild(std::move(picture))->SetName("print");
  sticker->AddChild(Rect(96, 96, 192, 192))->SetName("cut");
  sticker->SetPrintCutGroup(true);

  const ObjectPtr mirrored = ZR_Mirrored(*sticker, {.center = {1.5, 0}});
  EXPECT_EQ(Tree(*mirrored), "[print,cut]");
  ExpectBounds(mirrored->GetChild(1), {96, 96, 192, 192});

  const ObjectPtr guide = OpenLine({{0, 0}, {960, 0}});
  using P = CZR_VyrnObjectOnPathParams;
  for (const P& params : {P{.count = 2, .spacing = 1}, P{.count = 2, .spacing = 1, .warp = true}}) {
    const ObjectPtr row = ZR_BuildObjectOnPath(*guide, std::array{sticker.get()}, params).object;
    ASSERT_EQ(row->GetChildren().size(), 3);
    for (int i = 0; i < 3; ++i) {
      for (const ObjectPtr& part : row->GetChild(i)->GetChildren()) {
        ExpectBounds(part.get(), {192. * i, -48, 192. * i + 96, 48}, 0.5);
      }
    }
  }
}

TEST(ObjectOnPath, AWarpedWordStandsOnACircle) {
  using P = CZR_VyrnObjectOnPathParams;
  const ObjectPtr circle = Circle(0, 0, 100), word = Word("HELL");
  const double height = word->GetHeight() * 96;
  for (const auto& [params, least, most] :
       {std::tuple(P{.alignment = P::Above, .startOffset = -0.5, .warp = true}, 100., 100 + height),
        {P{.crop = P::KeepInside, .warp = true}, 100 - height / 2, 100.},
        {P{.crop = P::KeepOutside, .warp = true}, 100., 100 + height / 2}}) {
    const ObjectPtr bent = ZR_BuildObjectOnPath(*circle, std::array{word.get()}, params).object;
    ASSERT_EQ(bent->GetChildren().size(), 4);
    for (const ObjectPtr& letter : bent->GetChildren()) {
      std::set<double> radii;
      for (const CZR_VyrnPath* path : PathsOf(letter.get()))
        for (const Point at : path->Flatten({.step = 1})) radii.insert(ZR_Length(at));
      EXPECT_NEAR(*radii.begin(), least, 0.4);
      EXPECT_NEAR(*radii.rbegin(), most, 0.4);
    }
  }
}

TEST(Duplicates, LieInRowsAndInARing) {
  Bench bench;
  bench.Add(Rect(0, 0, 96, 96), "a");
  const CZR_DoubleRect box = bench.folder->GetBounds();
  const auto grid = ZR_BuildDuplicates(bench.All(), ZR_GetPlaces(box, {.rows = 2, .columns = 3}), false);
  ASSERT_EQ(grid.size(), 6);
  ExpectBounds(grid[5].get(), {230.4, 115.2, 326.4, 211.2});
  const auto ring = ZR_BuildDuplicates(bench.All(), ZR_GetPlaces(box, {.copies = 4, .offset = {0, 1}}), true);
  EXPECT_EQ(Tree(*ring.at(0)), "<duplicate>[a <dup>,a <dup>,a <dup>,a <dup>]");
  ExpectBounds(ring[0]->GetChild(1), {96, 96, 192, 192});
}

TEST(ShadowLayer, StepsOutwardsFromOneColorToTheOther) {
  const ObjectPtr ring = Circle(0, 0, 200, 150);
  CZR_VyrnObjectUtilsOffset source(std::array{ring.get()});
  ShadowLayerSettings settings{.size = 0.1, .count = 3, .variance = 2, .blackout = true};
  settings.TakeColorsFrom({});
  const ObjectPtr layers = ZR_BuildShadowLayer(source, settings, true);
  for (std::size_t i = 0; const auto& [radius, grey] : {std::pair(267.2, 40), {228.8, 68}, {209.6, 96}}) {
    const CZR_VyrnObject& layer = *layers->GetChild(i++);
    ExpectBounds(&layer, {-radius, -radius, radius, radius}, 0.5);
    EXPECT_EQ(layer.GetPathCount(), 1);
    EXPECT_EQ(layer.GetFillColor().value.GetPacked() & 0xFF, grey);
  }
  EXPECT_FALSE(ZR_BuildShadowLayer(source, {.size = 0.3, .inset = true}, true));
}

// A sticker's white border is as wide as it says.
TEST(ShadowLayer, BeginsWhereThickLinesEnd) {
  const ObjectPtr disc = Circle(0, 0, 100);
  for (const auto& [line, radius] : {std::pair(8., 116.), {1., 112.}}) {
    disc->SetStrokeWidth(line);
    CZR_VyrnObjectUtilsOffset source(std::array{disc.get()});
    const ObjectPtr border = ZR_BuildShadowLayer(source, {.size = 0.125}, true);
    ExpectBounds(border.get(), {-radius, -radius, radius, radius}, 0.5);
    EXPECT_EQ(border->GetPathCount(), 1);
  }
}

// A mat for it is cut out of card.
TEST(ShadowLayer, LiesAroundWhatIsSeenOfAPhoto) {
  const ObjectPtr group = ZR_NewContainer(ObjectKind::Group);
  CZR_VyrnObjectImage& photo =
      static_cast<CZR_VyrnObjectImage&>(*group->AddChild(std::make_unique<CZR_VyrnObjectImage>()));
  photo.SetImage(CZR_Image(40, 30, 24));
  ZR_Scale(photo, 10, 10);
  const auto build = [&] {
    CZR_VyrnObjectUtilsOffset source(std::array{group.get()});
    return ZR_BuildShadowLayer(source, {.size = 0.125}, true);
  };
  const ObjectPtr mat = build();
  ExpectBounds(mat.get(), {-12, -12, 412, 312});
  EXPECT_NEAR(mat->GetPathList().GetPath(0)->GetLength(), 2 * (424 + 324), 0.1) << "its corners are square";

  CZR_VyrnObject& hole = *group->AddChild(Circle(100, 100, 50));
  ExpectBounds(build().get(), {38, 38, 162, 162}, 0.5);  // what has an outline of its own counts alone
  hole.SetFillType(FillType::None);
  group->SetClipMode(ClipMode::Path);
  ExpectBounds(build().get(), {38, 38, 162, 162}, 0.5);
}

TEST(GradientPresets, StayInTheirFolderWhateverTheyAreCalled) {
  const CZR_Path folder = TestFile("gradients");
  GradientPresets presets(folder);
  CZR_VyrnGradient gradient;
  gradient.AddStop(CZR_Color(0x0000FFu), 0.25);
  for (const char* name : {"../out", ".._out", "v1.2", "BW Linear"}) {
    EXPECT_TRUE(presets.IsNameFree(name));
    EXPECT_TRUE(presets.Add(gradient, name));
  }
  EXPECT_EQ(presets.Add(gradient, std::string(300, 'x')).error, ENAMETOOLONG);
  EXPECT_EQ((FullDisk(), presets.Add(gradient, "full").error), EFBIG);
  EXPECT_FALSE(presets.Remove(0));
  EXPECT_TRUE(presets.Remove(5));
  const GradientPresets again(folder);
  EXPECT_EQ(again.GetAll().size(), 5);
  EXPECT_FALSE(again.IsNameFree("../OUT"));
  EXPECT_EQ(again.GetAll().back().gradient, gradient);
}

}  // namespace
