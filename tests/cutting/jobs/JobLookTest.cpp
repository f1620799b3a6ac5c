#include "cutting/jobs/JobLook.h"

#include <gmock/gmock.h>

#include "document/cut/Doubts.h"
#include "document/objects/VyrnObjectGroup.h"
#include "draw/DrawContext.h"
#include "tests/cutting/Designs.h"
#include "tests/document/objects/Objects.h"

namespace {

struct Look : Design {
  explicit Look(long tools = 2) : traits{.toolCount = tools} {}

  void AddFold(Point from, Point to, long tool) { Add({{from, to}}, PathEnd::Open).SetTool(tool); }
  JobLook Find() {
    jobs.PrepareFromDocument(page);
    jobs.BuildJobs({}, cutter);
    return ZR_FindLook(jobs, cutter);
  }
  std::array<std::size_t, 3> Count() {
    std::array<std::size_t, 3> counts{};
    for (const CutPiece& piece : Find().pieces) ++counts.at(piece.kind);
    return counts;
  }

  ModelTraits traits;
  CutterModel model{"Model", &traits};
  CutterBrand brand{"Maker", "maker", 1, 1, {&model, 1}, {MatLook::Plain}};
  CZR_VyrnCutter cutter{brand};
  CZR_VyrnCutJobList jobs;
};

using Counts = std::array<std::size_t, 3>;  // pieces, holes, loose middles

}  // namespace

// A tag's hole was a piece, as it was drawn by itself.
TEST(JobLook, HolesAreHolesWhoeverHasDrawnThem) {
  Look tags;
  for (const double x : {1., 4.}) {
    tags.Add({Square(x, 1, 2)});
    tags.AddCircle({x + 0.5, 1.5}, 0.2);
  }
  tags.Add({Square(7, 1, 3), Square(8, 2, 1)});
  tags.AddCircle({8.5, 2.5}, 0.2);
  EXPECT_EQ(tags.Count(), (Counts{3, 3, 1}));
}

// A red fire engine's tyres were holes, and the white rings around them pieces.
TEST(JobLook, WhiteBetweenTwoPartsOfOneColourIsNoPiece) {
  const CZR_Color red(200, 0, 0), white(255, 255, 255), blue(0, 0, 200);
  for (const auto& [body, tyre, counts] : {std::tuple(red, red, Counts{2, 1, 0}), {blue, red, Counts{2, 1, 1}}}) {
    Look engine;
    engine.Add({Square(1, 1, 4)}).SetFillColor(body);
    engine.AddCircle({3, 5}, 1).SetFillColor(white);
    engine.AddCircle({3, 5}, 0.8).SetFillColor(tyre);
    engine.AddCircle({3, 5}, 0.3).SetFillColor(white);
    EXPECT_EQ(engine.Count(), counts);
  }
}

// A box that was folded along its cuts falls into five.
TEST(JobLook, FoldsDivideWhatTheBladeCutsThrough) {
  for (const auto& [tool, counts] : {std::pair(0, Counts{5, 0, 0}), {1, Counts{1, 0, 0}}}) {
    Look box;
    box.Add({{{3, 1}, {6, 1}, {6, 3}, {8, 3}, {8, 6}, {6, 6}, {6, 8}, {3, 8}, {3, 6}, {1, 6}, {1, 3}, {3, 3}}});
    box.AddFold({3, 3}, {6, 3}, tool);
    box.AddFold({6, 3}, {6, 6}, tool);
    box.AddFold({6, 6}, {3, 6}, tool);
    box.AddFold({3, 6}, {3, 3}, tool);
    ZR_SetPerforatesFolds(box.jobs.plan, false);
    EXPECT_EQ(box.Count(), counts) << tool;
  }
}

// A piece that runs off the mat was shown whole.
TEST(JobLook, WhatStaysOpenAtTheEdgeOfTheMatIsNoPiece) {
  Look mat;
  mat.Add({Square(1, 1, 2)});
  mat.Add({Square(11, 1, 2)});
  EXPECT_EQ(mat.Count(), (Counts{1, 0, 0}));
}

// Photographs were shown whole, over each other and the marks.
TEST(JobLook, AClippedPrintIsSeenAsFarAsItsClipGoes) {
  CZR_VyrnObjectGroup photograph;
  photograph.AddChild(Box(0, 0, 2, 1));
  photograph.AddChild(Box(0, 0, 1, 1));
  for (const ObjectPtr& part : photograph.GetChildren()) {
    part->SetFillType(FillType::Color);
    part->SetStrokeType(StrokeType::None);
  }
  photograph.SetOwn(Attributes::ClipMode, ClipMode::Path);
  CZR_DrawContext picture;
  ASSERT_TRUE(picture.CreateSurface(192, 96, SurfaceKind::Argb));
  JobLook{.print = {&photograph}}.Draw(picture, {0, 0, 192, 96});
  picture.Flush();
  const auto isPainted = [&picture](long x) {
    return picture.GetPixelData()[48 * picture.GetStride() + 4 * x + 3] > 0;
  };
  EXPECT_TRUE(isPainted(48));
  EXPECT_FALSE(isPainted(144));
}

// Three films lay on each other in one pink. A ball was black, as its outline lies in front on the page.
TEST(JobLook, FilmsAreSeenInTheirColorsAsTheyAreLaid) {
  const CZR_Color black, red(200, 0, 0), yellow(240, 200, 0);
  Look ball;
  ball.Add({Square(1, 1, 4)}).SetFillColor(red);
  ball.Add({Square(2, 2, 1)}).SetFillColor(yellow);
  CZR_VyrnObject& outline = ball.Add({Square(1, 1, 4)});
  outline.SetFillType(FillType::None);
  outline.SetStrokeColor(black);
  ball.jobs.PrepareFromDocument(ball.page);
  ball.jobs.BuildJobs({.byColor = true}, ball.cutter);
  std::vector<std::optional<CZR_Color>> films;
  for (const CutPiece& piece : ZR_FindPieces(ball.jobs, ball.cutter)) films.push_back(piece.film);
  EXPECT_THAT(films, testing::ElementsAre(black, red, yellow));
}

TEST(JobLook, APenMakesNoPieces) {
  Look card;
  card.cutter.GetSettings().SetToolKind(1, CZR_VyrnCutMaterialPreset::Draw);
  card.Add({Square(1, 1, 3)});
  CZR_VyrnObject& word = card.Add({Square(2, 2, 1)});
  word.SetTool(1);
  word.SetCutDrawType(CutDrawType::Draw);
  const JobLook look = card.Find();
  EXPECT_EQ(look.pieces.size(), 1u);
  EXPECT_EQ(look.knife.size(), 1u);
  EXPECT_EQ(look.pen.size(), 1u);
}

// A card for three pens looked like one for one.
TEST(JobLook, EachPenIsToldByItsColor) {
  const ObjectPtr box = Box(1, 0, 2, 2);
  box->SetStrokeType(StrokeType::Color);
  box->SetStrokeColor(CZR_Color(0, 255, 0));
  for (const bool shows : {false, true}) {
    CZR_DrawContext picture;
    ASSERT_TRUE(picture.CreateSurface(192, 96, SurfaceKind::Argb));
    JobLook{.pen = {box.get()}, .showsPens = shows}.Draw(picture, {0, 0, 192, 96});
    picture.Flush();
    const auto* const beside = picture.GetPixelData() + 48 * picture.GetStride() + 4 * 98;
    EXPECT_EQ(beside[1] > 0, shows);
  }
}

// Letters whose gap nobody saw.
TEST(JobLook, PiecesBesideEachOtherDiffer) {
  Look row;
  for (int i = 0; i < 30; ++i) row.Add({Square(0.5 + i % 10, 1 + i / 10, i % 3 ? 0.9 : 0.95)});
  const std::vector<CutPiece> pieces = row.Find().pieces;
  ASSERT_EQ(pieces.size(), 30u);
  for (const CutPiece& a : pieces) {
    for (const CutPiece& b : pieces) {
      const Point apart = a.box.Center() - b.box.Center();
      const bool isBeside = &a != &b && std::abs(apart.x) + std::abs(apart.y) < 110;
      EXPECT_FALSE(isBeside && a.color == b.color);
    }
  }
}
