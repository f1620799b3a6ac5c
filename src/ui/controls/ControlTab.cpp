#include "ui/controls/ControlTab.h"

#include "ui/Dialog.h"

int CZR_ControlTab::AddTab(CZR_Dialog& page, std::string_view layout) {
  if (!GetDialog() || !page.CreateView(layout, *GetDialog(), GetCode())) return -1;
  return GetTabCount();
}

void CZR_ControlTab::SelectTab(int index) {
  m_impl.SetValue(index);
  m_OnPage.Fire(*this);
}
