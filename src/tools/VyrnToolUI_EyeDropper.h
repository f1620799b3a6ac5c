// Gives the fill or stroke of what it is released on to the selected objects, and to new ones.
#pragma once

#include "tools/DragTool.h"

class CZR_VyrnToolUI_EyeDropper : public DragTool {
 public:
  using DragTool::DragTool;

 private:
  void Apply(CZR_VyrnPage& page) override;
};
