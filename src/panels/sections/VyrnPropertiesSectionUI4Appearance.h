// Fill and stroke of the selected objects or, without a selection, of those that are drawn next. New objects take both.
#pragma once

#include <array>

#include "document/undo/EditScope.h"
#include "panels/CommonValues.h"
#include "panels/NumberBox.h"
#include "panels/VyrnPropertiesSectionUI4.h"
#include "ui/color/Swatch.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlSlider.h"

// The commands of the dialogs that a swatch opens. Those change the selection and the look of
// new objects by themselves.
inline constexpr Code kChoosePattern = "mFpt"_code, kEditGradient = "mFgr"_code, kChoosePen = "mSpn"_code;

// The attributes that the section shows.
using Look =
    CommonValues<Attributes::FillType, Attributes::FillColor, Attributes::FillAlpha, Attributes::Gradient,
                 Attributes::PatternFill, Attributes::StrokeType, Attributes::StrokeColor, Attributes::StrokeAlpha,
                 Attributes::StrokePen, Attributes::StrokeWidth, Attributes::StrokeCap, Attributes::StrokeJoin,
                 Attributes::StrokeMiter, Attributes::DashPattern>;

class CZR_VyrnPropertiesSectionUI4Appearance : public CZR_VyrnPropertiesSectionUI4 {
 public:
  using CZR_VyrnPropertiesSectionUI4::CZR_VyrnPropertiesSectionUI4;
  bool OnCommand(Code command) override;
  void FinishDrag() override;

 private:
  struct Amount {
    NumberBox box;
    CZR_ControlSlider slider;  // only opacities have one
  };

  void InitControls() override;
  void SetupControls() override;
  void UpdateControlsFromData() override;
  void OnEditEnd(CZR_Control& control) override;

  Look ReadLook() const;
  void SetUpWidth(NumberBox& box) const;
  void ShowFill(const Look& look);
  void ShowStroke(const Look& look);
  void FillLineStyleList();
  template <class T>
  void Apply(TextId name, const Attribute<T>& attribute, const std::type_identity_t<T>& value);
  void OnSlider(std::size_t amount);
  void OnFillTypeChanged();
  void OnSwatch(const Swatch& swatch);
  void PickColor(const Swatch& swatch, TextId name, const Attribute<CZR_Color>& attribute);
  void SetLineStyle(const DashPtr& pattern);
  void EditLineStyle();

  CZR_ControlDropList m_fillType, m_strokeType, m_lineStyles;
  Swatch m_fill, m_stroke;
  CZR_ControlButton m_editLineStyle;
  std::array<Amount, 4> m_amounts;
  std::array<CZR_ControlButtonSticky, 6> m_shapes;  // buttons for the shapes of line ends and corners
  std::vector<DashPtr> m_listed;
  std::optional<EditScope> m_drag;  // while a slider is dragged: all its values are one step in the history
};
