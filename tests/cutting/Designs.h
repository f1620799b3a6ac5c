// A page with things to cut, in inches.
#pragma once

#include <numbers>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectShape.h"

using Polyline = std::vector<Point>;

inline Polyline Square(double x, double y, double side) {
  return {{x, y}, {x + side, y}, {x + side, y + side}, {x, y + side}};
}

inline Polyline Star(Point center, double radius) {
  Polyline points;
  for (int i = 0; i < 10; ++i) {
    const double angle = i * std::numbers::pi / 5;
    points.push_back(center + Point{std::sin(angle), -std::cos(angle)} * (i % 2 ? radius * 0.4 : radius));
  }
  return points;
}

// An inch wide and two high.
inline Polyline LetterF(Point at) {
  Polyline points{{0, 0}, {1, 0}, {1, .3}, {.3, .3}, {.3, .8}, {.8, .8}, {.8, 1.1}, {.3, 1.1}, {.3, 2}, {0, 2}};
  for (Point& point : points) point = point + at;
  return points;
}

inline namespace cutting_tests {  // the library has a Design, too

struct Design {
  CZR_VyrnDocument document;
  // Has to come after the document, since members are initialised in the order of their
  // declaration and the page is made from it.
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));

  CZR_VyrnObject& Add(const std::vector<Polyline>& outlines, PathEnd end = PathEnd::Close) {
    return AddShape([&](CZR_VyrnPathList& paths) {
      for (const Polyline& outline : outlines) {
        // The page has 96 units to the inch, so 1.5 inches are 144. An outline begins with its
        // first LineTo, and EndPath keeps the next one apart from it.
        for (const Point at : outline) paths.LineTo(at.x * 96, at.y * 96);
        paths.EndPath(end);
      }
    });
  }
  CZR_VyrnObject& AddCircle(Point center, double radius) {
    const Point from = (center - Point{radius, radius}) * 96, to = (center + Point{radius, radius}) * 96;
    return AddShape([&](CZR_VyrnPathList& paths) { paths.AddCircle({from.x, from.y, to.x, to.y}); });
  }
  CZR_VyrnObject& AddShape(const std::function<void(CZR_VyrnPathList&)>& build) {
    auto shape = std::make_unique<CZR_VyrnObjectShape>();
    build(shape->GetPathList());
    // The path list was changed directly, so its bounds are computed before the page takes the
    // shape over.
    shape->GetPathList().RecomputeBounds();
    return *page.AddObject(std::move(shape));
  }
};

}  // namespace cutting_tests
