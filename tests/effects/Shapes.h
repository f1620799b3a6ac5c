// A page to bend things on, and how much they cover.
#pragma once

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Lines.h"
#include "pathops/Inputs.h"

// Builds a document with one page, puts filled shapes on it and measures the area they cover. The
// constructor sets the document up before it adds the page; Select hands an object over to the
// page and selects it, so that effects find it through GetSelected.
struct EffectPage {
  EffectPage() {
    document.InitDefaults();
    document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  }
  CZR_VyrnPage& Get() { return *document.GetCurrentPage(); }
  CZR_VyrnObject& Select(ObjectPtr object) {
    CZR_VyrnObject& added = *Get().AddObject(std::move(object));
    Get().GetSelection().Add(added);
    return added;
  }
  ObjectSpan GetSelected() { return Get().GetSelection().GetObjects(); }

  CZR_VyrnDocument document;
};

inline ObjectPtr MakeBox(const CZR_DoubleRect& box, unsigned color = 0) {
  ObjectPtr shape = ZR_NewShape();
  shape->GetPathList().AddRect(box);
  shape->SetFillColor(CZR_Color(color));
  return shape;
}

// Its hole has half the size.
inline ObjectPtr MakeRing(Point center, double radius, unsigned color = 0) {
  ObjectPtr shape = ZR_NewShape();
  // The inner ellipse becomes the hole: radius 40 covers pi * (1600 - 400), about 3770.
  for (const double r : {radius, radius / 2})
    shape->GetPathList().AddEllipse({center.x - r, center.y - r, center.x + r, center.y + r});
  shape->SetFillColor(CZR_Color(color));
  return shape;
}

inline double AreaOf(const CZR_VyrnObject* object) {
  double area = 0;
  if (!object) return area;
  for (const CZR_VyrnObject* const piece : ZR_GetPieces(*object)) {
    // Must come before the loop, which reads each path's kind.
    piece->GetPathList().MarkInnerPaths();
    for (const auto& path : piece->GetPathList().GetPaths()) {
      const std::vector<Point> line = path->Flatten({.step = 1});
      double twice = 0;
      // The shoelace sum has no closing term, so it counts on a line that ends where it began.
      for (std::size_t i = 1; i < line.size(); ++i) twice += ZR_Cross(line[i - 1], line[i]);
      area += std::abs(twice) / (path->kind == PathKind::Inner ? -2 : 2);
    }
  }
  return area;
}
