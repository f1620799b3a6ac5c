#include "app/dialogs/VyrnImportDialog.h"

#include "formats/base/Formats.h"

void CZR_VyrnImportDialog::AddFilters(CZR_FileFilterList& filters) {
  filters.AddFilterPatterns("SVG Drawing (*.svg, *.svgz)", {"*.svg", "*.svgz"});
  filters.AddFilterPatterns("Zandrel Project (*.vyrp, *.vyrp2, *.vyrp3, *.vyrp4, *.vyrp5, *.vyrp6)",
                            {"*.vyrp", "*.vyrp2", "*.vyrp3", "*.vyrp4", "*.vyrp5", "*.vyrp6"});
  for (const auto& [ending, importer] : ZR_Importers()) {
    if (!importer.onlyAdvises && !ending.starts_with("svg")) filters.AddFilter("*." + ending);
  }
  for (const char* const design : {"*.vyrn", "*.vyrn2"}) filters.AddFilter(design);
  filters.AddAllReadable(-1);
  filters.AddAllFiles();
}

CZR_PathList CZR_VyrnImportDialog::Show(CZR_FileDialogParams params) const {
  AddFilters(params.filters);
  return ZR_OpenFiles(params).paths;
}
