#include "cutting/dialogs/setup/VyrnCutterManagerDialog.h"

#include "core/MessageBox.h"
#include "cutting/dialogs/DeviceMessages.h"

namespace Text {
constexpr TextId kCuttersColumn{20000}, kReallyRemoveAll{20001}, kContinue{20002}, kChooseFirst{20003};
constexpr TextId kAboutThisCutter{3194};
}  // namespace Text

std::optional<MatSize> CZR_VyrnCutterManagerDialog::GetWantedMat() const {
  if (!m_lastAdded || !ZR_UserCutters().Contains(*m_lastAdded)) return std::nullopt;
  const long side = m_lastAdded->GetTraits().squareMat;
  return side > 0 ? std::optional(MatSize{side, side}) : std::nullopt;
}

void CZR_VyrnCutterManagerDialog::InitControls() {
  CZR_VyrnCutterChooseDialog::InitControls();
  AttachControls({{"lvCt"_code, &m_list},
                  {"bAdd"_code, &m_add},
                  {"bRem"_code, &m_remove},
                  {"bRma"_code, &m_removeAll},
                  {"ok  "_code, &m_close}});
  m_list.SetColumns({{CZR_String(Text::kCuttersColumn), 410}});
  if (m_leadsOn) m_close.SetText(CZR_String(Text::kContinue));
  OnValueChanged({});
}

bool CZR_VyrnCutterManagerDialog::OnCommand(Code command) {
  if (command == m_add.GetCode()) {
    OnAddCutter();
  } else if (command == m_remove.GetCode()) {
    OnRemoveCutter();
  } else if (command == m_removeAll.GetCode()) {
    OnClearCutterList();
  } else if (command == m_list.GetCode()) {
    m_remove.Enable(GetSelectedCutter());
  } else {
    return CZR_VyrnCutterChooseDialog::OnCommand(command);
  }
  return true;
}

void CZR_VyrnCutterManagerDialog::UpdateControlsFromData() {
  CZR_VyrnCutterChooseDialog::UpdateControlsFromData();
  std::vector<CZR_ListViewRow> rows;
  for (const CZR_VyrnCutter* cutter : ZR_UserCutters().GetCutters()) {
    rows.push_back({.cells = {{.text = ZR_GetFullName(*cutter)}}});
  }
  m_list.SetRows(std::move(rows));
  m_list.SelectRow(-1);
  m_remove.Enable(false);
  m_removeAll.Enable(m_list.GetRowCount() > 0);
}

// Once a company is chosen, Return means Add, so that it does not close the window while the model is still missing.
void CZR_VyrnCutterManagerDialog::OnValueChanged(Code) {
  m_add.Enable(GetOfferedModel().has_value());
  if (HasCompany())
    m_add.MakeDefault();
  else
    m_close.MakeDefault();
}

// Close adds the cutter that is chosen in the lists if it is the user's first. Nobody is led on to a cut without one.
bool CZR_VyrnCutterManagerDialog::UpdateDataFromControls() {
  if (ZR_UserCutters().GetCutters().empty()) OnAddCutter();
  if (!m_leadsOn || ZR_UserCutters().GetCurrent()) return true;
  CZR_VyrnCutter* const selected = GetSelectedCutter();
  if (!selected) {
    ZR_MessageBoxById(Text::kChooseFirst);
    return false;
  }
  m_hasChanged = true;
  return ZR_UserCutters().SetCurrent(selected);
}

void CZR_VyrnCutterManagerDialog::OnAddCutter() {
  CZR_VyrnCutter* const cutter = AddOfferedCutter();
  if (!cutter) return;
  if (const std::optional<TextId> advice = ZR_GetSupportNote(*cutter)) ZR_Inform(Text::kAboutThisCutter, *advice);
  m_lastAdded = cutter;
  m_hasChanged = true;
  m_close.MakeDefault();
  UpdateControlsFromData();
}

// If the current cutter is removed, none is current: the next job must not go to another machine unasked.
void CZR_VyrnCutterManagerDialog::OnRemoveCutter() {
  const CZR_VyrnCutter* const cutter = GetSelectedCutter();
  if (!cutter) return;
  CZR_VyrnCutter* const current = ZR_UserCutters().GetCurrent();
  ZR_UserCutters().RemoveCutter(*cutter);
  ZR_UserCutters().SetCurrent(current == cutter ? nullptr : current);
  m_hasChanged = true;
  m_close.SetFocus();  // Remove turns grey, and the next in line is Remove All
  UpdateControlsFromData();
}

void CZR_VyrnCutterManagerDialog::OnClearCutterList() {
  if (!ZR_Ask(Text::kProduct, Text::kReallyRemoveAll)) return;
  ZR_UserCutters().Clear();
  m_hasChanged = true;
  UpdateControlsFromData();
}

CZR_VyrnCutter* CZR_VyrnCutterManagerDialog::GetSelectedCutter() const {
  const int row = m_list.GetSelectedItem();
  return row >= 0 ? ZR_UserCutters().GetAt(std::size_t(row)) : nullptr;
}
