#include "tools/footer/SectionText.h"

#include "canvas/VyrnControlMatUI.h"
#include "document/VyrnPage.h"
#include "geometry/PageUnits.h"
#include "text/SelectionText.h"
#include "text/Texts.h"
#include "text/VyrnObjectGroupText.h"
#include "ui/RefuseValue.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kOverTheTop{1264};
constexpr TextId kAlongTheBottom{1265};
constexpr TextId kInvalidOffset{3032};
constexpr TextId kBeyondPath{15017};
}  // namespace Text

namespace {

constexpr double kLargest = 99999;

TextList GetTexts(CZR_VyrnWorkspaceUI& workspace, TextKind kind) {
  const CZR_VyrnPage* const page = workspace.GetCurrentPage();
  return page ? ZR_GetSelectedTexts(page->GetSelection(), kind) : TextList{};
}

}  // namespace

void CZR_VyrnFooterSectionUI_ToolTextArch::InitControls() {
  AttachControls({{"eRad"_code, &m_radius}, {"eAng"_code, &m_angle}, {"mPos"_code, &m_position}});
}

void CZR_VyrnFooterSectionUI_ToolTextArch::SetupControls() {
  m_radius.AddSpinArrows(0.1, kLargest, 0.25);
  m_radius.SetSpinPrecision(3);
  m_angle.SetUnit(MeasureUnit::Degrees);
  m_angle.AddSpinArrows(-360, 360, 5);
  m_position.SetItems({CZR_String(Text::kOverTheTop), CZR_String(Text::kAlongTheBottom)});
}

void CZR_VyrnFooterSectionUI_ToolTextArch::UpdateControlsFromData() {
  const TextList texts = GetTexts(m_workspace, TextKind::Arch);
  const ArchSettings& arch = texts.empty() ? ZR_DefaultArch() : texts.front()->GetSettings().arch;
  m_radius.SetUnit(GetUnit());
  m_radius.SetDouble(arch.radius * ZR_GetUnitInfo(GetUnit()).perInch, 3);
  m_angle.SetDouble(arch.angle, 2);
  m_position.SetCurSel(int(arch.type));
}

void CZR_VyrnFooterSectionUI_ToolTextArch::OnEditEnd(CZR_Control& control) {
  const TextList texts = GetTexts(m_workspace, TextKind::Arch);
  if (&control == &m_radius) {
    const double radius = m_radius.GetDouble().value_or(0) / ZR_GetUnitInfo(GetUnit()).perInch;
    if (TextSettings{.arch = {radius}}.IsValid()) {
      ZR_DefaultArch().radius = radius;
      ZR_ChangeTextSettings(texts, Text::kUndoArchRadius, [&](TextSettings& text) { text.arch.radius = radius; });
    }
  } else if (const std::optional<double> angle = m_angle.GetDouble()) {
    ZR_ChangeTextSettings(texts, Text::kUndoArchAngle, [&](TextSettings& text) { text.arch.angle = *angle; });
  }
  UpdateControlsFromData();
}

bool CZR_VyrnFooterSectionUI_ToolTextArch::OnCommand(Code command) {
  if (command != m_position.GetCode()) return false;
  const auto type = ArchType(m_position.GetCurSel());
  ZR_DefaultArch().type = type;
  ZR_ChangeTextSettings(GetTexts(m_workspace, TextKind::Arch), Text::kUndoArchPosition,
                        [type](TextSettings& text) { text.arch.type = type; });
  m_workspace.GetMatView().SetFocus();  // typing goes on
  return true;
}

void CZR_VyrnFooterSectionUI_ToolTextPath::SetupControls() {
  m_offset.AddSpinArrows(0, kLargest, 0.25);
  m_offset.SetSpinPrecision(3);
}

void CZR_VyrnFooterSectionUI_ToolTextPath::UpdateControlsFromData() {
  const TextList texts = GetTexts(m_workspace, TextKind::OnPath);
  const double inches = texts.empty() ? 0 : texts.front()->GetSettings().startOffset / kUnitsPerInch;
  m_offset.SetUnit(GetUnit());
  m_offset.SetDouble(inches * ZR_GetUnitInfo(GetUnit()).perInch, 3);
  std::size_t beyond = 0;
  for (const CZR_VyrnObjectGroupText* text : texts) beyond += text->CountBeyondPath();
  m_beyond.SetText(beyond > 0 ? ZR_FormatText(CZR_String(Text::kBeyondPath), beyond) : CZR_String());
}

void CZR_VyrnFooterSectionUI_ToolTextPath::OnEditEnd(CZR_Control&) {
  const std::optional<double> typed = m_offset.GetDouble();
  const auto change = [&](TextSettings& text) {
    text.startOffset = *typed / ZR_GetUnitInfo(GetUnit()).perInch * kUnitsPerInch;
  };
  if (typed && !ZR_ChangeTextSettings(GetTexts(m_workspace, TextKind::OnPath), Text::kUndoStartOffset, change)) {
    ZR_RefuseValue(Text::kInvalidOffset);
  }
  UpdateControlsFromData();
}
