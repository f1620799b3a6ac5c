// The product's picture with its version, which the splash window and the about box show.
#pragma once

#include "core/events/Event.h"
#include "ui/controls/Control.h"

class CZR_DrawContext;

class ProductView : public CZR_Control, public ViewClient {
 public:
  void SetMessage(std::string_view text);  // below the name: what the program is doing
  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  void OnMouseUp(const MouseEvent&) override { m_OnClick.Fire(0); }

  TZR_Event<int> m_OnClick{};

 private:
  CZR_String m_message{};
};
