#include "tools/footer/VyrnFooterUI4.h"

#include "tools/footer/Sections.h"

void CZR_VyrnFooterUI4::SelectSection(int number) {
  if (number == m_number) return;
  if (const auto shown = m_sections.find(m_number); shown != m_sections.end()) shown->second->Show(false);
  m_number = number;
  Refresh();
}

void CZR_VyrnFooterUI4::Refresh() {
  const FooterSectionInfo* const info = ZR_FindFooterSection(m_number);
  if (!info) return;
  std::unique_ptr<CZR_VyrnFooterSectionUI>& section = m_sections[m_number];
  if (!section || section->GetUnit() != ZR_GetDisplayUnit(m_workspace)) {
    section = info->make(m_workspace);
    section->CreateView(info->layout, *this, "vSec"_code);
  }
  section->ShowValues();
  section->Show(true);
}

bool CZR_VyrnFooterUI4::OnCommand(Code command) { return m_workspace.OnCommand(command); }
