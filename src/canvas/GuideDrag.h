// Guide lines are pulled out of the rulers, picked up there, moved over the mat, and dropped back to be deleted.
#pragma once

#include <optional>

#include "geometry/Point.h"

class CZR_VyrnControlMatUI;
class CZR_VyrnPage;

class GuideDrag {
 public:
  explicit GuideDrag(CZR_VyrnControlMatUI& mat) : m_mat(mat) {}

  // Points are those of the view.
  bool Begin(Point at);  // false: the point is not on a ruler. Hidden or locked guide lines are not dragged
  void Move(Point at);
  void Drop(Point at);
  void Cancel();  // as if nothing had been dragged
  bool IsDragging() const;

 private:
  CZR_VyrnPage* GetPage() const;

  CZR_VyrnControlMatUI& m_mat;
  Point m_press{};
  std::optional<Point> m_before{};  // where the line was picked up; none: it is a new one
};
