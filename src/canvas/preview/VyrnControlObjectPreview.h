// What a dialog shows of objects before it changes them. In the layout any self-drawn view.
#pragma once

#include "canvas/preview/VyrnObjectPreviewPainter.h"
#include "ui/controls/ControlScrollView.h"

// Flags for SetObjects: one of the first three, to which kNodes may be added.
namespace PreviewLook {
inline constexpr DrawFlags kOutlines =
    DrawFlags::Stroke | DrawFlags::Members | DrawFlags::NoEffects | DrawFlags::LayerColor;
inline constexpr DrawFlags kFilled = DrawFlags::Stroke | DrawFlags::Members | DrawFlags::NoEffects | DrawFlags::Fill;
inline constexpr DrawFlags kWithEffects = DrawFlags::Stroke | DrawFlags::Members | DrawFlags::Fill;
inline constexpr DrawFlags kNodes = DrawFlags::Nodes | DrawFlags::SmallMarkers;
}  // namespace PreviewLook

// All of the objects, on squared paper.
class CZR_VyrnControlObjectPreview : public CZR_ControlScrollViewContent {
 public:
  // The dialog keeps the objects alive until it gives others, or none. After it has changed them, it calls Redraw.
  void SetObjects(const std::vector<const CZR_VyrnObject*>& objects, DrawFlags flags = PreviewLook::kFilled);
  void SetArea(const std::optional<CZR_DoubleRect>& units);  // the part to show; none: where the objects are

  PreviewFit GetFit() const { return m_painter.GetFit(GetTarget()); }
  Point ViewToDoc(Point view) const { return GetFit().PixelToInches(view); }  // inches
  Point DocToView(Point inches) const { return GetFit().InchesToPixel(inches); }

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  bool WantsFocus() const override { return false; }

 protected:
  virtual void DrawUnder(CZR_DrawContext& context, const CZR_Rect& dirty) const;
  virtual void DrawOver(CZR_DrawContext&) const {}  // over the objects, in the view's points; GetFit().Draw takes units
  virtual CZR_DoubleRect GetTarget() const;         // the rectangle of the view into which the objects are fitted
  virtual void OnContentChanged() { Redraw(); }
  const CZR_VyrnObjectPreviewPainter& GetPainter() const { return m_painter; }

 private:
  CZR_VyrnObjectPreviewPainter m_painter;
  DrawFlags m_flags = DrawFlags::None;
};

// A preview that the user zooms and scrolls; in the layout it lies in a QScrollArea. New objects are shown whole.
class CZR_VyrnControlObjectPreviewScrollable : public CZR_VyrnControlObjectPreview {
 public:
  void SetPage(Point inches, bool withGrid);  // shows the objects at their places on a page of that size

  void ZoomToFit();
  void ZoomIn() { ZoomTo(m_zoom + kStep); }
  void ZoomOut() { ZoomTo(std::max(m_zoom - kStep, std::min(m_zoom, kStep))); }
  double GetZoom() const { return m_zoom; }

  // Dragging scrolls.
  void OnMouseDown(const MouseEvent& event) override { m_grabbed = event.at; }
  void OnMouseMove(const MouseEvent& event) override;
  void OnMouseUp(const MouseEvent&) override { m_grabbed.reset(); }
  void OnSize(long width, long height) override;

 protected:
  void DrawUnder(CZR_DrawContext& context, const CZR_Rect& dirty) const override;
  CZR_DoubleRect GetTarget() const override;
  void OnContentChanged() override { ZoomToFit(); }

 private:
  static constexpr double kStep = 0.1;
  Point GetPaddedSize() const;  // units: the page or the objects, with a margin
  void ZoomTo(double zoom);     // what is at the top left stays there

  double m_zoom = 1;
  bool m_hasPage = false, m_hasGrid = false;
  bool m_isFitted = true;
  std::optional<Point> m_grabbed{};
};

// `paper` and `lines` are colours: 0x00BBGGRR.
void ZR_DrawSquaredPaper(CZR_DrawContext& context, const CZR_Rect& dirty, unsigned paper, unsigned lines);
