// What all exporters of vectors have in common.
#pragma once

#include <optional>
#include <vector>

#include "core/files/Path.h"
#include "core/files/WriteResult.h"
#include "geometry/Point.h"

class CZR_VyrnObject;
class CZR_VyrnPage;

enum class ExportUnit { Pixel, Inch, Centimetre, Millimetre };

struct CZR_VyrnExportOptions {
  double m_dDpi = 72;
  ExportUnit m_nUnit = ExportUnit::Pixel;
  std::optional<CZR_DoubleRect> m_area{};  // units: the sheet, in place of the mat
  bool m_bSelectionOnly = false;
  bool m_bFixedOutput = false;                      // the reduced form that other cutting programs read
  bool m_bCutContour = false;                       // PDF: the cut lines of print-and-cut in a spot colour
  bool m_bTiles = false;                            // a file for each of the page's tiles, when it has several
  std::vector<const CZR_VyrnObject*> m_regMarks{};  // written above the page's objects; the caller keeps them
  bool openPathsApart = true;                       // of filled objects: they are lines, as the mat shows them
  double m_dExportWidth = 1, m_dExportHeight = 1;   // inches; the exporter's answer
};

class CZR_VyrnObjectExporter {
 public:
  virtual ~CZR_VyrnObjectExporter() = default;
  // Failed: a file of that name is as it was.
  virtual WriteResult Export(const CZR_VyrnPage& page, const CZR_Path& path, CZR_VyrnExportOptions& options) = 0;
};
