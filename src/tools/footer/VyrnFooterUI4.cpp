#include "tools/footer/VyrnFooterUI4.h"

#include <algorithm>

#include "tools/footer/SectionArrow.h"
#include "tools/footer/SectionRoundRect.h"
#include "tools/footer/SectionText.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace {

template <class Section>
std::unique_ptr<CZR_VyrnFooterSectionUI> Make(CZR_VyrnWorkspaceUI& workspace) {
  return std::make_unique<Section>(workspace);
}

struct SectionInfo {
  int number;
  const char* layout;
  std::unique_ptr<CZR_VyrnFooterSectionUI> (*make)(CZR_VyrnWorkspaceUI& workspace);
};
constexpr SectionInfo kSections[] = {
    {1, "CZRNS_VyrnFooterSectionArrowViewController", Make<CZR_VyrnFooterSectionUI4_ToolArrow>},
    {17, "CZRNS_VyrnFooterSectionShapeRoundRectViewController", Make<CZR_VyrnFooterSectionUI_ToolShapeRoundRect>},
    {26, "CZRNS_VyrnFooterSectionTextArchViewController", Make<CZR_VyrnFooterSectionUI_ToolTextArch>},
    {27, "CZRNS_VyrnFooterSectionTextPathViewController", Make<CZR_VyrnFooterSectionUI_ToolTextPath>},
};

}  // namespace

void CZR_VyrnFooterUI4::SelectSection(int number) {
  if (number == m_number) return;
  if (const auto shown = m_sections.find(m_number); shown != m_sections.end()) shown->second->Show(false);
  m_number = number;
  const auto* const info = std::ranges::find(kSections, number, &SectionInfo::number);
  if (info == std::end(kSections)) return;
  std::unique_ptr<CZR_VyrnFooterSectionUI>& section = m_sections[number];
  if (!section) {
    section = info->make(m_workspace);
    section->CreateView(info->layout, *this, "vSec"_code);
  }
  section->ShowValues();
  section->Show(true);
}

void CZR_VyrnFooterUI4::Refresh() {
  if (const auto shown = m_sections.find(m_number); shown != m_sections.end()) shown->second->ShowValues();
}

bool CZR_VyrnFooterUI4::OnCommand(Code command) { return m_workspace.OnCommand(command); }
