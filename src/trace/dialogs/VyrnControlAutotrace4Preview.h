// The large view of the trace dialog, with the picture, its bitmap and the traced paths. With the pointer or the keys
// the user crops, paints the mask, or picks a colour.
#pragma once

#include "core/events/Event.h"
#include "draw/DrawContext.h"
#include "trace/TraceRun.h"
#include "trace/dialogs/CropDrag.h"
#include "ui/controls/ControlScrollView.h"

class CZR_VyrnControlAutotrace4Preview : public CZR_ControlScrollViewContent {
 public:
  enum class EditMode { None, Crop, DrawMask };
  enum class ZoomKind { Fit, In, Out };

  explicit CZR_VyrnControlAutotrace4Preview(TraceRun& run) : m_run(run) {}

  void Refresh();  // call it when the picture, its bitmap or a setting has changed
  void SetResult(ObjectPtr traced);
  void SetOverlayAlpha(double transparency);  // of the bitmap over the picture: from 0, opaque, to 1, invisible
  void SetEditMode(EditMode mode);
  void SetBrush(long size, bool paintsInk) {
    m_brushSize = size;
    m_paintsInk = paintsInk;
  }
  void SetPicking(bool isPicking);  // while it is true, only the picture is shown
  void Zoom(ZoomKind kind);
  Point ToView(Point pixel) const { return GetOrigin() + pixel * m_zoom; }

  TZR_Event<unsigned> m_OnColorHovered;
  TZR_Event<std::optional<unsigned>> m_OnColorPicked;  // none: the click was outside the picture

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  bool IsOpaque() const override { return true; }
  void OnMouseDown(const MouseEvent& event) override;
  void OnMouseMove(const MouseEvent& event) override;
  void OnMouseUp(const MouseEvent& event) override;
  void OnMouseLeave() override;
  void OnSize(long, long) override;
  // The arrows move a pointer for the keyboard, with Shift by single pixels. Space presses its button, and
  // Space again releases it.
  bool OnKeyDown(const KeyEvent& event) override;
  void OnFocusLost() override;

 private:
  Point GetOrigin() const;
  Point ToPixel(Point view) const { return (view - GetOrigin()) * (1 / m_zoom); }
  std::optional<unsigned> GetColorAt(Point view) const;
  CZR_Rect GetBrushAt(Point pixel) const;
  CZR_Rect ViewRectAround(const CZR_DoubleRect& pixels) const;
  void MoveBrush(Point pixel);
  void MovePointer(Point view);
  void DrawKeyPointer(CZR_DrawContext& context) const;

  void DrawPaths(CZR_DrawContext& context, const CZR_Rect& visible);
  void RenderPixels(const CZR_Rect& part);
  void DrawCropFrame(CZR_DrawContext& context) const;

  TraceRun& m_run;
  ObjectPtr m_traced;
  double m_transparency = 0.5;
  double m_zoom = 1;
  bool m_fits = true;  // true: the picture fits the view, also after a resize

  EditMode m_editMode = EditMode::None;
  bool m_isPicking = false;
  std::optional<CropDrag> m_cropDrag;
  long m_brushSize = 1;
  bool m_paintsInk = true;
  std::optional<Point> m_brush;  // in the picture's pixels
  bool m_isPainting = false;
  std::optional<Point> m_keyPointer;  // in the picture's pixels

  // Traced paths as a picture: those of a photograph take a second to draw, and stay while only
  // what is below them changes.
  struct PathsView {
    CZR_Rect visible{};
    double zoom = 0, deviceScale = 0;
    bool hasNodes = false;
    bool operator==(const PathsView&) const = default;
  } m_pathsView;
  CZR_DrawContext m_paths;

  // Picture and bitmap, drawn only as far as they are visible: the time does not depend on the picture's size.
  CZR_DrawContext m_backBuffer;
  CZR_Rect m_buffered;  // empty: m_backBuffer is out of date
  double m_deviceScale = 1;
};
