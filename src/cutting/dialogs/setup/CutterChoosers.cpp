#include "cutting/dialogs/setup/CutterChoosers.h"

#include "core/settings/Settings.h"
#include "cutting/models/VyrnCutterList.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kChoose{1271}, kLasersOf{28008}, kModelAndSteps{20004};
}  // namespace Text

namespace {

constexpr Code kFirstUserCutter = 6600;  // the main window's command

std::vector<CZR_String> ListCompanies(const CZR_VyrnCutterList& list) {
  std::vector<CZR_String> companies{CZR_String(Text::kChoose)};
  for (const CZR_VyrnCutter* cutter : list.GetCutters()) companies.push_back(ZR_GetListedName(*cutter));
  return companies;
}

// Entries for unnamed plotters differ in nothing else that their owners can find out.
std::vector<CZR_String> DescribeModels(const CZR_VyrnCutter& cutter) {
  std::vector<CZR_String> models;
  for (const CutterModel& model : cutter.GetBrand().models) {
    const bool hasSteps = HasAny(model.traits->dialogGroups, DialogGroups::Resolution);
    models.push_back(
        hasSteps ? ZR_FormatText(CZR_String(Text::kModelAndSteps), model.name, model.traits->defaults.nominalSteps)
                 : CZR_String(model.name));
  }
  return models;
}

}  // namespace

CZR_String ZR_GetListedName(const CZR_VyrnCutter& cutter) {
  if (!cutter.GetBrand().IsLaser()) return cutter.GetCompanyName();
  return ZR_FormatText(CZR_String(Text::kLasersOf), cutter.GetCompanyName());
}

void CZR_VyrnChooseCutterDialog::UpdateControlsFromData() {
  const std::span<CZR_VyrnCutter* const> all = ZR_UserCutters().GetCutters();
  m_cutters.SetItems(ListCompanies(ZR_UserCutters()));
  const auto current = std::ranges::find(all, ZR_UserCutters().GetCurrent());
  m_cutters.SetCurSel(current == all.end() ? 0 : int(current - all.begin()) + 1);
}

bool CZR_VyrnChooseCutterDialog::UpdateDataFromControls() {
  if (m_cutters.GetCurSel() > 0) m_workspace.OnCommand(kFirstUserCutter + Code(m_cutters.GetCurSel() - 1));
  return true;
}

bool CZR_VyrnChooseCutterDialog::OnCommand(Code command) {
  if (command != "bMng"_code) return CZR_Dialog::OnCommand(command);
  m_workspace.OnCommand("mMgC"_code);
  UpdateControlsFromData();
  return true;
}

void CZR_VyrnCutterChooseDialog::InitControls() {
  AttachControls({{"mCmp"_code, &m_companies}, {"mMod"_code, &m_models}});
  m_companies.SetItems(ListCompanies(ZR_CutterCatalogue()));
}

bool CZR_VyrnCutterChooseDialog::OnCommand(Code command) {
  if (command != m_companies.GetCode()) return CZR_Dialog::OnCommand(command);
  OnCompanyChanged();
  return true;
}

void CZR_VyrnCutterChooseDialog::OnCompanyChanged() {
  const CZR_VyrnCutter* const cutter = GetOfferedCutter();
  m_models.SetItems(cutter ? DescribeModels(*cutter) : std::vector<CZR_String>());
}

CZR_VyrnCutter* CZR_VyrnCutterChooseDialog::GetOfferedCutter() const {
  const int item = m_companies.GetCurSel();
  return item > 0 ? ZR_CutterCatalogue().GetAt(std::size_t(item) - 1) : nullptr;
}

CZR_VyrnCutter* CZR_VyrnCutterChooseDialog::AddOfferedCutter() {
  CZR_VyrnCutter* const cutter = GetOfferedCutter();
  if (!cutter) return nullptr;
  cutter->SetModelIndex(std::size_t(m_models.GetCurSel()));
  ZR_UserCutters().AddUnique(*cutter);
  ZR_UserCutters().SetCurrent(cutter);
  return cutter;
}

bool CZR_VyrnCutterChooseDialog::UpdateDataFromControls() {
  if (!AddOfferedCutter()) return false;
  ZR_StoreSettings();  // if it fails, the end of the program tries again
  return true;
}
