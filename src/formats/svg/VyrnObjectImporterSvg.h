// An SVG drawing, plain or compressed, as a folder of objects.
#pragma once

#include "formats/base/VyrnObjectImporter.h"

class CZR_VyrnObjectImporterSvg : public CZR_VyrnObjectImporter {
 public:
  CZR_VyrnObjectImporterSvg();  // takes the resolution from the settings

  ObjectPtr Import(const CZR_Path& path, ImportFlags flags) override;  // named after the file
  ObjectPtr ImportData(std::string_view text, ImportFlags flags);      // follows no link to a file
  void AdjustPage(CZR_VyrnPage& page) const override;                  // its frame of registration marks, or none

 private:
  ObjectPtr BuildObjects(std::string_view text, const CZR_Path& folder, ImportFlags flags);

  double m_dpi;                           // what a pixel is, where the file does not tell
  std::optional<CZR_DoubleRect> m_frame;  // inches from each side of the drawing out to that of its marks
};
