#include "cutting/dialogs/CutSession.h"

CZR_VyrnDevice* CutSession::GetDevice() {
  if (!device || deviceModel != cutter.GetModelIndex()) device = ZR_CreateDevice(cutter);
  deviceModel = cutter.GetModelIndex();
  return device.get();
}

std::map<CutDialog, std::function<Code(CutSession&)>>& ZR_CutDialogs() {
  static std::map<CutDialog, std::function<Code(CutSession&)>> dialogs;
  return dialogs;
}

bool ZR_HasCutDialog(const CZR_VyrnCutter& cutter, CutDialog dialog) {
  return HasAny(cutter.GetTraits().dialogs, dialog) && ZR_CutDialogs().contains(dialog);
}
