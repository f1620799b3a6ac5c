// Stones, lattices and line fills on shapes.
#include "document/DocumentHooks.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectShaping.h"
#include "document/verbs/Grouping.h"
#include "formats/svg/VyrnObjectExporterSvg.h"
#include "formats/svg/VyrnObjectImporterSvg.h"
#include "generators/VyrnLatticeSettings.h"
#include "generators/VyrnLineFill.h"
#include "generators/stones/Shapes.h"
#include "generators/stones/Tally.h"
#include "generators/stones/VyrnObjectRhinestone.h"
#include "pathops/Booleans.h"
#include "pathops/Offset.h"
#include "pathops/PlainShapes.h"
#include "tests/generators/Looks.h"
#include "tests/pathops/Figures.h"

namespace {

using Stones = CZR_VyrnRhinestoneSettings;
using Lattice = CZR_VyrnLatticeSettings;
using LineFill = CZR_VyrnLineFill;

const double kPitch = Stones().GetPitch();

// Null: nothing was built.
template <class Record>
const CZR_VyrnObject* Give(const ObjectPtr& object, const std::function<void(Record&)>& change = {}) {
  Record record;
  if (change) change(record);
  ZR_GiveEffect(std::array{object.get()}, std::make_shared<Record>(record));
  return object->GetEffectObject();
}

std::vector<Point> CentersOf(const CZR_VyrnObject& object) {
  std::vector<CutPath> cut;
  ZR_CollectCutPaths(object, cut);
  std::vector<Point> centers;
  for (const CutPath& hole : cut) centers.push_back(hole.path->GetCurveBounds().Center());
  return centers;
}

TEST(Stones, KeepTheirDistanceAndLeaveTheHoleOfAnO) {
  for (const auto& [fills, adjusts, hole] : {std::tuple(false, false, 60.), {false, true, 90.}, {true, false, 60.}}) {
    const ObjectPtr ring = Circle(300, 200, 100, hole);
    Give<Stones>(ring, [&](Stones& stones) { stones.m_bFill = fills, stones.m_bAutoSpacing = adjusts; });
    const std::vector<Point> centers = CentersOf(*ring);
    EXPECT_GE(centers.size(), 31);
    EXPECT_EQ(ZR_CountStones(std::array{ring.get()}), std::ssize(centers));
    for (const Point& at : centers) {
      EXPECT_GT(ZR_Distance(at, {300, 200}), hole - 0.2);
      EXPECT_LT(ZR_Distance(at, {300, 200}), 100.2);
      for (const Point* other = centers.data(); other != &at; ++other)
        EXPECT_GE(ZR_Distance(at, *other), kPitch - 1.5001);
    }
  }
}

TEST(Stones, AreCountedOut) {
  const ObjectPtr crowded = OpenLine({{0, 0}, {100, 0}});
  AddPolygon(*crowded, {{0, 10}, {100, 10}}, PathEnd::Open);
  const struct {
    ObjectPtr shape;
    bool fills;
    std::size_t count;
    Point last;
  } cases[] = {
      {OpenLine({{0, 0}, {100, 0}}), false, 6, {5 * kPitch, 0}},
      {crowded->Duplicate(DuplicateFlags::Geometry), false, 6, {5 * kPitch, 0}},
      {Rect(0, 0, 100, 100), true, 36, {100, 98}},
      {Rect(0, 0, 100, 10), true, 6, {100, 2}},
      {Rect(0, 0, 10, 1), true, 1, {0, 0.5}},
  };
  for (const auto& each : cases) {
    Give<Stones>(each.shape, [&](Stones& stones) { stones.m_bFill = each.fills; });
    const std::vector<Point> centers = CentersOf(*each.shape);
    ASSERT_EQ(centers.size(), each.count);
    EXPECT_LT(ZR_Distance(centers.back(), each.last), 0.02);
  }
}

TEST(Stones, AutoSpacingClosesACircleEvenly) {
  for (const AutoSpacing mode : {AutoSpacing::DecreaseOrIncrease, AutoSpacing::Decrease, AutoSpacing::Increase}) {
    const ObjectPtr circle = Circle(0, 0, 20.5 * kPitch / (2 * std::numbers::pi));
    Give<Stones>(circle, [mode](Stones& stones) { stones.m_bAutoSpacing = true, stones.m_nAutoMode = mode; });
    const std::vector<Point> centers = CentersOf(*circle);
    const double step = ZR_Distance(centers[0], centers[1]);
    EXPECT_NEAR(ZR_Distance(centers.back(), centers[0]), step, 1.2) << int(mode);
    EXPECT_EQ(step > kPitch, mode == AutoSpacing::Increase);
  }
}

TEST(Stones, FollowTheSizeAndTheColorOfTheirShape) {
  const ObjectPtr box = Rect(20, 20, 120, 120);
  Give<Stones>(box, [](Stones& stones) { stones.m_bFill = true; });
  ZR_SetSize(*box, 200. / 96, box->GetHeight());
  box->RebuildEffects();
  const CZR_DoubleRect hole = box->GetEffectObject()->GetPathList().GetPath(0)->GetCurveBounds();
  EXPECT_NEAR(hole.Width(), Stones().GetDiameter(), 1e-6);
  box->SetFillColor(CZR_Color(0x0000FFu));
  EXPECT_EQ(ColorAt(Shot(*box, hole, 4), 28, 28), 0x6464E3) << "half its grey, half red";
  CZR_VyrnRhinestoneTally tally;
  ZR_TallyStones(*box, tally);
  EXPECT_EQ(tally, (CZR_VyrnRhinestoneTally{{0x0000FF, {{3.2, 66}}}}));
  EXPECT_EQ(ZR_FindStoneShape("gone")->GetName(), "Stone Round.svg");
  EXPECT_EQ(ZR_FindStoneShape("Stone Sq.svg")->GetName(), "Stone Sq.svg");
}

// The cutter makes no half holes.
TEST(Stones, AClipShowsThemWholeOrNotAtAll) {
  const ObjectPtr group = ZR_NewContainer(ObjectKind::Group);
  ObjectPtr line = OpenLine({{0, 20}, {100, 20}});
  Give<Stones>(line);
  group->AddChild(std::move(line));
  group->AddChild(Rect(-20, 0, 3 * kPitch, 40));  // through the middle of the fourth
  group->SetOwn(Attributes::ClipMode, ClipMode::Path);
  const CZR_Image picture = Shot(*group, {0, 0, 100, 40});
  EXPECT_NE(ColorAt(picture, 2 * kPitch, 20), 0xFFFFFF);
  EXPECT_EQ(ColorAt(picture, 3 * kPitch - 2, 20), 0xFFFFFF);
  EXPECT_EQ(ZR_CountStones(std::array{group.get()}), 3);
}

TEST(Stones, ByThemselvesStayRound) {
  CZR_VyrnObjectRhinestone stones;
  stones.AddStones(std::array{Point{50, 50}});
  for (const auto& [x, y, factor] : {std::tuple(2., 1.1, 2.), {0.5, 1.5, 1.5}}) {
    const double before = stones.GetWidth();
    ZR_Scale(stones, x, y);
    EXPECT_NEAR(stones.GetWidth(), before * factor, 1e-9);
    EXPECT_NEAR(stones.GetHeight(), before * factor, 1e-9);
  }
}

TEST(Lattice, AndItsInverseAddUpToTheShape) {
  const ObjectPtr ring = Circle(500, 300, 120, 40);
  const double whole = AreaOf(ring.get());
  for (const auto& [bars, angle, rotate, share] : {std::tuple(LatticeBars::Both, 30., 0., 7. / 16),
                                                   {LatticeBars::Both, 0., 45., 7. / 16},
                                                   {LatticeBars::Horizontal, 0., 0., 0.25},
                                                   {LatticeBars::Vertical, 330., 100., 0.25}}) {
    double areas[2];
    for (const bool inverse : {false, true}) {
      areas[inverse] = AreaOf(Give<Lattice>(ring, [&](Lattice& lattice) {
        lattice.m_nLineTypes = bars, lattice.m_dAngle = angle, lattice.m_dRotate = rotate, lattice.m_bInverse = inverse;
      }));
    }
    EXPECT_NEAR((areas[0] + areas[1]) / whole, 1, 0.005) << int(bars) << " " << angle;
    EXPECT_NEAR(areas[0] / whole, share, 0.04) << int(bars) << " " << angle;
  }
  const ObjectPtr box = Rect(0, 0, 96, 96);
  ExpectBounds(
      Give<Lattice>(box, [](Lattice& lattice) { lattice.m_nLineTypes = LatticeBars::Vertical, lattice.m_dAngle = 0; }),
      {4.8, 0, 91.2, 96});
}

// A blackout has no holes, but those of its lattice are seen, whatever is made of it.
TEST(Lattice, KeepsItsHolesOnABlackout) {
  ZR_DocumentHooks().shadow = ZR_BuildShadow;
  const CZR_Path file = CZR_Path().SetInTemporaryFolder("lattice.svg");
  for (const OutlineStyle style : {OutlineStyle::Blackout, OutlineStyle::ShadowBlackout}) {
    CZR_VyrnDocument document;
    CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
    CZR_VyrnObject* const ring = page.AddObject(Circle(500, 300, 120, 40));
    ring->SetStyle(style);
    ZR_GiveEffect(std::array{ring}, std::make_shared<Lattice>());
    CZR_VyrnExportOptions options;
    EXPECT_TRUE(CZR_VyrnObjectExporterSvg().Export(page, file, options));
    const ObjectPtr made[] = {ZR_PlainShape(*ring), ZR_Unite(std::array{ring}, Smoothing(false)),
                              CZR_VyrnObjectImporterSvg().Import(file, ImportFlags::None)};
    for (const ObjectPtr& each : made)
      EXPECT_NEAR(AreaOf(each.get()) / AreaOf(ring), 1, 0.01) << int(style) << " " << &each - made;
  }
}

TEST(LineFill, EveryKindLiesInside) {
  using enum LineFillKind;
  const struct {
    LineFillKind kind;
    double angle;
    int passes = 0;
    double cover = 0;  // the lines' length times the spacing, in areas
    double gradient = 3;
  } cases[] = {{Lines, 0, 0, 1},     {Lines, 33, 2, 3},     {Contours, 0, 0, 0.95},          {Rays, 5},
               {GraduatedLines, 45}, {GraduatedCircles, 0}, {GraduatedLines, 135, 0, 0, 0.7}};
  for (const auto& each : cases) {
    SCOPED_TRACE(&each - cases);
    const ObjectPtr ring = Circle(500, 300, 120, 24);
    const double area = AreaOf(ring.get());
    ring->SetStrokeType(StrokeType::None);
    ring->SetFillColor(CZR_Color(0x123456u));
    const CZR_VyrnObject* const fill = Give<LineFill>(ring, [&](LineFill& how) {
      how.kind = each.kind, how.angle = each.angle, how.passes = each.passes;
      how.gradientLength = each.gradient, how.startSpacing = 0.2;
    });
    ASSERT_TRUE(fill);
    for (const CZR_VyrnPath* path : PathsOf(fill)) {
      for (const Point at : path->Flatten({.splitLines = true})) ASSERT_NEAR(ZR_Distance(at, {500, 300}), 72, 48.2);
    }
    if (each.cover > 0) {
      EXPECT_NEAR(LengthOf(fill) * 4.8 / area / each.cover, 1, 0.02);
    }
    EXPECT_EQ(ring->GetFillType().value, FillType::None);
    EXPECT_EQ(fill->GetStrokeColor().value, CZR_Color(0x123456u));
  }
}

TEST(LineFill, RunsToAndFroAndCutsAKeptOutlineOnce) {
  const ObjectPtr box = Rect(0, 0, 96, 96);
  const auto paths = PathsOf(Give<LineFill>(box, [](LineFill& how) { how.keepOutline = true; }));
  EXPECT_EQ(paths[0]->GetLastPoint()->position.x, paths[1]->GetFirstPoint()->position.x);
  std::vector<CutPath> cut;
  ZR_CollectCutPaths(*box, cut);
  EXPECT_EQ(std::ranges::count_if(cut, [](const CutPath& each) { return each.path->IsClosed(); }), 1);
}

TEST(LineFill, ItsLinesBecomeAreasAndStonesStay) {
  ObjectPtr lines = Rect(0, 0, 96, 96), stones = Rect(200, 0, 296, 96);
  const std::size_t count = PathsOf(Give<LineFill>(lines)).size();
  Give<Stones>(stones);
  Bench bench;
  bench.Add(std::move(lines), "lines");
  bench.Add(std::move(stones), "stones");
  ZR_StrokesToPaths(bench.All());
  EXPECT_EQ(Tree(*bench.folder), "{lines (stroke),stones}");
  EXPECT_EQ(PathsOf(bench.All()[0]).size(), count);
}

}  // namespace
