// The shapes that the benches of the document work on: 10 nodes each, in rows of 400.
#pragma once

#include "document/objects/VyrnObjectShape.h"

inline constexpr int kShapes = 100000;

// Three lines and two curves.
inline void AddOutline(CZR_VyrnPathList& paths, double x, double y) {
  paths.MoveTo(PathEnd::Open, x, y);
  for (const Point by : {Point{20, 2}, {22, 20}, {10, 25}}) paths.LineTo(x + by.x, y + by.y);
  paths.CurveTo(x + 5, y + 28, x - 3, y + 20, x - 2, y + 15);
  paths.CurveTo(x - 3, y + 10, x - 1, y + 5, x, y + 1);
  paths.EndPath(PathEnd::Open);
}

inline ObjectPtr MakeShape(int i) {
  auto shape = std::make_unique<CZR_VyrnObjectShape>();
  AddOutline(shape->GetPathList(), i % 400 * 40, i / 400 * 40);
  return shape;
}

// The same outlines without objects, for the floors.
inline std::vector<std::unique_ptr<CZR_VyrnPathList>> MakeBarePathLists() {
  std::vector<std::unique_ptr<CZR_VyrnPathList>> lists;
  for (int i = 0; i < kShapes; ++i) {
    AddOutline(*lists.emplace_back(std::make_unique<CZR_VyrnPathList>()), i % 400 * 40, i / 400 * 40);
  }
  return lists;
}
