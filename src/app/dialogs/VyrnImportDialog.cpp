#include "app/dialogs/VyrnImportDialog.h"

namespace Text {
constexpr TextId kImport{1013};
}  // namespace Text

void CZR_VyrnImportDialog::AddFilters(CZR_FileFilterList& filters) {
  filters.AddFilterPatterns("Scalable Vector Graphic (*.svg, *.svgz)", {"*.svg", "*.svgz"});
  filters.AddFilterPatterns("Zandrel Project (*.vyrp, *.vyrp2, *.vyrp3, *.vyrp4, *.vyrp5, *.vyrp6)",
                            {"*.vyrp", "*.vyrp2", "*.vyrp3", "*.vyrp4", "*.vyrp5", "*.vyrp6"});
  static constexpr std::pair<std::string_view, std::string_view> kFormats[] = {{"Adobe Illustrator (*.ai)", "*.ai"},
                                                                               {"Tajima (*.dst)", "*.dst"},
                                                                               {"DXF (*.dxf)", "*.dxf"},
                                                                               {"EPS (*.eps)", "*.eps"},
                                                                               {"Melco (*.exp)", "*.exp"},
                                                                               {"ScanNCut FCM (*.fcm)", "*.fcm"},
                                                                               {"GSD (*.gsd)", "*.gsd"},
                                                                               {"Husqvarna (*.hus)", "*.hus"},
                                                                               {"Janome (*.jef)", "*.jef"},
                                                                               {"MDS (*.mds)", "*.mds"},
                                                                               {"MTC (*.mtc)", "*.mtc"},
                                                                               {"PDF (*.pdf)", "*.pdf"},
                                                                               {"Brother (*.pec)", "*.pec"},
                                                                               {"Brother (*.pes)", "*.pes"},
                                                                               {"HPGL Plotter (*.plt)", "*.plt"},
                                                                               {"PNG (*.png)", "*.png"},
                                                                               {"Janome (*.sew)", "*.sew"},
                                                                               {"Viking (*.vip)", "*.vip"},
                                                                               {"WPC (*.wpc)", "*.wpc"},
                                                                               {"Singer (*.xxx)", "*.xxx"}};
  for (const auto& [description, pattern] : kFormats) filters.AddFilterPatterns(description, {pattern});
  filters.AddAllReadable(-1);
}

CZR_PathList CZR_VyrnImportDialog::Show(CZR_FileDialogParams params) const {
  params.title = CZR_String(Text::kImport);
  AddFilters(params.filters);
  return ZR_OpenFiles(params).paths;
}
