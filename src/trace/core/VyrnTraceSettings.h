// The user's settings for a trace.
#pragma once

#include <array>

#include "trace/core/TraceOptions.h"

enum class TraceMode {
  Monochrome,   // all that is darker than the threshold
  ColorLayers,  // one layer for each of a few colours
  SingleColor,  // all that is similar to one colour
  Hull,         // one polygon around all that is darker than the threshold
  Foreground    // the subject, without the background
};
enum class TraceOutline { None, Miter, Round, Square };

struct CZR_VyrnTraceSettings {
  void EnableAllColors() { m_abColorEnabled = kAllColors; }
  TraceOptions GetOptions() const {
    return {m_nTurnPolicy, m_nDespeckleSize, m_dCornerThreshold, m_dCurveTolerance, m_bOptimizeCurves};
  }

  int GetThresholdLevel() const;
  long GetModeValue() const;  // the threshold level, the count of colours or the tolerance
  long GetCornerThresholdPercent() const;
  // These give false, and store nothing, if the value is out of range.
  bool SetThresholdLevel(long level);     // 0 to 255
  bool SetCornerThreshold(long percent);  // 0 to 100
  bool SetDespeckleSize(long size);       // 0 to 100
  bool SetColorCount(long count);         // 2 to 255
  bool SetColorTolerance(long percent);   // 0 to 100

  using ColorSwitches = std::array<bool, 256>;
  static constexpr ColorSwitches kAllColors = [] {
    ColorSwitches all{};
    all.fill(true);
    return all;
  }();

  // From the picture to the bitmap
  TraceMode m_nMode = TraceMode::Monochrome;
  double m_dThreshold = 0.5;
  bool m_bUseAlpha = false;  // the threshold is for transparency
  long m_nColorCount = 5;
  unsigned m_nMatchColor = 0;  // 0xBBGGRR
  double m_dColorTolerance = 5;
  long m_nSamplingPercent = 100;
  bool m_bHighPass = false, m_bLowPass = false;      // high pass: keeps only fine details; low pass: removes them
  long m_nHighPassRadius = 1, m_nLowPassRadius = 1;  // pixels
  bool m_bDespeckleMedian = false;

  // From the bitmap to paths
  TurnPolicy m_nTurnPolicy = TurnPolicy::Minority;
  long m_nDespeckleSize = 2;
  double m_dCornerThreshold = 1;   // the higher, the fewer corners (see TraceOptions)
  double m_dCurveTolerance = 0.2;  // pixels
  bool m_bOptimizeCurves = true;
  // Pixels. Contours that agree so far are two sides of one line, and the narrower one goes. 0: none does.
  long m_nDoubleLineTolerance = 0;
  ColorSwitches m_abColorEnabled = kAllColors;
  bool m_bStackColors = true;       // each layer also covers the area of the layers in front of it
  bool m_bRemoveBackground = true;  // removes the last colour if it is white, except below the others

  // From paths to the result
  bool m_bRemoveInnerPaths = false, m_bBreakApart = false, m_bIncludeImage = false;
  TraceOutline m_nOutlineMode = TraceOutline::None;
  double m_dOutlineDistance = 0.1;  // inches
  double m_dOutlineMiterLimit = 1;
  bool m_bOutlineInside = false;

  // The preview
  long m_nOverlayAlpha = 50;  // percent: how transparent the bitmap lies over the picture
  bool m_bShowNodes = false;
};
