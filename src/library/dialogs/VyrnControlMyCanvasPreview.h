// A mat template on a picture of the page, with rulers; dragging moves it.
#pragma once

#include "core/events/Event.h"
#include "ui/controls/ControlScrollView.h"

class CZR_VyrnObject;

class CZR_VyrnControlMyCanvasPreview : public CZR_ControlScrollViewContent {
 public:
  void SetPageSize(Point inches) { m_page = inches; }
  void SetCanvas(const CZR_VyrnObject* canvas);  // the dialog must keep it alive; null: there is none

  void ZoomToPage();
  void ZoomToCanvas();
  void ZoomBy(double step);  // added to the zoom, which is 1 for 96 pixels an inch

  TZR_Event<Point> m_OnMove;  // inches: how far it was dragged

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  bool IsOpaque() const override { return true; }
  bool WantsFocus() const override { return false; }
  void OnSize(long, long) override;
  void OnMouseDown(const MouseEvent& event) override { m_grabbed = event.at; }
  void OnMouseMove(const MouseEvent& event) override;
  void OnMouseUp(const MouseEvent&) override { m_grabbed.reset(); }

 private:
  Point ToView(Point inches) const;
  void SetZoom(double zoom, Point scroll);
  void ShowWhole(const CZR_DoubleRect& inches);
  void DrawPage(CZR_DrawContext& context) const;
  void DrawRulers(CZR_DrawContext& context) const;

  Point m_page{1, 1};
  const CZR_VyrnObject* m_canvas = nullptr;
  double m_zoom = 1;
  bool m_isFitted = true;  // the page fills the view, also after a resize
  std::optional<Point> m_grabbed;
};
