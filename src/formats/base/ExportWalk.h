// The one walk of all vector exports: it tells a writer what there is, with selection, tiles, clips and marks seen to.
#pragma once

#include "document/objects/Attributes.h"
#include "document/verbs/Grouping.h"
#include "formats/base/VyrnObjectExporter.h"
#include "geometry/PageUnits.h"
#include "geometry/VyrnPath.h"

class CZR_Image;
class CZR_VyrnObjectImage;

struct ExportSheet {      // one file
  CZR_DoubleRect area{};  // of the page, in units; its corner is the file's origin
  bool isTile = false;    // shapes end at its edges, and it has no marks

  Point GetInches() const { return {area.Width() / kUnitsPerInch, area.Height() / kUnitsPerInch}; }
};
// The mat; or each of the page's tiles with its overlaps, when the options ask for them and there are several. They are
// numbered from 1. One that cannot be written does not stop the others; the first such one is the answer.
WriteResult ZR_ExportSheets(const CZR_VyrnPage& page, CZR_VyrnExportOptions& options,
                            const std::function<WriteResult(const ExportSheet& sheet, int number)>& write);

struct ExportShape {
  const CZR_VyrnObject& object;      // has its look
  std::span<const CutPath> paths;    // in the page's units
  bool isDashed = false;             // then it has no fill; nor have
  bool areLines = false;             // open sub-paths, unless the mat fills them
  std::span<const double> dashes{};  // still to be laid along the paths

  FillType GetFillType() const;  // one that it has all it needs for
  bool HasStroke() const;
};

// The pattern that fills an object, as large as its bounds and with its opacity; never coarse. Empty: it has none.
CZR_Image ZR_RenderPatternFill(const CZR_VyrnObject& object, double dpi);

class ExportTarget {
 public:
  struct Abilities {
    bool dashes = true;    // else the paths are the dashes
    bool images = true;    // else they are left out
    bool clipping = true;  // else what would be clipped is a plain group
  };

  virtual ~ExportTarget() = default;
  virtual void BeginGroup(const CZR_String& name) = 0;
  virtual void EndGroup() = 0;
  // The cutter's marks, above all else.
  virtual void BeginMarks() { BeginGroup("Reg Marks"); }
  virtual void EndMarks() { EndGroup(); }
  // In this order: what clips or masks, without its groups; then what that acts on.
  virtual void BeginClipping(ClipMode how, const CZR_VyrnObject& group) = 0;
  virtual void BeginClipped(ClipMode how) = 0;
  virtual void EndClipped() = 0;
  virtual void AddShape(const ExportShape& shape) = 0;
  virtual void AddImage(const CZR_VyrnObjectImage& image) = 0;
};

// Back to front. It only reads the page.
void ZR_WalkForExport(const CZR_VyrnPage& page, const ExportSheet& sheet, const CZR_VyrnExportOptions& options,
                      ExportTarget::Abilities abilities, ExportTarget& target);
