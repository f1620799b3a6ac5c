#include "cutting/marks/Layouts.h"

#include "cutting/marks/MarkFigures.h"

namespace {

using enum MarkFigure;
using enum MarkPlacement;
using Layout = MarkLayout;

constexpr double kMm = 1 / 25.4;
constexpr MarkRange::Answer kClamps = MarkRange::Clamps;

constexpr std::array<MarkFigure, 4> All(MarkFigure figure) { return {figure, figure, figure, figure}; }

constexpr Layout With(Layout layout, void (*change)(Layout&)) {
  change(layout);
  return layout;
}

constexpr MarkPlacement kOneCorner[] = {OneTopLeft, OneTopRight, OneBottomLeft, OneBottomRight, Paper};

constexpr const char* kFromTheOrigin = "3214";
constexpr PlacedNumbers kUnnumberedBottom{ThreeBottom, " -  "};
constexpr PlacedNumbers kPlainNumbers[] = {{ThreeTop, "123-"}, {ThreeTopBackwards, "321-"}, kUnnumberedBottom};
constexpr PlacedNumbers kEclipsNumbers[] = {{Two, "1-2-"}, kPlainNumbers[0], {ThreeBottom, "1-32"}};
constexpr PlacedNumbers kForceNumbers[] = {{ThreeTop, "   -"}, kUnnumberedBottom};
constexpr PlacedNumbers kLeadingPair[] = {{TwoAcross, "--  "}};
constexpr PlacedNumbers kNumberedPair[] = {{TwoAcross, "--12"}};

}  // namespace

namespace MarkLayouts {

// Marks that the user points at

constexpr Layout kPlain{
    .usesPagePoints = true, .usesAllPageCorners = true, .figures = All(GappedL), .placedNumbers = kPlainNumbers};

constexpr Layout kEclips{.defaults = {.size = 3},
                         .thickness = {0.2, 4},
                         .offset = {0, 100},
                         .secondPlacement = Two,
                         .usesPagePoints = true,
                         .mustLieOnMaterial = true,
                         .figures = All(Cross),
                         .placedNumbers = kEclipsNumbers,
                         .correction = CorrectionKind::Falling};

constexpr Layout kKnkForce{.defaults = {.size = 12},
                           .secondPlacement = ThreeTopAuto,
                           .second = &kKnkForceAuto,
                           .usesAllPageCorners = true,
                           .placedNumbers = kForceNumbers};

// Marks that the cutter finds

constexpr Layout kGraphtec{.defaults = {.thickness = 1, .offset = 20 * kMm, .placement = Four},
                           .thickness = {1, 2},
                           .size = {10, 50},
                           .tie = MarkTie::OffsetIsSize,
                           .numbers = kFromTheOrigin};

constexpr Layout kSilhouetteCorners{.defaults = {.thickness = 0.5, .placement = Four},
                                    .thickness = {0.2, 4},
                                    .offset = {-1, 10},
                                    .growth = MarkGrowth::Offset,
                                    .turnsPageMargins = true,
                                    .numbers = "  - ",
                                    .correction = CorrectionKind::None};
constexpr Layout kSilhouette = With(kSilhouetteCorners, [](Layout& its) {
  its.pageArea = MarkPageArea::Paper;
  its.growth = MarkGrowth::OffsetOfArtwork;
  its.figures = {SmallSquare, L, L, L};
});

constexpr Layout kRoland{.defaults = {.thickness = 0.5, .size = 10, .placement = ThreeBottom},
                         .thickness = {0.2, 4},
                         .tie = MarkTie::SizeIsFixed,
                         .secondPlacement = Four,
                         .growth = MarkGrowth::Offset,
                         .figures = All(InnerDisc),
                         .correction = CorrectionKind::None,
                         .isStartedAtCutter = true};

constexpr Layout kAutoScan{.defaults = {.thickness = 0.38, .offset = 20 * kMm, .placement = Four},
                           .thickness = {0.38, 5, kClamps},
                           .size = {1, 100, kClamps},
                           .offset = {0.01, 10, kClamps},
                           .placedNumbers = kLeadingPair,
                           .segments = MarkSegments::Even};

constexpr Layout kKoala = With(kAutoScan, [](Layout& its) {
  its.numbers = kFromTheOrigin;
  its.placedNumbers = kNumberedPair;
  its.addOwn = ZR_AddFeedArrow;
});

constexpr Layout kMadrelPrinter = With(kKoala, [](Layout& its) {
  its.defaults = {.thickness = 1.2, .offset = 10 * kMm, .placement = Four};
  its.secondPlacement = std::optional(TwoAcross);
  its.correction = CorrectionKind::TopAndBottom;
});

constexpr Layout kKnkOrbit = With(kAutoScan, [](Layout& its) {
  its.defaults = {.thickness = 1, .size = 12.5, .offset = 12.5 * kMm, .placement = Four};
  its.thickness.least = 0.25;
  its.offset.least = -12.5 * kMm;
  its.correction = CorrectionKind::Shift;
});

constexpr Layout kKnkForceAuto = With(kAutoScan, [](Layout& its) {
  its.defaults = {.thickness = 1.3, .size = 7, .offset = 7 * kMm, .placement = ThreeTopAuto};
  its.forgetsThickness = its.isStartedAtCutter = true;
});

constexpr Layout kPazzles{.defaults = {.thickness = 0.9, .size = 12.7, .offset = 0.5, .placement = OneTopRight},
                          .thickness = {0.9, 5, kClamps},
                          .size = {20, 100, kClamps},
                          .offset = {0, 10, kClamps},
                          .tie = MarkTie::OffsetAtLeastSize,
                          .otherPlacements = kOneCorner,
                          .pageArea = MarkPageArea::Paper,
                          .numbers = "----",
                          .addOwn = ZR_AddSingleMark,
                          .correction = CorrectionKind::None};

// Their sensors want lines of one millimetre.
constexpr Layout kMillimetre = With(kAutoScan, [](Layout& its) {
  its.defaults.thickness = 1;
  its.thickness = {1, 1};
  its.forgetsThickness = its.isStartedAtCutter = true;
});
constexpr Layout kSkyCut = With(kMillimetre, [](Layout& its) { its.thickness.most = 2; });
constexpr Layout kOrmond3 = With(kMillimetre, [](Layout& its) { its.correction = CorrectionKind::TopAndSide; });

constexpr Layout kWessmarSheet = With(kMillimetre, [](Layout& its) {
  its.defaults.offsetType = MarkOffsetType::InsideMat;
  its.size = {20, 20, kClamps};
  its.growth = MarkGrowth::Sheet;
  its.figures = {Tick, Tick, L, L};
});
constexpr Layout kWessmarDiscSheet = With(kWessmarSheet, [](Layout& its) {
  its.growth = MarkGrowth::DiscSheet;
  its.figures = All(Disc);
  its.addOwn = ZR_AddSheetStartDiscs;
});
constexpr Layout kWessmarDiscs = With(kMillimetre, [](Layout& its) {
  its.defaults = {.thickness = 0.5, .size = 5, .placement = Four};
  its.thickness = {0.2, 4};
  its.tie = MarkTie::SizeIsFixed;
  its.pageArea = MarkPageArea::Printable;
  its.figures = All(Disc);
  its.placedNumbers = {};
  its.segments = MarkSegments::EvenDiscs;
  its.addOwn = ZR_AddStartDisc;
});

constexpr Layout kSumma = With(kMillimetre, [](Layout& its) {
  its.defaults = {.thickness = 1, .size = 3, .offset = 10 * kMm, .placement = Four};
  its.secondPlacement = std::optional(OposXy);
  its.second = &kSummaOposXy;
  its.pageArea = MarkPageArea::Paper;
  its.growth = MarkGrowth::Outward;
  its.figures = All(Square);
  its.placedNumbers = {};
  its.segments = MarkSegments::None;
});
constexpr Layout kSummaOposXy = With(kSumma, [](Layout& its) {
  its.defaults.placement = OposXy;
  its.addOwn = ZR_AddSensorBar;
});

constexpr Layout kMutoh = With(kMillimetre, [](Layout& its) {
  its.defaults = {.thickness = 1, .size = 25, .offset = 5 * kMm, .placement = Four};
  its.pageArea = MarkPageArea::Printable;
  its.growth = MarkGrowth::Outward;
  its.figures = {L, Bracket, L, U};
  its.placedNumbers = {};
  its.segments = MarkSegments::None;
});

constexpr Layout kKov{
    .defaults = {.thickness = 1, .size = 15, .offset = 5 * kMm, .placement = Four, .useSegmentsX = true},
    .thickness = {1, 2},
    .size = {10, 50},
    .offset = {0, 50 * kMm},
    .growth = MarkGrowth::Kov,
    .figures = {L, L, StubbedL, L},
    .numbers = "3412",
    .segments = MarkSegments::FromOrigin};
constexpr Layout kKovBarcode = With(kKov, [](Layout& its) {
  its.defaults.size = 25;
  its.pageArea = MarkPageArea::Paper;
  its.figures = {L, Bracket, StubbedL, U};
  its.numbers = "    ";
  its.hasBarcode = true;
});
constexpr Layout kKovDesk = With(kKov, [](Layout& its) {
  its.pageArea = MarkPageArea::PaperWhenVertical;
  its.knowsScannedSheet = true;
  its.figures = {StubbedL, L, L, L};
  its.numbers = "1234";
  its.segments = MarkSegments::FromTopLeft;
});

}  // namespace MarkLayouts
