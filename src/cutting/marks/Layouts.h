// The layouts of registration marks: a row each.
#pragma once

#include <array>
#include <optional>
#include <span>

class MarkSheet;

// Which corners carry a mark, and how they are counted. Their numbers are in files.
enum class MarkPlacement : int {
  Two = 0,          // top left and bottom right
  ThreeTop = 1,     // all but bottom left
  ThreeBottom = 2,  // all but top right
  Four = 3,
  OneTopLeft = 4,
  OneTopRight = 5,
  OneBottomLeft = 6,
  OneBottomRight = 7,
  Paper = 8,          // none: the edge of the paper is the mark
  TwoAcross = 10,     // bottom left and right
  ThreeTopAuto = 11,  // as ThreeTop, but the cutter finds them, where else the user points at them
  OposXy = 12,        // as Four, with a bar between two of them: Summa's name
  ThreeTopBackwards = 13,
  ThreeBottomBackwards = 14,
};

enum class MarkOffsetType : int { AroundArtwork, InsidePage, InsideMat };

struct MarkValues {
  double thickness = 0.25, size = 20;  // millimetres
  double offset = 0.25;                // inches, from what the offset type names
  MarkOffsetType offsetType = MarkOffsetType::AroundArtwork;
  MarkPlacement placement = MarkPlacement::ThreeTop;
  bool useSegmentsX = false, useSegmentsY = false;  // more marks between the corners
  double segmentX = 500, segmentY = 500;            // millimetres apart
  long sensitivity = 19;                            // of the sensor: the cutter's own number, from -24 to 24
  bool enabled = false;
  bool showsBarcode = false;

  friend bool operator==(const MarkValues&, const MarkValues&) = default;
};

struct MarkRange {
  enum Answer { Refuses, Clamps };  // what becomes of a value outside of the range

  double least, most;
  Answer answer = Refuses;
  constexpr bool Contains(double value) const { return value >= least && value <= most; }
};

// How offset and size hang together.
enum class MarkTie { None, OffsetIsSize, OffsetAtLeastSize, SizeIsFixed };

// What of the printer's page the marks lie inside.
enum class MarkPageArea { Printable, Paper, PaperWhenVertical };

// What the marks' size does to their rectangle.
enum class MarkGrowth {
  None,
  Offset,           // it is added to the offset
  OffsetOfArtwork,  // added to the offset, but only around the artwork
  Outward,          // it is added on every side, also inside page and mat
  Kov,              // it lies between the offset and the corner; the mat has margins of its own
  Sheet,            // nothing: the marks have their places on the mat
  DiscSheet,        // nothing: marks around discs have their places, too
};

// As they look in the top left corner; in the others they are mirrored.
enum class MarkFigure { L, GappedL, StubbedL, Bracket, U, Cross, Tick, Square, SmallSquare, InnerDisc, Disc };

enum class MarkSegments { None, Even, EvenDiscs, FromOrigin, FromTopLeft };

// Which of the measured corners count.
enum class CorrectionKind {
  None,          // the cutter corrects by itself
  ThreeMarks,    // all but the bottom left one
  FourMarks,     // the box around them
  Falling,       // the top left and the bottom right one
  Rising,        // the other two
  TopAndSide,    // where the diagonals cross; turned by the mean of the top and the right edge
  TopAndBottom,  // where the diagonals cross; turned by the mean of the top and the bottom edge
  Shift,         // none: the cutter counts from its first mark
};

struct PlacedNumbers {
  MarkPlacement placement;
  const char* numbers;
};

inline constexpr double kKovMatOffset = 30 / 25.4;  // inches, at the leading edge

struct MarkLayout {
  MarkValues defaults{};
  MarkRange thickness{0.1, 5}, size{2, 100}, offset{0.01, 10};
  MarkTie tie = MarkTie::None;
  bool forgetsThickness = false;  // from one session to the next
  // The placements that the user may choose beside the usual one. The second one has values of its own, and the layout
  // `second`, unless that is null.
  std::optional<MarkPlacement> secondPlacement{};
  const MarkLayout* second = nullptr;
  std::span<const MarkPlacement> otherPlacements{};

  MarkPageArea pageArea = MarkPageArea::Printable;
  MarkGrowth growth = MarkGrowth::None;
  bool turnsPageMargins = false;    // on a horizontal mat, with the sheet
  bool usesPagePoints = false;      // else the upright rectangle that a page's own corners give
  bool usesAllPageCorners = false;  // whatever the placement; the correction is then by all four
  bool mustLieOnMaterial = false;   // and around the artwork, whatever the offset type
  bool knowsScannedSheet = false;   // a page with a photograph has the marks of the sheet that it shows

  // For each corner of the upright sheet, which lies turned on a horizontal mat: its figure, and its number, a blank
  // for none, or '-' where there is no mark.
  std::array<MarkFigure, 4> figures{};
  const char* numbers = "    ";
  std::span<const PlacedNumbers> placedNumbers{};  // in place of `numbers`
  MarkSegments segments = MarkSegments::None;
  void (*addOwn)(MarkSheet& sheet) = nullptr;  // adds shapes that only this layout has, see MarkFigures.h
  bool hasBarcode = false;

  CorrectionKind correction = CorrectionKind::ThreeMarks;
  bool isStartedAtCutter = false;  // the user begins the scan there
};

namespace MarkLayouts {
extern const MarkLayout kPlain, kGraphtec, kSilhouette, kSilhouetteCorners, kRoland, kEclips, kPazzles;
extern const MarkLayout kKnkForce, kKnkForceAuto, kKnkOrbit, kKoala, kMadrelPrinter, kAutoScan;
extern const MarkLayout kMillimetre, kOrmond3, kSkyCut;  // L marks with lines that wide
extern const MarkLayout kWessmarSheet, kWessmarDiscs, kWessmarDiscSheet, kSumma, kSummaOposXy, kMutoh;
extern const MarkLayout kKov, kKovBarcode, kKovDesk;
}  // namespace MarkLayouts
