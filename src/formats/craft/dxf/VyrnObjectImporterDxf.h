// A CAD drawing as a folder of shapes, those that touch joined; or as its only shape.
#pragma once

#include "formats/base/VyrnObjectImporter.h"

enum class DxfUnits { Automatic, Inches, Millimetres };  // as the setting counts them

class CZR_VyrnObjectImporterDxf : public CZR_VyrnObjectImporter {
 public:
  void SetUnits(DxfUnits units) { m_units = units; }  // Automatic: those that the drawing states, else the page's
  void SetScale(double factor) { m_scale = factor; }  // of its strokes, too

  ObjectPtr Import(const CZR_Path& path, ImportFlags flags) override;  // named after the file
  ObjectPtr ImportData(std::string_view file, ImportFlags flags);      // for a Preview nothing is joined
  bool StatesUnits() const { return m_statesUnits; }                   // the file that was read last

 private:
  DxfUnits m_units = DxfUnits::Automatic;
  double m_scale = 1;
  bool m_statesUnits = false;
};
