#include "cutting/dialogs/setup/CutterChoosers.h"

#include "core/settings/Settings.h"
#include "cutting/models/VyrnCutterList.h"
#include "workspace/CommandCodes.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kChoose{1271}, kLasersOf{28008};
}  // namespace Text

namespace {

constexpr Code kManage = "bMng"_code;

constexpr Code kFirstUserCutter = 6600;  // the main window's command that makes the first one current

// Lasers have an entry of their own, beside the plotters of the same company.
CZR_String GetCompany(const CZR_VyrnCutter& cutter) {
  if (!cutter.GetBrand().IsLaser()) return cutter.GetCompanyName();
  return ZR_FormatText(CZR_String(Text::kLasersOf), cutter.GetCompanyName());
}

template <class Name>
std::vector<CZR_String> ListNames(const CZR_VyrnCutterList& list, Name name) {
  std::vector<CZR_String> names{CZR_String(Text::kChoose)};
  for (const CZR_VyrnCutter* cutter : list.GetCutters()) names.push_back(name(*cutter));
  return names;
}

bool HasOneModel(const CZR_VyrnCutter& cutter) { return cutter.GetBrand().models.size() == 1; }

std::vector<CZR_String> OfferModels(const CZR_VyrnCutter& cutter) {
  std::vector<CZR_String> models = cutter.ListModels();
  if (!HasOneModel(cutter)) models.emplace(models.begin(), Text::kChoose);
  return models;
}

}  // namespace

CZR_String ZR_GetFullName(const CZR_VyrnCutter& cutter) {
  const CZR_String company = cutter.GetCompanyName(), model = cutter.GetModelName();
  if (HasOneModel(cutter) && company.Contains(model)) return company;
  return model.starts_with(company) ? model : CZR_String(company + " " + model);
}

// A cutter that is tried before it is added is the only one in the list.
void CutterList::ShowCutter(const CZR_VyrnCutter& cutter) {
  const std::span<CZR_VyrnCutter* const> all = ZR_UserCutters().GetCutters();
  const auto place = std::ranges::find(all, &cutter);
  std::vector<CZR_String> names;
  for (const CZR_VyrnCutter* const each : all) names.push_back(ZR_GetFullName(*each));
  SetItems(place == all.end() ? std::vector{ZR_GetFullName(cutter)} : names);
  m_shown = place == all.end() ? 0 : std::size_t(place - all.begin());
  SetCurSel(int(m_shown));
}

Code CutterList::GetOther() const {
  const auto chosen = std::size_t(GetCurSel());
  return chosen == m_shown ? 0 : kFirstUserCutter + Code(chosen);
}

void CZR_VyrnChooseCutterDialog::UpdateControlsFromData() {
  const std::span<CZR_VyrnCutter* const> all = ZR_UserCutters().GetCutters();
  m_cutters.SetItems(ListNames(ZR_UserCutters(), ZR_GetFullName));
  const auto current = std::ranges::find(all, ZR_UserCutters().GetCurrent());
  m_cutters.SetCurSel(current == all.end() ? 0 : int(current - all.begin()) + 1);
}

bool CZR_VyrnChooseCutterDialog::UpdateDataFromControls() {
  if (m_cutters.GetCurSel() > 0) m_workspace.OnCommand(kFirstUserCutter + Code(m_cutters.GetCurSel() - 1));
  return true;
}

bool CZR_VyrnChooseCutterDialog::OnCommand(Code command) {
  if (command != kManage) return CZR_Dialog::OnCommand(command);
  m_workspace.OnCommand(CommandCode::kManageCutters);
  UpdateControlsFromData();
  return true;
}

void CZR_VyrnCutterChooseDialog::InitControls() {
  AddList(
      "mCmp"_code, m_company, [] { return ListNames(ZR_CutterCatalogue(), GetCompany); }, [this] { m_model = 0; });
  AddList("mMod"_code, m_model, [this] {
    const CZR_VyrnCutter* const cutter = GetOfferedCutter();
    return cutter ? OfferModels(*cutter) : std::vector<CZR_String>();
  });
}

CZR_VyrnCutter* CZR_VyrnCutterChooseDialog::GetOfferedCutter() const {
  return HasCompany() ? ZR_CutterCatalogue().GetAt(std::size_t(m_company) - 1) : nullptr;
}

std::optional<std::size_t> CZR_VyrnCutterChooseDialog::GetOfferedModel() const {
  const CZR_VyrnCutter* const cutter = GetOfferedCutter();
  if (cutter && HasOneModel(*cutter)) return 0;
  return cutter && m_model > 0 ? std::optional(std::size_t(m_model) - 1) : std::nullopt;
}

CZR_VyrnCutter* CZR_VyrnCutterChooseDialog::AddOfferedCutter() {
  const std::optional<std::size_t> model = GetOfferedModel();
  if (!model) return nullptr;
  CZR_VyrnCutter* const cutter = GetOfferedCutter();
  cutter->SetModelIndex(*model);
  ZR_UserCutters().AddUnique(*cutter);
  ZR_UserCutters().SetCurrent(cutter);
  return cutter;
}

bool CZR_VyrnCutterChooseDialog::UpdateDataFromControls() {
  if (!AddOfferedCutter()) return false;
  ZR_StoreSettings();  // if it fails, the end of the program tries again
  return true;
}
