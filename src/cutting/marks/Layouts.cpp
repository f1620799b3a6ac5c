/*
 * Holds constant rows that say how registration marks are laid out and which values they accept. A
 * row is either written out, where fields without a value keep the defaults of MarkLayout, or made
 * by With from an earlier row. A change to kAutoScan or kMillimetre therefore runs on into the
 * rows built on them, unless these set the field again. A base must stand above the rows made from
 * it, because its value is needed at compile time, while `second` needs only an address and may
 * point further down. Copied rows share the number tables that their spans point to.
 */
#include "cutting/marks/Layouts.h"

#include "cutting/marks/MarkFigures.h"

namespace {

using enum MarkFigure;
using enum MarkPlacement;
using Layout = MarkLayout;

// Turns millimetres into inches for the offsets: 20 * kMm is about 0.787. Thickness and size stay
// in millimetres.
constexpr double kMm = 1 / 25.4;
constexpr MarkRange::Answer kClamps = MarkRange::Clamps;

constexpr std::array<MarkFigure, 4> All(MarkFigure figure) { return {figure, figure, figure, figure}; }

// The row comes by value, so its base stays as it is. Only a lambda without captures converts to
// this function pointer.
constexpr Layout With(Layout layout, void (*change)(Layout&)) {
  change(layout);
  return layout;
}

constexpr MarkPlacement kOneCorner[] = {OneTopLeft, OneTopRight, OneBottomLeft, OneBottomRight, Paper};

// The characters go clockwise from the top left, as "1-2-" for Two shows, which skips the top
// right and the bottom left. Here 3 is top left, 2 top right, 1 bottom right and 4 bottom left.
// Figures follow the same order.
constexpr const char* kFromTheOrigin = "3214";
constexpr PlacedNumbers kUnnumberedBottom{ThreeBottom, " -  "};
constexpr PlacedNumbers kPlainNumbers[] = {{ThreeTop, "123-"}, {ThreeTopBackwards, "321-"}, kUnnumberedBottom};
// With ThreeBottom the count runs down the left side and then across: 1 top left, 2 bottom left, 3
// bottom right.
constexpr PlacedNumbers kEclipsNumbers[] = {{Two, "1-2-"}, kPlainNumbers[0], {ThreeBottom, "1-32"}};
constexpr PlacedNumbers kForceNumbers[] = {{ThreeTop, "   -"}, kUnnumberedBottom};
constexpr PlacedNumbers kLeadingPair[] = {{TwoAcross, "--  "}};
constexpr PlacedNumbers kNumberedPair[] = {{TwoAcross, "--12"}};

}  // namespace

namespace MarkLayouts {

// Marks that the user points at

constexpr Layout kPlain{
    .usesPagePoints = true, .usesAllPageCorners = true, .figures = All(GappedL), .placedNumbers = kPlainNumbers};

// There is no `second` row, so the placement Two has values of its own but shares the ranges,
// figures and correction given here.
constexpr Layout kEclips{.defaults = {.size = 3},
                         .thickness = {0.2, 4},
                         .offset = {0, 100},
                         .secondPlacement = Two,
                         .usesPagePoints = true,
                         .mustLieOnMaterial = true,
                         .figures = All(Cross),
                         .placedNumbers = kEclipsNumbers,
                         .correction = CorrectionKind::Falling};

// No figures are named, so the array is filled with zeros, which means L, the first enumerator.
// kGraphtec and kAutoScan rely on this too, so L has to stay first.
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

// The '-' is the third character: the bottom right corner has no mark, although the placement is
// Four.
constexpr Layout kSilhouetteCorners{.defaults = {.thickness = 0.5, .placement = Four},
                                    .thickness = {0.2, 4},
                                    .offset = {-1, 10},
                                    .growth = MarkGrowth::Offset,
                                    .turnsPageMargins = true,
                                    .numbers = "  - ",
                                    .correction = CorrectionKind::None};
constexpr Layout kSilhouette = With(kSilhouetteCorners, [](Layout& layout) {
  layout.pageArea = MarkPageArea::Paper;
  layout.growth = MarkGrowth::OffsetOfArtwork;
  layout.figures = {SmallSquare, L, L, L};
});

constexpr Layout kRoland{.defaults = {.thickness = 0.5, .size = 10, .placement = ThreeBottom},
                         .thickness = {0.2, 4},
                         .tie = MarkTie::SizeIsFixed,
                         .secondPlacement = Four,
                         .growth = MarkGrowth::Offset,
                         .figures = All(InnerDisc),
                         .correction = CorrectionKind::None,
                         .isStartedAtCutter = true};

// Values outside of these ranges are moved to the nearest end: a thickness of 0.2 becomes 0.38.
constexpr Layout kAutoScan{.defaults = {.thickness = 0.38, .offset = 20 * kMm, .placement = Four},
                           .thickness = {0.38, 5, kClamps},
                           .size = {1, 100, kClamps},
                           .offset = {0.01, 10, kClamps},
                           .placedNumbers = kLeadingPair,
                           .segments = MarkSegments::Even};

constexpr Layout kKoala = With(kAutoScan, [](Layout& layout) {
  layout.numbers = kFromTheOrigin;
  layout.placedNumbers = kNumberedPair;
  layout.addOwn = ZR_AddFeedArrow;
});

constexpr Layout kMadrelPrinter = With(kKoala, [](Layout& layout) {
  layout.defaults = {.thickness = 1.2, .offset = 10 * kMm, .placement = Four};
  // The placement is wrapped because assigning a bare value to an optional is not constexpr in
  // older standard libraries.
  layout.secondPlacement = std::optional(TwoAcross);
  layout.correction = CorrectionKind::TopAndBottom;
});

constexpr Layout kKnkOrbit = With(kAutoScan, [](Layout& layout) {
  layout.defaults = {.thickness = 1, .size = 12.5, .offset = 12.5 * kMm, .placement = Four};
  layout.thickness.least = 0.25;
  // About -0.49 inches. Setting only `least` keeps the upper end and the clamping of kAutoScan.
  layout.offset.least = -12.5 * kMm;
  layout.correction = CorrectionKind::Shift;
});

constexpr Layout kKnkForceAuto = With(kAutoScan, [](Layout& layout) {
  layout.defaults = {.thickness = 1.3, .size = 7, .offset = 7 * kMm, .placement = ThreeTopAuto};
  layout.forgetsThickness = layout.isStartedAtCutter = true;
});

// All four corners are '-', so the only mark is the one that ZR_AddSingleMark draws where the
// placement says.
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
constexpr Layout kMillimetre = With(kAutoScan, [](Layout& layout) {
  layout.defaults.thickness = 1;
  // A range written without an answer goes back to Refuses, although kAutoScan clamps. kSkyCut
  // changes only the upper end of this range and so refuses as well.
  layout.thickness = {1, 1};
  layout.forgetsThickness = layout.isStartedAtCutter = true;
});
constexpr Layout kSkyCut = With(kMillimetre, [](Layout& layout) { layout.thickness.most = 2; });
constexpr Layout kOrmond3 = With(kMillimetre, [](Layout& layout) { layout.correction = CorrectionKind::TopAndSide; });

constexpr Layout kWessmarSheet = With(kMillimetre, [](Layout& layout) {
  layout.defaults.offsetType = MarkOffsetType::InsideMat;
  // Both ends are 20, so that any other size is clamped to 20.
  layout.size = {20, 20, kClamps};
  layout.growth = MarkGrowth::Sheet;
  layout.figures = {Tick, Tick, L, L};
});
constexpr Layout kWessmarDiscSheet = With(kWessmarSheet, [](Layout& layout) {
  layout.growth = MarkGrowth::DiscSheet;
  // Discs are drawn with a fixed radius, so the size of 20 from the base does not change how large
  // they are.
  layout.figures = All(Disc);
  layout.addOwn = ZR_AddSheetStartDiscs;
});
constexpr Layout kWessmarDiscs = With(kMillimetre, [](Layout& layout) {
  // This replaces the whole of the defaults: the offset is 0.25 inches again, from MarkValues, and
  // not the 20 mm of kAutoScan. The size of 5 is twice the 2.5 mm of kDiscRadius, which is what
  // gets drawn, so the two must change together.
  layout.defaults = {.thickness = 0.5, .size = 5, .placement = Four};
  layout.thickness = {0.2, 4};
  layout.tie = MarkTie::SizeIsFixed;
  layout.pageArea = MarkPageArea::Printable;
  layout.figures = All(Disc);
  // Drops the numbers for TwoAcross that come down from kAutoScan.
  layout.placedNumbers = {};
  layout.segments = MarkSegments::EvenDiscs;
  layout.addOwn = ZR_AddStartDisc;
});

constexpr Layout kSumma = With(kMillimetre, [](Layout& layout) {
  layout.defaults = {.thickness = 1, .size = 3, .offset = 10 * kMm, .placement = Four};
  layout.secondPlacement = std::optional(OposXy);
  layout.second = &kSummaOposXy;
  layout.pageArea = MarkPageArea::Paper;
  layout.growth = MarkGrowth::Outward;
  layout.figures = All(Square);
  layout.placedNumbers = {};
  layout.segments = MarkSegments::None;
});
// The copy also takes over `second`, so this row points to itself there.
constexpr Layout kSummaOposXy = With(kSumma, [](Layout& layout) {
  layout.defaults.placement = OposXy;
  layout.addOwn = ZR_AddSensorBar;
});

constexpr Layout kMutoh = With(kMillimetre, [](Layout& layout) {
  layout.defaults = {.thickness = 1, .size = 25, .offset = 5 * kMm, .placement = Four};
  layout.pageArea = MarkPageArea::Printable;
  layout.growth = MarkGrowth::Outward;
  layout.figures = {L, Bracket, L, U};
  layout.placedNumbers = {};
  layout.segments = MarkSegments::None;
});

// The stubbed L stands at the bottom right, the corner with number 1. kKovDesk moves both to the
// top left, so figures and numbers have to change together.
constexpr Layout kKov{
    .defaults = {.thickness = 1, .size = 15, .offset = 5 * kMm, .placement = Four, .useSegmentsX = true},
    .thickness = {1, 2},
    .size = {10, 50},
    .offset = {0, 50 * kMm},
    .growth = MarkGrowth::Kov,
    .figures = {L, L, StubbedL, L},
    .numbers = "3412",
    .segments = MarkSegments::FromOrigin};
constexpr Layout kKovBarcode = With(kKov, [](Layout& layout) {
  layout.defaults.size = 25;
  layout.pageArea = MarkPageArea::Paper;
  layout.figures = {L, Bracket, StubbedL, U};
  // Blanks take away the numbers but leave the marks; a '-' would remove the mark as well.
  layout.numbers = "    ";
  layout.hasBarcode = true;
});
constexpr Layout kKovDesk = With(kKov, [](Layout& layout) {
  layout.pageArea = MarkPageArea::PaperWhenVertical;
  layout.knowsScannedSheet = true;
  layout.figures = {StubbedL, L, L, L};
  layout.numbers = "1234";
  layout.segments = MarkSegments::FromTopLeft;
});

}  // namespace MarkLayouts
