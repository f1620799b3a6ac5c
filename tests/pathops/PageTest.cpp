// Verbs that change a page: what they leave, where, and that it can be undone.
#include "core/threads/Stopping.h"
#include "document/Report.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnPierceSettings.h"
#include "document/undo/EditScope.h"
#include "document/undo/UndoManager.h"
#include "pathops/Brush.h"
#include "pathops/Crop.h"
#include "pathops/Join.h"
#include "pathops/Knife.h"
#include "pathops/Knockout.h"
#include "pathops/Offset.h"
#include "pathops/PlainShapes.h"
#include "pathops/Simplify.h"
#include "pathops/Split.h"
#include "pathops/StencilBridge.h"
#include "pathops/VyrnObjectSweep.h"
#include "raster/VyrnObjectImage.h"
#include "tests/document/undo/ExactCodec.h"
#include "tests/pathops/Figures.h"
#include "tests/pathops/Verbs.h"
#include "tests/text/Letters.h"
#include "text/VyrnObjectGroupText.h"

namespace {

void OffsetEach(ObjectSpan objects, double distance) {
  CZR_VyrnObjectUtilsOffset offset(objects);
  offset.OffsetEach({.distance = distance});
  offset.ApplyEach();
}

CZR_VyrnPage& PageOf(ObjectSpan objects) { return *objects[0]->GetPage(); }
constexpr double kInch = 96;

// In a moved and turned group, between two locked dots, these are seen: a, the square from 0, 0 to 96, 96 with a hole
// from 8, 8 to 24, 24; in front of it b, from 48, 48 to 144, 144. The verb gets b and a.
const struct Case {
  const char* name;
  void (*verb)(ObjectSpan);
  const char* tree;
  double area;
  CZR_DoubleRect bounds{0, 0, 144, 144};
} kCases[] = {
    {"weld", [](ObjectSpan in) { WeldObjects(in, true); }, "<Union>", 15872},
    {"weld of one", [](ObjectSpan in) { WeldObjects(in.first(1), true); }, "a,b", 18176},
    {"merge", [](ObjectSpan in) { ZR_MergeObjects(in); }, "<Merge>", 13568},
    {"intersect",
     [](ObjectSpan in) { CombineObjects(in, PairOp::Intersection, true); },
     "<Intersection>{}",
     2304,
     {48, 48, 96, 96}},
    {"exclude", [](ObjectSpan in) { CombineObjects(in, PairOp::Exclude, false); }, "<Exclude>", 13568},
    {"front",
     [](ObjectSpan in) { CombineObjects(in, PairOp::FrontMinusBack, true); },
     "<F-B>{}",
     6912,
     {48, 48, 144, 144}},
    {"back", [](ObjectSpan in) { CombineObjects(in, PairOp::BackMinusFront, true); }, "<B-F>{}", 6656, {0, 0, 96, 96}},
    {"break", [](ObjectSpan in) { ZR_BreakApart(in); }, "a <break>{a (1),a (2)},b", 18688},
    {"convert", [](ObjectSpan in) { ZR_ConvertToPaths(in); }, "a,b", 18176},
    {"stroke",
     [](ObjectSpan in) { ZR_StrokesToPaths(in); },
     "a,a (stroke),b,b (stroke)",
     832 + 18176,
     {-0.5, -0.5, 144.5, 144.5}},
    {"outwards", [](ObjectSpan in) { OffsetEach(in, 2); }, "a,b", 19856, {-2, -2, 146, 146}},
    {"consumed", [](ObjectSpan in) { OffsetEach(in, -47); }, "b", 4, {95, 95, 97, 97}},
    {"absurd", [](ObjectSpan in) { OffsetEach(in, -1e12); }, "a,b", 18176},
    {"simplify", [](ObjectSpan in) { ZR_Simplify(in, 0.1); }, "a,b", 18176},
    {"join", ZR_JoinPaths, "a,b", 18176},
    {"split", [](ObjectSpan in) { ZR_PlanSplitting(in.first(1)).changes.Apply(); },
     "a,b (Split 1),b (Split 2),b (Split 3),b (Split 4)", 8960},
    {"knife",
     [](ObjectSpan in) {
       ZR_KnifeCut(in, {1.25, 0}, {1.25, 2});
     },
     "a,b{b,b}", 18176},
    {"chop",
     [](ObjectSpan in) {
       ZR_Chop(in, {-1, -1, 0.25, 2});
     },
     "a",
     2048,
     {0, 0, 24, 96}},
    {"chop nothing",
     [](ObjectSpan in) {
       ZR_Chop(in, {5, 5, 6, 6});
     },
     "a,b", 18176},
    {"knockout",
     [](ObjectSpan in) { ZR_ReplaceWith(in, *in[0], ZR_Knockout(ZR_SortedFromBack(in), 0.125)); },
     "<Knockout>{Back[],Front[]}",
     8960 - 3600 + 2304,
     {0, 0, 96, 96}},
    {"inlay",
     [](ObjectSpan in) { ZR_ReplaceWith(in, *in[0], ZR_Knockout(ZR_SortedFromBack(in), -0.125)); },
     "<Knockout>{Back[],Front[]}",
     6656 + 1296,
     {0, 0, 96, 96}},
    {"gap",
     [](ObjectSpan in) {
       ZR_ApplyStencilBridge(in, {{-1, 16 / kInch}, {2, 16 / kInch}, 4 / kInch});
     },
     "a,b", 18176 - 320},
    {"gap, not in the card",
     [](ObjectSpan in) {
       ZR_ApplyStencilBridge(in, {{52 / kInch, 60 / kInch}, {120 / kInch, 60 / kInch}, 4 / kInch});
     },
     "a,b", 18176 - 176},
    {"tie",
     [](ObjectSpan in) {
       ZR_ApplyStencilBridge(in, {{0, 16 / kInch}, {1, 16 / kInch}, 4 / kInch, false});
     },
     ",b", 18176 + 64},
    {"brush", [](ObjectSpan in) { ZR_MergeBrushStroke(PageOf(in), *Rect(90, 38, 100, 58)); }, "a,b", 18176 + 100},
    {"erase",
     [](ObjectSpan in) { ZR_EraseWithPath(PageOf(in), *Rect(40, 40, 150, 150), true); },
     "a",
     8960 - 3136,
     {0, 0, 96, 96}},
    {"erase lines",
     [](ObjectSpan in) { ZR_EraseWithPath(PageOf(in), *Rect(100, 0, 150, 150), false); },
     "a,b",
     8960,
     {0, 0, 100, 144}},
};

class PathPage : public testing::Test {
 protected:
  void Fill() {
    ExactCodec::Install();
    page.RemoveAllObjects();
    group = page.AddObject(ZR_NewContainer(ObjectKind::Group));
    CZR_Matrix moved = CZR_Matrix::Rotation(30);
    moved.Translate(200, 100);
    const auto add = [&](ObjectPtr object, const char* name) {
      object->ApplyMatrix(CZR_Matrix::Rotation(-50), TransformFlags::Bake);
      object->Transform(CZR_Matrix::Multiply(CZR_Matrix::Rotation(50), moved.GetInverse()), TransformFlags::Store);
      object->SetName(name);
      return group->AddChild(std::move(object));
    };
    add(OpenLine({{96, 96}}), "<")->SetLocked(true);
    ObjectPtr holed = Rect(0, 0, 96, 96);
    holed->GetPathList().AddRect({8, 8, 24, 24});
    inputs = {nullptr, add(std::move(holed), "a")};
    inputs[0] = add(Rect(48, 48, 144, 144), "b");
    add(OpenLine({{96, 96}}), ">")->SetLocked(true);
    group->Transform(moved, TransformFlags::Store);
  }
  bool Edit(void (*verb)(ObjectSpan)) {
    EditScope edit(document, "Test");
    verb(inputs);
    return edit.Commit();
  }

  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  CZR_VyrnObject* group = nullptr;
  ObjectList inputs;
};

TEST_F(PathPage, ResultsLieWhereTheInputsWereSeenAndOneUndoBringsTheseBack) {
  for (const auto& [name, verb, tree, area, bounds] : kCases) {
    SCOPED_TRACE(name);
    Fill();
    const std::string before = ZR_ReportDocument(document);
    const bool changed = Edit(verb);
    const std::string after = ZR_ReportDocument(document);
    group->UpdateTransform();
    EXPECT_EQ(ZR_ReportDocument(document), after);
    EXPECT_EQ(Tree(*group), "[<," + std::string(tree) + ",>]");
    CZR_DoubleRect expected = bounds;
    expected.Include(Point{96, 96});
    ExpectBounds(group, expected);
    double sum = 0;
    for (const CZR_VyrnObject* piece : ZR_GetPieces(*group)) sum += AreaOf(piece);
    EXPECT_NEAR(sum, area, 8);
    ASSERT_EQ(changed, after != before);
    if (!changed) continue;
    ASSERT_TRUE(document.GetUndoManager().Undo());
    EXPECT_EQ(ZR_ReportDocument(document), before);
    ASSERT_TRUE(document.GetUndoManager().Redo());
    EXPECT_EQ(ZR_ReportDocument(document), after);
  }
}

// The brush and the eraser deselect all, but not when the user stops them.
TEST_F(PathPage, AStoppedStrokeLeavesTheSelection) {
  for (const char* name : {"brush", "erase"}) {
    SCOPED_TRACE(name);
    Fill();
    page.GetSelection().Add(*inputs[0]);
    const StopScope scope([] { return true; });
    EXPECT_THROW(Edit(std::ranges::find(kCases, std::string_view(name), &Case::name)->verb), WorkStopped);
    EXPECT_TRUE(inputs[0]->IsSelected());
  }
}

// Imports, and the results of such operations, are folders.
TEST_F(PathPage, AFolderIsOneOperand) {
  const struct {
    PairOp op;
    double once, twice;  // what is left after one strip, and after another
  } kOps[] = {{PairOp::Intersection, 800, 0},
              {PairOp::Exclude, 2600, 2600 + 500 - 2 * 400},
              {PairOp::FrontMinusBack, 200, 500},
              {PairOp::BackMinusFront, 2400, 2000}};
  const auto areaOf = [](const CZR_VyrnObject& object) {
    double area = 0;
    for (const CZR_VyrnObject* piece : ZR_GetPieces(object)) area += AreaOf(piece);
    return area;
  };
  for (const auto& [op, once, twice] : kOps) {
    SCOPED_TRACE(int(op));
    page.RemoveAllObjects();
    CZR_VyrnObject* folder = page.AddObject(ZR_NewContainer(ObjectKind::Folder));
    for (const double x : {0, 60}) folder->AddChild(Rect(x, 0, x + 40, 40));
    CZR_VyrnObject* const left = CombineObjects(std::array{folder, page.AddObject(Rect(0, 10, 100, 20))}, op, true);
    ASSERT_TRUE(left);
    EXPECT_NEAR(areaOf(*left), once, 0.1);
    CZR_VyrnObject* const last = CombineObjects(std::array{left, page.AddObject(Rect(0, 25, 100, 30))}, op, true);
    EXPECT_NEAR(last ? areaOf(*last) : 0, twice, 0.1);
  }
}

TEST_F(PathPage, ADifferenceTakesAllOthersOutOfOne) {
  for (const auto& [op, place, area] : {std::tuple(PairOp::BackMinusFront, 0, 4000 - 2 * 200.),
                                        {PairOp::FrontMinusBack, 2, 4000 - 2 * 200.},
                                        {PairOp::BackMinusFront, 1, 200 - 200.},
                                        {PairOp::Exclude, 0, 0.}}) {
    SCOPED_TRACE(int(op));
    page.RemoveAllObjects();
    std::vector<ObjectPtr> shapes;
    for (const double x : {10, 50}) shapes.push_back(Rect(x, 10, x + 20, 20));
    shapes.insert(shapes.begin() + place, Rect(0, 0, 100, 40));
    ObjectList objects;
    for (ObjectPtr& shape : shapes) objects.push_back(page.AddObject(std::move(shape)));
    const CZR_VyrnObject* const left = CombineObjects(objects, op, true);
    ASSERT_EQ(left != nullptr, area > 0);
    EXPECT_EQ(page.GetRoot().GetChildren().size(), left ? 1u : 3u);
    double sum = 0;
    if (left) {
      for (const CZR_VyrnObject* piece : ZR_GetPieces(*left)) sum += AreaOf(piece);
    }
    EXPECT_NEAR(sum, area, 0.1);
  }
}

TEST_F(PathPage, OddOutlinesDoNoHarm) {
  const struct {
    Corners corners;
    bool isWild;
  } outlines[] = {{{}, false},
                  {{{50, 50}}, false},
                  {{{0, 0}, {99, 99}, {50, 50}}, false},
                  {{{0, 0}, {1e6, 50}, {50, 1e6}}, false},
                  {{{0, 0}, {1e300, 50}, {50, 99}}, true},
                  {{{0, 0}, {NAN, 50}, {50, INFINITY}}, true}};
  for (const auto& [corners, isWild] : outlines) {
    for (const Case& each : kCases) {
      SCOPED_TRACE(each.name);
      Fill();
      for (CZR_VyrnObject* input : inputs) {
        input->ClearPaths();
        AddPolygon(*input, corners);
        input->UpdateTransform();
      }
      const bool needsNoNumbers = CZR_String("merge split").Contains(each.name);
      EXPECT_FALSE(Edit(each.verb) && isWild && !needsNoNumbers);
    }
  }
}

// Without fonts: its letters are a ring and a square.
ObjectPtr MakeText() {
  ObjectPtr text = std::make_unique<CZR_VyrnObjectGroupText>();
  text->AddChildren([] {
    std::vector<ObjectPtr> letters;
    letters.push_back(Circle(48, 48, 48, 24));
    letters.push_back(ZR_NewShape());
    letters.push_back(Rect(192, 0, 288, 96));
    return letters;
  }());
  return text;
}

TEST(PathText, BecomesShapes) {
  const struct {
    void (*verb)(ObjectSpan);
    const char* tree;
  } cases[] = {{[](ObjectSpan in) { ZR_ConvertToPaths(in, ObjectKind::Folder); }, "{T{,,}}"},
               {[](ObjectSpan in) { ZR_BreakApart(in); }, "{T <break>{T <break>{T (1),T (2)},T (1)}}"},
               {[](ObjectSpan in) { OffsetEach(in, -20); }, "{T[]}"},
               {[](ObjectSpan in) {
                  ZR_KnifeCut(in, {2.5, -1}, {2.5, 2});
                },
                "{T{,,{,}}}"},
               {[](ObjectSpan in) {
                  ZR_Chop(in, {0.5, 0, 2.5, 1});
                },
                "{T[,]}"},
               {[](ObjectSpan in) {
                  ZR_ApplyStencilBridge(in, {{0.5, -1}, {0.5, 2}, 0.1, false});
                },
                "{T[],}"}};
  for (const auto& [verb, tree] : cases) {
    Bench bench;
    bench.Add(MakeText(), "T");
    verb(bench.All());
    EXPECT_EQ(Tree(*bench.folder), tree);
    EXPECT_FALSE(bench.All()[0]->IsText());
  }
}

TEST(PathText, LettersThatMeetBecomeOneShape) {
  const struct {
    void (*verb)(ObjectSpan);
    bool isColorful;
    std::vector<double> areas;
  } cases[] = {
      {[](ObjectSpan in) { OffsetEach(in, 2); }, false, {100 * 52, 52 * 52}},
      {[](ObjectSpan in) { OffsetEach(in, 6); }, false, {164 * 60}},
      // By itself, each of the two would end before the other.
      {[](ObjectSpan in) { OffsetEach(in, -8); }, false, {80 * 32, 32 * 32}},
      {[](ObjectSpan in) { OffsetEach(in, 2); }, true, {52 * 52, 60 * 52, 52 * 52}},
      {[](ObjectSpan in) { ZR_ConvertToPaths(in); }, false, {96 * 48, 48 * 48}},
      {[](ObjectSpan in) { ZR_ConvertToPaths(in); }, true, {48 * 48, 56 * 48, 48 * 48}},
      {[](ObjectSpan in) {
         ZR_Chop(in, {0, 0, 2, 0.25});
       },
       false,
       {96 * 24, 48 * 24}},
      {[](ObjectSpan in) {
         ZR_ApplyStencilBridge(in, {{0.1, -1}, {0.1, 2}, 1 / kInch});
       },
       false,
       {95 * 48, 48 * 48}},
      {[](ObjectSpan in) {
         Place(in,
               {ZR_CombinePieces(*in[0], *Rect(0, 0, 200, 24), BoolOp::Difference, true, ObjectKind::Group), in[0]});
       },
       false,
       {96 * 24, 48 * 24}},
      {[](ObjectSpan in) {
         Place(in, {ZR_Merge(in), in[0]});
       },
       false,
       {96 * 48 + 48 * 48}},
      {[](ObjectSpan in) {
         for (CZR_VyrnObject* const letter : ZR_GetLeaves(in)) letter->SetWeld(true);
         Place(in, {ZR_Merge(in), in[0]});
       },
       false,
       {96 * 48 + 48 * 48}}};
  for (const auto& [verb, isColorful, areas] : cases) {
    Bench bench;
    ObjectPtr text = std::make_unique<CZR_VyrnObjectGroupText>();
    std::vector<ObjectPtr> letters;
    for (const auto& [left, right] : {std::pair(0, 48), {40, 96}, {104, 152}})
      letters.push_back(Rect(left, 0, right, 48));
    if (isColorful) letters[1]->SetFillColor(CZR_Color(1., 0., 0.));
    text->AddChildren(std::move(letters));
    bench.Add(std::move(text), "T");
    verb(bench.All());
    std::vector<double> made;
    for (const CZR_VyrnObject* const each : ZR_GetLeaves(bench.All())) made.push_back(AreaOf(each));
    EXPECT_THAT(made, testing::Pointwise(testing::DoubleNear(2), areas)) << &areas - &cases[0].areas;
  }
}

TEST(Chop, APictureKeepsThePixelsThatAreInsideWhereTheyWere) {
  CZR_Image pixels(100, 60, 24);
  for (long x = 0; x < 100; ++x) {
    for (long y = 0; y < 60; ++y) std::ranges::copy(std::array{2 * x, 4 * y, 0L}, pixels.GetPixelAddress(x, y));
  }
  for (const double degrees : {0, 90, 180, 30}) {
    SCOPED_TRACE(degrees);
    Bench bench;
    auto& whole = *ZR_AsImage(*bench.Add(std::make_unique<CZR_VyrnObjectImage>(), "photo"));
    whole.SetImage(pixels);
    ZR_Rotate(whole, degrees);
    whole.SetPosition(0, 0);
    const CZR_Matrix toWhole = whole.GetImageMatrix().GetInverse();
    const CZR_DoubleRect rect{24, 24, 48, 480};
    ZR_Chop(bench.All(), {0.25, 0.25, 0.5, 5});

    ASSERT_EQ(Tree(*bench.folder), "{photo}");
    const CZR_VyrnObjectImage& part = *ZR_AsImage(*bench.All()[0]);
    const CZR_Image kept = part.LoadImageFile().value();
    EXPECT_EQ(kept.HasAlpha(), degrees == 30);
    long shown = 0, inside = 0, wrong = 0;
    for (long x = 0; x < 100; ++x) {
      for (long y = 0; y < 60; ++y) {
        const Point middle{double(x) + 0.5, double(y) + 0.5}, at = part.GetImageMatrix().TransformPoint(middle);
        inside += rect.Contains(toWhole.GetInverse().TransformPoint(middle));
        if (!kept.GetPixel(x, y) || (kept.HasAlpha() && kept.GetAlphaAt(x, y) == 0)) continue;
        ++shown;
        const Point was = toWhole.TransformPoint(at);
        wrong += !rect.Contains(at) ||
                 kept.GetPixel(x, y).value() << 8 != pixels.GetPixel(long(was.x), long(was.y)).value() << 8;
      }
    }
    EXPECT_EQ(shown, inside);
    EXPECT_EQ(wrong, 0);
  }
}

static ObjectList TypeOnPath(CZR_VyrnPage& page) {
  ZR_AttachTextToPath(page, *page.AddObject(Rect(96, 96, 960, 960)), {});
  ZR_TextStyle().font = InstalledFont();
  ZR_TypeText(page, "Lo", TextKind::OnPath);
  return ZR_GetMembers(page.GetRoot());
}

TEST(PathText, ItsPathTakesNoEffects) {
  ExactCodec::Install();
  CZR_VyrnDocument document;
  const ObjectList pair = TypeOnPath(document.AddPage(std::make_unique<CZR_VyrnPage>(document)));
  pair[0]->SetEffect(std::make_shared<CZR_VyrnPierceSettings>());
  const auto [text, path] = ZR_GetTextAndPath(*pair[0]);
  EXPECT_TRUE(ZR_HasEffects(*text));
  EXPECT_FALSE(ZR_HasEffects(*path)) << "it is not cut";
}

TEST(PathText, ItsPathIsNoPartOfWhatIsWeldedOrGrown) {
  ExactCodec::Install();
  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  const ObjectList pair = TypeOnPath(page);
  const CZR_DoubleRect letters = ZR_TextOf(*pair[0])->GetBounds();
  ExpectBounds(ZR_Offset(pair, {.distance = 0}).get(), letters, 0.3);
  ExpectBounds(ZR_Merge(pair).get(), letters, 0.3);
  ExpectBounds(WeldObjects(pair, true), letters, 0.3);
}

TEST(PathShapes, MadeOfAShadowAreCutAndLookAsItDid) {
  ZR_DocumentHooks().shadow = ZR_BuildShadow;
  Bench bench;
  CZR_VyrnObject& ring = *bench.Add(Circle(0, 0, 50, 30));
  ring.SetShadowSize(5 / kInch);
  ring.SetStyle(OutlineStyle::Shadow);
  ring.SetCutDrawType(CutDrawType::Draw);
  ring.SetTool(1);
  ring.SetVisible(false);
  ring.SetFillType(FillType::None);
  ring.SetStrokeWidth(3);
  ZR_ConvertToPaths(bench.All());
  CZR_VyrnObject& made = *bench.All()[0];
  EXPECT_EQ(made.GetCutDrawType().value, CutDrawType::Draw);
  EXPECT_EQ(made.GetTool().value, 1);
  EXPECT_FALSE(made.IsVisible());
  EXPECT_EQ(made.GetFillType().value, FillType::None);
  EXPECT_EQ(made.GetStrokeWidth().value, 3);
  EXPECT_EQ(made.GetStyle().value, OutlineStyle::Normal);
  made.SetVisible(true);
  EXPECT_NEAR(AreaOf(&made), std::numbers::pi * (55 * 55 - 25 * 25), 20);
}

TEST(PathCopies, LeaveTheirSourcesAlone) {
  Bench bench;
  bench.Add(MakeText(), "T");
  bench.Add(Circle(0, 0, 9, 5), "ring")->SetStyle(OutlineStyle::Blackout);
  const ObjectList folder{bench.folder.get()}, ring{bench.All()[1]};
  EXPECT_EQ(Tree(*ZR_CopyShapes(folder)), "{T[,,],ring}");
  EXPECT_EQ(Tree(*ZR_CopyShapes(folder, {.keepContainers = false})), "[,,ring]");
  EXPECT_EQ(Tree(*ZR_CopyShapes(ring, {.alwaysGroup = true})), "[ring]");
  EXPECT_EQ(ZR_CopyShapes(ring)->GetPathCount(), 1);
  EXPECT_EQ(Tree(*ZR_BreakApartIntoFolder(*bench.folder)), "{ (1), (2), (1),ring (1)}");
  EXPECT_NEAR(AreaOf(ZR_SweptOutline(*ring[0], 1).get()), 314, 1);
  EXPECT_EQ(Tree(*bench.folder), "{T[,,],ring}");
}

}  // namespace
