// Options of the selection tool: which grips the selection has.
#pragma once

#include "tools/footer/VyrnFooterSectionUI.h"
#include "ui/controls/ControlDropList.h"

namespace Text {
inline constexpr TextId kIcons{1301};
inline constexpr TextId kSquares{1302};
}  // namespace Text

class CZR_VyrnFooterSectionUI4_ToolArrow : public CZR_VyrnFooterSectionUI {
 public:
  using CZR_VyrnFooterSectionUI::CZR_VyrnFooterSectionUI;
  bool OnCommand(Code command) override;

 private:
  void InitControls() override { AttachControls({{"mHnd"_code, &m_grips}}); }
  void SetupControls() override { m_grips.SetItems({CZR_String(Text::kIcons), CZR_String(Text::kSquares)}); }
  void UpdateControlsFromData() override;

  CZR_ControlDropList m_grips;
};
