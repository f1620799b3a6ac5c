// What is cut is what was drawn.
#include <set>

#include "cutting/devices/VyrnDeviceHpgl.h"
#include "cutting/models/Dialects.h"
#include "document/Report.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "document/objects/VyrnPierceSettings.h"
#include "document/style/VyrnStrokePattern.h"
#include "pathops/PlainShapes.h"
#include "raster/VyrnObjectImage.h"
#include "tests/cutting/devices/Decoders.h"
#include "tests/text/Letters.h"

namespace {

void AddSampler(Design& design) {
  design.Add({Square(1, 1, 2), Square(1.5, 1.5, 1)});
  design.AddCircle({5, 2}, 1);
  design.Add({LetterF({8, 3})});
  design.Add({Square(1, 4, 1)}).SetWeld(true);
  design.Add({Square(1.5, 4.5, 1)}).SetWeld(true);
  design.Add({{{4, 6}, {6.9, 6}}}, PathEnd::Open)
      .SetDashPattern(std::make_shared<CZR_VyrnStrokePattern>(CZR_VyrnStrokePattern::Lengths{48, 48}));
}

void ExpectSampler(const std::vector<Polyline>& strokes, bool isVertical) {
  Polyline all;
  for (const Polyline& stroke : strokes) all.insert(all.end(), stroke.begin(), stroke.end());
  const CZR_DoubleRect box = BoxOf(all);
  // The page, turned but not mirrored: the design lies between (1, 1) and (9, 6).
  const auto seen = [&](Polyline inches) {
    for (Point& at : inches)
      at = Point{box.left, box.top} + (isVertical ? Point{6 - at.y, 9 - at.x} : Point{9 - at.x, at.y - 1}) * 1016;
    return inches;
  };
  const auto placeOf = [&](const Polyline& inches) {
    const Polyline wanted = seen(inches);
    const auto found =
        std::ranges::find_if(strokes, [&](const Polyline& each) { return DistanceToOutline(wanted[0], each) < 5; });
    if (found != strokes.end()) ExpectSameOutline(*found, wanted, 1.42);  // a step in x and in y
    EXPECT_NE(found, strokes.end());
    return found - strokes.begin();
  };
  ASSERT_EQ(strokes.size(), 8u);
  EXPECT_LT(placeOf(Square(1.5, 1.5, 1)), placeOf(Square(1, 1, 2)));
  placeOf(LetterF({8, 3}));
  placeOf({{1, 4}, {2, 4}, {2, 4.5}, {2.5, 4.5}, {2.5, 5.5}, {1.5, 5.5}, {1.5, 5}, {1, 5}});
  for (const double x : {4, 5, 6}) placeOf({{x, 6}, {x + 0.5, 6}});
  const Polyline& circle = *std::ranges::max_element(strokes, {}, &Polyline::size);
  for (const Point at : circle) EXPECT_NEAR(ZR_Distance(at, seen({{5, 2}})[0]), 1016, 1.5);
}

}  // namespace

TEST(Road, ASamplerIsReadBackInTrueSizeHoweverItIsPlaced) {
  for (const DocumentMat::Orientation orientation : {DocumentMat::Horizontal, DocumentMat::Vertical}) {
    for (const CutMode mode : {CutMode::Wysiwyg, CutMode::Origin, CutMode::Center}) {
      SCOPED_TRACE(testing::Message() << "orientation " << int(orientation) << ", mode " << int(mode));
      Workshop shop;
      shop.document.SetMatSizeUnits({14000, 10000});
      shop.document.SetOrientation(orientation, false);
      shop.UseBlade(0, 0);
      shop.settings.cutMode = mode;
      AddSampler(shop);
      const std::string before = ZR_ReportDocument(shop.document, ReportIds::Hidden);
      const std::uint64_t stamp = shop.page.GetRoot().GetChangeStamp();
      CutRequest request = shop.Request();
      const std::string sent = shop.Cut(request);
      request.file = CZR_Path().SetInTemporaryFolder("sampler.plt");
      shop.Cut(request);
      EXPECT_EQ(ZR_AsText(request.file->ReadWholeFile().value()), sent);
      EXPECT_EQ(ZR_ReportDocument(shop.document, ReportIds::Hidden), before);
      EXPECT_EQ(shop.page.GetRoot().GetChangeStamp(), stamp);
      EXPECT_EQ(shop.watcher.done, shop.watcher.of);

      const bool isVertical = orientation == DocumentMat::Vertical;
      ExpectSampler(ReadBack(*request.file), isVertical);
      Polyline all;
      for (const Polyline& stroke : Strokes(sent)) all.insert(all.end(), stroke.begin(), stroke.end());
      const Point size = isVertical ? Point{5, 8} : Point{8, 5};
      const Point corner[] = {isVertical ? Point{8, 1} : Point{5, 1}, {}, size * -0.5};
      EXPECT_TRUE(ZR_IsNear({BoxOf(all).left, BoxOf(all).top}, corner[int(mode)] * 1016, 1.5));
    }
  }
}

TEST(Road, ATrailingKnifeRedrawsTheShapes) {
  constexpr double kOffset = 12, kOvercut = 40;
  const Polyline shapes[] = {Star({3, 3}, 1.5), Square(6, 2, 1), Star({9, 7}, 0.4)};
  Workshop shop;
  shop.UseBlade(kOffset, kOvercut);
  for (const Polyline& shape : shapes) shop.Add({shape});
  Point blade{0, -kOffset};  // from the holder; lifted, it keeps its direction
  std::vector<Polyline> trails;
  for (const Polyline& stroke : Strokes(shop.Cut())) {
    Polyline trail;
    Point tip = stroke[0] + blade;
    for (std::size_t i = 1; i < stroke.size(); ++i) {
      const int count = int(ZR_Distance(stroke[i - 1], stroke[i])) + 1;
      for (int k = 1; k <= count; ++k) {
        const Point holder = ZR_Lerp(stroke[i - 1], stroke[i], double(k) / count);
        trail.push_back(tip = ZR_PointAlong(holder, tip, holder, kOffset));
      }
    }
    blade = tip - stroke.back();
    if (trails.empty()) trail.erase(trail.begin(), trail.begin() + 3 * int(kOffset));  // it swings into the first line
    if (LengthOf({trail}) > 100) trails.push_back(trail);
  }
  ASSERT_EQ(trails.size(), std::size(shapes));
  for (const Polyline& shape : shapes) {
    const Polyline wanted = OnDevice(shape);
    const Polyline& trail =
        *std::ranges::min_element(trails, {}, [&](const auto& each) { return DistanceToOutline(each[0], wanted); });
    ExpectSameOutline(trail, wanted, 3);
  }
}

// What lies below 0 would be sent as 0. A pen's lines must still fit those of the blade, which is put in after it.
TEST(Road, AtTheOriginABladeHasRoomToSwing) {
  constexpr long kOffset = 12;
  for (const long head : {0L, 5L, 500L}) {
    Workshop shop;
    shop.settings.headOrigin = {head, head};
    shop.Add({Square(1, 1, 2)});
    shop.Add({Square(1.5, 1.5, 1)}).SetCutDrawType(CutDrawType::Draw);
    shop.UseBlade(kOffset, 0);
    const auto cut = [&](CutMode mode) {
      shop.settings.cutMode = mode;
      Polyline all;
      for (const ToolKind kind : {ToolKind::Draw, ToolKind::Cut}) {
        shop.settings.SetToolKind(0, kind);
        for (const Polyline& stroke : Strokes(shop.Cut())) all.insert(all.end(), stroke.begin(), stroke.end());
      }
      return all;
    };
    const Polyline onMat = cut(CutMode::Wysiwyg), atOrigin = cut(CutMode::Origin);
    ASSERT_EQ(atOrigin.size(), onMat.size());
    for (std::size_t i = 0; i < onMat.size(); ++i)
      EXPECT_TRUE(ZR_IsNear(onMat[i] - atOrigin[i], onMat[0] - atOrigin[0], 0.1)) << i;
    EXPECT_NEAR(BoxOf(atOrigin).left, std::max(head - kOffset, 0L), 1);
    EXPECT_NEAR(BoxOf(atOrigin).top, std::max(head - kOffset, 0L), 1);
  }
}

// Some cutters' points are cut off to whole steps, and so are mirrored ones. Both films must still fit.
TEST(Road, AtTheOriginNoEdgeLiesBeforeIt) {
  for (const char* const brand : {"silhouette_cameo", "knk_force", "Roland"}) {
    for (int i = 0; i < 40; ++i) {
      Workshop shop(BrandNamed(brand));
      shop.UseBlade(0, 0);
      shop.jobs.plan.mirror = {.x = i % 2 == 0, .y = i % 4 == 0};
      const double at = 1 + 0.0007 * i;
      shop.Add({Square(at, at, 2 + 0.0003 * i)}).SetFillColor({255, 0, 0});
      shop.Add({Square(at + 0.5, at + 0.5, 1)}).SetFillColor({0, 0, 255});
      const auto cut = [&](CutMode mode) {
        shop.settings.cutMode = mode;
        Polyline all;
        CutRequest films = shop.Request({.byColor = true});
        for (films.job = 0; films.job < 2; ++films.job) {
          for (const Polyline& stroke : DecodeStrokes(shop.settings.GetTraits().device, shop.Cut(films)))
            all.insert(all.end(), stroke.begin(), stroke.end());
        }
        return all;
      };
      const Polyline onMat = cut(CutMode::Wysiwyg), atOrigin = cut(CutMode::Origin);
      ASSERT_EQ(atOrigin.size(), onMat.size());
      for (std::size_t k = 0; k < onMat.size(); ++k) EXPECT_EQ(onMat[k] - atOrigin[k], onMat[0] - atOrigin[0]);
      EXPECT_GE(std::min(BoxOf(atOrigin).left, BoxOf(atOrigin).top), 0) << brand << ", " << i;
      EXPECT_LE(std::max(BoxOf(atOrigin).left, BoxOf(atOrigin).top), 1) << brand << ", " << i;
    }
  }
}

TEST(Road, PassesOvercutMirrorAndCopies) {
  Workshop shop;
  shop.UseBlade(0, 50);
  shop.Add({LetterF({2, 8})});
  const double once = LengthOf(Strokes(shop.Cut())) - 50;
  EXPECT_NEAR(once, 7 * 1016, 3);

  shop.settings.GetTool(0).multiCut = 3;
  shop.jobs.plan.mirror.x = true;
  shop.jobs.plan.copies = {.isOn = true, .columns = 2, .rows = 3, .spacing = {0.25, 0.5}};
  const std::vector<Polyline> strokes = Strokes(shop.Cut());
  // They begin near the cutter's origin, at the bottom right; three rows only fit higher up.
  const Point copies[] = {{1, 2}, {0, 2}, {0, 1}, {1, 1}, {1, 0}, {0, 0}};
  ASSERT_EQ(strokes.size(), std::size(copies));
  for (std::size_t i = 0; i < strokes.size(); ++i) {
    Polyline wanted = LetterF({2, 8});
    for (Point& at : wanted) at = {5 - at.x + 1.25 * copies[i].x, at.y - 3 + 2.5 * copies[i].y};
    ExpectSameOutline(strokes[i], OnDevice(wanted), 2);
    EXPECT_NEAR(LengthOf({strokes[i]}), 3 * once + 50, 12);
  }
}

TEST(Road, ColoursFitEachOtherWhereverTheyBeginMirroredAndCopied) {
  Workshop shop;
  shop.UseBlade(0, 0);
  shop.Add({LetterF({2, 2})}).SetFillColor(CZR_Color(255, 0, 0));
  shop.Add({Square(1, 5, 2)}).SetFillColor(CZR_Color(0, 0, 255));
  shop.jobs.plan.mirror.x = true;
  const auto cut = [&shop](bool byColor) {
    CutRequest request = shop.Request({.byColor = byColor});
    EXPECT_EQ(shop.jobs.GetJobs().size(), byColor ? 2u : 1u);
    std::multiset<std::string> strokes;
    for (request.job = 0; request.job < shop.jobs.GetJobs().size(); ++request.job) {
      for (const Polyline& stroke : Strokes(shop.Cut(request))) {
        const CZR_DoubleRect box = BoxOf(stroke);
        strokes.insert(ZR_FormatText("%.0f %.0f to %.0f %.0f", box.left, box.top, box.right, box.bottom));
      }
    }
    return strokes;
  };
  for (const CutMode mode : {CutMode::Wysiwyg, CutMode::Origin, CutMode::Center}) {
    for (const bool isCopied : {true, false}) {
      shop.settings.cutMode = mode;
      shop.jobs.plan.copies = {.isOn = isCopied, .columns = 2, .spacing = {0.1, 0.1}};
      EXPECT_EQ(cut(true), cut(false)) << int(mode) << isCopied;
    }
  }
}

TEST(Road, MirroredColoursAndSelectionsFitWhatWasCutBefore) {
  Workshop shop;
  shop.UseBlade(0, 0);
  CZR_VyrnObject& torn = shop.Add({LetterF({2, 2})});
  torn.SetFillColor(CZR_Color(255, 0, 0));
  shop.Add({Square(1, 5, 2)}).SetFillColor(CZR_Color(0, 0, 255));
  shop.page.GetSelection().Add(torn);
  shop.jobs.plan.mirror.x = true;
  const auto cut = [&shop](bool first, bool second) {
    shop.jobs.PrepareFromDocument(shop.page);
    shop.jobs.colorGroups.groups.at(0).selected = first;
    shop.jobs.colorGroups.groups.at(1).selected = second;
    shop.jobs.BuildJobs({}, shop.cutter);
    shop.jobs.BuildJobsForPage(shop.page);
    std::set<std::string> strokes;
    for (const Polyline& stroke : Strokes(shop.Cut(CutRequest{shop.document, shop.jobs}))) {
      const CZR_DoubleRect box = BoxOf(stroke);
      strokes.insert(ZR_FormatText("%.0f %.0f to %.0f %.0f", box.left, box.top, box.right, box.bottom));
    }
    return strokes;
  };
  const std::set<std::string> all = cut(true, true);
  std::set<std::string> both = cut(true, false);
  both.merge(cut(false, true));
  EXPECT_EQ(both, all);
  shop.jobs.onlySelected = true;
  const std::set<std::string> again = cut(true, true);
  EXPECT_EQ(again.size(), 1u);
  EXPECT_TRUE(std::ranges::includes(all, again));
}

TEST(Road, SectionsAndTilesCutAllAndNothingTwiceOutsideTheirOverlaps) {
  Workshop shop;
  shop.UseBlade(0, 0);
  const Polyline zigzag{{1, 1}, {2, 11}, {3, 1}, {9, 11}};
  shop.Add({zigzag}, PathEnd::Open);
  shop.jobs.plan.order.inSections = true;
  shop.jobs.plan.order.bandHeight = 2;
  shop.jobs.SetSplitsIntoTiles(true);
  shop.page.tiling.tiles = {{{0, 0, 1152, 576}}, {{0, 576, 1152, 1152}}};
  CutRequest request = shop.Request();
  ASSERT_EQ(shop.jobs.GetJobs().size(), 2u);
  std::vector<Polyline> strokes;
  for (request.job = 0; request.job < 2; ++request.job) {
    double reached = 0;
    for (const Polyline& stroke : Strokes(shop.Cut(request))) {
      reached = std::max(reached, BoxOf(stroke).right);
      EXPECT_GE(BoxOf(stroke).left, reached - 2 * 1016 - 61);  // it never runs back farther than a section
      strokes.push_back(stroke);
    }
  }
  const Polyline wanted = OnDevice(zigzag);
  for (double t = 0.001; t < 3; t += 0.003) {
    const Point at = ZR_Lerp(wanted[std::size_t(t)], wanted[std::size_t(t) + 1], t - std::floor(t));
    const auto times =
        std::ranges::count_if(strokes, [&](const Polyline& stroke) { return DistanceToOutline(at, stroke) < 1.5; });
    const double intoSection = std::fmod(std::fmod(at.x - 1016, 5 * 1016) + 33, 2 * 1016);
    EXPECT_GE(times, 1) << t;
    if (intoSection > 66 && std::abs(at.x - 11 * 1016) > 33) {
      EXPECT_EQ(times, 1) << t;
    }
  }
}

TEST(Road, EachPassKeepsItsDepthFromSectionToSection) {
  Workshop shop(BrandNamed("knk_force"));
  shop.UseBlade(0, 0);
  CZR_VyrnCutterSettings::Tool& tool = shop.settings.GetTool(0);
  tool.multiCut = 2, tool.startDepth = 10, tool.endDepth = 90;
  shop.Add({Square(1, 1, 4)});
  shop.jobs.plan.order.inSections = true;
  shop.jobs.plan.order.bandHeight = 1;
  std::map<long, double> lengths;  // by depth
  long depth = 0;
  Point from, at;
  for (const CZR_String& command : CZR_String(shop.Cut()).Split(";")) {
    std::sscanf(command.c_str(), "dp=%ld", &depth);
    if (std::sscanf(command.c_str() + 1, "%lf,%lf", &at.x, &at.y) != 2) continue;
    if (command[0] == 'D') lengths[depth] += ZR_Distance(from, at);
    from = at;
  }
  ASSERT_EQ(lengths.size(), 2u);
  EXPECT_NEAR(lengths.begin()->second, lengths.rbegin()->second, 100);
}

// A KOV's overcut lengthens other lines at both ends, by more than these gaps.
static void ExpectDashesOrHoles(const CutterBrand& brand, bool isPierced, bool isTiled, double left) {
  SCOPED_TRACE(testing::Message() << brand.company << ", pierced " << isPierced << ", tiled " << isTiled << ", from "
                                  << left);
  Workshop shop(brand);
  shop.UseBlade(0, 40);
  shop.wire.medium = Medium::Spool;
  for (const Point at : {Point{left, 1}, {left + 0.5, 1.5}}) {
    CZR_VyrnObject& square = shop.Add({Square(at.x, at.y, 2)});
    square.SetWeld(true);
    square.SetDashPattern(std::make_shared<CZR_VyrnStrokePattern>(CZR_VyrnStrokePattern::Lengths{6, 6}));
    if (isPierced) square.SetEffect(std::make_shared<CZR_VyrnPierceSettings>(0.125));
  }
  shop.jobs.SetSplitsIntoTiles(isTiled);
  shop.page.tiling.tiles = {{{0, 0, 1152, 200}}, {{0, 200, 1152, 1152}}};
  std::vector<Polyline> strokes;
  for (CutRequest request = shop.Request(); request.job < shop.jobs.GetJobs().size(); ++request.job) {
    std::ranges::copy(DecodeStrokes(shop.settings.GetTraits().device, shop.Cut(request)), std::back_inserter(strokes));
  }
  EXPECT_GT(strokes.size(), 35u);
  const double longest = isPierced ? 0 : double(shop.settings.nominalSteps) / 16 + 2;
  for (const Polyline& stroke : strokes) ASSERT_LE(LengthOf({stroke}), longest);
}

TEST(Road, DashesAndHolesNeverBecomeASolidCut) {
  for (const bool isPierced : {false, true}) {
    for (const bool isTiled : {false, true}) {
      for (const double left : {5., -1.}) ExpectDashesOrHoles(BrandNamed("kov"), isPierced, isTiled, left);
    }
    for (const CZR_VyrnCutter* const cutter : ZR_GetCatalogue(InstallerBundle::None)) {
      const bool cuts = cutter->GetSupport() != Support::None && cutter->GetSupport() != Support::FileOnly &&
                        !cutter->GetBrand().IsLaser();
      if (cuts) ExpectDashesOrHoles(cutter->GetBrand(), isPierced, false, 5);
    }
  }
}

// A word in a joined script is one piece, unless the user wants it otherwise.
TEST(Road, LettersThatOverlapAreCutAsIfTheyWereWelded) {
  Workshop shop;
  CZR_VyrnObject& word = *shop.page.AddObject(
      ZR_MakeText("noon", {.font = InstalledFont(), .size = 2, .tracking = 0.7}, TextKind::Straight));
  word.SetPosition(1, 3);
  const std::string joined = shop.Cut();
  shop.jobs.plan.asSeen = false;
  const std::string apart = shop.Cut();
  EXPECT_EQ(Strokes(apart).size(), 6u);
  word.SetWeld(true);
  EXPECT_EQ(shop.Cut(), joined);
  EXPECT_NE(apart, joined);
}

TEST(Road, AJoinedWordStaysOnePieceOnceItsNodesCanBeMoved) {
  const std::function<void(CZR_VyrnObject&)> looks[] = {
      [](auto& word) { word.SetFillType(FillType::None); },
      [](auto& word) { word.SetStrokeColor(CZR_Color(1., 0., 0.)); },
  };
  for (const auto& paint : looks) {
    Workshop shop;
    CZR_VyrnObject& word = *shop.page.AddObject(
        ZR_MakeText("noon", {.font = InstalledFont(), .size = 2, .tracking = 0.8}, TextKind::Straight));
    word.SetPosition(1, 3);
    paint(word);
    const std::size_t lines = Strokes(shop.Cut()).size();
    ZR_ConvertToPaths(std::array{&word});
    EXPECT_EQ(Strokes(shop.Cut()).size(), lines) << &paint - looks;
  }
}

// Weld leaves such ends, as it goes by the middle of a thick line.
TEST(Road, LinesThatEndUnderTheirOwnThickOutlineAreNotCut) {
  for (const double length : {0.1, 0.2}) {  // the outline reaches 0.125 inches outwards
    Workshop shop;
    CZR_VyrnObject& sole = shop.AddShape([length](CZR_VyrnPathList& paths) {
      paths.AddRect({96, 96, 288, 288});
      paths.LineTo(288, 192);
      paths.LineTo(288 + 96 * length, 192);
      paths.EndPath(PathEnd::Open);
    });
    sole.SetFillType(FillType::None);
    sole.SetStrokeWidth(24);
    EXPECT_EQ(Strokes(shop.Cut()).size(), length > 0.125 ? 2u : 1u);
    shop.jobs.plan.asSeen = false;
    EXPECT_EQ(Strokes(shop.Cut()).size(), 2u);
  }
}

// A saved project comes back with its last digits rounded.
TEST(Road, JoinedLettersAreCutTheNextDayAsBefore) {
  Workshop shop;
  shop.UseBlade(0, 0);
  CZR_VyrnObject& word = *shop.page.AddObject(
      ZR_MakeText("noon", {.font = InstalledFont(), .size = 2, .tracking = 0.8}, TextKind::Straight));
  word.SetPosition(1, 3);
  const std::vector<Polyline> before = Strokes(shop.Cut());
  for (const double off : {-4e-6, 3e-6, 5e-6}) {
    word.SetPosition(1 + off, 3 - off);
    const std::vector<Polyline> after = Strokes(shop.Cut());
    ASSERT_EQ(after.size(), before.size());
    for (std::size_t i = 0; i < before.size(); ++i) {
      ASSERT_EQ(after[i].size(), before[i].size());
      for (std::size_t k = 0; k < before[i].size(); ++k) ASSERT_TRUE(ZR_IsNear(after[i][k], before[i][k], 2.5));
    }
  }
}

TEST(Road, WeedingLinesDoNotRunThroughWhatWasMovedSince) {
  Workshop shop;
  shop.UseBlade(0, 0);
  const CZR_VyrnObject* square = &shop.Add({Square(2, 2, 2)});
  CZR_VyrnObjectWeedBox weeding;
  ASSERT_TRUE(weeding.Build({&square, 1}, {0.5, 0.5}));
  weeding.AddLine(CZR_VyrnWeedLine::Normal, true, {1.6, 3});  // on both sides of it
  weeding.AddLine(CZR_VyrnWeedLine::Normal, false, {1.75, 3});
  shop.page.AddObject(weeding.CreateWeedShape());
  EXPECT_EQ(Strokes(shop.Cut()).size(), 5u);
  shop.page.GetRoot().GetChild(0)->SetPosition(1.6, 2);
  EXPECT_EQ(Strokes(shop.Cut()).size(), 3u);
  shop.jobs.plan.asSeen = false;
  EXPECT_EQ(Strokes(shop.Cut()).size(), 5u);
  shop.jobs.plan.asSeen = true;

  CZR_VyrnObject& label = shop.Add({Square(0.5, 0.5, 6)});  // over all of it
  EXPECT_EQ(Strokes(shop.Cut()).size(), 2u);
  label.SetFillType(FillType::None);
  EXPECT_EQ(Strokes(shop.Cut()).size(), 4u);
}

TEST(Road, WhatATileCropsKeepsItsTool) {
  const OneModelBrand maker{{.device = DeviceKind::Wessmar, .dialect = &Dialects::kWessmar, .toolCount = 2}};
  for (const PathEnd end : {PathEnd::Open, PathEnd::Close}) {
    Workshop shop(maker.brand);
    shop.Add({Square(1, 1, 1)});
    CZR_VyrnObject& drawn = shop.Add({Square(3, 1, 4)}, end);
    drawn.SetTool(1);
    drawn.SetCutDrawType(CutDrawType::Draw);
    shop.jobs.SetSplitsIntoTiles(true);
    shop.page.tiling.tiles = {{{0, 0, 1152, 288}}};
    EXPECT_THAT(shop.Cut(), testing::ContainsRegex("U;P1;.*;P0;"));
  }
}

TEST(Road, MeasuredMarksCorrectTheCut) {
  CZR_Matrix sheet = CZR_Matrix::Scaling(1.01, 0.985);
  sheet.Rotate(-2);
  sheet.Translate(0.3, -0.2);
  for (const MarkPlacement placement : {MarkPlacement::ThreeTop, MarkPlacement::ThreeBottom, MarkPlacement::Four}) {
    for (const bool arePagesOwn : {false, true}) {
      Workshop shop;
      shop.UseBlade(0, 0);
      Polyline letter = LetterF({4, 3});
      shop.Add({letter});
      shop.settings.GetRegMarks()->SetPlacement(placement);
      if (arePagesOwn) shop.page.SetRegMarks({PageRegMarks::Corners, {}, {1, 1}, {9, 1}, {9, 7}, {1, 7}});
      const BuiltMarks marks = shop.cutter.BuildMarks(shop.page).value();
      Corners measured{};
      for (const auto& mark : marks.corners)
        measured[mark.corner] = sheet.TransformPoint(marks.expected[mark.corner] * (1. / 1016)) * 1016;
      CutRequest request = shop.Request();
      request.marks = &marks;
      request.correction = marks.CorrectPoint(measured).value();
      for (Point& at : letter) at = sheet.TransformPoint(at);
      ExpectSameOutline(Strokes(shop.Cut(request)).at(0), OnDevice(letter), 2);
      EXPECT_FALSE(marks.CorrectPoint({}));
    }
  }
}

// Where the marks are does not depend on where the user has put the origin before.
TEST(Road, MarksThatTheCutterFindsReplaceTheOriginSetByHand) {
  const OneModelBrand mutoh{{.dialect = &Dialects::kMutoh, .markKind = MarkKind::ByCutter, .scansWithJob = true}};
  Workshop shop(mutoh.brand);
  shop.Add({Square(2, 2, 1)});
  const BuiltMarks marks = shop.cutter.BuildMarks(shop.page).value();
  CutRequest request = shop.Request();
  request.marks = &marks;
  const std::string usual = shop.Cut(request);
  shop.settings.headOrigin = {500, 300};
  EXPECT_EQ(shop.Cut(request), usual);
}

TEST(Road, BetweenSegmentMarksEachPartIsCutFromItsOwnMark) {
  const OneModelBrand mutoh{{.dialect = &Dialects::kMutoh, .markKind = MarkKind::ByCutter, .scansWithJob = true}};
  Workshop shop(mutoh.brand);
  shop.UseBlade(0, 0);
  shop.Add({{{3, 2}, {3, 6}}}, PathEnd::Open);
  shop.settings.GetRegMarks()->SetOffset(0.5);
  BuiltMarks marks = shop.cutter.BuildMarks(shop.page).value();
  marks.segment = {0, 3};
  CutRequest request = shop.Request();
  request.marks = &marks;
  const auto scan = [](const char* length) {
    return kEscape + "D4;0;0;800:" + kEscape + "D1;" + length + ";1016:IN;PA;SP0;";
  };
  EXPECT_EQ(shop.Cut(request), scan("3048") + "PU3108,508;PD508,508;PU3248,200; PU;PG;" + scan("2032") +
                                   "PU1524,508;PD0,508;PU2232,200; PU;PG;");
}

TEST(Road, TheLaserPassCutsNothingAndShowsNoHoles) {
  Workshop shop;
  shop.UseBlade(0, 0);
  shop.Add({Square(1, 1, 2), Square(1.5, 1.5, 1)});
  CutRequest request = shop.Request();
  request.onlyShows = true;
  EXPECT_EQ(shop.Cut(request), "IN;PA;PU;PU11176,9144;PU9144,9144;PU9144,11176;PU11176,11176;PU11176,9144;PU0,0;!PG;");
}

TEST(Road, WhatCannotBeSentIsRefusedBeforeTheFirstByte) {
  const struct {
    void (*spoil)(Workshop&, CutRequest&);
    long error;
  } cases[] = {
      {[](Workshop& shop, CutRequest&) { shop.settings.stepsPerInch.y = 0; }, DeviceError::BadResolution},
      {[](Workshop& shop, CutRequest&) { shop.settings.originOffset.x = 1L << 31; }, DeviceError::BadCoordinates},
      {[](Workshop& shop, CutRequest&) { shop.jobs.GetJobs()[0].tools[0].bladeOffset = NAN; },
       DeviceError::BadCoordinates},
      {[](Workshop&, CutRequest& request) { request.correction.scale.x = 1e9; }, DeviceError::BadCoordinates},
      {[](Workshop& shop, CutRequest&) {
         shop.page.GetRoot().GetChild(0)->GetPathList().GetPath(0)->GetPoints()[1]->position.x = NAN;
       },
       DeviceError::BadCoordinates},
      {[](Workshop&, CutRequest& request) { request.job = 1; }, DeviceError::CannotStart},
      {[](Workshop&, CutRequest& request) { request.file = CZR_Path("/nowhere/cut.plt"); }, DeviceError::CannotOpen},
      {[](Workshop& shop, CutRequest&) { shop.watcher.isCancelled = true; }, DeviceError::Cancelled},
  };
  for (const auto& one : cases) {
    Workshop shop;
    shop.AddCircle({3, 3}, 1);
    shop.AddCircle({3, 3}, 2);
    CutRequest request = shop.Request();
    one.spoil(shop, request);
    EXPECT_FALSE(shop.device->CutJob(request, shop.watcher));
    EXPECT_EQ(shop.device->GetError(), one.error) << &one - cases;
    EXPECT_EQ(shop.wire.bytes, "");
  }
}

// Cancel comes after so many bytes, mostly in the middle of a number.
struct Impatient : Watcher {
  explicit Impatient(const std::string& its) : sent(its) {}
  bool IsCancelled() const override { return sent.size() >= most; }

  const std::string& sent;
  std::size_t most = SIZE_MAX;
};

TEST(Road, ACancelledJobLeavesNoToolInTheMaterial) {
  for (const CZR_VyrnCutter* const cutter : ZR_GetCatalogue(InstallerBundle::None)) {
    Workshop shop(cutter->GetBrand());
    if (!shop.device || !dynamic_cast<CZR_VyrnDeviceHpgl*>(shop.device.get())) continue;  // others are told to stop
    SCOPED_TRACE(cutter->GetCompanyName());
    shop.UseBlade(0, 0);
    shop.wire.takesAtOnce = 7;
    shop.Add({Star({5, 5}, 3)});
    const std::string all = shop.Cut();
    const Polyline star = DecodeStrokes(DeviceKind::Plotter, all).at(0);
    for (std::size_t most = all.find('D') + 20; most < all.find('D') + 40; most += 3) {
      shop.wire.bytes.clear();
      Impatient user(shop.wire.bytes);
      user.most = most;
      EXPECT_FALSE(shop.device->CutJob({shop.document, shop.jobs}, user));
      EXPECT_EQ(shop.device->GetError(), DeviceError::Cancelled);
      const std::vector<Polyline> moves = DecodeText(shop.wire.bytes);
      const Polyline cut = DecodeStrokes(DeviceKind::Plotter, shop.wire.bytes).at(0);
      EXPECT_EQ(moves.back(), Polyline{cut.back()}) << "it is lifted where it is: " << shop.wire.bytes;
      EXPECT_TRUE(std::ranges::equal(cut, std::span(star).first(cut.size()))) << "no false line: " << shop.wire.bytes;
    }
  }
}

TEST(Road, CancelStopsAJobUnlessAllOfItIsOut) {
  for (const bool isOut : {false, true}) {
    const OneModelBrand maker{{.dialect = &Dialects::kMutoh, .markKind = MarkKind::ByCutter, .scansWithJob = true}};
    Workshop shop(maker.brand);
    shop.wire.medium = Medium::Serial;
    shop.Add({Square(1, 1, 1)});
    const BuiltMarks marks = shop.cutter.BuildMarks(shop.page).value();
    CutRequest request = shop.Request();
    request.marks = &marks;
    ZR_DeviceSleeper() = [&](auto) { shop.watcher.isCancelled = !isOut || shop.wire.bytes.ends_with("PG;"); };
    EXPECT_EQ(shop.device->CutJob(request, shop.watcher), isOut);
    EXPECT_EQ(shop.device->GetError(), isOut ? DeviceError::None : DeviceError::Cancelled);
    EXPECT_EQ(shop.wire.bytes.find("PD") != std::string::npos, isOut);
  }
}

// Squares of an inch, in places of that size.
TEST(Road, ColoursThatMeetAreCutOnceAndOneColourInOnePiece) {
  const CZR_Color kRed(200, 0, 0), kBlue(0, 0, 200);
  const struct {
    const char* what;
    std::vector<std::tuple<double, double, CZR_Color>> squares;  // from the back
    bool isImport;
    std::size_t strokes;
    double inches;
  } cases[] = {
      {"a step", {{2, 2, kRed}, {2.5, 2.5, kRed}}, false, 1, 6},
      {"a step around another colour", {{2, 2, kRed}, {2.25, 2.75, kBlue}, {2.5, 2.5, kRed}}, false, 2, 8.5},
      {"tiles", {{2, 2, kRed}, {3, 2, kRed}}, false, 2, 7},
      {"parts of a drawing", {{2, 2, kRed}, {3, 2, kRed}, {2, 3, kRed}, {3, 3, kRed}}, true, 4, 12},
      {"colours of a drawing", {{2, 2, kRed}, {3, 2, kBlue}}, true, 2, 7},
  };
  for (const auto& [what, squares, isImport, count, inches] : cases) {
    SCOPED_TRACE(what);
    Workshop shop;
    shop.UseBlade(0, 0);
    CZR_VyrnObject& drawing = *shop.page.AddObject(std::make_unique<CZR_VyrnObject>(ObjectKind::Folder));
    if (isImport) drawing.SetLibrary("drawing.svg");
    for (const auto& [left, top, color] : squares) {
      CZR_VyrnObject& square = shop.Add({Square(left, top, 1)});
      square.SetFillColor(color), square.SetStrokeColor(color);
      drawing.AddChild(ZR_RemoveFromParent(square));
    }
    const std::vector<Polyline> strokes = Strokes(shop.Cut());
    EXPECT_EQ(strokes.size(), count);
    EXPECT_NEAR(LengthOf(strokes), inches * 1016, 8);
    for (const Polyline& stroke : strokes) {
      for (std::size_t i = 1; i < stroke.size(); ++i)
        EXPECT_TRUE(stroke[i].x == stroke[i - 1].x || stroke[i].y == stroke[i - 1].y) << "straight lines stay straight";
    }
  }
}

// Drawings have such whose outlines were drawn over their colours.
TEST(Road, ALineAlongTheEdgeOfAShapeIsCutOnce) {
  Workshop shop;
  shop.UseBlade(0, 0);
  shop.Add({Square(2, 2, 1)}).SetFillColor(CZR_Color(200, 0, 0));
  shop.Add({{{1.5, 2}, {3, 2}, {3, 3.5}}}, PathEnd::Open).SetFillType(FillType::None);
  const std::vector<Polyline> strokes = Strokes(shop.Cut());
  EXPECT_EQ(strokes.size(), 3u);
  EXPECT_NEAR(LengthOf(strokes), 5 * 1016, 4);
}

// Tags that touch share their edges: each still gets its hole and its slit while something holds it.
TEST(Road, WhatLiesInShapesThatTouchIsCutBeforeTheyAreFree) {
  for (const auto& [isOneObject, fill] :
       {std::pair(false, FillType::Color), {true, FillType::Color}, {false, FillType::None}, {true, FillType::None}}) {
    Workshop shop;
    shop.UseBlade(0, 0);
    std::vector<Point> tags;
    for (const double y : {1, 2, 3}) {
      for (const double x : {1, 2, 3}) {
        tags.push_back({x, y});
        if (isOneObject) {
          shop.Add({Square(x, y, 1), Square(x + 0.4, y + 0.4, 0.2)}).SetFillType(fill);
        } else {
          shop.Add({Square(x, y, 1)}).SetFillType(fill);
          shop.Add({Square(x + 0.4, y + 0.4, 0.2)}).SetFillType(fill);
        }
        shop.Add({{{x + 0.2, y + 0.8}, {x + 0.8, y + 0.8}}}, PathEnd::Open);
      }
    }
    const std::vector<Polyline> strokes = Strokes(shop.Cut());
    Polyline all;
    for (const Polyline& stroke : strokes) all.insert(all.end(), stroke.begin(), stroke.end());
    const CZR_DoubleRect box = BoxOf(all);
    const auto whenCut = [&](Point inches) {
      const Point at = Point{box.left, box.top} + Point{4 - inches.y, 4 - inches.x} * 1016;
      return std::ranges::find_if(strokes, [at](const Polyline& each) { return DistanceToOutline(at, each) < 2; }) -
             strokes.begin();
    };
    for (const Point tag : tags) {
      long free = 0;
      for (const Point edge : {Point{0.5, 0}, {1, 0.5}, {0.5, 1}, {0, 0.5}}) free = std::max(free, whenCut(tag + edge));
      EXPECT_LT(free, long(strokes.size()));
      for (const Point inner : {Point{0.4, 0.5}, {0.5, 0.8}}) EXPECT_LT(whenCut(tag + inner), free) << tag.x << tag.y;
    }
  }
}
