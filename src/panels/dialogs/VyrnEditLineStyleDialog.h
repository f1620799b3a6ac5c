// Edits a pattern of dashes, and keeps it as a new one of the user's or in place of the one that was edited.
#pragma once

#include "document/style/VyrnStrokeManager.h"
#include "geometry/PageUnits.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlEditBoxMeasure.h"

class CZR_VyrnControlLineStylePreview : public CZR_Control, public ViewClient {
 public:
  void SetPattern(const CZR_VyrnStrokePattern& pattern);
  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  bool WantsFocus() const override { return false; }

 private:
  CZR_VyrnStrokePattern m_pattern;
};

class CZR_VyrnEditLineStyleDialog : public CZR_Dialog {
 public:
  // Lengths are shown in that unit. Gives the pattern that the stroke manager now has; null: the user has cancelled.
  static DashPtr Run(const CZR_VyrnStrokePattern& start, Unit unit);
  bool OnCommand(Code command) override;

 private:
  CZR_VyrnEditLineStyleDialog(const CZR_VyrnStrokePattern& start, Unit unit) : m_start(start), m_unit(unit) {}
  double GetScale() const { return ZR_GetUnitInfo(m_unit).perInch / kUnitsPerInch; }  // from units to what is shown
  void InitControls() override;
  void UpdateControlsFromData() override;
  void OnEditEnd(CZR_Control& control) override;

  const CZR_VyrnStrokePattern m_start;
  const Unit m_unit;
  CZR_VyrnStrokePattern::Lengths m_lengths = m_start.GetAllLengths();
  std::array<CZR_ControlEditBoxMeasure, 8> m_boxes;
  CZR_VyrnControlLineStylePreview m_preview;
  CZR_ControlButton m_replace;
};
