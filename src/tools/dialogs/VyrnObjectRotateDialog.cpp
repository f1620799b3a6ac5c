/*
 * Turns the selection about its centre, with one angle for both axes or an angle for each. Both
 * modes take the same path through Transform, where a plain rotation is a skew with equal angles.
 * The mode and angles are remembered in the settings, also when they turn nothing.
 */
#include "tools/dialogs/VyrnObjectRotateDialog.h"

#include <cmath>

#include "core/MessageBox.h"
#include "core/settings/groups/ArrangeSettings.h"
#include "core/text/SharedTexts.h"
#include "document/selection/VyrnSelection.h"

namespace Text {
constexpr TextId kByAngle{1021}, kWithSkew{1022}, kSkewedFlat{19006};
}  // namespace Text

CZR_VyrnObjectRotateDialog::CZR_VyrnObjectRotateDialog(CZR_VyrnWorkspaceUI& workspace)
    : TransformDialog(workspace, Text::kRotate, "bOra"_code),
      m_mode(ZR_Settings<ArrangeSettings>().last_rotate_mode),
      m_angle(ZR_Settings<ArrangeSettings>().last_rotate_angle),
      m_skew(ZR_Settings<ArrangeSettings>().last_rotate_skew) {}

void CZR_VyrnObjectRotateDialog::InitControls() {
  constexpr Code kSkew = "eOrs"_code;
  constexpr FieldRange kDegrees{.min = -360, .max = 360, .step = 5, .decimals = 2};
  AddList("mOrt"_code, m_mode, {Text::kByAngle, Text::kWithSkew});
  AddNumber("eOra"_code, m_angle, kDegrees);
  AddNumber(kSkew, m_skew, kDegrees);
  EnableWhen(kSkew, [this] { return m_mode == RotateType::Skew; });
}

bool CZR_VyrnObjectRotateDialog::AreValuesUsable() {
  constexpr double kFlat = 0.01;  // degrees between the axes
  // Axes that end up on one line would flatten the objects. Angles 90 and 0 give remainder(0, 180)
  // = 0 and are refused; equal angles give 90 in size and pass.
  if (m_mode != RotateType::Skew || std::abs(std::remainder(m_angle - m_skew - 90, 180)) >= kFlat) return true;
  ZR_MessageBoxById(Text::kSkewedFlat);
  return false;
}

void CZR_VyrnObjectRotateDialog::Transform(CZR_UndoAction_Vyrn& action, bool) {
  // Both axes must turn alike here, whatever the disabled skew field holds.
  if (m_mode != RotateType::Skew) m_skew = m_angle;
  ArrangeSettings& settings = ZR_Settings<ArrangeSettings>();
  settings.last_rotate_mode = m_mode;
  settings.last_rotate_angle = m_angle;
  settings.last_rotate_skew = m_skew;
  // Full turns drop out: 360 becomes 0, and with both at 0 nothing is recorded.
  const double angle = std::fmod(m_angle, 360), skew = std::fmod(m_skew, 360);
  if (angle == 0 && skew == 0) return;
  action.RecordTransforms(m_selection.GetObjects());
  m_selection.SetRotationCenter(m_selection.GetCenter());
  m_selection.SetRotateType(m_mode);
  // The dialog counts clockwise as positive, RotateSkew the other way, hence the signs.
  m_selection.RotateSkew(-angle, -skew);
  m_selection.RebuildEffects();
}
