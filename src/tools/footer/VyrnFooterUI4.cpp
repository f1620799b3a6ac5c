#include "tools/footer/VyrnFooterUI4.h"

#include <algorithm>

#include "draw/DrawContext.h"
#include "tools/footer/SectionArrow.h"
#include "tools/footer/SectionRoundRect.h"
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
};

}  // namespace

void CZR_VyrnFooterUI4::Background::Paint(CZR_DrawContext& context, const CZR_Rect&) {
  const CZR_Rect bar = GetClientRect();
  const double right = double(bar.right), bottom = double(bar.bottom), grey = ZR_IsDarkDesktop() ? 0.2 : 0.8;
  const auto fill = [&](const CZR_DoubleRect& rect, double level) {
    context.FillRect(rect, CZR_Color(level, level, level));
  };
  fill({0, 0, right, bottom}, 0.5);      // what stays of it are the left and lower edges
  fill({1, 0, right, bottom - 1}, 0.2);  // the upper and right ones
  fill({1, 1, right - 1, bottom - 1}, grey);
}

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
