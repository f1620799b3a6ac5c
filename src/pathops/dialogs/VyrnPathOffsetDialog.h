// Moves the outline of each selected object outwards or inwards.
#pragma once

#include "effects/dialogs/VyrnFxDialog.h"
#include "pathops/Offset.h"

class CZR_VyrnPathOffsetDialog : public CZR_VyrnFxDialog {
 public:
  static constexpr const char* kLayout = "CZRNS_VyrnPathOffsetWindowController";
  explicit CZR_VyrnPathOffsetDialog(CZR_VyrnWorkspaceUI& workspace);

 private:
  void InitControls() override;
  void UpdatePreview() override;
  bool Prepare() override;
  bool Apply() override;
  bool ComputeOffsets();  // false: it was cancelled

  CZR_VyrnObjectUtilsOffset m_offset;
  const bool m_hasNested;  // outlines in those of other objects
  CZR_Control m_miterLabel, m_mergeFirst;
  double m_distance, m_miterLimit;  // inches, from 0 up
  bool m_isInside;
  long m_corner;  // of kListedJoins
};
