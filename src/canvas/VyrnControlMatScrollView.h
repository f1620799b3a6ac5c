// The scrolled side of the mat view: how large the canvas is, which part of it is seen, and at which zoom. In the
// layout it is a self-drawn widget inside a QScrollArea.
#pragma once

#include "canvas/MatGeometry.h"
#include "ui/controls/ControlScrollView.h"

class CZR_VyrnControlMatScrollView : public CZR_ControlScrollViewContent {
 public:
  const MatGeometry& GetGeometry() const;  // brought up to date with the scroll bars

  void SetMatSize(Point inches);                               // width and height as the mat lies
  void SetCovered(long left) { m_geometry.SetCovered(left); }  // so many points at the left, by the library window
  void SetZoom(double zoom);                                   // the middle of the view stays where it is
  // What is seen at that point of the view stays there; if it lies beside all that is in reach, the nearest edge does.
  void ZoomAbout(double zoom, Point view);
  void ZoomAtPoint(double zoom, Point centerInches);
  void ZoomToRect(const CZR_DoubleRect& units);
  void ZoomToFit(bool widthOnly = false);  // the mat's top left corner is at the view's
  void ScrollToPoint(Point centerInches);

 protected:
  void UpdateCanvasSize();  // scroll bars come where the mat is larger than the view, and go where it is not
  CZR_DoubleRect GetMatInches() const;
  virtual CZR_DoubleRect GetReach() const { return GetMatInches(); }  // inches: the mat, and what lies beside it
  void ZoomHolding(double zoom, Point doc, Point view);  // shows that point of the document at that point of the view

 private:
  mutable MatGeometry m_geometry;  // mutable: GetGeometry first asks the widget for the visible part
};
