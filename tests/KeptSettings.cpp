#include "tests/KeptSettings.h"

#include "core/settings/VyrnAppSettings.h"

std::shared_ptr<void> KeepSettings() {
  return {new AppSettingsValues(ZR_AppSettings()), [](AppSettingsValues* kept) {
            static_cast<AppSettingsValues&>(ZR_AppSettings()) = *kept;
            delete kept;
          }};
}
