#include "app/dialogs/VyrnExportDialog.h"

#include "formats/base/Formats.h"

CZR_PathList CZR_VyrnExportDialog::Show(bool byTiles) const {
  CZR_FileDialogParams params{.name = "Untitled"};
  for (const std::string ending : {"svg", "bmp", "jpg", "png", "tiff", "fcm", "pdf", "nc", "eps", "plt"}) {
    if (ZR_Exporters().contains(ending) && (!byTiles || ZR_Exporters()[ending].writeTiles))
      params.filters.AddFilter("*." + ending);
  }
  return ZR_SaveFile(params).paths;
}
