#include "cutting/dialogs/CutSession.h"

#include "cutting/dialogs/JobFit.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "workspace/LargeWork.h"

CZR_VyrnDevice* CutSession::GetDevice() {
  if (!device || deviceModel != cutter.GetModelIndex()) device = ZR_CreateDevice(cutter);
  deviceModel = cutter.GetModelIndex();
  return device.get();
}

PrintedMarks& CutSession::TakePrintedMarks() {
  return printed.emplace(cutter, *document.GetCurrentPage(), sheet, jobs.TakesSelectionOnly(cutter));
}

bool CutSession::Work(const std::function<void()>& work) const { return ZR_RunStoppable(work); }

bool CutSession::BuildJobs(const JobOptions& options) {
  const auto build = [&] { jobs.BuildJobs(options, cutter); };
  if (!jobs.IsPrepared() || !Work(build)) return false;
  return !edit.FeedByOtherSide(ZR_GoesInByOtherSide(*this)) || Work(build);
}

bool CutSession::Regroup(const std::function<bool()>& work) const {
  bool isOther = true;
  Work([&] { isOther = work(); });
  return isOther;
}

void CutSession::SetSheet(const SheetPtr& print) {
  if (print != jobs.GetPrinted()) Work([&] { jobs.SetPrinted(print); });
}

bool CutSession::TakeSheet() {
  std::optional<BuiltMarks> built = TakePrintedMarks().Build();
  SetSheet(printed->AreOfPrint() ? sheet : std::make_shared<PrintedSheet>());
  if (!built) return false;
  marks = std::move(built);
  return true;
}

std::map<CutDialog, std::function<Code(CutSession&)>>& ZR_CutDialogs() {
  static std::map<CutDialog, std::function<Code(CutSession&)>> dialogs;
  return dialogs;
}

bool ZR_CanPrintAndCut(const CZR_VyrnCutter& cutter) {
  const CZR_VyrnCutterSettings& settings = cutter.GetSettings();
  const bool isByCutter = settings.GetMarkKind() == MarkKind::ByCutter;
  return settings.GetRegMarks() && ZR_HasCutDialog(cutter, isByCutter ? CutDialog::PrintCutMarks : CutDialog::PrintCut);
}

bool ZR_HasCutDialog(const CZR_VyrnCutter& cutter, CutDialog dialog) {
  return HasAny(cutter.GetTraits().dialogs, dialog) && ZR_CutDialogs().contains(dialog);
}
