#include "cutting/dialogs/setup/CutterManager.h"

#include "core/MessageBox.h"
#include "cutting/dialogs/DeviceMessages.h"

namespace Text {
constexpr TextId kCuttersColumn{20000}, kAboutThisCutter{3194};
constexpr TextId kTakesFiles{3207}, kNeedsOpenFirmware{3208};
}  // namespace Text

namespace {

// What the user of these families should know from the start.
constexpr std::pair<int, TextId> kAdvice[] = {{17, Text::kTakesFiles}, {21, Text::kNeedsOpenFirmware}};
constexpr int kFamilyWithLargeMat = 127;

std::optional<TextId> AdviceOn(const CZR_VyrnCutter& cutter) {
  for (const auto& [family, advice] : kAdvice) {
    if (family == cutter.GetFamily()) return advice;
  }
  return ZR_GetSupportNote(cutter);
}

}  // namespace

std::optional<MatSize> CZR_VyrnCutterManagerDialog::GetWantedMat() const {
  const bool wantsOne =
      m_lastAdded && m_lastAdded->GetFamily() == kFamilyWithLargeMat && ZR_UserCutters().Contains(*m_lastAdded);
  return wantsOne ? std::optional(MatSize{15000, 15000}) : std::nullopt;
}

void CZR_VyrnCutterManagerDialog::InitControls() {
  CZR_VyrnCutterChooseDialog::InitControls();
  AttachControls(
      {{"lvCt"_code, &m_list}, {"bAdd"_code, &m_add}, {"bRem"_code, &m_remove}, {"bRma"_code, &m_removeAll}});
}

void CZR_VyrnCutterManagerDialog::SetupControls() {
  m_list.SetColumns({{CZR_String(Text::kCuttersColumn), 410}});
  OnCompanyChanged();
  ListUserCutters();
}

bool CZR_VyrnCutterManagerDialog::OnCommand(Code command) {
  switch (command) {
    case "bAdd"_code:
      OnAddCutter();
      return true;
    case "bRem"_code:
      OnRemoveCutter();
      return true;
    case "bRma"_code:
      OnClearCutterList();
      return true;
    case "lvCt"_code:
      m_remove.Enable(GetSelectedCutter());
      return true;
    default:
      return CZR_VyrnCutterChooseDialog::OnCommand(command);
  }
}

void CZR_VyrnCutterManagerDialog::ListUserCutters() {
  std::vector<CZR_ListViewRow> rows;
  for (const CZR_VyrnCutter* cutter : ZR_UserCutters().GetCutters()) {
    rows.push_back({.cells = {{.text = ZR_GetListedName(*cutter)}}});
  }
  m_list.SetRows(std::move(rows));
  m_list.SelectRow(-1);
  m_remove.Enable(false);
  m_removeAll.Enable(m_list.GetRowCount() > 0);
}

void CZR_VyrnCutterManagerDialog::OnCompanyChanged() {
  CZR_VyrnCutterChooseDialog::OnCompanyChanged();
  m_add.Enable(GetOfferedCutter());
}

void CZR_VyrnCutterManagerDialog::OnAddCutter() {
  CZR_VyrnCutter* const cutter = AddOfferedCutter();
  if (!cutter) return;
  if (const std::optional<TextId> advice = AdviceOn(*cutter)) {
    CZR_MessageBox{
        .flags = ZR_MB_OK | ZR_MB_ICONINFO, .title = CZR_String(Text::kAboutThisCutter), .text = CZR_String(*advice)}
        .Show();
  }
  m_lastAdded = cutter;
  m_hasChanged = true;
  ListUserCutters();
}

// No other machine takes the place of the current one unasked.
void CZR_VyrnCutterManagerDialog::OnRemoveCutter() {
  const CZR_VyrnCutter* const cutter = GetSelectedCutter();
  if (!cutter) return;
  CZR_VyrnCutter* const current = ZR_UserCutters().GetCurrent();
  ZR_UserCutters().RemoveCutter(*cutter);
  ZR_UserCutters().SetCurrent(current == cutter ? nullptr : current);
  m_hasChanged = true;
  ListUserCutters();
}

void CZR_VyrnCutterManagerDialog::OnClearCutterList() {
  ZR_UserCutters().Clear();
  m_hasChanged = true;
  ListUserCutters();
}

CZR_VyrnCutter* CZR_VyrnCutterManagerDialog::GetSelectedCutter() const {
  const int row = m_list.GetSelectedItem();
  return row >= 0 ? ZR_UserCutters().GetAt(std::size_t(row)) : nullptr;
}
