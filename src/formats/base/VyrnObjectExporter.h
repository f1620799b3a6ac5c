// The base of all exporters of vectors.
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
  double m_dDpi = 72;                      // of patterns, which become pictures; SVG: also of its pixels
  ExportUnit m_nUnit = ExportUnit::Pixel;  // SVG: of its size and its coordinates
  std::optional<CZR_DoubleRect> m_area{};  // units: the part to be written, in place of the mat
  bool m_bSelectionOnly = false;
  bool m_bFixedOutput = false;  // a simpler form for programs that only cut: without pictures, gradients and dashes
  bool m_bCutContour = false;   // PDF: cut lines of print-and-cut groups have a spot colour
  bool m_bTiles = false;        // a file for each of the page's tiles, when it has several
  std::vector<const CZR_VyrnObject*> m_regMarks{};  // written above the page's objects; the caller keeps them
  bool openPathsApart = true;  // open sub-paths of filled objects are lines without a fill, as on the mat
  double m_dExportWidth = 1, m_dExportHeight = 1;  // inches; set by the exporter
};

class CZR_VyrnObjectExporter {
 public:
  virtual ~CZR_VyrnObjectExporter() = default;
  // If it fails, a file of that name is as it was.
  virtual WriteResult Export(const CZR_VyrnPage& page, const CZR_Path& path, CZR_VyrnExportOptions& options) = 0;
};
