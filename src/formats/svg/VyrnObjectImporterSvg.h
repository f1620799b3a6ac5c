// An SVG drawing, plain or compressed, as a folder of objects.
#pragma once

#include "formats/base/VyrnObjectImporter.h"

class CZR_VyrnObjectImporterSvg : public CZR_VyrnObjectImporter {
 public:
  // Pixels an inch, where a drawing does not tell.
  explicit CZR_VyrnObjectImporterSvg(double dpi = 72) : m_dpi(dpi) {}

  ObjectPtr Import(const CZR_Path& path, ImportFlags flags) override;  // named after the file
  ObjectPtr ImportData(std::string_view text, ImportFlags flags);      // follows no link to a file
  void AdjustPage(CZR_VyrnPage& page) const override;                  // its frame of registration marks, or none

 private:
  ObjectPtr BuildObjects(std::string_view text, const CZR_Path& folder, ImportFlags flags);

  double m_dpi;
  std::optional<CZR_DoubleRect> m_frame;  // inches from each side of the drawing out to that of its marks
};
