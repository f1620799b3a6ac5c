// Makes a pattern of dashes, as a new one of the user's own or in place of one of them.
#pragma once

#include "document/style/VyrnStrokeManager.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlEditBox.h"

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
  static DashPtr Run(const CZR_VyrnStrokePattern& start);  // as the stroke manager has it now; null: cancelled
  bool OnCommand(Code command) override;

 private:
  explicit CZR_VyrnEditLineStyleDialog(const CZR_VyrnStrokePattern& start) : m_start(start) {}
  void InitControls() override;
  void UpdateControlsFromData() override;
  void OnEditEnd(CZR_Control& control) override;

  const CZR_VyrnStrokePattern m_start;
  CZR_VyrnStrokePattern::Lengths m_lengths = m_start.GetAllLengths();
  std::array<CZR_ControlEditBox, 8> m_boxes;
  CZR_VyrnControlLineStylePreview m_preview;
  CZR_ControlButton m_replace;
};
