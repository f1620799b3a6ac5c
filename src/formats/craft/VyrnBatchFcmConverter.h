// Many SVG drawings into FCM files, one for one.
#pragma once

#include "core/files/Path.h"
#include "core/text/UniqueNames.h"

class CZR_VyrnProgress;

struct CZR_VyrnBatchFcmParams {
  CZR_Path output{};            // a folder that exists
  bool withSubfolders = false;  // of the folders that are given
  bool keepsFolders = false;    // a file lies below the output folder as it did below the given one, or in its archive
  double svgDpi = 72;           // pixels an inch, where a drawing does not tell
};

// Serves one run, on any thread.
class CZR_VyrnBatchFcmConverter {
 public:
  struct Result {
    long found = 0;
    CZR_PathList failed{};  // could not be read or written
  };

  CZR_VyrnBatchFcmConverter(CZR_VyrnBatchFcmParams params, CZR_VyrnProgress& progress);
  CZR_VyrnBatchFcmConverter(const CZR_VyrnBatchFcmConverter&) = delete;
  ~CZR_VyrnBatchFcmConverter();

  // Drawings, folders and the archives of a maker of designs; all else is passed over. A file of an earlier run is
  // replaced, but two of this one get names that differ.
  Result Run(const CZR_PathList& items);

 private:
  struct Source {
    CZR_Path file, below;  // the second is relative
  };

  void AddFolder(const CZR_Path& folder, bool withSubfolders, int archivesAround);
  void AddFile(const Source& source, int archivesAround);
  bool ConvertFile(const Source& source);

  const CZR_VyrnBatchFcmParams m_params;
  CZR_VyrnProgress& m_progress;
  std::vector<Source> m_sources;
  CZR_PathList m_unpacked;  // temporary folders
  UniqueNames m_names;
};
