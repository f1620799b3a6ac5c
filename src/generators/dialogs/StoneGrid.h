// All stone shapes in rows, of which one is chosen.
#pragma once

#include "ui/ControlScrollView.h"

class StoneShape;

class CZR_VyrnControlRhinestoneStones : public CZR_ControlScrollViewContent {
 public:
  void SetStone(const StoneShape* stone);
  const StoneShape* GetStone() const { return m_stone; }  // null: there is none at all

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  void OnMouseDown(const MouseEvent& event) override;
  void OnSize(long width, long height) override;
  bool WantsFocus() const override { return false; }

 private:
  CZR_DoubleRect GetCell(std::size_t index) const;

  const StoneShape* m_stone = nullptr;
};
