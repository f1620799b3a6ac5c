#include "cutting/dialogs/Hints.h"

#include "core/settings/groups/LanguageSettings.h"
#include "ui/controls/HtmlView.h"

void ZR_ShowHintPage(HtmlView& view, std::string_view folder, std::string_view name) {
  CZR_Path path;
  if (path.SetToResource("Hints/" + std::string(folder)))
    view.Open(ZR_Settings<LanguageSettings>().GetHelpFilePath(name, path));
}
