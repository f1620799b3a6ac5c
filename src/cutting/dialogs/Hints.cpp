#include "cutting/dialogs/Hints.h"

#include "core/settings/VyrnAppSettings.h"
#include "ui/controls/HtmlView.h"

void ZR_ShowHintPage(HtmlView& view, std::string_view folder, std::string_view name) {
  CZR_Path path;
  if (path.SetToResource("Hints/" + std::string(folder))) view.Open(ZR_AppSettings().GetHelpFilePath(name, path));
}
