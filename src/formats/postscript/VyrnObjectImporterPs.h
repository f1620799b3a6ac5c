// PostScript, EPS and Illustrator files: one group of what their program paints.
#pragma once

#include "formats/base/VyrnObjectImporter.h"

namespace Text {
inline constexpr TextId kNotPostScript{24000};
inline constexpr TextId kIsPdf{24001};
inline constexpr TextId kIsOfGhostscript{24002};  // it cannot be read: see Program::interpretsPdf
}  // namespace Text

class CZR_VyrnObjectImporterPs : public CZR_VyrnObjectImporter {
 public:
  ObjectPtr Import(const CZR_Path& path, ImportFlags flags) override;
  ObjectPtr ImportData(std::string_view file, const CZR_Path& name);
};
