#include "tools/footer/VyrnFooterSectionUI_ToolZoom.h"

#include "canvas/VyrnControlMatUI.h"
#include "document/VyrnDocument.h"
#include "workspace/CommandCodes.h"
#include "workspace/VyrnWorkspaceUI.h"

static constexpr SectionRow kButtons[] = {
    {.code = "bFZi"_code, .kind = SectionRow::Button, .icon = "tool_zoom.svg", .command = CommandCode::kZoomIn},
    {.code = "bFZo"_code, .kind = SectionRow::Button, .icon = "tool_zoomout.svg", .command = CommandCode::kZoomOut},
    {.code = "bFZs"_code, .kind = SectionRow::Button, .icon = "footer_zoomselect.svg", .command = "mZms"_code},
    {.code = "bFZp"_code, .kind = SectionRow::Button, .icon = "zoomfit.svg", .command = CommandCode::kFitMat},
};

CZR_VyrnFooterSectionUI_ToolZoom::CZR_VyrnFooterSectionUI_ToolZoom(CZR_VyrnWorkspaceUI& workspace)
    : SettingsSectionUI(workspace, kButtons) {}

void CZR_VyrnFooterSectionUI_ToolZoom::InitControls() {
  constexpr long kLeast = 10, kMost = 1000;  // percent
  SettingsSectionUI::InitControls();
  AddSlider("slZm"_code,
            {[this] { return std::round(GetZoom() * 100); }, [this](double percent) { return SetZoom(percent / 100); }},
            kLeast, kMost);
  AddPercent("eZmm"_code, {[this] { return GetZoom(); }, [this](double zoom) { return SetZoom(zoom); }},
             {.min = kLeast, .max = kMost, .step = 10, .decimals = 0, .reverts = true});
}

double CZR_VyrnFooterSectionUI_ToolZoom::GetZoom() const {
  if (!m_workspace.GetDocument()) return 1;
  return std::floor(m_workspace.GetDocument()->GetZoom() * 100 + 1e-6) / 100;  // whole percents, as in the status bar
}

bool CZR_VyrnFooterSectionUI_ToolZoom::SetZoom(double zoom) {
  if (!m_workspace.GetDocument() || !m_workspace.GetDocument()->SetZoom(zoom)) return false;
  CZR_VyrnControlMatUI& mat = m_workspace.GetMatView();
  mat.ZoomAtPoint(zoom, mat.GetGeometry().GetZoomCenter());
  m_workspace.Changed(Change::Mat);
  return true;
}
