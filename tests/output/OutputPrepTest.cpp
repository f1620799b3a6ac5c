#include <gmock/gmock.h>

#include <numbers>

#include "document/Change.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/objects/VyrnPierceSettings.h"
#include "document/style/VyrnStrokePattern.h"
#include "draw/DrawContext.h"
#include "draw/Image.h"
#include "draw/VyrnGradient.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "output/CutResult.h"
#include "output/Shading.h"
#include "output/VyrnOutputPrep.h"
#include "tests/document/objects/Objects.h"

namespace {

using testing::ElementsAre, testing::IsEmpty;
using Objects = std::vector<CZR_VyrnObject*>;

class OutputPrep : public testing::Test {
 protected:
  CZR_VyrnObject& Add(const char* name, ObjectPtr object, bool weld = false) {
    object->SetName(name);
    object->SetWeld(weld);
    return *page.AddObject(std::move(object));
  }
  static void SetDashes(CZR_VyrnObject& object, CZR_VyrnStrokePattern::Lengths lengths) {
    object.SetDashPattern(std::make_shared<CZR_VyrnStrokePattern>(lengths));
  }
  Objects Run(const CZR_VyrnOutputOptions& options = {}, OutputFilter filter = OutputFilter::None) {
    const std::uint64_t stamp = page.GetRoot().GetChangeStamp();
    prep.AddCuttableObjects(&page);
    prep.Process(options);
    EXPECT_EQ(page.GetRoot().GetChangeStamp(), stamp);
    Objects out;
    prep.CollectPaths(out, filter);
    return out;
  }

  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  CZR_VyrnOutputPrep prep;
};

std::vector<std::string> Names(const Objects& objects) {
  std::vector<std::string> names;
  for (const CZR_VyrnObject* object : objects) names.push_back(object->GetName().value);
  return names;
}

double SquareInches(const CZR_VyrnObject& object) {
  double twice = 0;
  for (const auto& path : object.GetPathList().GetPaths()) {
    const std::vector<Point> corners = path->Flatten({});
    for (std::size_t i = 1; i < corners.size(); ++i) twice += ZR_Cross(corners[i - 1], corners[i]);
  }
  return std::abs(twice) / 2 / 96 / 96;
}

// The pixels of an outline, four a unit.
CZR_Image Stroked(const CZR_VyrnObject& object) {
  CZR_DrawContext context;
  context.CreateSurface(800, 800, SurfaceKind::Mask);
  context.Scale(4, 4);
  object.Draw(context, DrawFlags::Stroke | DrawFlags::Fill, {});
  return context.CreateImage();
}

}  // namespace

TEST_F(OutputPrep, WeldsWhatOverlapsAndNothingElse) {
  CZR_VyrnObject& first = Add("first", Box(1, 1, 3, 2), true);
  first.SetTool(2);
  first.SetCutDrawType(CutDrawType::Draw);
  first.SetSelected(true);
  Add("not marked", Box(1, 1, 2, 2));
  Add("through the next one", Box(2, 2.5, 5, 3.5), true);
  Add("crossing, with no corner inside", Box(2, 0, 2.5, 3), true);
  CZR_VyrnObject& frame = Add("frame", Box(6, 6, 9, 9), true);
  frame.GetPathList().AddRect({6.5 * 96, 6.5 * 96, 8.5 * 96, 8.5 * 96});
  Add("in its hole", Box(7, 7, 8, 8), true);
  Add("flap", Box(10, 1, 11, 2), true);
  Add("0.005 mm beside it", Box(11.0002, 1, 12, 2), true);

  const Objects out = Run();
  ASSERT_THAT(Names(out), ElementsAre("first", "not marked", "frame", "in its hole", "flap"));
  EXPECT_EQ(out[4]->GetPathCount(), 1);
  EXPECT_NEAR(SquareInches(*out[0]), 2 + 3 + 1.5 - 0.5 - 0.25, 1e-3);
  EXPECT_EQ(out[0]->GetTool().value, 2);
  EXPECT_EQ(out[0]->GetCutDrawType().value, CutDrawType::Draw);
  EXPECT_THAT(Names(Run({}, OutputFilter::OnlySelected)), ElementsAre("first"));
  EXPECT_EQ(Run({.weld = false}).size(), 8u);
}

TEST_F(OutputPrep, WeldLeavesNoThinCrumbBetweenParts) {
  Add("above", Box(1, 1, 2, 1.5), true);
  Add("0.05 mm below it", Box(1, 1.502, 2, 2), true);
  Add("over both", Box(1, 1.2, 1.4, 1.8), true);
  Add("0.5 mm beside that", Box(1.42, 1.2, 2, 1.8), true);
  EXPECT_EQ(Run()[0]->GetPathCount(), 1);
}

TEST_F(OutputPrep, ThoseThatCannotBeUnitedGoOutAsTheyAre) {
  Add("small", Box(1, 1, 2, 2), true);
  Add("light years wide", Box(1.5, 1.5, 1e20, 3), true);
  EXPECT_EQ(Run({.crop = false}).size(), 2u);
}

// A damaged text may have letters with outlines of a million points.
TEST_F(OutputPrep, HugeOutlinesThatDoNotMeetAreToldApartSoon) {
  for (const double radius : {1e5, 1e12}) {
    CZR_VyrnObject& ring = Add("ring", std::make_unique<CZR_VyrnObjectShape>(), true);
    for (const double part : {1., 0.95}) {
      const double side = radius * part;
      ring.GetPathList().AddEllipse({-side, -side, side, side});
    }
    const double inner = radius * 0.9;
    Add("disc inside it", std::make_unique<CZR_VyrnObjectShape>(), true)
        .GetPathList()
        .AddEllipse({-inner, -inner, inner, inner});
  }
  EXPECT_EQ(Run({.crop = false}).size(), 4u);
}

TEST_F(OutputPrep, DashesLieWhereTheMatShowsThem) {
  CZR_VyrnObject& shape = Add("dashed", Box(0.1, 0.1, 0.9, 0.7), true);
  shape.GetPathList().AddEllipse({20, 90, 150, 170});
  shape.GetPathList().AddRoundedRect({100, 10, 180, 60}, 3, 3);  // curves shorter than a dash or a gap
  Line(0.4, 1.9, 2, 1.95)->GetPathList().MovePathsTo(shape.GetPathList());
  shape.SetFillAlpha(0);
  shape.SetStrokeJoin(StrokeJoin::Round);
  SetDashes(shape, {11, 7, 3});
  const CZR_Image shown = Stroked(shape);
  for (const double right : {12.0, 1.3}) {
    const Objects out = Run({.area = {0.3, 0, right, 12}});
    ASSERT_EQ(out.size(), 1u);
    EXPECT_TRUE((CZR_DoubleRect{0.3 * 96 - 1e-6, 0, right * 96 + 1e-6, 1152}).Contains(out[0]->GetBounds()));
    const CZR_Image made = Stroked(*out[0]);
    long different = 0;
    for (long y = 0; y < 800; ++y) {
      for (long x = 124; x < std::min(800.0, right * 384 - 8); ++x) {
        different += std::abs(*shown.GetPixelAddress(x, y) - *made.GetPixelAddress(x, y)) > 200;
      }
    }
    EXPECT_EQ(different, 0) << right;
  }
}

TEST_F(OutputPrep, ClippedDashesStayWhereTheyAre) {
  CZR_VyrnObject& group = Add("group", std::make_unique<CZR_VyrnObjectGroup>());
  CZR_VyrnObject& line = *group.AddChild(Line(1, 2, 9, 2));
  group.AddChild(Box(2.5, 1, 4, 3));
  group.SetOwn(Attributes::ClipMode, ClipMode::Path);
  SetDashes(line, {96, 96});  // from 1 to 2, 3 to 4 and so on
  const Objects out = Run();
  ASSERT_EQ(out.size(), 1u);
  ASSERT_EQ(out[0]->GetPathCount(), 1u);
  ExpectBox(*out[0], 3, 2, 4, 2);
}

// A white flame with a black edge, cropped at its right side; a blue slash across a box; in a lantern a slit, and a
// black slash on a broader white one.
TEST_F(OutputPrep, ThickLinesAreTheStripesThatOneSees) {
  CZR_VyrnObject& group = Add("group", std::make_unique<CZR_VyrnObjectGroup>());
  CZR_VyrnObject& flame = *group.AddChild(Box(1, 1, 5, 5));
  flame.SetName("flame");
  flame.SetFillColor({255, 255, 255});
  flame.SetStrokeJoin(StrokeJoin::Miter);
  group.AddChild(Box(0, 0, 3, 9));
  group.SetOwn(Attributes::ClipMode, ClipMode::Path);
  Add("box", Box(6, 1, 10, 5)).SetFillType(FillType::None);
  Add("slash", Line(6, 3, 10, 3)).SetStrokeColor({0, 0, 255});
  Add("lantern", Box(1, 6, 5, 10));
  Add("slit", Line(2, 7, 2, 9));
  Add("gap", Line(4, 7, 4, 9)).SetStrokeColor({255, 255, 255});
  Add("on it", Line(4, 7, 4, 9));
  page.NumberObjects();
  flame.SetStrokeWidth(8);
  for (const int i : {2, 4, 5, 6}) page.GetRoot().GetChild(i)->SetStrokeWidth(i == 5 ? 16 : 8);
  EXPECT_EQ(Run().size(), 7u);
  const Objects out = Run({.stripes = true});
  ASSERT_THAT(Names(out), ElementsAre("flame", "flame", "box", "slash", "lantern", "slit", "gap", "on it"));
  ExpectBox(*out[0], 1, 1, 3, 5);
  EXPECT_NEAR(SquareInches(*out[1]), 8 * 8 / 96., 1e-3);  // and none along the clip
  EXPECT_EQ(out[1]->GetFillColor().value, flame.GetStrokeColor().value);
  for (const int i : {3, 5, 6, 7}) EXPECT_EQ(out[i]->GetPathList().GetPath(0)->IsClosed(), i != 5) << i;
}

// A ball with a line as wide as itself, a letter made bolder, and one whose hole the line closes.
TEST_F(OutputPrep, AFillAndItsThickLineOfOneColorAreOnePiece) {
  const auto add = [this](const char* name, ObjectPtr object, double line) -> CZR_VyrnPathList& {
    CZR_VyrnObject& shape = Add(name, std::move(object));
    shape.SetStrokeWidth(line * 96);
    shape.SetStrokeJoin(StrokeJoin::Miter);
    shape.SetFillColor(shape.GetStrokeColor().value);
    return shape.GetPathList();
  };
  add("ball", std::make_unique<CZR_VyrnObject>(), 1).AddEllipse({144, 144, 240, 240});
  add("bold", Box(4, 1, 7, 4), 0.4).AddRect({480, 192, 576, 288});
  add("closed", Box(8, 1, 11, 4), 0.4).AddRect({864, 192, 888, 216});
  const auto measure = [this](bool stripes) {
    std::vector<double> sizes;
    for (const CZR_VyrnObject* const each : Run({.stripes = stripes})) sizes.push_back(SquareInches(*each));
    return sizes;
  };
  using testing::DoubleNear;
  EXPECT_THAT(measure(true), ElementsAre(DoubleNear(std::numbers::pi, 1e-2), DoubleNear(3.4 * 3.4 - 0.6 * 0.6, 1e-3),
                                         DoubleNear(3.4 * 3.4, 1e-3)));
  EXPECT_NEAR(measure(false)[0], std::numbers::pi / 4, 1e-2);
  page.GetRoot().GetChild(1)->SetFillType(FillType::Gradient);  // whose color before is not seen
  EXPECT_EQ(measure(true).size(), 4u);
}

TEST_F(OutputPrep, FoldsAreDashesForACutterThatCannotScore) {
  const CZR_VyrnObject& fold = Add("fold", Line(1, 1, 9, 1));
  page.GetRoot().GetChild(0)->SetCutDrawType(CutDrawType::Score);
  EXPECT_EQ(Run()[0], &fold);
  ZR_CutsFoldsAsDashes() = [] { return true; };
  const Objects out = Run();
  ZR_CutsFoldsAsDashes() = {};
  ASSERT_EQ(out.size(), 1u);
  EXPECT_GT(out[0]->GetPathList().GetPaths().size(), 10u);
  EXPECT_EQ(out[0]->GetCutDrawType().value, CutDrawType::Cut);
  EXPECT_EQ(fold.GetCutDrawType().value, CutDrawType::Score);
}

TEST_F(OutputPrep, NothingGoesOutBeyondTheArea) {
  const CZR_VyrnObject& inside = Add("on the edge", Box(0, 0, 12, 1));
  Add("outside", Box(13, 1, 14, 2));
  Add("welded", Box(10, 3, 11.5, 4), true);
  Add("overhanging", Box(11, 3, 13, 4), true);
  Add("one stroke", Box(11, 6, 13, 7));
  SetDashes(Add("endless dashes", Line(1, 5, 11, 5)), {1e-9, 1e-9});
  const Objects out = Run();
  ASSERT_THAT(Names(out), ElementsAre("on the edge", "welded", "one stroke", "endless dashes"));
  EXPECT_EQ(out[0], &inside);
  ExpectBox(*out[1], 10, 3, 12, 4);
  EXPECT_EQ(out[2]->GetPathCount(), 1);
}

// Whatever becomes of the lines at the edge of a clip.
TEST_F(OutputPrep, LettersThatOverlapAreOnePieceInAClip) {
  for (const FillType fill : {FillType::Color, FillType::None}) {
    for (const ClippedAs clipped : {ClippedAs::Pieces, ClippedAs::Strokes}) {
      CZR_VyrnObject& group = Add("group", std::make_unique<CZR_VyrnObjectGroup>());
      CZR_VyrnObject& text = *group.AddChild(std::make_unique<CZR_VyrnObjectGroup>());
      for (const CZR_DoubleRect& box : {CZR_DoubleRect{96, 96, 288, 192}, CZR_DoubleRect{192, 144, 384, 288}}) {
        CZR_VyrnObject& letter = *text.AddChild(std::make_unique<CZR_VyrnObject>(ObjectKind::Glyph));
        letter.GetPathList().AddRect(box);
        letter.SetFillType(fill);
        letter.SetCutPreset(std::make_shared<const CZR_VyrnCutMaterialPreset>());  // as a saved text has them
      }
      group.AddChild(Box(0, 0, 3.5, 9));
      group.SetClipMode(ClipMode::Path);
      const Objects out = Run({.joinLetters = true, .clipped = clipped});
      ASSERT_EQ(out.size(), 1u);
      EXPECT_TRUE(prep.IsLetter(*out[0]));
      ASSERT_EQ(out[0]->GetPathCount(), 1);
      const bool goesAlongEdge = fill == FillType::Color && clipped == ClippedAs::Pieces;
      EXPECT_NEAR(out[0]->GetPathList().GetPath(0)->GetLength() / 96, goesAlongEdge ? 9 : 7.5, 1e-2);
      prep.Reset();
      group.SetVisible(false);
    }
  }
}

TEST_F(OutputPrep, WhatAGroupClipsAwayIsNotCut) {
  for (const ClipMode mode : {ClipMode::Path, ClipMode::Mask}) {
    CZR_VyrnObject& outer = Add("outer", std::make_unique<CZR_VyrnObjectGroup>());
    CZR_VyrnObject& inner = *outer.AddChild(std::make_unique<CZR_VyrnObjectGroup>());
    const auto add = [&](const char* name, ObjectPtr object) -> CZR_VyrnObject& {
      object->SetName(name);
      return *inner.AddChild(std::move(object));
    };
    const CZR_VyrnObject& whole = add("up to the edge", Box(2, 2, 3, 3));
    add("hidden", Box(7, 2, 8, 3));
    add("filled", Box(5, 2, 7, 3)).SetTool(2);
    add("a line", Box(5, 3.5, 7, 4)).SetFillType(FillType::None);
    add("welded", Box(1, 4, 3, 6)).SetWeld(true);
    add("with that", Box(2.5, 4.5, 4, 6)).SetWeld(true);
    add("pierced", Line(4, 3, 7, 3)).GetPathList().GetPath(0)->pierce = true;
    add("window", Box(2, 2, 6, 6));
    outer.AddChild(Box(0, 0, 9, 5))->SetName("outer window");
    for (CZR_VyrnObject* group : {&outer, &inner}) group->SetOwn(Attributes::ClipMode, mode);

    const Objects out = Run();
    ASSERT_THAT(Names(out), ElementsAre("up to the edge", "filled", "a line", "welded", "pierced"));
    EXPECT_EQ(out[0], &whole);
    EXPECT_NEAR(SquareInches(*out[1]), 1, 1e-3);
    EXPECT_EQ(out[1]->GetTool().value, 2);
    ExpectBox(*out[2], 5, 3.5, 6, 4);
    EXPECT_EQ(out[2]->GetPathCount(), 1) << "its first node is inside, and no end";
    EXPECT_FALSE(out[2]->GetPathList().GetPath(0)->IsClosed());
    EXPECT_NEAR(SquareInches(*out[3]), 1.5, 1e-3);
    EXPECT_EQ(out[4]->GetPathList().GetPointCount(), 1u);

    // Pixels are clipped by the groups, which a union has left.
    const Objects painted = Run({.clipped = ClippedAs::Pixels});
    ASSERT_THAT(Names(painted), ElementsAre("up to the edge", "hidden", "filled", "a line", "welded", "pierced"));
    EXPECT_EQ(painted[2]->GetParent(), &inner);
    ExpectBox(*painted[4], 2, 4, 4, 5);
    prep.Reset();
    outer.SetVisible(false);
  }
}

// A pattern's piece that ends at the edge of its page, where files round a little.
TEST_F(OutputPrep, ALineAlongTheEdgeOfItsClipIsCut) {
  CZR_VyrnObject& group = Add("page", std::make_unique<CZR_VyrnObjectGroup>());
  group.AddChild(Box(4, 2, 6.0001, 9))->SetFillType(FillType::None);
  group.AddChild(Box(1, 1, 6, 6));
  group.SetOwn(Attributes::ClipMode, ClipMode::Path);
  const Objects out = Run();
  ASSERT_EQ(out.size(), 1u);
  EXPECT_NEAR(out[0]->GetPathList().GetPath(0)->GetLength() / 96, 4 + 2 + 4, 0.01);
}

// Holes along the members' own outlines would leave the seen shape open where the clip cuts it.
TEST_F(OutputPrep, PiercedShapesAreClosedAlongTheClip) {
  const struct {
    const char* name;
    CZR_DoubleRect member;
    FillType fill;
    CZR_DoubleRect outerClip, seen;
    std::size_t holes;
  } cases[] = {
      {"cut by the clip", {1, 1, 4, 3}, FillType::Color, {0, 0, 9, 9}, {2, 2, 4, 3}, 12},
      {"cut by both", {1, 1, 4, 3}, FillType::Color, {0, 0, 3, 9}, {2, 2, 3, 3}, 8},
      {"inside", {3, 3, 5, 4}, FillType::Color, {0, 0, 9, 9}, {3, 3, 5, 4}, 12},
      {"a mere line", {1, 1, 4, 3}, FillType::None, {0, 0, 9, 9}, {2, 2, 4, 3}, 7},
  };
  for (const auto& [name, member, fill, outerClip, seen, holes] : cases) {
    CZR_VyrnObject& outer = Add("outer", std::make_unique<CZR_VyrnObjectGroup>());
    CZR_VyrnObject& inner = *outer.AddChild(std::make_unique<CZR_VyrnObjectGroup>());
    CZR_VyrnObject& pierced = *inner.AddChild(Box(member.left, member.top, member.right, member.bottom));
    pierced.SetFillType(fill);
    inner.AddChild(Box(2, 2, 6, 5));
    outer.AddChild(Box(outerClip.left, outerClip.top, outerClip.right, outerClip.bottom));
    for (CZR_VyrnObject* group : {&outer, &inner}) group->SetClipMode(ClipMode::Path);
    outer.SetEffect(std::make_shared<CZR_VyrnPierceSettings>(0.5));
    const Objects out = Run();
    ASSERT_EQ(out.size(), 1u) << name;
    const CZR_VyrnPathList& cut = out[0]->GetRenderPathList(RenderFlags::All);
    EXPECT_EQ(cut.GetPointCount(), holes) << name;
    EXPECT_TRUE(ZR_Inset(ZR_ScaledBox(seen, 96), -0.1).Contains(cut.GetCurveBounds())) << name;
    EXPECT_TRUE(std::ranges::all_of(cut.GetPaths(), [](const auto& path) { return path->pierce; })) << name;
    prep.Reset();
    outer.SetVisible(false);
  }
}

TEST_F(OutputPrep, ManyMembersShareARoundWindow) {
  CZR_VyrnObject& group = Add("group", std::make_unique<CZR_VyrnObjectGroup>());
  for (int i = 0; i < 400; ++i) {
    const double left = 1 + i % 20 * 0.5, top = 1 + i / 20 * 0.5;
    group.AddChild(Box(left, top, left + 0.5, top + 0.5));
  }
  auto ring = std::make_unique<CZR_VyrnObjectShape>();
  for (const double radius : {4.3, 1.7}) ring->GetPathList().AddEllipse(ZR_BoxAround({6 * 96, 6 * 96}, radius * 96));
  group.AddChild(std::move(ring));
  group.SetOwn(Attributes::ClipMode, ClipMode::Path);
  double area = 0;
  for (const CZR_VyrnObject* const part : Run()) area += SquareInches(*part);
  EXPECT_NEAR(area, std::numbers::pi * (4.3 * 4.3 - 1.7 * 1.7), 0.05);
}

TEST_F(OutputPrep, AClipIsCutOnlyAsTheEdgeOfAPicture) {
  CZR_VyrnObject& group = Add("group", std::make_unique<CZR_VyrnObjectGroup>());
  CZR_VyrnObject &ground = *group.AddChild(Box(1, 1, 5, 5)), &window = *group.AddChild(Box(2, 2, 5, 4));
  ground.SetName("ground");
  window.SetName("window");
  group.SetOwn(Attributes::ClipMode, ClipMode::Path);
  const Objects out = Run();
  ASSERT_THAT(Names(out), ElementsAre("ground"));
  ExpectBox(*out[0], 2, 2, 5, 4);

  ground.SetFillType(FillType::None);
  EXPECT_THAT(Names(Run()), ElementsAre("ground"));
  group.InsertChild(std::make_unique<CZR_VyrnObject>(ObjectKind::Image), 0)->GetPathList().AddRect({0, 0, 999, 999});
  EXPECT_THAT(Names(Run({}, OutputFilter::NoImages)), ElementsAre("ground", "window"));
  group.SetOwn(Attributes::ClipMode, ClipMode::Mask);
  window.SetFillColor(CZR_Color(StandardColor::Black));  // the picture is not seen, either
  EXPECT_THAT(Run({}, OutputFilter::NoImages), ElementsAre());
  group.SetOwn(Attributes::ClipMode, ClipMode::Path);
  ground.SetFillType(FillType::Color);
  EXPECT_THAT(Names(Run({}, OutputFilter::NoImages)), ElementsAre("ground"));
  window.SetVisible(false);  // and the mat shows nothing
  prep.Reset();
  EXPECT_THAT(Run({}, OutputFilter::NoImages), ElementsAre());
}

TEST_F(OutputPrep, FiltersPassOverKindsButNotOverGroupsThatClip) {
  Add("contour", Box(0, 0, 1, 1)).SetCutDrawType(CutDrawType::PrintCutCut);
  Add("printed", Box(0, 0, 1, 1)).SetCutDrawType(CutDrawType::PrintCutPrint);
  Add("hidden", Box(0, 0, 1, 1)).SetVisible(false);
  Add("picture", std::make_unique<CZR_VyrnObject>(ObjectKind::Image));
  CZR_VyrnObject& clipping = Add("clipping", std::make_unique<CZR_VyrnObjectGroup>());
  clipping.AddChild(Box(0, 0, 1, 1))->SetCutDrawType(CutDrawType::PrintCutPrint);
  clipping.SetClipMode(ClipMode::Path);

  Objects out;
  prep.AddPrintableObjects(&page);
  prep.Process({});
  prep.CollectPaths(out, OutputFilter::NoImages | OutputFilter::NoOnlyPrinted);
  EXPECT_THAT(Names(out), ElementsAre("clipping"));

  out.clear();
  prep.Reset();
  prep.AddCuttableObjectsAndImages(&page);
  prep.Process({});
  prep.CollectPathsAndImages(out);
  prep.CollectPathsAndImages(out, OutputFilter::NoOnlyCut);
  EXPECT_THAT(Names(out), ElementsAre("contour", "picture", "picture"));
}

// A shape that was drawn after the design was weeded would fall apart along them.
TEST_F(OutputPrep, WeedingLinesAreLeftOutUnderANewShapeAndAcrossOne) {
  CZR_VyrnObject& weeding = Add("<Weeding>", Line(1, 3, 9, 3));
  for (const ObjectPtr& more : {Line(4.5, 2, 4.5, 2.8), Line(1, 8, 9, 8)})
    weeding.GetPathList().AddPathCopies(more->GetPathList());
  weeding.SetFillType(FillType::None);
  Add("around the second, and across the first", Box(4, 1, 5, 4));
  const CutSheet sheet(page, document.GetCutPlan(), {});
  ASSERT_EQ(sheet.GetObjects().size(), 2u);
  ASSERT_EQ(sheet.GetObjects()[0]->GetPathCount(), 1);
  ExpectBox(*sheet.GetObjects()[0], 1, 8, 9, 8);
}

// On an apple there is a shine, and below it a soft shadow. A flame that fades away is seen beside its candle.
TEST_F(OutputPrep, ShineAndShadowAreNotCut) {
  const auto add = [this](const char* name, const CZR_DoubleRect& inches, CZR_VyrnGradient::Type type) {
    const CZR_DoubleRect box = ZR_ScaledBox(inches, kUnitsPerInch);
    CZR_VyrnGradient gradient;
    gradient.SetStartEndStops({}, {}, 1, 0);
    if (type == CZR_VyrnGradient::kLinear)
      gradient.SetLinearPoints(box.left, box.bottom, box.left, box.top);
    else
      gradient.SetRadialCircles(box.Center().x, box.Center().y, 0, box.Center().x, box.Center().y, box.Width() / 2);
    CZR_VyrnObject& object = Add(name, Box(inches.left, inches.top, inches.right, inches.bottom));
    object.SetStrokeType(StrokeType::None);
    object.SetFillType(FillType::Gradient);
    object.SetGradient(std::make_shared<CZR_VyrnGradient>(gradient));
  };
  add("shadow", {1, 4, 5, 8}, CZR_VyrnGradient::kRadial);
  Add("apple", Box(2, 2, 4, 6));
  add("shine", {2.5, 2.5, 3, 3}, CZR_VyrnGradient::kLinear);
  add("flame", {2.5, 1, 3, 2}, CZR_VyrnGradient::kLinear);
  Objects objects = Run();
  const auto shading = ZR_FindShading(objects);
  std::erase_if(objects, [&shading](const CZR_VyrnObject* each) { return !shading.contains(each); });
  EXPECT_THAT(Names(objects), ElementsAre("shadow", "shine"));
  EXPECT_THAT(ZR_FindShading(objects), IsEmpty()) << "a film of its own";
}

// Of a damaged file: their whole outlines would fill the memory, once for each job.
TEST_F(OutputPrep, HugeShapesThatOverlapAreKeptInFewPoints) {
  for (const std::uint8_t green : {0, 255}) {
    CZR_VyrnObject& disc = Add("disc", std::make_unique<CZR_VyrnObjectShape>());
    disc.GetPathList().AddEllipse({100. + green, -1.9e6, 500. + green, 1.9e6});
    disc.SetFillColor({0, green, 0});
  }
  const CutSheet sheet(page, document.GetCutPlan(), {});
  const CutResult result(sheet.MakeFilm());
  ASSERT_FALSE(result.GetOpened().empty());
  for (const std::vector<Point>& outline : result.GetOpened()) EXPECT_LT(outline.size(), 100'000u);
}
