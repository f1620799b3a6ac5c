#include "tools/footer/SectionRoundRect.h"

#include "canvas/VyrnControlMatUI.h"
#include "core/settings/VyrnAppSettings.h"
#include "workspace/VyrnWorkspaceUI.h"

void CZR_VyrnFooterSectionUI_ToolShapeRoundRect::SetupControls() {
  m_radius.SetFilter(EditFilter::UnsignedDecimal);
  m_radius.AddSpinArrows(0.01, 100, 0.1);
  m_radius.SetSpinPrecision(3);
}

void CZR_VyrnFooterSectionUI_ToolShapeRoundRect::UpdateControlsFromData() {
  m_radius.SetUnit(GetUnit());
  m_radius.SetDouble(ZR_AppSettings().shape_rrect_radius * ZR_GetUnitInfo(GetUnit()).perInch, 3);
}

void CZR_VyrnFooterSectionUI_ToolShapeRoundRect::OnEditEnd(CZR_Control&) {
  const std::optional<double> typed = m_radius.GetDouble();
  if (!typed || *typed < 0) return UpdateControlsFromData();
  const double radius = *typed / ZR_GetUnitInfo(GetUnit()).perInch;
  if (radius == ZR_AppSettings().shape_rrect_radius) return;
  ZR_AppSettings().shape_rrect_radius = radius;
  if (CZR_VyrnToolUI* const tool = m_workspace.GetMatView().GetCurrentTool()) tool->ApplyOptions();
  UpdateControlsFromData();
}
