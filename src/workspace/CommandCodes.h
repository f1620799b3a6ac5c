// The commands that code gives by itself or waits for. The others are known by their rows and places in menus alone.
#pragma once

#include "core/Code.h"

namespace CommandCode {
inline constexpr Code kNewProject = "new "_code, kOpen = "open"_code, kCloseProject = "clos"_code, kPrint = "prnt"_code;
inline constexpr Code kUndo = "undV"_code, kRedo = "redV"_code, kCut = "cut "_code, kCopy = "copy"_code,
                      kPaste = "past"_code, kDelete = "mLyd"_code, kSelectAll = "sall"_code;
inline constexpr Code kMove = "mOtm"_code, kNewFolder = "mLyf"_code, kAlignToPage = "mOlP"_code,
                      kAlignToSelection = "mOlS"_code;
inline constexpr Code kMakeClippingPath = "mCPm"_code, kReleaseClippingPath = "mCPr"_code,
                      kMakeClippingMask = "mCMm"_code, kReleaseClippingMask = "mCMr"_code;
inline constexpr Code kNewPage = "mPgn"_code, kDeletePage = "mPgd"_code, kPageProperties = "mPgp"_code,
                      kHorizontalMat = "mMoH"_code, kVerticalMat = "mMoV"_code;
inline constexpr Code kZoomIn = "mZmi"_code, kZoomOut = "mZmo"_code, kFitMat = "mZmf"_code, kShowGuides = "mVGs"_code,
                      kHideGuides = "mVGh"_code;
inline constexpr Code kManageCutters = "mMgC"_code, kAskForCutter = "mMgN"_code, kExportTiles = "mExT"_code;
}  // namespace CommandCode
