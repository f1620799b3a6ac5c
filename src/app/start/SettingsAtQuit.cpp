#include "app/start/SettingsAtQuit.h"

#include <spdlog/spdlog.h>

#include "core/files/RunFolder.h"
#include "core/files/VyrnAppFolders.h"
#include "core/platform/Process.h"
#include "core/settings/VyrnAppSettings.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/UndoFolder.h"

void ZR_ApplyOptions() {
  ZR_ObjectDefaults().shadowSize = ZR_Settings<OutlineSettings>().default_shadow_size;
  ZR_ObjectDefaults().keepAspectRatio = ZR_Settings<ArrangeSettings>().keep_proportions_by_default;
}

void ZR_ApplySavedSettings() {
  CZR_VyrnAppSettings& settings = ZR_AppSettings();
  ZR_ApplyOptions();
  settings.first_run = false;
}

bool ZR_SaveCutters() {
  const std::optional<UnsavedFile> unsaved = ZR_CutterCatalogue().SavePrefsAndPresets();
  if (unsaved) ZR_TellNotWritten(unsaved->file, unsaved->why);
  return !unsaved;
}

void ZR_SaveSettings() {
  CZR_VyrnAppSettings& settings = ZR_AppSettings();
  settings.recover_crash = false;
  // Other copies of the program may still show pictures that were dragged out of this one.
  if (ZR_FindEditionProcesses().size() <= 1 && !ZR_HasLeftDocuments(ZR_GetRunName()))
    GetAppFolders()[AppFolder::Assets].DeleteFolder(true);
  ZR_SaveCutters();
  if (const WriteResult result = settings.Save(); !result)
    spdlog::warn("The settings cannot be saved: {}", ZR_SayWhyNot(result));
}
