// The shapes that marks are made of, and what single layouts add to their corners. Lengths are 96 units an inch.
#pragma once

#include "cutting/marks/VyrnRegMarks.h"
#include "geometry/PageUnits.h"
#include "geometry/VyrnPathList.h"

inline constexpr double kUnitsPerMm = kUnitsPerInch / 25.4;

constexpr bool ZR_IsLeft(Corner corner) { return corner == TopLeft || corner == BottomLeft; }
constexpr bool ZR_IsTop(Corner corner) { return corner == TopLeft || corner == TopRight; }

// The marks of one page, while they are built.
class MarkSheet {
 public:
  using Line = std::vector<Point>;

  BuiltMarks& built;
  const MarkValues& values;
  CZR_DoubleRect frame;  // through the corners of the marks
  bool isVertical;

  double GetSize() const { return values.size * kUnitsPerMm; }

  // These give the box of what they have added.
  CZR_DoubleRect AddFigure(MarkFigure figure, Corner corner, Point at);
  CZR_DoubleRect AddLines(const std::vector<Line>& lines);
  CZR_DoubleRect AddBar(const CZR_DoubleRect& box);
  CZR_DoubleRect AddDisc(Point center);
  CZR_DoubleRect AddSolid(const std::function<void(CZR_VyrnPathList&)>& build, bool isOutlined = false);
  void AddSecondDisc(Corner of, Point center);  // beside the disc in that corner, as a part of its mark
};

CZR_DoubleRect ZR_BuildLetters(CZR_VyrnPathList& paths, std::string_view text, double inches);  // gives their box

void ZR_AddFeedArrow(MarkSheet& sheet);        // Koala, Madrel: tells the user which edge is fed first
void ZR_AddSingleMark(MarkSheet& sheet);       // Pazzles: has only one mark, in a corner that the user chooses
void ZR_AddSensorBar(MarkSheet& sheet);        // Summa's OPOS XY: a line along the edge that is fed first
void ZR_AddStartDisc(MarkSheet& sheet);        // Wessmar: a second disc tells the cutter in which corner to begin
void ZR_AddSheetStartDiscs(MarkSheet& sheet);  // the same for discs that have their places on the mat

// Segments.cpp: marks between the corners, as the sheet's values ask.
void ZR_AddSegmentMarks(MarkSheet& sheet, MarkSegments kind);
// Barcode.cpp: at both ends of a sheet that is large enough.
void ZR_AddBarcodes(MarkSheet& sheet, std::string_view digits);
