// The mat view in a real window: what it shows, and that it draws no more than it must.
#include <gtest/gtest.h>

#include <QApplication>

#include "tests/canvas/MatWindow.h"

namespace {

QColor ColorAt(MatWindow& window, Point inches) {
  const Point at = window.mat.GetGeometry().DocToView(inches);
  return window.Grab().pixelColor(static_cast<int>(at.x), static_cast<int>(at.y));
}

constexpr QRgb kRed = qRgb(255, 51, 51), kWhite = qRgb(255, 255, 255);  // fills are shown a little paler

}  // namespace

TEST(MatView, ShowsObjectsWhereTheyAreAtEveryZoom) {
  MatWindow window;
  CZR_VyrnObject& object = window.AddRectangle({1.2, 1.2, 3.2, 2.2});
  window.mat.Refresh();
  EXPECT_EQ(ColorAt(window, {1.5, 1.5}).rgb(), kRed);
  EXPECT_EQ(ColorAt(window, {3.5, 1.5}).rgb(), kWhite);
  for (const double zoom : {0.4, 7.0, 30.0}) {
    window.mat.ZoomAtPoint(zoom, {3.2, 1.7});
    EXPECT_EQ(ColorAt(window, {3.1, 1.72}).rgb(), kRed) << zoom;
    EXPECT_EQ(ColorAt(window, {3.3, 1.72}).rgb(), kWhite) << zoom;
  }
  window.mat.ZoomToFit();
  object.SetPosition(6.2, 6.2);  // nobody tells the view
  EXPECT_EQ(ColorAt(window, {1.5, 1.5}).rgb(), kWhite);
  EXPECT_EQ(ColorAt(window, {6.5, 6.5}).rgb(), kRed);
  window.isOpen = false;
  EXPECT_EQ(window.Grab().pixelColor(500, 300).rgb(), qRgb(30, 30, 30));
}
