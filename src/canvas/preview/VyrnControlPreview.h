// A picture that a dialog has made, in the middle of grey squared paper; a large one is shrunk. In the layout any
// self-drawn view.
#pragma once

#include "ui/controls/ControlImage.h"

class CZR_VyrnControlPreview : public CZR_ControlImage {
 protected:
  void PaintBackground(CZR_DrawContext& context, const CZR_Rect& dirty) const override;
};
