// A small picture of the mat with objects on it, and rulers.
#pragma once

#include "core/Unit.h"
#include "pathops/Inputs.h"
#include "ui/controls/ControlScrollView.h"

class CZR_VyrnControlFxNestPreview : public CZR_ControlScrollViewContent {
 public:
  enum class Zooming { Objects, Page, In, Out };

  void SetMatSize(Point inches);
  void SetCorner(Point inches) { m_corner = inches * 96; }  // of what is shown as the mat
  void SetUnit(Unit unit) { m_unit = unit; }
  void SetObjects(PieceList objects);
  void Zoom(Zooming how);

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  bool WantsFocus() const override { return false; }
  void OnSize(long width, long height) override;

 private:
  Point ToView(Point units) const;
  void ZoomTo(double zoom, Point scrolled);

  Point m_mat{96, 96}, m_corner{};  // units
  PieceList m_objects;
  double m_zoom = 1;
  Unit m_unit = Unit::Inch;  // of the rulers
  bool m_showsPage = true;   // whatever its size
};
