// The mat view with rows and columns of stars, spread over 30 x 30 inches.
#pragma once

#include <QCoreApplication>
#include <cmath>

#include "tests/canvas/MatWindow.h"
#include "ui/qt/Application.h"

// Builds the star scene that several benches draw, and paints it into a surface in memory instead
// of onto a display. StartApplication has to run before a Scene is made, since the scene's window
// needs a Qt application. The constructor fills the mat and fits the view to it; after that Paint
// draws what is visible, and PaintAnew changes the zoom a little first. The sizes here are in
// pixels for the view and in inches for mat and objects, at 96 document units an inch.
constexpr int kWidth = 2000, kHeight = 1400, kColumns = 100, kNodes = 100;
constexpr double kMat = 30, kObject = 0.3;

inline void StartApplication() {
  static int count = 1;
  // Qt keeps references to the count and the arguments, so they have to live as long as the
  // application.
  static char name[] = "bench", *arguments[] = {name};
  // Must be set before the application is constructed, which is when Qt picks its platform.
  qputenv("QT_QPA_PLATFORM", "offscreen");
  if (!QCoreApplication::instance()) new Application(count, arguments);  // for good
}

// A round star: a hundred lines.
inline void AddStar(CZR_VyrnPathList& paths, Point center) {
  for (int i = 0; i < kNodes; ++i) {
    // Odd nodes lie at 0.3 * 48 = 14.4 units, half of 0.3 inch, and even ones at 0.8 of that,
    // 11.52.
    const double angle = i * 2 * M_PI / kNodes, radius = kObject * 48 * (i % 2 ? 1 : 0.8);
    const Point at{center.x + radius * std::cos(angle), center.y + radius * std::sin(angle)};
    if (i == 0)
      paths.MoveTo(PathEnd::Close, at.x, at.y);
    else
      paths.LineTo(at.x, at.y);
  }
  paths.EndPath(PathEnd::Close);
}

class Scene : public MatWindow {
 public:
  explicit Scene(int columns = kColumns) {
    DocumentMat size;
    size.SetMatSize({kMat, kMat});
    document.SetMat(size);
    for (int i = 0; i < columns * columns; ++i) {
      auto star = std::make_unique<CZR_VyrnObjectShape>();
      // The integer division gives the row. With 100 columns a cell is 30 / 100 * 96 = 28.8 units,
      // as wide as a star; with 50 it is 57.6 and the stars stand apart.
      AddStar(star->GetPathList(), Point{i % columns + 0.5, i / columns + 0.5} * (kMat / columns * 96));
      star->SetFillColor(CZR_Color(0x808080u + static_cast<unsigned>(i)));
      GetCurrentPage()->AddObject(std::move(star));
    }
    QWidget* const window = GetWidget().window();
    window->resize(kWidth, kHeight);
    mat.Refresh();
    mat.ZoomToFit();
    document.SetZoom(mat.GetGeometry().GetZoom());
    m_screen.CreateSurface(kWidth, kHeight, SurfaceKind::Argb);
  }

  void Paint() {
    const CZR_Rect seen = mat.GetGeometry().GetVisible();
    m_screen.Save();
    // Puts the visible part's corner at the surface's zero; Save and Restore keep these shifts
    // from adding up.
    m_screen.Translate(-double(seen.left), -double(seen.top));
    mat.Paint(m_screen, seen);
    m_screen.Restore();
  }
  void PaintAnew() {
    // The two factors cancel out, so the zoom differs at each call and yet doesn't drift.
    mat.SetZoom(mat.GetGeometry().GetZoom() * (m_odd ? 1.0001 : 1 / 1.0001));
    m_odd = !m_odd;
    Paint();
  }
  CZR_DrawContext& GetScreen() { return m_screen; }

 private:
  CZR_DrawContext m_screen;
  bool m_odd = false;
};
