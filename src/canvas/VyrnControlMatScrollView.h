// The scrolled side of the mat view: how large the canvas is, which part of it is seen, and at which zoom. In the
// layout it is a self-drawn widget inside a QScrollArea.
#pragma once

#include "canvas/MatGeometry.h"
#include "ui/controls/ControlScrollView.h"

class CZR_VyrnControlMatScrollView : public CZR_ControlScrollViewContent {
 public:
  const MatGeometry& GetGeometry() const;  // as it is scrolled now

  void SetMatSize(Point inches);  // as it lies
  void SetCovered(long left) { m_geometry.SetCovered(left); }
  void SetZoom(double zoom);  // the middle of the view stays there
  void ZoomAbout(double zoom,
                 Point view);  // what is seen there stays there; beside all that is in reach, its edge does
  void ZoomAtPoint(double zoom, Point centerInches);
  void ZoomToRect(const CZR_DoubleRect& units);
  void ZoomToFit(bool widthOnly = false);  // from the mat's top left corner on
  void ScrollToPoint(Point centerInches);

 protected:
  void UpdateCanvasSize();  // bars come where the mat is larger than the view, and go
  CZR_DoubleRect GetMatInches() const;
  virtual CZR_DoubleRect GetReach() const { return GetMatInches(); }  // inches: the mat, and what lies beside it
  void ZoomHolding(double zoom, Point doc, Point view);               // that point of the document is seen there

 private:
  mutable MatGeometry m_geometry;  // the visible part is asked for whenever it is read
};
