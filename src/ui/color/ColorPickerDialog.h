// The one colour picker: a map or a palette on the left; numbers, and the user's own colours, on the right.
#pragma once

#include <array>

#include "core/color/CustomColors.h"
#include "core/settings/groups/ColorSettings.h"
#include "ui/color/ColorPickerModelsPane.h"
#include "ui/color/ColorPickerSwatchPane.h"
#include "ui/color/ControlColorButton.h"
#include "ui/controls/ControlEditBox.h"
#include "ui/controls/ControlSlider.h"
#include "ui/controls/ControlTab.h"

struct CZR_ColorPickerDialogData {
  CZR_Color color{StandardColor::White};
  PickerMode mode = PickerMode::Rgb;
};

class CZR_ColorPickerDialog : public CZR_Dialog {
 public:
  explicit CZR_ColorPickerDialog(const CZR_ColorPickerDialogData& data, const ColorPicking& how = {});
  bool Run() { return DoModal("CZRNS_ColorPickerWindowController") == Answer::kOk; }
  const CZR_ColorPickerDialogData& GetData() const { return m_data; }
  bool HasChosen() const { return m_hasChosen; }  // false: it began with mixed colors, and they may stay

  void SetCurrentColor(const CZR_Color& color);
  // The picked colour as hue, saturation and value. It is kept, since a grey colour has no hue,
  // and black no saturation.
  const Hsv& GetHsv() const { return m_hsv; }
  void SetHsv(const Hsv& hsv);

  bool OnCommand(Code command) override;

 private:
  struct Field {
    CZR_ControlStaticText label;
    CZR_ControlSlider slider;
    CZR_ControlEditBox box;
  };

  void InitControls() override;
  void SetupControls() override;
  void UpdateControlsFromData() override;
  void OnEditEnd(CZR_Control& control) override;

  void PlaceBeside(const CZR_Rect& place);
  void TakeColor(const CZR_Color& color);
  void ShowMode();
  void ShowColor();
  void ReadSliders();
  void ReadHex();
  void ShowCustomColors();
  void SelectCustomBox(std::size_t slot);
  void StoreCustomColor();

  const ColorPicking m_how;
  CZR_ColorPickerDialogData m_data;
  std::optional<CZR_Color> m_told;  // the last colour that ColorPicking::tried was told
  bool m_hasChosen;
  Hsv m_hsv{};
  std::size_t m_slot = 0;  // the custom colour that is selected: the next one to be stored replaces it

  CZR_ControlTab m_pages;
  CZR_ColorPickerModelsPane m_models{*this};
  CZR_ColorPickerSwatchPane m_swatches{*this};
  CZR_ControlDropList m_mode;
  std::array<Field, 4> m_fields;
  CZR_ControlStaticText m_hexLabel;
  CZR_ControlEditBox m_hex;
  Swatch m_new;
  ColorBox m_old;
  std::array<ColorBox, std::tuple_size_v<CustomColors>> m_custom;
};
