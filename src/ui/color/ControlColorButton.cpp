#include "ui/color/ControlColorButton.h"

#include "core/settings/groups/ToolSettings.h"
#include "ui/color/ColorPickerDialog.h"

std::optional<CZR_Color> ZR_PickColor(const CZR_Color& start, PickerStart mode) {
  PickerMode& lastMode = ZR_Settings<ToolSettings>().last_colorpick_cmode;
  const bool remembers = mode == PickerStart::LastMode;
  CZR_ColorPickerDialog picker({.color = start, .mode = remembers ? lastMode : PickerMode::Rgb});
  if (!picker.Run()) return std::nullopt;
  if (remembers) lastMode = picker.GetData().mode;
  return picker.GetData().color;
}

void CZR_ControlColorButton::OnClick() {
  const std::optional<CZR_Color> color = ZR_PickColor(GetColor());
  if (!color) return;
  SetColor(*color);
  TellDialog();
}
