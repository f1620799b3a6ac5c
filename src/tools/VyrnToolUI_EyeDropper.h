// Takes the fill or stroke of the object on which it is released, for the selected objects and for new ones.
#pragma once

#include "tools/DragTool.h"

class CZR_VyrnToolUI_EyeDropper : public DragTool {
 public:
  using DragTool::DragTool;

 private:
  void Apply(CZR_VyrnPage& page) override;
};
