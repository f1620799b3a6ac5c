#include "tests/app/MainWindow.h"

#include "core/settings/VyrnAppSettings.h"

std::shared_ptr<void> MainWindow::KeepSettings() {
  return {new AppSettingsValues(ZR_AppSettings()), [](AppSettingsValues* kept) {
            static_cast<AppSettingsValues&>(ZR_AppSettings()) = *kept;
            delete kept;
          }};
}
