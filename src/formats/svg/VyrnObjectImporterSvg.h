// An SVG drawing, plain or compressed, as a folder of objects.
#pragma once

#include "formats/base/VyrnObjectImporter.h"

class CZR_VyrnObjectImporterSvg : public CZR_VyrnObjectImporter {
 public:
  // `dpi` is used for drawings that do not state how large a pixel is.
  explicit CZR_VyrnObjectImporterSvg(double dpi = 72) : m_dpi(dpi) {}

  ObjectPtr Import(const CZR_Path& path, ImportFlags flags) override;  // the folder is named after the file
  ObjectPtr ImportData(std::string_view text, ImportFlags flags);      // linked pictures are left out
  void AdjustPage(CZR_VyrnPage& page) const override;                  // sets its frame of registration marks, or none

 private:
  ObjectPtr BuildObjects(std::string_view text, const CZR_Path& folder, ImportFlags flags);

  double m_dpi;
  // How far the marks' frame lies outside of each side of the drawing, in inches.
  std::optional<CZR_DoubleRect> m_frame;
};
