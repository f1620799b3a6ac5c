// A document's cutting mat, the material on it, and the part of it that the cutter reaches. A plain value.
//
// Width and height are those of a horizontal mat; an "oriented" size is as the mat lies, with both swapped for a
// vertical one. Sizes are kept in thousandths of an inch ("units" here), all else is in inches.
#pragma once

#include <cstdint>

#include "document/DocumentHooks.h"
#include "geometry/Point.h"

struct MatSize {  // thousandths of an inch
  std::int64_t width = 12000, height = 12000;

  friend constexpr bool operator==(const MatSize&, const MatSize&) = default;
};

// Start-up raises the largest size for the editions of makers that have larger mats.
struct MatLimits {
  MatSize smallest{1000, 1000}, largest{72000, 72000};

  bool Allow(MatSize size) const;
};
MatLimits& ZR_MatLimits();
void ZR_SetMatLimitsOfEdition(int bundleKind);  // an InstallerBundle (core/settings/SetupFiles.h): whose cutters it has

std::int64_t ZR_ToThousandths(double inches);  // rounded down
double ZR_FromThousandths(std::int64_t units);

class DocumentMat {
 public:
  enum class Orientation : int { Horizontal, Vertical };
  using enum Orientation;

  int preset = 1;                // kept for the files that have it. 1: 12 x 6 inches, then 12 x 12 and 12 x 24
  MatSize materialOffset{0, 0};  // kept for the files that have it

  MatSize GetMatSizeUnits() const { return m_size; }
  Point GetMatSize() const;
  Point GetOrientedMatSize() const;
  MatSize GetMaterialSizeUnits() const { return m_material; }
  Point GetMaterialSize() const;
  Point GetOrientedMaterialSize() const;
  Orientation GetOrientation() const { return m_orientation; }
  const CZR_DoubleRect& GetUsableArea() const { return m_usable; }
  // Where the corner of an upright mat is, with the numbers of CutterFrame::originCorner: a horizontal mat was turned.
  Point GetCutterOriginOnMat(int corner) const;

  bool SetMatSizeUnits(MatSize size);  // the material gets that size, too; false: beyond the limits
  bool SetMatSize(Point inches);
  bool SetMaterialSizeUnits(MatSize size);  // false: below an inch or larger than the mat
  void SetOrientation(Orientation orientation) { m_orientation = orientation; }
  void UpdateUsableArea(const CutterFrame& cutter);

  friend bool operator==(const DocumentMat&, const DocumentMat&) = default;

 private:
  Point Oriented(Point size) const { return m_orientation == Vertical ? Point{size.y, size.x} : size; }

  MatSize m_size{}, m_material{};
  Orientation m_orientation = Vertical;
  CZR_DoubleRect m_usable{0, 0, 12, 12};
};
