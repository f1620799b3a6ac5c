#include "cutting/dialogs/CutSession.h"

#include "document/VyrnDocument.h"

CZR_VyrnDevice* CutSession::GetDevice() {
  if (!device || deviceModel != cutter.GetModelIndex()) device = ZR_CreateDevice(cutter);
  deviceModel = cutter.GetModelIndex();
  return device.get();
}

PrintedMarks& CutSession::TakePrintedMarks() {
  return printed.emplace(cutter, *document.GetCurrentPage(), jobs.TakesSelectionOnly(cutter));
}

std::map<CutDialog, std::function<Code(CutSession&)>>& ZR_CutDialogs() {
  static std::map<CutDialog, std::function<Code(CutSession&)>> dialogs;
  return dialogs;
}

bool ZR_HasCutDialog(const CZR_VyrnCutter& cutter, CutDialog dialog) {
  return HasAny(cutter.GetTraits().dialogs, dialog) && ZR_CutDialogs().contains(dialog);
}
