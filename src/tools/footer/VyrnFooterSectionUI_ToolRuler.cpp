#include "tools/footer/VyrnFooterSectionUI_ToolRuler.h"

#include <numbers>

#include "canvas/VyrnControlMatUI.h"
#include "geometry/Lines.h"
#include "tools/LineTool.h"
#include "workspace/VyrnWorkspaceUI.h"

void CZR_VyrnFooterSectionUI_ToolRuler::InitControls() {
  AttachControls(
      {{"sPos"_code, &m_position}, {"sSiz"_code, &m_size}, {"sDis"_code, &m_distance}, {"sAng"_code, &m_angle}});
}

void CZR_VyrnFooterSectionUI_ToolRuler::UpdateControlsFromData() {
  const auto* const ruler = dynamic_cast<const CZR_VyrnToolUI_Ruler*>(m_workspace.GetMatView().GetCurrentTool());
  if (ruler && ruler->GetMeasured()) return ShowMeasurement(ruler->GetMeasured()->from, ruler->GetMeasured()->to);
  for (CZR_Control* text : {&m_position, &m_size, &m_distance, &m_angle}) text->SetText("");
}

void CZR_VyrnFooterSectionUI_ToolRuler::ShowMeasurement(Point from, Point to) {
  const Point start = from * ZR_GetUnitInfo(GetUnit()).perInch, span = to - from;
  m_position.SetText(ZR_FormatText("%.2f, %.2f %s", start.x, start.y, ZR_GetSuffix(GetUnit())));
  m_size.SetText(ZR_SaySize(std::abs(span.x), std::abs(span.y), GetUnit()));
  m_distance.SetText(ZR_SayLength(ZR_Length(span), GetUnit()));
  m_angle.SetText(ZR_FormatText("%.2f°", std::atan2(span.y, span.x) * 180 / std::numbers::pi));
}
