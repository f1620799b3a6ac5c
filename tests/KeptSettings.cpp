#include "tests/KeptSettings.h"

#include "core/State.h"
#include "core/settings/VyrnAppSettings.h"

std::shared_ptr<void> KeepSettings() {
  return {new AppSettingsValues(ZR_AppSettings()), [state = ZR_CopyState()](AppSettingsValues* kept) {
            static_cast<AppSettingsValues&>(ZR_AppSettings()) = *kept;
            ZR_PutBackState(state);
            delete kept;
          }};
}
