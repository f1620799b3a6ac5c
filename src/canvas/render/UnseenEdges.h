// Objects that have the color of what they lie on: a hole on its tag, a white card on the white mat. Their edges are
// drawn in gray, or nobody would see that they are there.
#pragma once

#include <optional>
#include <vector>

#include "core/color/Color.h"
#include "geometry/Point.h"

class CZR_DrawContext;
class CZR_VyrnObject;

struct UnseenEdge {
  CZR_Color gray;
  std::optional<CZR_DoubleRect> within;  // units: around what the object lies on; none: that is the mat

  void Draw(const CZR_VyrnObject& object, CZR_DrawContext& context) const;
};

// In a part of the page, whose objects are told in their order, the lowest first.
class UnseenEdges {
 public:
  static constexpr double kOverhang = 24;  // units, by which a fold or a letter may reach over the edge of its card

  UnseenEdges(const CZR_Color& mat, double scale)  // scale: pixels a unit
      : m_mat(mat.GetPacked()), m_scale(scale) {}

  std::optional<UnseenEdge> FindFor(const CZR_VyrnObject& object) const;  // none, too, in a drawing from a file
  void Add(const CZR_VyrnObject& object);                                 // what comes later may lie on it

 private:
  struct Ground {
    CZR_DoubleRect box;
    std::optional<unsigned> color;
    const CZR_VyrnObject* object;
  };
  bool IsLarge(const CZR_DoubleRect& box) const;

  unsigned m_mat;
  double m_scale;
  std::vector<Ground> m_grounds;
};
