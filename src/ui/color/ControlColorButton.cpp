#include "ui/color/ControlColorButton.h"

#include "core/settings/groups/ToolSettings.h"
#include "ui/color/ColorPickerDialog.h"

std::optional<CZR_Color> ZR_PickColor(const CZR_Color& start, const ColorPicking& how) {
  PickerMode& lastMode = ZR_Settings<ToolSettings>().last_colorpick_cmode;
  CZR_ColorPickerDialog picker({.color = start, .mode = how.keepsMode ? lastMode : PickerMode::Rgb}, how);
  if (!picker.Run()) return std::nullopt;
  if (how.keepsMode) lastMode = picker.GetData().mode;
  return picker.GetData().color;
}

void CZR_ControlColorButton::OnClick() {
  const std::optional<CZR_Color> color = ZR_PickColor(GetColor(), {.beside = GetScreenRect()});
  if (!color) return;
  SetColor(*color);
  TellDialog();
}
