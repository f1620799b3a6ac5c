#include "app/dialogs/VyrnExportDialog.h"

#include <algorithm>

#include "core/files/FreeName.h"
#include "core/text/Ascii.h"
#include "formats/base/Formats.h"

namespace Text {
constexpr TextId kExport{10701};
}

CZR_PathList CZR_VyrnExportDialog::Show(std::string_view name, bool byTiles) const {
  static std::vector<std::string> endings{"svg", "bmp", "jpg", "png", "tiff", "fcm", "pdf", "nc", "eps", "plt"};
  for (const auto& [ending, exporter] : ZR_Exporters()) {
    if (std::ranges::find(endings, ending) == endings.end()) endings.push_back(ending);
  }
  CZR_FileDialogParams params{.title = CZR_String(Text::kExport), .name = ZR_AsFileName(name)};
  for (const std::string& ending : endings) {
    if (ZR_Exporters().contains(ending) && (!byTiles || ZR_Exporters()[ending].writeTiles))
      params.filters.AddFilter("*." + ending);
  }
  const CZR_PathList paths = ZR_SaveFile(params).paths;
  if (paths.empty()) return paths;
  const auto chosen = std::ranges::find(endings, ZR_Lower(paths.front().GetExtension()));
  if (chosen != endings.end()) std::rotate(endings.begin(), chosen, chosen + 1);
  return paths;
}
