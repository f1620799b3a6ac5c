// The mat, its grid, and how the document is shown on it.
#pragma once

#include <array>

#include "panels/NumberBox.h"
#include "panels/VyrnPropertiesSectionUI4.h"
#include "ui/color/ControlColorButton.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlSlider.h"
#include "ui/controls/ControlStaticText.h"

class CZR_VyrnPropertiesSectionUI4Document : public CZR_VyrnPropertiesSectionUI4 {
 public:
  using CZR_VyrnPropertiesSectionUI4::CZR_VyrnPropertiesSectionUI4;
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void SetupControls() override;
  void UpdateControlsFromData() override;
  void OnEditEnd(CZR_Control& control) override;

  void ShowMatSizes(const CZR_VyrnDocument& document);
  void ShowGrid();
  void PickPageColor();
  void SetCanvasShown(CZR_VyrnPage& page);  // the canvas template that lies below the objects: see VyrnObjectCanvas.h

  CZR_ControlDropList m_sizes, m_orientation, m_units;
  std::vector<CZR_String> m_sizeTitles;
  std::vector<Code> m_sizeCommands;
  std::array<CZR_ControlCheckBox, 5> m_switches;
  NumberBox m_gridDistance, m_gridParts;
  CZR_ControlSlider m_opacity;
  CZR_ControlStaticText m_opacityText;
  struct : CZR_ControlColorButton {
    void OnClick() override { TellDialog(); }  // the section opens the picker, and the page shows what is tried
  } m_pageColor;
  CZR_ControlCheckBox m_showGuides;
  CZR_ControlButton m_editGuides;
  CZR_ControlCheckBox m_showCanvas;  // this and the next two are for the canvas template
  CZR_ControlButton m_setCanvas;
  CZR_ControlStaticText m_canvasName;
};
