/*
 * Small drawn pictures go through TraceRun, and the results are checked by their path counts,
 * bounds, pixels and ends. The fixture keeps one settings object that the run shares, so a change
 * made between calls counts at the next PrepareBitmap or TraceResult. Where Load is used it comes
 * first, as it replaces both source and settings; crops, marks and colour switches follow it. The
 * last tests give objects straight to ZR_BlurTrace, without a run.
 */
#include "document/objects/ObjectCollect.h"
#include "trace/TraceRun.h"

#include <gmock/gmock.h>

#include <atomic>
#include <random>

#include "core/platform/Platform.h"
#include "core/threads/Job.h"
#include "core/threads/MainQueue.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/objects/VyrnObjectShape.h"
#include "raster/VyrnObjectImage.h"
#include "tests/trace/Scenes.h"
#include "trace/BlurTrace.h"
#include "trace/GatheredTraces.h"

namespace {

using End = TraceRun::End;
using Settings = CZR_VyrnTraceSettings;

class Tracing : public testing::Test {
 protected:
  // The level is set after SetSource, which picks one of its own from the picture. The other way
  // round, the path counts would hang on that pick.
  void Load(const CZR_Image& image, long dpi = 96) {
    settings = {};
    run.SetSource(*TraceSource::FromFile(SavedAs("source.png", image, dpi)));
    settings.SetThresholdLevel(127);
  }
  // Counts in pixels of the prepared bitmap: at 200 percent the picture's (35, 40) is (70, 80). In
  // ColorLayers the bytes are places in the palette instead.
  bool IsInk(long x, long y) const { return *run.GetBitmap().GetPixelAddress(x, y) < 128; }

  Settings settings;
  TraceRun run{settings};
};

}  // namespace

TEST_F(Tracing, EachSettingGivesItsPathsWhereThePictureHasThem) {
  // The ring begins at 20, the red disc reaches x = 270 and the green bar y = 180: that is kDark.
  // The yellow disc, up to 280 and 190, is too light for level 127 and counts only where alpha
  // decides.
  constexpr CZR_DoubleRect kDark{20, 20, 270, 180}, kAll{20, 20, 280, 190};
  const struct {
    const char* name;
    void (*set)(Settings&);
    // Contours, not shapes: the ring has two, so ring, red disc and bar give 4. The yellow disc
    // makes it 5, and without the ring's hole 3 are left.
    std::size_t paths;
    // In units of 1/96 inch, here the picture's pixels at either sampling. An outline of 5 / 96
    // inch moves 20 to 15 and 270 to 275.
    CZR_DoubleRect box;
  } cases[] = {
      {"defaults", [](Settings&) {}, 4, kDark},
      {"threshold", [](Settings& s) { s.SetThresholdLevel(10); }, 2, {20, 20, 120, 120}},
      {"one colour",
       [](Settings& s) { s.m_nMode = TraceMode::SingleColor, s.m_nMatchColor = kRed; },
       1,
       {170, 20, 270, 120}},
      {"hull", [](Settings& s) { s.m_nMode = TraceMode::Hull; }, 1, {20, 20, 269, 179}},
      {"alpha", [](Settings& s) { s.m_bUseAlpha = true; }, 5, kAll},
      {"blackout", [](Settings& s) { s.m_bRemoveInnerPaths = true; }, 3, kDark},
      {"double lines", [](Settings& s) { s.m_nDoubleLineTolerance = 50; }, 3, kDark},
      {"break apart", [](Settings& s) { s.m_bBreakApart = true; }, 4, kDark},
      {"median", [](Settings& s) { s.m_bDespeckleMedian = true; }, 4, kDark},
      {"outline",
       [](Settings& s) { s.m_nOutlineMode = TraceOutline::Round, s.m_dOutlineDistance = 5 / 96.0; },
       4,
       {15, 15, 275, 185}},
  };
  for (const auto& [name, set, paths, box] : cases)
    for (const long percent : {100, 150}) {
      SCOPED_TRACE(testing::Message() << name << " at " << percent);
      // Clear paper is 0, black without alpha, so the cases that ignore alpha also show that it
      // does not turn to ink.
      Load(Logo(kClear));
      set(settings);
      settings.m_nSamplingPercent = percent;
      const ObjectPtr traced = run.TraceResult().object;
      ASSERT_TRUE(traced);
      EXPECT_EQ(ZR_CountOutline(*traced, true).paths, paths);
      EXPECT_LT(Misplacement(traced->GetBounds(), box), 1.1);
    }
}

TEST_F(Tracing, APhotoHasNoAlphaAndGivesTheSameBitmap) {
  CZR_Image photo(300, 200, 24);
  Logo().CopyInto(photo, 0, 0);
  for (const TraceMode mode :
       {TraceMode::Monochrome, TraceMode::ColorLayers, TraceMode::SingleColor, TraceMode::Foreground})
    for (const bool isFiltered : {false, true}) {
      const auto bitmapOf = [&](const CZR_Image& image) {
        Load(image);
        settings.m_nMode = mode;
        settings.m_nMatchColor = kRed;
        settings.m_bLowPass = settings.m_bHighPass = isFiltered;
        settings.m_nSamplingPercent = isFiltered ? 150 : 100;
        EXPECT_EQ(run.PrepareBitmap(), End::Done);
        return run.GetBitmap().GetPixels();
      };
      EXPECT_EQ(bitmapOf(photo), bitmapOf(Logo())) << int(mode) << isFiltered;
    }
}

TEST_F(Tracing, TheFirstThresholdPartsAPaleAnimalFromItsPaper) {
  constexpr unsigned kOrange = 0xFF30A0F8, kPaleGrey = 0xFFE8E8E8;
  for (const auto& [fur, paper] : {std::pair(kOrange, kWhite), {kYellow, kWhite}, {kBlack, kPaleGrey}}) {
    const CZR_Image cat = PictureOf(100, 100, [&](Point at) {
      const bool isEye = ZR_Distance(at, {35, 40}) < 5 || ZR_Distance(at, {65, 40}) < 5;
      return isEye ? kBlack : ZR_Distance(at, {50, 50}) < 40 ? fur : paper;
    });
    // Load would force the level to 127. By the usual weights the orange has a brightness of about
    // 174, so at 127 only the eyes would be ink, 30 to 70 across instead of 10 to 90.
    run.SetSource(*TraceSource::FromFile(SavedAs("cat.png", cat)));
    const ObjectPtr traced = run.TraceResult().object;
    ASSERT_TRUE(traced);
    EXPECT_LT(Misplacement(traced->GetBounds(), {10, 10, 90, 90}), 1.1) << settings.GetThresholdLevel();
  }
  run.SetSource(*TraceSource::FromFile(SavedAs("empty.png", PictureOf(9, 9, [](Point) { return kWhite; }))));
  EXPECT_EQ(settings.GetThresholdLevel(), 127);
}

TEST_F(Tracing, TheHighPassServesEveryMode) {
  for (const TraceMode mode : {TraceMode::Monochrome, TraceMode::ColorLayers, TraceMode::SingleColor}) {
    Load(Logo());
    settings.m_nMode = mode;
    settings.m_bHighPass = true;
    settings.m_nMatchColor = 0x808080;
    EXPECT_EQ(run.TraceResult().end, End::Done) << int(mode);
    EXPECT_EQ(*run.GetBitmap().GetPixelAddress(220, 70), *run.GetBitmap().GetPixelAddress(150, 20)) << "flat areas";
  }
}

TEST_F(Tracing, ColorLayersStackIntoTheQuantisedPicture) {
  constexpr unsigned kSky = 0xFFFFE8C8;  // the brightest colour, but no paper
  for (const unsigned paper : {kWhite, kClear, kSky})
    for (const bool median : {false, true}) {
      SCOPED_TRACE(testing::Message() << "paper " << paper << ", median " << median);
      Load(Logo(paper));
      settings.m_nMode = TraceMode::ColorLayers;
      settings.m_bDespeckleMedian = median;
      const ObjectPtr layers = run.TraceResult().object;
      const std::vector<ZR_RGBA>& palette = run.GetBitmap().GetPalette();
      const std::size_t colors = 4;  // of the artwork; paper that is seen is one more, and the brightest
      ASSERT_EQ(layers->GetChildren().size(), colors + (paper != kClear));
      EXPECT_EQ(layers->GetChild(0)->GetName().value, "1");
      const CZR_Image drawn = Rendered(*layers, 300, 200);
      long artwork = 0, same = 0;
      for (long y = 0; y < 200; ++y)
        for (long x = 0; x < 300; ++x) {
          const std::size_t index = *run.GetBitmap().GetPixelAddress(x, y);
          if (index >= colors) continue;
          const ZR_RGBA got(*drawn.GetPixel(x, y));
          const auto distance = [&](ZR_RGBA c) {
            return std::hypot(c.red - got.red, c.green - got.green, c.blue - got.blue);
          };
          ++artwork;
          // A pixel is right if the palette colour nearest to the drawn one is its own. Smoothed
          // edges blend two colours and may land nearer to another, hence 97 percent.
          same += drawn.GetAlphaAt(x, y) > 127 && std::ranges::min(palette, {}, distance) == palette[index];
        }
      EXPECT_GT(same, artwork * 0.97);
      // White around the artwork is taken for paper and stays undrawn, while white inside the ring
      // is kept. Sky blue is drawn in both places.
      EXPECT_EQ(drawn.GetAlphaAt(150, 20), paper == kSky ? 255 : 0) << "around the artwork";
      EXPECT_EQ(drawn.GetAlphaAt(70, 70), paper == kClear ? 0 : 255) << "in the ring";
    }
}

TEST_F(Tracing, OnlyColorsThatAreOffOrAbsentHaveNoLayer) {
  // The palette runs from dark to bright: 0 is the black ring, 4 the white paper. The last case
  // turns off 9, which is no colour here, but its crop leaves out the ring, so 0 has no pixels.
  const struct {
    int off;
    CZR_Rect crop;
    std::vector<int> layers;  // places in the palette, from the back
  } cases[] = {
      {1, {0, 0, 300, 200}, {4, 3, 2, 0}}, {4, {0, 0, 300, 200}, {3, 2, 1, 0}}, {9, {160, 0, 300, 200}, {4, 3, 2, 1}}};
  for (const auto& [off, crop, wanted] : cases) {
    Load(Logo());
    settings.m_nMode = TraceMode::ColorLayers;
    // Colours are switched by their place in the palette, which is there once the bitmap is
    // prepared. The later crop does not renumber them: without the ring they are still 4 to 1.
    run.PrepareBitmap();
    settings.m_abColorEnabled[off] = false;
    run.SetCrop(crop);
    const ObjectPtr layers = run.TraceResult().object;
    std::vector<int> places;
    const std::vector<ZR_RGBA>& palette = run.GetBitmap().GetPalette();
    for (const ObjectPtr& layer : layers->GetChildren())
      places.push_back(std::ranges::find(palette, layer->GetFillColor().value.GetPacked(), &ZR_RGBA::ToPacked) -
                       palette.begin());
    EXPECT_EQ(places, wanted) << off;
    EXPECT_EQ(Rendered(*layers, 300, 200).GetAlphaAt(250, 160), 255) << "the yellow disc stays";
  }
}

TEST_F(Tracing, TheForegroundIsFoundAndMarksOutlastANewCrop) {
  // The fixed seed repeats the same grain. It adds at most 0x3F to a channel, and the highest,
  // 0xC0, ends at 0xFF, so nothing carries into the next one.
  std::mt19937 random(1);
  Load(PictureOf(120, 80, [&](Point at) {
    const bool isDisc = ZR_Distance(at, {35, 40}) < 20 || ZR_Distance(at, {90, 40}) < 15;
    return (isDisc ? 0xFF1010C0 : 0xFF709050) + (random() & 0x3F3F3F);
  }));
  settings.m_nMode = TraceMode::Foreground;
  run.SetCrop({5, 10, 65, 70});
  EXPECT_LT(Misplacement(run.TraceResult().object->GetBounds(), {15, 20, 55, 60}), 1);

  // With false the mark takes ink away inside the disc, with true it adds ink on the ground. Both
  // must still show after the new crop, at twice their coordinates.
  run.PaintMask({33, 38, 37, 42}, false);
  run.PaintMask({58, 12, 62, 16}, true);
  run.SetCrop({5, 5, 115, 75});
  settings.m_nSamplingPercent = 200;
  ASSERT_EQ(run.PrepareBitmap(), End::Done);
  EXPECT_FALSE(IsInk(70, 80));
  EXPECT_TRUE(IsInk(120, 28));
  EXPECT_TRUE(IsInk(180, 80)) << "what the first crop left out";

  // This covers the picture even at its doubled size. With all of it marked as subject, no ground
  // is left to part it from.
  run.PaintMask({0, 0, 240, 160}, true);
  EXPECT_EQ(run.PrepareBitmap(), End::NoForeground);
  run.SetCrop({9, 9, 9, 9});
  EXPECT_EQ(run.PrepareBitmap(), End::NoForeground);
}

TEST_F(Tracing, TheForegroundOfALargePictureIsExactToThePixel) {
  std::mt19937 random(1);
  const auto isSubject = [](Point at) { return ZR_Distance(at, {700, 600}) < 400; };
  Load(PictureOf(1600, 1200,
                 [&](Point at) { return (isSubject(at) ? 0xFF1010C0 : 0xFF709050) + (random() & 0x3F3F3F); }));
  settings.m_nMode = TraceMode::Foreground;
  run.SetCrop({250, 150, 1150, 1050});
  ASSERT_EQ(run.PrepareBitmap(), End::Done);
  const CZR_Image wanted = PictureOf(1600, 1200, [&](Point at) { return isSubject(at) ? kBlack : kWhite; });
  // Ink outside the crop counts as wrong too. The edge is 2 * pi * 400 pixels long, so 100 is
  // about 4 percent of it.
  long wrong = 0;
  for (long y = 0; y < 1200; ++y)
    for (long x = 0; x < 1600; ++x) wrong += IsInk(x, y) != (*wanted.GetPixelAddress(x, y) == 0);
  EXPECT_LT(wrong, 100) << "its edge has 2,500";
}

TEST_F(Tracing, NothingComesOfNothing) {
  const struct {
    const char* name;
    CZR_Image image;
    void (*prepare)(TraceRun&);
  } cases[] = {
      {"blank", PictureOf(9, 9, [](Point) { return kWhite; }), [](TraceRun&) {}},
      {"one pixel", PictureOf(1, 1, [](Point) { return kBlack; }), [](TraceRun&) {}},
      {"no crop", Logo(),
       [](TraceRun& r) {
         r.SetCrop({70, 30, 70, 90});
       }},
      {"no colours", Logo(),
       [](TraceRun& r) {
         // This replaces the mode from the loop, since prepare runs later. Preparing first gives
         // the palette whose colours are then all turned off.
         r.GetSettings().m_nMode = TraceMode::ColorLayers;
         r.PrepareBitmap();
         r.GetSettings().m_abColorEnabled = {};
       }},
      {"no memory", Logo(), [](TraceRun& r) { r.GetSettings().m_nSamplingPercent = 1'000'000'000'000; }},
  };
  for (const auto& [name, image, prepare] : cases)
    for (const TraceMode mode : {TraceMode::Monochrome, TraceMode::Hull}) {
      Load(image);
      settings.m_nMode = mode;
      prepare(run);
      const TraceRun::Traced traced = run.TraceResult();
      EXPECT_TRUE(traced.end == End::Nothing && !traced.object) << name;
      EXPECT_EQ(run.GetPicture().GetRect(), image.GetRect()) << name;
      EXPECT_EQ(settings.m_nSamplingPercent, 100) << name;
    }
}

TEST_F(Tracing, CancelIsHeededWhereverItComes) {
  static std::atomic<int> looksLeft;
  struct Impatient : JobWindow {
    bool hasEnded = false;
    void SetStatus(std::string_view) override {}
    void SetProgress(long, long) override {}
    // Each look uses one up: from 97, the first 97 are answered no and the later ones yes.
    // HasToldOfCancel only reads, so it does not shift that point.
    bool IsCancelled() const override { return --looksLeft < 0; }
    bool HasToldOfCancel() const override { return looksLeft < 0; }
    void RunModal() override {
      ZR_RunMainUntil([this] { return hasEnded; });
    }
    void End() override { hasEnded = true; }
  };
  ZR_Platform().jobWindow = [](std::string_view) { return std::make_unique<Impatient>(); };
  for (const TraceMode mode : {TraceMode::ColorLayers, TraceMode::Hull}) {
    Load(Logo());
    settings.m_nMode = mode;
    looksLeft = 0;
    // The very first look cancels, yet Hull is Done: preparing its bitmap heeds no cancel, only
    // the tracing after it does.
    EXPECT_EQ(run.PrepareBitmap(), mode == TraceMode::Hull ? End::Done : End::Cancelled);
    int looks = 0;
    // Each attempt starts over with 97 more looks, so the cancel moves through the work, at 0, 97,
    // 194 and on, until a trace gets through.
    for (TraceRun::Traced traced; looksLeft = looks, run.MarkDirty(), !(traced = run.TraceResult()).object; looks += 97)
      ASSERT_EQ(traced.end, End::Cancelled) << looks;
    EXPECT_GT(looks, 0);
  }
  ZR_Platform().jobWindow = {};
}

TEST_F(Tracing, TheImageLayerLiesUnderItsContour) {
  Load(Logo(), 192);
  settings.m_bIncludeImage = settings.m_bBreakApart = true;
  // At 192 dpi two pixels make a unit: the crop becomes 5 to 65, and the ring's 20 to 120 becomes
  // 10 to 60, whatever the sampling.
  run.SetCrop({10, 10, 130, 130});
  settings.m_nSamplingPercent = 300;
  GatheredTraces gathered;
  ASSERT_TRUE(gathered.Add(run.TraceResult().object, run));
  const ObjectPtr group = gathered.Take(run);
  EXPECT_TRUE(group->GetPrintCutGroup().value);
  EXPECT_EQ(group->GetName().value, "source.png");
  EXPECT_LT(Misplacement(group->GetChild(0)->GetBounds(), {5, 5, 65, 65}), 0.01);
  EXPECT_LT(Misplacement(group->GetChild(1)->GetBounds(), {10, 10, 60, 60}), 0.5);
  EXPECT_EQ(group->GetChild(1)->GetCutDrawType().value, CutDrawType::PrintCutCut);
  EXPECT_EQ(group->GetChild(1)->GetFillType().value, FillType::None);

  // The image layer depends on the source file, so Add refuses once it is gone.
  run.GetSource().file.DeleteFile();
  EXPECT_FALSE(gathered.Add(run.TraceResult().object, run));
}

// A phone's photo says 72 dots an inch, however small it is made: the sticker is printed as sharp as the photo is.
TEST_F(Tracing, APictureMadeSmallerKeepsItsPixels) {
  for (const double turned : {0, 30}) {
    SCOPED_TRACE(turned);
    CZR_VyrnObjectImage photo;
    ASSERT_TRUE(photo.LoadFromFile(SavedAs("photo.png", Logo(), 72)));
    photo.ApplyMatrix(CZR_Matrix::Multiply(CZR_Matrix::Scaling(0.2, 0.2), CZR_Matrix::Rotation(turned)),
                      TransformFlags::Store);
    settings = {};
    settings.m_bIncludeImage = true;
    run.SetSource(*TraceSource::FromObject(photo));
    // At 72 dpi 300 pixels are 400 units, and a fifth of that is 80: one pixel a unit would lose
    // most of the photo.
    EXPECT_GE(run.GetPicture().GetWidth(), 300);
    GatheredTraces gathered;
    ASSERT_TRUE(gathered.Add(run.TraceResult().object, run));
    const ObjectPtr sticker = gathered.Take(run);
    EXPECT_GE(ZR_AsImage(*sticker->GetChild(0))->GetPicture()->GetWidth(), 300);
    EXPECT_LT(Misplacement(sticker->GetChild(0)->GetBounds(), photo.GetBounds()), 0.3);
  }
}

// Of a sticker that is cut out, also what is white belongs to it; on paper it is the ground.
TEST(BlurTrace, GoesAroundWhatAPictureShows) {
  constexpr CZR_DoubleRect kSticker{50, 50, 250, 150}, kEye{100, 80, 120, 100};
  for (const auto& [ground, wanted] : {std::pair(kClear, kSticker), {kWhite, kEye}}) {
    CZR_VyrnObjectImage picture;
    picture.SetImage(PictureOf(300, 200, [=, paper = ground](Point at) {
      return kEye.Contains(at) ? kBlack : kSticker.Contains(at) ? kWhite : paper;
    }));
    const CZR_VyrnObject* const objects[] = {&picture};
    // The silhouette runs about 3 units outside what it surrounds, as the next test shows, and 4
    // leaves room for that.
    EXPECT_LT(Misplacement(ZR_BlurTrace(objects)->GetBounds(), wanted), 4);
  }
}

TEST(BlurTrace, RoundsAndJoinsWhatLiesClose) {
  CZR_VyrnObjectGroup group;
  // The gap is 72 - 69.5 = 2.5 units, less than the 3 by which the silhouette grows, so both
  // squares end up in one path.
  for (const CZR_DoubleRect square : {CZR_DoubleRect{-30.5, 200, 69.5, 300}, CZR_DoubleRect{72, 200, 172, 300}}) {
    CZR_VyrnObject* const shape = group.AddChild(std::make_unique<CZR_VyrnObjectShape>());
    shape->GetPathList().AddRect(square);
    shape->SetFillColor(CZR_Color(StandardColor::White));
  }
  const CZR_VyrnObject* const objects[] = {&group};
  const ObjectPtr silhouette = ZR_BlurTrace(objects);
  EXPECT_EQ(silhouette->GetPathCount(), 1u);
  EXPECT_LT(Misplacement(silhouette->GetBounds(), {-33.5, 197, 175, 303}), 1.5);
  EXPECT_FALSE(ZR_BlurTrace({}));
}
