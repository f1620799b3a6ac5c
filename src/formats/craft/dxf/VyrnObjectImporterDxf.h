// A CAD drawing as a folder of shapes, those that touch joined; or as its only shape.
#pragma once

#include "formats/base/VyrnObjectImporter.h"

enum class DxfUnits { Automatic, Inches, Millimetres };

struct DxfUnit {
  const char* name;
  double inches;
};
inline constexpr DxfUnit kDxfInch{"inch", 1}, kDxfMillimetre{"mm", 1 / 25.4};

class CZR_VyrnObjectImporterDxf : public CZR_VyrnObjectImporter {
 public:
  // Automatic: those that the drawing states; else the document's. Millimetres where it could not be drawn otherwise.
  void SetUnits(DxfUnits units) { m_units = units; }
  void SetScale(double factor) { m_scale = factor; }  // also scales the widths of strokes

  ObjectPtr Import(const CZR_Path& path, ImportFlags flags) override;  // named after the file
  ObjectPtr ImportData(std::string_view file, ImportFlags flags);      // for a Preview nothing is joined
  const DxfUnit& GetUnit() const { return m_unit; }                    // of the file that was read last

 private:
  DxfUnits m_units = DxfUnits::Automatic;
  double m_scale = 1;
  DxfUnit m_unit = kDxfInch;
};
