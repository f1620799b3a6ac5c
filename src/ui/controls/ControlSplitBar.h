// The bar between two areas, which the user drags; in the layout a QSplitter around them.
#pragma once

#include "ui/controls/Control.h"

class CZR_ControlSplitBar : public CZR_Control {
 public:
  // The size of the left or upper area, in points.
  void SetPos(long size) { m_impl.SetValue(size); }
  long GetPos() const { return m_impl.GetValue(); }
};
