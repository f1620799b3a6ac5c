// Where the mat and everything on it is seen: sizes, zoom, scroll position and the ways between them. A plain value.
//
// Documents count in inches, outlines in units of 96 an inch. The canvas is the mat with its frame and margins, in
// points at the current zoom; the view is the part of it that is scrolled into sight, from 0, 0.
#pragma once

#include "geometry/PageUnits.h"
#include "geometry/Point.h"

class MatGeometry {
 public:
  static constexpr double kSmallestZoom = 0.011, kLargestZoom = 100;  // limits of documents, too
  static constexpr double kOuterFrame = 40, kInnerFrame = 12;  // points at zoom 1, on each side of the cutting area
  static constexpr long kRulerSize = 20;
  static constexpr long kMarginBefore = kRulerSize + 10, kMarginAfter = 10;  // the rulers cover nothing of the mat

  Point GetMatSize() const { return m_mat; }  // width and height as the mat lies: swapped on a vertical mat
  void SetMatSize(Point inches) { m_mat = inches; }
  void Center();  // puts a mat that is smaller than the view in its middle, unless a point of it is held
  void SetCovered(long left) { m_covered = left; }  // points at the view's left that the library window covers
  double GetZoom() const { return m_zoom; }
  void SetZoom(double zoom);  // kept within the limits; removes the empty room of HoldPoint
  const CZR_Rect& GetVisible() const { return m_visible; }
  void SetVisible(const CZR_Rect& partOfCanvas) { m_visible = partOfCanvas; }

  // Sizes in points
  double GetPointsPerInch() const { return kUnitsPerInch * m_zoom; }
  // The outer frame has the mat's names and numbers. The inner one is between that and the cutting area.
  long GetOuterFrame() const { return static_cast<long>(kOuterFrame * m_zoom); }
  long GetInnerFrame() const { return static_cast<long>(kInnerFrame * m_zoom); }
  CZR_Rect GetMatRect() const;  // with its frame, on the canvas
  CZR_Point<long> GetCanvasSize() const;
  CZR_Point<long> GetContentSize() const;  // the canvas without the empty room around a centred mat
  CZR_Point<long> GetScrollRange() const;  // the furthest scroll position
  Point GetMatOrigin() const;              // the cutting area's corner on the canvas
  CZR_Point<long> GetWholeSize() const;    // inches, rounded up from a twentieth on

  // Between view and document
  Point GetScrollPosition() const;
  Point ViewToDoc(Point view) const;
  Point DocToView(Point doc) const;
  CZR_DoubleRect DocRectToView(const CZR_DoubleRect& inches) const;
  CZR_DoubleRect GetVisibleInches() const;
  bool IsPointInView(Point inches) const { return GetVisibleInches().Contains(inches); }

  // Places for new objects and zooms, in inches
  Point GetViewCenter() const;
  Point GetDefaultPlacePoint() const;   // for new objects: a quarter in, and not at the very edge
  Point GetPlaceFor(Point size) const;  // the same, moved so that an object of that size lies on the mat if it can

  // Zooming
  double GetFitZoom(bool widthOnly = false) const;  // the zoom at which all of the mat is seen, or its whole width
  double GetZoomForRect(const CZR_DoubleRect& units) const;  // the zoom at which that box fills the view
  Point GetZoomCenter() const;  // inches: what a zoom typed in the footer brings into the middle
  CZR_Point<long> GetScrollPositionFor(Point centerInches) const;  // brings a point into the middle
  // The scroll position that shows a point of the document at a point of the view. The canvas gets empty room at its
  // sides where it needs that, or where objects lie beside the mat (`reach`, in inches).
  CZR_Point<long> HoldPoint(Point doc, Point view, const CZR_DoubleRect& reach);
  Point GetNearestIn(const CZR_DoubleRect& inches,
                     Point view) const;  // the nearest visible point of the box, in the view's points

  friend bool operator==(const MatGeometry&, const MatGeometry&) = default;

 private:
  Point GetViewSize() const;
  double GetSpaceBefore() const;  // the margin and the frame, without the empty room around a centred mat
  Point PointInMat(double share) const;

  Point m_mat{12, 12};
  double m_zoom = 1;
  CZR_Rect m_visible{};
  CZR_Point<long> m_roomBefore{}, m_roomAfter{};
  long m_covered = 0;
  bool m_isHeld = false;  // HoldPoint has made the room, not Center
};
