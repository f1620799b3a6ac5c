// Walks over a page for all exports of vectors. It tells a writer what is to be written, and handles the
// selection, tiles, clips and marks.
#pragma once

#include "document/objects/Attributes.h"
#include "document/verbs/Grouping.h"
#include "formats/base/VyrnObjectExporter.h"
#include "geometry/PageUnits.h"
#include "geometry/VyrnPath.h"

class CZR_Image;
class CZR_VyrnObjectImage;

struct ExportSheet {      // the content of one file
  CZR_DoubleRect area{};  // the part of the page, in units; its corner is the file's origin
  bool isTile = false;    // shapes end at the tile's edges, and there are no marks

  Point GetInches() const { return {area.Width() / kUnitsPerInch, area.Height() / kUnitsPerInch}; }
};
// Calls `write` for the mat, or for each of the page's tiles with its overlaps, if the options ask for tiles
// and there are several. Tiles are numbered from 1. If one cannot be written, the others still are; the
// first failure is the result.
WriteResult ZR_ExportSheets(const CZR_VyrnPage& page, CZR_VyrnExportOptions& options,
                            const std::function<WriteResult(const ExportSheet& sheet, int number)>& write);

struct ExportShape {
  const CZR_VyrnObject& object;      // the object that has the shape's look
  std::span<const CutPath> paths;    // in the page's units
  bool isDashed = false;             // the paths are dashes; they have no fill
  bool areLines = false;             // open sub-paths that the mat shows without a fill
  std::span<const double> dashes{};  // dashes that the writer must lay along the paths

  FillType GetFillType() const;  // None, if what the type needs is missing
  bool HasStroke() const;
};

// Draws the pattern that fills an object, as large as its bounds, with its opacity, at 192 dpi or more. Empty: it has
// none.
CZR_Image ZR_RenderPatternFill(const CZR_VyrnObject& object, double dpi);

// The writer of a format, which the walk tells what comes next: groups and shapes, from back to front.
class ExportTarget {
 public:
  struct Abilities {
    bool dashes = true;    // false: it gets paths that are the dashes
    bool images = true;    // false: images are left out
    bool clipping = true;  // false: a clipping group is written as a plain group
  };

  virtual ~ExportTarget() = default;
  virtual void BeginGroup(const CZR_String& name) = 0;
  virtual void EndGroup() = 0;
  // The cutter's marks come above all else.
  virtual void BeginMarks() { BeginGroup("Reg Marks"); }
  virtual void EndMarks() { EndGroup(); }
  // First comes the clip or mask, without groups; then the objects on which it acts.
  virtual void BeginClipping(ClipMode how, const CZR_VyrnObject& group) = 0;
  virtual void BeginClipped(ClipMode how) = 0;
  virtual void EndClipped() = 0;
  virtual void AddShape(const ExportShape& shape) = 0;
  virtual void AddImage(const CZR_VyrnObjectImage& image) = 0;
};

// Visits objects from back to front, and does not change the page.
void ZR_WalkForExport(const CZR_VyrnPage& page, const ExportSheet& sheet, const CZR_VyrnExportOptions& options,
                      ExportTarget::Abilities abilities, ExportTarget& target);
