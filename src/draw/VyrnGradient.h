// A colour ramp, linear or radial, that follows the object it fills.
#pragma once

#include <vector>

#include "core/color/Color.h"
#include "core/files/Path.h"
#include "geometry/Matrix.h"

class CZR_DrawContext;
struct WriteResult;

struct CZR_VyrnGradientStop {
  float m_fOffset = 0;  // 0 at the start, 1 at the end
  CZR_Color m_color{};  // its own alpha is not painted
  float m_fOpacity = 1;
  friend bool operator==(const CZR_VyrnGradientStop&, const CZR_VyrnGradientStop&) = default;
};

// 96 units an inch, where the object's paths are. A radial ramp runs from the circle around the start to the one around
// the end; each goes through its radius point.
struct GradientPoints {
  Point start{}, end{}, startRadius{}, endRadius{};
  // A quarter round from endRadius. With it a drawing from elsewhere has ellipses: circles that went through a matrix.
  Point endSide{};
  bool isOval = false;

  struct Circles {
    Point start{}, end{};
    double startRadius = 0, endRadius = 0;
    CZR_Matrix matrix{};  // from where they are circles to where the points are
  };
  Circles GetCircles() const;

  GradientPoints Mapped(const CZR_Matrix& matrix) const;
  double GetStartRadius() const;
  double GetEndRadius() const;
  friend bool operator==(const GradientPoints&, const GradientPoints&) = default;
};

class CZR_VyrnGradient {
 public:
  enum class Type : int { kLinear, kRadial };
  using enum Type;

  CZR_VyrnGradient();  // from black to white

  // In the order of their offsets, unless somebody sets those by hand.
  const std::vector<CZR_VyrnGradientStop>& GetStops() const { return m_stops; }
  std::vector<CZR_VyrnGradientStop>& GetStops() { return m_stops; }
  void ClearStops() { m_stops.clear(); }
  // These return the stop's index. An offset that is there gets the new colour.
  std::size_t AddStop(const CZR_Color& color, float offset, float opacity = 1);
  std::size_t InsertStopAt(float offset);     // opaque, in between its neighbours
  std::size_t RemoveStop(std::size_t index);  // the one to select next; the last two stay
  void SetStartEndStops(const CZR_Color& start, const CZR_Color& end, float startOpacity, float endOpacity);
  void Reverse();

  // The accumulated matrix stays with the first two; the others start anew.
  void SetLinearPoints(double x1, double y1, double x2, double y2);
  void SetRadialCircles(double x1, double y1, double r1, double x2, double y2, double r2,
                        const CZR_Matrix& seenThrough = {});
  void SetGradientLine(double x1, double y1, double x2, double y2);  // inches; radial: center and a point on the rim
  void FitToRect(const CZR_DoubleRect& rect);

  // A drag moves only what is displayed, until its end is committed.
  void Transform(const CZR_Matrix& matrix, bool commit);
  void ApplyMatrix();  // into the points
  struct TransformState {
    CZR_Matrix transform{};
    GradientPoints base{};
  };
  TransformState SaveTransformState() const { return {m_mTransform, m_base}; }
  void RestoreTransformState(const TransformState& state);

  // As the user sees them: equal stops on equal base points.
  friend bool operator==(const CZR_VyrnGradient& a, const CZR_VyrnGradient& b);

  void Draw(CZR_DrawContext& context, const CZR_Rect& rect, bool isFitted) const;  // fitted: as if made for it
  bool LoadFromFile(const CZR_Path& path);  // a preset; false, and unchanged: not readable
  WriteResult SaveToFile(const CZR_Path& path) const;

  // All of these lie in project files.
  Type m_nType = kLinear;
  GradientPoints m_base{}, m_applied{}, m_displayed{};  // as set; with the matrix; with a drag that goes on
  CZR_Matrix m_mTransform{}, m_mTransform2{};           // the second is only kept
  CZR_String m_strName{};

 private:
  void SortStops();

  std::vector<CZR_VyrnGradientStop> m_stops{};
};
