#include <gtest/gtest.h>

#include <functional>
#include <thread>

#include "draw/DrawContext.h"
#include "draw/FontFace.h"

namespace {
// The columns and rows that a text darkens on a white surface.
CZR_Rect InkOf(CZR_DrawContext& context) {
  context.Flush();
  CZR_Rect ink{context.GetPixelWidth(), context.GetPixelHeight(), 0, 0};
  for (long y = 0; y < context.GetPixelHeight(); ++y)
    for (long x = 0; x < context.GetPixelWidth(); ++x) {
      if (context.GetPixelData()[y * context.GetStride() + x * 4] > 250) continue;
      ink = {std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x + 1), std::max(ink.bottom, y + 1)};
    }
  return ink;
}

CZR_Rect InkOf(const std::function<void(CZR_DrawContext&)>& draw) {
  CZR_DrawContext context;
  context.CreateSurface(300, 60, SurfaceKind::Rgb);
  context.FillAll(0xFFFFFF);
  context.SetColor(0);
  draw(context);
  return InkOf(context);
}
}  // namespace

TEST(Text, EndsWhereItIsAligned) {
  const CZR_Rect right = InkOf([](CZR_DrawContext& context) {
    EXPECT_FALSE(context.MeasureText("HH"));
    context.SelectFont({.size = 20});
    context.DrawTextAligned("HH", CZR_Rect{10, 0, 200, 40}, TextAlign::Right);
    EXPECT_NEAR(static_cast<double>(context.MeasureText("HH")->y), 15, 1);
  });
  EXPECT_NEAR(static_cast<double>(right.right), 198, 2);
  EXPECT_EQ(right.bottom, 40);
}

TEST(Text, ShowsAnythingOnManyThreads) {
  const auto draw = [](CZR_DrawContext& context) {
    for (long size = 8; size < 30; ++size) {
      context.SelectFont({.size = size, .style = CZR_FontInfo::kBold});
      context.DrawText("caf\xC3\xA9 \xFF\xFE \xE6\x97\xA5 \xD7\x90", 2, 50);
    }
  };
  const CZR_Rect alone = InkOf(draw);
  std::vector<CZR_Rect> inks(8);
  {
    std::vector<std::jthread> threads;
    for (CZR_Rect& ink : inks) threads.emplace_back([&] { ink = InkOf(draw); });
  }
  for (const CZR_Rect& ink : inks) EXPECT_EQ(ink, alone);
  EXPECT_GT(alone.Width(), 100);
}

// Without a lock, cairo would end one run in three.
TEST(Text, ChangesSizeOnManyThreads) {
  std::vector<std::jthread> threads;
  for (int i = 0; i < 16; ++i) {
    threads.emplace_back([] {
      for (long size = 0; size < 20'000; ++size) {
        CZR_DrawContext context;
        context.CreateSurface(20, 20, SurfaceKind::Rgb);
        context.SelectFont({.size = 10 + size % 3});
        context.DrawText("7", 2, 15);
      }
    });
  }
}

TEST(Text, KeepsAPhraseTogetherInTheFontThatHasItsLetters) {
  const FontFace& symbols = FontFace::Find({.face = "Standard Symbols PS"});
  EXPECT_EQ(symbols.Shape("\xD8\xB3\xD9\x84\xD8\xA7\xD9\x85 \xD8\xB3\xD9\x84", 20, 0, 0).runs.size(), 1u);
}

TEST(Text, RunsToTheLeftOnlyWhereItsLettersDo) {
  const FontFace& face = FontFace::Find({});
  const auto glyphs = [&](const char* text) {
    std::vector<unsigned long> indices;
    for (const FontFace::Run& run : face.Shape(text, 20, 0, 0).runs)
      for (const cairo_glyph_t& glyph : run.glyphs) indices.push_back(glyph.index);
    return indices;
  };
  std::vector<unsigned long> expected;
  for (const char* sign : {"a", " ", "\xD7\x92", " ", "\xD7\x91", "\xD7\x90", ".", "v", "1", "2"})
    expected.push_back(glyphs(sign)[0]);
  EXPECT_EQ(glyphs("a \xD7\x90\xD7\x91 \xD7\x92.v12"), expected);
}

TEST(FontInfo, FollowsAnotherDescription) {
  CZR_FontInfo font{.id = 1, .face = "One"};
  EXPECT_FALSE(font.Assign({.id = 1, .face = "Two"}));
  EXPECT_TRUE(font.Assign({.size = 9, .id = 1, .face = "Two", .style = 0x44}));
  EXPECT_EQ(font.face, "One");
  EXPECT_EQ(font.GetStyleText(), "Underline Extend");
  font.style = 0;
  EXPECT_EQ(font.GetStyleText(), "Regular");
}
