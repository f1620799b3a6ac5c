// A photograph with four handles that the user drags, and the magnifier beside it. In the layout it lies in a
// QScrollArea.
#pragma once

#include "cutting/marks/RegMarkCorrection.h"
#include "raster/Picture.h"
#include "ui/controls/ControlScrollView.h"

// By Corner: red, green, blue and magenta.
inline constexpr unsigned kHandleColors[] = {0x0000FF, 0x00FF00, 0xFF0000, 0xFF00FF};

class CZR_VyrnControlScanCutPreview : public CZR_ControlScrollViewContent {
 public:
  enum class Handles { MatCorners, Marks };

  // Shows the photograph's own pixels around the handle that was moved last.
  class Magnifier : public CZR_Control, public ViewClient {
   public:
    explicit Magnifier(const CZR_VyrnControlScanCutPreview& preview) : m_preview(preview) {}
    void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
    bool WantsFocus() const override { return false; }

   private:
    const CZR_VyrnControlScanCutPreview& m_preview;
  };
  Magnifier magnifier{*this};

  // The photograph is shown whole. Its handles begin at these pixels, or else a quarter of the shorter side inside.
  void SetImage(const CZR_Image& image, Handles handles, const std::optional<Corners>& at = {});
  const Corners& GetCorners() const { return m_corners; }  // in the photograph's pixels
  Point ToView(Point pixel) const { return GetOrigin() + pixel * m_zoom; }

  void ZoomToFit();
  void ZoomIn() { ZoomTo(m_zoom + kStep); }
  void ZoomOut() { ZoomTo(std::max(m_zoom - kStep, std::min(m_zoom, kStep))); }

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  bool IsOpaque() const override { return true; }
  void OnSize(long width, long height) override;
  void OnMouseDown(const MouseEvent& event) override;
  void OnMouseMove(const MouseEvent& event) override;
  void OnMouseUp(const MouseEvent&) override { m_drag.reset(); }
  bool OnKeyDown(const KeyEvent& event) override;  // Space takes the next handle, arrows move it

 private:
  static constexpr double kStep = 0.1;
  struct Drag {
    Point grab;           // from the handle to the pointer, in pixels
    Point mouse, handle;  // the places of both when the handle last followed the mouse
    bool hasMoved = false;
  };

  Point GetImageSize() const;
  Point GetOrigin() const;
  void ZoomTo(double zoom);
  void MoveHandle(Corner corner, Point to);
  void DrawAll(CZR_DrawContext& context, Point origin, double zoom, double reach) const;

  PicturePtr m_picture;
  Handles m_handles = Handles::MatCorners;
  Corners m_corners{};
  std::optional<Corner> m_current{};
  std::optional<Drag> m_drag{};
  double m_zoom = 1;
  bool m_isFitted = true;
};
