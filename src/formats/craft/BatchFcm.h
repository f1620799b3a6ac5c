// Many SVG drawings into FCM files, one for one.
#pragma once

#include "core/files/Path.h"

class CZR_VyrnProgress;

struct CZR_VyrnBatchFcmParams {
  CZR_Path output{};            // a folder that exists
  bool withSubfolders = false;  // of the folders that are given
  bool keepsFolders = false;    // a file lies below the output folder as it did below the given one, or in its archive
  double svgDpi = 72;           // pixels an inch, where a drawing does not tell
};

struct BatchFcmResult {
  long found = 0;
  CZR_PathList failed{};  // could not be read or written
};

// Takes drawings, folders and the archives of the maker SVGCuts, in whose names, or in those of their members, that
// word stands; all else is passed over. A file of an earlier run is replaced, but two of this one get names that
// differ. On any thread.
BatchFcmResult ZR_ConvertToFcm(const CZR_PathList& items, const CZR_VyrnBatchFcmParams& params,
                               CZR_VyrnProgress& progress);
