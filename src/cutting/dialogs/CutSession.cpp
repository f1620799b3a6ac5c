#include "cutting/dialogs/CutSession.h"

#include "core/settings/VyrnAppSettings.h"

CZR_VyrnDevice* CutSession::GetDevice() {
  if (!device || deviceModel != cutter.GetModelIndex()) device = ZR_CreateDevice(cutter);
  deviceModel = cutter.GetModelIndex();
  return device.get();
}

JobOptions ZR_GetJobOptions() {
  const auto& settings = ZR_AppSettings();
  return {.byColor = settings.cutcolor_j == 1,
          .byMaterial = settings.cutmpreset,
          .gathersCuts = settings.cutmpreset_j != 1,
          .pensFirst = settings.cutmpreset_jo == 1};
}

std::map<CutDialog, std::function<Code(CutSession&)>>& ZR_CutDialogs() {
  static std::map<CutDialog, std::function<Code(CutSession&)>> dialogs;
  return dialogs;
}

bool ZR_HasCutDialog(const CZR_VyrnCutter& cutter, CutDialog dialog) {
  return HasAny(cutter.GetTraits().dialogs, dialog) && ZR_CutDialogs().contains(dialog);
}
