/*
 * Opens the file panel with a joint filter for pictures, one filter for each main pattern and one
 * for all files, and returns the chosen paths.
 */
#include "raster/dialogs/ImageFilePanel.h"

#include "core/text/SharedTexts.h"
#include "ui/windows/FileDialog.h"

CZR_PathList ZR_ChooseImageFiles() {
  CZR_FileDialogParams params{.title = CZR_String(Text::kChooseImage)};
  params.filters.AddFilterPatterns("All Images", {"*.bmp", "*.gif", "*.jpg", "*.jpeg", "*.png", "*.tif", "*.tiff"});
  for (const char* const pattern : {"*.bmp", "*.gif", "*.jpg", "*.png", "*.tiff"}) params.filters.AddFilter(pattern);
  params.filters.AddAllFiles();
  return ZR_OpenFiles(params).paths;
}
