#include "ui/color/ControlColorButton.h"

#include "core/settings/groups/ColorSettings.h"
#include "ui/color/ColorPickerDialog.h"

std::function<std::vector<CZR_Color>()>& ZR_ProjectColors() {
  static std::function<std::vector<CZR_Color>()> colors;
  return colors;
}

std::optional<CZR_Color> ZR_PickColor(const CZR_Color& start, const ColorPicking& how) {
  PickerMode& lastMode = ZR_Settings<ColorSettings>().last_colorpick_cmode;
  CZR_ColorPickerDialog picker({.color = start, .mode = how.keepsMode ? lastMode : PickerMode::Rgb}, how);
  if (!picker.Run() || !picker.HasChosen()) return std::nullopt;
  if (how.keepsMode) lastMode = picker.GetData().mode;
  return picker.GetData().color;
}

void CZR_ControlColorButton::Take(const CZR_Color& color) {
  SetColor(color);
  TellDialog();
}

void CZR_ControlColorButton::OnClick() {
  const CZR_Color before = GetColor();
  ColorPicking how{.beside = GetScreenRect(), .isMixed = IsMixed()};
  if (m_follows) how.tried = [this](const CZR_Color& color) { Take(color); };
  const std::optional<CZR_Color> color = ZR_PickColor(before, how);
  const CZR_Color end = color.value_or(before);
  if (GetColor() != end || (color && !m_follows)) Take(end);
}
