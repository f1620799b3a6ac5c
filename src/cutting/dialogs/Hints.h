// The pages of hints that stand beside a dialog's controls.
#pragma once

#include "core/settings/VyrnAppSettings.h"
#include "ui/controls/HtmlView.h"

// From that folder of res/Hints/, in the user's language. One that there is not leaves the view as it is.
inline void ZR_ShowHintPage(HtmlView& view, std::string_view folder, std::string_view name) {
  CZR_Path path;
  if (path.SetToResource("Hints/" + std::string(folder))) view.Open(ZR_AppSettings().GetHelpFilePath(name, path));
}
