// The layouts of registration marks: a row each.
#pragma once

enum class MarkLayoutId { Plain };

// Which corners carry a mark, and how they are counted. Their numbers are in files.
enum class MarkPlacement : int {
  Two = 0,
  ThreeTop = 1,
  ThreeBottom = 2,
  Four = 3,
  OneTopLeft = 4,
  OneTopRight = 5,
  OneBottomLeft = 6,
  OneBottomRight = 7,
  Paper = 8,
  TwoAcross = 10,
  ThreeTopAuto = 11,
  OposXy = 12,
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
  long sensitivity = 19;                            // of the cutter's sensor
  bool enabled = false;
};

struct MarkRange {
  double least, most;
  constexpr bool Contains(double value) const { return value >= least && value <= most; }
};

struct MarkLayout {
  MarkValues defaults{};
  MarkRange thickness{0.1, 5}, size{2, 100}, offset{0.01, 10};
  bool isScannedWithJob = false;  // the cutter is told of the marks at the head of the job, and finds them itself
};

const MarkLayout& ZR_GetMarkLayout(MarkLayoutId id);
