#include "output/VyrnImageExportOptions.h"

#include "core/settings/groups/FileSettings.h"
#include "core/settings/groups/ViewSettings.h"

static void ForEachSetting(auto& options, auto visit) {
  FileSettings& settings = ZR_Settings<FileSettings>();
  visit(options.dpi, settings.export_dpi);
  visit(options.wantsRegMarks, settings.export_reg_marks);
  visit(options.designSpace, settings.export_svg_ds);
  visit(options.cutContour, settings.export_pdf_vw);
  visit(options.transparent, settings.export_bg_transparent);
  visit(options.background, settings.export_bg_color);
  visit(options.crop, settings.export_crop);
  visit(options.border.x, settings.export_crop_bx);
  visit(options.border.y, settings.export_crop_by);
  visit(options.hasShadow, settings.export_drop_shadow);
  visit(options.shadow.color, settings.export_drop_shadow_color);
  visit(options.shadow.offset.x, settings.export_drop_shadow_x);
  visit(options.shadow.offset.y, settings.export_drop_shadow_y);
  visit(options.shadow.opacity, settings.export_drop_shadow_opacity);
  visit(options.shadow.blur, settings.export_drop_shadow_blur);
  visit(options.shadow.perLayer, settings.export_drop_shadow_layers);
}

CZR_VyrnImageExportOptions CZR_VyrnImageExportOptions::FromSettings() {
  CZR_VyrnImageExportOptions options{.openPathsApart = ZR_Settings<ViewSettings>().fill_closed_only};
  ForEachSetting(options, [](auto& option, const auto& setting) { option = setting; });
  return options;
}

void CZR_VyrnImageExportOptions::Remember() const {
  ForEachSetting(*this, [](const auto& option, auto& setting) { setting = option; });
}
