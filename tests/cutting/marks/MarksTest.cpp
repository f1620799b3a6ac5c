#include <gmock/gmock.h>

#include "cutting/marks/VyrnRegMarks.h"
#include "document/objects/VyrnObject.h"
#include "document/verbs/Grouping.h"
#include "draw/DrawContext.h"
#include "geometry/Lines.h"
#include "tests/cutting/Designs.h"

TEST(Marks, LieAroundTheArtworkOrInsidePageOrMat) {
  using enum MarkOffsetType;
  const struct {
    MarkOffsetType type;
    DocumentMat::Orientation orientation;
    PageRegMarks own;
    CZR_DoubleRect rectangle;
    const char* labels;  // of top left, top right, bottom right, bottom left
  } cases[] = {
      {AroundArtwork, DocumentMat::Vertical, {}, {0.75, 0.75, 4.25, 4.25}, "123-"},
      {InsideMat, DocumentMat::Horizontal, {}, {0.25, 0.25, 11.75, 11.75}, "23-1"},
      {InsidePage, DocumentMat::Vertical, {}, {0.75, 1.25, 7.75, 9.75}, "123-"},
      {InsidePage, DocumentMat::Horizontal, {}, {1.25, 4.25, 9.75, 11.25}, "23-1"},
      {AroundArtwork, DocumentMat::Vertical, {PageRegMarks::Rectangle, {0.5, 1, 2, 3}}, {0.5, 0, 6, 7}, "123-"},
      {InsideMat,
       DocumentMat::Vertical,
       {PageRegMarks::Corners, {}, {1, 2}, {9, 2}, {9, 7}, {1, 7}},
       {1, 2, 9, 7},
       "    "},
  };
  for (const auto& one : cases) {
    Design design;
    design.document.SetOrientation(one.orientation, false);
    design.page.SetRegMarks(one.own);
    design.Add({Square(1, 1, 3)});
    CZR_VyrnRegMarks marks(MarkLayouts::kPlain);
    marks.SetOffsetType(one.type);
    const BuiltMarks built =
        marks.BuildMarkShapes(design.page, {.stepsPerInch = {1000, 500}, .printable = {0.5, 1, 8, 10}}).value();
    EXPECT_EQ(built.rectangle, one.rectangle);
    EXPECT_EQ(built.expected[BottomRight], (Point{one.rectangle.right * 1000, one.rectangle.bottom * 500}));
    std::string labels = "----";
    for (const auto& mark : built.corners) labels[mark.corner] = mark.label.empty() ? ' ' : mark.label[0];
    EXPECT_EQ(labels, one.labels);
    EXPECT_EQ(built.GetOverhang({-0.1, -0.1, 12, 12}), (CZR_DoubleRect{0, 0, 0, 0}));
    const auto [left, top, right, bottom] = one.rectangle;
    const CZR_DoubleRect past = built.GetOverhang({left, top - 1, right - 2, bottom});
    EXPECT_NEAR(past.right, 2, 0.05);
    EXPECT_GT(past.left, 0);  // the dot lies on the corner
    EXPECT_EQ(past.top, 0);
    EXPECT_EQ(marks.BuildMarkShapes(design.page, {.selectedOnly = true}).has_value(), one.type != AroundArtwork);
  }
}

TEST(Marks, LieAroundWhatAClipShows) {
  Design design;
  design.Add({Square(1, 1, 9)}).SetSelected(true);
  design.Add({Square(2, 2, 3)}).SetSelected(true);
  ASSERT_TRUE(ZR_ClipSelection(design.page, ClipMode::Path));
  CZR_VyrnRegMarks marks(MarkLayouts::kPlain);
  marks.SetOffsetType(MarkOffsetType::AroundArtwork);
  EXPECT_EQ(marks.BuildMarkShapes(design.page, {}).value().rectangle, (CZR_DoubleRect{1.75, 1.75, 5.25, 5.25}));
}

TEST(Marks, AreDrawnAsTwoArmsThatKeepClearOfADot) {
  Design design;
  design.Add({Square(1, 1, 3)});
  CZR_VyrnRegMarks marks(MarkLayouts::kPlain);
  marks.SetThickness(0.53);  // two units
  CZR_DrawContext context;
  context.CreateSurface(500, 500, SurfaceKind::Rgb);
  context.FillAll(0xFFFFFFu);
  const BuiltMarks built = marks.BuildMarkShapes(design.page, {}).value();
  built.Draw(context, true);
  context.SetLineWidth(2);
  context.SetColor(0u);
  marks.DrawCrossMark(context, {2.5, 2.5});
  const auto isBlack = [&](int x, int y) { return context.GetPixelData()[(y * 500 + x) * 4] < 140; };
  for (const auto& [x, y] : {std::pair(72, 72), {79, 72}, {140, 72}, {72, 140}, {340, 408}, {240, 240}, {270, 240}})
    EXPECT_TRUE(isBlack(x, y)) << x << " " << y;
  for (const auto& [x, y] : {std::pair(75, 72), {143, 72}, {100, 100}, {72, 400}, {244, 240}})
    EXPECT_FALSE(isBlack(x, y)) << x << " " << y;
}

TEST(Marks, FourSeeWhatThreeMiss) {
  const Corners expected{{{0, 0}, {10, 0}, {10, 8}, {0, 8}}}, measured{{{0, 0}, {10, 0}, {10, 8}, {-1, 8}}};
  EXPECT_EQ(ZR_Correct(CorrectionKind::ThreeMarks, expected, measured).value().scale, (Point{1, 1}));
  EXPECT_TRUE(ZR_IsNear(ZR_Correct(CorrectionKind::FourMarks, expected, measured).value().scale, {1.1, 1}, 1e-9));
  EXPECT_FALSE(ZR_Correct(CorrectionKind::FourMarks, {}, measured));
  EXPECT_FALSE(ZR_Correct(CorrectionKind::ThreeMarks, expected, {{{0, 0}, {NAN, 0}, {10, 8}, {0, 8}}}));
}
